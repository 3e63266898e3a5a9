// What holds for every home, whatever has been done to it.
#pragma once

#include <fmt/format.h>

#include "app/core/utils.h"
#include "app/home/joining/wall_merged_entity_component.h"
#include "app/home/moldings/wall_moldings.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/reference_list.h"
#include "app/home/rooms/location.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/utils_walls.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/ceiling_entity.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_faces.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/world_manager.h"
#include "app/placement/wall_object_shape.h"

namespace app::test {

// Looks at the plan with eyes of its own: rooms are polygons, and a point belongs to the innermost of them.
class SoundHome {
public:
    // What is wrong, a line for each; empty for a sound home.
    static std::string Faults() {
        // The constructor has to read the rooms first, because the checks of walls and furniture
        // ask RoomAt, which searches that list. A new plan is made for each call, so it fits the
        // home as it is now.
        SoundHome home;
        home.LookAtRooms();
        for (WallEntity& wall : Scene().GetWalls()) home.LookAt(wall);
        for (ObjectEntity& object : Scene().GetAllFloorAssets()) home.LookAtFurniture(object);
        // The cast to a reference throws if a wall asset isn't a WallObjectEntity.
        for (ObjectEntity& object : Scene().GetAllWallAssets())
            home.LookAtWallObject(dynamic_cast<WallObjectEntity&>(object));
        return home.faults;
    }

private:
    using Vector3 = engine::Vector3;
    using Walls = std::vector<engine::Ref<WallEntity>>;

    static constexpr float CLEAR = 0.15f;  // metres from a wall's middle, where a point is surely in a room
    static constexpr float STEP = 0.4f;    // between the points that are looked at
    // It should be no less than a wall's halfWidth. Otherwise the point lies too near the wall's
    // own outline, LookAt takes it for covered, and its checks of hidden walls and baseboards
    // can't fail.
    static constexpr float BEFORE_FACE = 0.06f;  // from a wall's middle
    static constexpr float INEXACT = 0.02f;

    // Holds a reference, so it is valid only as long as the room itself, and a list of these can't
    // be sorted, for want of assignment.
    struct Room {
        Location& location;
        std::vector<Vector3> outline;
        float area;
    };

    SoundHome() {
        for (Location& room : Scene().GetLocations()) {
            auto outline = room.GetLocationGraph().GetVerticesPositionInSequence();
            // Heights are dropped so that distances and polygon tests are made in the plan alone.
            for (Vector3& corner : outline) corner.y = 0;
            const float area = Utils::GetPolygonArea(outline);
            rooms.push_back({room, std::move(outline), area});
        }
    }
    static const SceneHierarchyIterator& Scene() { return *WorldManager::Instance()->hierarchyIterator; }

    // The words are worked out before the call even if all is well, so they must be valid for a
    // sound home too. That is why callers test a room for null before they pass its name.
    template <class... Words>
    void Expect(bool isSound, fmt::format_string<Words...> fault, Words&&... words) {
        if (!isSound) faults += fmt::format(fault, std::forward<Words>(words)...) + "\n";
    }
    static std::string At(Vector3 place) { return fmt::format("({:.2f}, {:.2f})", place.x, place.z); }
    static std::string At(const WallEntity& wall) {
        return fmt::format("{} from {} to {}", wall.Owner().name, At(wall.m_startVertex->GetPosition()),
                           At(wall.m_endVertex->GetPosition()));
    }

    // --- Rooms ---

    static float Distance(Vector3 point, Vector3 start, Vector3 end) {
        const Vector3 way = end - start;
        // Clamping measures to the wall's piece and not to its endless line: from (0, 0) to (4,
        // 0), the point (6, 0) has a share of 24 / 16 = 1.5, cut to 1, and is 2 away. The tiny
        // divisor serves a wall without length, which is measured from its start.
        const float share =
            engine::Clamp01(Vector3::Dot(point - start, way) / std::max(way.LengthSquared(), 1e-9f));
        return Vector3::Distance(point, start + way * share);
    }
    // The remainder joins the last corner to the first, so the closing wall counts too.
    static bool IsClear(const Room& room, Vector3 point, float space = CLEAR) {
        for (size_t i = 0; i < room.outline.size(); ++i) {
            if (Distance(point, room.outline[i], room.outline[(i + 1) % room.outline.size()]) < space)
                return false;
        }
        return true;
    }
    bool IsClear(Vector3 point, float space = CLEAR) const {
        return std::all_of(rooms.begin(), rooms.end(),
                           [&](const Room& room) { return IsClear(room, point, space); });
    }
    // The smallest room around the point wins: within a room of 24 m2, one of 4 m2 is the answer
    // for the points it holds. Null stands for outdoors.
    const Location* RoomAt(Vector3 point) const {
        const Room* innermost = nullptr;
        for (const Room& room : rooms) {
            if ((!innermost || room.area < innermost->area) && Utils::InsidePolygon(room.outline, point))
                innermost = &room;
        }
        return innermost ? &innermost->location : nullptr;
    }

