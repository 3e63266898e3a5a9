// Restless hands in the demo home: they drag, tap, type nonsense, pull things out of lists and undo.
// Whatever they do, nothing breaks, and the home stays sound.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <cmath>
#include <random>

#include "app/application.h"
#include "app/commands/test_sound_home.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/world_manager.h"
#include "cloud/test_cloud.h"
#include "engine/graphics/camera.h"
#include "engine/ui/input_field.h"
#include "headless/robot.h"

namespace app {
namespace {

using engine::Vector2;
using engine::Vector3;

// Runs the whole application against a local test service, on a screen whose size is the test's
// parameter.
class RandomHands : public testing::TestWithParam<Vector2> {
protected:
    RandomHands() {
        application.network.home = service.address;
        const Vector2 screen = GetParam();
        application.display.shape = {.size = screen, .safeArea = {0, 0, screen.x, screen.y}, .pixelRatio = 1};
        // Collects errors instead of letting them pass by in the log, so the test can tell after
        // which action they appeared.
        engine::Log::sink = [this](engine::LogLevel level, std::string_view line) {
            if (level == engine::LogLevel::Error) errors += std::string(line) + "\n";
        };
    }
    // The sink is shared by the whole program and the one set above refers to this fixture, so it
    // has to be replaced before the fixture is gone.
    ~RandomHands() override { engine::Log::sink = std::move(usualLog); }

    void OpenDemoHome() {
        app::Start();
        ASSERT_TRUE(application.Until([&] { return user.CanUse("Entrar"); }, 30));
        user.Type("E-mail", cloud::Options().demoEmail);
        user.Type("Contraseña", cloud::Options().demoPassword);
        user.Tap("Entrar");
        // Narrow screens have a shorter label: 390 gives "Ejemplos", 1440 the long one.
        const char* examples = GetParam().x < 760 ? "Ejemplos" : "Proyectos de ejemplo";
        ASSERT_TRUE(application.Until([&] { return user.CanUse(examples); }, 30));
        user.Tap(examples);
        ASSERT_TRUE(application.Until([&] { return user.CanUse("Abrir Piso Chamberí"); }, 30));
        user.Tap("Abrir Piso Chamberí");
        ASSERT_TRUE(application.Until([&] { return Home().GetLocationCount() > 5; }, 30));
        application.Seconds(3);
    }
    static const SceneHierarchyIterator& Home() { return *WorldManager::Instance()->hierarchyIterator; }

    // Gives 0 to end - 1. The end must not be 0, as end - 1 would wrap round to the largest
    // size_t.
    size_t Below(size_t end) { return std::uniform_int_distribution<size_t>(0, end - 1)(random); }
    // True once in so many times on average: Once(4) in a quarter of the calls.
    bool Once(size_t in) { return Below(in) == 0; }

    static std::vector<Vector3> Things() {
        std::vector<Vector3> places;
        for (const VertexEntity& corner : Home().GetVertices()) places.push_back(corner.GetPosition());
        for (ObjectEntity& object : Home().GetAllFloorAssets()) places.push_back(object.Pose().Position());
        for (auto& object : Home().GetWallObject3dAssets()) places.push_back(object.Pose().Position());
        return places;
    }
    // Mostly where something stands.
    Vector2 Somewhere() {
        const Vector2 size = GetParam();
        const std::vector<Vector3> things = Things();
        // One factor scales both sides, so these points lie on the screen's diagonal: 500 gives
        // (720, 450) on 1440 x 900.
        if (things.empty() || Once(4)) return size * (static_cast<float>(Below(1000)) / 1000);
        const Vector3 place = engine::Camera::Main()->WorldToScreen(things[Below(things.size())]);
        // Things may lie outside the view, and hands can only reach the screen.
        return {std::clamp(place.x, 0.0f, size.x), std::clamp(place.y, 0.0f, size.y)};
    }

    // None that ends the visit.
    engine::Control* AnyControl() {
        std::vector<engine::Control*> controls;
        for (engine::Control* control : engine::Scene::FindAll<engine::Control>()) {
            const std::string name = control->Name();
            if (name != "Salir" && !name.empty() && user.CanUse(name)) controls.push_back(control);
        }
        return controls.empty() ? nullptr : controls[Below(controls.size())];
    }
    void UseAnyControl() {
        const engine::Control* control = AnyControl();
        if (!control) return;
        const std::string name = control->Name();
        constexpr std::array NONSENSE{"", "0", "-3", "1e30", "nan", "2,5", "3.2.1", "<b>é"};
        // Only input fields can be typed into; everything else is tapped.
        if (dynamic_cast<const engine::InputField*>(control))
            user.Type(name, NONSENSE[Below(NONSENSE.size())]);
        else
            user.Tap(name);
    }
    void PullOutAnyControl() {
        const engine::Control* control = AnyControl();
        if (!control) return;
        // Held for a moment before moving, so that it can count as pulling something out and not
        // as a tap.
        user.Hold(user.PlaceOf(control->Name()), 0.4);
        const Vector2 place = Somewhere();
        for (int i = 0; i < 3; ++i) user.MoveTo(place);
        user.Release();
    }
    // Redoes in one case out of three and undoes in the others.
    void Undo() { user.PressKey(Once(3) ? "Control+y" : "Control+z"); }
    void DoAnything() {
        using enum engine::PointerEvent::Tool;
        user.tool = Once(2) ? Touch : Mouse;
        constexpr std::array KEYS{"Escape", "Delete", "Enter", "Tab"};
        // The cases set the odds: three in ten drag, two each tap the scene or use a control, and
        // pulling out, undoing and pressing a key get one each.
        switch (Below(10)) {
            case 0:
            case 1:
            case 2:
                return user.Drag(Somewhere(), Somewhere());
            case 3:
            case 4:
                return user.TapAt(Somewhere());
            case 5:
            case 6:
                return UseAnyControl();
            case 7:
                return PullOutAnyControl();
            case 8:
                return Undo();
            default:
                return user.PressKey(KEYS[Below(KEYS.size())]);
        }
    }

    cloud::TestCloud service;
    std::string errors;
    // Initialised before the constructor's body replaces the sink, so this is the one to put back.
    decltype(engine::Log::sink) usualLog = engine::Log::sink;
    headless::Application application;
    headless::Robot user{application};
    // The fixed seed repeats the same choices in each run, so a failure "after 37" can be
    // reproduced.
    std::mt19937 random{1};
};

TEST_P(RandomHands, BreakNothing) {
    OpenDemoHome();
    // Stops at the first action that broke something. It also never starts if opening the home
    // failed, because ASSERT_TRUE only leaves OpenDemoHome and not the test.
    for (int i = 0; i < 120 && !HasFailure(); ++i) {
        DoAnything();
        EXPECT_EQ(errors, "") << "after " << i;
        // Catches things flung far away, and also positions that are NaN, since no comparison with
        // NaN holds.
        for (const Vector3 place : Things()) EXPECT_LT(place.Length(), 1000) << "after " << i;
        EXPECT_EQ(test::SoundHome::Faults(), "") << "after " << i;
    }
}

// The names follow the order of the values: index 0 is the wide screen.
INSTANTIATE_TEST_SUITE_P(Of, RandomHands, testing::Values(Vector2{1440, 900}, Vector2{390, 844}),
                         [](const auto& user) { return user.index == 0 ? "Computer" : "Phone"; });

}  // namespace
}  // namespace app
