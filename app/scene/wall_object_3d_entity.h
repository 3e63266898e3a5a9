// An object of the catalogue on a wall: a door, a window, a picture.
#pragma once

#include "app/scene/wall_object_entity.h"

namespace app {

struct ObjectJson;

class WallObject3dEntity : public WallObjectEntity {
public:
    std::shared_ptr<ObjectJson> m_objectJson;
    engine::Vector3 ObjectDimensions;  // length, height, width in millimetres, of scalable doors and windows

    // Written in this save: a door belongs to two walls that lie back to back, and only one of them stores
    // it.
    void SetSavedStatus(bool isSaved) { saved = isSaved; }
    bool GetSavedStatus() const { return saved; }

private:
    bool saved = false;
};

}  // namespace app
