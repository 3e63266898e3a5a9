/*
 * Builds the requests of the client and turns answers into what their handlers take. The request
 * functions nest: ApiAddress gives the address, Creation adds an id to it and Signed puts the
 * identity on top. The As functions wrap a handler as the Success or Failure that
 * ServerEndpointCall::Start expects, and the whole calls at the end combine both sides. Nothing is
 * kept here between calls; session and configuration are read when a request is built.
 */
#include "app/net/api_calls.h"

#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/utils.h"
#include "app/net/records/asset_data.h"

namespace app {

std::string ApiAddress(std::string_view path, bool inProduction) {
    const ConfigurationInstaller& configuration = ConfigurationInstaller::Instance();
    const ClientLocalSetting& edition = configuration.GetInstallSettings();
    // The flag can only lead to production. A build that belongs there stays there, even when
    // false is passed.
    inProduction = inProduction || configuration.IsProductionEnvironment();
    return (inProduction ? edition.PROD_BASE_API_URL : edition.DEV_BASE_API_URL) + std::string(path);
}

engine::HttpRequest Signed(engine::HttpRequest request) {
    const WebApi::Headers identity{{"token", Session::m_token},
                                   {"userId", std::to_string(Session::m_userId)},
                                   {"crmAccountId", Session::m_crmAccountId}};
    request.headers.insert(request.headers.begin(), identity.begin(), identity.end());
    return request;
}

// Part of the address, since services on other origins may refuse a header that they don't know.
engine::HttpRequest Creation(engine::HttpRequest request) {
    // Begins the query itself, so the address must not have one yet. The id is made here and not
    // when sending, so the same request sent twice carries the same id.
    request.url += "?creation=" + Utils::GetAnUID();
    return request;
}

engine::HttpRequest PostOfBytes(const std::string& url, engine::Bytes bytes) {
    if (bytes.empty()) return engine::Http::Form("POST", url, {});
    return engine::Http::Raw("POST", url, std::move(bytes));
}

engine::HttpRequest Search(const std::string& path, std::string_view clauses) {
    engine::HttpRequest request = Signed(engine::Http::Json("POST", ApiAddress(path + "/search"), clauses));
    request.timeout = 15;
    return request;
}

engine::HttpRequest ChangeOfAsset(const std::string& id, const engine::Http::Fields& form,
                                  bool inProduction) {
    const std::string assets = ApiAddress("assets", inProduction);
    // An empty id posts to assets with a creation id; the id 7 patches assets/7 and needs none, as
    // it names what it changes.
    return Signed(id.empty() ? Creation(engine::Http::Form("POST", assets, form))
                             : engine::Http::Form("PATCH", assets + "/" + id, form));
}

std::string Quoted(std::string_view text) {
    // The JSON writer adds the quotation marks and escapes those inside the text, so the result
    // can be put into clauses as it is.
    return engine::ToText(engine::Json(text));
}

engine::OptionalText TextOf(const engine::Bytes& body) {
    return std::string_view(reinterpret_cast<const char*>(body.data()), body.size());
}

ServerEndpointCall::Success AsText(WebApi::TextReady handler) {
    return [handler](const engine::Bytes& body) { handler(TextOf(body)); };
}

ServerEndpointCall::Success AsMember(const char* name, WebApi::TextReady handler) {
    // Only the pointer to the name is captured, so it has to outlive the call, as a literal does.
    // The body is put in unread: items and [1,2] become {"items": [1,2]}, and a body that isn't
    // JSON makes a record that isn't either.
    return [name, handler](const engine::Bytes& body) {
        std::string record = "{\"" + std::string(name) + "\": ";
        record.reserve(record.size() + body.size() + 1);  // some lists have millions of letters
        record.append(reinterpret_cast<const char*>(body.data()), body.size()) += '}';
        handler(std::move(record));
    };
}

void LogError(const std::string& errorText) {
    engine::Log::Error(errorText);
}

ServerEndpointCall::Success AsDone(WebApi::Done handler) {
    return [handler](const engine::Bytes&) {
        if (handler) handler(true);
    };
}

ServerEndpointCall::Failure AsFalse(WebApi::Done handler) {
    return [handler](const std::string& errorText) {
        LogError(errorText);
        if (handler) handler(false);
    };
}

ServerEndpointCall::Failure AsDeleted(WebApi::Done handler) {
    return [handler](const std::string& errorText) {
        LogError(errorText);
        // Compares the text of the error, so just this one failure counts as success and others
        // answer false.
        if (handler) handler(errorText == ServerEndpointCall::ResourceNotFound);
    };
}

ServerEndpointCall::Failure AsAbsent(WebApi::TextReady handler) {
    return [handler](const std::string& errorText) {
        LogError(errorText);
        // The handler gets an empty optional in place of the text; the reason is only in the log.
        // Unlike in AsFalse, there must be a handler.
        handler({});
    };
}

void ListAssets(const AssetDataQuery& query, ServerEndpointCall::Success onSuccess,
                ServerEndpointCall::Failure onError) {
    ServerEndpointCall::Start(Signed(engine::Http::Get(ApiAddress("assets" + query.GetQuery()))),
                              std::move(onSuccess), std::move(onError));
}

void AskForFileInfo(const std::string& address, std::function<void(const AssetFileInfoData* info)> onReady,
                    CallOptions options) {
    ServerEndpointCall::Start(
        Signed(engine::Http::Get(address + "/fileInfo")),
        [onReady](const engine::Bytes& body) {
            const auto info = engine::ReadJson<AssetFileInfoData>(TextOf(body));
            // An answer that can't be read gives null, just as a failed call does. The record
            // lives in this function, so onReady must copy what it wants to keep.
            onReady(info ? &*info : nullptr);
        },
        [onReady](const std::string& errorText) {
            LogError(errorText);
            onReady(nullptr);
        },
        options);
}

}  // namespace app
