// Lets requests to the cloud service through to the request queue, unless the user is just being told that
// there is no connection or that the sign-in has expired: then they wait for the answer.
#pragma once

#include <queue>

#include "app/core/request_queue.h"
#include "app/core/service.h"

namespace app {

class ConnectionControlManagement : public Service<ConnectionControlManagement> {
public:
    using Attempt = RequestQueue::Task;  // to get one answer; each failed one is followed by a new one

    void SetRequestQueue(RequestQueue& queue) { requestQueue = &queue; }
    bool IsPopupShowing() const { return isPopupShowing; }
    // How often the user was sent to sign in again. Nobody waits any more for what was asked before.
    int ExpiredSignIns() const { return expiredSignIns; }

    void RunEndpoint(Attempt attempt);  // now, or once the popup has been answered
    void EnqueuePendingCall(Attempt attempt) { pending.push(std::move(attempt)); }
    // For a call that has given up and is pending now. 401: the server doesn't know the user any more.
    void ShowConnectionErrorPopup(int httpStatus);

private:
    struct Alert;
    void OpenConnectionAlert(const Alert& alert, const std::function<void()>& customAction);
    void OnRetryPressed();
    void OnSignInPressed();

    RequestQueue* requestQueue = nullptr;
    std::queue<Attempt> pending;
    bool isPopupShowing = false;
    int expiredSignIns = 0;
};

}  // namespace app
