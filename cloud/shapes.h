// Furniture put together from simple solids, as the recipes in content/catalogue/shapes.json describe it.
#pragma once

#include <nlohmann/json.hpp>
#include <string>
#include <vector>

#include "cloud/solids.h"

namespace cloud {

// Metres, in the axes of an OBJ file: x to the right, y up, z out of the front. The origin lies in the middle
// of the bottom.
struct Mesh {
    std::vector<Faces> finishes;  // the faces that share one material
};

class Shape {
public:
    explicit Shape(const nlohmann::ordered_json& recipe);  // throws when the recipe is unsound

    size_t FinishCount() const { return finishCount; }
    Mesh Build(engine::Vector3 size) const;  // length, height and depth in metres

private:
    enum class Kind { Box, Cushion, Cylinder, Turned, Ball, Rod, Cloth, Stems, Leaves };
    struct Part {
        Kind kind = Kind::Box;
        engine::Vector3 from, to;              // in shares of the whole size
        engine::Vector3 turn;                  // degrees, about its own middle
        float rounding = 0;                    // metres
        float swelling = 0;                    // of a cushion, in metres
        engine::Vector2 thickness;             // of a rod's ends, in metres
        std::vector<engine::Vector2> profile;  // of what is turned
        int count = 0;                         // folds or stems
        float leaf = 0;                        // its length in metres
        size_t finish = 0;
    };
    void AddPart(const nlohmann::ordered_json& recipe, engine::Vector3 size);
    static Part Mirrored(Part part, int axis);
    static Faces Build(const Part& part, engine::Vector3 from, engine::Vector3 to);

    std::vector<Part> parts;
    size_t finishCount = 0;
};

std::string WriteObj(const Mesh& mesh);

}  // namespace cloud
