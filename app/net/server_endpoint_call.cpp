#include "app/net/server_endpoint_call.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/ui/events/network_events.h"
#include "engine/io/http.h"
#include "engine/io/json.h"
#include "engine/time/log.h"

namespace app {
namespace {

constexpr int UNAUTHORIZED = 401, PAYMENT_REQUIRED = 402, FORBIDDEN = 403, NOT_FOUND = 404, TIMEOUT = 408,
              CONFLICT = 409, BAD_GATEWAY = 502, INSUFFICIENT_STORAGE = 507;

bool HasConnected(const engine::HttpAnswer& answer) {
    return answer.outcome == engine::HttpAnswer::Outcome::Answered;
}

// 0 without a connection.
int StatusOf(const engine::HttpAnswer& answer) {
    if (answer.outcome == engine::HttpAnswer::Outcome::TimedOut) return TIMEOUT;
    return HasConnected(answer) ? answer.status : 0;
}

std::string ErrorText(const engine::HttpAnswer& answer) {
    if (answer.status == NOT_FOUND) return ServerEndpointCall::ResourceNotFound;
    if (answer.status == UNAUTHORIZED) return ServerEndpointCall::Unauthorized;
    if (answer.status == FORBIDDEN) return ServerEndpointCall::Forbidden;
    if (answer.status == CONFLICT) return ServerEndpointCall::ResourceChanged;
    if (answer.status == PAYMENT_REQUIRED) return ServerEndpointCall::NoCredits;
    if (answer.status == INSUFFICIENT_STORAGE) return ServerEndpointCall::NoRoom;
    if (HasConnected(answer)) return fmt::format("HTTP status {}", answer.status);
    if (answer.outcome == engine::HttpAnswer::Outcome::TimedOut) return "Request timeout";
    return answer.error.empty() ? "Cannot connect to the server" : answer.error;
}

std::string_view TextOf(const engine::Bytes& answer) {
    return {reinterpret_cast<const char*>(answer.data()), answer.size()};
}

// Other servers don't know an address either, and say so in JSON, too. The service names what it has looked
// for, in plain letters.
bool HasLookedFor(const std::string& url, const engine::Bytes& answer) {
    const auto refusal = engine::ParseJson(TextOf(answer));
    const engine::Json& about = engine::Member(*refusal, "about");
    if (!about.is_string()) return false;
    std::string address;
    for (const char c : about.get<std::string>()) address += c == '/' ? "/" : engine::Http::Escape({&c, 1});
    return !address.empty() && url.substr(0, url.find('?')).ends_with(address);
}

// What people are told, or what becomes of a record, depends on these.
bool IsRefusedByOthers(const std::string& url, const engine::HttpAnswer& answer) {
    if (answer.status == NOT_FOUND) return !HasLookedFor(url, answer.body);
    return (answer.status == FORBIDDEN || answer.status == CONFLICT) && !IsOfService(answer.body);
}

void LogInDevelopment(const std::string& line) {
    if (!ConfigurationInstaller::Instance().IsProductionEnvironment()) engine::Log::Error(line);
}

// Upload addresses end in a key that opens them, and others carry one in their query.
std::string WithoutKeys(const std::string& url) {
    const std::string path = url.substr(0, url.find_first_of("?#"));
    return path.substr(0, path.rfind('/') + 1) + "…";
}

}  // namespace

bool IsOfService(const engine::Bytes& answer) {
    return engine::ParseJson(TextOf(answer))->is_object();
}

void ServerEndpointCall::Start(engine::HttpRequest request, Success OnSuccess, Failure OnError,
                               CallOptions options) {
    const std::shared_ptr<ServerEndpointCall> call(new ServerEndpointCall);
    call->request = std::move(request);
    call->OnSuccess = std::move(OnSuccess);
    call->OnError = std::move(OnError);
    call->options = options;
    if (options.UseNetworkEvents) NetworkEvents::Trigger_LoadAddTask();
    ConnectionControlManagement::Instance().RunEndpoint(call->MakeAttempt());
}

// The attempt keeps the call alive; nobody else does.
ConnectionControlManagement::Call ServerEndpointCall::MakeAttempt() {
    return {[self = shared_from_this()] { return self->CallEndpoint(); },
            [self = shared_from_this()] { self->SendError(GivenUp); }};
}

engine::Routine ServerEndpointCall::CallEndpoint() {
    struct Transfer {
        float progress = 0;
        std::optional<engine::HttpAnswer> answer;
    };
    const auto transfer = std::make_shared<Transfer>();  // the answer may come after the end of this routine
    engine::Http::Send(
        request, [transfer](engine::HttpAnswer answer) { transfer->answer = std::move(answer); },
        [transfer](float received) { transfer->progress = received; });
    while (!transfer->answer) {
        if (options.UseNetworkEvents) NetworkEvents::Trigger_LoadProgress(transfer->progress);
        co_await engine::NextFrame();
    }

    engine::HttpAnswer& answer = *transfer->answer;
    if (options.BelievesOnlyTheService && IsRefusedByOthers(request.url, answer)) answer.status = BAD_GATEWAY;
    if (!HasConnected(answer) || answer.status >= 400) {
        OnErrorDetected(answer);
        co_return;
    }
    if (OnSuccess) engine::Guarded("Answer of the server", [&] { OnSuccess(answer.body); });
    OnFinishEndpointCall();
}

void ServerEndpointCall::OnErrorDetected(const engine::HttpAnswer& answer) {
    const int status = StatusOf(answer);
    if (status == TIMEOUT) request.timeout = std::min(request.timeout * 2, LONGEST_WAIT);
    if (status == NOT_FOUND || status == UNAUTHORIZED) {
        NetworkEvents::Trigger_LoadProgress(1);
        NetworkEvents::Trigger_LoadUpdateTasks();
    }
    if (status == UNAUTHORIZED) {
        LogInDevelopment("++Unauthorized call and a 401 is returned");
        const std::string sender = Sender();
        if (!sender.empty() && sender != Session::m_token) {  // nobody can sign in for who has left
            if (OnError) engine::Guarded("Failure of a call", [&] { OnError(Unauthorized); });
            return;
        }
        options.UseRetryPopup = !sender.empty() && options.TellsOfExpiredSignIn;
    }
    if (status == NOT_FOUND) {
        LogInDevelopment("++--The resource does not exist and a 404 is returned");
    } else if (status != CONFLICT) {  // which would only be refused again
        if (TryAccessEndpoint()) return;
        if (options.UseRetryPopup) {
            auto& control = ConnectionControlManagement::Instance();
            control.EnqueuePendingCall(MakeAttempt());
            control.ShowConnectionErrorPopup(status);
            return;
        }
    }

    // Neither the address nor the answer is written out whole: both may hold secrets.
    LogInDevelopment(fmt::format(
        "ERROR, CALL: {} -- ESPECIAL INFO (Networ Error) {} - (http Error) {} Code {} "
        "Error {} Content {} bytes",
        WithoutKeys(request.url), HasConnected(answer) ? "False" : "True",
        HasConnected(answer) ? "True" : "False", answer.status, ErrorText(answer), answer.body.size()));
    SendError(ErrorText(answer));
}

// The token of whoever was signed in when the call was made.
std::string ServerEndpointCall::Sender() const {
    for (const auto& [name, value] : request.headers) {
        if (name == "token") return value;
    }
    return {};
}

// Whether the call goes on by itself.
bool ServerEndpointCall::TryAccessEndpoint() {
    if (!std::exchange(mayRetry, false)) return false;
    auto& control = ConnectionControlManagement::Instance();
    if (control.IsPopupShowing()) {
        control.EnqueuePendingCall(MakeAttempt());
        return true;
    }
    engine::Routines::Start([self = shared_from_this()]() -> engine::Routine {
        co_await engine::RealSeconds(DelayTime);
        ConnectionControlManagement::Instance().RunEndpoint(self->MakeAttempt());
    });
    return true;
}

void ServerEndpointCall::SendError(const std::string& errorText) {
    if (OnError) engine::Guarded("Failure of a call", [&] { OnError(errorText); });
    OnFinishEndpointCall();
}

void ServerEndpointCall::OnFinishEndpointCall() {
    if (options.UseNetworkEvents) {
        NetworkEvents::Trigger_LoadProgress(1);
        NetworkEvents::Trigger_LoadUpdateTasks();
    }
}

}  // namespace app
