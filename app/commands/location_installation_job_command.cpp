#include "app/commands/location_installation_job_command.h"

#include "app/commands/location_removal_job_command.h"
#include "app/commands/moving/building_site.h"
#include "app/net/network_events.h"
#include "app/projects/location_data.h"
#include "app/rooms/location.h"
#include "app/rooms/location_data_builder.h"
#include "app/scene/tree/scene_hierarchy_builder.h"
#include "app/ui/panels/panel_events.h"
#include "app/ui/popups/popup_events.h"
#include "engine/time/log.h"

namespace app {

static constexpr float PROGRESS = 9;  // of the loading overlay, for each room

void LocationInstallationJobCommand::Execute() {
    before.emplace();
    _entity = LocationDataBuilder::BuildLocation(*_locationData);
    BuildingSite::SortObjects();
}

void LocationInstallationJobCommand::Undo() {
    after.emplace();
    LocationRemovalJobCommand::Park(*_entity);
    before->Restore();
}

void LocationInstallationJobCommand::Redo() {
    LocationRemovalJobCommand::BringBack(*_entity);
    after->Restore();
}

engine::Routine LocationInstallationJobCommand::Execute(std::vector<std::shared_ptr<LocationData>> rooms) {
    const auto scene = SceneHierarchyBuilder::Instance().GetHierarchy().LocationsRootNode;
    for (const auto& room : rooms) {
        NetworkEvents::Trigger_LoadProgress(PROGRESS);
        co_await engine::NextFrame();
        if (engine::Guarded("Room", [&] { LocationDataBuilder::BuildLocation(*room); }))
            scene->SetBuilt(room);
    }
    UIEvents::Trigger_HideLoading();
    UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
    NetworkEvents::Trigger_LoadComplete();
}

}  // namespace app
