/*
 * Turns a JSON recipe of millimetre boxes, rods and other solids into a triangle mesh, and a mesh
 * into the text of an OBJ file. Construction does the reading once: places become shares of the
 * recipe's size, and repeats and mirror images become parts of their own. Build can then be called
 * for another size: it scales the shares to metres, makes and turns each solid, sorts its faces by
 * finish and fits the whole into the size.
 */
#include "cloud/shapes.h"

#include <fmt/format.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <map>
#include <stdexcept>

namespace cloud {

namespace {

using engine::Quaternion;
using engine::Vector2;
using engine::Vector3;
using Json = nlohmann::ordered_json;

constexpr float MILLIMETRES = 0.001f;

// A part that leans out of the model's size makes all of it a little smaller: what is sold measures what it
// says. And it stands on the floor.
void KeepWithin(Mesh& mesh, Vector3 size) {
    const Vector3 lowest{-size.x / 2, 0, -size.z / 2}, highest = lowest + size;
    // Height starts at the top so that the lowest vertex decides it, which brings the model down
    // to 0. The other bounds start at the wanted size and can only widen, so a model that is too
    // narrow is not stretched sideways. Each axis is fitted alone: with a width of 1 and vertices
    // from -0.6 to 0.5, -0.6 becomes -0.5 and 0.5 stays.
    Vector3 low{lowest.x, highest.y, lowest.z}, high = highest;
    const auto each = [&](const auto& change) {
        for (Faces& faces : mesh.finishes) {
            for (Triangle& triangle : faces) {
                for (Vertex& vertex : triangle) change(vertex.position);
            }
        }
    };
    each([&](const Vector3& place) {
        low = Vector3::Min(low, place);
        high = Vector3::Max(high, place);
    });
    each([&](Vector3& place) {
        for (int axis = 0; axis < 3; ++axis)
            place[axis] = lowest[axis] + (place[axis] - low[axis]) / (high[axis] - low[axis]) * size[axis];
    });
}

// One kind of line of an OBJ file. What several corners have in common is written once.
class ObjLines {
public:
    ObjLines(const char* kind, float steps) : kind(kind), steps(steps) {}  // steps: of one unit

    size_t Add(Vector3 value) {
        const std::array<int, 3> rounded{Round(value.x), Round(value.y), Round(value.z)};
        // Values are compared as whole steps, so corners that differ by less than the rounding can
        // share a line. With 2000 steps, 0.12345 becomes 247 and is written as 0.1235. Numbers
        // start at 1, as OBJ files count.
        const auto [found, isNew] = numbers.try_emplace(rounded, numbers.size() + 1);
        if (isNew) {
            const auto number = [&](int i) { return static_cast<float>(rounded[i]) / steps; };
            text += fmt::format("{} {} {} {}\n", kind, number(0), number(1), number(2));
        }
        return found->second;
    }
    const std::string& Text() const { return text; }

private:
    int Round(float value) const { return static_cast<int>(std::lround(value * steps)); }

