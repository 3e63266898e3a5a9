// Signing in and out, metrics, and calls to any address. The rest of the client is in the files beside this
// one, one for each kind of record.
#include "app/net/web_api.h"

#include <algorithm>

#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/net/accounts/credentials.h"
#include "app/net/api_calls.h"
#include "app/ui/events/network_events.h"
#include "engine/io/record_description.h"
#include "engine/time/routine.h"

namespace app {

using engine::Http;

// --- Who signs in, and what they do ---

// Neither a missing endpoint nor an answer that makes no sense says anything about the password.
static void TellWhySignInFailed(const std::string& errorText) {
    LogError(errorText);
    // The failures are told apart by comparing their text with the constants of
    // ServerEndpointCall, so these must reach this point unaltered.
    if (errorText == ServerEndpointCall::GivenUp) return NetworkEvents::Trigger_DropError("");  // just read
    if (errorText == ServerEndpointCall::Unauthorized)
        return NetworkEvents::Trigger_DropError(WrongCredentialsText());
    // Also reached from TakeSignIn with a JSON reading error, which matches neither constant
    // above.
    NetworkEvents::Trigger_DropError(
        Localized("LOG_17", "El servicio no responde como debería. Vuelve a intentarlo en unos minutos."));
}

// Turns the answer to a sign-in into a session. One answer carries two parts: signinBody with the
// token and user id, and getUserDataBody with the account and names. An answer that can be read
// but has no token counts as wrong credentials, and in both failures the session stays as it was.
static void TakeSignIn(const std::string& email, const engine::Bytes& body) {
    const auto answer = engine::ReadFlatJson<CredentialsReceiver0>(TextOf(body));
    if (!answer) return TellWhySignInFailed(answer.error);
    if (answer->signinBody.token.empty()) {
        LogError("Null or Empty token. The user or password are incorrect.");
        NetworkEvents::Trigger_DropError(WrongCredentialsText());
        return;
    }
    const CredentialsReceiver02& user = answer->getUserDataBody.user;
    // The session is filled completely before LOGIN is raised, so whoever reacts to the event
    // finds the token, account and names in place.
    Session::SetCredentials(email, answer->signinBody.token, answer->signinBody.userId, user.accountId);
    Session::m_name = user.name;
    Session::m_lastName = user.lastName;
    Session::ConfigZelmoraRoles();
    NetworkEvents::Trigger_NetProcessFinish(NetProcess::LOGIN);
}

void WebApi::LoginToServer(const std::string& email, const std::string& password) {
    // In seconds: 5 * 3600 = 18000. It is text because it travels as a form field.
    constexpr const char* FIVE_HOURS = "18000";
    // Unsigned, since there is no token before the sign-in. The email is captured by value because
    // the answer comes after this function has returned.
    ServerEndpointCall::Start(
        Http::Form("POST", ApiAddress("auth/signin"),
                   {{"email", email}, {"password", password}, {"sessionDuration", FIVE_HOURS}}),
        [email](const engine::Bytes& body) { TakeSignIn(email, body); }, TellWhySignInFailed,
        {.UseNetworkEvents = false, .UseRetryPopup = true});
}

// The request is signed with the session's token, so the credentials can't be cleared until it has
// been built; they are cleared when the answer comes. Success and Unauthorized both end in
// `leave`; after another failure the session is untouched and the caller gets false.
static void Logout(const std::string& email, const WebApi::Done& onComplete) {
    // Remembers the token of the one who leaves. If "A" signs out and the session holds "B" when
    // the answer arrives, B's session and remembered sign-in are kept, and the caller still gets
    // true.
    const auto leave = [token = Session::m_token, onComplete] {
        // By now somebody else may have signed in.
        if (token == Session::m_token) {
            Session::CleanCredential();
            CredentialsData::Forget();
        }
        onComplete(true);
    };
    ServerEndpointCall::Start(
        Signed(Http::Form("POST", ApiAddress("users/logout"), {{"email", email}})),
        [leave](const engine::Bytes&) { leave(); },
        [leave, onComplete](const std::string& errorText) {
            LogError(errorText);
            // Whom the server doesn't know any more is out.
            errorText == ServerEndpointCall::Unauthorized ? leave() : onComplete(false);
        },
        {.UseNetworkEvents = false, .TellsOfExpiredSignIn = false});
}

void WebApi::LogoutToServer(const std::string& email, Done onComplete) {
    // Without an errand underway the request starts right here. Otherwise it waits, because a
    // successful logout clears the session in which the errands were started.
    if (!Errand::IsAnyUnderway()) return Logout(email, onComplete);
    // The captures are copies, since the caller's email may be gone when the routine resumes. A
    // coroutine lambda reads its captures through the closure object, so that object must live
    // until the routine ends.
    engine::Routines::Start([email = std::string(email), onComplete]() -> engine::Routine {
        co_await engine::Until([] { return !Errand::IsAnyUnderway(); });
        Logout(email, onComplete);
    });
}

// The JSON is turned into text before this returns, so the caller may change or drop `dic` at
// once.
void WebApi::AddMetrics(const engine::Json& dic, Done onSuccessResult) {
    ServerEndpointCall::Start(Signed(Http::Json("POST", ApiAddress("loggings"), engine::ToText(dic))),
                              AsDone(onSuccessResult), AsFalse(onSuccessResult),
                              {.TellsOfExpiredSignIn = false});
}

// --- Any address ---

static void CallWithRetry(engine::HttpRequest request, const WebApi::TextReady& receivedJSon) {
    // A failure gives an empty text, so the caller can't tell it from an answer with an empty
    // body.
    ServerEndpointCall::Start(std::move(request), AsText(receivedJSon),
                              [receivedJSon](const std::string&) { receivedJSon(""); },
                              {.UseRetryPopup = true});
}

// The address is used as given and the request isn't signed, unlike GetPrivateEndpointCall, which
// takes a path below the service's own address and signs.
void WebApi::GetCall(const std::string& url, TextReady receivedJSon) {
    CallWithRetry(Http::Get(url), receivedJSon);
}

// Some settings are only for who has signed in.
void WebApi::GetPrivateEndpointCall(const std::string& url, TextReady receivedJson) {
    CallWithRetry(Signed(Http::Get(ApiAddress(url))), receivedJson);
}

// Common path of the GetCall and PostCall that take headers. These requests are not signed;
// whatever authorization the other side wants has to be among the headers.
static void CallForText(engine::HttpRequest request, const WebApi::Headers& headers,
                        const WebApi::TextReady& receivedJSon) {
    // Appended, not merged: a header that the request already has stays, and one of the same name
    // from the caller comes as a second entry.
    request.headers.insert(request.headers.end(), headers.begin(), headers.end());
    ServerEndpointCall::Start(
        std::move(request), AsText(receivedJSon), [receivedJSon](const std::string&) { receivedJSon(""); },
        QUIET);
}

void WebApi::GetCall(const std::string& uri, const Headers& headers, TextReady receivedJSon) {
    CallForText(Http::Get(uri), headers, receivedJSon);
}

void WebApi::PostCall(const std::string& uri, const Headers& headers, const Http::Fields& param,
                      TextReady receivedJSon) {
    CallForText(Http::Form("POST", uri, param), headers, receivedJSon);
}

// Signed, although the address is taken whole. A failure gives an absent text instead of an empty
// one, so here the caller can tell the two apart.
void WebApi::PostJsonCall(const std::string& url, engine::Bytes json, TextReady onReceivedAnswer) {
    engine::HttpRequest request = Http::Json("POST", url, "");
    // The request is made with an empty body and the bytes are moved in afterwards, which spares
    // turning them into text and copying them.
    request.body = std::move(json);
    ServerEndpointCall::Start(
        Signed(std::move(request)), AsText(onReceivedAnswer),
        [onReceivedAnswer](const std::string&) { onReceivedAnswer({}); }, QUIET);
}

void WebApi::GetCSVFromDrive(const std::string& url,
                             std::function<void(const engine::Bytes* table)> onSuccess) {
    // The pointer refers to the body of this answer: whoever needs the table after the callback
    // has to copy it.
    ServerEndpointCall::Start(
        Http::Get(url), [onSuccess](const engine::Bytes& body) { onSuccess(&body); },
        [onSuccess](const std::string&) { onSuccess(nullptr); });
}

void WebApi::GetTextureByFileUrl(const std::string& fileUrl, TextureReady onTextureDownloaded) {
    ServerEndpointCall::Start(
        Http::Get(fileUrl),
        [onTextureDownloaded](const engine::Bytes& body) {
            // The picture is decoded inside the callback, so its cost falls into the frame in
            // which the answer arrives.
            onTextureDownloaded(engine::Texture::FromPicture(body));
        },
        [onTextureDownloaded](const std::string& errorText) {
            LogError(errorText);
            onTextureDownloaded(nullptr);
        });
}

// An empty file arrives as empty bytes, a failure as nullopt; testing for emptiness alone would
// mix them up.
void WebApi::GetTextureDataByFileUrl(const std::string& fileUrl, BytesReady onTextureDataDownloaded) {
    ServerEndpointCall::Start(
        Http::Get(fileUrl),
        [onTextureDataDownloaded](const engine::Bytes& body) { onTextureDataDownloaded(body); },
        [onTextureDataDownloaded](const std::string& errorText) {
            LogError(errorText);
            onTextureDataDownloaded(std::nullopt);
        });
}

void WebApi::UploadAssetToFileUrl(engine::Bytes dataToUpload, const std::string& fileUrl, Done onComplete) {
    ServerEndpointCall::Start(Signed(PostOfBytes(fileUrl, std::move(dataToUpload))), AsDone(onComplete),
                              AsFalse(onComplete));
}

// Unlike UploadAssetToFileUrl this doesn't sign the request, so the address itself has to be
// enough for the upload.
void WebApi::UploadFileToBucket(const std::string& fileUrl, engine::Bytes fileContent, Done onComplete) {
    ServerEndpointCall::Start(PostOfBytes(fileUrl, std::move(fileContent)), AsDone(onComplete),
                              AsFalse(onComplete), {.UseRetryPopup = true});
}

namespace {

struct FileURLPost {
    engine::OptionalText fileUrl;

