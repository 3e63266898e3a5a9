// What the scene's objects are copied from. Templates are inactive, so nothing in them runs or shows.
#pragma once

#include "engine/object/singleton.h"

namespace app {

class StaticResources : public engine::Singleton<StaticResources> {
public:
    engine::Ref<engine::SceneObject> m_VertexEntityPrefab, m_WallEntityPrefab, m_moldingEntityPrefab,
        m_locationInteriorEntityPrefab;

    // A copy of a template, awake when this returns.
    static engine::SceneObject& Copy(const engine::SceneObject& prefab, engine::SceneObject& parent,
                                     engine::Vector3 position = {}, engine::Quaternion rotation = {});

    void OnCreated() override;
};

}  // namespace app
