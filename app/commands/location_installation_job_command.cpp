#include "app/commands/location_installation_job_command.h"

#include "app/commands/job_manager.h"
#include "app/commands/location_removal_job_command.h"
#include "app/commands/moving/building_site.h"
#include "app/core/extensions.h"
#include "app/core/utils.h"
#include "app/home/records/asset_load_management.h"
#include "app/home/records/location_data.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_data_builder.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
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

void LocationInstallationJobCommand::CreateLocationFromData(std::vector<engine::Vector3> locationVertices) {
    // Walls look to their right, into the room.
    if (Utils::GetPolygonArea(locationVertices) < 0)
        std::reverse(locationVertices.begin(), locationVertices.end());
    const auto record = LocationDataBuilder::CreateLocationData(locationVertices);
    const auto loading = std::make_shared<AssetLoadManagement>();
    loading->SetAssetMaterialData({record});
    const auto install = [record, loading] {
        JobManager::Instance()->AddJob(std::make_shared<LocationInstallationJobCommand>(record));
        UIEvents::Trigger_HideLoading();
    };
    engine::Routines::Start(Extensions::WaitUntilResolvedPromise(loading->LoadMaterialData(), install));
}

}  // namespace app
