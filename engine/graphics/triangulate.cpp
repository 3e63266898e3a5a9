#include "engine/graphics/triangulate.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <unordered_map>

// All lines are brought onto a fine grid, where whole numbers decide exactly which side of a line a point
// lies on. There they are cut wherever they cross or touch, so that a Delaunay triangulation over all their
// ends can contain every piece as an edge. What lies in the outline and in no hole is the result: as a part
// of one triangulation it can't have cracks.

namespace engine {
namespace {

constexpr double FINEST = 1e-5;     // metres between two lines of the grid
constexpr int64_t RANGE = 1 << 25;  // the outline lies within this many lines of its first point
constexpr double NEAR = 2;          // grid lines; what is as near as that was meant to be one
constexpr int MOST_PASSES = 50;     // of cutting; a few are enough unless rounding chases its own tail
__extension__ using Int128 = __int128;

struct GridPoint {
    int64_t x, y;

    GridPoint operator-(GridPoint o) const { return {x - o.x, y - o.y}; }
};

int64_t Cross(GridPoint a, GridPoint b) {
    return a.x * b.y - a.y * b.x;
}
double Length(GridPoint a) {
    return std::hypot(static_cast<double>(a.x), static_cast<double>(a.y));
}
// Positive when c lies to the left of the way from a to b.
int64_t Side(GridPoint a, GridPoint b, GridPoint c) {
    return Cross(b - a, c - a);
}

// The plane of the outline with its grid.
class Plane {
public:
    Plane(std::span<const Vector3> outline, Vector3 towards) : origin(outline[0]) {
        Vector3 area;
        for (size_t i = 0; i < outline.size(); ++i) {
            area += Vector3::Cross(outline[i] - origin, outline[(i + 1) % outline.size()] - origin);
        }
        const float size = area.Length();
        normal = size > 0 ? area / size : Vector3{};
        if (Vector3::Dot(normal, towards) < 0) normal = -normal;
        const Vector3 other = std::fabs(normal.y) < 0.7f ? Vector3::Up() : Vector3::Right();
        x = Vector3::Cross(other, normal).Normalized();
        y = Vector3::Cross(normal, x);
    }

    bool IsValid() const { return normal.LengthSquared() > 0.5f; }
    void MakeRoomFor(Vector3 point) {
        const double farthest =
            std::max(std::fabs(Vector3::Dot(point - origin, x)), std::fabs(Vector3::Dot(point - origin, y)));
        step = std::max(step, farthest / static_cast<double>(RANGE));
    }
    // A hole may reach farther than the grid, which ends well outside of the outline.
    GridPoint ToGrid(Vector3 point) const {
        const auto line = [this](float distance) {
            const double most = 2.0 * RANGE;
            return std::llround(std::clamp(distance / step, -most, most));
        };
        return {line(Vector3::Dot(point - origin, x)), line(Vector3::Dot(point - origin, y))};
    }
    Vector3 FromGrid(GridPoint p) const {
        return origin + x * static_cast<float>(static_cast<double>(p.x) * step) +
               y * static_cast<float>(static_cast<double>(p.y) * step);
    }
    Vector3 Project(Vector3 point) const { return point - normal * Vector3::Dot(point - origin, normal); }

private:
    Vector3 origin, normal, x, y;
    double step = FINEST;
};

struct Line {
    int from, to;
    int ring;  // 0: the outline
};

// The rings as lines that meet in their ends only.
class Lines {
public:
    explicit Lines(const Plane& plane) : plane(plane) {}

    void AddRing(std::span<const Vector3> ring, bool isOutline) {
        if (IsFlat(ring)) return;
        std::vector<int> corners;
        for (const Vector3 p : ring)
            corners.push_back(Vertex(plane.ToGrid(p), isOutline ? p : plane.Project(p)));
        for (size_t i = 0; i < corners.size(); ++i)
            Add({corners[i], corners[(i + 1) % corners.size()], rings});
        ++rings;
    }

    void Cut() {
        bool changed = true;
        for (int pass = 0; changed && pass < MOST_PASSES; ++pass) {
            changed = false;
            // Over what is added meanwhile, too.
            for (size_t i = 0; i < lines.size(); ++i) {
                for (int vertex = 0; vertex < static_cast<int>(points.size()); ++vertex) {
                    if (Touches(lines[i], vertex)) changed |= CutAt(i, vertex);
                }
            }
            for (size_t i = 0; i < lines.size(); ++i) {
                for (size_t k = 0; k < i; ++k) {
                    if (!Crosses(lines[i], lines[k])) continue;
                    const int vertex = Crossing(lines[i], lines[k]);
                    changed |= CutAt(i, vertex);
                    changed |= CutAt(k, vertex);
                }
            }
        }
    }

    // How often a ring goes around a point, which is given in thirds.
    int Winding(int ring, GridPoint thirds) const {
        int winding = 0;
        for (const Line& line : lines) {
            if (line.ring != ring) continue;
            const GridPoint a{points[line.from].x * 3, points[line.from].y * 3};
            const GridPoint b{points[line.to].x * 3, points[line.to].y * 3};
            if (a.y <= thirds.y && b.y > thirds.y && Side(a, b, thirds) > 0) ++winding;
            if (a.y > thirds.y && b.y <= thirds.y && Side(a, b, thirds) < 0) --winding;
        }
        return winding;
    }

