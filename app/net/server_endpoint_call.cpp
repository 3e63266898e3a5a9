#include "app/net/server_endpoint_call.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/lower_case.h"
#include "app/ui/events/network_events.h"
#include "engine/io/http.h"
#include "engine/time/log.h"

namespace app {
namespace {

constexpr int UNAUTHORIZED = 401, PAYMENT_REQUIRED = 402, FORBIDDEN = 403, NOT_FOUND = 404, TIMEOUT = 408,
              CONFLICT = 409, INSUFFICIENT_STORAGE = 507;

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

// Some servers call everything HTML that they send, so an answer has to look like it, too.
bool IsWebPage(const engine::HttpAnswer& answer) {
    constexpr size_t BEGINNING = 1000;
    const size_t length = std::min(answer.body.size(), BEGINNING);
    const std::string text =
        LowerCase(std::string_view(reinterpret_cast<const char*>(answer.body.data()), length));
    const size_t first = text.find_first_not_of("\xEF\xBB\xBF \t\r\n");
    if (first == std::string::npos || text[first] != '<') return false;
    return text.find("<html") != std::string::npos || text.find("<!doctype html") != std::string::npos ||
           std::any_of(answer.headers.begin(), answer.headers.end(), [](const auto& header) {
               return LowerCase(header.first) == "content-type" &&
                      LowerCase(header.second).starts_with("text/html");
           });
}

// Maintenance, proxies and a hotel's sign-in answer with pages in a server's place. What they say of a change
// or of a record is nobody's answer; that something fails on the way may be true.
bool IsOfSomebodyElse(const engine::HttpAnswer& answer) {
    const bool isAboutRecord = answer.status < 400 || answer.status == PAYMENT_REQUIRED ||
                               answer.status == FORBIDDEN || answer.status == NOT_FOUND ||
                               answer.status == CONFLICT;
    return HasConnected(answer) && isAboutRecord && IsWebPage(answer);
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

void ServerEndpointCall::Start(engine::HttpRequest request, Success OnSuccess, Failure OnError,
                               CallOptions options, Progress OnProgress) {
    const std::shared_ptr<ServerEndpointCall> call(new ServerEndpointCall);
    call->request = std::move(request);
    call->OnSuccess = std::move(OnSuccess);
    call->OnError = std::move(OnError);
    call->OnProgress = std::move(OnProgress);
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
        size_t told = 0;  // bytes of the answer
        std::optional<engine::HttpAnswer> answer;
    };
    const auto transfer = std::make_shared<Transfer>();  // the answer may come after the end of this routine
    engine::Http::Send(
        request, [transfer](engine::HttpAnswer answer) { transfer->answer = std::move(answer); },
        [transfer, tell = OnProgress](float share, const engine::Bytes& begun) {
            transfer->progress = share;
            // Not with every piece: whoever looks at all of it would take ever longer.
            if (!tell || begun.size() <= transfer->told * 9 / 8) return;
            transfer->told = begun.size();
            tell(begun);
        });
    while (!transfer->answer) {
        if (options.UseNetworkEvents) NetworkEvents::Trigger_LoadProgress(transfer->progress);
        co_await engine::NextFrame();
    }

    engine::HttpAnswer& answer = *transfer->answer;
    if (IsOfSomebodyElse(answer)) {
        answer = {};
        answer.error = "A web page has answered";
    }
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
