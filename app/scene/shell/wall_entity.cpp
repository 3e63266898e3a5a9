/*
 * Runs a wall's life from its setup to its removal: corners, directions, visibility and its node
 * in the scene tree. Initialise has to come before a corner is set, because SetStartVertex and
 * SetEndVertex already use a companion made there. While the wall is being drawn, the second point
 * of the plan's line stands in for the missing end corner. Visibility has two layers: isHide keeps
 * the user's wish, while HideWall and ShowWall switch renderers, colliders and mouldings. HideMe
 * parks the attached objects in hiddenWithMe, from which ShowNoMerge brings them back or
 * OnDestroyNodeEntity destroys them.
 */
#include "app/scene/shell/wall_entity.h"

#include "app/core/utils.h"
#include "app/editing/wall_build_mode.h"
#include "app/placement/wall_measures_and_line_renderer.h"
#include "app/projects/wall_data.h"
#include "app/rooms/location.h"
#include "app/rooms/location_behaviour.h"
#include "app/rooms/merged_entity_component.h"
#include "app/rooms/moldings/wall_moldings.h"
#include "app/rooms/wall_assets.h"
#include "app/rooms/wall_builder.h"
#include "app/scene/objects/wall_object_entity.h"
#include "app/scene/shell/molding_entity.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/scene/tree/scene_hierarchy_builder.h"
#include "app/scene/tree/scene_wall_node.h"
#include "app/view/materials/wall_materials.h"
#include "app/world_manager.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/mesh_collider.h"

