// Small pictures of small homes, in which one thing can be told for certain.
#include "cloud/rendering/worker.h"

#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <zlib.h>

#include <fstream>
#include <numeric>

#include "cloud/rendering/denoiser.h"
#include "cloud/rendering/film.h"
#include "cloud/rendering/light.h"
#include "cloud/rendering/light_sources.h"
#include "engine/graphics/eye.h"
#include "engine/graphics/picture_file.h"
#include "headless/test_folder.h"

namespace cloud::rendering {
namespace {

using testing::HasSubstr;

// A shop with a red cube that stands right of the middle of its place, a window of a square metre, a pane as
// large that stands in rooms, a lamp, one with a shade, one whose bulb is hidden in its stem, a rail of four
// spots, one long shade, and a thin bar whose model has no normals.
class SmallShop final : public Shop {
public:
    // Looks up "collection/id" in a table that is built anew at each call. A product's model has
    // the product's own id, by which File later chooses the shape; an id that isn't in the table
    // is one the shop doesn't have.
    std::optional<Json> Record(const std::string& collection, const std::string& id) override {
        const auto product = [&](Json finishes, const char* word) {
            return Json{{"low", {{"model3D_id", id}, {"materials_ids", finishes}}},
                        {"filters", {{"subType", {word}}}}};
        };
        const auto material = [&](const char* color, const char* mode, const char* word) {
            return Json{{"_id", id},
                        {"low", {{"albedoColor", color}, {"renderingMode", mode}}},
                        {"filters", {{"subType", {word}}}}};
        };
        const std::map<std::string, Json> records{
            {"objects/damaged", {{"low", {{"materials_ids", nullptr}}}}},
            {"objects/cube", product({"red"}, "")},
            {"objects/window", product({"glass"}, "ventana")},
            {"objects/pane", product({"glass"}, "")},
            {"objects/lamp", product({"bulb"}, "iluminacion")},
            {"objects/shaded", product({"bulb", "linen"}, "iluminacion")},
            {"objects/stem", product({"bulb", "sage"}, "iluminacion")},
            {"objects/rail", product({"bulb"}, "iluminacion")},
            {"objects/long-shade", product({"bulb", "linen"}, "iluminacion")},
            {"objects/bar", product({"mirror"}, "")},
            {"materials/red", material("#FF0000", "opaque", "")},
            {"materials/brick", material("#B3202A", "opaque", "")},
            {"materials/blue", material("#2F5D9B", "opaque", "")},
            {"materials/black", material("#000000", "opaque", "")},
            {"materials/glass", material("#FFFFFF10", "transparent", "")},
            {"materials/bulb", material("#FFFFFF", "opaque", "luzpuntual")},
            {"materials/linen", material("#F1EEE7", "opaque", "_albedoemisor")},
            {"materials/sage", material("#A9B8A5", "opaque", "")},
            {"materials/mirror", {{"low", {{"metallic_value", "1"}, {"roughness_value", "0.02"}}}}},
            {"materials/dark-sky", {{"low", {{"android", {{"etc2", {{"high", "sky"}}}}}}}}},
            {"materials/blue-sky", {{"low", {{"android", {{"etc2", {{"high", "sky"}}}}}}}}},
            {"materials/yellow-sky", {{"low", {{"android", {{"etc2", {{"high", "sky"}}}}}}}}},
        };
        if (collection == "models3d") return Json{{"low", "model.obj"}};
        const auto record = records.find(collection + "/" + id);
        return record == records.end() ? std::nullopt : std::optional(record->second);
    }
    std::optional<engine::Bytes> File(const std::string&, const std::string& id,
                                      const std::string&) override {
        if (id.ends_with("-sky")) {  // four pixels a side
            // 52 bytes of header and one block of 8 bytes, which holds all sixteen pixels. The
            // dark sky keeps the zeros that resize puts there; the others overwrite the first
            // three bytes.
            const uint32_t header[] = {0x03525650, 0, 22, 0, 0, 0, 4, 4, 1, 1, 1, 1, 0};
            const auto* bytes = reinterpret_cast<const uint8_t*>(header);
            engine::Bytes file(bytes, bytes + sizeof header);
            file.resize(file.size() + 8);
            if (id == "blue-sky") std::copy_n("\x11\x22\x44", 3, file.end() - 8);    // #132446
            if (id == "yellow-sky") std::copy_n("\xFF\xCC\x44", 3, file.end() - 8);  // #FFCE46
            return file;
        }
        // The shape for ids without one of their own: a square from 0.2 to 1 along x and from 0 to
        // 1 in height. None of it lies at a negative x, so a mirrored picture shows at once.
        std::string text = "v 0.2 0 0\nv 1 0 0\nv 1 1 0\nv 0.2 1 0\nusemtl all\nf 1 2 3 4\n";
        if (id == "window" || id == "pane")
            text = "v -0.5 0 0\nv 0.5 0 0\nv 0.5 1 0\nv -0.5 1 0\nusemtl all\nf 1 2 3 4\n";
        if (id == "lamp") text = "v -0.1 0 0\nv 0.1 0 0\nv 0 0.1 0\nusemtl all\nf 1 2 3\n";
        // Corners 1 to 3 are the bulb's. The next four, 4 to 7, are the lower ones of a box around
        // it, and 8 to 11 the upper ones. The shade has just the four sides and is open above and
        // below; the stem gets a bottom and a lid too, so that no straight way leads out from the
        // bulb.
        if (id == "shaded" || id == "stem") {
            text = "v -0.03 0 0\nv 0.03 0 0\nv 0 0.05 0\nusemtl bulb\nf 1 2 3\nusemtl around\n";
            for (const char* corner : {"-0.2 -0.1 -0.2", "0.2 -0.1 -0.2", "0.2 -0.1 0.2", "-0.2 -0.1 0.2",
                                       "-0.2 0.15 -0.2", "0.2 0.15 -0.2", "0.2 0.15 0.2", "-0.2 0.15 0.2"})
                text += std::string("v ") + corner + "\n";
            text += "f 4 5 9 8\nf 5 6 10 9\nf 6 7 11 10\nf 7 4 8 11\n";
            if (id == "stem") text += "f 4 5 6 7\nf 8 9 10 11\n";
        }
        if (id == "rail") {
            text = "usemtl bulb\n";
            // Negative indices count back from the latest corner, so the same face line serves
            // each of the four triangles.
            for (const char* x : {"-0.5", "-0.17", "0.17", "0.5"})
                text += fmt::format("v {0} 0 0\nv {0} 0.05 0\nv {0} 0 0.05\nf -3 -2 -1\n", x);
        }
        if (id == "long-shade")
            text = "usemtl bulb\n" + Box(0.03f, 0.02f) + "usemtl around\n" + Box(0.5f, 0.05f);
        if (id == "bar") text = "usemtl all\n" + Box(0.5f, 0.02f);
        return engine::Bytes(text.begin(), text.end());
    }
    std::optional<Json> PaintWith(const std::string&) override { return std::nullopt; }

private:
    // By halves of its length and its thickness.
    static std::string Box(float length, float thickness) {
        // The bits of a corner's number choose its signs: 1 for x, 2 for y and 4 for z. Corner 0
        // is index -8, so "-8 -6 -2 -4" are corners 0, 2, 6 and 4, the side at -length. Counting
        // back lets two boxes follow each other in one text, as in the long shade.
        std::string text;
        for (int corner = 0; corner < 8; ++corner)
            text += fmt::format("v {} {} {}\n", corner & 1 ? length : -length,
                                corner & 2 ? thickness : -thickness, corner & 4 ? thickness : -thickness);
        return text +
               "f -8 -6 -2 -4\nf -7 -5 -1 -3\nf -8 -7 -3 -4\nf -6 -5 -1 -2\nf -8 -7 -5 -6\nf -4 -3 -1 -2\n";
    }
};

Json Vector(Vector3 value) {
    return {{"x", value.x}, {"y", value.y}, {"z", value.z}};
}

class WorkerTest : public testing::Test {
protected:
    WorkerTest() {
        description = Json::parse(R"({
            "environment": {
                "ibl": {"iblBackgroundLayer": {"hdrId": "0HDR", "iblLayerIntensity": 1}, "iblIntensity": 1},
                "locationAndTime": {"direction": {"x": 0, "y": 1, "z": 0}},
                "sun": {"sunPower": 3, "sunType": "physical"}
            },
            "sceneTree": {"root": {"type": "Group", "children": []}}
        })");
        description["sceneTree"]["root"]["transform"] = Place({}, {});
        Look({0, 1, -4}, {});
    }

