/*
 * Runs the interface without a screen, raises the loading and network events by hand and checks
 * which texts a user would then see. The percentages follow from finished tasks plus the progress
 * of the current one, divided by all tasks. The last two tests concern the hint bubble, which uses
 * the same fixture. Times are chosen just short of or just beyond the limits in the code under
 * test.
 */
#include "app/ui/loading.h"

#include <gtest/gtest.h>

#include "app/core/texts/location_controller.h"
#include "app/interface.h"
#include "app/net/connection_control_management.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/hint_popup_controller.h"
#include "engine/input/input.h"
#include "headless/robot.h"

namespace app {
namespace {

class LoadingTest : public testing::Test {
protected:
    // Counts how often completion is announced, since it may come more than once for one overlay.
    LoadingTest() {
        NetworkEvents::OnLoadComplete.Add(&listener, [this] { ++completed; });
    }

    // Lets frames pass first, so that what an event has changed is there to be seen. A part of a
    // text is enough: "%" stands for the overlay at any progress.
    bool Shows(const std::string& text) {
        application.Frames();
        return user.Sees(text);
    }

    headless::Application application{MakeInterface};
    headless::Robot user{application};
    engine::Object listener;
    int completed = 0;
};

TEST_F(LoadingTest, TasksShareTheBar) {
    NetworkEvents::Trigger_LoadProgress(1);
    EXPECT_FALSE(Shows("%")) << "nobody has shown it";
    UIEvents::Trigger_ShowLoading(3, 0.8f, true);
    // The total stays 3, so half of the first task is 0.5 / 3, or 17%. Had the task counted, it
    // would be 13%.
    NetworkEvents::Trigger_LoadAddTask();  // locked
    NetworkEvents::Trigger_LoadProgress(0.5f);
    EXPECT_TRUE(Shows("17%"));
    EXPECT_EQ(completed, 0);
    // The current task goes from 1 to 2 and then to 3; only the second step reaches the total and
    // announces completion.
    NetworkEvents::Trigger_LoadUpdateTasks();
    NetworkEvents::Trigger_LoadUpdateTasks();
    EXPECT_EQ(completed, 1);
    // (2 + 1) / 3 is the whole, and progress in the last task announces completion once more.
    NetworkEvents::Trigger_LoadProgress(1);
    EXPECT_TRUE(Shows("100%"));
    EXPECT_EQ(completed, 2);
    // More tasks may end than were ever announced.
    NetworkEvents::Trigger_LoadUpdateTasks();
    // The current task is now 4, so (3 + 1) / 3 would be 133%; it is cut to 100%.
    NetworkEvents::Trigger_LoadProgress(1);
    EXPECT_TRUE(Shows("100%"));
}

// The first task stays the current one throughout, so the progress given here is simply divided by
// the total.
TEST_F(LoadingTest, NeverGoesBackAndIsNotDoneWhileTasksMayBeAdded) {
    const auto shows = [this](float progress, const char* percent) {
        NetworkEvents::Trigger_LoadProgress(progress);
        EXPECT_TRUE(Shows(percent)) << progress;
    };
    UIEvents::Trigger_ShowLoading(10, 0.8f, false);
    shows(3, "30%");
    // The total becomes 15. Progress 3 would now be 20%, but the 30% reached before stays; 6 gives
    // 40%, and 15 stops at 99% because the overlay isn't locked.
    for (int i = 0; i < 5; ++i) NetworkEvents::Trigger_LoadAddTask();
    shows(3, "30%");
    shows(6, "40%");
    shows(15, "99%");
    // Showing it again starts from nothing: the five added tasks are gone, and 2 of 10 is less
    // than what was shown before.
    UIEvents::Trigger_ShowLoading(10, 0.8f, true);
    shows(2, "20%");
}

TEST_F(LoadingTest, DoesNotFlickerForOneQuickRequest) {
    // One task on a translucent cover: it blocks at once but stays invisible for a quarter of a
    // second.
    UIEvents::Trigger_ShowLoading(1, 0.8f, true);
    EXPECT_TRUE(Loading::isCovering);
    EXPECT_FALSE(Shows("%"));
    application.engine.Receive(engine::KeyEvent{"Escape", true, false});
    application.Frames();
    EXPECT_FALSE(engine::Input::WasPressed("Escape")) << "a phone's \"back\" would leave the page";
    UIEvents::Trigger_HideLoading();
    // Longer than that wait, so a routine that hiding hadn't stopped would have shown the overlay
    // by now.
    application.Seconds(0.5);
    EXPECT_FALSE(Shows("%"));
    UIEvents::Trigger_ShowLoading(1, 0.8f, true);
    application.Seconds(0.3);
    EXPECT_TRUE(Shows("%"));
}

TEST_F(LoadingTest, SaysSoWhenNothingHasMovedForLong) {
    const char* patience = "Tarda más de lo normal";
    UIEvents::Trigger_ShowLoading(2, 0.8f, true);
    // Each wait of 6 seconds is below the limit of 8, but both together are above it: only the
    // restart on progress keeps the message away.
    for (const float progress : {0.2f, 0.4f}) {
        application.Seconds(6);
        EXPECT_FALSE(Shows(patience)) << progress;
        NetworkEvents::Trigger_LoadProgress(progress);
    }
    application.Seconds(9);
    EXPECT_TRUE(Shows(patience));
    // Still 20%, and an unchanged text doesn't start the waiting anew. The 0.9 below makes it 45%
    // and takes the message away.
    NetworkEvents::Trigger_LoadProgress(0.4f);
    EXPECT_TRUE(Shows(patience)) << "no news";
    NetworkEvents::Trigger_LoadProgress(0.9f);
    EXPECT_FALSE(Shows(patience));
}

TEST_F(LoadingTest, StepsAsideForAnAlertAboutTheConnection) {
    UIEvents::Trigger_ShowLoading(2, 0.8f, true);
    UIEvents::Trigger_ConnectionPopupOpen();
    EXPECT_FALSE(Shows("%"));
    UIEvents::Trigger_ConnectionPopupClose();
    EXPECT_TRUE(Shows("%"));

    // Hiding also forgets that the overlay had stepped aside, so the end of the alert has nothing
    // to bring back.
    UIEvents::Trigger_ConnectionPopupOpen();
    UIEvents::Trigger_HideLoading();
    UIEvents::Trigger_ConnectionPopupClose();
    EXPECT_FALSE(Shows("%")) << "it was over meanwhile";
}

TEST_F(LoadingTest, NeverHidesTheAlertThatTheUserHasToAnswer) {
    // Here the alert comes first, so the overlay starts out stepped aside and appears only after
    // the answer.
    ConnectionControlManagement::Instance().ShowConnectionErrorPopup(0);
    UIEvents::Trigger_ShowLoading(2, 0.8f, true);
    EXPECT_FALSE(Shows("%"));
    user.Tap("Reintentar");
    EXPECT_TRUE(Shows("%"));
}

TEST_F(LoadingTest, ATimedHintGivesWayToTheOneBeforeIt) {
    LocationController texts([](auto) {});
    texts.ProcessCurrentLocations("id,english\nHINT_00,Draw a line\nHINT_04,Walls cross\nHINT_08,Copied\n");
    HintPopupController& hints = *HintPopupController::Instance();
    hints.ShowHintPopupLocation("HINT_00");
    EXPECT_TRUE(Shows("Draw a line"));

    hints.SetHintPopupLocationTextForALimitedTime("HINT_04", 3);
    application.Seconds(1);
    hints.SetHintPopupLocationTextForALimitedTime("HINT_08", 4);  // dropped
    // 2.9 of the 3 seconds have passed; 0.2 more end the hint. The text before it is back by then,
    // but hidden.
    application.Seconds(1.9);
    EXPECT_TRUE(Shows("Walls cross"));
    application.Seconds(0.2);
    EXPECT_FALSE(user.Sees("Walls cross") || user.Sees("Draw a line"));
    // Zero stands for the usual 2.5 seconds, which 2.4 and then 2.6 enclose.
    hints.SetHintPopupLocationTextForALimitedTime("HINT_08", 0);
    application.Seconds(2.4);
    EXPECT_TRUE(Shows("Copied"));
    application.Seconds(0.2);
    EXPECT_FALSE(Shows("Copied"));
}

TEST_F(LoadingTest, AHintIsClosedInItsOwnLanguage) {
    // Older than the texts, as on a real start.
    HintPopupController& hints = *HintPopupController::Instance();
    // The bubble exists already, so its button can get the English name only when the hint is
    // shown.
    LocationController texts([](auto) {});
    texts.ProcessCurrentLocations("id,english\nHINT_04,Walls cross\nPOP_56,Close\n");
    hints.ShowHintPopupLocation("HINT_04");
    application.Frames(1);
    user.Tap("Close");
    EXPECT_FALSE(Shows("Walls cross"));
}

}  // namespace
}  // namespace app
