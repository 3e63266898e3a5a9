// The base of edits that divide and join walls.
#pragma once

#include <functional>
#include <optional>

#include "app/commands/job_command.h"
#include "app/commands/moving/building_state.h"

namespace app {

class OutlineJobCommand : public IJobCommand {
public:
    void Undo() override;
    void Redo() override;
    void Destroy() override;

protected:
    void Change(const std::function<void()>& edit);
    // The rooms are apart from their neighbours meanwhile.
    void Change(const BuildingSite::Rooms& rooms, const std::function<void()>& edit);

    template <class T>
    static BuildingSite::Rooms RoomsOf(const std::vector<engine::Ref<T>>& entities) {
        BuildingSite::Rooms rooms;
        for (const auto& one : entities) rooms.push_back(one->GetLocationBehaviour()->GetLocation());
        return rooms;
    }

private:
    std::optional<BuildingState> before, after;
    bool isDone = false;
};

}  // namespace app