    void LookAtRooms() {
        for (const Room& room : rooms) {
            const std::string& name = room.location.Owner().name;
            // A room that has collapsed into a line has no area and is reported in these words
            // too.
            Expect(room.area > 0.1f, "{} is inside out", name);
            LookAtOutline(room);
            const Location* container = room.location.GetContainer();
            // A ceiling is expected on a room that has no container, or whose container's
            // CheckLocationType is true, provided its own is false. A room within an ordinary one
            // must have none.
            const bool isOpen = !container || container->GetLocationBehaviour()->CheckLocationType();
            const bool isLow = room.location.GetLocationBehaviour()->CheckLocationType();
            Expect(room.location.GetCeiling()->GetVisibilityStatus() == (isOpen && !isLow),
                   "{} has a ceiling or lacks one", name);
        }
        for (const Room& one : rooms) {
            for (const Room& other : rooms) {
                // Comparing addresses within one vector takes each pair once and leaves out a room
                // with itself.
                if (&one < &other) ExpectApart(one, other);
            }
        }
    }
    // Walls and corners are matched by index: wall i has to run from corner i of the outline to
    // the next.
    void LookAtOutline(const Room& room) {
        const auto walls = room.location.GetLocationGraph().GetWallsInSequence();
        const size_t count = walls.size();
        Expect(count >= 3, "{} has {} walls", room.location.Owner().name, count);
        for (size_t i = 0; i < count; ++i) {
            const WallEntity &wall = *walls[i], &next = *walls[(i + 1) % count];
            Expect(wall.m_endVertex == next.m_startVertex, "{} isn't followed by {}", At(wall), At(next));
            // Neighbours meet at their common corner, which is no crossing, so j starts two
            // further on and stops before the wall that leads back to i. With five walls, wall 0
            // is held against 2 and 3, and wall 1 against 3 and 4.
            for (size_t j = i + 2; j < count && (j + 1) % count != i; ++j) {
                // Corner i + 1 needs no remainder, since j is beyond it and still below count.
                const Vector3 crossing = Utils::VectorIntersectionPoint2D(
                    room.outline[i], room.outline[i + 1], room.outline[j], room.outline[(j + 1) % count]);
                // An x of INFINITE is taken to mean that the two don't meet.
                Expect(crossing.x == engine::INFINITE, "{} crosses {}", At(wall), At(*walls[j]));
            }
        }
    }
    // Or one inside the other.
    void ExpectApart(const Room& one, const Room& other) {
        // Points of a grid over the first room's bounds are tried, and the first that is well
        // within both ends the search, so a pair gives one line at most. A strip of overlap
        // narrower than 0.3 m goes unnoticed, as no point in it is CLEAR of both outlines.
        if (one.location.IsInside(other.location) || other.location.IsInside(one.location)) return;
        engine::Bounds around;
        for (const Vector3 corner : one.outline) around.Include(corner);
        for (float x = around.min.x; x < around.max.x; x += STEP) {
            for (float z = around.min.z; z < around.max.z; z += STEP) {
                const Vector3 point{x, 0, z};
                const bool isInBoth =
                    Utils::InsidePolygon(one.outline, point) && Utils::InsidePolygon(other.outline, point);
                if (!isInBoth || !IsClear(one, point) || !IsClear(other, point)) continue;
                return Expect(false, "{} and {} overlap at {}", one.location.Owner().name,
                              other.location.Owner().name, At(point));
            }
        }
    }

    // --- Walls ---

    static bool Coincide(const WallEntity& one, const WallEntity& other) {
        // Either end may match either end, because walls of two adjoining rooms can run opposite
        // ways along the same line.
        const auto ends = [&](const VertexEntity& corner) {
            return Utils::IsSameVertexPosition(corner, *other.m_startVertex) ||
                   Utils::IsSameVertexPosition(corner, *other.m_endVertex);
        };
        return ends(*one.m_startVertex) && ends(*one.m_endVertex);
    }
    static Vector3 Middle(const WallEntity& wall) {
        Vector3 middle = (wall.m_startVertex->GetPosition() + wall.m_endVertex->GetPosition()) / 2;
        middle.y = 0;
        return middle;
    }

