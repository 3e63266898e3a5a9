// What the scene's objects are copied from. Templates are inactive, so nothing in them runs or shows.
#pragma once

#include "engine/graphics/material.h"
#include "engine/object/singleton.h"

namespace engine {
class Light;
class MeshRenderer;
}  // namespace engine

namespace app {

class StaticResources : public engine::Singleton<StaticResources> {
public:
    engine::Ref<engine::SceneObject> m_VertexEntityPrefab, m_WallEntityPrefab, m_moldingEntityPrefab,
        m_locationInteriorEntityPrefab;

    // Not copied: what stands in every scene. Whoever makes it names it here.
    engine::Ref<engine::MeshRenderer> m_ground, m_grid;
    engine::Ref<engine::Light> m_directionalLight;           // the sun
    engine::Shared<engine::Material> m_skyboxMat;            // shows the sky's picture
    engine::Ref<engine::MeshRenderer> sphere360ImageViewer;  // shows a picture of all directions, from inside

    // A copy of a template, awake when this returns.
    static engine::SceneObject& Copy(const engine::SceneObject& prefab, engine::SceneObject& parent,
                                     engine::Vector3 position = {});

    void OnCreated() override;
};

}  // namespace app