    const char* kind;
    float steps;
    std::map<std::array<int, 3>, size_t> numbers;
    std::string text;
};

}  // namespace

Shape::Shape(const Json& recipe) {
    const auto size = recipe.at("size").get<std::array<float, 3>>();
    for (const Json& part : recipe.at("parts")) AddPart(part, {size[0], size[1], size[2]});
}

void Shape::AddPart(const Json& recipe, Vector3 size) {
    const auto share = [&](const Json& list, size_t first) {
        return Vector3{list.at(first).get<float>() / size.x, list.at(first + 1).get<float>() / size.y,
                       list.at(first + 2).get<float>() / size.z};
    };
    static const std::pair<const char*, Kind> KINDS[] = {
        {"box", Kind::Box},       {"cushion", Kind::Cushion}, {"cylinder", Kind::Cylinder},
        {"turned", Kind::Turned}, {"ball", Kind::Ball},       {"rod", Kind::Rod},
        {"cloth", Kind::Cloth},   {"stems", Kind::Stems},     {"leaves", Kind::Leaves}};
    // The key that names the kind also holds the two opposite corners or ends, as six numbers. If
    // a recipe has several such keys, the earliest in the table wins.
    const auto kind = std::find_if(std::begin(KINDS), std::end(KINDS),
                                   [&](const auto& known) { return recipe.contains(known.first); });
    if (kind == std::end(KINDS)) throw std::runtime_error("This part is of no known kind: " + recipe.dump());

    const Json& place = recipe.at(kind->first);
    Part part;
    part.kind = kind->second;
    part.from = share(place, 0);
    part.to = share(place, 3);
    // Unlike the places, these lengths stay in metres, so they don't grow with the size given to
    // Build.
    part.rounding = recipe.value("round", 0.f) * MILLIMETRES;
    part.swelling = recipe.value("swell", 0.f) * MILLIMETRES;
    part.leaf = recipe.value("leaf", 0.f) * MILLIMETRES;
    part.count = recipe.value("count", 1);
    part.finish = recipe.value("finish", 0u);
    const auto thick = recipe.value("thick", std::array<float, 2>{20, 20});
    part.thickness = Vector2{thick[0], thick[1]} * MILLIMETRES;
    const auto turn = recipe.value("turn", std::array<float, 3>{});
    part.turn = {turn[0], turn[1], turn[2]};
    if (part.kind == Kind::Cylinder) part.profile = {{0, 0}, {1, 0}, {recipe.value("top", 1.f), 1}, {0, 1}};
    for (const Json& point : recipe.value("profile", Json::array()))
        part.profile.push_back({point.at(0), point.at(1)});
    if (part.kind == Kind::Turned && part.profile.size() < 2)
        throw std::runtime_error("What is turned needs a profile: " + recipe.dump());
    // Build makes one list of faces per finish and indexes it by this number, so the count has to
    // exceed the highest finish in use. Finishes skipped in between get empty lists.
    finishCount = std::max(finishCount, part.finish + 1);

    std::vector<Part> copies{part};
    // How many there are in all, the first included, then the step in millimetres. In a width of
    // 1000, [4, 150, 0, 0] starting at 100 gives parts at 0.1, 0.25, 0.4 and 0.55.
    const Json repeat = recipe.value("repeat", Json::array({1, 0, 0, 0}));
    const Vector3 step = share(repeat, 1);
    for (int i = 1; i < repeat.at(0).get<int>(); ++i) {
        Part copy = copies.back();
        copy.from += step;
        copy.to += step;
        copies.push_back(copy);
    }
    for (const char axis : recipe.value("mirror", "")) {
        // Each axis doubles what is there so far, repeats included: "xz" makes four legs of one.
        // Counting down from the old size keeps the new images from being mirrored again.
        for (size_t i = copies.size(); i-- > 0;) copies.push_back(Mirrored(copies[i], axis - 'x'));
    }
    parts.insert(parts.end(), copies.begin(), copies.end());
}

Shape::Part Shape::Mirrored(Part part, int axis) {
    part.from[axis] = 1 - part.from[axis];
    part.to[axis] = 1 - part.to[axis];
    // The other kinds span a box, whose low corner must remain the low one. A rod runs from end to
    // end: from x 0.3 at the top to 0.1 at the floor, its image runs from 0.7 to 0.9, and a swap
    // of x alone would lean it the wrong way.
    if (part.kind != Kind::Rod) std::swap(part.from[axis], part.to[axis]);
    for (int other = 0; other < 3; ++other) {
        // A mirror reverses turns about the axes that lie in its plane, but not about the axis it
        // faces.
        if (other != axis) part.turn[other] = -part.turn[other];
    }
    return part;
}

Faces Shape::Build(const Part& part, Vector3 from, Vector3 to) {
    switch (part.kind) {
        case Kind::Box:
            return cloud::Box(from, to, part.rounding);
        case Kind::Cushion:
            return cloud::Cushion(from, to, part.rounding, part.swelling);
        case Kind::Cylinder:
        case Kind::Turned:
            return cloud::Turned(from, to, part.profile);
        case Kind::Ball:
            return cloud::Ball(from, to);
        case Kind::Rod:
            return cloud::Rod(from, to, part.thickness);
        case Kind::Cloth:
            return cloud::Cloth(from, to, part.count);
        case Kind::Stems:
            return cloud::Stems(from, to, part.count);
        case Kind::Leaves:
            return cloud::Leaves(from, to, part.count, part.leaf);
    }
    throw std::logic_error("A part without a kind");
}

Mesh Shape::Build(Vector3 size) const {
    Mesh mesh;
    mesh.finishes.resize(finishCount);
    const Vector3 origin{0.5f, 0, 0.5f};
    for (const Part& part : parts) {
        const Vector3 from = Vector3::Scale(part.from - origin, size),
                      to = Vector3::Scale(part.to - origin, size);
        // Turning comes after scaling, because unequal scales would skew a part that is already
        // turned.
        const Faces faces = Turn(Build(part, from, to), Quaternion::Euler(part.turn), (from + to) * 0.5f);
        Faces& all = mesh.finishes[part.finish];
        all.insert(all.end(), faces.begin(), faces.end());
    }
    // Only now are all parts in place, and a turned part or a thick rod may reach beyond its own
    // corners.
    KeepWithin(mesh, size);
    return mesh;
}

// Faces are collected apart, because they refer to lines by number and the three tables are
// complete only after the last corner.
std::string WriteObj(const Mesh& mesh) {
    ObjLines places("v", 2000), textures("vt", 500), normals("vn", 100);
    std::string faces;
    for (size_t finish = 0; finish < mesh.finishes.size(); ++finish) {
        faces += fmt::format("usemtl finish{}\n", finish);
        for (const Triangle& triangle : mesh.finishes[finish]) {
            faces += 'f';
            for (const auto& [place, normal, texture] : triangle) {
                // In the order an OBJ corner wants, place/texture/normal, which is not the order
                // of a vertex's members.
                const size_t numbers[] = {places.Add(place), textures.Add({texture.x, texture.y, 0}),
                                          normals.Add(normal)};
                for (size_t i = 0; i < 3; ++i) {
                    faces += i == 0 ? ' ' : '/';
                    faces += fmt::format_int(numbers[i]).str();
                }
            }
            faces += '\n';
        }
    }
    return "o model\n" + places.Text() + textures.Text() + normals.Text() + faces;
}

}  // namespace cloud