    void LookAt(WallEntity& wall) {
        // The wall itself comes first, which is why one is added to the number of merged walls
        // below. A wall between two rooms has one merged with it and two in this list.
        Walls together{wall};
        for (WallEntity& other : Scene().GetWalls()) {
            if (&other != &wall && Coincide(wall, other)) together.push_back(other);
        }
        Expect(WallMergedEntityComponent::GetMergedWalls(wall).size() + 1 == together.size(),
               "{} doesn't know who is behind it", At(wall));
        const bool isHidden = wall.GetWallVisibility().GetIsHideWall();
        for (const bool isFront : {true, false}) {
            // The two sides are looked at separately, each by a point just before it that tells
            // which room, if any, is there.
            const Vector3 aside = wall.GetWallNormal(isFront);
            const Vector3 before = Middle(wall) + aside * BEFORE_FACE;
            const Location* room = RoomAt(before);
            // In a pointed corner, what is before one wall lies within the next.
            const bool isCovered = !IsClear(before, wall.halfWidth);
            // A wall may be hidden only between rooms: without it, one would look from a room
            // straight outdoors.
            Expect(!isHidden || room || isCovered, "{} is hidden, with nothing behind it", At(wall));
            int faces = 0;
            for (const auto& one : together) {
                // Where one wall runs the other way, its back looks where this one's front does.
                // The sign of the product picks the face on the side in question.
                const bool isSameWay = Vector3::Dot(one->GetWallNormal(true), aside) > 0;
                faces += (isSameWay ? one->m_frontFace : one->m_backFace)->IsActive();
            }
            // None would leave a gap on this side, and two would lie in the same place. This is
            // asked of hidden walls as well.
            Expect(faces == 1, "{} has {} faces towards {}", At(wall), faces,
                   room ? room->Owner().name : "the outside");
            Expect(!IsBaseboardShown(wall, isFront) || room || isCovered, "{} has a baseboard outdoors",
                   At(wall));
        }
        for (const auto& one : together) {
            Expect(one->GetWallVisibility().GetIsHideWall() == isHidden, "{} and {} aren't hidden together",
                   At(wall), At(*one));
            // Walls at one place have to change height as one, just as they have to be hidden as
            // one.
            Expect(one->height == wall.height, "{} and {} aren't as high", At(wall), At(*one));
        }
        LookAtOpenings(wall, together);
        for (WallEntity& other : Scene().GetWalls()) {
            // Walls at the same place are left out, as they are meant to coincide.
            Expect(Contains(together, &other) || !RunsThrough(wall, other), "{} runs through {}", At(wall),
                   At(other));
        }
    }
    // Side by side, nearer than they are thick. At a corner they may come so close, unless folded there.
    static bool RunsThrough(const WallEntity& wall, const WallEntity& other) {
        // Neighbours within a room share the corner object itself, so identity is enough here and
        // positions needn't be compared.
        const bool isNext =
            wall.m_endVertex == other.m_startVertex || wall.m_startVertex == other.m_endVertex;
        // About 2.6 degrees for neighbours and 4.4 for others. The absolute value below makes
        // walls that run opposite ways count as parallel too.
        const float sideBySide = isNext ? 0.999f : 0.997f;  // cosine
        const Vector3 way = wall.GetWallDirection();
        if (std::fabs(Vector3::Dot(way, other.GetWallDirection())) < sideBySide) return false;
        const Vector3 start = wall.m_startVertex->GetPosition();
        const float length = Vector3::Distance(start, wall.m_endVertex->GetPosition());
        // Leaves out the ends, where walls may meet. A wall of 1 m is tried at 0.15, 0.35, 0.55
        // and 0.75, one of 0.3 m or less nowhere.
        for (float along = CLEAR; along < length - CLEAR; along += STEP / 2) {
            const float beside = Distance(start + way * along, other.m_startVertex->GetPosition(),
                                          other.m_endVertex->GetPosition());
            // Nearer than INEXACT they are in one line, as where rooms share part of a wall, and
            // that is allowed. With a width of 0.1, distances between 0.02 and 0.08 are faults.
            if (beside > INEXACT && beside < wall.width - INEXACT) return true;
        }
        return false;
    }
    // One visible piece is enough, as openings may cut a baseboard into several. A side without a
    // moulding shows none.
    static bool IsBaseboardShown(const WallEntity& wall, bool isFront) {
        const MoldingEntity* baseboard =
            wall.GetWallMoldings()->GetMolding({MoldingKind::Baseboard, isFront});
        if (!baseboard) return false;
        const auto& pieces = baseboard->GetSections();
        return std::any_of(pieces.begin(), pieces.end(), [](const MoldingSection& piece) {
            return piece.moldingObjectRenderer && piece.moldingObject->IsActive() &&
                   piece.moldingObjectRenderer->IsEnabled();
        });
    }
    void LookAtOpenings(const WallEntity& wall, const Walls& together) {
        for (const auto& object : wall.GetWallAssets().m_InWallObjectsAttached) {
            // The object has to be active just when the wall isn't hidden, so one left active on a
            // hidden wall fails like one that is gone.
            const bool isThere =
                object && object->Owner().IsActiveSelf() != wall.GetWallVisibility().GetIsHideWall();
            Expect(isThere, "{} has the opening of a door that is gone", At(wall));
            if (!object) continue;
            // The object hangs on one of the walls at this place, but its opening must go through
            // them all, or the wall behind would close it. So its own wall may be another than
            // this one.
            Expect(Contains(together, object->m_attachedWall.Get()), "{} has the opening of {}, on {}",
                   At(wall), object->Owner().name, At(*object->m_attachedWall));
            for (const auto& one : together)
                Expect(Contains(one->GetWallAssets().m_InWallObjectsAttached, object.Get()),
                       "{} lacks the opening of {}", At(*one), object->Owner().name);
        }
    }

