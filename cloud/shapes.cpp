#include "cloud/shapes.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>
#include <numbers>
#include <stdexcept>

namespace cloud {

namespace {

using engine::Vector2;
using engine::Vector3;
using Json = nlohmann::ordered_json;

constexpr int CORNER_STEPS = 3;
constexpr int CYLINDER_SIDES = 24;
constexpr int BALL_RINGS = 8;

Vector2 TextureAt(Vector3 position, Vector3 normal) {
    const float x = std::abs(normal.x), y = std::abs(normal.y), z = std::abs(normal.z);
    if (y >= x && y >= z) return {position.x, position.z};
    return x >= z ? Vector2{position.z, position.y} : Vector2{position.x, position.y};
}

// Adds faces in whatever order their corners come; they are turned so that they face the way their normals
// do.
class Sculptor {
public:
    explicit Sculptor(std::vector<Mesh::Triangle>& triangles) : triangles(triangles) {}

    void AddTriangle(Mesh::Vertex a, Mesh::Vertex b, Mesh::Vertex c) {
        const Vector3 facing = Vector3::Cross(b.position - a.position, c.position - a.position);
        if (facing.Length() < 1e-9f) return;
        const Vector3 outward = a.normal + b.normal + c.normal;
        if (Vector3::Dot(facing, outward) < 0) std::swap(b, c);
        for (Mesh::Vertex* vertex : {&a, &b, &c}) vertex->texture = TextureAt(vertex->position, outward);
        triangles.push_back({a, b, c});
    }
    void AddQuad(const Mesh::Vertex& a, const Mesh::Vertex& b, const Mesh::Vertex& c, const Mesh::Vertex& d) {
        AddTriangle(a, b, c);
        AddTriangle(a, c, d);
    }

private:
    std::vector<Mesh::Triangle>& triangles;
};

using Ring = std::vector<Mesh::Vertex>;

void Join(Sculptor& sculptor, const Ring& lower, const Ring& upper) {
    for (size_t i = 0; i < lower.size(); ++i) {
        const size_t next = (i + 1) % lower.size();
        sculptor.AddQuad(lower[i], lower[next], upper[next], upper[i]);
    }
}

void Close(Sculptor& sculptor, Ring ring, Vector3 normal) {
    for (Mesh::Vertex& vertex : ring) vertex.normal = normal;
    for (size_t i = 2; i < ring.size(); ++i) sculptor.AddTriangle(ring[0], ring[i - 1], ring[i]);
}

// A ball cut into its eight octants, each moved to a corner of the box: the faces between them come out flat.
void AddBox(Sculptor& sculptor, Vector3 from, Vector3 to, float rounding) {
    const Vector3 middle = (from + to) * 0.5f, half = (to - from) * 0.5f;
    rounding = std::min({rounding, half.x, half.y, half.z});
    const int steps = rounding > 0 ? CORNER_STEPS : 1;
    const auto turn = [&](int step) { return static_cast<float>(step * std::numbers::pi / 2 / steps); };

    std::vector<Ring> rings;
    for (const float side : {-1.f, 1.f}) {
        for (int rise = 0; rise <= steps; ++rise) {
            const float height = turn(rise) - (side < 0 ? static_cast<float>(std::numbers::pi / 2) : 0);
            Ring ring;
            for (int quarter = 0; quarter < 4; ++quarter) {
                const Vector3 corner{quarter == 0 || quarter == 3 ? 1.f : -1.f, side,
                                     quarter < 2 ? 1.f : -1.f};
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
    for (size_t i = 1; i < rings.size(); ++i) Join(sculptor, rings[i - 1], rings[i]);
    Close(sculptor, rings.front(), Vector3::Down());
    Close(sculptor, rings.back(), Vector3::Up());
}

void AddCylinder(Sculptor& sculptor, Vector3 from, Vector3 to, float top) {
    const Vector3 middle = (from + to) * 0.5f, half = (to - from) * 0.5f;
    const float slope = (1 - top) * std::min(half.x, half.z) / (2 * half.y);
    const auto ring = [&](float y, float width) {
        Ring vertices;
        for (int side = 0; side < CYLINDER_SIDES; ++side) {
            const auto around = static_cast<float>(side * 2 * std::numbers::pi / CYLINDER_SIDES);
            const Vector3 outward{std::cos(around), 0, std::sin(around)};
            vertices.push_back(
                {{middle.x + outward.x * half.x * width, y, middle.z + outward.z * half.z * width},
                 Vector3{outward.x / half.x, slope / std::min(half.x, half.z), outward.z / half.z}
                     .Normalized(),
                 {}});
        }
        return vertices;
    };
    const Ring lower = ring(from.y, 1), upper = ring(to.y, top);
    Join(sculptor, lower, upper);
    Close(sculptor, lower, Vector3::Down());
    Close(sculptor, upper, Vector3::Up());
}

void AddBall(Sculptor& sculptor, Vector3 from, Vector3 to) {
    const Vector3 middle = (from + to) * 0.5f, half = (to - from) * 0.5f;
    std::vector<Ring> rings;
    for (int rise = 0; rise <= BALL_RINGS; ++rise) {
        const auto height =
            static_cast<float>((static_cast<double>(rise) / BALL_RINGS - 0.5) * std::numbers::pi);
        Ring ring;
        for (int side = 0; side < 2 * BALL_RINGS; ++side) {
            const auto around = static_cast<float>(side * std::numbers::pi / BALL_RINGS);
            const Vector3 out{std::cos(height) * std::cos(around), std::sin(height),
                              std::cos(height) * std::sin(around)};
            const Vector3 normal = Vector3{out.x / half.x, out.y / half.y, out.z / half.z}.Normalized();
            ring.push_back({middle + Vector3::Scale(out, half), normal, {}});
        }
        rings.push_back(std::move(ring));
    }
    for (size_t i = 1; i < rings.size(); ++i) Join(sculptor, rings[i - 1], rings[i]);
}

}  // namespace

Shape::Shape(const Json& recipe) {
    for (const Json& part : recipe.at("parts")) AddPart(part);
}

void Shape::AddPart(const Json& recipe) {
    static const std::pair<const char*, Kind> KINDS[] = {
        {"box", Kind::Box}, {"cylinder", Kind::Cylinder}, {"ball", Kind::Ball}};
    const auto kind = std::find_if(std::begin(KINDS), std::end(KINDS),
                                   [&](const auto& known) { return recipe.contains(known.first); });
    if (kind == std::end(KINDS))
        throw std::runtime_error("A part is a box, a cylinder or a ball: " + recipe.dump());

    const auto place = recipe.at(kind->first).get<std::array<float, 6>>();
    Part part{kind->second, {place[0], place[1], place[2]}, {place[3], place[4], place[5]}};
    part.rounding = recipe.value("round", 0.f) * 0.001f;
    part.top = recipe.value("top", 1.f);
    part.finish = recipe.value("finish", 0u);
    finishCount = std::max(finishCount, part.finish + 1);

    std::vector<Part> copies{part};
    const Json repeat = recipe.value("repeat", Json::array({1, 0.f, 0.f, 0.f}));
    const Vector3 step{repeat.at(1), repeat.at(2), repeat.at(3)};
    for (int i = 1; i < repeat.at(0).get<int>(); ++i) {
        Part copy = copies.back();
        copy.from += step;
        copy.to += step;
        copies.push_back(copy);
    }
    for (const char axis : recipe.value("mirror", "")) {
        for (size_t i = copies.size(); i-- > 0;) {
            Part copy = copies[i];
            copy.from[axis - 'x'] = 1 - copies[i].to[axis - 'x'];
            copy.to[axis - 'x'] = 1 - copies[i].from[axis - 'x'];
            copies.push_back(copy);
        }
    }
    parts.insert(parts.end(), copies.begin(), copies.end());
}

Mesh Shape::Build(Vector3 size) const {
    Mesh mesh;
    mesh.finishes.resize(finishCount);
    const Vector3 origin{0.5f, 0, 0.5f};
    for (const Part& part : parts) {
        Sculptor sculptor(mesh.finishes[part.finish]);
        const Vector3 from = Vector3::Scale(part.from - origin, size),
                      to = Vector3::Scale(part.to - origin, size);
        if (part.kind == Kind::Box) AddBox(sculptor, from, to, part.rounding);
        if (part.kind == Kind::Cylinder) AddCylinder(sculptor, from, to, part.top);
        if (part.kind == Kind::Ball) AddBall(sculptor, from, to);
    }
    return mesh;
}

std::string WriteObj(const Mesh& mesh) {
    std::string text, faces;
    int count = 0;
    for (size_t finish = 0; finish < mesh.finishes.size(); ++finish) {
        faces += fmt::format("usemtl finish{}\n", finish);
        for (const Mesh::Triangle& triangle : mesh.finishes[finish]) {
            for (const auto& [position, normal, texture] : triangle) {
                text += fmt::format("v {:.4f} {:.4f} {:.4f}\nvt {:.3f} {:.3f}\nvn {:.3f} {:.3f} {:.3f}\n",
                                    position.x, position.y, position.z, texture.x, texture.y, normal.x,
                                    normal.y, normal.z);
            }
            faces += fmt::format("f {0}/{0}/{0} {1}/{1}/{1} {2}/{2}/{2}\n", count + 1, count + 2, count + 3);
            count += 3;
        }
    }
    return "o model\n" + text + faces;
}

}  // namespace cloud
