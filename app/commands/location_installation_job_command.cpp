#include "app/commands/location_installation_job_command.h"

#include "app/commands/job_manager.h"
#include "app/commands/location_removal_job_command.h"
#include "app/commands/moving/building_site.h"
#include "app/core/broker_event_manager.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/utils.h"
#include "app/home/records/asset_load_management.h"
#include "app/home/records/location_data.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_data_builder.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/home/world_manager.h"
#include "app/placement/home_plan.h"
#include "app/placement/room_fitting.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/pointer/scene_pointer.h"
#include "engine/time/log.h"

namespace app {

using engine::Vector3;

static constexpr float PROGRESS = 9;      // of the loading overlay, for each room
static constexpr Vector3 REACH{1, 1, 1};  // metres beyond its outline where walls may be joined with its own

void LocationInstallationJobCommand::Execute() {
    engine::Bounds area;
    for (const auto& wall : _locationData->WallData)
        area.Include(wall->verticesData->initialVertex->position);
    before.emplace(engine::Bounds{area.min - REACH, area.max + REACH});
    _entity = LocationDataBuilder::BuildLocation(*_locationData);
    BuildingSite::SortObjects({_entity});
}

void LocationInstallationJobCommand::Undo() {
    after.emplace(before->GetArea());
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
    // Some came before the rooms inside their own.
    BuildingSite::SortObjects(WorldManager::Instance()->hierarchyIterator->GetLocations().ToList());
    UIEvents::Trigger_HideLoading();
    UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
    NetworkEvents::Trigger_LoadComplete();
}

// --- New rooms ---

// Another room may have come to its place since that was chosen.
static std::vector<Vector3> ToFreePlace(std::vector<Vector3> outline) {
    const FloorPlan home = HomePlan(*WorldManager::Instance()->hierarchyIterator).outlines;
    if (FitsIntoHome(home, outline)) return outline;
    const Vector3 way = WayToHome(home, outline);
    for (Vector3& corner : outline) corner += way;
    return outline;
}

// Not while something is being dragged, which may be a neighbour's wall, and not into another home.
static engine::Routine InstallWhenReady(std::vector<Vector3> outline,
                                        std::shared_ptr<AssetLoadManagement> loading) {
    engine::Object waiting;
    bool isSameHome = true;
    BrokerEventManager::editorModeOnEvent.Add(&waiting, [&isSameHome] { isSameHome = false; });
    const engine::Promise<> materials = loading->LoadMaterialData();
    co_await engine::Until([&materials] {
        return !materials.IsPending() && !(ScenePointer::Exists() && ScenePointer::Instance()->IsDragging());
    });
    if (!isSameHome) co_return;
    JobManager::Instance()->AddJob(std::make_shared<LocationInstallationJobCommand>(
        LocationDataBuilder::CreateLocationData(ToFreePlace(std::move(outline)))));
    UIEvents::Trigger_HideLoading();
}

void LocationInstallationJobCommand::CreateLocationFromData(std::vector<Vector3> locationVertices) {
    // Walls look to their right, into the room.
    if (Utils::GetPolygonArea(locationVertices) < 0)
        std::reverse(locationVertices.begin(), locationVertices.end());
    const auto loading = std::make_shared<AssetLoadManagement>();
    loading->SetAssetMaterialData({LocationDataBuilder::CreateLocationData(locationVertices)});
    engine::Routines::Start(InstallWhenReady(std::move(locationVertices), loading));
}

std::string LocationInstallationJobCommand::Summary() const {
    return Localized("JOB_02", "Habitación añadida");
}

}  // namespace app
