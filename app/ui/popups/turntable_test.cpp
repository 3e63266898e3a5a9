// Turning a product that is seen from all around.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/interface.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/turntable_animator.h"
#include "engine/ui/build.h"
#include "headless/robot.h"

namespace app {
namespace {

using testing::ElementsAre;

std::vector<engine::Shared<engine::Sprite>> Pictures(int count) {
    std::vector<engine::Shared<engine::Sprite>> pictures;
    for (int i = 0; i < count; ++i) {
        pictures.push_back(
            engine::Shared<engine::Sprite>::Make(engine::Texture::FromColor(engine::Color::White())));
    }
    return pictures;
}

class TurntableTest : public testing::Test {
protected:
    void Open(int count) {
        UIEvents::Trigger_PopupOpen(PopupType::TURNTABLE, "", "", {{}, {}, Pictures(count)});
        application.Seconds(0.3);
    }
    int Shown() const { return engine::Scene::Find<TurntableAnimator>()->Shown(); }
    engine::Slider& Slider() { return *engine::Scene::Find<engine::Slider>(); }

    headless::Application application{MakeInterface};
    headless::Robot user{application};
};

TEST_F(TurntableTest, DragsAndSliderStayInStep) {
    // An even and an odd count, since the slider's range is lopsided for 36 (-18 to 17) and
    // symmetric for 35 (-17 to 17).
    for (const int count : {36, 35}) {
        Open(count);
        user.tool = engine::PointerEvent::Tool::Mouse;
        const auto& picture = *engine::Scene::Find<TurntableAnimator>()->Get<engine::RectTransform>();
        const engine::Vector2 middle = picture.OnScreen().Center();
        // One picture for 25 units, rounded down: 24 turns nothing, 25 goes one back, and -12
        // already goes one on. Each drag counts from where the last one ended.
        const struct {
            float way;
            int turnedBy;
        } drags[] = {{24, 0}, {25, -1}, {-100, 4}, {200, -8}, {200, -8}, {-12, 1}};
        int frame = 0;
        for (const auto& [way, turnedBy] : drags) {
            user.Drag(middle, middle + engine::Vector2{way, 0});
            // With 36 pictures the frames are 0, 35, 3, 31, 23 and 24; adding count keeps the sum
            // from going below zero.
            frame = (frame + turnedBy + count) % count;
            EXPECT_EQ(Shown(), frame) << way;
            // Turns the slider's value back into a frame: at frame 24 of 36 it stands at 12, and
            // (-12 + 36) % 36 is 24.
            EXPECT_EQ((static_cast<int>(-Slider().Value()) + count) % count, frame);
        }
        // The two ends are neighbours in the turn: for 36 pictures, -18 is frame 18 and 17 is
        // frame 19.
        Slider().SetValue(Slider().Min());
        EXPECT_EQ(Shown(), count / 2);
        Slider().SetValue(Slider().Max());
        EXPECT_EQ(Shown(), count / 2 + 1);
        user.Tap("Cerrar");
        application.Frames();
    }
}

TEST_F(TurntableTest, AllOfItIsInSightOnAPhoneThatLiesOnItsSide) {
    application.display.shape = {{844, 390}, {0, 0, 844, 390}, 1};
    application.Frames(2);
    Open(36);
    EXPECT_GT(Slider().Get<engine::RectTransform>()->OnScreen().y, 20);
    EXPECT_GT(engine::Scene::Find<TurntableAnimator>()->Get<engine::RectTransform>()->Size().y, 100);
}

TEST_F(TurntableTest, ShowsThatItTurns) {
    engine::SceneObject& place = engine::build::Element(engine::Canvas::Make("Panel"));
    auto& animator = place.Add<TurntableAnimator>();
    animator.PlayAnimation();
    EXPECT_FALSE(animator.IsPlaying()) << "there is nothing to show";

    animator.SetFrames(Pictures(3));
    animator.PlayAnimation();
    // Still inside the first wait of half a second, when picture 2 already stands there.
    application.Seconds(0.45);
    std::vector<int> seen{animator.Shown()};
    for (int i = 0; i < 60; ++i) {
        application.Frames();
        // Only changes are noted, so picture 2, shown before the wait and again after it, counts
        // once.
        if (animator.Shown() != seen.back()) seen.push_back(animator.Shown());
    }
    // The hint runs from 2 down to -3, and with three pictures -1, -2 and -3 wrap to 2, 1 and 0.
    EXPECT_THAT(seen, ElementsAre(2, 1, 0, 2, 1, 0));
    EXPECT_FALSE(animator.IsPlaying());
}

}  // namespace
}  // namespace app
