// The words in which the operations of the client are written.
#pragma once

#include "app/net/server_endpoint_call.h"
#include "app/net/web_api.h"
#include "engine/io/record_json.h"
#include "engine/time/log.h"

namespace app {

// --- Requests ---

std::string ApiAddress(std::string_view path, bool inProduction = false);  // else by the build's environment
// With the identity of who is signed in at this moment.
engine::HttpRequest Signed(engine::HttpRequest request);
// For what makes something new: when the answer got lost and the request is sent again, the service answers
// with what it has made already.
engine::HttpRequest Creation(engine::HttpRequest request);
engine::HttpRequest PostOfBytes(const std::string& url, engine::Bytes bytes);
engine::HttpRequest Search(const std::string& path, std::string_view clauses);
// A form that creates an asset, or changes the one with the id.
engine::HttpRequest ChangeOfAsset(const std::string& id, const engine::Http::Fields& form,
                                  bool inProduction = false);
std::string Quoted(std::string_view text);  // as a JSON string

constexpr CallOptions QUIET{.UseNetworkEvents = false};  // the loading overlay doesn't wait for it

// --- What becomes of an answer ---

engine::OptionalText TextOf(const engine::Bytes& body);
ServerEndpointCall::Success AsText(WebApi::TextReady handler);
// {"name": …}: readers want one record.
ServerEndpointCall::Success AsMember(const char* name, WebApi::TextReady handler);
// An answer that can't be read is logged, and calls nobody.
template <class Record>
ServerEndpointCall::Success AsRecord(std::function<void(const Record&)> handler) {
    return [handler](const engine::Bytes& body) {
        const auto record = engine::ReadJson<Record>(TextOf(body));
        record ? handler(*record) : engine::Log::Error(record.error);
    };
}

// Success and failure as one flag; there may be nobody to tell.
ServerEndpointCall::Success AsDone(WebApi::Done handler);

// --- What becomes of a failure ---

void LogError(const std::string& errorText);
ServerEndpointCall::Failure AsFalse(WebApi::Done handler);
// For a deletion: what is gone already may have been deleted by this very call, whose first answer got lost.
ServerEndpointCall::Failure AsDeleted(WebApi::Done handler);
ServerEndpointCall::Failure AsAbsent(WebApi::TextReady handler);

// --- Whole calls ---

void ListAssets(const AssetDataQuery& query, ServerEndpointCall::Success onSuccess,
                ServerEndpointCall::Failure onError = LogError);
// About the file at an address; null after a failure.
void AskForFileInfo(const std::string& address, std::function<void(const AssetFileInfoData* info)> onReady,
                    CallOptions options = {});

}  // namespace app
