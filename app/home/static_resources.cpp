/*
 * Makes the templates once, as children of its own object, and hands out placed, active copies of
 * them.
 */
#include "app/home/static_resources.h"

#include "app/home/rooms/location_template.h"
#include "app/home/templates.h"

namespace app {

void StaticResources::OnCreated() {
    m_VertexEntityPrefab = MakeVertexTemplate(Owner());
    m_WallEntityPrefab = MakeWallTemplate(Owner());
    m_moldingEntityPrefab = MakeMoldingTemplate(Owner());
    m_locationInteriorEntityPrefab = MakeLocationTemplate(Owner());
}

engine::SceneObject& StaticResources::Copy(const engine::SceneObject& prefab, engine::SceneObject& parent,
                                           engine::Vector3 position) {
    engine::SceneObject& copy = engine::Scene::Copy(prefab, &parent);
    // The pose is set while the copy is still inactive, so whatever wakes with it is already in
    // its place.
    copy.pose.SetLocalPose(position, {}, engine::Vector3::One());
    copy.SetActive(true);
    return copy;
}

}  // namespace app
