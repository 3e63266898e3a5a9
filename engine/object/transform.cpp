#include "engine/object/transform.h"

#include <cstring>

#include "engine/object/scene_object.h"

namespace engine {
namespace {

// A turn as it appears in a mirror: within a space whose axes have the signs of `scale`.
Quaternion Mirrored(Quaternion turn, Vector3 scale) {
    const float x = std::copysign(1.0f, scale.x), y = std::copysign(1.0f, scale.y),
                z = std::copysign(1.0f, scale.z);
    return {turn.x * y * z, turn.y * x * z, turn.z * x * y, turn.w};
}

// Says whether it was another one, to the last bit: the smallest steps add up.
template <class Value>
bool Replace(Value& value, const Value& wanted) {
    const bool isOther = std::memcmp(&value, &wanted, sizeof(Value)) != 0;
    value = wanted;
    return isOther;
}

}  // namespace

// Much is placed anew in each frame, where it is already. Nobody hears of that, or pictures would never rest.

void Transform::SetLocalPosition(Vector3 position) {
    if (Replace(localPosition, position)) Moved();
}

void Transform::SetLocalRotation(Quaternion rotation) {
    if (Replace(localRotation, rotation.Normalized())) Moved();
}

void Transform::SetLocalScale(Vector3 scale) {
    if (Replace(localScale, scale)) Moved();
}

void Transform::SetLocalPose(Vector3 position, Quaternion rotation, Vector3 scale) {
    SetLocalPosition(position);
    SetLocalRotation(rotation);
    SetLocalScale(scale);
}

Quaternion Transform::Rotation() const {
    Quaternion rotation = localRotation;
    for (const SceneObject* above = owner.Parent(); above; above = above->Parent()) {
        rotation = above->pose.localRotation * Mirrored(rotation, above->pose.localScale);
    }
    return rotation;
}

Quaternion Transform::ToLocal(Quaternion rotation) const {
    if (const SceneObject* parent = owner.Parent()) rotation = parent->pose.ToLocal(rotation);
    return Mirrored(localRotation.Inverse() * rotation, localScale);
}

Vector3 Transform::Scale() const {
    const Quaternion back = Rotation().Inverse();
    const Matrix4& matrix = World();
    return {(back * matrix.Direction(Vector3::Right())).x, (back * matrix.Direction(Vector3::Up())).y,
            (back * matrix.Direction(Vector3::Forward())).z};
}

void Transform::SetPosition(Vector3 position) {
    const SceneObject* parent = owner.Parent();
    SetLocalPosition(parent ? parent->pose.ToLocal(position) : position);
}

void Transform::SetRotation(Quaternion rotation) {
    const SceneObject* parent = owner.Parent();
    SetLocalRotation(parent ? parent->pose.ToLocal(rotation) : rotation);
}

const Matrix4& Transform::World() const {
    if (!worldKnown) {
        const Matrix4 local = Matrix4::Pose(localPosition, localRotation, localScale);
        const SceneObject* parent = owner.Parent();
        world = parent ? parent->pose.World() * local : local;
        worldKnown = true;
    }
    return world;
}

void Transform::RotateAround(Vector3 point, Vector3 axis, float degrees) {
    const Quaternion turn = Quaternion::AngleAxis(degrees, axis);
    const Quaternion rotation = Rotation();
    SetPosition(point + turn * (Position() - point));
    SetRotation(turn * rotation);
}

void Transform::LookAt(Vector3 target, Vector3 up) {
    SetRotation(Quaternion::LookRotation(target - Position(), up));
}

void Transform::Moved() {
    // Where the pose has not been read since the last move, everybody below knows already.
    if (!worldKnown) return;
    worldKnown = false;
    if (owner.hasFollowers) {
        for (const auto& component : owner.components) {
            if (component->type->wantsMoves) component->OnMoved();
        }
    }
    for (SceneObject* child : owner.children) child->pose.Moved();
}

}  // namespace engine
