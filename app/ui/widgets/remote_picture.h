// A picture that comes over the network, and the spinner until then. Without a connection it asks again now
// and then, as long as it is wanted.
#pragma once

#include <functional>

#include "app/core/latest_request.h"
#include "engine/ui/build.h"

namespace app {

// Lists use their tiles again: what comes late for an earlier question is dropped.
class RemotePicture final : public engine::Component {
public:
    static constexpr double PERIOD = 5;  // seconds between two attempts
    // Gets the picture, or null when it can't be had at the moment.
    using Ready = Awaited<const engine::Shared<engine::Sprite>&>;
    using Source = std::function<void(Ready onReady)>;

    // The piece says where the picture will be and what it looks like there.
    static RemotePicture& Make(const engine::build::Piece& picture);

    void Show(Source newSource);
    void Hide();

private:
    void Ask();
    void Take(const engine::Shared<engine::Sprite>& picture);
    engine::Routine AskAgain();

    engine::Ref<engine::Image> image;  // on the spinner itself is this component
    Source source;
    LatestRequest request;
    engine::RoutineHandle nextAttempt;
};

}  // namespace app
