// Asks again for models and textures that the server didn't give, until they have come, and tells the user.
#pragma once

#include <deque>
#include <functional>

#include "app/core/service.h"
#include "engine/time/promise.h"
#include "engine/time/routine.h"

namespace app {

class MissingAssets : public Service<MissingAssets> {
public:
    static constexpr double SHORTEST_WAIT = 5, LONGEST_WAIT = 60;  // seconds

    using Request =
        std::function<engine::Promise<bool>()>;  // answers whether there is nothing left to ask for

    void AskAgain(Request request);
    void Forget();  // another project opens

private:
    engine::Routine AskInTurn();

    std::deque<Request> requests;
    engine::RoutineHandle asking;
};

}  // namespace app
