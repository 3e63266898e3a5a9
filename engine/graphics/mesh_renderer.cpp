/*
 * Joins a mesh with a list of materials, one for each part, and sends their numbers for drawing.
 * Setters store a value and mark the content as changed, and Tell() writes it out. A second list
 * marks which materials are private copies; it may be shorter than the first, and what it lacks
 * counts as shared.
 */
#include "engine/graphics/mesh_renderer.h"

#include "engine/graphics/draw_commands.h"

namespace engine {
namespace {

constexpr std::string_view OWN_SUFFIX = " (Instance)";

}  // namespace

MeshRenderer::MeshRenderer(Shared<Mesh> mesh, Shared<Material> material) : mesh(std::move(mesh)) {
    if (material) materials.push_back(std::move(material));
}

// The copy shares all materials, the other's private ones included, until it asks for its own.
MeshRenderer::MeshRenderer(const MeshRenderer& original)
    : DrawnComponent(original),
      mesh(original.mesh),
      materials(original.materials),
      casting(original.casting),
      receiving(original.receiving) {}

void MeshRenderer::SetMesh(Shared<Mesh> newMesh) {
    Set(mesh, std::move(newMesh), CONTENT);
}

Shared<Material> MeshRenderer::SharedMaterial(int part) const {
    return part < static_cast<int>(materials.size()) && materials[part] ? materials[part] : nullptr;
}

void MeshRenderer::SetMaterial(Shared<Material> material, int part) {
    if (part >= static_cast<int>(materials.size())) materials.resize(part + 1);
    materials.at(part) = std::move(material);
    // A material that comes from outside counts as shared, so the next OwnMaterial() copies it.
    if (part < static_cast<int>(own.size())) own[part] = false;
    Change(CONTENT);
}

void MeshRenderer::SetMaterials(std::vector<Shared<Material>> all) {
    materials = std::move(all);
    own.clear();
    Change(CONTENT);
}

Shared<Material> MeshRenderer::OwnMaterial(int part) {
    const Shared<Material> shared = SharedMaterial(part);
    if (!shared) return nullptr;
    // In a copied renderer this list starts empty, so it makes its own copy even of a material
    // that was private to the original.
    own.resize(materials.size());
    if (own[part]) return shared;
    Shared<Material> copy = shared->Copy();
    // A copy of a private copy keeps a single suffix.
    if (!copy->name.ends_with(OWN_SUFFIX)) copy->name += OWN_SUFFIX;
    SetMaterial(copy, part);
    // Has to follow SetMaterial(), which clears this mark.
    own[part] = true;
    return copy;
}

void MeshRenderer::SetCastsShadows(ShadowCasting how) {
    Set(casting, how, CONTENT);
}

void MeshRenderer::SetReceivesShadows(bool receive) {
    Set(receiving, receive, CONTENT);
}

Bounds MeshRenderer::WorldBounds() const {
    return mesh ? mesh->LocalBounds().Transformed(Pose().World()) : Bounds{};
}

void MeshRenderer::Tell(CommandBuffer& changes, uint32_t parts) {
    DrawnComponent::Tell(changes, parts);
    if (!(parts & CONTENT)) return;
    toldMaterials.clear();
    // A part without a material gets an entry too, so that entry i still belongs to part i.
    for (const auto& material : materials) toldMaterials.push_back(Name(changes, material));
    draw::Put(changes, draw::Surface{Number(), Name(changes, mesh), toldMaterials,
                                     static_cast<uint32_t>(casting), receiving});
}

}  // namespace engine
