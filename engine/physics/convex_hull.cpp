/*
 * Builds the triangles of a convex hull. ConvexHull picks four points far apart, gives up on
 * points that coincide or lie in one line, thickens flat sets and hands the rest to Builder.
 * Builder keeps with each face points in front of it; TakeIn replaces the faces that see the
 * farthest of them by a fan around it, and Share deals the freed points out to the new faces.
 * Points behind all of these are dropped for good, since the hull only grows.
 */
#include "engine/physics/convex_hull.h"

#include <algorithm>
#include <array>
#include <cstdint>
#include <unordered_map>
#include <utility>

namespace engine {
namespace {

// Twice the precision of the input, so that only true differences decide which side of a face a point lies
// on.
struct Exact {
    double x, y, z;

    Exact(double x, double y, double z) : x(x), y(y), z(z) {}
    Exact(Vector3 v) : x(v.x), y(v.y), z(v.z) {}
    Exact operator-(Exact o) const { return {x - o.x, y - o.y, z - o.z}; }
    double Dot(Exact o) const { return x * o.x + y * o.y + z * o.z; }
    Exact Cross(Exact o) const { return {y * o.z - z * o.y, z * o.x - x * o.z, x * o.y - y * o.x}; }
    double Length() const { return std::sqrt(Dot(*this)); }
};

// Begins with four points and takes in the farthest outside one again and again (quickhull).
class Builder {
public:
    Builder(std::span<const Vector3> points, double tolerance) : points(points), tolerance(tolerance) {}

    std::vector<Triangle> Build(std::array<int, 4> first) {
        const auto [a, b, c, d] = first;
        std::vector<int> all(points.size());
        for (size_t i = 0; i < all.size(); ++i) all[i] = static_cast<int>(i);
        const size_t begin = faces.size();
        // Each edge occurs once in either direction among the four faces, which is how a face
        // finds its neighbours later.
        for (const auto& corners : {std::array{a, b, c}, {a, d, b}, {b, d, c}, {c, d, a}}) Add(corners);
        Share(all, begin);
        // TakeIn appends faces, so the size is read anew each round. Faces it replaces have lost
        // their points and are passed over. Each call uses up at least one point, so the loop
        // ends.
        for (size_t i = 0; i < faces.size(); ++i) {
            if (!faces[i].outside.empty()) TakeIn(static_cast<int>(i));
        }
        std::vector<Triangle> result;
        // Replaced faces stay in the list, since edges refers to faces by index.
        for (const Face& face : faces) {
            if (face.isPart) result.push_back({At(face, 0), At(face, 1), At(face, 2)});
        }
        return result;
    }

private:
    struct Face {
        std::array<int, 3> corners;
        Exact normal;
        std::vector<int> outside;  // the points in front of it, each with one face only
        bool isPart = true;
    };

    // The start fills the upper half of the key, so the edge from 1 to 2 differs from the one from
    // 2 to 1.
    static uint64_t Edge(int from, int to) {
        return static_cast<uint64_t>(from) << 32 | static_cast<uint32_t>(to);
    }
    Vector3 At(const Face& face, int corner) const { return points[face.corners[corner]]; }
    // The signed distance from the plane of the face, as the normal has length one. A face without
    // area has a zero normal and so no points in front.
    double Height(const Face& face, int point) const {
        return face.normal.Dot(Exact(points[point]) - Exact(At(face, 0)));
    }

    void Add(std::array<int, 3> corners) {
        const Exact a = points[corners[0]];
        Exact normal = (Exact(points[corners[1]]) - a).Cross(Exact(points[corners[2]]) - a);
        const double length = normal.Length();
        if (length > 0) normal = {normal.x / length, normal.y / length, normal.z / length};
        // The size of the list is the index the new face is about to get, so this has to come
        // before push_back.
        for (int i = 0; i < 3; ++i)
            edges[Edge(corners[i], corners[(i + 1) % 3])] = static_cast<int>(faces.size());
        faces.push_back({corners, normal, {}});
    }

