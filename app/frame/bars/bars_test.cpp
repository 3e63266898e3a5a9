// The bars around the home, in an application that people have signed in to.
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/location_controller.h"
#include "app/frame/bars/project_title.h"
#include "app/frame/bars/tools_bar_manager.h"
#include "app/home/current_project.h"
#include "app/home/rooms/test_rooms.h"
#include "app/interface.h"
#include "app/net/records/scene_low_json.h"
#include "app/projects/save_and_load_manager.h"
#include "app/selector/test_selector.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/layers.h"
#include "app/view/floor_plan_canvas.h"
#include "app/view/scenery.h"

namespace app {
namespace {

// Drives the bars by taps, raised events and changed display shapes, then reads back what a user
// could see or use. BarsTest begins a new project inside a running application. NewBars makes a
// headless application of its own and puts only scenery and the tools bar into it, and
// BarsOnAPhone gives that a handheld display. The bars take up changes over frames, so time has to
// pass between a change and the check on it. What the bars read while they are being made has to
// be set before Make.
class BarsTest : public SelectorTest {
protected:
    BarsTest() {
        UIEvents::Trigger_PopupKillAll();
        SaveAndLoadManager::Instance().StartNewProject();
        application->Seconds(2);
    }
    // The locale is set before the texts are processed, so that processing already finds the new
    // language. The two frames give the bars time to follow.
    void SpeakEnglish() {
        LocationController::Current()->m_currentLocale = SystemLanguage::English;
        LocationController::Current()->ProcessKnownLocations();
        application->Frames(2);
    }
};

// Bars made after the change of language have not heard the events before it. So the plan is
// imported and a panel opened first: the three names can only be usable if the new bars learn how
// things stand, for instance from FloorPlanCanvas::HasPicture.
TEST_F(BarsTest, NewOnesInAnotherLanguageKnowHowThingsStand) {
    FloorPlanCanvas::Instance()->Import(engine::Texture::FromColor(engine::Color::White()));
    user->Tap("Construir");
    application->Seconds(1);
    SpeakEnglish();
    EXPECT_TRUE(user->CanUse("Images"));
    EXPECT_TRUE(user->CanUse("Show imported floor plan"));
    EXPECT_TRUE(user->CanUse("Close panel"));
}

// The late texts must not show the camera bar during the walk. That "Walk" is there in English
// afterwards proves that the texts did arrive.
TEST_F(BarsTest, TextsThatComeLateDontBringThemBackIntoAWalk) {
    test::Home::Rectangle(0, 0, 6, 4);
    user->Tap("Paseo");
    application->Seconds(2);
    SpeakEnglish();
    EXPECT_FALSE(user->Sees("2D"));
    user->Tap("Salir del paseo");
    application->Seconds(2);
    EXPECT_TRUE(user->CanUse("Walk"));
}

TEST_F(BarsTest, TheMenuOffersTheOtherLanguagesByTheirOwnNames) {
    const auto tap = [this](const char* button) {
        user->Tap(button);
        application->Seconds(1);
    };
    tap("Menú");
    EXPECT_FALSE(user->CanUse("Español"));
    // The menu is not opened again after this tap, so the checks below also need it to stay open
    // and to be filled anew.
    tap("English");
    EXPECT_TRUE(user->CanUse("About"));
    EXPECT_FALSE(user->CanUse("English"));
    auto& settings = ConfigurationInstaller::Instance();
    settings.InstallZelmoraLanguage(*LocationController::Current());
    EXPECT_EQ(settings.GetLanguage(), SystemLanguage::English) << "the next visit begins with it";
    tap("Español");
    EXPECT_TRUE(user->CanUse("Acerca de"));
}

// Of an edition, before anybody has signed in.
class NewBars : public testing::Test {
protected:
    // World and scenery come first, because the camera bar reads the main camera and the floor
    // plan canvas as soon as it is created. The style follows the bars, which have two frames to
    // take it up. Tests to which the colours don't matter pass null.
    void Make(const std::shared_ptr<ApplicationStyle>& style) {
        MakeInterface();
        WorldManager::Instance()->CreateSceneHierarchy();
        MakeScenery();
        bars.Add<ToolsBarManager>();
        ConfigurationInstaller::Instance().SetAppStyle(style);
        ConfigurationInstaller::Instance().SetSettingsDownloaded();
        application.Frames(2);
    }

