/*
 * Runs the gallery browser against a made-up permission system inside a headless application,
 * whose device hands back a prepared file. Pick makes the same two calls in the same order as the
 * real service, and counts the answers. A robot taps the alert's buttons, so the whole path from
 * permission to answer is covered.
 */
#include "app/ui/files/mobile_image_file_browser.h"

#include <gtest/gtest.h>

#include "app/interface.h"
#include "headless/robot.h"

namespace app {
namespace {

// The test sets permission, which Check reports, and answer, which the next Request turns into the
// permission.
struct TestSystem {
    GalleryPermission permission = GalleryPermission::ShouldAsk, answer = GalleryPermission::ShouldAsk;
    int requests = 0, settingsOpened = 0;
};

class TestAccess final : public GalleryAccess {
public:
    explicit TestAccess(TestSystem& system) : system(system) {}
    GalleryPermission Check() override { return system.permission; }
    GalleryPermission Request() override {
        ++system.requests;
        return system.permission = system.answer;
    }
    void OpenSettings() override { ++system.settingsOpened; }

private:
    TestSystem& system;
};

class GalleryTest : public testing::Test {
protected:
    void Pick(const std::string& name) {
        // The content is a real PNG whatever the name says, so a refusal can come from the name
        // alone.
        application.device.nextPick = {
            {name, engine::Texture::FromColor(engine::Color::White())->EncodePng()}};
        browser.InitialiseCommunication();
        browser.GetMediaFromFileBrowser([this](const engine::Shared<engine::Texture>& image) {
            ++answers;
            hasImage = image != nullptr;
        });
        application.Seconds(0.2);
    }

    headless::Application application{MakeInterface};
    headless::Robot user{application};
    // Declared before the browser, whose access keeps a reference to it.
    TestSystem system;
    MobileImageFileBrowser browser{std::make_unique<TestAccess>(system)};
    int answers = 0;
    bool hasImage = false;
};

TEST_F(GalleryTest, GivesPicturesAlone) {
    system.permission = GalleryPermission::Granted;
    Pick("foto.JPEG");
    EXPECT_TRUE(hasImage);
    Pick("foto.gif");
    EXPECT_FALSE(hasImage);
    EXPECT_EQ(answers, 2);
}

TEST_F(GalleryTest, TheSystemAsksFirstAndLaterAnAlertExplainsWhy) {
    // The answer is still ShouldAsk, so this request grants nothing and no image is picked.
    Pick("foto.png");
    EXPECT_EQ(system.requests, 1);
    EXPECT_FALSE(user.Sees("tus imágenes"));

    system.answer = GalleryPermission::Granted;
    // The second time the alert comes first; the pick waits until "Aceptar" leads to request
    // number 2, which is granted.
    Pick("foto.png");
    EXPECT_EQ(answers, 0);
    user.Tap("Aceptar");
    application.Frames(2);
    EXPECT_EQ(system.requests, 2);
    EXPECT_TRUE(answers == 1 && hasImage) << "what was asked for goes on";
}

TEST_F(GalleryTest, ARefusalLeadsToTheSettings) {
    system.permission = GalleryPermission::Denied;
    Pick("foto.png");
    user.Tap("Ir a configuración");
    EXPECT_EQ(system.settingsOpened, 1);
    // Replaces the callback that the first pick left waiting, so cancelling gives one answer, not
    // two.
    Pick("foto.png");
    user.Tap("Cancelar");
    EXPECT_TRUE(answers == 1 && !hasImage);
}

}  // namespace
}  // namespace app