    // The first face that fits gets the point. One is enough: when that face is replaced, its
    // points are shared out again.
    void Share(const std::vector<int>& some, size_t firstFace) {
        for (const int point : some) {
            const auto face =
                std::find_if(faces.begin() + static_cast<std::ptrdiff_t>(firstFace), faces.end(),
                             [&](const Face& one) { return Height(one, point) > tolerance; });
            if (face != faces.end()) face->outside.push_back(point);
        }
    }

    void TakeIn(int from) {
        const auto& outside = faces[from].outside;
        // The index is copied out here, and the reference to the list is not used again: Add may
        // move the faces later.
        const int point = *std::max_element(outside.begin(), outside.end(), [&](int a, int b) {
            return Height(faces[from], a) < Height(faces[from], b);
        });
        // All faces that the point can see make way; their rim is closed with new faces around the point.
        std::vector<int> seen{from};
        std::vector<std::array<int, 2>> rim;
        std::vector<int> orphans;
        faces[from].isPart = false;
        for (size_t i = 0; i < seen.size(); ++i) {
            const auto corners = faces[seen[i]].corners;
            for (int k = 0; k < 3; ++k) {
                const int a = corners[k], b = corners[(k + 1) % 3];
                // The neighbour holds the same edge the other way round. It is marked as soon as
                // it joins seen, so it cannot join twice.
                const int beyond = edges.at(Edge(b, a));
                if (!faces[beyond].isPart) continue;
                if (Height(faces[beyond], point) > tolerance) {
                    faces[beyond].isPart = false;
                    seen.push_back(beyond);
                } else {
                    rim.push_back({a, b});
                }
            }
            const auto theirs = std::exchange(faces[seen[i]].outside, {});
            orphans.insert(orphans.end(), theirs.begin(), theirs.end());
        }
        const size_t begin = faces.size();
        // Keeping the direction from a to b turns the new face outward like the one it replaces,
        // and enters it in edges under the key that the neighbour across the rim looks up.
        for (const auto& [a, b] : rim) Add({a, b, point});
        std::erase(orphans, point);
        Share(orphans, begin);
    }

    std::span<const Vector3> points;
    double tolerance;
    std::vector<Face> faces;
    std::unordered_map<uint64_t, int> edges;  // to the face on its left
};

template <class Measure>
int Farthest(std::span<const Vector3> points, const Measure& measure) {
    int best = 0;
    for (int i = 1; i < static_cast<int>(points.size()); ++i) {
        if (measure(points[i]) > measure(points[best])) best = i;
    }
    return best;
}

}  // namespace

std::vector<Triangle> ConvexHull(std::span<const Vector3> points) {
    if (points.empty()) return {};
    const int a = Farthest(points, [](Vector3 p) { return -p.x - p.y - p.z; });
    const Exact start = points[a];
    const int b = Farthest(points, [&](Vector3 p) { return (Exact(p) - start).Length(); });
    const Exact line = Exact(points[b]) - start;
    const double size = line.Length(), tolerance = 1e-6 * size;
    const int c = Farthest(points, [&](Vector3 p) { return line.Cross(Exact(p) - start).Length(); });
    const Exact facing = line.Cross(Exact(points[c]) - start);
    const double area = facing.Length();
    // The area is size times the distance of c from the line, so this asks whether that distance
    // exceeds the tolerance. Put this way round, NaN gives an empty hull too.
    if (!(area > tolerance * size)) return {};

    const auto height = [&](Vector3 p) { return facing.Dot(Exact(p) - start) / area; };
    const int d = Farthest(points, [&](Vector3 p) { return std::fabs(height(p)); });
    if (std::fabs(height(points[d])) <= tolerance) {
        std::vector<Vector3> thick;
        // For a size of 10, each point is doubled by 0.001 to either side, against a tolerance of
        // 0.00001.
        const Vector3 hair = Vector3{static_cast<float>(facing.x / area), static_cast<float>(facing.y / area),
                                     static_cast<float>(facing.z / area)} *
                             static_cast<float>(1e-4 * size);
        for (const Vector3 p : points) thick.insert(thick.end(), {p + hair, p - hair});
        return ConvexHull(thick);
    }
    // The fourth point has to lie behind the first face.
    const std::array<int, 4> first = height(points[d]) < 0 ? std::array{a, b, c, d} : std::array{a, c, b, d};
    return Builder(points, tolerance).Build(first);
}

}  // namespace engine
