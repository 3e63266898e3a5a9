// One call to a server, which looks after itself until it has been answered: it is tried twice, waits its
// turn in the request queue, tells the loading overlay how far it is and the user when there is no
// connection.
#pragma once

#include <functional>
#include <memory>

#include "app/net/connection_control_management.h"
#include "engine/host.h"

namespace app {

struct CallOptions {
    bool UseNetworkEvents = true;  // the loading overlay waits for it
    // After the last failure the user is asked to retry, and the caller isn't told.
    bool UseRetryPopup = false;
};

class ServerEndpointCall : public std::enable_shared_from_this<ServerEndpointCall> {
public:
    static constexpr double DelayTime = 2;  // seconds of real time between the attempts
    static constexpr const char* ResourceNotFound = "ResourceNotFound";  // the error text of a 404

    using Success = std::function<void(const engine::Bytes& body)>;
    using Failure = std::function<void(const std::string& errorText)>;

    // At most one of the handlers is called, and only once. Either may be missing.
    static void Start(engine::HttpRequest request, Success OnSuccess, Failure OnError = {},
                      CallOptions options = {});

private:
    ServerEndpointCall() = default;

    ConnectionControlManagement::Attempt MakeAttempt();
    engine::Routine CallEndpoint();
    void OnErrorDetected(const engine::HttpAnswer& answer);
    bool TryAccessEndpoint();
    void SendError(const std::string& errorText);
    void OnFinishEndpointCall();

    engine::HttpRequest request;
    Success OnSuccess;
    Failure OnError;
    CallOptions options;
    bool mayRetry = true;
    const int expiredSignIns = ConnectionControlManagement::Instance().ExpiredSignIns();
};

}  // namespace app
