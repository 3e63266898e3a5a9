// The base of what is placed in rooms: furniture, doors, lamps, boxes of the user's own size.
#pragma once

#include "app/core/latest_request.h"
#include "app/home/entity.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/physics.h"
#include "engine/time/event.h"

namespace app {

class LightController;
class ObjectPlaceHolderController;
struct ObjectJson;
struct RenderGroupNode;
struct RenderLightSettings;

class ObjectEntity : public Entity {
public:
    ObjectEntity();

    std::shared_ptr<ObjectJson> m_objectJson;  // the product; null for boxes of the user's own size

    // --- Shape; while the model is on its way, that of a box in its place ---
    engine::Ref<engine::MeshRenderer> m_meshRenderer;  // null until the model has arrived
    engine::Ref<engine::Collider> m_meshCollider;
    engine::Bounds GetBounds() override;       // measured without its rotation
    engine::Bounds GetRendererBounds() const;  // in the world, as it stands
    engine::OrientedBox GetOrientedBounds();
    virtual bool HangsFromCeiling() const;

    // --- Products ---
    // Shows another variant of the same model.
    virtual void UpdateObject(const std::shared_ptr<ObjectJson>& objectJson);
    // All materials have arrived; told again when the model comes after them.
    engine::Event<ObjectEntity&> ObjectIsReady;
    // A lamp asks for its light: inside this object, at this place, as it was stored or, for null, as usual.
    static inline engine::Event<engine::SceneObject&, engine::Vector3, const LightData*> InstanceLights;
    // Of a lamp; as they were stored, until it has its light. Null for whatever is no lamp.
    std::shared_ptr<LightData> GetLightData() const;
    void SetLightData(std::shared_ptr<LightData> stored) { storedLight = std::move(stored); }

    virtual std::shared_ptr<RenderGroupNode> GetRenderAssetData() const;

    void SetData(const std::shared_ptr<Data>& data) override { m_Data = data; }
    std::string GetId() const override { return Owner().name; }
    void HideMe() override { Owner().SetActive(false); }
    void ShowMe() override { Owner().SetActive(true); }
    void RelocateNode() override { AddObjectEntityToLocationHierarchy(); }
    void OnDestroyNodeEntity() override;

protected:
    void SetupEntity() override;
    // Starts loading the product. It must stand in its place already.
    void InitSettings();
    void InitialiseNode(const char* name, SceneNodeType type);
    // The node goes to the room on whose floor the object stands.
    virtual void AddObjectEntityToLocationHierarchy();

    void SetMeshObject(engine::SceneObject& meshObject, engine::Collider& collider);
    engine::Vector3 GetStoredPosition() const;

    // --- What kinds of products differ in ---
    virtual engine::Vector3 GetMeshScale() const { return {-1, 1, 1}; }  // models come mirrored
    virtual bool NeedsExactCollider() const { return true; }             // or a box around it will do
    virtual void OnMeshArrived() {}
    virtual void OnLooksChanged() {}  // the model is there with its materials, or with others

    engine::Ref<ObjectPlaceHolderController> m_placeHolderController;

private:
    bool IsOfKind(const char* firstSubType) const;  // in lower case
    void RequestMaterials();
    void SetMeshGameObject(const engine::Shared<engine::Mesh>& mesh);
    void TestIsReady();
    bool IsLamp() const;
    void SetLight();
    std::shared_ptr<RenderLightSettings> GetRenderLightData() const;  // null: it doesn't shine
    void ReportProgress();

    engine::Bounds originalBounds;
    std::vector<engine::Shared<engine::Material>> m_materials;
    LatestRequest materialRequest;
    engine::Ref<LightController> light;  // of a lamp, once it has its model
    std::shared_ptr<LightData> storedLight;
};

}  // namespace app
