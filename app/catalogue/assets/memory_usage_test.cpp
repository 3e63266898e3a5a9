#include "app/catalogue/assets/memory_usage.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/settings/graphics_quality.h"
#include "app/ui/popups/popup_events.h"
#include "headless/application.h"

namespace app {
namespace {

struct Popups : engine::Object {
    std::vector<std::string> log;
    void Open(PopupType type, const std::string& title, const std::string&, const Options& options) {
        EXPECT_EQ(type, PopupType::MEMORY_ALERT);
        log.push_back(title + " " + OptionAt<std::string>(options, 0, "-"));
    }
    void Kill(PopupType) { log.push_back("closed"); }
};

TEST(MemoryUsageTest, RefusesUntilTheAlertHasBeenClosed) {
    headless::Application application;
    HardwareSpecifications::Instance().SystemMemorySize = 4000;
    MemoryUsage& guard = MemoryUsage::Instance();
    application.device.memory = {.allocated = 1600, .reserved = 1800, .reservedUnused = 200};
    EXPECT_TRUE(guard.IsThereAvailableMemory()) << "90 %";
    application.device.memory->allocated = 1640;
    EXPECT_FALSE(guard.IsThereAvailableMemory()) << "91 %";
    application.device.memory->allocated = 0;
    EXPECT_FALSE(guard.IsThereAvailableMemory()) << "nobody has seen the alert yet";

    Popups popups;
    UIEvents::OnPopupOpen.Add(&popups, &Popups::Open);
    UIEvents::OnPopupKill.Add(&popups, &Popups::Kill);
    bool isClosed = false;
    guard.ShowMemoryUsagePopup([&] { isClosed = true; }, true);
    EXPECT_FALSE(guard.IsThereAvailableMemory() || isClosed);
    UIEvents::Trigger_PopupOK();
    UIEvents::Trigger_PopupOK();  // somebody else's
    EXPECT_TRUE(guard.IsThereAvailableMemory() && isClosed);
    EXPECT_THAT(popups.log,
                testing::ElementsAre("Se está alcanzando el máximo de memoria Volver a inicio", "closed"));

    HardwareSpecifications::Instance().SystemMemorySize = 0;
    application.device.memory->allocated = 1 << 30;
    EXPECT_TRUE(guard.IsThereAvailableMemory()) << "a device that doesn't tell its memory";
}

}  // namespace
}  // namespace app
