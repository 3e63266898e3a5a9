#include "app/editing/actions/entity_popup_buttons.h"

#include "app/commands/job_manager.h"
#include "app/commands/location_removal_job_command.h"
#include "app/commands/multiple_job_commands.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/commands/walls/vertex_removal_action.h"
#include "app/commands/walls/wall_divide_job_command.h"
#include "app/commands/walls/wall_hide_job_command.h"
#include "app/commands/walls/wall_objects_removal.h"
#include "app/commands/walls/wall_type_change_job_command.h"
#include "app/editing/edition_manager.h"
#include "app/editing/picking/picker_mode.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/utils_walls.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/painted_surface.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_visibility.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/hint_popup_controller.h"

namespace app {

template <class Command, class... Args>
static void AddJob(Args&&... args) {
    JobManager::Instance()->AddJob(std::make_shared<Command>(std::forward<Args>(args)...));
}

static bool Always(Entity&) {
    return true;
}

// The entity stays selected, so that people see what they choose a material for.
static void OpenMaterials(Entity& entity, PanelType panel, const PaintedSurface& surface) {
    EditionManager::Instance()->m_pickerMode->Pick(entity.Owner());
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, panel, {surface});
}

// --- Walls ---

static constexpr float MIN_WALL_SIZE_ALLOWED = 0.3f;

static WallEntity& Wall(Entity& entity) {
    return static_cast<WallEntity&>(entity);
}

static bool IsHidden(Entity& wall) {
    return Wall(wall).GetWallVisibility().GetIsHideWall();
}

static bool CanBeDivided(Entity& entity) {
    const engine::Vector3 start = Wall(entity).m_startVertex->GetPosition();
    const engine::Vector3 end = Wall(entity).m_endVertex->GetPosition();
    if (IsHidden(entity) || engine::Vector3::Distance(start, end) < MIN_WALL_SIZE_ALLOWED) return false;
    std::vector<engine::Ref<WallObjectEntity>> objects;
    for (const auto& wall : WithMergedWalls(Wall(entity))) {
        const auto own = wall->GetWallAssets().GetAllAttachedWallObjects();
        objects.insert(objects.end(), own.begin(), own.end());
    }
    return !Utils::CheckPointCollisionWithFurniture((start + end) / 2, objects);
}

// Whoever divides a wall wants to drag its new corner.
static void Divide(Entity& wall) {
    constexpr float HINT_SECONDS = 4;
    const std::string hint(WallDivideJobCommand::WhyNot(Wall(wall)));
    if (!hint.empty()) {
        EditionManager::Instance()->m_pickerMode->Pick(wall.Owner());
        return HintPopupController::Instance()->Refuse(hint, HINT_SECONDS);
    }
    AddJob<WallDivideJobCommand>(Wall(wall));
    EditionManager::Instance()->m_pickerMode->Pick(Wall(wall).m_endVertex->Owner());
}

static bool IsBetweenRooms(Entity& entity) {
    const WallFaces& faces = Wall(entity).GetWallFaces();
    return !IsHidden(entity) && faces.GetFrontFaceRoom() && faces.GetBackFaceRoom();
}

template <WallType TYPE>
static bool CanBecome(Entity& entity) {
    return !IsHidden(entity) && WallTypeController::GetWallType(Wall(entity)) != TYPE;
}

template <WallType TYPE>
static void Become(Entity& entity) {
    AddJob<WallTypeChangeJobCommand>(Wall(entity), TYPE);
}

static bool IsShown(Entity& wall) {
    return !IsHidden(wall);
}

static void PaintWall(Entity& wall) {
    OpenMaterials(wall, PanelType::WALL, PaintedSurface::FaceOf(Wall(wall), true));
}

// --- Rooms ---

static ILocationBehaviour& Room(Entity& entity) {
    return *entity.GetLocationBehaviour();
}

static void ShowHiddenWalls(Entity& entity) {
    std::vector<JobCommand> commands;
    for (const auto& wall : Room(entity).GetWallList()) {
        if (IsHidden(*wall)) commands.push_back(std::make_shared<ShowHideWallJobCommand>(*wall));
    }
    AddJob<MultipleJobCommandsInOneJobCommand>(std::move(commands));
}

static void ChangeFloor(Entity& room) {
    OpenMaterials(room, PanelType::MATERIAL_FLOOR, PaintedSurface::FloorOf(static_cast<Location&>(room)));
}

// --- All ---

static constexpr EntityPopupButton WALLS[] = {
    {"split-vertical", "ACT_01", "Dividir", CanBeDivided, Divide},
    {"eye-slash", "ACT_02", "Ocultar", IsBetweenRooms,
     [](Entity& wall) { AddJob<WallHideJobCommand>(Wall(wall)); }},
    {"eye", "ACT_03", "Mostrar", IsHidden, [](Entity& wall) { AddJob<ShowHideWallJobCommand>(Wall(wall)); }},
    {"arrow-line-up", "MAT_32", "Pared alta", CanBecome<WallType::Default>, Become<WallType::Default>},
    {"arrow-line-down", "MAT_33", "Muro de 1 m", CanBecome<WallType::Exterior>, Become<WallType::Exterior>},
    {"paint-roller", "ACT_04", "Pintar", IsShown, PaintWall},
};
static constexpr EntityPopupButton CORNERS[] = {
    {"trash", "ACT_06", "Quitar esquina",
     [](Entity& corner) {
         const VertexRemovalAction removal(static_cast<VertexEntity&>(corner));
         return removal.CheckVisibility() && removal.KeepsRoomsSound();
     },
     [](Entity& corner) { VertexRemovalAction(static_cast<VertexEntity&>(corner)).RemoveEntity(); }, true},
};
static constexpr EntityPopupButton ROOMS[] = {
    {"eye", "ACT_07", "Mostrar paredes", [](Entity& room) { return Room(room).HasHiddenWall(); },
     ShowHiddenWalls},
    {"swatches", "ACT_05", "Cambiar suelo", Always, ChangeFloor},
    {"trash", "ACT_08", "Quitar", Always,
     [](Entity& room) { AddJob<LocationRemovalJobCommand>(static_cast<Location&>(room)); }, true},
};
static constexpr EntityPopupButton OBJECTS[] = {
    {"trash", "ACT_08", "Quitar", Always,
     [](Entity& object) { AddJob<EntityRemovalJobCommand>(static_cast<ObjectEntity&>(object)); }, true},
};

const std::span<const EntityPopupButton> EntityPopupButtons::WALL = WALLS,
                                         EntityPopupButtons::CORNER = CORNERS,
                                         EntityPopupButtons::ROOM = ROOMS,
                                         EntityPopupButtons::OBJECT = OBJECTS;

}  // namespace app
