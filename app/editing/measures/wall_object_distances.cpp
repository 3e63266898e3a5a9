// From an object on a wall to what ends that wall, and down to the floor.
#include <algorithm>

#include "app/editing/measures/object_wall_distance_controller.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/plan/screen_scale.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/shell/wall_entity.h"
#include "app/placement/wall_object_shape.h"

namespace app {

using engine::Vector3;

static constexpr float BEFORE_WALL = 0.02f;  // so that the wall doesn't hide the lines
static constexpr float BEHIND_OBJECT = 22;   // in the plan, in interface units: labels leave it in sight
// An object no higher than this gets no line down to the floor, which a door would otherwise have
// with a length of 0.
static constexpr float ON_FLOOR = 0.001f;

// At a height, so far before the middle of the wall.
static void MeasureAlongWall(WallObjectEntity& object, float height, float distance, MeasuringLine& toStart,
                             MeasuringLine& toEnd) {
    // The object must be attached to a wall already; both callers count on that too.
    const WallEntity& wall = *object.m_attachedWall;
    const Vector3 start = wall.GetStartVertexPositionRoomWallDirection();
    const Vector3 end = wall.GetEndVertexPositionRoomWallDirection();
    const Vector3 way = wall.GetWallDirection();
    // How far the object's middle is from the wall's start, measured along the wall. With 1.95
    // here and an object 1 wide, the line to the start is 1.45 long; on a wall of 5.9 the one to
    // the end is 3.45.
    const float along = Vector3::Dot(object.Pose().Position() - start, way);
    const float half = WallObjectShape(object).size.x / 2;
    const auto before = [&](Vector3 point) {
        // A negative distance goes against the normal, which is how the plan puts its lines on the
        // other side.
        point += wall.GetWallNormal(object.isInFrontFaceOfWall) * distance;
        return Vector3{point.x, height, point.z};
    };
    toStart.Measure(before(start + way * (along - half)), before(start));
    toEnd.Measure(before(start + way * (along + half)), before(end));
}

void ObjectWallDistanceController::SetWallAssetDistances2D(WallObjectEntity& object) {
    // Otherwise OnAfterFrame could go on measuring an object on a floor and take the same
    // planLines for it.
    selectedEntity = nullptr;
    aroundLines.Hide();
    planLines.BeginAgain();
    auto &toStart = planLines.Next(Owner()), &toEnd = planLines.Next(Owner());
    // The deeper of the two counts: a window of 0.1 in a wall of 0.2 gives 0.1, a cupboard of 0.6
    // gives 0.3.
    const float halfDepth = std::max(WallObjectShape(object).size.z, BuildMeasures::GetWidth()) / 2;
    // Scaled by the camera, so that the gap looks equally wide at every zoom: at 0.01 metres per
    // unit, 22 units are 0.22 metres. The camera must therefore be in place before this is called.
    const float behind =
        halfDepth + BEHIND_OBJECT * MetresPerUnit(*engine::Camera::Main(), object.Pose().Position());
    MeasureAlongWall(object, 0, -behind, toStart, toEnd);
    planLines.HideRest();
}

void ObjectWallDistanceController::SetWallAssetDistances3D(WallObjectEntity& object) {
    selectedEntity = nullptr;
    planLines.Hide();
    aroundLines.BeginAgain();
    const Vector3 position = object.Pose().Position();
    auto &toStart = aroundLines.Next(Owner()), &toEnd = aroundLines.Next(Owner());
    const WallEntity& wall = *object.m_attachedWall;
    // Counted from the middle of the wall, so half its width has to be crossed first: 0.05 and
    // 0.02 make 0.07.
    const float distance = wall.halfWidth + BEFORE_WALL;
    // The pose lies at the object's lower edge, hence half its height is added: a window 1 high
    // that hangs at 1 is measured along the wall at 1.5, and down to the floor from 1.
    MeasureAlongWall(object, position.y + WallObjectShape(object).size.y / 2, distance, toStart, toEnd);
    if (position.y > ON_FLOOR) {
        // What opens the wall has its line to the floor moved out as far as the other two; for the
        // rest it starts at the object's own position.
        const Vector3 aside = wall.GetWallNormal(object.isInFrontFaceOfWall) *
                              (OpensWall(object.m_wallAssetTypeSelected) ? distance : 0);
        aroundLines.Next(Owner()).Measure(position + aside, Vector3{position.x, 0, position.z} + aside);
    }
    // Hides the third line when the object measured before had one and this one stands on the
    // floor.
    aroundLines.HideRest();
}

}  // namespace app