    std::vector<GridPoint> points;
    std::vector<Vector3> positions;
    std::vector<Line> lines;
    int rings = 0;

private:
    bool IsFlat(std::span<const Vector3> ring) const {
        if (ring.size() < 3) return true;
        const GridPoint first = plane.ToGrid(ring[0]);
        GridPoint farthest = first;
        for (const Vector3 p : ring) {
            if (Length(plane.ToGrid(p) - first) > Length(farthest - first)) farthest = plane.ToGrid(p);
        }
        const double length = Length(farthest - first);
        return std::all_of(ring.begin(), ring.end(), [&](Vector3 p) {
            return std::abs(static_cast<double>(Side(first, farthest, plane.ToGrid(p)))) <= NEAR * length;
        });
    }

    int Vertex(GridPoint point, Vector3 position) {
        for (size_t i = 0; i < points.size(); ++i) {
            if (Length(points[i] - point) <= NEAR) return static_cast<int>(i);
        }
        points.push_back(point);
        positions.push_back(position);
        return static_cast<int>(points.size()) - 1;
    }

    void Add(Line line) {
        if (line.from != line.to) lines.push_back(line);
    }

    bool CutAt(size_t line, int vertex) {
        const Line whole = lines[line];
        if (vertex == whole.from || vertex == whole.to) return false;
        lines[line].to = vertex;
        lines.push_back({vertex, whole.to, whole.ring});
        return true;
    }

    bool Touches(const Line& line, int vertex) const {
        if (vertex == line.from || vertex == line.to) return false;
        const GridPoint way = points[line.to] - points[line.from], there = points[vertex] - points[line.from];
        const int64_t along = way.x * there.x + way.y * there.y;
        return along > 0 && along < way.x * way.x + way.y * way.y &&
               std::abs(static_cast<double>(Cross(way, there))) <= NEAR * Length(way);
    }

    bool Crosses(const Line& a, const Line& b) const {
        const auto parts = [&](const Line& line, const Line& other) {
            const int64_t from = Side(points[line.from], points[line.to], points[other.from]);
            const int64_t to = Side(points[line.from], points[line.to], points[other.to]);
            return (from < 0 && to > 0) || (from > 0 && to < 0);
        };
        return parts(a, b) && parts(b, a);
    }

    int Crossing(const Line& a, const Line& b) {
        const GridPoint start = points[a.from], way = points[a.to] - start;
        const double from = std::abs(static_cast<double>(Side(points[b.from], points[b.to], start)));
        const double to = std::abs(static_cast<double>(Side(points[b.from], points[b.to], points[a.to])));
        const double share = from / (from + to);
        const GridPoint point{start.x + std::llround(static_cast<double>(way.x) * share),
                              start.y + std::llround(static_cast<double>(way.y) * share)};
        return Vertex(point, plane.FromGrid(point));
    }

    const Plane& plane;
};

// A triangulation as a table: for the way from one corner to another, the third corner to the left of it.
class Delaunay {
public:
    explicit Delaunay(std::vector<GridPoint> all)
        : points(std::move(all)), count(static_cast<int>(points.size())) {
        // Three corners so far away that everything lies between them.
        points.insert(points.end(), {{-8 * RANGE, -3 * RANGE}, {8 * RANGE, -3 * RANGE}, {0, 8 * RANGE}});
        neighbors.resize(points.size());
        left.reserve(points.size() * 8);
        Set(count, count + 1, count + 2);
        int near = count;
        for (int point = 0; point < count; ++point) {
            Insert(point, near);
            near = point;
        }
    }

    // Turns edges out of the way until the line is one. No other line and no corner may lie in it.
    void Force(int from, int to) {
        std::vector<std::pair<int, int>> crossing = Crossing(from, to);
        // More turns than this only ever follow from lines that cross in spite of all cutting.
        size_t turns = 100 + crossing.size() * crossing.size() * 4;
        for (size_t i = 0; i < crossing.size() && turns > 0; ++i, --turns) {
            const auto [a, b] = crossing[i];
            const int c = left.at(Key(a, b)), d = left.at(Key(b, a));
            if (At(d, b, c) <= 0 || At(c, a, d) <= 0) {
                crossing.push_back(crossing[i]);
                continue;
            }
            Turn(a, b);
            if (c == from || c == to || d == from || d == to) continue;
            if ((At(from, to, c) > 0) != (At(from, to, d) > 0)) crossing.emplace_back(c, d);
        }
    }

