// What boxes of the user's own size have in common, on floors, at ceilings and on walls.
#pragma once

#include <memory>
#include <string>

#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/mesh_collider.h"

namespace app {

struct ObjectVexa;
struct RenderGroupNode;

class IDimensionable {
public:
    virtual ~IDimensionable() = default;
    // In metres: along the box's z, y and x axes.
    virtual float GetLength() const = 0;
    virtual float GetHeight() const = 0;
    virtual float GetWidth() const = 0;
};

class VexaBox : public IDimensionable {
public:
    float GetLength() const override { return size.z; }
    float GetHeight() const override { return size.y; }
    float GetWidth() const override { return size.x; }
    const std::shared_ptr<ObjectVexa>& GetVexaData() const { return dataProviderRef; }  // its kind of box

    std::string materialReference = "Lacquer";  // is stored as it came; all boxes look alike

protected:
    // Puts a box into the container: in the middle of its xz plane and standing on it, or behind it.
    engine::SceneObject& MakeMesh(engine::SceneObject& container, engine::Vector3 dimensions, bool isBehind);
    std::shared_ptr<RenderGroupNode> MakeRenderNode(const engine::MeshRenderer& mesh) const;

    engine::Vector3 size;
    std::shared_ptr<ObjectVexa> dataProviderRef;
};

}  // namespace app
