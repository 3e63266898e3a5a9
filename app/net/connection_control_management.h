// Lets requests to the cloud service through to the request queue, unless the user is just being told that it
// can't be reached or that the sign-in has expired: then they wait for the answer.
#pragma once

#include <vector>

#include "app/core/request_queue.h"
#include "app/core/service.h"
#include "app/ui/popups/popup_answer.h"

namespace app {

class ConnectionControlManagement : public Service<ConnectionControlManagement> {
public:
    struct Call {
        RequestQueue::Task attempt;    // to get one answer; each failed one is followed by a new one
        std::function<void()> giveUp;  // tells whoever waits for the answer
    };

    void SetRequestQueue(RequestQueue& queue) { requestQueue = &queue; }

    bool IsPopupShowing() const { return isPopupShowing; }

    void RunEndpoint(Call call);  // now, or once the popup has been answered
    void EnqueuePendingCall(Call call) { pending.push_back(std::move(call)); }
    // For a call that has given up and is pending now. The status says whose fault that is: 0 stands for no
    // connection, 408 for no answer in time, 401 for a user whom the server doesn't know any more.
    void ShowConnectionErrorPopup(int httpStatus);

private:
    struct Alert;
    static const Alert& AlertFor(int httpStatus);
    void OnAnswered(Answer answer);
    void OnSignInPressed();

    RequestQueue* requestQueue = nullptr;
    std::vector<Call> pending;
    bool isPopupShowing = false;
};

}  // namespace app
