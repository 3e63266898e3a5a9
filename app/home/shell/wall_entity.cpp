/*
 * Ties a wall to its two corners, to the companions that build, show and measure it, and to its
 * place in the scene tree. Initialise has to run before a corner is set, because setting one
 * updates the line in the plan. A corner that moves calls FollowCorners, which works out the
 * length anew and places the wall once it has both ends. While the wall is being drawn there is no
 * end corner, and the plan's line stands in for it. Parking the wall for undo takes its objects
 * along, and destroying it releases its corners.
 */
#include "app/home/shell/wall_entity.h"

#include "app/core/utils.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/objects/wall_object_entity.h"
#include "app/home/plan/wall_measures_and_line_renderer.h"
#include "app/home/records/wall_data.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/merged_entity_component.h"
#include "app/home/rooms/utils_walls.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/rooms/wall_builder.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_materials.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/tree/scene_hierarchy_builder.h"
#include "app/home/tree/scene_wall_node.h"
#include "app/home/world_manager.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/mesh_collider.h"
#include "engine/physics/physics.h"

namespace app {

using engine::Quaternion;
using engine::Ref;
using engine::Vector3;

static constexpr size_t MOST_COLLISIONS = 20;

WallEntity::WallEntity(WallParts parts)
    : WallParts(parts), _wallBuilder(std::make_unique<WallBuilder>(*this)) {}
// Takes over the template's parts but no measures, corners or record, so a copy needs Initialise
// as well. The builder is made anew because it works on the wall it was given.
WallEntity::WallEntity(const WallEntity& original)
    : Entity(original),
      IResizableWall(),
      WallParts(original),
      _wallBuilder(std::make_unique<WallBuilder>(*this)) {}
WallEntity::~WallEntity() = default;

void WallEntity::Initialise() {
    _wallData = WallData::Make();
    // Sets the measures before the companions are made from this wall. The mouldings are not among
    // them and stay null for now.
    SetupEntity();
    _wallFaces = std::make_unique<WallFaces>(*this);
    _wallVisibility = std::make_unique<WallVisibility>(*this);
    _wallAssets = std::make_unique<WallAssets>(*this);
    _wallMaterials = std::make_unique<WallMaterials>(*this);
    _wallMeasuresAndLineRenderer = std::make_unique<WallMeasuresAndLineRenderer>(*this);
}

void WallEntity::SetupEntity() {
    // The number of rooms, the index among the siblings and three random characters, which help to
    // tell apart walls whose numbers are the same.
    Owner().name = "Wall_" + std::to_string(WorldManager::Instance()->hierarchyIterator->GetLocationCount()) +
                   "_" + std::to_string(Owner().Index()) + "_" + Utils::RandomString(3);
    height = BuildMeasures::buildHeight;
    width = BuildMeasures::GetWidth();
    halfWidth = width / 2;
}

// --- Corners ---

void WallEntity::SetStartVertex(VertexEntity& vertex) {
    // The corner and the wall know each other. The wall's side is set first, and OnDestroyed
    // undoes the corner's side.
    m_startVertex = vertex;
    vertex.AddAttachedWall(*this);
    _wallMeasuresAndLineRenderer->UpdateLineRenderPositions();
}

void WallEntity::SetEndVertex(VertexEntity& vertex) {
    m_endVertex = vertex;
    vertex.AddAttachedWall(*this);
    _wallMeasuresAndLineRenderer->UpdateLineRenderPositions();
}

bool WallEntity::IsVertexBelongToWall(const VertexEntity& vertex) const {
    return m_startVertex == &vertex || m_endVertex == &vertex;
}

VertexEntity* WallEntity::GetOppositeVertex(const VertexEntity& vertex) const {
    if (!m_startVertex || !m_endVertex) return nullptr;
    // A corner that doesn't belong to this wall gets the start.
    return m_startVertex == &vertex ? m_endVertex.Get() : m_startVertex.Get();
}

Ref<VertexEntity> WallEntity::GetCoincidentVertex(const VertexEntity& vertex) const {
    // Compares places, not identities, so a corner of another wall can be passed. The start has to
    // exist.
    const bool isStart = Utils::IsSameVertexPosition(m_startVertex->GetPosition(), vertex.GetPosition());
    return isStart ? m_startVertex : m_endVertex;
}

std::pair<Ref<VertexEntity>, Ref<WallEntity>> WallEntity::SetSuccesiveWall(WallEntity& currentWall,
                                                                           Vector3 newPosition) {
    return _locationBehaviour->AddSuccessiveWallTo(currentWall, newPosition);
}

// While a wall is being drawn, its line in the plan ends where the pointer is.
Vector3 WallEntity::GetEndPosition() const {
    if (m_endVertex) return m_endVertex->GetPosition();
    const Vector3 end = m_lineRenderer->Points()[1];
    // Only x and z come from the line; the height is the start's, so that lengths and directions
    // stay level.
    return {end.x, m_startVertex->GetPosition().y, end.z};
}

void WallEntity::FollowCorners() {
    const Vector3 start = m_startVertex->GetPosition(), end = GetEndPosition();
    // Half a thickness comes off at either end: corners 8 m apart with a half thickness of 0.05
    // give a length of 7.9. The start corner has to exist.
    const Vector3 inwards = (end - start).Normalized() * halfWidth;
    wallLenght = Vector3::Distance(start + inwards, end - inwards);
    // A wall that is still being drawn gets its length but isn't placed yet.
    if (IsWallCompleted()) _wallBuilder->Place();
}

void WallEntity::SetWallLenght() {
    if (!m_startVertex) return;
    FollowCorners();
    _wallMeasuresAndLineRenderer->SetLength(m_startVertex->GetPosition(), GetEndPosition());
}

// --- Directions ---

Vector3 WallEntity::GetWallDirection() const {
    if (!m_startVertex || !m_endVertex) return {};
    return (m_endVertex->GetPosition() - m_startVertex->GetPosition()).Normalized();
}

Vector3 WallEntity::GetWallNormal() const {
    const Vector3 way = (GetEndPosition() - m_startVertex->GetPosition()).Normalized();
    // A quarter turn of the way in the floor's plane. A wall along x, with the way (1, 0, 0),
    // gives (0, 0, 1), so its front face looks towards negative z. It also works while the wall is
    // being drawn, when GetWallDirection answers zero.
    return {-way.z, 0, way.x};
}

Vector3 WallEntity::GetWallNormal(bool isFrontFace) const {
    return isFrontFace ? -GetWallNormal() : GetWallNormal();
}

Quaternion WallEntity::GetWallRotation() const {
    // The angle is measured from the wall's direction to forward, so its sign is turned to lead
    // the other way.
    return Quaternion::AngleAxis(-Vector3::SignedAngle(GetWallDirection(), Vector3::Forward(), Vector3::Up()),
                                 Vector3::Up());
}

Vector3 WallEntity::GetFaceNormal(bool isFrontFace) const {
    // The face is flat, so its first normal stands for the whole. The mesh has to be built by
    // then.
    return (isFrontFace ? m_frontRenderer : m_backRenderer)->GetMesh()->Normals().at(0);
}

Vector3 WallEntity::GetStartVertexPositionRoomWallDirection() const {
    return m_startVertex->GetPosition() + GetWallDirection() * halfWidth;
}

Vector3 WallEntity::GetEndVertexPositionRoomWallDirection() const {
    return m_endVertex->GetPosition() - GetWallDirection() * halfWidth;
}

void WallEntity::SetLocationCollisions(std::vector<Ref<Location>>& locationCollisions) {
    const Vector3 start = m_startVertex->GetPosition(), way = m_endVertex->GetPosition() - start;
    // The box is given by its middle and half its size: x runs along the wall, y from the floor at
    // 0 up to the height, and z through the thickness, since the rotation looks along the normal.
    // Both corners have to exist.
    const engine::OrientedBox box{{start.x + way.x / 2, height / 2, start.z + way.z / 2},
                                  {way.Length() / 2, height / 2, halfWidth},
                                  Quaternion::LookRotation(GetWallNormal())};
    std::array<engine::Collider*, MOST_COLLISIONS> buffer;
    const auto atStart = m_startVertex->GetAttachedWalls(), atEnd = m_endVertex->GetAttachedWalls();
    for (engine::Collider* collider :
         engine::Physics::OverlapBox(box, buffer, engine::Layers::Mask({"WallFace"}))) {
        const auto* wall = collider->Owner().GetAbove<WallEntity>();
        // Neighbours at the corners touch the box anyway and would always count. The wall itself,
        // while active, is attached to both of its corners and drops out in the same way.
        if (!wall || Contains(atStart, wall) || Contains(atEnd, wall)) continue;
        AddOnce(locationCollisions, wall->GetLocationBehaviour()->GetLocation());
    }
}

// --- Being parked for undo ---

void WallEntity::HideMe() {
    // Each takes itself off the wall while it is hidden. Parked, it counts nowhere.
    for (const auto& object : _wallAssets->GetAllAttachedWallObjects()) {
        // Remembered here because the wall's own list no longer has the object once it is hidden.
        hiddenWithMe.push_back(object);
        SceneHierarchyBuilder::Instance().AddUndoCommandNode(object->GetEntityNode());
        object->HideMe();
    }
    _wallVisibility->HideWall();
    _wallMeasuresAndLineRenderer->HideMeasurements();
    Owner().SetActive(false);
    if (auto* merged = GetEntityComponent<MergedEntityComponent>()) merged->UnmergeEntities();
}

void WallEntity::ShowNoMerge() {
    Owner().SetActive(true);
    // The list is emptied before the objects come back, so showing the wall twice restores them
    // once. Each gets its node back in the tree before it is shown. References to objects
    // destroyed meanwhile are skipped.
    for (const auto& object : std::exchange(hiddenWithMe, {})) {
        if (!object) continue;
        object->RelocateNode();
        object->ShowMe();
    }
    _wallVisibility->SetShowWall();
    _wallVisibility->FadeWhatHangsOnIt();  // the camera may have turned meanwhile
}

void WallEntity::ShowMe() {
    ShowNoMerge();
    if (auto* merged = GetEntityComponent<MergedEntityComponent>()) merged->MergeEntities();
}

// --- In the scene tree ---

void WallEntity::SetGroupNode(const std::shared_ptr<SceneWallNode>& node) {
    _wallNode = node;
    _wallNode->CreateMoldingStructure();
}

void WallEntity::CreateMoldingNode(MoldingEntity& molding, SceneNodeType type) {
    // A second call for the same moulding does nothing. The first one needs the wall's node, so
    // SetGroupNode has to come before it.
    if (molding.GetEntityNode()) return;
    auto node = std::make_shared<SceneNode>(molding.Owner().name, type);
    node->SetEntity(molding);
    molding.SetEntityNode(node);
    _wallNode->CreateMolding(node);
}

void WallEntity::RelocateNode() {
    // Hands over the same node again, so the mouldings' nodes below it come along.
    _locationBehaviour->GetLocation()._sceneLocationNode->CreateWallNode(_wallNode);
}

void WallEntity::OnDestroyNodeEntity() {
    for (const auto& object : std::exchange(hiddenWithMe, {})) {
        if (object) object->DestroyMe();  // nothing could bring it back
    }
    engine::Scene::DestroyNow(&Owner());
}

void WallEntity::OnDestroyed() {
    engine::Routines::StopAllOf(Owner().Id());
    // On quitting, everything goes anyway, so the corners and mouldings are left alone.
    if (engine::Scene::IsQuitting()) return;
    for (const auto& vertex : {m_startVertex, m_endVertex}) {
        if (!vertex) continue;
        // The wall has to leave the list first, as TestDestroy removes the corner only when that
        // is empty. A corner shared with another wall stays.
        vertex->RemoveAttachedWall(*this);
        vertex->TestDestroy();
    }
    // Null if the wall never got a record.
    if (_wallMoldings) _wallMoldings->DestroyMoldings();
}

}  // namespace app
