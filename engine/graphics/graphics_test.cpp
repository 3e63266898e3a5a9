#include "engine/graphics/graphics.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <map>
#include <set>

#include "engine/allocations.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/draw_commands.h"
#include "engine/graphics/environment.h"
#include "engine/graphics/light.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/outline.h"
#include "engine/graphics/scene_label.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/object/scene.h"
#include "engine/test_device.h"

namespace engine {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::UnorderedElementsAre;

// Keeps the commands of each Draw() with their fields.
class RecordingDisplay final : public Display {
public:
    struct Told {
        uint32_t code;
        std::vector<uint32_t> fields;
        template <class Command>
        Command As() const {
            Command command;
            std::memcpy(static_cast<void*>(&command), fields.data(), sizeof(command));
            return command;
        }
    };
    std::vector<Told> told;
    int draws = 0;
    Vector2 size{1600, 900};
    uint32_t formats = 0;

    ScreenShape Shape() override { return {size, {}, 1}; }
    void Draw(const CommandBuffer& changes) override {
        ++draws;
        const auto words = changes.Words();
        for (size_t at = 0; at < words.size();) {
            const size_t length = LENGTHS.at(words[at]);
            told.push_back({words[at], {words.begin() + at + 1, words.begin() + at + 1 + length}});
            at += 1 + length;
        }
    }
    void ShowInterface(const CommandBuffer&) override {}
    Picture Capture(const CommandBuffer& camera, int width, int height) override {
        Draw(camera);
        return {width, height, {}};
    }
    uint32_t BlockFormats() override { return formats; }
    Vector2 MeasureText(std::string_view, const TextStyle&, float) override { return {}; }

    std::vector<uint32_t> Codes() const {
        std::vector<uint32_t> codes;
        for (const Told& one : told) codes.push_back(one.code);
        return codes;
    }
    template <class Command>
    std::vector<Command> All() const {
        std::vector<Command> found;
        for (const Told& one : told) {
            if (one.code == Command::CODE) found.push_back(one.As<Command>());
        }
        return found;
    }

private:
    template <class... Commands>
    static std::map<uint32_t, size_t> Measure() {
        return {{Commands::CODE, sizeof(Commands) / 4}...};
    }
    const std::map<uint32_t, size_t> LENGTHS =
        Measure<draw::Remove, draw::TextureFromFile, draw::TextureFromPixels, draw::TextureFromBlocks,
                draw::Material, draw::Mesh, draw::MeshPart, draw::Place, draw::Show, draw::Surface,
                draw::Camera, draw::Light, draw::Probe, draw::Line, draw::Label, draw::Outline,
                draw::Environment>();
};

// Drawing asks nothing of these.
class NoNetwork final : public Network {
    uint64_t Send(const HttpRequest&, std::function<void(HttpAnswer)>, HttpProgress) override {
        return 0;
    }
    void Cancel(uint64_t) override {}
    void Deliver() override {}
};
class NoStorage final : public Storage {
    std::optional<Bytes> Read(Folder, const std::string&) override { return {}; }
    bool Write(Folder, const std::string&, const Bytes&) override { return false; }
    bool Delete(Folder, const std::string&) override { return false; }
    std::vector<std::string> List(Folder, const std::string&) override { return {}; }
    std::optional<std::string> Preference(const std::string&) override { return {}; }
    bool SetPreference(const std::string&, std::optional<std::string>) override { return false; }
    std::optional<std::string> Secret(const std::string&) override { return {}; }
    bool SetSecret(const std::string&, std::optional<std::string>) override { return false; }
};

class GraphicsTest : public testing::Test {
protected:
    GraphicsTest() {
        Host::current = &host;
        Graphics::Reset();
        Draw();
    }
    ~GraphicsTest() override {
        Scene::End();
        Host::current = nullptr;
    }

    // What the display is told in this frame.
    const RecordingDisplay& Draw() {
        display.told.clear();
        Graphics::Draw();
        Scene::RunDestruction();
        return display;
    }

