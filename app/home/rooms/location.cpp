/*
 * Puts a room together and keeps its parts in step. Walls and corners are held twice, as edges and
 * vertices of a graph and as nodes of the scene tree, while floor and ceiling are references
 * beside them. A first wall, walls that go on from it and one that closes the ring come before
 * CompleteRoom; objects are added through Decorate. Records not yet built stay listed on the
 * room's node, so that saving can include them. Saving and rendering expect both floor and ceiling
 * to exist.
 */
#include "app/home/rooms/location.h"

#include "app/home/joining/vertex_merged_entity_component.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/objects/object_3d_entity_builder.h"
#include "app/home/objects/object_vexa_3d_entity_builder.h"
#include "app/home/plan/plan_sign.h"
#include "app/home/records/location_data.h"
#include "app/home/render_nodes/render_node.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/floor_entity.h"
#include "app/home/shell/wall_entity_builder.h"
#include "app/home/tree/scene_picks.h"
#include "app/home/tree/scene_wall_node.h"
#include "app/home/world_manager.h"

namespace app {

using engine::Ref;
using engine::Vector3;

// Only the area sign and the reflection probe are handed over here, besides what Entity copies.
// Graph, floor, ceiling, node and behaviour are left at their defaults.
Location::Location(const Location& original)
    : Entity(original), m_RoomArea(original.m_RoomArea), m_ReflectionProbe(original.m_ReflectionProbe) {}

void Location::OnCreated() {
    // Comes first so that the behaviour is added to a room that already has its name, height and
    // node.
    SetupEntity();
    _locationBehaviour = Owner().Add<ILocationBehaviour>(*this);
}

void Location::SetupEntity() {
    Height = BuildMeasures::buildHeight;
    Owner().name = "Room_" + std::to_string(WorldManager::Instance()->hierarchyIterator->GetLocationCount());
    _sceneLocationNode = std::make_shared<SceneLocationNode>("LocationNode", SceneNodeType::Location);
    _sceneLocationNode->SetEntity(*this);
    // The structure has to be there before walls, corners, floor or ceiling are hung into it.
    _sceneLocationNode->CreateLocationStructure();
    SetEntityNode(_sceneLocationNode);
}

// --- Building ---

template <class Node = SceneNode>
static std::shared_ptr<Node> MakeNode(Entity& entity, SceneNodeType type) {
    auto node = std::make_shared<Node>(entity.Owner().name, type);
    // Linked both ways: the node finds its entity, and the entity its node.
    node->SetEntity(entity);
    entity.SetEntityNode(node);
    return node;
}

VertexEntity& Location::CreateVertex(Vector3 position) {
    VertexEntity& vertex = VertexEntityBuilder().InstantiateVertexEntity(position);
    vertex.Owner().Add<VertexMergedEntityComponent>();
    vertex.InjectLocationBehaviour(_locationBehaviour);
    _locationGraph.AddVertex(vertex);
    _sceneLocationNode->CreateVertexNode(MakeNode(vertex, SceneNodeType::Vertex));
    return vertex;
}

WallEntity& Location::CreateWall(const std::shared_ptr<WallData>& wallData) {
    // A statement of its own, so that the start is always created before the end; C++ leaves the
    // order of arguments open.
    VertexEntity& start = CreateVertex(wallData->GetInitialVertex());
    return CreateWall(start, CreateVertex(wallData->GetFinalVertex()), wallData);
}

WallEntity& Location::CreateWall(VertexEntity& startVertex, VertexEntity& endVertex,
                                 const std::shared_ptr<WallData>& wallData) {
    const auto record = [](VertexEntity& vertex) {
        // The cast is unchecked: a vertex has to give a VertData here.
        return std::static_pointer_cast<VertData>(vertex.GetData(true));
    };
    // The record takes over the corners really used, before the wall receives it and is built. For
    // ConcatWall and EncloseWalls these come from existing walls.
    wallData->SaveVerticesData(record(startVertex), record(endVertex));

    WallEntityBuilder builder;
    WallEntity& wall = builder.InstantiateWallEntity(startVertex, &endVertex);
    wall.Owner().Add<WallMergedEntityComponent>();
    wall.InjectLocationBehaviour(_locationBehaviour);
    wall.SetData(wallData);
    wall.Build();
    _locationGraph.AddEdge(wall);

    const auto node = MakeNode<SceneWallNode>(wall, SceneNodeType::Wall);
    _sceneLocationNode->CreateWallNode(node);
    wall.SetGroupNode(node);
    // Comes last, when the wall is built and has its place in graph and tree.
    if (!wallData->inWallObjects.empty() || !wallData->inWallLightObjects.empty()) {
        builder.InstantiateWallObjects(wall, *wallData);
    }
    return wall;
}

void Location::ConcatWall(const std::shared_ptr<WallData>& wallData) {
    if (!_locationGraph.CurrentWall) return;
    // The new wall shares this corner, so only the record's final vertex is created. After a wall
    // from A to B, a record from B to C adds just C.
    const auto start = _locationGraph.CurrentWall->m_endVertex;
    CreateWall(*start, CreateVertex(wallData->GetFinalVertex()), wallData);
}

void Location::EncloseWalls(const std::shared_ptr<WallData>& wallData) {
    if (!_locationGraph.CurrentWall) return;
    // Closes the ring without a new corner. A room of four walls takes one CreateWall, two
    // ConcatWall and this: 2 + 2 + 0 = 4 corners.
    CreateWall(*_locationGraph.CurrentWall->m_endVertex, *_locationGraph.RootWall().m_startVertex, wallData);
}

void Location::CreateFloor(const std::shared_ptr<FloorData>& floorData) {
    _floor = FloorEntityBuilder().InstantiateFloorEntity();
    _floor->InjectLocationBehaviour(_locationBehaviour);
    _floor->CreateMesh();
    _floor->SetData(floorData);
    _sceneLocationNode->CreateFloorNode(MakeNode(*_floor, SceneNodeType::Floor));
}

void Location::CreateCeiling(const std::shared_ptr<CeilingData>& ceilingData) {
    _ceiling = CeilingEntityBuilder().InstantiateFloorEntity();
    _ceiling->InjectLocationBehaviour(_locationBehaviour);
    _ceiling->CreateMesh();
    _ceiling->SetData(ceilingData);
    _sceneLocationNode->CreateCeilingNode(MakeNode(*_ceiling, SceneNodeType::Ceiling));
}

void Location::Decorate(std::vector<std::shared_ptr<Object3dData>> objects) {
    // Has to come before the routine starts, since the list is moved away there. Until an object
    // is built, GetData finds its record among the unbuilt.
    _sceneLocationNode->AddUnbuilt(objects);
    // For the object, not this component: those of a parked room go on arriving.
    engine::Routines::Start(Object3dEntityBuilder::InstantiateOverFrames(
                                std::move(objects), _sceneLocationNode, _locationBehaviour),
                            Owner().Id());
}

void Location::Decorate(const std::vector<std::shared_ptr<LightObject3dData>>& lamps) {
    _sceneLocationNode->AddUnbuilt(lamps);
    for (const auto& lamp : lamps) {
        // Built at once, not over frames. A lamp that can't be made stays listed as unbuilt, and
        // its record is still saved.
        if (auto* object = Object3dEntityBuilder().InstantiateObject3dFromData(lamp)) {
            object->InjectLocationBehaviour(_locationBehaviour);
            _sceneLocationNode->SetBuilt(lamp);
        }
    }
}

void Location::Decorate(const std::vector<std::shared_ptr<ObjectVexaData>>& boxes) {
    _sceneLocationNode->AddUnbuilt(boxes);
    for (const auto& record : boxes) {
        if (auto* box = ObjectVexa3dEntityBuilder().InstantiateFromData(record)) {
            // Boxes are hung below the floor here, by the node that they bring along.
            _sceneLocationNode->AddObjectNodeToFloor(box->GetEntityNode());
            _sceneLocationNode->SetBuilt(record);
        }
    }
}

void Location::CompleteRoom() {
    _locationBehaviour->GenerateWallMoldingsAndMaterials();
    _locationBehaviour->SetReflections();
    // Ends the chain: ConcatWall and EncloseWalls do nothing while there is no current wall.
    _locationGraph.CurrentWall = nullptr;
    _locationBehaviour->SetCeilingDependingOnWallHeight();
    _locationBehaviour->HideMeasurements();
}

// --- Floor and ceiling ---

FloorEntity& Location::GetFloor() const {
    // Needs CreateFloor to have run; GetCeiling, by contrast, gives null when there is none.
    return *_floor;
}

CeilingEntity* Location::GetCeiling() const {
    return _ceiling.Get();
}

engine::Bounds Location::GetFloorColliderBounds() const {
    return _floor ? _floor->GetBounds() : engine::Bounds{};
}

void Location::SetRoomArea(float newArea) {
    // Rounded to two decimals: 12.3456 becomes 1234.56, then 1235, then 12.35.
    Area = engine::Round(newArea * 100) / 100;
    m_RoomArea->SetArea(
        PlanSign::PlaceOfArea(_locationBehaviour->GetVerticesPositionInSequence(), GetFloorHoles()), Area);
}

void Location::EnableCeiling(bool enable) {
    if (!_ceiling) return;
    const Location* container = GetContainer();
    // A room is open if nothing contains it, or if CheckLocationType holds for its container. Only
    // an open room can show its ceiling. Inside a closed one the ceiling stays hidden, yet the
    // type is Interior, whatever was asked for.
    const bool isOpen = !container || container->GetLocationBehaviour()->CheckLocationType();
    _locationType = isOpen && !enable ? LocationType::Exterior : LocationType::Interior;
    _ceiling->SetVisibility(isOpen && enable);
    // Runs after this room is settled, because nested rooms ask their container in turn. Each is
    // switched by its own CheckLocationType, not by the value passed in here.
    for (Location& nested : _sceneLocationNode->NestedLocationsOnlySons()) {
        nested.EnableCeiling(!nested._locationBehaviour->CheckLocationType());
    }
}

LocationType Location::GetLocationType() const {
    // A ceiling in sight decides; otherwise the type that EnableCeiling last stored counts.
    return _ceiling && _ceiling->GetVisibilityStatus() ? LocationType::Interior : _locationType;
}

void Location::ReBuildLocationMesh() {
    // Meshes first, then the materials that go on them. Both floor and ceiling must exist.
    _floor->CreateMesh();
    _ceiling->CreateMesh();
    _locationBehaviour->ReallocateMaterials();
    _floor->ReallocateMaterial();
    _ceiling->ReallocateMaterial();
}

// --- Visibility ---

void Location::HideRoom() {
    _floor->HideMe();
    // Reaches nested rooms too and may store Exterior as the type.
    EnableCeiling(false);
    HideLocationAreaText();
}

static int ShownLayer() {
    return engine::Layers::Index("TopView");
}

void Location::ShowRoom() {
    _locationBehaviour->SetCeilingDependingOnWallHeight();
    _floor->ShowMe();
    // Its layer remembers whether the area was shown.
    m_RoomArea->Owner().Layer() == ShownLayer() ? ShowLocationAreaText() : HideLocationAreaText();
}

void Location::ShowLocationAreaText() {
    m_RoomArea->Owner().SetLayerOfAll(ShownLayer());
    m_RoomArea->Owner().SetActive(true);
}

void Location::HideLocationAreaText() {
    m_RoomArea->Owner().SetLayerOfAll(engine::Layers::Index("ExtendedWindow"));
    m_RoomArea->Owner().SetActive(false);
}

// --- Record, render and life ---

std::shared_ptr<Data> Location::GetData(bool) {
    auto data = LocationData::Make(_locationBehaviour->GetWallData(),
                                   std::static_pointer_cast<CeilingData>(_ceiling->GetData(false)),
                                   std::static_pointer_cast<FloorData>(_floor->GetData(false)));
    data->LocationType = GetLocationType();
    for (Object3dEntity& object : _sceneLocationNode->Objects3D()) {
        data->SetObject3dData(std::dynamic_pointer_cast<Object3dData>(object.GetData(false)));
    }
    for (VexaCubeEntity& box : _sceneLocationNode->GetOnlyVexaFloorObjects()) {
        data->SetCubeObjectData(std::dynamic_pointer_cast<ObjectVexaData>(box.GetData(true)));
    }
    // Adds what is still waiting or could not be built, so that saving while objects arrive loses
    // none of them.
    for (const auto& record : _sceneLocationNode->GetUnbuilt()) data->AddObject(record);
    m_Data = data;
    return data;
}

std::shared_ptr<RenderGroupNode> Location::GetRenderLocation(bool withCeiling) const {
    auto group = std::make_shared<RenderGroupNode>(Owner());
    // Kept in a variable because the exterior ceiling is made from this same node further down.
    const auto floor = _floor->GetRenderData();
    group->AddNode(floor);
    if (!withCeiling) return group;
    if (_ceiling->GetVisibilityStatus()) {
        _ceiling->CreateInteriorCeilingRenderNode(*group);
        _ceiling->CreateExteriorCeilingRenderNode(*group, *floor, ThicknessHalf);
    }
    // The rim is added even when the ceiling itself is hidden; only withCeiling leaves it out.
    _ceiling->CreateFrameCeilingRenderNode(*group);
    return group;
}

engine::Bounds Location::GetBounds() {
    return _locationBehaviour->OriginalBounds();
}

void Location::RelocateNode() {
    // Called while this room's node still hangs in the tree. Only then is the node taken out and a
    // container looked for anew.
    RebuildParentNode();
    _sceneLocationNode->DeleteNodeFromHierarchy();
    CheckIsLocationIsContainedByOther();
}

void Location::DestroyMe() {
    RebuildParentNode();
    _sceneLocationNode->RemoveSceneLocationNode();
}

void Location::OnDestroyNodeEntity() {
    engine::Scene::DestroyNow(&Owner());
}

void Location::OnDestroyed() {
    // Decorate starts its routine under the object's id, so it doesn't end with this component by
    // itself. Stopping it here keeps objects from being built into a room that is gone.
    engine::Routines::StopAllOf(Owner().Id());
}

}  // namespace app