    static Json Place(Vector3 position, Vector3 angles) {
        return {{"position", Vector(position)},
                {"rotationAngles", Vector(angles)},
                {"scale", Vector(Vector3::One())}};
    }
    // The id is the node's place among the children, so it is unique as long as nodes come in this
    // way. The reference points into the array and is good only until the next node is added,
    // which may move them all.
    Json& Add(Json node, Vector3 position, Vector3 angles = {}) {
        Json& nodes = description["sceneTree"]["root"]["children"];
        node["nodeId"] = nodes.size();
        node["transform"] = Place(position, angles);
        nodes.push_back(node);
        return nodes.back();
    }
    // Throws away the nodes there are, so it has to come before anything is added. Tests call it
    // again to begin another scene, while the environment stays as it was. The film is 1.8 times
    // as wide as the focal length is long, so at a distance of 2 m a pinhole sees 3.6 m across.
    void Look(Vector3 from, Vector3 angles, const char* lens = "Pinhole") {
        description["sceneTree"]["root"]["children"] = Json::array();
        Add({{"type", "Camera"},
             {"lens", lens},
             {"filmWidth", 0.036},
             {"filmHeight", 0.02},
             {"focalLength", 0.02}},
            from, angles);
    }
    // Corners 0 to 3 go around the parallelogram, and its two triangles share the diagonal from 0
    // to 2.
    Json& AddWall(Vector3 corner, Vector3 across, Vector3 up, const char* material = "") {
        std::vector<float> places;
        for (const Vector3 place : {corner, corner + across, corner + across + up, corner + up})
            places.insert(places.end(), {place.x, place.y, place.z});
        const Json geometry{{"positions", {{"valuesArray", places}}},
                            {"triangleIndices", {{"valuesArray", {0, 1, 2, 0, 2, 3}}}}};
        return Add({{"type", "Mesh"}, {"geometry", geometry}, {"material", {{"materialId", material}}}}, {});
    }
    // Four metres wide and deep, with a hole for a window at its end.
    void AddRoom(const char* walls = "") {
        // The side walls stand at x = -2 and 2. The other pair closes the end at z = 1 from 0.5 to
        // 2 on either side, which leaves a hole from -0.5 to 0.5 and, by the last two walls below,
        // from 0.5 to 1.5 in height. The shop's window at (0, 0.5, 1) fills it exactly.
        for (const float side : {-2.f, 2.f}) {
            AddWall({side, 0, -3}, {0, 3, 0}, {0, 0, 4}, walls);
            AddWall({side / 4, 0, 1}, {side * 0.75f, 0, 0}, {0, 3, 0}, walls);
        }
        // Floor and ceiling keep the plain material also when the walls get a colour.
        for (const float height : {0.f, 3.f}) AddWall({-2, height, -3}, {4, 0, 0}, {0, 0, 4});
        AddWall({-2, 0, -3}, {4, 0, 0}, {0, 3, 0}, walls);
        AddWall({-0.5f, 0, 1}, {1, 0, 0}, {0, 0.5f, 0}, walls);
        AddWall({-0.5f, 1.5f, 1}, {1, 0, 0}, {0, 1.5f, 0}, walls);
    }
    Json& AddFloor(float from, float to) {
        Json& floor = AddWall({-2, 0, from}, {4, 0, 0}, {0, 0, to - from});
        // Just the name sets it apart from other squares; in AddRoom's room it lies right on the
        // floor that is there.
        floor["name"] = "Floor_1_abc";
        return floor;
    }
    // What tells that a room has a ceiling.
    void AddPanel(float from, float to) {
        // A millimetre below the ceiling of AddRoom, and marked as not visible to the camera.
        AddWall({-2, 2.999f, from}, {4, 0, 0}, {0, 0, to - from})["rayVisibilityCamera"] = false;
    }
    Json& AddProduct(const char* id, Vector3 position, Vector3 angles = {}) {
        return Add({{"type", "Object"}, {"objectId", id}}, position, angles);
    }
    void AddLamp(const char* id, Vector3 position, float intensity = 1, const char* color = "neutral") {
        const bool isOn = intensity > 0;
        AddProduct(id, position)["material"]["lightSettings"] = {
            {"status", isOn ? "on" : "off"}, {"intensity", intensity}, {"color", color}};
    }
    // Changes just the environment, which Look doesn't touch, so night lasts for the rest of the
    // test.
    void BeginNight() {
        description["environment"]["filmExposure"] = 1.4;
        description["environment"]["sun"]["sunType"] = "disabled";
        description["environment"]["ibl"]["iblIntensity"] = 0.07f;
    }

    // Means of the light in both directions: from 0 at the left or the top to 1.
    class Picture {
    public:
        Picture(const Json& description, Shop& shop, int rays) {
            const Home home = ReadHome(description, shop, 16.f / 9);
            Exposure exposure(home, 64, 36, rays, 2);
            while (!exposure.IsFinished()) exposure.Continue(Exposure::Time::max());
            photograph = exposure.Picture();
            // Pixels hold sums, so they are divided by their rays. Develop gets these means as
            // they are, without the denoiser, so that what a test sees is the tracer's and the
            // film's doing.
            for (const Pixel& pixel : photograph.pixels)
                light.push_back(pixel.light / static_cast<float>(pixel.rays));
            colors = Develop(photograph, light, home);
        }
        Vector3 Light(float left, float right, float top, float bottom) const {
            return Mean(light, left, right, top, bottom);
        }
        Vector3 Color(float left, float right, float top, float bottom) const {
            return Mean(colors, left, right, top, bottom);
        }

    private:
        static Vector3 Mean(const std::vector<Vector3>& of, float left, float right, float top,
                            float bottom) {
            Vector3 sum;
            float count = 0;
            // Shares are cut down to whole pixels: 0.6 to 0.7 of the width is columns 38 to 43,
            // and 0.4 to 0.6 of the height is rows 14 to 20. An area has to span at least one
            // column and one row, or the sum is divided by 0.
            for (int y = static_cast<int>(top * 36); y < static_cast<int>(bottom * 36); ++y) {
                for (int x = static_cast<int>(left * 64); x < static_cast<int>(right * 64); ++x, ++count)
                    sum += of[static_cast<size_t>(y * 64 + x)];
            }
            return sum / count;
        }

        Photograph photograph;
        std::vector<Vector3> light, colors;
    };
    Picture Take(int rays = 2) { return {description, shop, rays}; }

    // What it says; a refusal is thrown.
    std::string CarryOutOrder(Json order = {}) {
        // The size and the threads are fixed; the rest can be chosen. A level of 2 is less than a
        // ray's worth, so the worker takes the least there is, one ray a pixel.
        order.update({{"width", 32}, {"height", 18}, {"threads", 2}});
        if (!order.contains("seconds")) order["seconds"] = 1;
        if (!order.contains("samplingLevel")) order["samplingLevel"] = 2;
        if (!order.contains("picture")) order["picture"] = "a.jpg";
        // The stream is a temporary that closes at the end of the line, and the packed file is
        // closed below, so both are whole on the disk before the worker reads them.
        std::ofstream(folder.path / "order.json") << order;
        const gzFile file = gzopen((folder.path / "scene.json.gz").c_str(), "wb");
        const std::string text = description.dump();
        gzwrite(file, text.data(), static_cast<unsigned>(text.size()));
        gzclose(file);
        std::string said;
        CarryOut(folder.path, shop, [&](const std::string& line) { said += line + "\n"; });
        return said;
    }

