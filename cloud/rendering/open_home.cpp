/*
 * Finds out whether the camera stands outside the home and, if so, which nodes would block its
 * view. The walls' boxes are gathered first, since both the test for height and the search for the
 * foremost walls need them. A wall is foremost when no other high wall lies between its middle and
 * the eye, seen from above. The result points into the description passed in, which must outlive
 * it unchanged.
 */
#include "cloud/rendering/open_home.h"

#include <algorithm>

#include "cloud/rendering/description.h"
#include "engine/math/shapes.h"

namespace cloud::rendering {

using engine::Bounds;
using engine::Matrix4;
using engine::Vector2;
using engine::Vector3;

namespace {

constexpr float HIGH = 2;          // metres from which on a wall hides what is behind it
constexpr float ON_A_WALL = 0.2f;  // how far from its middle things hang

struct Wall {
    const Json* node;
    Bounds bounds;
};

// Where the corners of a mesh are that stands in a group below the root.
std::vector<Vector3> CornersOf(const Json& group, const Json& mesh) {
    const Matrix4 pose = PoseOf(group) * PoseOf(mesh);
    const std::vector<float> numbers = NumbersIn(mesh.at("geometry"), "positions");
    std::vector<Vector3> corners;
    for (size_t i = 0; i + 2 < numbers.size(); i += 3)
        corners.push_back(pose.Point({numbers[i], numbers[i + 1], numbers[i + 2]}));
    return corners;
}

const Json* ChildOf(const Json& group, const std::string& name) {
    if (!group.contains("children")) return nullptr;
    for (const Json& child : group.at("children")) {
        if (child.value("name", "").starts_with(name) && child.contains("geometry")) return &child;
    }
    return nullptr;
}

// Counts the outline's edges that lie towards greater x from the eye: an odd number means inside.
// Height plays no part. Over a floor from 0 to 4 both ways, an eye at x 1, z 2 has only the edge
// at x 4 ahead, so it is inside. Edges with both ends on the same side in z are skipped, which
// also keeps the division from being by zero.
bool IsOver(const std::vector<Vector3>& floor, Vector3 eye) {
    bool isInside = false;
    for (size_t i = 0; i < floor.size(); ++i) {
        const Vector3 a = floor[i], b = floor[(i + 1) % floor.size()];
        if ((a.z > eye.z) != (b.z > eye.z) && eye.x < a.x + (eye.z - a.z) / (b.z - a.z) * (b.x - a.x))
            isInside = !isInside;
    }
    return isInside;
}

// From above.
bool IsCrossed(const Bounds& box, Vector3 from, Vector3 to) {
    // The stretch of the way, as shares of it, that is inside the box on the axes looked at so
    // far. From x 0 to 4, a box from 2 to 3 gives 0.5 and 0.75.
    float enter = 0, leave = 1;
    for (const int axis : {0, 2}) {
        const float way = to[axis] - from[axis];
        // When both ends are the same point, only this test runs, and the answer is whether the
        // box holds that point.
        if (std::fabs(way) < 1e-6f) {
            if (from[axis] < box.min[axis] || from[axis] > box.max[axis]) return false;
            continue;
        }
        const float one = (box.min[axis] - from[axis]) / way, other = (box.max[axis] - from[axis]) / way;
        enter = std::max(enter, std::min(one, other));
        leave = std::min(leave, std::max(one, other));
    }
    return enter <= leave;
}

}  // namespace

OpenHome::OpenHome(const Json& root) {
    const Json& nodes = root.at("children");
    if (nodes.empty() || nodes[0].at("type") != "Camera") return;
    const Vector3 eye = PoseOf(nodes[0]).Position();
    std::vector<Wall> walls;
    float top = 0;
    for (const Json& node : nodes) {
        if (const Json* frame = ChildOf(node, "FrameFaces")) {
            Wall wall{&node, {}};
            for (const Vector3 corner : CornersOf(node, *frame)) wall.bounds.Include(corner);
            top = std::max(top, wall.bounds.max.y);
            if (wall.bounds.max.y > HIGH) walls.push_back(wall);
        }
    }
    isSeenFromOutside = eye.y > top || std::none_of(nodes.begin(), nodes.end(), [&](const Json& node) {
                            const Json* floor = ChildOf(node, "Floor_");
                            return floor && IsOver(CornersOf(node, *floor), eye);
                        });
    if (!isSeenFromOutside) return;

    std::vector<Wall> near;
    for (const Wall& wall : walls) {
        const Vector3 middle = wall.bounds.Center();
        // Boxes that hold the wall's middle are passed over, its own among them, which would
        // otherwise hide each wall from itself.
        const bool isHidden = std::any_of(walls.begin(), walls.end(), [&](const Wall& other) {
            return !IsCrossed(other.bounds, middle, middle) && IsCrossed(other.bounds, middle, eye);
        });
        if (!isHidden) near.push_back(wall);
    }
    bool areOnWalls = false;  // things that hang on walls follow them
    for (const Json& node : nodes) {
        for (const char* ceiling : {"Ceiling", "EmitterCeiling"}) {
            if (!node.contains("children")) break;
            for (const Json& child : node.at("children")) {
                if (child.value("name", "").starts_with(ceiling)) inTheWay.insert(&child);
            }
        }
        const bool isWall = ChildOf(node, "FrameFaces");
        // Stays true from the first wall on, so things listed before that wall aren't taken for
        // hanging on one.
        areOnWalls = areOnWalls || isWall;
        const Vector3 place = PoseOf(node).Position();
        for (const Wall& wall : near) {
            const Bounds around{wall.bounds.min - Vector3::One() * ON_A_WALL,
                                wall.bounds.max + Vector3::One() * ON_A_WALL};
            if (&node == wall.node || (areOnWalls && !isWall && around.Contains(place)))
                inTheWay.insert(&node);
        }
    }
}

}  // namespace cloud::rendering