    // Members are built in the order they are declared, so the application is there before the
    // texts and the canvas, and it outlives the texts.
    headless::Application application;
    LocationController texts{[](auto) {}};
    engine::SceneObject& bars = engine::Canvas::Make("Bars", Layers::BARS);
};

TEST_F(NewBars, CanBeReadWhereTheEditionsTopBarIsDark) {
    // A copy, so that the built-in style keeps its colours.
    auto style = std::make_shared<ApplicationStyle>(*ApplicationStyle::BuiltIn());
    style->navbarColor = "#000000";
    style->navbarButtonsColor = "#FFFFFF";
    Make(style);
    // The three parts add up to 3 for white and 0 for black, so 1.5 is the middle.
    const auto isLight = [](const engine::Color& color) { return color.r + color.g + color.b > 1.5f; };
    for (const auto& text : engine::Scene::Find<ProjectTitle>()->Owner().GetAllBelow<engine::Label>())
        EXPECT_TRUE(isLight(text->GetColor()));
    // The panel bar's ground is made in the theme's white. A dark top bar must not darken it.
    const auto& tools = engine::Scene::Find<PanelBarComponent>()->Owner();
    EXPECT_TRUE(isLight(tools.GetBelow<engine::Image>()->GetColor())) << "what stands on it stays dark";
}

TEST_F(NewBars, HaveRoomForLongNames) {
    // BAR_12 is the key of the catalogue's button. The text has to be known before Make, since the
    // bar asks for its names on creation.
    texts.ProcessCurrentLocations("id,english\nBAR_12,Accommodation\n");
    Make(nullptr);
    const auto labels = engine::Scene::Find<PanelBarComponent>()->Owner().GetAllBelow<engine::Label>();
    const auto name = std::find_if(labels.begin(), labels.end(),
                                   [](const auto& label) { return label->Text() == "Accommodation"; });
    // Stops the test when there is no such label, because the next line reads through the
    // iterator.
    ASSERT_NE(name, labels.end());
    // The bar is 72 wide with a padding of 4 on either side, which leaves 64 for a word.
    EXPECT_LE(application.display.MeasureText((*name)->Text(), (*name)->Style(), 0).x, 64);
}

TEST_F(NewBars, StayWithinASmallTabletWhateverAProjectIsCalled) {
    application.device.isHandheld = true;
    application.display.shape = {{620, 800}, {0, 0, 620, 800}, 1};
    // The name is far longer than a bar of 620 can show, and is set before the bars are made.
    CurrentProject::Instance()._sceneLowJSon = std::make_shared<SceneLowJSon>();
    CurrentProject::Instance()._sceneLowJSon->name =
        "The attic with a terrace, two bedrooms and a large kitchen";
    Make(nullptr);
    for (const bool hasPanel : {false, true}) {
        UIEvents::Trigger_PanelShown(PanelContainer::SIDE, hasPanel ? PanelType::ASSETS : PanelType::NONE);
        application.Frames(3);
        // One check for both rounds: without a panel the camera bar has to be there, and with one
        // it has to be gone.
        EXPECT_EQ(engine::Scene::Find<CameraBarComponent>() == nullptr, hasPanel);
        for (const engine::Button* button : bars.GetAllBelow<engine::Button>()) {
            const engine::Rect place = button->Get<engine::RectTransform>()->OnScreen();
            EXPECT_TRUE(place.Left() >= 0 && place.Right() <= 620) << button->Name() << ' ' << place.Right();
        }
    }
}

class BarsOnAPhone : public NewBars {
protected:
    BarsOnAPhone() {
        // Set before Make, as the bars ask for the platform while they are made, and some of their
        // buttons are never added on a phone.
        phone.device.isHandheld = true;
        phone.display.shape = {{844, 390}, {0, 0, 844, 390}, 1};
        Make(nullptr);
    }

    // Another name for the inherited application, not a second one.
    headless::Application& phone = application;
};

TEST_F(BarsOnAPhone, HaveNoToolsOnTopOfEachOther) {
    for (const float height : {390.0f, 220.0f, 160.0f, 390.0f}) {  // the keyboard takes the rest
        phone.display.shape = {{844, height}, {0, 0, 844, height}, 1};
        phone.Frames(3);
        const auto icons = engine::Scene::Find<PanelBarComponent>()->Owner().GetAllBelow<engine::Icon>();
        // Five are the entries of the panel bar, which has no button to open and close on a phone.
        // Icons need 128 below the top bar: a height of 220 must leave that much and 160 must not.
        // The last round, at 390 again, shows that they come back.
        EXPECT_EQ(icons.size(), height > 200 ? 5u : 0u);
        for (size_t i = 1; i < icons.size(); ++i) {
            const engine::Rect above = icons[i - 1]->Element().OnScreen();
            // Heights grow upwards on the screen, so the top of each icon may at most touch the
            // bottom of the one before it. With no icons the loop never runs.
            EXPECT_LE(icons[i]->Element().OnScreen().Top(), above.Bottom()) << height;
        }
    }
}

TEST_F(BarsOnAPhone, StandClearOfItsNotchWhicheverWayItIsHeld) {
    // The second part is the safe area, as left, bottom, width and height. Upright it ends at 34 +
    // 763 = 797 of 844, which leaves 47 at the top; on its side the same 47 are missing left and
    // right. The third shape has no such margins.
    const engine::ScreenShape ways[] = {{{390, 844}, {0, 34, 390, 763}, 3},
                                        {{844, 390}, {47, 21, 750, 369}, 3},
                                        {{390, 844}, {0, 0, 390, 844}, 3}};
    for (const engine::ScreenShape& shape : ways) {
        phone.display.shape = shape;
        phone.Frames(2);
        const auto buttons = bars.GetAllBelow<engine::Button>();
        // Without this, a bar that lost its buttons would pass the loop below.
        EXPECT_GT(buttons.size(), 10u);
        for (const engine::Button* button : buttons) {
            const engine::Rect place = button->Get<engine::RectTransform>()->OnScreen();
            EXPECT_TRUE(place.Left() >= shape.safeArea.Left() && place.Right() <= shape.safeArea.Right() &&
                        place.Bottom() >= shape.safeArea.Bottom() && place.Top() <= shape.safeArea.Top())
                << shape.size.x << ": " << place.x << ' ' << place.y;
        }
    }
}

}  // namespace
}  // namespace app
