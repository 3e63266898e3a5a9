/*
 * Shows a product as soon as its mesh and materials have been loaded, with a translucent box in
 * its place until then. InitSettings sizes that box and sends both requests; the answers may come
 * in either order, and each leads to TestIsReady, which waits until no slot of m_materials is
 * null. With the mesh there too, it dresses the model, lets the box dissolve and sets the light of
 * a lamp. Bounds, record and render data can be asked for before that, so they have a way to
 * answer without the mesh or the light.
 */
#include "app/home/objects/object_entity.h"

#include <algorithm>

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/assets/texture_compression_loader.h"
#include "app/catalogue/category_words.h"
#include "app/catalogue/records/material_json.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/objects/light_controller.h"
#include "app/home/objects/object_place_holder_controller.h"
#include "app/home/records/object_data.h"
#include "app/home/render_nodes/render_object_node.h"
#include "app/home/render_nodes/render_view.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/ui/events/network_events.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/mesh_collider.h"

namespace app {

using engine::Bounds;
using engine::Ref;
using engine::Shared;
using engine::Vector3;

static constexpr float METRES = WallEntity::FURNITURE_SCALE;  // in a millimetre
static constexpr const char* MODEL = "Model";
static constexpr float FLOOR_SEARCH = 10;  // how far below an object its floor is looked for

ObjectEntity::ObjectEntity() = default;

// --- Shape ---

Bounds ObjectEntity::GetBounds() {
    // Once the model is there, this is the box SetMeshObject measured. Its centre stays where the
    // object stood at that moment, so only its size is good after a move.
    if (m_meshRenderer || !m_objectJson) return originalBounds;
    const ObjectJson& product = *m_objectJson;
    // A cube of the longest side has room for the product in whichever quarter turn it stands. For
    // 1000 by 2000 by 500 mm it is 2 m wide, with its centre 1 m above the origin.
    const float side = std::max({product.GetLength(), product.GetHeight(), product.GetWidth()}) * METRES;
    const Vector3 middle = Vector3::Up() * (product.GetHeight() * METRES / 2);
    return Bounds::Around(Pose().Position() + middle, Vector3::One() * side);
}

Bounds ObjectEntity::GetRendererBounds() const {
    if (m_meshRenderer) return m_meshRenderer->WorldBounds();
    return m_placeHolderController ? m_placeHolderController->WorldBounds() : Bounds{};
}

engine::OrientedBox ObjectEntity::GetOrientedBounds() {
    // The centre comes from the renderer, as that of GetBounds doesn't follow the object. The size
    // comes from GetBounds, as the renderer's box grows when the object is turned.
    return {GetRendererBounds().Center(), GetBounds().Size() / 2, Pose().Rotation()};
}

bool ObjectEntity::IsOfKind(const char* firstSubType) const {
    const auto& subType = m_objectJson->filters.subType;
    // Only the first sub type decides: {"objeto", "techo"} doesn't hang from the ceiling. The
    // argument must be in lower case already, as only the record's word is lowered.
    return !subType.empty() && LowerCase(subType.front()) == firstSubType;
}

bool ObjectEntity::HangsFromCeiling() const {
    return m_objectJson && IsOfKind("techo");
}

void ObjectEntity::SetMeshObject(engine::SceneObject& meshObject, engine::Collider& collider) {
    m_meshRenderer = meshObject.Get<engine::MeshRenderer>();
    m_meshCollider = collider;
    const engine::Quaternion rotation = Pose().Rotation();
    // World bounds lie along the world's axes: a base of 1 by 0.5 m turned by 45 degrees would
    // measure about 1.06 m both ways. So the object is turned straight for the measurement and
    // then back.
    Pose().SetRotation({});
    originalBounds = m_meshRenderer->WorldBounds();
    Pose().SetRotation(rotation);
}

// --- Loading ---

void ObjectEntity::SetupEntity() {
    // A second call must not make a second box or report progress twice.
    if (m_placeHolderController) return;
    m_placeHolderController = ObjectPlaceHolderController::Make(Owner());
    m_placeHolderController->OnFadeCompleted.Add(this, &ObjectEntity::ReportProgress);
}

void ObjectEntity::InitSettings() {
    SetupEntity();
    m_placeHolderController->SetDimensions(m_objectJson->GetNewLength(), m_objectJson->GetNewHeight(),
                                           m_objectJson->GetWidth());
    // This goes before the mesh request: should the mesh come at once, m_materials must already
    // have its empty slots, or TestIsReady would take the missing materials for none needed.
    RequestMaterials();
    AssetResourceHandler::GetModelObject(m_objectJson->low.model3D_id,
                                         [self = Ref(*this)](const Shared<engine::Mesh>& mesh) {
                                             if (self) self->SetMeshGameObject(mesh);
                                         });
}

void ObjectEntity::UpdateObject(const std::shared_ptr<ObjectJson>& objectJson) {
    if (objectJson->_id == m_objectJson->_id) return;
    m_objectJson = objectJson;
    const Dimensions& size = objectJson->info.dimensions;
    m_placeHolderController->SetDimensions(size.length, size.height, size.width);
    m_placeHolderController->SetVisible();
    // The mesh stays, as variants share it; it is only hidden until the new materials are there.
    // It may also not have come yet, and then the first request still brings it.
    if (m_meshRenderer) m_meshRenderer->SetEnabled(false);
    RequestMaterials();
}

void ObjectEntity::RequestMaterials() {
    // A null slot stands for a material that is still awaited. The index keeps each one at its
    // part of the mesh, whatever the order of arrival.
    m_materials.assign(m_objectJson->low.materials_ids.size(), nullptr);
    // Answers for an earlier variant must not get in here: after a change from three materials to
    // one, index 2 would lie outside m_materials.
    const auto take =
        materialRequest.Ask(*this, [this](size_t index, const Shared<engine::Material>& material) {
            m_materials[index] = material;
            TestIsReady();
        });
    // The callback keeps the record it was asked for, since m_objectJson may be another one by
    // then.
    AssetResourceHandler::UpdateMaterialInfo(m_objectJson, [take, object = m_objectJson](size_t index) {
        if (!take.IsAwaited()) return;
        AssetResourceHandler::GetMaterial([take, index](const auto& material) { take(index, material); },
                                          object->low.materialJson[index],
                                          TextureCompressionLoader::SetupObjectSize(object->info.dimensions));
    });
    // Without materials no answer comes that would call it.
    if (m_materials.empty()) TestIsReady();
}

void ObjectEntity::SetMeshGameObject(const Shared<engine::Mesh>& mesh) {
    engine::SceneObject& model = engine::Scene::Create(MODEL);
    model.SetParent(&Owner(), engine::Keep::LocalPose);
    model.SetLayer(Owner().Layer());
    // The half turn and the mirroring scale have their counterpart in GetRenderAssetData; change
    // them together.
    model.pose.SetLocalPose({}, engine::Quaternion::Euler(0, 180, 0), GetMeshScale());
    model.Add<engine::MeshRenderer>(mesh).SetEnabled(false);
    const Bounds& shape = mesh->LocalBounds();
    if (NeedsExactCollider()) {
        SetMeshObject(model, model.Add<engine::MeshCollider>(mesh));
    } else {
        SetMeshObject(model, model.Add<engine::BoxCollider>(shape.Center(), shape.Size()));
    }
    // Subclasses may move the object here. It has been measured by now, but is neither shown nor
    // lit yet.
    OnMeshArrived();
    TestIsReady();
}

void ObjectEntity::TestIsReady() {
    if (std::find(m_materials.begin(), m_materials.end(), nullptr) != m_materials.end()) return;
    if (m_meshRenderer) {
        m_meshRenderer->SetMaterials(m_materials);
        m_meshRenderer->SetEnabled(true);
        m_placeHolderController->SetInvisible();
        // Comes after SetMaterials, as the light also colours the bulb's new material.
        SetLight();
        OnLooksChanged();
    }
    ObjectIsReady.Raise(*this);
}

void ObjectEntity::ReportProgress() {
    NetworkEvents::Trigger_LoadProgress(1);
    NetworkEvents::Trigger_LoadUpdateTasks();
}

// --- Lamps ---

std::shared_ptr<LightData> ObjectEntity::GetLightData() const {
    // A record saved before the model arrives thus keeps the stored light instead of losing it.
    return light ? std::make_shared<LightData>(light->GetLightData()) : storedLight;
}

// A bulb is a part of the model with such a material. Those that haven't come yet may be one.
static bool MayBeBulb(const std::shared_ptr<MaterialJson>& material) {
    return !material || HasAnyWord(material->filters.subType, {"luzpuntual", "luz puntual"});
}

bool ObjectEntity::IsLamp() const {
    // Unlike IsOfKind, this looks for the text within each sub type, so "lamparas de iluminacion"
    // counts.
    return AnyContainsText(m_objectJson->filters.subType, "iluminacion");
}

// The light shines from the middle of each bulb.
void ObjectEntity::SetLight() {
    if (light) {
        // Its colour is also that of the bulb, which has a new material.
        return light->SetColorTemperature(light->CurrentTemp, light->LastStatus);
    }
    if (!IsLamp()) return;
    const engine::Mesh& mesh = *m_meshRenderer->GetMesh();
    const MaterialJsonList& materials = m_objectJson->low.materialJson;
    engine::SceneObject& model = m_meshRenderer->Owner();
    // Material i belongs to part i of the mesh. The two counts may differ, so the loop ends with
    // the shorter one.
    for (size_t i = 0; i < materials.size() && static_cast<int>(i) < mesh.PartCount(); ++i) {
        if (!MayBeBulb(materials[i])) continue;
        const Vector3 middle = mesh.PartBounds(static_cast<int>(i)).Center();
        if (light) {
            light->AddBulb(model.pose.ToWorld(middle));
        } else {
            // The listener has to create the LightController below the model before it returns,
            // since it is looked up right after. Further bulbs are added to that same light. The
            // listener gets the place within the model, AddBulb gets it in the world.
            InstanceLights.Raise(model, middle, storedLight.get());
            light = model.GetBelow<LightController>(engine::Inactive::Include);
        }
    }
}

// --- In the scene tree ---

void ObjectEntity::InitialiseNode(const char* name, SceneNodeType type) {
    auto node = std::make_shared<SceneLocationNode>(name, type);
    node->SetEntity(*this);
    SetEntityNode(std::move(node));
    AddObjectEntityToLocationHierarchy();
}

void ObjectEntity::AddObjectEntityToLocationHierarchy() {
    static const engine::LayerMask FLOORS = engine::Layers::Mask({"Floor"});
    // Starting 1 m higher lets the ray meet a floor the object stands exactly on. For an upright
    // object at height 0 it runs from 1 down to -9.
    const engine::Ray downwards{Pose().Position() + Vector3::Up(), -Pose().Up()};
    const auto hit = engine::Physics::Raycast(downwards, FLOOR_SEARCH, FLOORS);
    if (auto* floor = hit ? hit->object->Get<FloorEntity>() : nullptr) {
        floor->AddObject3dNode(EntityNode);
    } else {
        SceneHierarchyBuilder::Instance().AddObject3DNode(EntityNode);
    }
}

void ObjectEntity::OnDestroyNodeEntity() {
    engine::Scene::DestroyNow(&Owner());
}

// --- Record and render ---

// Objects move a little when they come to stand in the scene; the record has the place before that.
Vector3 ObjectEntity::GetStoredPosition() const {
    const Vector3 position = Pose().Position();
    // An object 2 m high that was put at height 3 hangs with its origin at 1, and 3 is stored
    // again. Before the model is there, the measured size is zero and the object hasn't been
    // lowered.
    if (HangsFromCeiling()) return position + Vector3::Up() * originalBounds.Size().y;
    if (IsOfKind("pared")) return position + Pose().Forward() * (m_objectJson->GetWidth() * METRES / 2);
    return position;
}

std::shared_ptr<RenderLightSettings> ObjectEntity::GetRenderLightData() const {
    if (light) return light->GetRenderLightData();
    const MaterialJsonList& materials = m_objectJson->low.materialJson;
    // Without a light so far, the records of the materials decide, and one that hasn't come counts
    // as a bulb.
    const bool willShine = IsLamp() && std::any_of(materials.begin(), materials.end(), MayBeBulb);
    return willShine ? LightController::GetRenderLightData(storedLight.get()) : nullptr;
}

// The service has the model, also when it is still on its way to this device.
std::shared_ptr<RenderGroupNode> ObjectEntity::GetRenderAssetData() const {
    auto group = std::make_shared<RenderGroupNode>(Owner());
    group->transform.rotationAngles.y -= 180;  // as models are turned here
    std::shared_ptr<RenderNodeBase> product;
    if (auto light = GetRenderLightData()) {
        product = std::make_shared<RenderLightObjectNode>(m_objectJson->_id, std::move(light));
    } else {
        product = std::make_shared<RenderObjectNode>(m_objectJson->_id);
    }
    const Vector3 scale = GetMeshScale();
    product->name = MODEL;
    // The scale goes out without its mirroring: {-1, 1, 1} becomes {1, 1, 1}.
    product->transform.scale = {std::fabs(scale.x), std::fabs(scale.y), std::fabs(scale.z)};
    group->AddNode(std::move(product));
    return group;
}

}  // namespace app
