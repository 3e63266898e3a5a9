/*
 * Takes the memory guard through one shortage: at the limit, over it, still refusing after memory
 * has become free, and willing again once the popup is answered. A listener on the popup event
 * plays the user and keeps the answer function, so the test decides when the alert closes.
 */
#include "app/catalogue/assets/memory_usage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/settings/graphics_quality.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/popup_answer.h"
#include "headless/application.h"

namespace app {
namespace {

struct Popups : engine::Object {
    std::string opened;
    AnswerTo answer;

    void Open(PopupType, const std::string& title, const std::string&, const Options& options) {
        opened = title + " " + OptionAt<std::string>(options, 0);
        // The answer function is the last option, whether or not a button text precedes it.
        answer = OptionAt<AnswerTo>(options, options.size() - 1);
    }
};

TEST(MemoryUsageTest, RefusesUntilTheAlertHasBeenClosed) {
    headless::Application application;
    HardwareSpecifications::Instance().SystemMemorySize = 4000;
    MemoryUsage& guard = MemoryUsage::Instance();
    // 1600 + 1800 + 200 is 3600, exactly 90 % of 4000.
    application.device.memory = {.allocated = 1600, .reserved = 1800, .reservedUnused = 200};
    EXPECT_TRUE(guard.IsThereAvailableMemory()) << "90 %";
    application.device.memory->allocated = 1640;
    EXPECT_FALSE(guard.IsThereAvailableMemory()) << "91 %";
    // Now 2000 of 4000 is taken, 50 %, so only the remembered refusal can still say "no".
    application.device.memory->allocated = 0;
    EXPECT_FALSE(guard.IsThereAvailableMemory()) << "nobody has seen the alert yet";

    Popups popups;
    UIEvents::OnPopupOpen.Add(&popups, &Popups::Open);
    bool isClosed = false;
    guard.ShowMemoryUsagePopup([&] { isClosed = true; }, true);
    EXPECT_FALSE(guard.IsThereAvailableMemory() || isClosed);
    popups.answer(Answer::YES, "");
    EXPECT_TRUE(guard.IsThereAvailableMemory() && isClosed);
    EXPECT_EQ(popups.opened, "Memoria insuficiente Volver a inicio");

    HardwareSpecifications::Instance().SystemMemorySize = 0;
    application.device.memory->allocated = 1 << 30;
    EXPECT_TRUE(guard.IsThereAvailableMemory()) << "a device that doesn't tell its memory";
}

}  // namespace
}  // namespace app
