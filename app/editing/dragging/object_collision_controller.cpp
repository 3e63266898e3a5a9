#include "app/editing/dragging/object_collision_controller.h"

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/editing/picking/high_light_controller.h"
#include "app/placement/object_shape.h"
#include "app/ui/events/editing_events.h"

namespace app {

using engine::Vector3;

static constexpr float TOLERANCE = 0.02f;  // what stands against a wall isn't in it
static constexpr float LOWEST = 0.3f;      // a rug counts as so high: the core of walls begins above it
static constexpr float FLOOR_DEPTH = 10;   // lamps have their floor that far below

static bool Meets(const engine::OrientedBox& box, const char* layer) {
    std::array<engine::Collider*, 1> buffer;
    return !engine::Physics::OverlapBox(box, buffer, engine::Layers::Mask({layer})).empty();
}

// Around an object, from one height above its origin to another.
static engine::OrientedBox BoxBetween(const engine::Bounds& own, const ObjectPose& pose, float bottom,
                                      float top) {
    Vector3 middle = own.Center(), half = own.Size() / 2 - Vector3::One() * TOLERANCE;
    middle.y = (bottom + top) / 2;
    half.y = (top - bottom) / 2;
    return {pose.position + pose.rotation * middle, Vector3::Max(half, Vector3::One() * TOLERANCE),
            pose.rotation};
}

static float TopOf(const engine::Bounds& own) {
    return std::max(own.max.y, own.min.y + LOWEST);
}

void ObjectCollisionController::OnCreated() {
    SceneEvents::OnSelectionCleared.Add(this, &ObjectCollisionController::HideCollider);
}

bool ObjectCollisionController::IsInWall(const engine::Bounds& own, const ObjectPose& pose) {
    return !own.IsEmpty() && Meets(BoxBetween(own, pose, own.min.y, TopOf(own)), "Wall");
}

static bool IsDecoration(const ObjectEntity& object) {
    return object.m_objectJson && HasAnyWord(object.m_objectJson->filters.subType, {"decoracion"});
}

bool ObjectCollisionController::IsStuck(const ObjectEntity& object) {
    return !IsDecoration(object) && IsInWall(OwnBounds(object), ObjectPose::Of(object));
}

bool ObjectCollisionController::CanPlace(const ObjectEntity& object) {
    const engine::Bounds own = OwnBounds(object);
    const ObjectPose pose = ObjectPose::Of(object);
    return own.IsEmpty() || (!IsInWall(own, pose) &&
                             Meets(BoxBetween(own, pose, own.min.y - FLOOR_DEPTH, TopOf(own)), "Floor"));
}

void ObjectCollisionController::SetCollisionsToObject(ObjectEntity& object) {
    selectedObject = object;
    SetColorPlaceHolder();
}

void ObjectCollisionController::OnAfterFrame() {
    if (!selectedObject || !selectedObject->IsActive()) return;
    if (judged != ObjectPose::Of(*selectedObject)) SetColorPlaceHolder();
}

void ObjectCollisionController::SetColorPlaceHolder() {
    const ObjectEntity& object = *selectedObject;
    judged = ObjectPose::Of(object);
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    if (!style || !object.m_meshRenderer) return;
    HightLightController::Instance()->SetHightLight(
        object.m_meshRenderer->Owner(),
        IsDecoration(object) || CanPlace(object) ? style->activeSceneColor : style->errorColor);
}

}  // namespace app
