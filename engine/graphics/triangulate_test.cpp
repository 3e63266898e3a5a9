/*
 * Checks Triangulate() against answers found by other means. Area() adds up the triangles and
 * makes sure that they face the given side, ExpectNoCracks() looks for edges without a neighbour,
 * and Winding() and Distance() tell for a point whether a ring goes round it and how near that
 * ring is. The fixed cases have areas that can be worked out by hand; the random ones compare
 * point by point. Both helpers for points measure in x and y alone, so their rings must face along
 * z.
 */
#include "engine/graphics/triangulate.h"

#include <gtest/gtest.h>

#include <map>
#include <random>

#include "engine/math/quaternion.h"

namespace engine {
namespace {

using Ring = std::vector<Vector3>;

Ring Rectangle(float left, float bottom, float right, float top) {
    return {{left, bottom, 0}, {left, top, 0}, {right, top, 0}, {right, bottom, 0}};
}

// Seen along z.
float Distance(Vector3 p, Ring ring) {
    for (Vector3& corner : ring) corner.z = p.z;
    // An empty ring leaves this value, so a hole without corners never counts as a rim nearby.
    float least = INFINITE;
    for (size_t i = 0; i < ring.size(); ++i) {
        const Vector3 from = ring[i], way = ring[(i + 1) % ring.size()] - from;
        const float t =
            way.LengthSquared() > 0 ? Clamp01(Vector3::Dot(p - from, way) / way.LengthSquared()) : 0;
        // The order of the arguments matters: std::min returns the first when the comparison
        // fails, so a NaN from the hole named unknown is dropped and its finite edge still counts.
        least = std::min(least, Vector3::Distance(p, from + way * t));
    }
    return least;
}

// Sums the signed angles under which p sees the edges. From the middle of a square these are four
// quarter turns, which gives 1 or -1 by the direction of the ring; from outside they cancel to 0.
// On the ring itself the result means nothing.
int Winding(Vector3 p, const Ring& ring) {
    double turn = 0;
    for (size_t i = 0; i < ring.size(); ++i) {
        const Vector3 a = ring[i] - p, b = ring[(i + 1) % ring.size()] - p;
        turn += std::atan2(a.x * b.y - a.y * b.x, a.x * b.x + a.y * b.y);
    }
    return static_cast<int>(std::lround(turn / 2 / PI));
}

// The normal must have length 1: the cross product is as long as twice the triangle's area, so its
// part along the normal is halved. A triangle that faces away or has no area fails here.
double Area(const Triangulation& mesh, Vector3 normal) {
    double area = 0;
    for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
        const Vector3 a = mesh.vertices[mesh.triangles[i]];
        const Vector3 facing = Vector3::Cross(mesh.vertices[mesh.triangles[i + 1]] - a,
                                              mesh.vertices[mesh.triangles[i + 2]] - a);
        EXPECT_GT(Vector3::Dot(facing, normal), 0);
        area += Vector3::Dot(facing, normal) / 2;
    }
    return area;
}

// Every edge belongs to two triangles, one on each side, or lies on the rim.
void ExpectNoCracks(const Triangulation& mesh, const Ring& outline, const std::vector<Ring>& holes) {
    // Edges keep their direction. Neighbours that face the same side run along their common edge
    // in opposite directions, so one direction found twice means triangles that overlap or face
    // different sides.
    std::map<std::pair<uint32_t, uint32_t>, int> edges;
    for (size_t i = 0; i < mesh.triangles.size(); ++i) {
        const uint32_t from = mesh.triangles[i], to = mesh.triangles[i % 3 == 2 ? i - 2 : i + 1];
        ASSERT_EQ(++edges[std::pair(from, to)], 1);
    }
    for (const auto& [edge, count] : edges) {
        if (edges.count({edge.second, edge.first})) continue;
        const Vector3 middle = (mesh.vertices[edge.first] + mesh.vertices[edge.second]) * 0.5f;
        float toRim = Distance(middle, outline);
        for (const Ring& hole : holes) toRim = std::min(toRim, Distance(middle, hole));
        EXPECT_LT(toRim, 1e-4f);
    }
}

TEST(TriangulateTest, HolesAreCutHoweverTheyLie) {
    const Ring wall = Rectangle(0, 0, 4, 3);
    const struct {
        const char* name;
        std::vector<Ring> holes;
        // What is left of the wall's 12, with shared parts of holes cut once: for two that
        // overlap, 2 + 2 - 1 = 3 go and 9 remain.
        double area;
    } cases[] = {
        {"none", {}, 12},
        {"a window", {Rectangle(1, 1, 2, 2)}, 11},
        {"a door on the lower edge", {Rectangle(1, 0, 2, 2)}, 10},
        {"a door in the corner", {Rectangle(0, 0, 1, 2)}, 10},
        {"over the upper edge", {Rectangle(1, 2, 2, 5)}, 11},
        {"over a whole side", {Rectangle(3, -1, 9, 5)}, 9},
        {"two side by side", {Rectangle(1, 1, 2, 2), Rectangle(2, 1, 3, 2)}, 10},
        {"two that overlap", {Rectangle(1, 1, 3, 2), Rectangle(2, 1, 3, 3)}, 9},
        {"two that cross", {Rectangle(1, 1, 3, 2), Rectangle(1.5f, 0.5f, 2, 2.5f)}, 9.5},
        {"one in the other", {Rectangle(1, 1, 3, 2), Rectangle(1.5f, 1.25f, 2, 1.5f)}, 10},
        {"the same twice", {Rectangle(1, 1, 3, 2), Rectangle(1, 1, 3, 2)}, 10},
        {"corner on corner", {Rectangle(1, 1, 2, 2), Rectangle(2, 2, 3, 2.5f)}, 10.5},
        {"a corner on the edge", {{{2, 0, 0}, {1, 1, 0}, {3, 1, 0}}}, 11},
        {"without height", {Rectangle(1, 1, 2, 1)}, 12},
        {"without height on the edge", {Rectangle(1, 3, 2, 3)}, 12},
        {"a point, two points, nothing", {{{1, 1, 0}}, {{1, 1, 0}, {2, 2, 0}}, {}}, 12},
        {"far outside", {Rectangle(5, 5, 6, 6)}, 12},
        {"around everything", {Rectangle(-1, -1, 5, 5)}, 0},
        {"the wall itself", {wall}, 0},
        {"in two parts", {Rectangle(1, -1, 2, 5)}, 9},
        {"beside the plane", {{{1, 1, 0.1f}, {2, 1, 0.1f}, {2, 2, 0.1f}, {1, 2, 0.1f}}}, 11},
        {"a hair from the edge", {Rectangle(0.0025f, 0.0025f, 1, 1)}, 12 - 0.9975 * 0.9975},
        {"endless", {Rectangle(-1e30f, 1, 1e30f, 2)}, 8},
        {"unknown", {{{NAN, 0, 0}, {1, 0, 0}, {1, 1, 0}}}, 12},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        // The wall's corners keep their order while the normal turns round, so the normal alone
        // must decide which way the triangles face.
        for (const Vector3 side : {Vector3::Forward(), Vector3::Back()}) {
            const auto mesh = Triangulate(wall, one.holes, side);
            // Fine enough for the hole a hair from the edge: pulled onto the edge, it would leave
            // 11 in place of about 11.005, five times the tolerance.
            EXPECT_NEAR(Area(mesh, side), one.area, 1e-3);
            // Squares of lengths around 1e30 exceed the range of a float, so Distance() can't
            // measure to the endless hole.
            if (std::string_view(one.name) != "endless") ExpectNoCracks(mesh, wall, one.holes);
        }
    }
}

TEST(TriangulateTest, TheOutlineKeepsItsExactCorners) {
    const Quaternion turn = Quaternion::Euler(90, 33, 0);
    Ring outline;
    for (const Vector3 p : Rectangle(0.1f, 0.2f, 7.7f, 3.3f))
        outline.push_back(turn * p + Vector3{10, 0, -7});
    const auto mesh = Triangulate(outline, {}, Vector3::Up());
    // Together with a match for each of the four different corners below, this rules out a doubled
    // or added vertex.
    ASSERT_EQ(mesh.vertices.size(), 4u);
    for (const Vector3 p : outline) {
        EXPECT_TRUE(std::any_of(mesh.vertices.begin(), mesh.vertices.end(),
                                [&](Vector3 q) { return p.x == q.x && p.y == q.y && p.z == q.z; }));
    }
}

TEST(TriangulateTest, RoundingOpensNoGapBetweenADoorAndTheEdgeItStandsOn) {
    const auto place = [](Ring ring, float yaw) {
        for (Vector3& p : ring) p = Quaternion::Euler(0, yaw, 0) * p + Vector3{11.3f, 0.1f, -7.7f};
        return ring;
    };
    // Fifty directions. Once turned, the doors' corners lie on the wall's edges, and on each
    // other's, only as exactly as rounding allows.
    for (float yaw = 0; yaw < 360; yaw += 7.3f) {
        const std::vector<Ring> doors{place(Rectangle(1.1f, 0, 1.9f, 2.03f), yaw),
                                      place(Rectangle(1.9f, 0.7f, 3.3f, 2.9f), yaw)};
        const Vector3 normal = Quaternion::Euler(0, yaw, 0) * Vector3::Back();
        const auto mesh = Triangulate(place(Rectangle(0, 0, 5, 2.9f), yaw), doors, normal);
        EXPECT_NEAR(Area(mesh, normal), 5 * 2.9 - 0.8 * 2.03 - 1.4 * 2.2, 1e-3);
        for (size_t i = 0; i < mesh.triangles.size(); i += 3) {
            const Vector3 a = mesh.vertices[mesh.triangles[i]], b = mesh.vertices[mesh.triangles[i + 1]],
                          c = mesh.vertices[mesh.triangles[i + 2]];
            // This length is twice the area, so each triangle needs more than 0.005. A sliver as
            // long as a door is wide and as thin as a rounding error would pass the check of the
            // sum above, but not this one.
            EXPECT_GT(Vector3::Cross(b - a, c - a).Length(), 0.01f) << yaw;
        }
    }
}

TEST(TriangulateTest, OutlinesWithoutAnAreaGiveNothing) {
    for (const Ring& outline :
         {Ring{}, Ring{{1, 1, 1}}, Rectangle(0, 1, 5, 1), Ring(5, Vector3{1, 2, 3}),
          Ring{{0, 0, 0}, {INFINITE, 0, 0}, {0, 1, 0}}, Ring{{0, 0, 0}, {NAN, 0, 0}, {0, 1, 0}}}) {
        EXPECT_TRUE(Triangulate(outline, std::vector<Ring>{Rectangle(0, 0, 1, 1)}, Vector3::Forward())
                        .triangles.empty());
    }
}

TEST(TriangulateTest, RandomPolygonsCoverExactlyWhatTheyShould) {
    std::mt19937 random(5);
    const auto number = [&](float low, float high) {
        return std::uniform_real_distribution(low, high)(random);
    };
    // A star around a place, on a coarse grid now and then so that corners and edges meet.
    const auto star = [&](int corners, float size, bool isCoarse) {
        const Vector3 center{number(-3, 3), number(-3, 3), 0};
        Ring ring;
        for (int i = 0; i < corners; ++i) {
            const float angle = 2 * PI * static_cast<float>(i) / static_cast<float>(corners);
            const float radius = number(0.3f, 1) * size;
            Vector3 p = center + Vector3{std::cos(angle), std::sin(angle), 0} * radius;
            if (isCoarse) p = Vector3{std::round(p.x * 2), std::round(p.y * 2), 0} / 2;
            ring.push_back(p);
        }
        return ring;
    };
    int covered = 0;
    for (int round = 0; round < 300; ++round) {
        SCOPED_TRACE(round);
        const bool isCoarse = round % 2 == 0;
        // Multiples of 20 are even, so the outlines with 200 corners are always on the grid, where
        // many can coincide. The others have 3 to 19.
        const Ring outline = star(round % 20 == 0 ? 200 : 3 + round % 17, 6, isCoarse);
        std::vector<Ring> holes;
        for (int i = 0; i < round % 7; ++i) holes.push_back(star(3 + i, 2, isCoarse));
        const auto mesh = Triangulate(outline, holes, Vector3::Forward());
        // Called only for its check of the facing; the sum has nothing to be compared with.
        Area(mesh, Vector3::Forward());
        ExpectNoCracks(mesh, outline, holes);
        for (int i = 0; i < 40; ++i) {
            const Vector3 p{number(-6, 6), number(-6, 6), 0};
            bool isInside = Winding(p, outline) != 0;
            float toRim = Distance(p, outline);
            for (const Ring& hole : holes) {
                isInside &= Winding(p, hole) == 0;
                toRim = std::min(toRim, Distance(p, hole));
            }
            // This near to the rim, rounding may decide on which side the point lies.
            if (toRim < 1e-4f) continue;
            int triangles = 0;
            for (size_t k = 0; k < mesh.triangles.size(); k += 3) {
                triangles +=
                    Winding(p, {mesh.vertices[mesh.triangles[k]], mesh.vertices[mesh.triangles[k + 1]],
                                mesh.vertices[mesh.triangles[k + 2]]}) != 0;
            }
            // No triangle would be a gap and two an overlap, which could cancel out in a sum of
            // areas.
            ASSERT_EQ(triangles, isInside ? 1 : 0) << p.x << " " << p.y;
            covered += triangles;
        }
    }
    // Of at most 12000 points this many must have been inside, or the rounds would have compared
    // little but empty places.
    EXPECT_GT(covered, 2000);
}

}  // namespace
}  // namespace engine
