/*
 * Makes boxes of a given size for the room or its ceiling and turns them into records.
 * GenerateShape() builds the container, entity, mesh and node in that order and hands back a
 * reference to the entity. GetData() later copies pose, size and material into a record that it
 * keeps in m_Data.
 */
#include "app/home/objects/vexa_cube_entity.h"

#include "app/catalogue/category_words.h"
#include "app/home/records/object_data.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/scene_events.h"
#include "app/home/world_manager.h"

namespace app {

std::shared_ptr<Data> VexaCubeEntity::GetData(bool regenerate) {
    // Without `regenerate` the kept record is returned as it is, so a later change of pose or
    // material shows only after a call with true.
    if (m_Data && !regenerate) return m_Data;
    auto data = std::make_shared<ObjectVexaData>();
    data->id = "Scalable_Cube_v_" + std::to_string(Id().Key());
    data->vexaType = "VexaCubeEntity";
    data->position = Pose().Position();
    data->rotation = Pose().Rotation();
    data->materialReference = materialReference;
    data->objectVexa = dataProviderRef;
    data->shapeData = std::make_shared<CubeData>();
    data->shapeData->dimensions = size;
    m_Data = data;
    return data;
}

bool VexaCubeEntity::HangsFromCeiling() const {
    return dataProviderRef && ContainsText(dataProviderRef->type, "techo");
}

VexaCubeEntity& GenerateCubeAction::GenerateShape() const {
    engine::SceneObject& container =
        engine::Scene::Create("CubeContainer", &WorldManager::Instance()->GetRoot());
    container.SetLayer(engine::Layers::Index("Asset"));
    container.pose.SetPosition(startPosition);
    auto& box = container.Add<VexaCubeEntity>();
    SceneEvents::Trigger_EntityMade(box);
    box.dataProviderRef = vexaData;
    engine::SceneObject& mesh = box.MakeMesh(container, dimensions, false);
    box.SetMeshObject(mesh, *mesh.Get<engine::MeshCollider>());
    box.InitialiseNode("Object3dNode", SceneNodeType::FloorObject);
    if (isCeilingCube) {
        engine::Vector3 place = startPosition;
        // Only x and z of the start position count here. A box 0.5 high gets its origin at
        // buildHeight - 0.5 - GetWidth() / 2.
        place.y = BuildMeasures::buildHeight - dimensions.y - BuildMeasures::GetWidth() / 2;
        container.pose.SetPosition(place);
    }
    return box;
}

}  // namespace app
