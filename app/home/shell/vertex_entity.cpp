/*
 * Keeps a room's corner and the walls that end at it in step. Walls enter and leave the list of
 * attached walls themselves; moving the corner makes each of them follow, and the last one to
 * leave takes the corner with it. From the same list it derives the points where the walls' faces
 * meet, one on either side. Hiding switches the corner off and separates it from merged ones,
 * while its walls stay in the list.
 */
#include "app/home/shell/vertex_entity.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/home/plan/dynamic_gizmo_size_adjuster.h"
#include "app/home/plan/plan_marks.h"
#include "app/home/plan/wall_measures_and_line_renderer.h"
#include "app/home/records/wall_data.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/merged_entity_component.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/static_resources.h"
#include "app/home/world_manager.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/physics/collider.h"

namespace app {

using engine::Ref;
using engine::Vector3;

static constexpr float SHORTEST_WALL = 0.1f;  // of those that move the corner of the faces
static constexpr float SHARPEST = 3;          // how much farther away faces may meet at an acute angle

VertexEntity::VertexEntity() = default;
// Only the template's settings are copied. The copy starts without walls, and finds its collider
// and makes its size adjuster in OnCreated.
VertexEntity::VertexEntity(const VertexEntity& original)
    : Entity(original),
      circleSprite(original.circleSprite),
      borderSprite(original.borderSprite),
      m_minScale(original.m_minScale),
      m_maxScale(original.m_maxScale),
      m_scaleVelocity(original.m_scaleVelocity) {}
VertexEntity::~VertexEntity() = default;

void VertexEntity::OnCreated() {
    SetupEntity();
    if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>()) {
        circleSprite->SetColor(style->defaultWhiteColor);
        borderSprite->SetColor(style->secondaryColor);
    }
    m_dynamicGizmoSizeAdjuster = std::make_unique<DynamicGizmoSizeAdjuster>(
        Owner(), m_minScale, m_maxScale, m_scaleVelocity, Vector3{1, 0, 1});
    m_dynamicGizmoSizeAdjuster->Initialise();
}

void VertexEntity::SetupEntity() {
    m_topCollider = Owner().GetBelow<engine::Collider>();
    originalBounds = m_topCollider->WorldBounds();
}

// Also a corner that was parked while the view changed.
void VertexEntity::OnEnabled() {
    m_topCollider->SetEnabled(PlanMarks::Instance().ArePickable());
}

// By now it lies below its room's object, "Room_" and a number.
void VertexEntity::OnStart() {
    const auto* room = Owner().GetAbove<Location>();
    // "Room_12" gives "12", so the fourth child, at index 3, becomes "Vertex_R12__3". A name
    // without an underscore is taken whole, because npos + 1 is 0; without a room the number stays
    // empty.
    const std::string number = room ? room->Owner().name.substr(room->Owner().name.find('_') + 1) : "";
    Owner().name = "Vertex_R" + number + "__" + std::to_string(Owner().Index());
}

// --- The walls that end here ---

void VertexEntity::AddAttachedWall(WallEntity& wall) {
    AddOnce(m_attachedWalls, wall);
}

void VertexEntity::RemoveAttachedWall(const WallEntity& wall) {
    std::erase_if(m_attachedWalls, [&](const Ref<WallEntity>& one) { return one == &wall; });
}

// Filters a copy. Parked walls are left out of the answer but remain attached, ready to be shown
// again.
std::vector<Ref<WallEntity>> VertexEntity::GetAttachedWalls() const {
    std::vector<Ref<WallEntity>> walls = m_attachedWalls;
    std::erase_if(walls, [](const Ref<WallEntity>& one) { return !one || !one->Owner().IsActive(); });
    return walls;
}

void VertexEntity::TestDestroy() {
    // Looks at the whole list, not at the active walls, so a wall parked for undo keeps its corner
    // alive.
    if (m_attachedWalls.empty()) DestroyMe();
}

static bool MovesCorner(const Ref<WallEntity>& wall) {
    return wall && wall->wallLenght > SHORTEST_WALL;
}

bool VertexEntity::HasFaces() const {
    // True for a corner without walls, and false as soon as one reference leads to no wall.
    return std::all_of(m_attachedWalls.begin(), m_attachedWalls.end(), MovesCorner);
}

// Adds up, for each wall that is long enough, the step from its middle line to the chosen face.
// The normals are level, so the result stays at the corner's height.
Vector3 VertexEntity::MovedByWalls(bool towardsFrontFaces) const {
    Vector3 way;
    int count = 0;
    float depth = 0;
    for (const auto& wall : m_attachedWalls) {
        if (!MovesCorner(wall)) continue;
        depth = wall->halfWidth;
        way += wall->GetWallNormal(towardsFrontFaces) * depth;
        ++count;
    }
    // Two walls have their faces' corner there, which is no farther away where they are in line.
    if (count == 2) way *= std::min(2 * depth * depth / std::max(way.LengthSquared(), 1e-6f), SHARPEST);
    return GetPosition() + way;
}

Vector3 VertexEntity::GetRoomInsideVertexPosition() const {
    return MovedByWalls(true);
}

Vector3 VertexEntity::GetRoomOutsideVertexPosition() const {
    return MovedByWalls(false);
}

void VertexEntity::MoveVertex(Vector3 newPosition) {
    // Has to come first, as the walls read the position from here when they follow.
    Pose().SetPosition(newPosition);
    for (const auto& wall : m_attachedWalls) {
        if (wall) wall->FollowCorners();
    }
}

void VertexEntity::MoveVertexAndWall(Vector3 newPosition, WallEntity& wall) {
    MoveVertex(newPosition);
    wall.GetWallMeasuresAndLineRenderer().SetLineRenderPosition(false, newPosition.x, newPosition.z);
}

// --- Picking in the plan ---

void VertexEntity::EnableTopSprite() {
    m_topCollider->SetEnabled(true);
}

void VertexEntity::DisableTopSprite() {
    m_topCollider->SetEnabled(false);
}

// --- Record, visibility and life ---

std::shared_ptr<Data> VertexEntity::GetData(bool) {
    m_Data = VertData::Make(GetPosition());
    return m_Data;
}

void VertexEntity::SetData(const std::shared_ptr<Data>& data) {
    // A record of another type leaves null here.
    m_Data = std::dynamic_pointer_cast<VertData>(data);
}

void VertexEntity::HideMe() {
    Owner().SetActive(false);
    // Not every corner has this component, so its absence is normal.
    if (auto* merged = GetEntityComponent<MergedEntityComponent>()) merged->UnmergeEntities();
}

void VertexEntity::ShowNoMerge() {
    Owner().SetActive(true);
}

void VertexEntity::ShowMe() {
    ShowNoMerge();
    if (auto* merged = GetEntityComponent<MergedEntityComponent>()) merged->MergeEntities();
}

void VertexEntity::RelocateNode() {
    _locationBehaviour->GetLocation()._sceneLocationNode->CreateVertexNode(EntityNode);
}

void VertexEntity::OnDestroyNodeEntity() {
    engine::Scene::DestroyNow(&Owner());
}

VertexEntity& VertexEntityBuilder::InstantiateVertexEntity(Vector3 position) {
    const auto resources = StaticResources::Instance();
    // The copy starts below the world's root; it has to be put below its room before OnStart,
    // which reads the room's name.
    return *StaticResources::Copy(*resources->m_VertexEntityPrefab, WorldManager::Instance()->GetRoot(),
                                  position)
                .Get<VertexEntity>();
}

}  // namespace app