    // --- Objects ---

    void LookAtFurniture(ObjectEntity& object) {
        Vector3 place = object.Pose().Position();
        place.y = 0;
        // So near a wall it can't be told which room the piece belongs to, so nothing is asked of
        // it.
        if (!IsClear(place)) return;
        const Location* below = RoomAt(place);
        // Outdoors there is no room that could list it, so it passes.
        bool isThere = !below;
        if (below) isThere = Contains(below->GetLocationBehaviour()->GetAllFloorObjects(), &object);
        Expect(isThere, "{} at {} isn't among the furniture of {}", object.Owner().name, At(place),
               below ? below->Owner().name : "the outside");
    }
    void LookAtWallObject(WallObjectEntity& object) {
        const std::string& name = object.Owner().name;
        const auto& wall = object.m_attachedWall;
        // Leaves at once, because all that follows reads the wall.
        if (!wall || !wall->Owner().IsActive()) return Expect(false, "{} hangs on nothing", name);
        const auto hanging = wall->GetWallAssets().GetAllAttachedWallObjects();
        Expect(Contains(hanging, &object), "{} doesn't know {}", At(*wall), name);
        Expect(Contains(wall->GetLocationBehaviour()->GetAllWallObjects(), &object),
               "{} belongs to another room than {}", name, At(*wall));
        // Like the objects in openings: shown with a shown wall, hidden with a hidden one.
        Expect(object.IsActive() != wall->GetWallVisibility().GetIsHideWall(), "{} isn't shown like {}", name,
               At(*wall));

        const Vector3 start = wall->m_startVertex->GetPosition(), way = wall->GetWallDirection();
        Vector3 place = object.Pose().Position();
        const WallObjectShape shape(object);
        // The height of the place is taken as the object's foot: 0.9 with a size of 1.2 gives a
        // top of 2.08, after the slack.
        const float top = place.y + shape.size.y - INEXACT;
        Expect(top <= wall->height, "{} is higher than {}", name, At(*wall));
        // Has to come after the top is worked out. From here on only the place along the wall
        // matters, and the distances to it are taken at the height of its corners.
        place.y = start.y;
        // Both ends are tried, a little inwards: 1 m wide with its middle at 4, it is tested at
        // 3.52 and 4.48 along the wall.
        for (const float side : {-1.0f, 1.0f}) {
            const Vector3 end = place + way * (side * (shape.size.x / 2 - INEXACT));
            Expect(IsBeforeWall(object, end, top), "{} at {} hangs beyond {}", name, At(place), At(*wall));
        }
        // How far the object stands off the wall's plane, on whichever side. Up to 0.075 m more
        // than the shape's own distance is let pass.
        const float beside = std::fabs(Vector3::Dot(place - start, wall->GetWallNormal()));
        Expect(beside < shape.originBeforeWall + CLEAR / 2, "{} hangs {:.2f} m beside {}", name, beside,
               At(*wall));
    }

    // Or before the one that goes on in line with it: rooms behind it may have divided it. A door would be
    // half bricked up there.
    static bool IsBeforeWall(const WallObjectEntity& object, Vector3 point, float top) {
        const WallEntity& wall = *object.m_attachedWall;
        // Takes away the part along the normal, which puts the point into the wall's plane, so how
        // far the object stands out doesn't count.
        const Vector3 foot =
            point - wall.GetWallNormal() *
                        Vector3::Dot(point - wall.m_startVertex->GetPosition(), wall.GetWallNormal());
        // Both must hold for the same wall: it is high enough, and the point lies on its piece
        // between the corners.
        const auto isBefore = [&](const auto& one) {
            return top <= one->height && Distance(foot, one->m_startVertex->GetPosition(),
                                                  one->m_endVertex->GetPosition()) < INEXACT;
        };
        // What opens a wall has to fit into its own. Other things may reach over onto another wall
        // of the same room.
        if (OpensWall(object.m_wallAssetTypeSelected)) return isBefore(object.m_attachedWall);
        const auto& walls = wall.GetLocationBehaviour()->GetWallList();
        return std::any_of(walls.begin(), walls.end(), isBefore);
    }

    std::vector<Room> rooms;
    std::string faults;
};

}  // namespace app::test
