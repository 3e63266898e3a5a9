#include "app/core/utils.h"

#include <gmock/gmock.h>

#include <set>

#include "engine/graphics/camera.h"
#include "engine/graphics/material.h"
#include "engine/graphics/sprite.h"
#include "engine/object/scene.h"
#include "headless/application.h"

namespace app {
namespace {

using engine::INFINITE;
using engine::Vector2;
using engine::Vector3;

TEST(UtilsTest, PointsBetweenTwoOthers) {
    const Vector3 a{0, 0, 0}, b{10, 0, 0};
    const struct {
        Vector3 c;
        bool between, on;
    } cases[] = {
        {{5, 0, 0}, true, true},    {{5, 0, 0.1f}, true, true}, {{5, 3, 40}, true, false},
        {{-1, 0, 0}, false, false}, {a, false, false},          {b, false, false},
    };
    for (const auto& [c, between, on] : cases) {
        EXPECT_EQ(Utils::IsCBetweenAB(a, b, c), between) << c.x << " " << c.z;
        EXPECT_EQ(Utils::IsCBetweenABParalel(a, b, c), on) << c.x << " " << c.z;
    }
    EXPECT_TRUE(Utils::AreABCOneTheSameLine(a, {-4, 0, 0}, b));  // also on the far side
    EXPECT_FALSE(Utils::AreABCOneTheSameLine(a, {4, 0, 0.1f}, b));
    EXPECT_FALSE(Utils::AreABCOneTheSameLine(a, b, a));

    EXPECT_TRUE(Utils::IsSameVertexPosition({0, 0, 0}, {0.05f, 0, 0}));
    EXPECT_FALSE(Utils::IsSameVertexPosition({0, 0, 0}, {0.0501f, 0, 0}));
}

TEST(UtilsTest, SegmentsCrossAtTheirEndsButNotAtTheirStarts) {
    const Vector3 none{INFINITE, INFINITE, INFINITE};
    const struct {
        Vector3 start1, end1, start2, end2, crossing;
    } cases[] = {
        {{0, 2, 0}, {4, 9, 0}, {1, 5, -1}, {1, 5, 1}, {1, 2, 0}},  // at the height of the first start
        {{0, 0, 0}, {4, 0, 0}, {4, 0, -1}, {4, 0, 1}, {4, 0, 0}},
        {{0, 0, 0}, {4, 0, 0}, {0, 0, -1}, {0, 0, 1}, none},
        {{0, 0, 0}, {4, 0, 0}, {2, 0, 0}, {2, 0, 1}, none},
        {{0, 0, 0}, {4, 0, 0}, {5, 0, -1}, {5, 0, 1}, none},
        {{0, 0, 0}, {4, 0, 0}, {0, 0, 1}, {4, 0, 1}, none},  // parallel
        {{0, 0, 0}, {4, 0, 0}, {1, 0, 0}, {2, 0, 0}, none},  // on one line
        {{0, 0, 0}, {0, 0, 0}, {0, 0, -1}, {0, 0, 1}, none},
    };
    for (const auto& [start1, end1, start2, end2, crossing] : cases) {
        const Vector3 found = Utils::VectorIntersectionPoint2D(start1, end1, start2, end2);
        EXPECT_EQ(std::tie(found.x, found.y, found.z), std::tie(crossing.x, crossing.y, crossing.z))
            << "with " << start2.x << " " << start2.z;
    }
}

TEST(UtilsTest, OutlinesOfRooms) {
    const std::vector<Vector3> square{{0, 0, 0}, {1, 0, 0}, {1, 0, 1}, {0, 0, 1}};
    const Vector3 inside{0.5f, 7, 0.5f}, right{1, 0, 0.5f}, top{0.5f, 0, 1}, left{0, 0, 0.5f},
        bottom{0.5f, 0, 0};
    for (const Vector3 p : {inside, right, top}) EXPECT_TRUE(Utils::InsidePolygon(square, p)) << p.x << p.z;
    for (const Vector3 p : {left, bottom, Vector3{1.0001f, 0, 0.5f}}) {
        EXPECT_FALSE(Utils::InsidePolygon(square, p)) << p.x << p.z;
    }
    EXPECT_FALSE(Utils::GroupVerticesInsidePolygon(square, std::vector{inside, left}));
    EXPECT_TRUE(Utils::GroupVerticesInsidePolygon(square, {}));
    EXPECT_TRUE(Utils::IsAnyVertexInsidePolygon(square, std::vector{left, inside}));
    EXPECT_FALSE(Utils::IsAnyVertexInsidePolygon(square, {}));

    EXPECT_FLOAT_EQ(Utils::GetPolygonArea(square), -1);  // counter-clockwise seen from above
    const std::vector<Vector2> angled{{0, 0}, {4, 0}, {4, 1}, {1, 1}, {1, 3}, {0, 3}, {0, 0}};
    EXPECT_FLOAT_EQ(Utils::GetPolygonArea(angled), 6);
}

TEST(UtilsTest, NamesOfFiles) {
    const std::pair<const char*, const char*> cases[] = {
        {"Salón 2º (final)", "Salon 2 (final)"},
        {"ÑandúİẾŻ K", "NanduIEZ K"},
        {"a\u0301/b\\..:<c>", "ab:c"},
        {"\xC3", ""},
        {"日本 x\xF0\x9F", " x"},
    };
    for (const auto& [typed, expected] : cases) {
        std::string name = typed;
        Utils::ValidateFileNameChars(name);
        EXPECT_EQ(name, expected);
    }
}

TEST(UtilsTest, RandomStringsAreCapitalsAndDigits) {
    std::set<std::string> seen;
    for (int i = 0; i < 50; ++i) seen.insert(Utils::RandomString(8));
    EXPECT_EQ(seen.size(), 50u);
    EXPECT_THAT(*seen.begin(), testing::MatchesRegex("[A-Z0-9]{8}"));
}

TEST(UtilsTest, PicturesSurviveBeingFiles) {
    const auto texture = engine::Texture::FromPixels(2, 1, {255, 0, 0, 255, 0, 0, 255, 128});
    const auto copy = Utils::LoadImagesAndCompress(Utils::GetTextureBytes(texture, false));
    EXPECT_EQ(copy->Pixels(), texture->Pixels());
    EXPECT_EQ(Utils::LoadImagesAndCompress(Utils::GetTextureBytes(texture, true))->Width(), 2);
    EXPECT_EQ(Utils::LoadImagesAndCompress({1, 2, 3})->Width(), 1);

    EXPECT_EQ(Utils::ConvertTextureToSprite(texture)->area, (engine::Rect{0, 0, 2, 1}));
    EXPECT_EQ(Utils::ConvertTextureToSprite(texture, 1, 5)->area, (engine::Rect{0, 0, 1, 1}));
}

TEST(UtilsTest, ScreenshotsShowWhatTheMainCameraSees) {
    headless::Application application;
    EXPECT_TRUE(Utils::TakeScreenShot(6, 4, false).empty());
    engine::Scene::Make<engine::Camera>();
    for (const bool isJpg : {true, false}) {
        const auto picture = engine::Texture::FromPicture(Utils::TakeScreenShot(6, 4, isJpg));
        ASSERT_TRUE(picture);
        EXPECT_EQ(picture->Width(), 6);
        EXPECT_EQ(picture->Height(), 4);
        // Only a PNG keeps what is see-through.
        EXPECT_EQ(picture->Pixel(0, 0).a < 1, !isJpg);
    }
}

TEST(UtilsTest, MaterialsAreKnownByName) {
    const auto wood = engine::Shared<engine::Material>::Make();
    for (const auto& [name, id] : {std::pair{"Wood (Instance)", "Wood"}, {"Wood", "Wood"}, {"(x)", "(x)"}}) {
        wood->name = name;
        EXPECT_EQ(Utils::GetMaterialNameId(*wood), id);
    }
    wood->name = "Wood";
    const auto copy = wood->Copy();
    copy->name = "Wood (Instance)";
    EXPECT_TRUE(Utils::CompareMaterials(wood, copy));
    EXPECT_FALSE(Utils::CompareMaterials(copy, wood));
    EXPECT_FALSE(Utils::CompareMaterials(wood, nullptr));
    copy->SetColor(engine::Color::White().WithAlpha(0));
    EXPECT_TRUE(Utils::CompareMaterials(wood, copy)) << "on a wall that has faded";
    copy->SetColor(engine::Color::Black());
    EXPECT_FALSE(Utils::CompareMaterials(wood, copy));
}

}  // namespace
}  // namespace app
