#include "app/catalogue/assets/missing_assets.h"

#include <algorithm>

#include "app/ui/hint_popup_controller.h"

namespace app {

void MissingAssets::AskAgain(Request request) {
    requests.push_back(std::move(request));
    if (asking.IsRunning()) return;
    HintPopupController::Instance()->ShowHintPopupLocation("NET_08");
    asking = engine::Routines::Start(AskInTurn());
}

void MissingAssets::Forget() {
    if (!asking.IsRunning()) return;
    asking.Stop();
    requests.clear();
    HintPopupController::Instance()->CloseHintPopup();
}

// One at a time: a server that is away gets few requests, and what several objects share is asked for once.
engine::Routine MissingAssets::AskInTurn() {
    constexpr float READING_TIME = 4;
    double wait = SHORTEST_WAIT;
    co_await engine::RealSeconds(wait);
    while (!requests.empty()) {
        const Request request = requests.front();
        const engine::Promise<bool> hasCome = request();
        co_await hasCome;
        requests.pop_front();
        if (hasCome.Get()) {
            wait = SHORTEST_WAIT;
            continue;
        }
        requests.push_back(request);  // the next one may be luckier
        wait = std::min(wait * 2, LONGEST_WAIT);
        co_await engine::RealSeconds(wait);
    }
    HintPopupController::Instance()->SetHintPopupLocationTextForALimitedTime("NET_09", READING_TIME);
}

}  // namespace app