    SmallShop shop;
    Json description;
    headless::TestFolder folder;
};

constexpr float FAINT = 0.0004f;  // light that is worth a ray in the dark

bool IsRed(Vector3 light) {
    return light.x > 2 * light.y;
}

// --- What stands where ---

TEST_F(WorkerTest, ShowsProductsAsTheyAreAndNotInAMirror) {
    Look({0, 0.5f, 2}, {0, 180, 0});  // from where the product's front is seen
    AddProduct("cube", {});
    const Picture picture = Take();
    // From 2 m the picture is 3.6 m wide, so the square takes up 0.56 to 0.78 of it. Mirrored, it
    // would take up 0.22 to 0.44, where the second look goes.
    EXPECT_TRUE(IsRed(picture.Light(0.6f, 0.7f, 0.4f, 0.6f)));
    EXPECT_FALSE(IsRed(picture.Light(0.3f, 0.4f, 0.4f, 0.6f)));
}

TEST_F(WorkerTest, APanoramasMiddleLooksAlongTheCamera) {
    Look({0, 0.5f, 0}, {0, 90, 0}, "Spherical");
    // The square's middle lies 0.6 m beside its origin, which the -0.6 makes up for once it is
    // turned, and half a metre high, like the camera. So it stands right in the camera's
    // direction, 2 m away.
    AddProduct("cube", {2, 0, -0.6f}, {0, 90, 0});
    const Picture picture = Take();
    EXPECT_TRUE(IsRed(picture.Light(0.48f, 0.52f, 0.45f, 0.55f)));
    EXPECT_FALSE(IsRed(picture.Light(0.2f, 0.3f, 0.45f, 0.55f)));
}

// What few rays find of the colours there isn't smoothed: one that strays makes a dot.
TEST_F(WorkerTest, NoRayStraysAcrossAnEdgeInAMirror) {
    // The mirror stands before the camera and two walls behind it, red on one side of x = 0 and
    // plain on the other, so their edge shows in the mirror at the middle of the view.
    Look({0, 1, -1}, {});
    AddWall({-2, 0, 1}, {4, 0, 0}, {0, 3, 0}, "mirror");
    AddWall({-2, 0, -3}, {2, 0, 0}, {0, 3, 0}, "red");
    AddWall({0, 0, -3}, {2, 0, 0}, {0, 3, 0});
    const Home home = ReadHome(description, shop, 1);
    const PathTracer tracer(home, 1);
    constexpr uint32_t RAYS = 1000;
    const auto redOnes = [&](float across) {
        uint32_t count = 0;
        for (uint32_t i = 0; i < RAYS; ++i) {
            Dice dice(0, i);
            count += IsRed(tracer.Follow(home.view.RayThrough(across, 0.5f, 1), dice).color);
        }
        return count;
    };
    // Exact counts, because half a per cent of the width beside the edge not one of 1000 rays may
    // report the other wall's colour, though the mirror has a little roughness.
    EXPECT_EQ(redOnes(0.495f), RAYS);
    EXPECT_EQ(redOnes(0.505f), 0u);
}

// --- Light ---

// The sun shines through a window in the roof, at 45 degrees.
TEST_F(WorkerTest, ThePatchOfSunLiesWhereGeometrySays) {
    // Light from there goes a metre to the left for each metre down. From the roof at 2 m the
    // patch lands 2 m left of the window: around x = -2, from -2.5 to -1.5.
    description["environment"]["locationAndTime"]["direction"] = Vector({1, 1, 0});
    Look({-1, 1.9f, 0}, {90, 0, 0});  // straight down
    AddWall({-3, 0, -3}, {6, 0, 0}, {0, 0, 6});
    AddWall({-3, 2, -3}, {2.5f, 0, 0}, {0, 0, 6});
    AddWall({0.5f, 2, -3}, {2.5f, 0, 0}, {0, 0, 6});
    AddWall({-0.5f, 2, -3}, {1, 0, 0}, {0, 0, 2.5f});
    AddWall({-0.5f, 2, 0.5f}, {1, 0, 0}, {0, 0, 2.5f});
    for (const float side : {-3.f, 3.f}) {
        AddWall({side, 0, -3}, {0, 2, 0}, {0, 0, 6});
        AddWall({-3, 0, side}, {0, 2, 0}, {6, 0, 0});
    }
    AddProduct("window", {0, 2, -0.5f}, {90, 0, 0});
    const Picture picture = Take();
    // 3.4 m of the floor are seen, and the patch's middle lies 1 m left of theirs.
    EXPECT_GT(Grey(picture.Light(0.15f, 0.25f, 0.4f, 0.6f)),
              10 * Grey(picture.Light(0.75f, 0.85f, 0.4f, 0.6f)));
}

TEST_F(WorkerTest, BehindWindowsIsAParkByDayAndDarknessAtNight) {
    Look({0, 1, -1}, {});
    AddRoom();
    AddFloor(-3, 1);
    AddPanel(-3, 1);
    AddProduct("window", {0, 0.5f, 1});
    AddLamp("lamp", {0, 2.5f, -2});
    const Picture day = Take(8);
    description["environment"]["sun"]["sunType"] = "disabled";
    description["environment"]["ibl"]["iblIntensity"] = 0.07f;
    const Picture night = Take(8);

    // The hole takes up 0.25 to 0.75 of the height and the horizon lies at 0.5, so the first look
    // goes well above it and the second just above it.
    const Vector3 sky = day.Color(0.4f, 0.6f, 0.28f, 0.37f), trees = day.Color(0.4f, 0.6f, 0.43f, 0.49f);
    EXPECT_LT(Highest(sky), 0.97f);
    EXPECT_LT(Grey(trees), 0.8f * Grey(sky));
    EXPECT_GT(trees.y, 1.1f * trees.z);
    const auto wall = [](const Picture& picture) { return Grey(picture.Color(0.05f, 0.25f, 0.3f, 0.7f)); };
    EXPECT_LT(wall(night), 0.9f * wall(day));
    EXPECT_GT(wall(night), 0.2f * wall(day));
    EXPECT_LT(Grey(night.Color(0.4f, 0.6f, 0.28f, 0.72f)), 0.25f * wall(night));
}

TEST_F(WorkerTest, TheViewIsTheSameFromOneOfManyWindows) {
    const auto view = [&](int others) {
        Look({0, 1, -1}, {});
        AddRoom();
        AddFloor(-3, 1);
        AddPanel(-3, 1);
        // These stand a metre behind the room's back wall, where they add nothing to the view but
        // are more windows to choose from. If rays were shared out evenly among 601, hardly one
        // would go to the window in view.
        for (int i = 0; i < others; ++i) AddProduct("window", {0, 0.5f, -4});
        AddProduct("window", {0, 0.5f, 1});
        return Grey(Take(8).Color(0.4f, 0.6f, 0.28f, 0.49f));
    };
    EXPECT_NEAR(view(600) / view(0), 1, 0.1f);
}

TEST_F(WorkerTest, AChosenSkyKeepsItsColors) {
    const Vector3 wanted = Linear(*engine::Color::FromHex("#132446"));
    description["environment"]["ibl"]["iblBackgroundLayer"]["hdrId"] = "blue-sky";
    description["environment"]["sun"]["sunPower"] = 0.6;  // nothing shines in the sun
    Look({0, 1, -1}, {});
    // Its top, at 0.5, is lower than the camera, so the upper 0.4 of the picture holds nothing but
    // sky.
    AddWall({-2, 0, 1}, {4, 0, 0}, {0, 0.5f, 0});
    for (const char* sun : {"physical", "disabled"}) {
        description["environment"]["sun"]["sunType"] = sun;
        const Vector3 seen = Take(8).Color(0, 1, 0, 0.4f);
        for (int i = 0; i < 3; ++i) EXPECT_NEAR(seen[i] / wanted[i], 1, 0.2f) << sun << i;
    }
}

// Film can't show the most vivid colours, but comes close, in light that there is.
TEST_F(WorkerTest, AVividSkyIsSeenAsWellAsWhatStandsUnderIt) {
    description["environment"]["ibl"]["iblBackgroundLayer"]["hdrId"] = "yellow-sky";
    AddWall({-4, -1, 0}, {4, 0, 0}, {0, 4, 0});
    const Picture picture = Take(8);
    const Vector3 sky = picture.Color(0.6f, 1, 0, 0.3f), wall = picture.Color(0, 0.4f, 0.1f, 0.9f);
    const Vector3 wanted = Linear(*engine::Color::FromHex("#FFCE46"));
    for (int i = 0; i < 3; ++i) EXPECT_NEAR(sky[i], wanted[i], 0.15f) << i;
    EXPECT_GT(wall.z, 0.3f);
}

TEST(FilmTest, ShowsEachColorOfAPictureAsWellAsItCan) {
    constexpr int STEPS = 16;  // from none of a channel to all of it
    const auto eachChannel = [](Vector3 of, float (*change)(float)) {
        return Vector3{change(of.x), change(of.y), change(of.z)};
    };
    const auto toShade = [](float light) { return std::pow(std::clamp(light, 0.f, 1.f), 1 / 2.2f); };
    // Goes there and back: LightOf finds light for a colour, and Film shows that light. The light
    // has to be one that can exist, so no channel may be negative, and it must stay below 20.
    const auto shown = [&](Vector3 color) {
        const Vector3 light = LightOf(eachChannel(color, Linear));
        EXPECT_TRUE(std::min({light.x, light.y, light.z}) >= 0 && Highest(light) < 20);
        return eachChannel(engine::eye::Film(light), toShade);
    };
    for (int i = 0; i < STEPS * STEPS * STEPS; ++i) {
        // The number's digits to the base 16 are the three steps: 300 gives 12, 2 and 1. Colours
        // go up to 15/16, so that each still has a neighbour one step further in each channel.
        const Vector3 steps{static_cast<float>(i % STEPS), static_cast<float>(i / STEPS % STEPS),
                            static_cast<float>(i / STEPS / STEPS)};
        const Vector3 color = steps / STEPS, here = shown(color);
        const float vivid = Highest(color) - std::min({color.x, color.y, color.z});
        const float away = (here - eachChannel(eachChannel(color, Linear), toShade)).Length();
        EXPECT_LT(away, vivid < 0.3f ? 0.03f : 0.65f) << color.x << " " << color.y << " " << color.z;
        for (const Vector3 next : {Vector3{1, 0, 0}, Vector3{0, 1, 0}, Vector3{0, 0, 1}})
            EXPECT_LT((shown(color + next / STEPS) - here).Length(), 0.2f) << "no jumps";
    }
}

// A red wall throws back no green, a black one nothing at all: still there is as much of it in the light.
TEST_F(WorkerTest, WhiteThingsAreWhiteBeforeAnyWall) {
    // The coloured wall stands 5 cm before the plain one at the back, and the white square 45 cm
    // before the coloured one. The square is larger than the part of the picture that is looked
    // at.
    const auto cupboard = [&](const char* wall, const char* lamp) {
        Look({0, 1.5f, 0.9f}, {0, 180, 0});
        AddRoom();
        AddWall({-2, 0, -2.95f}, {4, 0, 0}, {0, 3, 0}, wall);
        AddWall({-0.5f, 0, -2.5f}, {1, 0, 0}, {0, 2, 0});
        // Without a lamp's colour the lamp stays in the room but is off, and the light comes
        // through the open hole.
        AddLamp("lamp", {0, 2.5f, -0.5f}, lamp ? 1 : 0, lamp ? lamp : "neutral");
        return Take(8).Color(0.45f, 0.55f, 0.45f, 0.7f);
    };
    // Day has to come first, because nothing undoes BeginNight within the test.
    for (const char* lamp : {static_cast<const char*>(nullptr), "warm", "cold"}) {
        if (lamp) BeginNight();
        const Vector3 usual = cupboard("", lamp);
        for (const char* wall : {"brick", "blue", "red", "black"}) {
            const Vector3 seen = cupboard(wall, lamp);
            const std::string which = std::string(wall) + " by " + (lamp ? lamp : "day");
            // By day, much of the light has come by that wall.
            const float most = lamp ? 0.12f : 0.3f;
            // Ratios to green leave brightness out, which the last check looks at: a dark wall
            // must not make the picture so much brighter that white things glare.
            EXPECT_NEAR(seen.x / seen.y, usual.x / usual.y, most) << which;
            EXPECT_NEAR(seen.z / seen.y, usual.z / usual.y, most) << which;
            EXPECT_LT(Grey(seen), 1.15f * Grey(usual)) << which;
        }
    }
}

// Eyes get used to lamps and skies, but not to paint all around.
TEST_F(WorkerTest, WhiteThingsInAPaintedRoomTakeOnALittleOfItsColor) {
    BeginNight();
    const auto cupboard = [&](const char* walls) {
        Look({0, 1.5f, 0.9f}, {0, 180, 0});
        AddRoom(walls);
        AddWall({-0.5f, 0, -2.5f}, {1, 0, 0}, {0, 2, 0});
        AddLamp("lamp", {0, 2.5f, -0.5f}, 1, "warm");
        return Take(8).Color(0.45f, 0.55f, 0.45f, 0.7f);
    };
    const Vector3 usual = cupboard(""), seen = cupboard("red");
    // How much redder the square is than in the plain room. Between 1.1 and 2 times: the paint's
    // reflection has to be seen, yet white must not pass for red.
    const float redder = seen.x / seen.y / (usual.x / usual.y);
    EXPECT_GT(redder, 1.1f);
    EXPECT_LT(redder, 2);
}

TEST_F(WorkerTest, APictureOfNothingButARedWallIsRed) {
    Look({0, 1, -1}, {});
    // Ten metres a side at a distance of 2 m, so nothing else is seen and nothing neutral is there
    // to judge by.
    AddWall({-5, -5, 1}, {10, 0, 0}, {0, 10, 0}, "red");
    const Vector3 wall = Take().Color(0, 1, 0, 1);
    EXPECT_GT(wall.x, 0.5f);
    EXPECT_LT(wall.y, 0.2f);
}

TEST_F(WorkerTest, AWallInTheShadeOutdoorsLooksTheSameThroughAWindow) {
    description["environment"]["locationAndTime"]["direction"] = Vector({0, 1, 1});
    // Gives the wall's light as a share of the sky's above it in the same picture, so that the two
    // places can be compared however bright each picture is.
    const auto againstSky = [&](float eye, float top, float bottom) {
        Look({0, 1, eye}, {});
        AddRoom();
        AddProduct("window", {0, 0.5f, 1});
        AddWall({-4, 0, 1.1f}, {8, 0, 0}, {0, 0, 3});
        AddWall({-4, 0, 4}, {8, 0, 0}, {0, 1.1f, 0});
        const Picture picture = Take(8);
        return Grey(picture.Light(0.42f, 0.58f, top, bottom)) /
               Grey(picture.Light(0.42f, 0.58f, 0.28f, 0.36f));
    };
    // Both looks fall on the same strip of the wall, 0.5 to 0.9 m high. From the room it is 5 m
    // away, where that is rows 0.52 to 0.6; from outside the window it is 2.8 m away, where it is
    // rows 0.54 to 0.68.
    EXPECT_NEAR(againstSky(-1, 0.52f, 0.6f) / againstSky(1.2f, 0.54f, 0.68f), 1, 0.25f);
}

TEST_F(WorkerTest, GlassInARoomIsClearAlsoBesideABrightWindow) {
    Look({0, 1, -2.5f}, {});
    AddRoom();
    AddFloor(-3, 1);
    AddPanel(-3, 1);
    AddProduct("window", {0, 0.5f, 1});
    const auto wall = [&] { return Grey(Take(8).Color(0.24f, 0.35f, 0.4f, 0.6f)); };
    const float without = wall();
    // From 3.3 m the pane covers 0.21 to 0.38 of the width and 0.35 to 0.65 of the height, so the
    // part looked at lies wholly behind it. The brightness without it was taken before.
    AddProduct("pane", {-1.2f, 0.5f, 0.8f});
    EXPECT_NEAR(wall() / without, 1, 0.15f);
}

TEST_F(WorkerTest, ALowSunLeavesARoomDimAndInItsOwnWarmLight) {
    const auto wall = [&](Vector3 toSun, float kelvin) {
        description["environment"]["locationAndTime"]["direction"] = Vector(toSun);
        description["environment"]["sun"]["sunTemperature"] = kelvin;
        Look({0, 1, -1}, {});
        AddRoom();
        AddProduct("window", {0, 0.5f, 1});
        return Take(8).Color(0.05f, 0.25f, 0.3f, 0.7f);
    };
    // Both suns stand beyond the window, about 63 and 11 degrees high. Red is compared with blue,
    // so the second check holds however dim the evening is.
    const Vector3 noon = wall({0, 2, 1}, 5500), evening = wall({0, 0.2f, 1}, 2700);
    EXPECT_LT(Grey(evening), 0.8f * Grey(noon));
    EXPECT_GT(evening.x / evening.z, 1.3f * noon.x / noon.z);
}

// The application's days begin and end there, give or take a rounding.
TEST_F(WorkerTest, ASunOnTheHorizonLightsARoomAsOneJustAboveIt) {
    for (const float power : {1.5f, 0.6f}) {
        const auto wall = [&](float height) {
            description["environment"]["locationAndTime"]["direction"] = Vector({0, height, 1});
            description["environment"]["sun"] = {
                {"sunPower", power}, {"sunType", "physical"}, {"sunTemperature", 2700}};
            Look({0, 1, -1}, {});
            AddRoom();
            AddProduct("window", {0, 0.5f, 1});
            return Take(8).Color(0.05f, 0.25f, 0.3f, 0.7f);
        };
        const Vector3 above = wall(0.009f);
        // The sun at 0.009 stands half a degree up, -0.05 is about 3 degrees down, and -1e-7 is
        // what rounding can make of 0. They have to give the same room within a tenth; at -0.5
        // below, 27 degrees down, the sun is gone.
        for (const float height : {0.f, -1e-7f, -0.05f}) {
            const Vector3 seen = wall(height);
            for (int i = 0; i < 3; ++i)
                EXPECT_NEAR(seen[i] / above[i], 1, 0.1f) << power << " " << height << i;
        }
    }
    description["environment"]["sun"]["sunPower"] = 1.5;
    description["environment"]["locationAndTime"]["direction"] = Vector({0, -0.5f, 1});
    EXPECT_FALSE(ReadHome(description, shop, 1).sky.HasSun()) << "once it has set";
}

TEST_F(WorkerTest, ThinMetalHasNoDarkEdges) {
    BeginNight();
    Look({0, 1.5f, 0.5f}, {0, 180, 0});
    AddRoom();
    AddLamp("lamp", {0, 2.5f, 0.5f});
    AddProduct("bar", {0, 1.5f, -1});
    const Home home = ReadHome(description, shop, 1);
    const PathTracer tracer(home, 1);
    for (const float height : {0.49f, 0.5f, 0.51f}) {
        uint32_t dark = 0;
        for (uint32_t ray = 0; ray < 1000; ++ray) {
            Dice dice(0, ray);
            const float across = 0.3f + 0.4f * static_cast<float>(ray) / 1000;
            // Written as "not greater than 0" so that a result that isn't a number counts as dark
            // too.
            dark += !(Grey(tracer.Follow(home.view.RayThrough(across, height, 1), dice).light) > 0);
        }
        EXPECT_LT(dark, 20u) << height;
    }
}

TEST_F(WorkerTest, WhatIsBehindManyPanesIsSeenThroughAllOfThem) {
    const auto lightThrough = [&](int panes) {
        Look({0, 1, -1}, {});
        AddWall({-4, 0, 2}, {8, 0, 0}, {0, 3, 0});
        // A centimetre apart, so that even 200 of them end at 1.99, just before the wall at 2.
        for (int i = 0; i < panes; ++i) AddProduct("window", {0, 0.5f, static_cast<float>(i) * 0.01f});
        const Home home = ReadHome(description, shop, 1);
        const PathTracer tracer(home, 1);
        float sum = 0;
        for (uint32_t ray = 0; ray < 4096; ++ray) {
            Dice dice(0, ray);
            sum += Grey(tracer.Follow(home.view.RayThrough(0.5f, 0.5f, 1), dice).light);
        }
        return sum;
    };
    const float none = lightThrough(0), six = lightThrough(6) / none;
    // If each pane lets through the same share, twelve let through the square of what six do. With
    // a half for six, twelve need at least 0.225 and twenty-four 0.056; a low limit on how many
    // panes a ray may pass would give less.
    EXPECT_GT(lightThrough(12) / none, 0.9f * six * six);
    EXPECT_GT(lightThrough(24) / none, 0.9f * std::pow(six, 4.f));
    EXPECT_GT(lightThrough(200), 0) << "whatever there is between";
}

// A vase's foot is where its table is, give or take a rounding.
TEST_F(WorkerTest, NothingShowsThroughWhatGlassStandsOn) {
    for (const float gap : {0.f, 1e-6f, 1e-4f, 1.9e-4f}) {
        Look({0, 1, -2}, {15, 20, 0});
        AddWall({-9, -9, 0}, {19, 0, 0}, {0, 17, 0}, "red");
        // Stands before the red wall by less than 0.2 mm. A ray that went on from the glass a
        // little too far ahead would miss the wall and bring back light that isn't red.
        AddWall({-6, -5, -gap}, {13, 0, 0}, {0, 11, 0}, "glass");
        const Vector3 light = Take().Light(0, 1, 0, 1);
        EXPECT_TRUE(IsRed(light)) << gap << ": " << light.x << " " << light.y;
    }
}

TEST_F(WorkerTest, LampsThatAreOnLightUpARoom) {
    description["environment"]["sun"]["sunType"] = "disabled";
    description["environment"]["ibl"]["iblIntensity"] = 0.01f;
    AddWall({-3, 0, 1}, {6, 0, 0}, {0, 3, 0});
    Json& lamp = AddProduct("lamp", {0, 1, 0});
    const auto brightness = [&](const char* status) {
        // The reference from AddProduct still holds, because no node is added after it.
        lamp["material"] = {{"lightSettings", {{"status", status}, {"intensity", 1}}}};
        return Grey(Take().Light(0.6f, 0.8f, 0.3f, 0.7f));
    };
    EXPECT_GT(brightness("on"), 1.5f * brightness("off"));
}

TEST_F(WorkerTest, ALitShadeIsTheBrightestThingInItsRoomAndTheWallBesideItKeepsItsColor) {
    BeginNight();
    Look({0, 1.5f, 0.5f}, {0, 180, 0});
    AddRoom("sage");
    AddLamp("shaded", {0, 1.5f, -2.7f});
    for (const float side : {-1.f, 1.f}) AddLamp("lamp", {side, 2.5f, 0.5f});  // others, behind the camera
    const Picture picture = Take(16);
    const Vector3 shade = picture.Color(0.48f, 0.52f, 0.47f, 0.53f);
    for (const float height : {0.1f, 0.3f, 0.5f, 0.7f}) {
        // Patches on both sides of the shade, which itself covers about 0.46 to 0.54 of the width.
        // Each has to stay clearly darker than the shade and below 0.75, as a wall that burns out
        // to white loses its colour.
        for (const float left : {0.3f, 0.4f, 0.56f, 0.66f}) {
            const Vector3 wall = picture.Color(left, left + 0.05f, height, height + 0.06f);
            EXPECT_GT(Grey(shade), 1.6f * Grey(wall)) << left << " " << height;
            EXPECT_LT(Highest(wall), 0.75f) << left << " " << height;
        }
    }
}

// Many times the light of the room falls on it.
TEST_F(WorkerTest, AWallRightBesideABulbKeepsItsColor) {
    BeginNight();
    Look({0, 1.5f, 0.5f}, {0, 180, 0});
    AddRoom("sage");
    AddLamp("stem", {0, 1.5f, -2.75f});
    // A single column of pixels, number 28, which shows the wall 10 to 20 cm beside the box. The
    // box's back is only 5 cm from that wall.
    const Vector3 wall = Take(16).Color(0.44f, 0.46f, 0.47f, 0.53f);
    EXPECT_LT(Highest(wall), 0.75f);
    EXPECT_GT(wall.y, 1.1f * wall.z);
}

TEST_F(WorkerTest, ALampThatIsOnNeverMakesARoomDarker) {
    BeginNight();
    const auto brightness = [&](const char* id, float intensity) {
        Look({0, 1.5f, 0.5f}, {0, 180, 0});
        AddRoom();
        AddFloor(-3, 1);
        AddPanel(-3, 1);
        AddLamp(id, {0.5f, 1, -2}, intensity);
        return Grey(Take().Color(0, 1, 0, 1));
    };
    // The lamp is there but off. More light can't make a room darker, only the way the picture is
    // developed can, for which 2 per cent are allowed.
    const float unlit = brightness("lamp", 0);
    for (const char* id : {"lamp", "shaded", "stem"}) {
        EXPECT_GT(brightness(id, 0.01f), 0.98f * unlit) << id;
        EXPECT_GT(brightness(id, 1), 1.5f * unlit) << id;
    }
}

TEST_F(WorkerTest, AWhiteRoomTellsTheColorOfItsLamp) {
    BeginNight();
    const auto yellow = [&](const char* color) {
        Look({0, 1.5f, 0.5f}, {0, 180, 0});
        AddRoom();
        AddLamp("lamp", {0, 2.5f, -1}, 1, color);
        const Vector3 wall = Take(8).Color(0.1f, 0.9f, 0.3f, 0.7f);
        return wall.x / wall.z;
    };
    EXPECT_GT(yellow("warm"), 1.1f * yellow("neutral"));
    EXPECT_NEAR(yellow("neutral"), 1.05f, 0.05f);
    EXPECT_LT(yellow("cold"), 0.97f * yellow("neutral"));
}

TEST_F(WorkerTest, AChosenSkyWithoutLightIsBlackAndNothingElseIs) {
    // Only the layer that is seen goes dark; iblIntensity stays at 1, so the wall on the left
    // still gets its light while the open right half shows black.
    description["environment"]["ibl"]["iblBackgroundLayer"] = {{"hdrId", "dark-sky"},
                                                               {"iblLayerIntensity", 0}};
    AddWall({-4, -1, 0}, {4, 0, 0}, {0, 4, 0});
    const Picture picture = Take();
    EXPECT_GT(Grey(picture.Color(0, 0.4f, 0, 0.3f)), 0.3f);
    EXPECT_LT(Grey(picture.Color(0.6f, 1, 0, 0.3f)), 0.1f);
}

// People see as much there as in a room where no lamp is on.
TEST_F(WorkerTest, ATerraceAtNightIsAsBrightAsAnUnlitRoom) {
    BeginNight();
    const auto floor = [&](bool hasCeiling) {
        Look({0, 1.5f, 0.5f}, {20, 180, 0});
        AddFloor(-3, 1);
        AddWall({-2, 0, -3}, {4, 0, 0}, {0, 1, 0});
        if (hasCeiling) {
            // Adds the rest of a room around the same floor and low wall, so that the two pictures
            // differ in being indoors or not.
            AddRoom();
            AddPanel(-3, 1);
        }
        return Grey(Take(8).Color(0.3f, 0.7f, 0.7f, 1));
    };
    const float outside = floor(false);
    EXPECT_NEAR(outside / floor(true), 1, 0.35f);
    EXPECT_GT(outside, 0.03f) << "black to people's eyes";
}

// Whatever sky was chosen; also when a lamp is on, when a glass door leads to the next room, when it lies
// within that room, whose ceiling covers both, and when a wardrobe hides its only window.
TEST_F(WorkerTest, ByDayARoomWithoutWindowsIsAsBrightAsOneWithAWindow) {
    enum Beyond { PARK, NOTHING, ROOM, ROOM_AROUND, WARDROBE };
    const auto take = [&](Beyond beyond) {
        Look({0, 1.5f, 0.5f}, {0, 180, 0});
        AddRoom();
        AddFloor(-3, 1);
        AddPanel(-3, beyond == ROOM_AROUND ? 5 : 1);
        AddLamp("shaded", {1.5f, 1.5f, -2.5f});
        if (beyond == PARK || beyond == ROOM || beyond == WARDROBE) AddProduct("window", {0, 0.5f, 1});
        if (beyond == ROOM || beyond == ROOM_AROUND) AddFloor(1, 5);
        if (beyond == ROOM) AddPanel(1, 5);
        if (beyond == ROOM_AROUND) AddProduct("window", {0, 0.5f, 5});
        // Just PARK lets daylight in. The wardrobe stands 5 cm before the window, in the room; in
        // the other cases the hole is closed 5 cm behind its edge, so a window may be there
        // without bringing any light.
        const float closed = beyond == WARDROBE ? 0.95f : 1.05f;
        if (beyond != PARK) AddWall({-0.5f, 0.5f, closed}, {1, 0, 0}, {0, 1, 0});
        return Take(4);
    };
    const auto light = [](const Picture& picture) { return Grey(picture.Light(0.1f, 0.6f, 0.2f, 0.9f)); };
    const auto color = [](const Picture& picture) { return Grey(picture.Color(0.1f, 0.6f, 0.2f, 0.9f)); };
    const Picture withWindow = take(PARK);
    for (const char* sky : {"0HDR", "dark-sky"}) {
        description["environment"]["ibl"]["iblBackgroundLayer"]["hdrId"] = sky;
        for (const Beyond beyond : {NOTHING, ROOM, ROOM_AROUND, WARDROBE}) {
            const Picture without = take(beyond);
            EXPECT_NEAR(color(without) / color(withWindow), 1, 0.2f) << sky << beyond;
            // One step of log2 is a factor of two, so the light may be half or twice as much,
            // while the developed picture has to agree within a fifth.
            EXPECT_NEAR(std::log2(light(without) / light(withWindow)), 0, 1) << sky << beyond;
        }
    }
}

TEST_F(WorkerTest, TheFarEndOfALongCorridorIsAsBrightAsOneWithoutAWindow) {
    // A corridor 1 m wide that begins at z = -3. The camera stands at 0 and looks at that near
    // end, away from the window, which with a length of 24 m is at 21, behind the camera.
    const auto take = [&](float length, bool hasWindow) {
        const float end = length - 3;
        Look({0, 1.5f, 0}, {0, 180, 0});
        for (const float side : {-0.5f, 0.5f}) AddWall({side, 0, -3}, {0, 3, 0}, {0, 0, length}, "blue");
        for (const float height : {0.f, 3.f}) AddWall({-0.5f, height, -3}, {1, 0, 0}, {0, 0, length}, "blue");
        for (const float place : {-3.f, end}) AddWall({-0.5f, 1, place}, {1, 0, 0}, {0, 2, 0}, "blue");
        AddWall({-0.5f, 0, -3}, {1, 0, 0}, {0, 1, 0}, "blue");
        AddFloor(-3, end);
        AddPanel(-3, end);
        if (hasWindow)
            AddProduct("window", {0, 0, end});
        else
            AddWall({-0.5f, 0, end}, {1, 0, 0}, {0, 1, 0}, "blue");
        return Take(8);
    };
    const auto color = [&](bool hasWindow) { return Grey(take(24, hasWindow).Color(0, 1, 0, 1)); };
    EXPECT_NEAR(color(true) / color(false), 1, 0.2f);
    // Nor does it suddenly become so where a window is a little further away.
    const auto light = [&](float length, bool hasWindow) {
        return Grey(take(length, hasWindow).Light(0, 1, 0, 1));
    };
    const float before = light(14, true);
    // A metre more may change the light by 30 per cent at most, and the window must not cost the
    // corridor more than 40 per cent of the light it has without one.
    EXPECT_NEAR(light(15, true) / before, 1, 0.3f);
    EXPECT_GT(before, 0.6f * light(14, false)) << "darker than without the window";
}

// That faces back, by many rays.
float LampLightOnWall(const Home& home, Vector3 place) {
    const Scene scene(home, 1);
    const LightSources sources(home, scene, 1);
    // A sum and not a mean, so it is only good for comparing with another such sum or with 0.
    float sum = 0;
    for (uint32_t ray = 0; ray < 1024; ++ray) {
        Dice dice(0, ray);
        sum += Grey(sources.FromLamps(place, Vector3::Back(), FAINT, 0, dice));
    }
    return sum;
}

TEST_F(WorkerTest, AWardrobeUnderAPartOfTheCeilingDoesNotMakeItShine) {
    // No lamp is added, so what FromLamps finds is light that ReadHome gave the room by itself.
    // The wardrobe is a front of 2.4 m and two boards near its top. The place is a centimetre
    // before the end wall and, with a depth of 0.6, 0.2 m beside the wardrobe.
    const auto lightBeside = [&](float depth, bool hasWindow) {
        Look({0, 1.5f, -2}, {});
        AddRoom();
        AddFloor(-3, 1);
        AddPanel(-3, 1);
        AddWall({-2 + depth, 0, -3}, {0, 0, 4}, {0, 2.4f, 0}, "black");
        for (const float board : {2.17f, 2.23f}) AddWall({-2, board, -3}, {depth, 0, 0}, {0, 0, 4}, "black");
        if (hasWindow)
            AddProduct("window", {0, 0.5f, 1});
        else
            AddWall({-0.5f, 0.5f, 1}, {1, 0, 0}, {0, 1, 0});
        return LampLightOnWall(ReadHome(description, shop, 1), {-1.2f, 2, 0.99f});
    };
    EXPECT_EQ(lightBeside(0.4f, true), 0) << "the window brings enough";
    EXPECT_LT(lightBeside(0.6f, true), 0.5f * lightBeside(0.6f, false));
}

TEST_F(WorkerTest, HoweverWideALampIsItsLightStaysOnThisSideOfTheWall) {
    BeginNight();
    const auto lightAt = [&](const char* id, Vector3 place) {
        Look({0, 1, -4}, {});
        AddWall({-3, 0, 0}, {6, 0, 0}, {0, 3, 0});
        AddWall({-3, 0, 3}, {6, 0, 0}, {0, 3, 0});
        AddLamp(id, {0, 1.5f, 0.1f});
        return LampLightOnWall(ReadHome(description, shop, 1), place);
    };
    for (const char* id : {"lamp", "rail", "long-shade"})
        EXPECT_EQ(lightAt(id, {0.3f, 1.5f, -0.001f}), 0) << id;
    const Vector3 before{0, 1.5f, 2.999f};
    // The four spots have to share the intensity that one bulb has; with all of it each, this
    // would be about 4.
    EXPECT_NEAR(lightAt("rail", before) / lightAt("lamp", before), 1, 0.1f) << "as bright as a single bulb";
}

TEST_F(WorkerTest, ALampThatReachesThroughAWallShinesInTheRoomOfItsMiddle) {
    BeginNight();
    const auto lightNextDoor = [&](float middle) {
        Look({0, 1, -2}, {});
        for (const float side : {0.95f, 1.05f}) AddWall({-2, 0, side}, {4, 0, 0}, {0, 3, 0});
        AddLamp("rail", {0, 1.5f, middle});
        // AddLamp takes no angles, so the node it has just added gets a new place, in which the
        // rail runs along z, through the wall.
        description["sceneTree"]["root"]["children"].back()["transform"] =
            Place({0, 1.5f, middle}, {0, 90, 0});
        AddFloor(-3, 1);
        AddFloor(1, 4);
        return LampLightOnWall(ReadHome(description, shop, 1), {0, 1.5f, 3.5f});
    };
    const float free = lightNextDoor(1.6f);
    // With its middle at 0.7 the spots lie at 0.2, 0.53, 0.87 and 1.2: the last has come through
    // the wall, but the lamp belongs to the first room. At 1.3 it is the other way round, with the
    // first spot at 0.8 left behind.
    EXPECT_EQ(lightNextDoor(0.7f), 0);
    EXPECT_GT(lightNextDoor(1.3f), 0.5f * free) << "all of its light, from what is in the room";
    EXPECT_GT(lightNextDoor(1.02f), 0.3f * free) << "also when its middle is in the wall";
}

// Light is looked for from cubes a metre wide, which begin where the home does.
TEST_F(WorkerTest, ALampLightsAWallAlsoWhereOnlyASliverOfItsCubeIsInTheRoom) {
    description["environment"]["sun"]["sunType"] = "disabled";
    description["environment"]["ibl"]["iblIntensity"] = 0.01f;
    AddWall({-3, 0, 1}, {6, 0, 0}, {0, 3, 0});
    AddLamp("lamp", {0, 1, 0});
    const auto brightness = [&] { return Grey(Take().Light(0.6f, 0.8f, 0.3f, 0.7f)); };
    const float before = brightness();
    // Cubes then begin at -0.005, and the second one at 0.995, so only 5 mm of it lie before the
    // wall at 1.
    AddWall({-3, 0, -0.005f}, {0.01f, 0, 0}, {0, 0.01f, 0});  // the home begins a little earlier
    EXPECT_NEAR(brightness() / before, 1, 0.2f);
}

// Few places around such a wall see the lamp, so that whole cubes were taken for dark.
TEST_F(WorkerTest, ALampShinesThroughACrackOntoAllOfAWall) {
    description["environment"]["sun"]["sunType"] = "disabled";
    constexpr float MIDDLE = 1.5f, CRACK = 0.01f;
    AddWall({-3, 0, 2}, {6, 0, 0}, {0, 3, 0});
    for (const float side : {-1.f, 1.f}) AddWall({side * CRACK / 2, 0, 0.5f}, {side * 3, 0, 0}, {0, 3, 0});
    AddLamp("lamp", {0, MIDDLE - 0.05f, 0});
    const Home home = ReadHome(description, shop, 1);
    const Scene scene(home, 1);
    const LightSources sources(home, scene, 1);
    const auto lightAt = [&](float height) {
        float sum = 0;
        for (uint32_t ray = 0; ray < 4096; ++ray) {
            Dice dice(0, ray);
            sum += Grey(sources.FromLamps({0, MIDDLE + height, 1.999f}, Vector3::Back(), FAINT, 0, dice));
        }
        return sum;
    };
    // The lamp's middle is at the height of MIDDLE, so places as far above as below it have to get
    // the same light. With 1.4 they come within 0.1 m of the wall's edges.
    for (const float height : {0.2f, 0.6f, 1.f, 1.4f})
        EXPECT_NEAR(lightAt(height) / lightAt(-height), 1, 0.2f) << height;
}

TEST_F(WorkerTest, ALampBehindTheWallTakesNoRaysFromLightOnThisSide) {
    const auto shareOfLitRays = [&](bool hasLamp, Vector3 place, Vector3 normal) {
        BeginNight();
        Look({0, 1, -1}, {});
        AddRoom();
        AddFloor(-3, 1);
        AddPanel(-3, 1);
        // This one hangs 0.3 m behind the back wall, so none of its light may reach the room.
        AddLamp("lamp", {1.5f, 1.5f, -3.3f});
        if (hasLamp) AddLamp("lamp", {0, 2.5f, -0.5f});
        const Home home = ReadHome(description, shop, 1);
        const Scene scene(home, 1);
        const LightSources sources(home, scene, 1);
        std::vector<float> found;
        for (uint32_t ray = 0; ray < 1000; ++ray) {
            Dice dice(0, ray);
            found.push_back(Grey(sources.FromLamps(place, normal, FAINT, 0, dice)));
        }
        const auto count = static_cast<float>(found.size());
        const float mean = std::accumulate(found.begin(), found.end(), 0.f) / count;
        // A ray sent to the hidden lamp finds nothing. If the two lamps got half of the rays each,
        // the share would be about 0.5; 0.9 asks that nearly all go to the lamp that counts.
        const auto lit =
            std::count_if(found.begin(), found.end(), [&](float one) { return one > mean / 10; });
        return static_cast<float>(lit) / count;
    };
    EXPECT_GT(shareOfLitRays(true, {1.5f, 1.4f, -2.999f}, Vector3::Forward()), 0.9f) << "on that wall";
    EXPECT_GT(shareOfLitRays(true, {1.5f, 0.001f, -2.9f}, Vector3::Up()), 0.9f) << "on the floor beside it";
    EXPECT_GT(shareOfLitRays(false, {1.999f, 1.2f, -2.7f}, Vector3::Left()), 0.5f) << "where it is dark";
}

// Most of the cubes around these places is outdoors, from where the other panes are seen.
TEST_F(WorkerTest, ARoomsCornersGetTheirRaysFromItsOwnWindow) {
    // So much of the corner's cube lies in the room in each direction. With 0.3 the cubes begin at
    // -2.3, -1.3 and -3.7; the corner's one spans 1.7 to 2.7 across, and 0.3 cubed, or 2.7 per
    // cent, of it is indoors. With 0.1 it is a thousandth.
    for (const float inRoom : {0.3f, 0.1f}) {
        Look({0, 1, -1}, {});
        AddRoom();
        AddProduct("window", {0, 0.5f, 1});
        for (const float place : {3.f, 4.f, 5.f}) AddProduct("window", {place, 3, 1});
        // Where the cubes begin.
        AddWall(Vector3{-2, -1, -4} + Vector3{-1, -1, 1} * inRoom, {0.01f, 0, 0}, {0, 0.01f, 0});
        const Home home = ReadHome(description, shop, 1);
        const Scene scene(home, 1);
        const LightSources sources(home, scene, 1);
        int lit = 0;
        for (uint32_t ray = 0; ray < 1000; ++ray) {
            Dice dice(0, ray);
            lit += Grey(sources.FromSky({1.95f, 2.95f, -2.999f}, Vector3::Forward(), dice)) > 0 ? 1 : 0;
        }
        EXPECT_GT(lit, 900) << inRoom;
    }
}

TEST(DenoiserTest, TakesNoiseAwayAndLeavesEdgesAndWhatIsPainted) {
    constexpr int WIDTH = 90, HEIGHT = 50;
    const auto lightAt = [](int x) { return x < WIDTH / 2 ? 1 : 0.25f; };  // a shadow on a wall
    const auto colorAt = [](int x) { return x % 4 == 0 ? 0.3f : 0.8f; };   // with stripes
    Photograph noisy{WIDTH, HEIGHT, std::vector<Pixel>(WIDTH * HEIGHT)};
    for (uint32_t i = 0; i < noisy.pixels.size(); ++i) {
        Pixel& pixel = noisy.pixels[i];
        const int x = static_cast<int>(i % WIDTH);
        for (uint32_t ray = 0; ray < 8; ++ray) {
            const Vector3 color = Vector3::One() * colorAt(x);
            // The noise runs from 0.5 to 1.5 and is 1 on average, so the true light is what many
            // rays would come to.
            pixel.light += color * (lightAt(x) * (0.5f + Dice(i, ray).One()));
            pixel.color += color;
            pixel.normal += Vector3::Back();
            ++pixel.rays;
        }
    }
    const auto light = Denoise(noisy, 2);
    for (const int y : {0, HEIGHT / 2, HEIGHT - 1}) {
        for (int x = 0; x < WIDTH; ++x) {
            // Divided by the paint, the stripes have to vanish and leave 1 or 0.25. The limit of
            // 0.1 also holds for columns 44 and 45, right at the shadow's edge, so blurring across
            // it fails.
            const float found = light[static_cast<size_t>(y * WIDTH + x)].x / colorAt(x);
            EXPECT_NEAR(found, lightAt(x), 0.1f) << x << " " << y;
        }
    }
}

// The network works with a higher one.
TEST(DenoiserTest, LeavesNoStreaksAtTheLowerEdgeOfAPicture) {
    constexpr int WIDTH = 90, HEIGHT = 50;
    Photograph noisy{WIDTH, HEIGHT, std::vector<Pixel>(WIDTH * HEIGHT)};
    for (uint32_t i = 0; i < noisy.pixels.size(); ++i) {
        // One ray in ten brings 10, so the light is 1 on average but very uneven.
        for (uint32_t ray = 0; ray < 8; ++ray)  // of which few find a lamp
            noisy.pixels[i].Add({Vector3::One() * (Dice(i, ray).One() < 0.1f ? 10 : 0), Vector3::One(),
                                 Vector3::Back(), 0, 1});
    }
    const auto light = Denoise(noisy, 2);
    const auto noiseIn = [&](int row) {
        float sum = 0;
        for (int x = 1; x < WIDTH; ++x) {
            const size_t place = static_cast<size_t>(row * WIDTH + x);
            sum += std::fabs(light[place].x - light[place - 1].x);
        }
        return sum / (WIDTH - 1);
    };
    EXPECT_LT(noiseIn(HEIGHT - 1), 2 * noiseIn(0));
}

TEST(PhotographTest, ASmallerOneHasTheLightAndTheRaysOfAllPixels) {
    Photograph picture{4, 2, std::vector<Pixel>(8)};
    for (Pixel& pixel : picture.pixels) {
        pixel.light = Vector3::One() * 3;
        pixel.rays = 3;
    }
    const Photograph smaller = picture.Smaller(2);
    ASSERT_EQ(smaller.pixels.size(), 2u);
    // Four pixels with 3 rays each make one with 12, and the light is added up the same way, so
    // that light divided by rays stays 1.
    EXPECT_EQ(smaller.pixels.back().rays, 12u);
    EXPECT_EQ(smaller.pixels.back().light.x, 12);
}

// --- Orders ---

TEST_F(WorkerTest, LeavesOutWhatTheShopDoesNotHaveAndSaysSo) {
    AddProduct("unheard-of", {});
    EXPECT_THAT(CarryOutOrder(), HasSubstr("note The shop has no product unheard-of"));
    EXPECT_TRUE(std::filesystem::exists(folder.path / "a.jpg"));
}

TEST_F(WorkerTest, LeavesOutWhatTheShopHasOnlyDamagedDataOfAndSaysSo) {
    AddProduct("damaged", {});
    AddProduct("cube", {});
    EXPECT_THAT(CarryOutOrder(), HasSubstr("product damaged is damaged"));
    // Look empties the scene, so both are added again. The damaged one comes first, to show that
    // reading goes on after it.
    Look({0, 0.5f, 2}, {0, 180, 0});
    AddProduct("damaged", {});
    AddProduct("cube", {});
    EXPECT_TRUE(IsRed(Take().Light(0.6f, 0.7f, 0.4f, 0.6f)));
}

// A few kilobytes, packed, describe a mesh of any length, repeated any number of times.
TEST_F(WorkerTest, ReadsWhatIsRepeatedOnce) {
    Json& mesh = Add({{"type", "Mesh"}, {"material", {{"materialId", ""}}}}, {});
    mesh["geometry"] = {{"positions", {{"valuesArray", std::vector<int>(100'000)}}},
                        {"triangleIndices", {{"valuesArray", Json::array()}}}};
    // Copied at once, since the reference goes stale with the next Add.
    const int original = mesh["nodeId"];
    // Read anew each time, the mesh would come to 2 billion numbers.
    for (int i = 0; i < 20'000; ++i) Add({{"type", "Instance"}, {"originalNodeId", original}}, {});
    const auto start = std::chrono::steady_clock::now();
    ReadHome(description, shop, 1);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(20)) << "not minutes";
}

TEST_F(WorkerTest, LooksForNoMoreLampsThanItCan) {
    AddPanel(-1, 1);
    const int original = AddFloor(-1, 1)["nodeId"];
    // That makes 5001 floors, and no lamp was added: those in the home are ones that ReadHome gave
    // it, and their number has to stay within a limit.
    for (int i = 0; i < 5000; ++i) Add({{"type", "Instance"}, {"originalNodeId", original}}, {});
    const Home home = ReadHome(description, shop, 1);
    EXPECT_GT(home.lamps.size(), 0u);
    EXPECT_LE(home.lamps.size(), 2000u);
}

TEST_F(WorkerTest, IsReadyInTimeHoweverGoodThePictureIsToBe) {
    const auto start = std::chrono::steady_clock::now();
    // That level asks for 166,666 rays a pixel, so in practice the limit of 6 seconds is what ends
    // it.
    const std::string said = CarryOutOrder({{"seconds", 6}, {"samplingLevel", 1'000'000}});
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::minutes(1)) << "not days";
    // The dot matters: the first line says "progress 0 6", and only those during the exposure have
    // three decimals.
    EXPECT_THAT(said, HasSubstr("progress 0."));
    EXPECT_TRUE(std::filesystem::exists(folder.path / "a_preview.jpg"));
}

TEST_F(WorkerTest, KeepsTheLightOfRawPicturesAndShowsThemBeforehand) {
    CarryOutOrder({{"picture", "Salón.exr"}});
    std::ifstream picture(folder.path / "Salón.exr"), preview(folder.path / "Salón_preview.jpg");
    // These are the first bytes of an OpenEXR file, and below are those of a JPEG. The preview
    // takes the picture's name without its ending, accent included.
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(picture), {}).substr(0, 4), "v/1\x01");
    EXPECT_EQ(std::string(std::istreambuf_iterator<char>(preview), {}).substr(0, 3), "\xFF\xD8\xFF");
}

// Who stops an order pays nothing.
TEST_F(WorkerTest, GivesAwayNoWholePictureBeforehand) {
    CarryOutOrder();
    std::ifstream file(folder.path / "a_preview.jpg");
    const engine::Bytes preview(std::istreambuf_iterator<char>(file), {});
    std::string fault;
    // 32 pixels would fit into either preview as they are, but the worker shrinks at least by 2.
    EXPECT_EQ(engine::MeasurePicture(preview, fault)->width, 16) << "half as wide as ordered";
}

TEST_F(WorkerTest, RefusesDescriptionsThatMakeNoSense) {
    AddWall({0, 0, 0}, {1, 0, 0}, {0, 1, 0});
    const Json sound = description;
    const std::string mesh = "/sceneTree/root/children/1",
                      indices = mesh + "/geometry/triangleIndices/valuesArray";
    // Each of these is put into a fresh copy of the sound description. The mesh has four corners,
    // numbered 0 to 3, so 4 is just beyond the last.
    const std::vector<std::pair<std::string, Json>> faults{
        {indices + "/0", 4},
        {indices + "/0", -1},
        {mesh + "/geometry/positions/valuesArray/0", 1e30},
        {mesh + "/transform/scale/x", "wide"},
        {mesh + "/type", "Instance"},
        {mesh + "/nodeId", 1e30},
        {"/sceneTree/root/children/0/focalLength", 0},
        {"/sceneTree/root", Json::array()},
        {"/environment", nullptr},
    };
    for (const auto& [place, value] : faults) {
        description = sound;
        description[Json::json_pointer(place)] = value;
        EXPECT_ANY_THROW(CarryOutOrder()) << place << " " << value;
    }
    description = sound;
    // Wraps the last result into a new group 200 times, which makes 400 levels of objects and
    // arrays. They hang beside the scene tree, not in it.
    for (int depth = 0; depth < 200; ++depth) {
        Json around{{"type", "Group"}};
        around["children"].push_back(std::move(description["deep"]));
        description["deep"] = std::move(around);
    }
    EXPECT_ANY_THROW(CarryOutOrder()) << "nested too deeply";
    EXPECT_FALSE(std::filesystem::exists(folder.path / "a.jpg"));
}

}  // namespace
}  // namespace cloud::rendering
