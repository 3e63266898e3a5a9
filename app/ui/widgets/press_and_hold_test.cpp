// What is carried from a list into the scene.
#include "app/ui/widgets/press_and_hold.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/ui/pointer/scene_pointer.h"
#include "app/view/test_view.h"
#include "engine/ui/build.h"

namespace app {
namespace {

using namespace engine::build;
using engine::PointerEvent;
using engine::Vector2;

struct Carrier : PointerUser {
    std::string happened;
    bool TakesPress() override { return false; }
    void StartDrag() override { happened += "taken "; }
    void EndDrag() override { happened += "placed"; }
    void CancelDrag() override { happened += "given up"; }
};

class Carrying : public testing::Test, public TestView {
protected:
    static constexpr Vector2 IN_SCENE{600, 300};

    Carrying() {
        ScenePointer::Instance();
        Piece list =
            Scroll(Element(engine::Canvas::Make("List", 1)).Width(200).Height(300).Pin(engine::Align::Left));
        scroll = list;
        for (int i = 0; i < 10; ++i) {
            Piece tile =
                EmptyButton(Inside(list), {}, "Tile").Size(200, 100).Called("Sofa " + std::to_string(i));
            tile.Get<engine::Button>().onClick.Add(&tile.Get<engine::Button>(), [this] { ++clicks; });
            auto& hold = tile.Add<PressAndHold>();
            hold.onTake.Add(&hold, [this] { ScenePointer::Instance()->TakeFromInterface(carrier); });
        }
        application.Frames(2);
    }

    Carrier carrier;
    engine::Ref<engine::ScrollView> scroll;
    int clicks = 0;
};

TEST_F(Carrying, AFingerHoldsATileAndAMouseDragsIt) {
    const Vector2 tile = user.PlaceOf("Sofa 1");
    const struct {
        const char* name;
        PointerEvent::Tool tool;
        double held;  // before it moves
        Vector2 to;
        double rest;  // there
        const char* happened;
        bool scrolls;
    } cases[] = {
        {"held into the scene", PointerEvent::Tool::Touch, 0.35, IN_SCENE, 0, "taken placed", false},
        {"held and let go", PointerEvent::Tool::Touch, 0.35, tile, 0, "taken given up", false},
        {"moved at once", PointerEvent::Tool::Touch, 0.1, tile + Vector2{0, 90}, 0.4, "", true},
        {"tapped", PointerEvent::Tool::Touch, 0.1, tile, 0, "", false},
        {"dragged out", PointerEvent::Tool::Mouse, 0, IN_SCENE, 0, "taken placed", false},
        {"dragged within", PointerEvent::Tool::Mouse, 0, tile + Vector2{0, 90}, 0, "taken given up", false},
    };
    for (const auto& one : cases) {
        SCOPED_TRACE(one.name);
        carrier.happened.clear();
        scroll->Stop();
        scroll->SetOffset({});
        application.Frames(2);
        const auto camera = manager.Pose().Position();
        user.tool = one.tool;
        user.Hold(tile, one.held);
        for (int i = 1; i <= 5; ++i) user.MoveTo(Vector2::Lerp(tile, one.to, static_cast<float>(i) / 5));
        application.Seconds(one.rest);
        user.Release();
        EXPECT_EQ(carrier.happened, one.happened);
        EXPECT_EQ(scroll->Offset().y > 0, one.scrolls);
        EXPECT_EQ(clicks, std::string(one.name) == "tapped" ? 1 : 0);
        clicks = 0;
        EXPECT_EQ(manager.Pose().Position(), camera) << "the camera stands still";
    }
}

}  // namespace
}  // namespace app