    RecordingDisplay display;
    NoNetwork network;
    NoStorage storage;
    TestDevice device;
    Host host{display, network, storage, device};
};

MeshRenderer& MakeBox(SceneObject* parent = nullptr) {
    return Scene::Create("Box", parent).Add<MeshRenderer>(Mesh::Box(), Shared<Material>::Make());
}

TEST_F(GraphicsTest, OneMovedAmongHundredsCostsOneMatrixAndNoneCostsNothing) {
    std::vector<MeshRenderer*> boxes;
    for (int i = 0; i < 300; ++i) boxes.push_back(&MakeBox());
    Scene::Make<Camera>();
    Draw();

    boxes[7]->Pose().SetPosition({1, 2, 3});
    EXPECT_THAT(Draw().Codes(), ElementsAre(draw::Place::CODE, draw::Show::CODE));
    EXPECT_EQ(display.All<draw::Place>().at(0).number, boxes[7]->Number());
    EXPECT_EQ(display.All<draw::Place>().at(0).pose.Position(), (Vector3{1, 2, 3}));

    boxes[7]->SetCastsShadows(boxes[7]->CastsShadows());
    const int draws = display.draws;
    const size_t before = allocations;
    Graphics::Draw();
    EXPECT_EQ(allocations, before);
    EXPECT_EQ(display.draws, draws);
}

TEST_F(GraphicsTest, ALineIsDrawnAnewWhenOneOfItsPointsMoves) {
    auto& line = Scene::Make<LineRenderer>();
    line.SetPoints({{}, {1, 0, 0}});
    Draw();
    line.SetPoint(1, {2, 0, 0});
    EXPECT_THAT(Draw().Codes(), testing::Contains(draw::Line::CODE));
}

TEST_F(GraphicsTest, TheDisplayKnowsAnAssetBeforeItIsNamedAndForgetsIt) {
    const auto texture = Texture::FromColor(Color::White());
    auto mesh = Mesh::Box();
    auto material = Shared<Material>::Make();
    material->SetTexture(texture);
    EXPECT_THAT(Draw().Codes(), IsEmpty()) << "nobody shows them";

    auto& renderer = Scene::Create("Box").Add<MeshRenderer>(mesh, material);
    EXPECT_THAT(Draw().Codes(), ElementsAre(draw::Place::CODE, draw::Show::CODE,
                                            draw::TextureFromPixels::CODE, draw::Material::CODE,
                                            draw::Mesh::CODE, draw::MeshPart::CODE, draw::Surface::CODE));
    material->SetColor(Color::Black());
    EXPECT_THAT(Draw().Codes(), ElementsAre(draw::Material::CODE));

    const uint32_t thing = renderer.Number(), shape = mesh->Number();
    mesh = nullptr;
    EXPECT_THAT(Draw().Codes(), IsEmpty()) << "the renderer still uses it";
    Scene::Destroy(&renderer.Owner());
    Draw();
    std::vector<uint32_t> gone;
    for (const auto& one : Draw().All<draw::Remove>()) gone.push_back(one.number);
    EXPECT_THAT(gone, UnorderedElementsAre(thing, shape));
}

TEST_F(GraphicsTest, WhatIsHiddenOrDestroyedVanishesInTheSameFrame) {
    SceneObject& room = Scene::Create("Room");
    MeshRenderer& box = MakeBox(&room);
    Draw();
    const auto shown = [&] { return Draw().All<draw::Show>().at(0).shown; };
    room.SetActive(false);
    EXPECT_FALSE(shown());
    room.SetActive(true);
    EXPECT_TRUE(shown());
    box.SetEnabled(false);
    EXPECT_FALSE(shown());
    EXPECT_EQ(box.WorldBounds().Size(), Vector3::One()) << "known while it isn't drawn";
    box.SetEnabled(true);
    Draw();
    Scene::DestroyNow(&box);
    EXPECT_FALSE(shown());
}

TEST_F(GraphicsTest, ALargeHomeVanishesAtOnceAndIsForgottenInSteps) {
    SceneObject& home = Scene::Create("Home");
    std::set<uint32_t> visible, known;
    for (int i = 0; i < 5000; ++i) visible.insert(MakeBox(&home).Number());
    known = visible;
    Draw();
    Scene::Destroy(&home);
    Draw();
    const auto forgotten = [&] {
        size_t count = 0;
        for (const auto& one : Draw().All<draw::Remove>()) count += known.erase(one.number);
        return count;
    };
    EXPECT_LT(forgotten(), 2500u);
    for (const auto& one : display.All<draw::Show>()) {
        if (!one.shown) visible.erase(one.number);
    }
    for (const auto& one : display.All<draw::Remove>()) visible.erase(one.number);
    EXPECT_THAT(visible, IsEmpty());
    while (forgotten() > 0) continue;
    EXPECT_THAT(known, IsEmpty());
}

TEST_F(GraphicsTest, ANewDisplayIsToldEverythingThatAppears) {
    const auto mesh = Mesh::Box();
    Scene::Create("Box").Add<MeshRenderer>(mesh);
    Draw();
    Scene::End();
    Graphics::Reset();
    Scene::Create("Box").Add<MeshRenderer>(mesh);
    EXPECT_EQ(Draw().All<draw::Mesh>().size(), 1u);
    EXPECT_EQ(display.All<draw::Environment>().size(), 1u);
}

TEST_F(GraphicsTest, ADestroyedAssetIsAbsentForEverybody) {
    const auto texture = Texture::FromColor(Color::White());
    const auto material = Shared<Material>::Make();
    material->SetTexture(texture);
    MeshRenderer& box = MakeBox();
    box.SetMaterial(material);
    Draw();
    texture.Destroy();
    EXPECT_FALSE(texture);
    EXPECT_FALSE(material->GetTexture());
    EXPECT_THROW(texture->Width(), GoneError);
    EXPECT_TRUE(texture == nullptr);
    ASSERT_EQ(Draw().All<draw::Remove>().size(), 1u);
    EXPECT_TRUE(display.All<draw::Remove>().at(0).inUse);

    material.Destroy();
    EXPECT_FALSE(box.SharedMaterial());
    EXPECT_FALSE(box.OwnMaterial());
}

TEST_F(GraphicsTest, ARendererGetsItsOwnMaterialOnFirstAccess) {
    const auto oak = Shared<Material>::Make();
    oak->name = "Oak";
    MeshRenderer &table = MakeBox(), &chair = MakeBox();
    table.SetMaterial(oak);
    chair.SetMaterial(oak);

    const auto own = table.OwnMaterial();
    EXPECT_EQ(own->name, "Oak (Instance)");
    own->SetColor(Color::Black());
    EXPECT_EQ(oak->GetColor(), Color::White());
    EXPECT_TRUE(table.SharedMaterial() == own);
    EXPECT_TRUE(table.OwnMaterial() == own);
    EXPECT_TRUE(chair.SharedMaterial() == oak);

    auto& copy = *Scene::Copy(table.Owner()).Get<MeshRenderer>();
    EXPECT_FALSE(copy.OwnMaterial() == own) << "a copied object must not paint its original";
    EXPECT_EQ(copy.OwnMaterial()->name, "Oak (Instance)");
}

TEST_F(GraphicsTest, BlendModesSetAndFollowTheShadersProperties) {
    struct Case {
        BlendMode mode;
        float source, destination, writesDepth;
        int order;
        const char* keyword;
    };
    const auto material = Shared<Material>::Make();
    for (const Case& one : {Case{BlendMode::Fade, 5, 10, 0, 3000, "_ALPHABLEND_ON"},
                            Case{BlendMode::Cutout, 1, 0, 1, 2450, "_ALPHATEST_ON"},
                            Case{BlendMode::Transparent, 1, 10, 0, 3000, "_ALPHAPREMULTIPLY_ON"},
                            Case{BlendMode::Opaque, 1, 0, 1, -1, ""}}) {
        material->SetBlendMode(one.mode);
        EXPECT_EQ(material->GetNumber("_SrcBlend"), one.source);
        EXPECT_EQ(material->GetNumber("_DstBlend"), one.destination);
        EXPECT_EQ(material->GetNumber("_ZWrite"), one.writesDepth);
        EXPECT_EQ(material->DrawOrder(), one.order);
        for (const std::string keyword : {"_ALPHATEST_ON", "_ALPHABLEND_ON", "_ALPHAPREMULTIPLY_ON"}) {
            EXPECT_EQ(material->HasKeyword(keyword), one.keyword == keyword) << keyword;
        }
        EXPECT_EQ(material->GetBlendMode(), one.mode);
    }
    material->SetNumber(5, "_SrcBlend");
    material->SetNumber(10, "_DstBlend");
    EXPECT_EQ(material->GetBlendMode(), BlendMode::Fade);
}

TEST_F(GraphicsTest, ACameraLeadsFromTheScreenToTheWorldAndBack) {
    auto& camera = Scene::Make<Camera>();
    camera.Pose().SetPosition({1, 2, 3});
    camera.Pose().SetEulerAngles({20, 130, 0});
    camera.Owner().pose.SetLocalScale({2, 2, 2});  // a camera doesn't grow with its object
    camera.SetViewport({0.25f, 0.5f, 0.5f, 0.5f});
    EXPECT_EQ(camera.PixelSize(), (Vector2{800, 450}));
    EXPECT_EQ(Camera::Main(), &camera);

    const auto check = [&](const char* what) {
        for (const Vector2 point : {Vector2{400, 450}, {800, 675}, {1100, 500}}) {
            const Ray ray = camera.ScreenPointToRay(point);
            const Vector3 seen = camera.ScreenToWorld(point, 4);
            EXPECT_LT(Vector3::Cross(seen - ray.origin, ray.direction).Length(), 1e-3f) << what;
            const Vector3 back = camera.WorldToScreen(seen);
            EXPECT_NEAR(back.x, point.x, 0.05f) << what;
            EXPECT_NEAR(back.y, point.y, 0.05f) << what;
            EXPECT_NEAR(back.z, 4, 1e-3f) << what;
            EXPECT_TRUE(camera.Sees(Bounds::Around(seen, {0.01f, 0.01f, 0.01f}))) << what;
        }
        const Vector3 behind = camera.Pose().Position() - camera.Pose().Forward() * 4;
        EXPECT_LT(camera.WorldToScreen(behind).z, 0) << what;
        EXPECT_FALSE(camera.Sees(Bounds::Around(behind, Vector3::One()))) << what;
    };
    check("perspective");
    camera.SetOrthographic(true);
    check("orthographic");
    // The middle of the upper edge lies half the height above the middle.
    const Vector3 up = camera.ScreenToWorld({800, 900}, 4) - camera.ScreenToWorld({800, 675}, 4);
    EXPECT_EQ(up, camera.Pose().Up() * camera.OrthographicSize());
}

TEST_F(GraphicsTest, AnExplicitProjectionEndsWhenTheOrdinarySettingsAreUsed) {
    auto& camera = Scene::Make<Camera>();
    const Matrix4 ordinary = camera.Projection();
    const Matrix4 odd = Matrix4::Perspective(10, 3, 1, 2);
    using Step = void (*)(Camera&);
    for (const Step step : {Step([](Camera& one) { one.ResetProjection(); }),
                            Step([](Camera& one) { one.SetOrthographic(false); }),
                            Step([](Camera& one) { one.SetOrthographicSize(one.OrthographicSize()); }),
                            Step([](Camera& one) { one.SetFieldOfView(one.FieldOfView()); })}) {
        camera.SetProjection(odd);
        EXPECT_EQ(camera.Projection(), odd);
        EXPECT_EQ(Draw().All<draw::Camera>().at(0).projection, odd);
        step(camera);
        EXPECT_EQ(camera.Projection(), ordinary);
    }
    camera.SetPhysical(true);
    camera.SetFocalLength(12);
    EXPECT_NEAR(camera.FieldOfView(), 90, 1e-3f) << "half of a 24 mm sensor, 12 mm behind the lens";
}

TEST_F(GraphicsTest, ACameraFollowsTheScreensShape) {
    Scene::Make<Camera>();
    Draw();
    display.size = {900, 1600};
    EXPECT_EQ(Draw().All<draw::Camera>().size(), 1u);
    EXPECT_EQ(Draw().All<draw::Camera>().size(), 0u);
}

TEST_F(GraphicsTest, ACameraIsHeldUprightForAHighPicture) {
    auto& camera = Scene::Make<Camera>();
    camera.SetPhysical(true);
    camera.SetFocalLength(12);
    for (const auto& [size, height] :
         {std::pair{Vector2{1600, 900}, 24.0f}, {{900, 900}, 24}, {{900, 1080}, 28.8f}, {{900, 2000}, 36}}) {
        display.size = size;
        EXPECT_NEAR(std::tan(camera.FieldOfView() * RADIANS / 2) * 24, height, 1e-3f);
    }
}

TEST_F(GraphicsTest, ACapturedPictureIsNotSqueezed) {
    auto& camera = Scene::Make<Camera>();
    const Matrix4 onScreen = camera.Projection();
    Draw();
    display.told.clear();
    EXPECT_EQ(camera.Capture(300, 100).width, 300);
    const Matrix4 captured = display.All<draw::Camera>().at(0).projection;
    EXPECT_FLOAT_EQ(captured.m[5] / captured.m[0], 3);
    EXPECT_EQ(camera.Projection(), onScreen);
    EXPECT_THAT(Draw().told, IsEmpty()) << "the screen shows what it did";
}

TEST_F(GraphicsTest, AnOutlineNamesAllThatIsDrawnBelowIt) {
    SceneObject& sofa = Scene::Create("Sofa");
    MeshRenderer& seat = MakeBox(&sofa);
    sofa.Add<Outline>();
    const auto surfaces = [&] {
        const auto told = Draw().All<draw::Outline>().at(0).surfaces;
        const auto* first = reinterpret_cast<const uint32_t*>(uintptr_t{told.high} << 32 | told.low);
        return std::vector<uint32_t>(first, first + told.count);
    };
    EXPECT_THAT(surfaces(), ElementsAre(seat.Number()));
    MeshRenderer& cushion = MakeBox(&sofa);
    EXPECT_THAT(surfaces(), ElementsAre(seat.Number(), cushion.Number()));
}

TEST_F(GraphicsTest, BlocksReachOnlyAGpuThatReadsThem) {
    const auto show = [&] {
        const auto material = Shared<Material>::Make();
        material->SetTexture(Texture::FromBlocks(4, 4, BlockFormat::ETC2_RGB, Bytes(8)));
        Scene::Create("Box").Add<MeshRenderer>(Mesh::Quad(), material);
        return Draw().Codes().at(2);
    };
    EXPECT_EQ(show(), draw::TextureFromPixels::CODE);
    display.formats = 1 << static_cast<int>(BlockFormat::ETC2_RGB);
    EXPECT_EQ(show(), draw::TextureFromBlocks::CODE);
}

}  // namespace
}  // namespace engine