namespace app {

using engine::Quaternion;
using engine::Ref;
using engine::Vector3;

static constexpr float LABEL_DISTANCE = 0.6f;  // of the length from the wall, in metres

static Vector3 Flat(Vector3 vector) {
    return {vector.x, 0, vector.z};
}

WallEntity::WallEntity(WallParts parts)
    : WallParts(parts), _wallBuilder(std::make_unique<WallBuilder>(*this)) {}
// Only the bases are copied. The members that WallEntity declares itself start from their
// defaults, so a copy has no corners, record or other companions until Initialise. The builder is
// made anew because it works on the wall it is given.
WallEntity::WallEntity(const WallEntity& original)
    : Entity(original),
      IResizableWall(),
      WallParts(original),
      _wallBuilder(std::make_unique<WallBuilder>(*this)) {}
WallEntity::~WallEntity() = default;

// Leaves _wallMoldings empty, as SetData makes it. That is why the visibility methods test it
// before use.
void WallEntity::Initialise() {
    _wallData = WallData::Make();
    SetupEntity();
    _wallAssets = std::make_unique<WallAssets>(*this);
    _wallMaterials = std::make_unique<WallMaterials>(*this);
    _wallMeasuresAndLineRenderer = std::make_unique<WallMeasuresAndLineRenderer>(*this);
}

void WallEntity::SetupEntity() {
    Owner().name = "Wall_" + std::to_string(WorldManager::Instance()->hierarchyIterator->GetLocationCount()) +
                   "_" + std::to_string(Owner().Index()) + "_" + Utils::RandomString(3);
    height = WallBuildMode::buildHeight;
    width = WallBuildMode::GetWidth();
    // Stored, not worked out on demand: whoever changes the width has to set this too, or lengths
    // and inner ends stay as they were.
    halfWidth = width / 2;
    activeFace = 0;
}

// --- Corners ---

void WallEntity::SetStartVertex(VertexEntity& vertex) {
    m_startVertex = vertex;
    // The link goes both ways: SeparateFaces finds neighbours through the corner's list, and
    // OnDestroyed takes the wall off it again.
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
    // Only the start is compared, so a vertex of another wall gets the start corner as its answer.
    // Callers should know that the vertex belongs here.
    return m_startVertex == &vertex ? m_endVertex.Get() : m_startVertex.Get();
}

Ref<VertexEntity> WallEntity::GetCoincidentVertex(const VertexEntity& vertex) const {
    // Compares places, not objects, so a separate vertex lying on the start corner finds it too.
    const bool isStart = Utils::IsSameVertexPosition(m_startVertex->GetPosition(), vertex.GetPosition());
    return isStart ? m_startVertex : m_endVertex;
}

void WallEntity::GetSelectedVertexCorrespondency(const VertexEntity* vertex) {
    // Both flags are written on each call, so null ends a drag by clearing them.
    clickStartVertex = vertex && m_startVertex == vertex;
    clickEndVertex = vertex && m_endVertex == vertex;
}

std::pair<Ref<VertexEntity>, Ref<WallEntity>> WallEntity::SetSuccesiveWall(WallEntity& currentWall,
                                                                           Vector3 newPosition) {
    return _locationBehaviour->AddSuccessiveWallTo(currentWall, newPosition);
}

void WallEntity::SetWallLenght(bool applyHalfWidthInDistance) {
    if (!m_startVertex) return;
    // Already moved inwards by halfWidth when the wall has both corners. Without an end the
    // direction is zero and this is the corner itself.
    Vector3 start = GetStartVertexPositionRoomWallDirection();
    Vector3 end = m_lineRenderer->Points()[1];
    // Levels the two points, so that the height of the plan's line adds nothing to the length.
    end.y = start.y;
    if (applyHalfWidthInDistance) {
        // Takes halfWidth off at both ends: with 0.1, a length of 3.9 becomes 3.7.
        const Vector3 inwards = Flat(end - start).Normalized() * halfWidth;
        start += inwards;
        end -= inwards;
    }
    wallLenght = Vector3::Distance(start, end);

    // The label stands on the back side when the front face looks at a room, otherwise on the
    // front side.
    Vector3 place =
        m_lineRenderer->WorldBounds().Center() + GetWallNormal(!GetFrontFaceRoom()) * LABEL_DISTANCE;
    place.y = height;
    _wallMeasuresAndLineRenderer->SetLength(wallLenght, place);
}

// --- Directions ---

Vector3 WallEntity::GetWallDirection() const {
    if (!m_startVertex || !m_endVertex) return {};
    return (m_endVertex->GetPosition() - m_startVertex->GetPosition()).Normalized();
}

// From the plan's line, which a wall has before it has an end.
Vector3 WallEntity::GetWallNormal() const {
    const Vector3 way = Flat(m_lineRenderer->Points()[1] - m_startVertex->GetPosition()).Normalized();
    // A quarter turn in the floor plane: a wall running along (1, 0, 0) gets (0, 0, 1), the side
    // of its back face.
    return {-way.z, 0, way.x};
}

Vector3 WallEntity::GetWallNormal(bool isFrontFace) const {
    return isFrontFace ? -GetWallNormal() : GetWallNormal();
}

Quaternion WallEntity::GetWallRotation() const {
    // The angle is measured from the wall to forward, so its sign is turned round to lead from
    // forward to the wall.
    return Quaternion::AngleAxis(-Vector3::SignedAngle(GetWallDirection(), Vector3::Forward(), Vector3::Up()),
                                 Vector3::Up());
}

Vector3 WallEntity::GetFaceNormal(bool isFrontFace) const {
    // One normal stands for the whole face, which holds while the face is flat. The mesh must have
    // been built.
    return (isFrontFace ? m_frontRenderer : m_backRenderer)->GetMesh()->Normals().at(0);
}

Vector3 WallEntity::GetStartVertexPositionRoomWallDirection() const {
    // With corners at x = 0 and x = 4 and a halfWidth of 0.1, the two inner ends lie at 0.1 and
    // 3.9.
    return m_startVertex->GetPosition() + GetWallDirection() * halfWidth;
}

Vector3 WallEntity::GetEndVertexPositionRoomWallDirection() const {
    return m_endVertex->GetPosition() - GetWallDirection() * halfWidth;
}

// --- Visibility ---

bool WallEntity::GetIsHideWall() {
    // Asking changes the plan: CollectData, for one, switches the line merely by storing the
    // answer.
    m_lineRenderer->SetEnabled(!isHide);
    return isHide;
}

void WallEntity::SwitchMesh(bool isVisible) {
    for (engine::MeshRenderer* renderer : GetRenderers()) renderer->SetEnabled(isVisible);
    m_frontMeshCollider->SetEnabled(isVisible);
    m_backMeshCollider->SetEnabled(isVisible);
    m_wallCollider->SetEnabled(isVisible);
}

void WallEntity::HideWall() {
    SwitchMesh(false);
    if (_wallMoldings) _wallMoldings->HideMoldings();
}

void WallEntity::ShowWall() {
    if (isHide) return;
    SwitchMesh(true);
    if (_wallMoldings) _wallMoldings->ShowMoldings();
}

void WallEntity::SetHideWall() {
    HideWall();
    isHide = true;
    if (_wallMoldings) _wallMoldings->UpdateAdjacentMoldings();
}

void WallEntity::SetShowWall() {
    // Cleared first, because ShowWall returns at once while the flag is set.
    isHide = false;
    ShowWall();
    if (_wallMoldings) _wallMoldings->UpdateAdjacentMoldings();
}

void WallEntity::ShowWallForce() {
    // SetShowWall leaves the plan's line as it is, so it is switched on here.
    m_lineRenderer->SetEnabled(true);
    SetShowWall();
}

void WallEntity::SetColliderEnabled(bool status) {
    for (engine::Collider* collider :
         std::initializer_list<engine::Collider*>{m_frontMeshCollider.Get(), m_backMeshCollider.Get(),
                                                  m_frameMeshCollider.Get(), m_wallCollider.Get()}) {
        collider->SetEnabled(status);
    }
}

void WallEntity::HideMe() {
    // Each takes itself off the wall while it is hidden. Parked, it counts nowhere.
    for (const auto& object : _wallAssets->GetAllAttachedWallObjects()) {
        // Noted before the object hides, since by then it has left the wall's own list.
        hiddenWithMe.push_back(object);
        SceneHierarchyBuilder::Instance().AddUndoCommandNode(object->GetEntityNode());
        object->HideMe();
    }
    HideWall();
    Owner().SetActive(false);
    if (auto* merged = GetEntityComponent<MergedEntityComponent>()) merged->UnmergeEntities();
}

void WallEntity::ShowNoMerge() {
    Owner().SetActive(true);
    // The list is emptied before the loop, so showing the wall twice can't bring an object back
    // twice.
    for (const auto& object : std::exchange(hiddenWithMe, {})) {
        if (!object) continue;
        object->RelocateNode();
        object->ShowMe();
    }
    ShowWallForce();
}

void WallEntity::ShowMe() {
    ShowNoMerge();
    if (auto* merged = GetEntityComponent<MergedEntityComponent>()) merged->MergeEntities();
}

// --- In the scene tree ---

void WallEntity::SetGroupNode(const std::shared_ptr<SceneWallNode>& node) {
    // Has to happen before a moulding node is made, as CreateMoldingNode uses the wall's node
    // without a test.
    _wallNode = node;
    _wallNode->CreateMoldingStructure();
}

void WallEntity::CreateMoldingNode(MoldingEntity& molding, SceneNodeType type) {
    // A moulding that has its node keeps it, so repeated calls add no second one to the tree.
    if (molding.GetEntityNode()) return;
    auto node = std::make_shared<SceneNode>(molding.Owner().name, type);
    node->SetEntity(molding);
    molding.SetEntityNode(node);
    _wallNode->CreateMolding(node);
}

void WallEntity::CreateBaseboardNode(MoldingEntity& baseboard) {
    CreateMoldingNode(baseboard, SceneNodeType::BaseBoard);
}

void WallEntity::CreateCeilingNode(MoldingEntity& ceilingCornice) {
    CreateMoldingNode(ceilingCornice, SceneNodeType::CeilingCornice);
}

void WallEntity::RelocateNode() {
    _locationBehaviour->GetLocation()._sceneLocationNode->CreateWallNode(_wallNode);
}

void WallEntity::OnDestroyNodeEntity() {
    for (const auto& object : std::exchange(hiddenWithMe, {})) {
        if (object) object->DestroyMe();  // nothing could bring it back
    }
    engine::Scene::DestroyNow(&Owner());
}

void WallEntity::OnDestroyed() {
    // LoadMaterials starts its routines under this same id, so they end with the wall.
    engine::Routines::StopAllOf(Owner().Id());
    if (engine::Scene::IsQuitting()) return;
    // A wall destroyed while it was being drawn has no end corner.
    for (const auto& vertex : {m_startVertex, m_endVertex}) {
        if (!vertex) continue;
        // Off the corner first, so that TestDestroy finds the corner without this wall.
        vertex->RemoveAttachedWall(*this);
        vertex->TestDestroy();
    }
    if (_wallMoldings) _wallMoldings->DestroyMoldings();
}

}  // namespace app