    ZELMORA_RECORD(FileURLPost, fileUrl)
};

}  // namespace

// Works in two steps: a signed form asks the service for an address, then UploadFileToBucket sends
// the bytes there. The bytes wait in the first callback meanwhile, and `onComplete` gets one
// result, from the step that fails or from the upload.
void WebApi::UploadBucketAssets(std::string path, engine::Bytes dataToUpload, const std::string& nameOfBucket,
                                Done onComplete) {
    // Turns a Windows path such as "sofa\mesh.json" into "sofa/mesh.json"; `path` is taken by
    // value so that it can be changed here.
    std::replace(path.begin(), path.end(), '\\', '/');
    Http::Fields form{{"path", path}};
    // A field of the form beside the path, not a header of this request.
    if (path.find(".json") != std::string::npos) form.emplace_back("Content-Type", "application/json");
    ServerEndpointCall::Start(
        Signed(Http::Form("POST", ApiAddress(nameOfBucket + "/upload/"), form)),
        [this, dataToUpload = std::move(dataToUpload), onComplete](const engine::Bytes& body) {
            const std::string fileUrl = engine::ReadFlatJson<FileURLPost>(TextOf(body))->fileUrl;
            // Without an address there is nowhere to send the file, so it ends here, before any
            // upload.
            if (fileUrl.empty()) return onComplete(false);
            UploadFileToBucket(fileUrl, dataToUpload, onComplete);
        },
        AsFalse(onComplete));
}

}  // namespace app
