// Where a scene object is: its pose within its parent, and in the world.
#pragma once

#include "engine/math/matrix.h"

namespace engine {

class SceneObject;

class Transform {
public:
    Vector3 LocalPosition() const { return localPosition; }
    Quaternion LocalRotation() const { return localRotation; }
    Vector3 LocalScale() const { return localScale; }
    Vector3 LocalEulerAngles() const { return localRotation.EulerAngles(); }
    void SetLocalPosition(Vector3 position);
    void SetLocalRotation(Quaternion rotation);
    void SetLocalScale(Vector3 scale);
    void SetLocalPose(Vector3 position, Quaternion rotation, Vector3 scale);

    Vector3 Position() const { return World().Position(); }
    Quaternion Rotation() const;
    // The world size of a unit along each of the object's axes; negative where the object is mirrored.
    Vector3 Scale() const;
    Vector3 EulerAngles() const { return Rotation().EulerAngles(); }
    void SetPosition(Vector3 position);
    void SetRotation(Quaternion rotation);
    void SetEulerAngles(Vector3 degrees) { SetRotation(Quaternion::Euler(degrees)); }

    Vector3 Right() const { return Rotation() * Vector3::Right(); }
    Vector3 Up() const { return Rotation() * Vector3::Up(); }
    Vector3 Forward() const { return Rotation() * Vector3::Forward(); }

    // From the object's space to the world's.
    const Matrix4& World() const;
    Vector3 ToWorld(Vector3 point) const { return World().Point(point); }
    Vector3 ToLocal(Vector3 point) const { return World().Inverse().Point(point); }
    // The rotation that a child must have to be turned like this in the world.
    Quaternion ToLocal(Quaternion rotation) const;

    void Translate(Vector3 way) { SetPosition(Position() + way); }
    void Rotate(Vector3 axis, float degrees) {
        SetRotation(Quaternion::AngleAxis(degrees, axis) * Rotation());
    }
    void RotateAround(Vector3 point, Vector3 axis, float degrees);
    void LookAt(Vector3 target, Vector3 up = Vector3::Up());

private:
    friend class SceneObject;
    explicit Transform(SceneObject& object) : owner(object) {}
    void Moved();  // this object and all below it are elsewhere now

    SceneObject& owner;
    Vector3 localPosition;
    Quaternion localRotation;
    Vector3 localScale = Vector3::One();
    mutable Matrix4 world;
    mutable bool worldKnown = false;  // never true below an object where it is false
};

}  // namespace engine
