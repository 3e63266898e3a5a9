// The scene's hub: where entities live, and how to ask for them.
#pragma once

#include <memory>

#include "app/home/rooms/wall_asset_types.h"
#include "app/home/tree/scene_hierarchy_iterator.h"
#include "engine/math/shapes.h"
#include "engine/object/singleton.h"

namespace app {

struct ObjectJson;

class WorldManager : public engine::Singleton<WorldManager> {
public:
    std::unique_ptr<SceneHierarchyIterator> hierarchyIterator;  // null before CreateSceneHierarchy()
    void CreateSceneHierarchy();                                // once, before the first frame
    void CleanInventory();                                      // destroys everything, for the next project

    // All entities stand below it, and it never moves.
    engine::SceneObject& GetRoot() const { return *m_root; }
    engine::Vector3 GetRoomCenter() const;  // the middle of all visible walls' corners
    engine::Rect GetScreenRect();
    int32_t resolutionWidth = 0, resolutionHeight = 0;  // of the screen at the start
    static WallAssetTypes ParseWallAssetType(const ObjectJson& object);

    void OnCreated() override;

private:
    engine::Ref<engine::SceneObject> m_root;
    engine::Rect m_screenRect;
};

}  // namespace app
