#include "app/editing/dragging/building_drag.h"

#include "app/commands/moving/entity_transformation_job_command.h"
#include "app/commands/objects/carried_objects.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/plan/plan_sign.h"
#include "app/home/plan/screen_scale.h"
#include "app/home/plan/wall_measures_and_line_renderer.h"
#include "app/home/records/object_data.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "engine/graphics/line_renderer.h"

namespace app {

using engine::Quaternion;
using engine::Vector3;

// What is dragged lies on top of the rest of the plan; lines stay below the doors and windows on them.
static constexpr float LINE_LIFT = 0.01f, FLOOR_LIFT = 0.002f;

BuildingDrag::BuildingDrag(Corners movedCorners, BuildingState stateBefore)
    : before(std::move(stateBefore)), corners(std::move(movedCorners)) {
    BuildingSite::Rooms affected;
    for (const auto& corner : corners) {
        AddOnce(affected, corner->GetLocationBehaviour()->GetLocation());
        for (const auto& wall : corner->GetAttachedWalls()) AddOnce(walls, wall);
        origins.push_back(corner->GetPosition());
    }
    positions = origins;
    site.TakeApart(affected);
    plan.emplace(*WorldManager::Instance()->hierarchyIterator);
    for (const auto& corner : corners) places.push_back(plan->PlaceOf(*corner));
    snap.emplace(plan->outlines, places, HandScale());

    for (const auto& room : site.GetRooms()) {
        TakeAlongObjects(*room);
        Lift(*room);
    }
    const Stacks stacks;
    for (const auto& wall : walls) {
        for (const auto& object : wall->GetWallAssets().GetAllAttachedWallObjects()) {
            TakeAlong(*wall, PlacedThing(*object));
            for (const auto& onShelf : stacks.On(*object)) TakeAlong(*wall, PlacedThing(*onShelf));
        }
        if (auto* moldings = wall->GetWallMoldings()) moldings->HideMoldings();
    }
    ShowLengths();
    DrawLines();
}

// Those that change.
void BuildingDrag::ShowLengths() {
    for (const auto& wall : walls) {
        const bool changes = Contains(corners, wall->m_startVertex) != Contains(corners, wall->m_endVertex);
        if (!changes || wall->m_wallLenght->Owner().IsActiveSelf()) continue;
        wall->GetWallMeasuresAndLineRenderer().ShowMeasurements();
        measured.push_back(wall);
    }
}

// --- Who comes along ---

void BuildingDrag::TakeAlong(WallEntity& wall, PlacedThing thing) {
    const bool isFromEnd = Contains(corners, wall.m_startVertex) && !Contains(corners, wall.m_endVertex);
    const Placement origin = thing.Get();
    const Vector3 corner = (isFromEnd ? wall.m_endVertex : wall.m_startVertex)->GetPosition();
    const Vector3 way = wall.GetWallDirection(), fromCorner = origin.position - corner;
    onWalls.push_back({{std::move(thing), origin},
                       wall,
                       isFromEnd,
                       way,
                       Vector3::Dot(fromCorner, way),
                       Vector3::Dot(fromCorner, wall.GetWallNormal())});
}

void BuildingDrag::WallPassenger::Follow() const {
    const Vector3 now = wall->GetWallDirection();
    const Vector3 corner = (isFromEnd ? wall->m_endVertex : wall->m_startVertex)->GetPosition();
    Vector3 place = corner + now * along + wall->GetWallNormal() * beside;
    place.y = origin.position.y;
    const Quaternion turn =
        Quaternion::AngleAxis(Vector3::SignedAngle(way, now, Vector3::Up()), Vector3::Up());
    thing.Put({place, turn * origin.rotation});
}

static float DistanceTo(const WallEntity& wall, Vector3 point) {
    const Vector3 start = wall.m_startVertex->GetPosition(), end = wall.m_endVertex->GetPosition();
    const Vector3 way = wall.GetWallDirection();
    point.y = start.y;
    const float along = std::clamp(Vector3::Dot(point - start, way), 0.0f, Vector3::Distance(start, end));
    return Vector3::Distance(point, start + way * along);
}

void BuildingDrag::TakeAlongObjects(Location& room) {
    const auto& outline = room.GetLocationGraph().WallList;
    const auto isDragged = [&](const auto& corner) { return Contains(corners, corner); };
    const auto roomCorners = room.GetLocationGraph().GetVertexInSequence();
    const bool isWhole = std::all_of(roomCorners.begin(), roomCorners.end(), isDragged);
    const auto add = [&](PlacedThing thing) { passengers.push_back({thing, thing.Get()}); };
    if (isWhole) {
        for (const auto& object : room.GetLocationBehaviour()->GetAllFloorObjects())
            add(PlacedThing(*object));
    }
    // What can't be shown for now keeps its place all the same.
    for (const auto& record : room._sceneLocationNode->GetUnbuilt()) {
        PlacedThing thing(record);
        if (!std::dynamic_pointer_cast<wallDataObject>(record)) {
            if (isWhole) add(thing);
            continue;
        }
        const auto& wall = *std::min_element(outline.begin(), outline.end(), [&](auto& first, auto& second) {
            return DistanceTo(*first, thing.Get().position) < DistanceTo(*second, thing.Get().position);
        });
        if (Contains(walls, wall)) TakeAlong(*wall, thing);
    }
}

// --- A step ---

void BuildingDrag::MoveTo(std::vector<Vector3> newPositions) {
    positions = std::move(newPositions);
    for (const auto& room : site.GetRooms()) {
        const int number = plan->RoomOf(*room);
        std::vector<Vector3> outline = plan->outlines.Room(number).Corners();
        for (size_t i = 0; i < places.size(); ++i) {
            if (places[i].room == number) outline[static_cast<size_t>(places[i].corner)] = positions[i];
        }
        plan->outlines.Reshape(number, outline);
    }
    for (size_t i = 0; i < corners.size(); ++i) corners[i]->MoveVertex(positions[i]);

    const Vector3 way = positions.front() - origins.front();
    for (const auto& [thing, origin] : passengers) thing.Put({origin.position + way, origin.rotation});
    for (const WallPassenger& passenger : onWalls) passenger.Follow();
    for (const auto& wall : walls) wall->ReBuildWall();
    for (const auto& room : site.GetRooms()) {
        room->GetFloor().CreateMesh();
        room->GetCeiling()->CreateMesh();  // unseen in the plan, but the home's shadow is its too
    }
    DrawLines();  // lengths stand beside the floors
}

void BuildingDrag::DrawLines() const {
    for (const auto& wall : walls) {
        wall->GetWallMeasuresAndLineRenderer().UpdateLineRenderPositions();
        auto& line = *wall->m_lineRenderer;
        for (const int end : {0, 1})
            line.SetPoint(end, line.Points()[static_cast<size_t>(end)] + Vector3::Up() * LINE_LIFT);
    }
}

// The floor around it closes below it, unless that one is dragged, too.
void BuildingDrag::Lift(Location& room) const {
    if (!Contains(site.GetRooms(), room.GetContainer())) room.RebuildParentNode();
    room.GetFloor().Pose().SetLocalPosition(Vector3::Up() * FLOOR_LIFT);
}

void BuildingDrag::ShowWhether(bool isAllowed) {
    if (isAllowed == lineColors.empty()) return;
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    if (!style) return;
    const auto before = std::exchange(lineColors, {});
    for (size_t i = 0; i < walls.size(); ++i) {
        if (!isAllowed) lineColors.push_back(walls[i]->m_lineRenderer->GetColor());
        walls[i]->GetWallMeasuresAndLineRenderer().ChangeLineRendererColor(isAllowed ? before[i]
                                                                                     : style->errorColor);
    }
}

// --- The end ---

void BuildingDrag::End() const {
    for (const auto& room : site.GetRooms()) room->GetFloor().Pose().SetLocalPosition({});
    for (const auto& wall : measured) wall->GetWallMeasuresAndLineRenderer().HideMeasurements();
}

void BuildingDrag::GoBack() {
    ShowWhether(true);
    End();
    before.Restore(site);
}

JobCommand BuildingDrag::Finish() {
    End();
    return std::make_shared<EntityTransformationJobCommand>(before, site, corners);
}

}  // namespace app
