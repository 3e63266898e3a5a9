/*
 * Places one piece of moulding between two points and remembers its material for when it has no
 * object. GetMaterial asks the renderer while there is one; UnassignObject therefore stores the
 * answer before it lets go of the object, which it does not destroy.
 */
#include "app/home/moldings/molding_section.h"

#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Quaternion;
using engine::Vector3;

void MoldingSection::SetupMoldingSection(engine::SceneObject& newMoldingObject, Vector3 startPosition,
                                         Vector3 endPosition, Quaternion rotationOffset, bool inverseScale) {
    moldingObject = newMoldingObject;
    moldingObjectRenderer = newMoldingObject.GetBelow<engine::MeshRenderer>(engine::Inactive::Include);
    const Vector3 way = endPosition - startPosition;
    const Vector3 intoWall = Vector3::Cross(way.Normalized(), Vector3::Up());
    moldingObject->pose.SetPosition(startPosition);
    moldingObject->pose.SetRotation(Quaternion::LookRotation(intoWall) * rotationOffset);
    // The piece is a metre long, so its length is its scale: 2.5 metres give 2.5. The negative
    // scale mirrors it; if rotationOffset is a half turn about the upright axis, it still runs
    // from start to end.
    moldingObject->pose.SetLocalScale({inverseScale ? -way.Length() : way.Length(), 1, 1});
}

engine::Shared<engine::Material> MoldingSection::GetMaterial() const {
    return moldingObjectRenderer ? moldingObjectRenderer->SharedMaterial() : material;
}

void MoldingSection::UnassignObject() {
    material = GetMaterial();
    moldingObject = nullptr;
    moldingObjectRenderer = nullptr;
}

}  // namespace app