    // Without those at the three far corners.
    std::vector<std::array<int, 3>> Triangles() const {
        std::vector<std::array<int, 3>> triangles;
        for (const auto& [edge, third] : left) {
            const int from = static_cast<int>(edge >> 32), to = static_cast<int>(edge & 0xFFFFFFFF);
            if (from < to && from < third && to < count && third < count)
                triangles.push_back({from, to, third});
        }
        // The table has another order in every library.
        std::sort(triangles.begin(), triangles.end());
        return triangles;
    }

private:
    static uint64_t Key(int from, int to) {
        return static_cast<uint64_t>(from) << 32 | static_cast<uint32_t>(to);
    }
    int64_t At(int a, int b, int c) const { return Side(points[a], points[b], points[c]); }

    void Set(int a, int b, int c) {
        left[Key(a, b)] = c;
        left[Key(b, c)] = a;
        left[Key(c, a)] = b;
        neighbors[a] = b;
        neighbors[b] = c;
        neighbors[c] = a;
    }

    // The edge between two triangles becomes the other diagonal of their four corners.
    void Turn(int a, int b) {
        const int c = left.at(Key(a, b)), d = left.at(Key(b, a));
        left.erase(Key(a, b));
        left.erase(Key(b, a));
        Set(a, d, c);
        Set(d, b, c);
    }

    void Insert(int point, int near) {
        int a = near, b = neighbors[near], c = 0;
        for (;;) {
            c = left.at(Key(a, b));
            if (At(a, b, point) < 0) {
                std::swap(a, b);
            } else if (At(b, c, point) < 0) {
                a = c;
            } else if (At(c, a, point) < 0) {
                b = c;
            } else {
                break;
            }
        }
        Set(a, b, point);
        Set(b, c, point);
        Set(c, a, point);
        Settle(a, b, point);
        Settle(b, c, point);
        Settle(c, a, point);
    }

    // The circle through a triangle's corners holds no other corner.
    void Settle(int a, int b, int point) {
        const auto beyond = left.find(Key(b, a));
        if (beyond == left.end()) return;
        const int other = beyond->second;
        if (At(a, b, point) != 0 && !IsInCircle(points[a], points[b], points[point], points[other])) return;
        Turn(a, b);
        Settle(a, other, point);
        Settle(other, b, point);
    }

    static bool IsInCircle(GridPoint a, GridPoint b, GridPoint c, GridPoint p) {
        const GridPoint u = a - p, v = b - p, w = c - p;
        const auto square = [](GridPoint q) { return static_cast<Int128>(q.x * q.x + q.y * q.y); };
        return square(u) * Cross(v, w) + square(v) * Cross(w, u) + square(w) * Cross(u, v) > 0;
    }

    std::vector<std::pair<int, int>> Crossing(int from, int to) const {
        std::vector<std::pair<int, int>> crossing;
        if (left.count(Key(from, to))) return crossing;
        int a = neighbors[from];
        for (size_t i = 0; i < points.size(); ++i) {
            const int b = left.at(Key(from, a));
            if (At(from, to, a) < 0 && At(from, to, b) > 0) {
                for (int right = a, other = b; right != to;) {
                    crossing.emplace_back(right, other);
                    const int next = left.at(Key(other, right));
                    if (next == to) break;
                    (At(from, to, next) > 0 ? other : right) = next;
                }
                break;
            }
            a = b;
        }
        return crossing;
    }

    std::vector<GridPoint> points;
    int count;
    std::unordered_map<uint64_t, int> left;
    std::vector<int> neighbors;  // any one of each corner
};

bool IsFinite(std::span<const Vector3> points) {
    return std::all_of(points.begin(), points.end(), [](Vector3 p) {
        return std::isfinite(p.x) && std::isfinite(p.y) && std::isfinite(p.z);
    });
}

}  // namespace

Triangulation Triangulate(std::span<const Vector3> outline, std::span<const std::vector<Vector3>> holes,
                          Vector3 normal) {
    Triangulation result;
    if (outline.size() < 3 || !IsFinite(outline)) return result;
    Plane plane(outline, normal);
    if (!plane.IsValid()) return result;
    for (const Vector3 p : outline) plane.MakeRoomFor(p);

    Lines lines(plane);
    lines.AddRing(outline, true);
    if (lines.rings == 0) return result;
    for (const auto& hole : holes) {
        if (IsFinite(hole)) lines.AddRing(hole, false);
    }
    lines.Cut();

    Delaunay delaunay(lines.points);
    for (const Line& line : lines.lines) delaunay.Force(line.from, line.to);
    std::vector<int> numbers(lines.points.size(), -1);
    for (const auto& corners : delaunay.Triangles()) {
        GridPoint center{0, 0};  // in thirds
        for (const int corner : corners) {
            center = {center.x + lines.points[corner].x, center.y + lines.points[corner].y};
        }
        bool isPart = lines.Winding(0, center) != 0;
        for (int hole = 1; isPart && hole < lines.rings; ++hole) isPart = lines.Winding(hole, center) == 0;
        if (!isPart) continue;
        for (const int corner : corners) {
            if (numbers[corner] < 0) {
                numbers[corner] = static_cast<int>(result.vertices.size());
                result.vertices.push_back(lines.positions[corner]);
            }
            result.triangles.push_back(static_cast<uint32_t>(numbers[corner]));
        }
    }
    return result;
}

}  // namespace engine
