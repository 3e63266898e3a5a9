// The two faces of a wall: the rooms that they look at, and which of them the user works on.
#pragma once

#include "engine/math/vector.h"
#include "engine/object/object.h"

namespace engine {
class MeshRenderer;
class SceneObject;
}  // namespace engine

namespace app {

class ILocationBehaviour;
class WallEntity;

class WallFaces {
public:
    explicit WallFaces(WallEntity& wall) : _wallEntity(wall) {}

    // --- The active one, that the user works on ---
    int activeFace = 0;  // 0 front, 1 back, -1 none
    void SetActiveFace(const engine::SceneObject& picked);
    void SetFrontFaceActive() { activeFace = 0; }
    void SetBackFaceActive() { activeFace = 1; }
    bool IsFrontFaceActive() const { return activeFace == 0; }
    bool IsBackFaceActive() const { return activeFace == 1; }
    // True when only the front face looks at a room, and that is the wall's own.
    bool SetActiveFaceByRoom();
    void SetExteriorActiveFaceByRoom();
    engine::MeshRenderer* GetRenderer() const;  // null for none

    // --- Which are shown: of walls back to back, some faces can't be seen ---
    bool isFrontFaceEnable() const;
    bool isBackFaceEnable() const;
    bool CheckFrontFaceActive() const;  // nor has the user hidden it
    bool CheckBackFaceActive() const;   // and it belongs to a room inside another

    // --- The rooms that they look at, found by their floors; null when there is none ---
    engine::Ref<ILocationBehaviour> GetFrontFaceRoom() const { return GetRoomAdjacent(true); }
    engine::Ref<ILocationBehaviour> GetBackFaceRoom() const { return GetRoomAdjacent(false); }
    engine::Ref<ILocationBehaviour> GetRoomAdjacent(bool isFrontFace) const;
    bool HasRoom() const { return bool(activeLocation); }  // the picked face

    // --- Faces in one plane would flicker: those of walls in line are kept a hair's breadth apart ---
    static engine::Vector3 HairsBreadth(engine::Vector3 direction);  // another one each time
    void SeparateFaces();

private:
    engine::SceneObject& Face(bool isFrontFace) const;
    void SeparateFace(bool isFrontFace, engine::Vector3 direction);
    void SeparateFrom(WallEntity& other, bool isFrontFace, engine::Vector3 direction);

    WallEntity& _wallEntity;
    engine::Ref<ILocationBehaviour> activeLocation;
};

}  // namespace app
