/*
 * Builds triangle meshes from two points and a few measures: rounded boxes, cushions, turned
 * shapes, rods, folded cloth and plants. Builders give each vertex a position and a normal, and
 * AddTriangle takes the winding from the normals, so a wrong normal also turns its face around.
 * Ball and Rod are profiles handed to Turned, which bends them through StretchesOf; Stems and
 * Leaves agree on their places through StemOf. Unrolled reads the texture off the positions and
 * therefore runs once these are final, except for rods, whose texture is laid on upright and turns
 * along with them.
 */
#include "cloud/solids.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <optional>

namespace cloud {

namespace {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;

constexpr auto PI = static_cast<float>(std::numbers::pi);
constexpr int BALL_STEPS = 8;
constexpr int LEAVES_OF_STEM = 9;

// Turns a face so that it looks the way its normals do.
void AddTriangle(Faces& faces, const Vertex& a, const Vertex& b, const Vertex& c) {
    // Twice the triangle's area long. Where a ring shrinks to a point, as at the pole of a ball,
    // one half of each quad has no area and is dropped here, so builders needn't treat poles
    // apart.
    const Vector3 facing = Vector3::Cross(b.position - a.position, c.position - a.position);
    if (facing.Length() < 1e-9f) return;
    if (Vector3::Dot(facing, a.normal + b.normal + c.normal) < 0)
        faces.push_back({a, c, b});
    else
        faces.push_back({a, b, c});
}

// The corners go around the edge in order; the cut runs from a to c.
void AddQuad(Faces& faces, const Vertex& a, const Vertex& b, const Vertex& c, const Vertex& d) {
    AddTriangle(faces, a, b, c);
    AddTriangle(faces, a, c, d);
}

// Lays the texture on from the side that a face looks to, along the solid's longer way.
Faces Unrolled(Faces faces, Vector3 size) {
    for (Triangle& triangle : faces) {
        // The axis with the largest part of the summed normals wins, and a tie goes to the earlier
        // one.
        const Vector3 outward = triangle[0].normal + triangle[1].normal + triangle[2].normal;
        int side = 0;
        for (const int axis : {1, 2}) {
            if (std::abs(outward[axis]) > std::abs(outward[side])) side = axis;
        }
        int along = side == 0 ? 2 : 0, across = side == 1 ? 2 : 1;
        // For a size of 1 by 2 by 0.5, a face that looks along z starts with x along and y across;
        // 2 is more than 1, so they swap and the texture runs up the solid.
        if (size[across] > size[along]) std::swap(along, across);
        // Positions are used as they are, in metres, so the pattern keeps its scale whatever the
        // solid's size.
        for (Vertex& vertex : triangle) vertex.texture = {vertex.position[along], vertex.position[across]};
    }
    return faces;
}

// How far a flat piece may lie within the arc that it stands for, in metres: both look the same from arm's
// length. Rounded edges and cushions may be coarser than vases and lampshades, whose outline is one circle.
constexpr float HARD = 0.0005f, SOFT = 0.0012f;

int PiecesOf(float radius, float angle, float missing = HARD) {
    // An arc of radius r cut into n pieces strays from its chords by about r * angle² / (8 * n²);
    // this is solved for n. A quarter circle of 0.1 m at HARD gives 1.571 * sqrt(0.1 / 0.004) =
    // 7.85, so 8 pieces. A radius or angle of zero still gives one.
    return std::max(static_cast<int>(std::ceil(angle * std::sqrt(radius / (8 * missing)))), 1);
}

// Of a profile, with the ways that its surface runs at both ends.
struct Stretch {
    // Places are shares of the solid's size from 0 to 1, as in the profile; ways are unit vectors
    // in true proportions.
    Vector2 from, to, fromWay, toWay;
};

// Corners are sharp; elsewhere the profile bends through its points.
std::vector<Stretch> StretchesOf(const std::vector<Vector2>& profile, Vector2 size) {
    // Scaled to metres first, since angles measured in shares would be wrong for a solid that is
    // taller than wide.
    const auto wayTo = [&](size_t i) {
        return Vector2{(profile[i].x - profile[i - 1].x) * size.x,
                       (profile[i].y - profile[i - 1].y) * size.y};
    };
    std::vector<Stretch> stretches;
    for (size_t i = 1; i < profile.size(); ++i) {
        const Vector2 whole = wayTo(i), way = whole.Normalized();
        // How it runs at one end, unless there is a corner.
        const auto runAt = [&](size_t neighbour) -> std::optional<Vector2> {
            // For the neighbour before, this is the stretch's start; for the one after, its end.
            const Vector2 joint = profile[std::min(neighbour, i)];
            // Level on the axis, or there would be a tip.
            if (joint.x == 0 && std::abs(way.x) > 0.7f) return Vector2{way.x > 0 ? 1.f : -1.f, 0};
            // The profile's open ends have no neighbour to bend towards.
            if (neighbour == 0 || neighbour == profile.size()) return std::nullopt;
            const Vector2 other = wayTo(neighbour).Normalized(), both = way + other;
            // 0.7 is the cosine of about 46 degrees: a sharper turn counts as a corner. Otherwise
            // both stretches at the joint work out the same way there, which makes the shading run
            // on smoothly.
            if (Vector2::Dot(way, other) <= 0.7f) return std::nullopt;
            // Upright where it is widest, so that it gets no wider.
            return Vector2{way.x * other.x < 0 ? 0 : both.x, way.y * other.y < 0 ? 0 : both.y}.Normalized();
        };
        // The way at one end reflected in the chord, which gives an even arc if only the other end
        // is known. If neither is, both ends take the chord's own way and the stretch stays
        // straight.
        const auto mirrored = [&](Vector2 end) { return way * (2 * Vector2::Dot(way, end)) - end; };
        const auto before = runAt(i - 1), after = runAt(i + 1);
        const Vector2 first = before ? *before : mirrored(after.value_or(way)),
                      last = after ? *after : mirrored(first);
        const float length = whole.Length();
        // The sum of the sines by which both ends turn off the chord stands in for the angle of an
        // arc. With 30 degrees at each end it is 1, so a stretch of 0.1 m counts as radius 0.1 and
        // gets 5 pieces. A straight one has no bend and gets one piece; the lower limit of 1e-3
        // only avoids dividing by zero.
        const float bend = std::abs(Vector2::Cross(first, way)) + std::abs(Vector2::Cross(way, last));
        const int pieces = PiecesOf(length / std::max(bend, 1e-3f), bend);
        Stretch piece{profile[i - 1], {}, first, {}};
        for (int number = 1; number <= pieces; ++number) {
            // Hermite's curve.
            const float t = static_cast<float>(number) / static_cast<float>(pieces), rest = 1 - t;
            const Vector2 place = whole * (t * t * (3 - 2 * t)) + first * (length * t * rest * rest) -
                                  last * (length * t * t * rest);
            // The curve may swing past its end points; clamping keeps it inside the solid's box
            // and off the far side of the axis.
            piece.to = {std::clamp(profile[i - 1].x + place.x / size.x, 0.f, 1.f),
                        std::clamp(profile[i - 1].y + place.y / size.y, 0.f, 1.f)};
            // The derivative of the curve above, which the normals are made from. Change both
            // together.
            piece.toWay = (whole * (6 * t * rest) + first * (length * rest * (1 - 3 * t)) -
                           last * (length * t * (2 - 3 * t)))
                              .Normalized();
            stretches.push_back(piece);
            // The next piece takes over the place and way where this one ends, so no edge shows
            // between them.
            piece = {piece.to, {}, piece.toWay, {}};
        }
    }
    return stretches;
}

using Ring = std::vector<Vertex>;

// Both rings need the same number of vertices in the same order, as they are paired by index. The
// last one connects to the first.
void Join(Faces& faces, const Ring& lower, const Ring& upper) {
    for (size_t i = 0; i < lower.size(); ++i) {
        const size_t next = (i + 1) % lower.size();
        AddQuad(faces, lower[i], lower[next], upper[next], upper[i]);
    }
}

// Works on a copy of the ring, so the lid gets its flat normal while the wall beside it keeps its
// own. The fan from the first vertex needs a convex outline.
void Close(Faces& faces, Ring ring, Vector3 normal) {
    for (Vertex& vertex : ring) vertex.normal = normal;
    for (size_t i = 2; i < ring.size(); ++i) AddTriangle(faces, ring[0], ring[i - 1], ring[i]);
}

// Always the same for the same number, from 0 to 1.
float Chance(int number) {
    const float value = std::sin(static_cast<float>(number) * 12.9898f + 4.1f) * 43758.547f;
    return value - std::floor(value);
}

struct Stem {
    Vector3 foot, tip;
};

// Depends on nothing but its arguments. Stems and Leaves have to be given the same box, or the
// leaves hang beside their stems.
Stem StemOf(Vector3 from, Vector3 to, int number) {
    const Vector3 middle = (from + to) * 0.5f, half = (to - from) * 0.5f;
    // 2.4 radians are about 137.5 degrees, the golden angle: however many stems there are, they
    // spread around without lining up.
    const float around = static_cast<float>(number) * 2.4f + 0.4f, lean = 0.35f + 0.4f * Chance(number);
    const Vector3 out{std::cos(around) * half.x, 0, std::sin(around) * half.z};
    // The first stem is the tallest at 0.92 of the box; the others reach from 0.55 to 0.9 of it.
    const float height = number == 0 ? 0.92f : 0.55f + 0.35f * Chance(number + 50);
    return {Vector3{middle.x, from.y, middle.z} + out * 0.08f,
            Vector3{middle.x, from.y + (to.y - from.y) * height, middle.z} + out * lean};
}

// A blade that grows forward from the origin, folded along its middle and bent down; seen from both sides.
Faces Leaf(float length) {
    constexpr int STEPS = 4;
    const auto edge = [&](int step, int side) {
        const float along = static_cast<float>(step) / STEPS;
        // The sine of PI as a float comes out just below zero, and a power of 0.75 of that would
        // be NaN; hence the maximum with 0. The blade is widest about 0.42 along, where it reaches
        // 0.2 of its length to each side.
        const float width =
            length * 0.2f * std::pow(std::max(0.f, std::sin(PI * std::pow(along, 0.8f))), 0.75f);
        // The first part lifts the edges above the middle, the second lets the tip droop by 0.4 of
        // the length.
        const float lift = 0.35f * width * std::abs(static_cast<float>(side)) - 0.4f * length * along * along;
        return Vertex{{static_cast<float>(side) * width, lift, along * length},
                      Vector3{static_cast<float>(-side) * 0.33f, 1, 0.5f * along}.Normalized(),
                      {}};
    };
    Faces faces;
    for (int step = 0; step < STEPS; ++step) {
        for (const int side : {-1, 1}) {
            std::array<Vertex, 4> corners{edge(step, 0), edge(step, side), edge(step + 1, side),
                                          edge(step + 1, 0)};
            // The second round has its normals reversed, and AddTriangle then winds those faces
            // the other way.
            for (int face = 0; face < 2; ++face) {
                AddQuad(faces, corners[0], corners[1], corners[2], corners[3]);
                for (Vertex& corner : corners) corner.normal = -corner.normal;
            }
        }
    }
    return faces;
}

void Append(Faces& faces, const Faces& more) {
    faces.insert(faces.end(), more.begin(), more.end());
}

}  // namespace

// A ball cut into its eight octants, each moved to a corner of the box: the faces between them come out flat.
Faces Box(Vector3 from, Vector3 to, float rounding) {
    const Vector3 middle = (from + to) * 0.5f, half = (to - from) * 0.5f;
    // Half the shortest side is the most that fits; beyond it the corner pieces would overlap. A
    // cube with that rounding becomes a ball.
    rounding = std::min({rounding, half.x, half.y, half.z});
    const int steps = PiecesOf(rounding, PI / 2, SOFT);
    const auto turn = [&](int step) { return static_cast<float>(step) * PI / 2 / static_cast<float>(steps); };

    std::vector<Ring> rings;
    for (const float side : {-1.f, 1.f}) {
        for (int rise = 0; rise <= steps; ++rise) {
            // The lower half climbs from the pole to the equator, the upper one from there to its
            // pole. The equator thus appears twice, once at each height, and joining these two
            // rings makes the upright walls.
            const float height = turn(rise) - (side < 0 ? PI / 2 : 0);
            Ring ring;
            for (int quarter = 0; quarter < 4; ++quarter) {
                const Vector3 corner{quarter == 0 || quarter == 3 ? 1.f : -1.f, side,
                                     quarter < 2 ? 1.f : -1.f};
                // Both ends of a quarter are included: the next one starts at the same angle but
                // at another corner, and the gap between the two is a flat side with one normal.
                // Without rounding, the doubled vertices keep the edges sharp.
                for (int step = 0; step <= steps; ++step) {
                    const float around = turn(quarter * steps + step);
                    const Vector3 normal{std::cos(height) * std::cos(around), std::sin(height),
                                         std::cos(height) * std::sin(around)};
                    const Vector3 inner = half - Vector3::One() * rounding;
                    ring.push_back({middle + Vector3::Scale(corner, inner) + normal * rounding, normal, {}});
                }
            }
            rings.push_back(std::move(ring));
        }
    }
    Faces faces;
    for (size_t i = 1; i < rings.size(); ++i) Join(faces, rings[i - 1], rings[i]);
    Close(faces, rings.front(), Vector3::Down());
    Close(faces, rings.back(), Vector3::Up());
    return Unrolled(std::move(faces), to - from);
}

Faces Cushion(Vector3 from, Vector3 to, float rounding, float swelling) {
    const Vector3 middle = (from + to) * 0.5f, size = to - from;
    Vector3 swell;  // of the sides across each axis; narrow ones are held by their seams
    for (int axis = 0; axis < 3; ++axis) {
        const float one = size[(axis + 1) % 3], other = size[(axis + 2) % 3];
        // A cushion of 0.6 by 0.2 by 0.5 with a swelling of 0.03 bulges by 0.03 * 0.5 / 0.6 =
        // 0.025 up and down, but only by 0.01 at the long narrow sides.
        swell[axis] = swelling * std::min(one, other) / std::max(one, other);
    }
    // Shrunk by the bulge, so that the middle of each side comes out exactly at the box.
    const Vector3 half = size * 0.5f - swell;
    rounding = std::min({rounding, half.x, half.y, half.z});
    // Two sides share the bend between them; what swells is a parabola.
    const int edge = PiecesOf(rounding, PI / 4, SOFT),
              between = std::max(static_cast<int>(std::lround(std::sqrt(swelling / SOFT))), 1),
              steps = 2 * edge + between;

    // Where a step of the grid lies between the two ends of an axis.
    const auto place = [&](int axis, int step) {
        const float end = half[axis] - rounding;
        if (step <= edge || step >= steps - edge) {
            const int left = edge - std::min(step, steps - step);
            // The tangent spaces the steps by equal angles once they are projected onto the bend;
            // equal distances would crowd them towards its edge. The outermost step has tan(PI /
            // 4) = 1 and ends at the full half size.
            const float value =
                end + rounding * std::tan(static_cast<float>(left) / static_cast<float>(edge) * PI / 4);
            return step <= edge ? -value : value;
        }
        return end * (2 * static_cast<float>(step - edge) / static_cast<float>(between) - 1);
    };
    // Takes a point on the sharp-edged box and pulls it onto the rounded one: inner is the nearest
    // point of the core, and the rest of the way gives the direction.
    const auto vertex = [&](Vector3 raw) {
        Vector3 inner, outward;
        for (int axis = 0; axis < 3; ++axis) {
            const float limit = half[axis] - rounding;
            inner[axis] = std::clamp(raw[axis], -limit, limit);
            outward[axis] = raw[axis] - inner[axis];
        }
        const Vector3 normal = outward.Normalized();
        const Vector3 point = inner + normal * rounding;

        // Each side is pushed out; the normal follows the slopes that this makes.
        Vector3 pushed = point, slope = normal;
        for (int axis = 0; axis < 3; ++axis) {
            const int b = (axis + 1) % 3, c = (axis + 2) % 3;
            const auto share = [&](int of) { return std::clamp(point[of] / half[of], -1.f, 1.f); };
            // Falls from 1 in the middle of a side to 0 at its edges, so the seams stay in place
            // and neighbouring sides still meet.
            const float flatB = 1 - share(b) * share(b), flatC = 1 - share(c) * share(c);
            pushed[axis] += swell[axis] * share(axis) * flatB * flatC;
            // The slope of the bulge along b: the derivative of 1 - share² with its sign reversed,
            // as a normal leans away from a rise. It has to follow any change to the push above.
            slope[b] += normal[axis] * swell[axis] * share(axis) * 2 * share(b) / half[b] * flatC;
            slope[c] += normal[axis] * swell[axis] * share(axis) * 2 * share(c) / half[c] * flatB;
        }
        return Vertex{middle + pushed, slope.Normalized(), {}};
    };

    Faces faces;
    for (int axis = 0; axis < 3; ++axis) {
        const int b = (axis + 1) % 3, c = (axis + 2) % 3;
        for (const float side : {-1.f, 1.f}) {
            // Each of the six sides has a grid of its own. Their borders meet because the
            // outermost steps lie on the same edges of the box.
            std::vector<Ring> grid(static_cast<size_t>(steps) + 1);
            for (int i = 0; i <= steps; ++i) {
                for (int j = 0; j <= steps; ++j) {
                    Vector3 raw;
                    raw[axis] = side * half[axis];
                    raw[b] = place(b, i);
                    raw[c] = place(c, j);
                    grid[i].push_back(vertex(raw));
                }
            }
            for (int i = 0; i < steps; ++i) {
                for (int j = 0; j < steps; ++j)
                    AddQuad(faces, grid[i][j], grid[i + 1][j], grid[i + 1][j + 1], grid[i][j + 1]);
            }
        }
    }
    return Unrolled(std::move(faces), size);
}

// A profile gives the distance from the axis as a share of the half width and the height as a
// share of the whole. It runs up the outside; a part that runs down again gets normals towards the
// axis, like the inside of a vase.
Faces Turned(Vector3 from, Vector3 to, const std::vector<Vector2>& profile) {
    const Vector3 middle = (from + to) * 0.5f, half = (to - from) * 0.5f;
    const float width = std::max(half.x, half.z);
    // A multiple of four puts vertices on both axes, where they touch the box. A half width of 0.1
    // gives 4 * 8 = 32 sides.
    const int sides = 4 * PiecesOf(width, PI / 2);  // so that it is as wide as it says
    const auto ring = [&](Vector2 point, Vector2 way) {
        Ring vertices;
        for (int side = 0; side < sides; ++side) {
            const float around = static_cast<float>(side) * 2 * PI / static_cast<float>(sides);
            const float cosine = std::cos(around), sine = std::sin(around);
            // The normal is the profile's way turned by 90 degrees: straight up becomes outward,
            // outward becomes down. The ratio of the half widths corrects it for an oval, where it
            // doesn't point away from the axis.
            vertices.push_back({{middle.x + cosine * half.x * point.x, from.y + (to.y - from.y) * point.y,
                                 middle.z + sine * half.z * point.x},
                                Vector3{cosine * way.y, -way.x, sine * way.y * half.x / half.z}.Normalized(),
                                {}});
        }
        return vertices;
    };
    Faces faces;
    // Each stretch makes rings of its own, so two that meet at a corner have different normals
    // there and the edge stays sharp.
    for (const Stretch& stretch : StretchesOf(profile, {half.x, half.y * 2}))
        Join(faces, ring(stretch.from, stretch.fromWay), ring(stretch.to, stretch.toWay));
    return Unrolled(std::move(faces), to - from);
}

Faces Ball(Vector3 from, Vector3 to) {
    std::vector<Vector2> profile;
    for (int step = 0; step <= BALL_STEPS; ++step) {
        const float turn = static_cast<float>(step) * PI / BALL_STEPS;
        // Half a circle from the bottom up in steps of 22.5 degrees: step 4 is at the full width
        // and half the height. Turned adds the finer pieces between them.
        profile.push_back({std::sin(turn), 0.5f - std::cos(turn) / 2});
    }
    return Turned(from, to, profile);
}

Faces Rod(Vector3 from, Vector3 to, Vector2 thickness) {
    const float length = Vector3::Distance(from, to), wide = std::max(thickness.x, thickness.y) / 2;
    // Stands on the origin with thickness.x at the foot and thickness.y at the top. The first and
    // last points lie on the axis and close both ends.
    const Faces upright = Turned({-wide, 0, -wide}, {wide, length, wide},
                                 {{0, 0}, {thickness.x / 2 / wide, 0}, {thickness.y / 2 / wide, 1}, {0, 1}});
    // Turned about the origin, where the foot is, and only then moved, so the foot lands on from.
    Faces rod = Turn(upright, Quaternion::FromToRotation(Vector3::Up(), (to - from).Normalized()), {});
    for (Triangle& triangle : rod) {
        for (Vertex& vertex : triangle) vertex.position += from;
    }
    return rod;
}

Faces Cloth(Vector3 from, Vector3 to, int folds) {
    constexpr int STEPS = 6;  // of a fold
    const float depth = (to.z - from.z) / 2, width = to.x - from.x;
    const auto edge = [&](int step, float y) {
        const float along = static_cast<float>(step) / static_cast<float>(folds * STEPS),
                    turn = along * static_cast<float>(folds) * 2 * PI;
        // The derivative of the sine wave below, from which the normal across the folds is made.
        const float slope = depth * std::cos(turn) * static_cast<float>(folds) * 2 * PI / width;
        return Vertex{{from.x + width * along, y, (from.z + to.z) / 2 + depth * std::sin(turn)},
                      Vector3{-slope, 0, 1}.Normalized(),
                      {}};
    };
    Faces faces;
    for (int step = 0; step < folds * STEPS; ++step) {
        std::array<Vertex, 4> corners{edge(step, from.y), edge(step + 1, from.y), edge(step + 1, to.y),
                                      edge(step, to.y)};
        // Laid twice with opposite normals, so that the cloth can be seen from behind as well.
        for (int side = 0; side < 2; ++side) {
            AddQuad(faces, corners[0], corners[1], corners[2], corners[3]);
            for (Vertex& corner : corners) corner.normal = -corner.normal;
        }
    }
    return Unrolled(std::move(faces), to - from);
}

Faces Stems(Vector3 from, Vector3 to, int count) {
    Faces faces;
    // In a box 1 m high, stems are 18 mm thick at the foot and half of that at the tip.
    const float thickness = (to.y - from.y) * 0.018f;
    for (int i = 0; i < count; ++i) {
        const Stem stem = StemOf(from, to, i);
        Append(faces, Rod(stem.foot, stem.tip, {thickness, thickness * 0.5f}));
    }
    return faces;
}

Faces Leaves(Vector3 from, Vector3 to, int count, float length) {
    Faces faces;
    for (int i = 0; i < count; ++i) {
        const Stem stem = StemOf(from, to, i);
        for (int leaf = 0; leaf < LEAVES_OF_STEM; ++leaf) {
            // Runs on over all stems, so that no two leaves share their chances or their
            // direction.
            const int number = i * LEAVES_OF_STEM + leaf;
            // Leaves start at 0.3 of the stem, and the last of the nine sits on its tip.
            const float height = 0.3f + 0.7f * static_cast<float>(leaf) / (LEAVES_OF_STEM - 1);
            const float rise = -15 - 45 * height + 25 * Chance(number + 9);
            const Quaternion way = Quaternion::Euler(rise, static_cast<float>(number) * 137.5f, 0);
            // Turned while its base is still at the origin, so the base stays on the stem after
            // the move. Lengths vary from 0.75 to 1.15 of the given one.
            Faces blade = Turn(Leaf(length * (0.75f + 0.4f * Chance(number))), way, {});
            const Vector3 place = Vector3::Lerp(stem.foot, stem.tip, height);
            for (Triangle& triangle : blade) {
                for (Vertex& vertex : triangle) vertex.position += place;
            }
            Append(faces, blade);
        }
    }
    return Unrolled(std::move(faces), to - from);
}

// Normals are only rotated, as they are directions without a place. The winding still fits them
// afterwards, and the texture stays as it was.
Faces Turn(Faces faces, const Quaternion& rotation, Vector3 about) {
    for (Triangle& triangle : faces) {
        for (Vertex& vertex : triangle) {
            vertex.position = about + rotation * (vertex.position - about);
            vertex.normal = rotation * vertex.normal;
        }
    }
    return faces;
}

}  // namespace cloud
