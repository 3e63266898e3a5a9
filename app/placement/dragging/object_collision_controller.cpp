/*
 * Judges whether an object may stand where it is, and colours it to match. SetCollisionsToObject
 * takes the object to watch and judges it at once; OnAfterFrame does so again when its pose
 * differs from the one kept in `judged`. Both go through SetColorPlaceHolder, which asks CanPlace
 * unless the object is decoration.
 */
#include "app/placement/dragging/object_collision_controller.h"

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/editing/picking/high_light_controller.h"
#include "app/placement/object_shape.h"

namespace app {

using engine::Vector3;

static constexpr float TOLERANCE = 0.02f;  // what stands against a wall isn't in it
static constexpr float LOWEST = 0.3f;      // a rug counts as so high: the core of walls begins above it
static constexpr float FLOOR_DEPTH = 10;   // lamps have their floor that far below

static bool Meets(const engine::OrientedBox& box, const char* layer) {
    // Room for one collider is enough, as only meeting something at all matters.
    std::array<engine::Collider*, 1> buffer;
    return !engine::Physics::OverlapBox(box, buffer, engine::Layers::Mask({layer})).empty();
}

bool ObjectCollisionController::CanPlace(const ObjectEntity& object) {
    const engine::Bounds own = OwnBounds(object);
    // Without any extent there is nothing that could be in a wall.
    if (own.IsEmpty()) return true;
    const engine::Transform& pose = object.Pose();
    const auto boxBetween = [&](float bottom, float top) {
        // Measured in the object's own space and turned with its pose below, so a slanted object
        // isn't judged by a wider upright box.
        Vector3 middle = own.Center(), half = own.Size() / 2 - Vector3::One() * TOLERANCE;
        middle.y = (bottom + top) / 2;
        half.y = (top - bottom) / 2;
        // Thin objects would get a negative size from the tolerance: 0.03 deep gives 0.015 - 0.02,
        // which is raised to 0.02.
        return engine::OrientedBox{pose.ToWorld(middle), Vector3::Max(half, Vector3::One() * TOLERANCE),
                                   pose.Rotation()};
    };
    const float top = std::max(own.max.y, own.min.y + LOWEST);
    return !Meets(boxBetween(own.min.y, top), "Wall") &&
           Meets(boxBetween(own.min.y - FLOOR_DEPTH, top), "Floor");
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
    // Noted with each judgement, or OnAfterFrame would repeat the wall and floor tests for an
    // object at rest.
    judged = ObjectPose::Of(object);
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    if (!style || !object.m_meshRenderer) return;
    // Decoration may be anywhere.
    const bool isDecoration =
        object.m_objectJson && HasAnyWord(object.m_objectJson->filters.subType, {"decoracion"});
    HightLightController::Instance()->SetHightLight(
        object.m_meshRenderer->Owner(),
        isDecoration || CanPlace(object) ? style->activeSceneColor : style->errorColor);
}

}  // namespace app
