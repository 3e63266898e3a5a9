/*
 * Turns a stored record back into a box by running the action that also makes new ones, then puts
 * the stored name, material and rotation on top.
 */
#include "app/home/objects/object_vexa_3d_entity_builder.h"

#include "app/home/objects/vexa_cube_entity.h"
#include "app/home/records/object_data.h"

namespace app {

VexaCubeEntity* ObjectVexa3dEntityBuilder::InstantiateFromData(const std::shared_ptr<ObjectVexaData>& data) {
    if (data->vexaType != "VexaCubeEntity" || !data->shapeData) return nullptr;
    VexaCubeEntity& box = GenerateCubeAction{.dimensions = data->shapeData->dimensions,
                                             .startPosition = data->position,
                                             .vexaData = data->objectVexa}
                              .GenerateShape();
    // The stored id replaces the name from GenerateShape, so that the box keeps its identity when
    // it is saved again.
    box.Owner().name = data->id;
    box.materialReference = data->materialReference;
    box.Pose().SetRotation(data->rotation);
    return &box;
}

}  // namespace app
