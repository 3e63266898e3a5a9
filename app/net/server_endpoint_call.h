// One call to a server, which looks after itself until it has been answered: it is tried twice, waits its
// turn in the request queue, tells the loading overlay how far it is and the user when the server can't be
// reached.
#pragma once

#include <functional>
#include <memory>

#include "app/net/connection_control_management.h"
#include "engine/host.h"

namespace app {

struct CallOptions {
    bool UseNetworkEvents = true;  // the loading overlay waits for it
    // After the last failure the user is asked to retry, and the caller is only told when they don't want to.
    bool UseRetryPopup = false;
    bool TellsOfExpiredSignIn = true;  // and lets the user sign in again
};

class ServerEndpointCall : public std::enable_shared_from_this<ServerEndpointCall> {
public:
    static constexpr double DelayTime = 2;      // seconds of real time between the attempts
    static constexpr double LONGEST_WAIT = 60;  // each attempt after a slow one waits longer, up to this
    // Error texts: a 404, a 401, a 403, a 409 for a change of what has changed in the meantime, a 402, a 507,
    // and a user who was told of the failure and didn't want to retry.
    static constexpr const char *ResourceNotFound = "ResourceNotFound", *Unauthorized = "Unauthorized",
                                *Forbidden = "Forbidden", *ResourceChanged = "ResourceChanged",
                                *NoCredits = "NoCredits", *NoRoom = "NoRoom", *GivenUp = "GivenUp";

    using Success = std::function<void(const engine::Bytes& body)>;
    using Failure = std::function<void(const std::string& errorText)>;

    using Progress = std::function<void(const engine::Bytes& begun)>;

    // At most one of the first two handlers is called, and only once. The last gets what the answer begins
    // with, now and then while it comes; another attempt begins anew. Any may be missing.
    static void Start(engine::HttpRequest request, Success OnSuccess, Failure OnError = {},
                      CallOptions options = {}, Progress OnProgress = {});

private:
    ServerEndpointCall() = default;

    ConnectionControlManagement::Call MakeAttempt();
    engine::Routine CallEndpoint();
    void OnErrorDetected(const engine::HttpAnswer& answer);
    std::string Sender() const;
    bool TryAccessEndpoint();
    void SendError(const std::string& errorText);
    void OnFinishEndpointCall();

    engine::HttpRequest request;
    Success OnSuccess;
    Failure OnError;
    Progress OnProgress;
    CallOptions options;
    bool mayRetry = true;
};

}  // namespace app
