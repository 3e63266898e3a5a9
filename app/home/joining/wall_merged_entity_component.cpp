/*
 * Merges walls that stand in the same place, so that they share openings, height and visibility
 * and don't all show their faces. Join finds such walls, joins them as peers, shares what they
 * have and settles the faces last; Leave lets go and settles the faces on both sides of the split.
 * Two lists are at work: _wallsInSamePosition follows from geometry and decides the faces, while
 * the peers from GetEntities decide the rest. Ceilings and the work that follows a change of faces
 * are handed to MergePass, which also remembers the walls already visited.
 */
#include "app/home/joining/wall_merged_entity_component.h"

#include <algorithm>

#include "app/core/utils.h"
#include "app/home/joining/merge_pass.h"
#include "app/home/joining/wall_map.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/utils_walls.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/rooms/wall_type_controller.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_visibility.h"

namespace app {

using engine::Ref;
using engine::Vector3;
using Walls = WallMergedEntityComponent::Walls;

static constexpr float SAME_POSITION = 0.05f;
// Allows an angle of about 0.77 degrees.
static constexpr float SAME_DIRECTION = 0.99991f;  // the least cosine

// The wall must have the component. GetMergedWalls is the one that allows for its absence.
static WallMergedEntityComponent& MergeOf(const WallEntity& wall) {
    return *wall.GetEntityComponent<WallMergedEntityComponent>();
}

// The ends may match either way round: a wall from A to B is in the same position as one from B to
// A, as with two rooms back to back.
static bool AreWallsInSamePosition(const WallEntity& first, const WallEntity& second) {
    const auto isEndOfSecond = [&](const VertexEntity& vertex) {
        return Utils::IsSameVertexPosition(vertex, *second.m_startVertex) ||
               Utils::IsSameVertexPosition(vertex, *second.m_endVertex);
    };
    return isEndOfSecond(*first.m_startVertex) && isEndOfSecond(*first.m_endVertex);
}

// A low wall opens its room to the sky, unless another room is behind it.
static void UpdateCeilings(const Walls& walls) {
    for (const auto& wall : walls)
        MergePass::Instance().UpdateCeiling(wall->GetLocationBehaviour()->GetLocation());
}

void WallMergedEntityComponent::OnCreated() {
    MergedEntityComponent::OnCreated();
    _wall = Get<WallEntity>();
}

// The wall itself isn't in the result, so callers that need the whole group add it. The cast
// relies on Join passing nothing but wall components to JoinWith. Null peers are left out.
Walls WallMergedEntityComponent::GetMergedWalls(const WallEntity& wall) {
    Walls walls;
    const auto* merged = wall.GetEntityComponent<WallMergedEntityComponent>();
    if (!merged) return walls;
    for (const auto& peer : merged->GetEntities()) {
        if (peer) walls.push_back(static_cast<WallMergedEntityComponent&>(*peer)._wall);
    }
    return walls;
}

bool WallMergedEntityComponent::IsWithinLength(const WallEntity& wall, Vector3 point) {
    Vector3 start = wall.m_startVertex->GetPosition(), end = wall.m_endVertex->GetPosition();
    // Compares in plan only. A window 1.2 metres up would otherwise be off the line between the
    // corners.
    start.y = end.y = point.y;
    return Utils::IsCBetweenAB(start, end, point);
}

// --- Merging ---

void WallMergedEntityComponent::JoinSurroundings() {
    // The answer doesn't matter here; the call marks this wall, so that a colliding one that leads
    // back to it doesn't start it again.
    MergePass::Instance().IsFirstVisit(*_wall);
    MergeEntity();
    // Holds the corners as they are now. Merging one may divide this wall, and its end would then
    // be another corner.
    const std::vector<Ref<VertexEntity>> ends{_wall->m_startVertex, _wall->m_endVertex};
    for (const auto& end : ends) end->GetEntityComponent<MergedEntityComponent>()->MergeEntity();
    for (const auto& end : ends) {
        const Walls walls = end->GetAttachedWalls();
        for (const auto& wall : walls) {
            if (wall == _wall) continue;
            // What the neighbour found before the corners were merged may no longer fit, so it
            // lets go and looks again.
            MergeOf(*wall).UnmergeEntity();
            MergeOf(*wall).MergeEntity();
        }
    }
    for (const auto& wall : DetectWallCollisions()) {
        // If A and B overlap, A marks itself and goes on to B. B finds A, which has been visited,
        // and the chain ends.
        if (!MergePass::Instance().IsFirstVisit(*wall)) continue;
        MergeOf(*wall).UnmergeEntities();
        MergeOf(*wall).MergeEntities();
    }
}

void WallMergedEntityComponent::LeaveSurroundings() {
    UnmergeEntity();
    for (const auto& end : {_wall->m_startVertex, _wall->m_endVertex}) {
        if (end) end->GetEntityComponent<MergedEntityComponent>()->UnmergeEntity();
    }
}

void WallMergedEntityComponent::Join() {
    for (const auto& wall : DetectWallInSamePosition()) JoinWith(MergeOf(*wall));
    if (!GetEntities().empty()) {
        ShareOpenings();
        ShareType();
        ShareVisibility();
    }
    // Also needed without peers: a wall that stands alone has to get its own faces back.
    ShareFaces();
}

void WallMergedEntityComponent::Leave() {
    // Has to come before the base class lets go, while the peers can still be listed.
    if (WallTypeController::GetWallType(*_wall) == WallType::Exterior) UpdateCeilings(GetMergedWalls(*_wall));
    MergedEntityComponent::Leave();
    // A copy, because detecting again clears the list, and the walls that were in it are needed
    // below.
    const Walls before = _wallsInSamePosition;
    DetectWallInSamePosition();
    ShareFaces();
    // Walls still in the same position were settled by the call above. The others have to look for
    // themselves: if A has become inactive, B no longer finds it and shows all its faces again.
    for (const auto& wall : before) {
        if (!wall || Contains(_wallsInSamePosition, wall)) continue;
        MergeOf(*wall).DetectWallInSamePosition();
        MergeOf(*wall).ShareFaces();
    }
}

const Walls& WallMergedEntityComponent::DetectWallInSamePosition() {
    _wallsInSamePosition.clear();
    if (!_wall->Owner().IsActive()) return _wallsInSamePosition;
    const Vector3 start = _wall->m_startVertex->GetPosition();
    // Searching around the start is enough, since a wall in the same position has one of its
    // corners there.
    for (WallEntity* wall : WallMap::Instance().Near(start, start, SAME_POSITION)) {
        if (_wall == wall || !AreWallsInSamePosition(*_wall, *wall)) continue;
        _wallsInSamePosition.push_back(*wall);
        // Keeps the lists mutual. A has entered B before asking B to detect; B then enters A, sees
        // itself in A's list and doesn't call back. Entering the wall after this check would let
        // two walls call each other without end.
        if (!Contains(MergeOf(*wall)._wallsInSamePosition, _wall)) MergeOf(*wall).DetectWallInSamePosition();
    }
    return _wallsInSamePosition;
}

// Finds walls that overlap lengthwise without having to share both corners. For a wall from 0 to 6
// metres, one from 4 to 9 on the same line collides, because its start lies on this one.
Walls WallMergedEntityComponent::DetectWallCollisions() const {
    const VertexEntity &start = *_wall->m_startVertex, &end = *_wall->m_endVertex;
    Walls colliding;
    for (WallEntity* wall : WallMap::Instance().Near(start.GetPosition(), end.GetPosition(), SAME_POSITION)) {
        if (_wall != wall && Utils::AreWallsInSameDirection(*_wall, *wall, SAME_DIRECTION) &&
            (Utils::IsVertexCollidingWithWall(*wall->m_startVertex, *_wall) ||
             Utils::IsVertexCollidingWithWall(*wall->m_endVertex, *_wall))) {
            colliding.push_back(*wall);
        }
    }
    return colliding;
}

// --- What peers share ---

void WallMergedEntityComponent::ShareOpenings() {
    Walls walls = GetMergedWalls(*_wall);
    walls.insert(walls.begin(), _wall);
    std::vector<Ref<WallObject3dEntity>> objects;
    for (const auto& wall : walls) {
        const auto& own = wall->GetWallAssets().m_InWallObjectsAttached;
        objects.insert(objects.end(), own.begin(), own.end());
    }
    // The openings were gathered before any is added, so no list changes while it is walked. One
    // that hangs on two walls is gathered twice; the check for known ones is made afresh each time
    // and lets it be added once.
    for (const auto& object : objects) {
        if (!object) continue;
        for (const auto& wall : walls) {
            const bool isKnown = Contains(wall->GetWallAssets().m_InWallObjectsAttached, object);
            if (!isKnown && IsWithinLength(*wall, object->Pose().Position())) {
                wall->GetWallAssets().AddInWallObjectToWall(*object);
            }
        }
    }
}

// One high wall makes all of them high.
void WallMergedEntityComponent::ShareType() {
    Walls walls = GetMergedWalls(*_wall);
    walls.push_back(_wall);
    const auto isHigh = [](const Ref<WallEntity>& wall) {
        return WallTypeController::GetWallType(*wall) == WallType::Default;
    };
    // Walls of type Default count as high. If none is, the types stay as they are.
    if (std::any_of(walls.begin(), walls.end(), isHigh)) {
        for (const auto& wall : walls) {
            if (!isHigh(wall)) WallTypeController::SetWallType(WallType::Default, *wall);
        }
    }
    // Done even if no type has changed, because being merged alone puts another room behind a low
    // wall.
    UpdateCeilings(walls);
}

// A visible wall shows this one and the hidden ones that come after it.
void WallMergedEntityComponent::ShareVisibility() {
    // The order of the peers counts. With hidden, visible, hidden, the first stays hidden while
    // the third and this wall are shown. If no peer is visible, nothing changes, whatever this
    // wall's own state.
    bool isVisible = false;
    for (const auto& wall : GetMergedWalls(*_wall)) {
        if (!wall->GetWallVisibility().GetIsHideWall()) {
            isVisible = true;
        } else if (isVisible) {
            wall->GetWallVisibility().SetShowWall();
        }
    }
    if (isVisible && _wall->GetWallVisibility().GetIsHideWall()) _wall->GetWallVisibility().SetShowWall();
}

// --- Faces ---

static const Location& RoomOf(const WallEntity& wall) {
    return wall.GetLocationBehaviour()->GetLocation();
}

// From this wall inwards: each next one belongs to the next room inside the room of the one before.
static Walls ChainFrom(const Ref<WallEntity>& outermost, const Walls& candidates) {
    Walls chain{outermost};
    for (;;) {
        Ref<WallEntity> next;
        for (const auto& wall : candidates) {
            if (!RoomOf(*wall).IsInside(RoomOf(*chain.back()))) continue;
            // Of the walls further in, takes the outermost. From a house with a suite that has a
            // bath, the bath may be met first, but gives way to the suite because it is inside it;
            // the next round adds the bath. This ends only as long as IsInside is false for a room
            // and itself.
            if (!next || RoomOf(*next).IsInside(RoomOf(*wall))) next = wall;
        }
        if (!next) return chain;
        chain.push_back(next);
    }
}

// The innermost wall shows its front and frame, the outermost its back if wanted, and those
// between show nothing. A single wall is both innermost and outermost. An empty chain is allowed
// and does nothing.
static void SetWallFaces(const Walls& chain, bool backFaceActive) {
    for (const auto& wall : chain) {
        const bool isInnermost = wall == chain.back();
        wall->m_frontFace->SetActive(isInnermost);
        wall->m_frameFaces->SetActive(isInnermost);
        wall->m_backFace->SetActive(backFaceActive && wall == chain.front());
        if (isInnermost) {
            wall->m_frameFaces->pose.SetLocalPosition(
                WallFaces::HairsBreadth(wall->GetWallDirection() + Vector3::Down()));
        }
        MergePass::Instance().UpdateFaces(*wall);
    }
}

static void ActivateWall(WallEntity& wall) {
    for (const auto& face : {wall.m_frontFace, wall.m_backFace, wall.m_frameFaces}) face->SetActive(true);
    // Set even when there is no offset, since SetWallFaces may have moved the frame while the wall
    // was merged.
    wall.m_frameFaces->pose.SetLocalPosition(
        wall.ReachesCeiling() ? Vector3{} : WallFaces::HairsBreadth(Vector3::Down()));
    MergePass::Instance().UpdateFaces(wall);
}

// Splits the walls in this position into two chains of nested rooms, one for each side. Take a
// house A with a room B, and a neighbour C: B's side is A and B, the other is C. B and C show
// their fronts, and A's back stays off because C is behind it. Without C, A's back shows.
void WallMergedEntityComponent::ShareFaces() {
    Walls candidates = _wallsInSamePosition;
    if (candidates.empty()) return ActivateWall(*_wall);
    candidates.push_back(_wall);

    // The walls on this side, and those on the other.
    Walls mySide, otherSide;
    // The chain may start at a wall further out than this one, so each candidate is tried and the
    // longest chain with this wall in it is kept. The one from this wall itself makes sure there
    // is one.
    for (const auto& wall : candidates) {
        Walls chain = ChainFrom(wall, candidates);
        if (chain.size() > mySide.size() && Contains(chain, _wall)) mySide = std::move(chain);
    }
    // Walls on this side are taken out first, or the other side could claim them again.
    std::erase_if(candidates, [&](const Ref<WallEntity>& wall) { return Contains(mySide, wall); });
    for (const auto& wall : candidates) {
        Walls chain = ChainFrom(wall, candidates);
        if (chain.size() > otherSide.size()) otherSide = std::move(chain);
    }
    SetWallFaces(mySide, otherSide.empty());
    SetWallFaces(otherSide, false);
}

// --- Openings of other rooms ---

void WallMergedEntityComponent::RemoveInWallAssetsFromMerged(WallEntity& wall) {
    // Works from the list of peers, so it has to run before the walls are unmerged.
    const Walls merged = GetMergedWalls(wall);
    if (merged.empty()) return;
    // Goes by the room of the wall the opening is attached to. An opening attached to no wall
    // belongs to none of them, and is taken off this wall only.
    const auto belongsTo = [](const WallObject3dEntity& object, const WallEntity& one) {
        return object.m_attachedWall && &RoomOf(*object.m_attachedWall) == &RoomOf(one);
    };
    // A copy, as removing openings changes the wall's own list.
    const auto objects = wall.GetWallAssets().m_InWallObjectsAttached;
    for (const auto& object : objects) {
        if (!object) continue;
        if (!belongsTo(*object, wall)) {  // others behind it may go on sharing that one
            wall.GetWallAssets().RemoveObjectFromWall(*object, false);
            continue;
        }
        for (const auto& one : merged) {
            // This wall's own opening is taken off peers of other rooms and stays on those of its
            // own. With walls A, B and C of three rooms and a window of A, calling this for A
            // clears B and C; calling it for B clears B alone.
            if (!belongsTo(*object, *one)) one->GetWallAssets().RemoveObjectFromWall(*object, false);
        }
    }
}

}  // namespace app
