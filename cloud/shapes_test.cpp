/*
 * Checks the shapes by measuring finished meshes. Two tests build every model of the catalogue at
 * its own size and collect the names of those that fail, so that one run reports them all; one
 * looks at the outer bounds, the other at the smoothness of bends. The last builds small recipes
 * of its own, whose bounds can be worked out by hand.
 */
#include "cloud/shapes.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <fstream>
#include <functional>

namespace cloud {
namespace {

using engine::Vector3;
using Json = nlohmann::ordered_json;

struct Extent {
    // Inside out at first, so that the first vertex replaces both. A mesh without vertices keeps
    // these values and is reported as too small.
    Vector3 low = Vector3::One() * 1e9f, high = Vector3::One() * -1e9f;
};

Extent ExtentOf(const Mesh& mesh) {
    Extent extent;
    for (const Faces& faces : mesh.finishes) {
        for (const Triangle& triangle : faces) {
            for (const Vertex& vertex : triangle) {
                const Vector3 place = vertex.position;
                // One check does for three numbers, since an infinity or a NaN in any of them
                // spoils the sum.
                EXPECT_TRUE(std::isfinite(place.x + place.y + place.z));
                extent.low = Vector3::Min(extent.low, place);
                extent.high = Vector3::Max(extent.high, place);
            }
        }
    }
    return extent;
}

// Of the whole catalogue.
void EachModel(const std::function<void(const std::string& name, const Mesh& mesh, Vector3 size)>& look) {
    std::ifstream file(std::string(ZELMORA_CONTENT) + "/catalogue/shapes.json");
    const Json recipes = Json::parse(file);
    for (const auto& [name, recipe] : recipes.items()) {
        const auto millimetres = recipe.at("size").get<std::array<float, 3>>();
        const Vector3 size = Vector3{millimetres[0], millimetres[1], millimetres[2]} * 0.001f;
        look(name, Shape(recipe).Build(size), size);
    }
}

// What people buy by its size has to fill it, and no more; what hangs on a wall needn't reach the floor.
TEST(ShapesTest, ModelsMeasureWhatTheySay) {
    std::vector<std::string> wrong;
    EachModel([&](const std::string& name, const Mesh& mesh, Vector3 size) {
        const auto [low, high] = ExtentOf(mesh);
        for (int axis = 0; axis < 3; ++axis) {
            // A model 1 m wide may end anywhere from 0.35 to 0.5 on the right; below about 13 cm
            // the 2 cm take over from the 15 percent.
            const float start = axis == 1 ? 0 : -size[axis] / 2, end = start + size[axis],
                        slack = std::max(0.02f, 0.15f * size[axis]);
            const bool isTooLarge = low[axis] < start - 1e-4f || high[axis] > end + 1e-4f;
            const bool isTooSmall = high[axis] < end - slack || (axis != 1 && low[axis] > start + slack);
            if (isTooLarge || isTooSmall) wrong.push_back(name + " along " + "xyz"[axis]);
        }
    });
    EXPECT_THAT(wrong, testing::IsEmpty());
}

// By how much their edges cut off the bends that the normals at both ends speak of.
TEST(ShapesTest, RoundThingsShowNoCornersAtArmsLength) {
    constexpr float MOST = 0.0035f;
    std::vector<std::string> angular;
    EachModel([&](const std::string& name, const Mesh& mesh, Vector3) {
        float worst = 0;
        for (const Faces& faces : mesh.finishes) {
            for (const Triangle& triangle : faces) {
                for (size_t i = 0; i < 3; ++i) {
                    const Vertex &one = triangle[i], &next = triangle[(i + 1) % 3];
                    // On a circle of radius r, an edge over the angle t gives about r * t * t, and
                    // the arc rises r * t * t / 8 above it. With r = 0.5, 24 edges give 4.3 mm and
                    // fail, 32 give 2.4 mm and pass. Flat faces give 0, and hollow bends count
                    // through the absolute value.
                    const float bend = Vector3::Dot(next.position - one.position, next.normal - one.normal);
                    worst = std::max(worst, std::abs(bend) / 8);
                }
            }
        }
        if (worst > MOST) angular.push_back(name);
    });
    EXPECT_THAT(angular, testing::IsEmpty());
}

TEST(ShapesTest, MirroredPartsLeanTheOtherWay) {
    const auto build = [](const char* parts) {
        return ExtentOf(Shape(Json::parse(parts)).Build(Vector3::One()));
    };
    const auto [low, high] = build(R"({"size": [1000, 1000, 1000], "parts": [
        {"rod": [300, 1000, 500, 100, 0, 500], "thick": [2, 2], "mirror": "x"}]})");
    // The foot stands at 100 of 1000 and its image at 900, which is 0.4 to either side of the
    // middle.
    EXPECT_NEAR(low.x, -0.4f, 0.002f);
    EXPECT_NEAR(high.x, 0.4f, 0.002f);
    const auto turned = build(R"({"size": [1000, 1000, 1000], "parts": [
        {"box": [100, 400, 490, 300, 410, 510], "turn": [0, 0, 90], "mirror": "x"}]})");
    // The box is 200 wide and 10 high about x = 200. Upright it covers 195 to 205, and 195 lies
    // 0.305 from the middle; unturned it would reach 0.4.
    EXPECT_NEAR(turned.high.x, 0.305f, 0.002f);
    EXPECT_NEAR(turned.low.x, -0.305f, 0.002f);
}

}  // namespace
}  // namespace cloud
