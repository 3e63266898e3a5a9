// Furniture drawn from boxes, cylinders and balls, as the recipes in content/catalogue/shapes.json describe
// it.
#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "engine/math/vector.h"

namespace cloud {

// Metres, in the axes of an OBJ file: x to the right, y up, z out of the front. The origin lies in the middle
// of the bottom.
struct Mesh {
    struct Vertex {
        engine::Vector3 position, normal;
        engine::Vector2 texture;  // in metres too, so that a pattern keeps its scale
    };
    using Triangle = std::array<Vertex, 3>;
    std::vector<std::vector<Triangle>> finishes;  // the faces that share one material
};

class Shape {
public:
    explicit Shape(const nlohmann::ordered_json& recipe);  // throws when the recipe is unsound

    size_t FinishCount() const { return finishCount; }
    Mesh Build(engine::Vector3 size) const;  // length, height and depth in metres

private:
    enum class Kind { Box, Cylinder, Ball };
    struct Part {
        Kind kind;
        engine::Vector3 from, to;  // in shares of the whole size
        float rounding = 0;        // metres
        float top = 1;             // how wide a cylinder's upper end is, measured by its lower one
        size_t finish = 0;
    };
    void AddPart(const nlohmann::ordered_json& recipe);

    std::vector<Part> parts;
    size_t finishCount = 0;
};

std::string WriteObj(const Mesh& mesh);

}  // namespace cloud
