/*
 * Drives the render panel through taps and visible texts, against answers that stand in for the
 * service. One fixture starts the application for the client whose pictures cost credits and
 * checks when the order button can be used; the other uses the ordinary setup for navigation,
 * remembered choices, orders on their way and the picture's frame. Since answers arrive over time,
 * the tests let frames or seconds pass before they look.
 */
#include "app/render/panel/panel_render.h"

#include <gtest/gtest.h>

#include "app/core/settings/configuration_settings.h"
#include "app/home/current_project.h"
#include "app/home/rooms/test_rooms.h"
#include "app/interface.h"
#include "app/net/records/render_state.h"
#include "app/net/records/scene_low_json.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"
#include "app/render/panel/render_reticule_controller.h"
#include "app/render/render_events.h"
#include "app/render/scene_data_builder.h"
#include "app/selector/test_selector.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/free_view.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/pan_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"

namespace app {
namespace {

using engine::HttpAnswer;
using engine::HttpRequest;
using engine::Vector3;

// The defaults are level 150 and 1280x720 for flat pictures. Level 50 and 1920x1080 are therefore
// choices that a test can tell from the defaults. A 360° image has a single size and a single
// level.
constexpr const char* CONFIG =
    R"({"sl": {"defaultValue": "150", "values": ["50", "150"], "defaultValue360": "50",
    "values360": ["50"]}, "resolutions": {"defaultValue": "1280x720", "values": ["720x720", "1280x720", "1920x1080"],
    "defaultValue360": "4096x2048", "values360": ["4096x2048"]}})";

// --- Where pictures cost credits ---

class CreditsTest : public testing::Test {
protected:
    CreditsTest() {
        ConnectionControlManagement::Instance().SetRequestQueue(queue);
        application.network.intercept = [this](const HttpRequest& request) -> std::optional<HttpAnswer> {
            // The first key that is part of the address gives the answer, with status 200. A
            // request that matches none gets a default HttpAnswer, so a test makes a service fail
            // by taking its key out of the map.
            for (const auto& [part, answer] : answers) {
                if (request.url.find(part) != std::string::npos) return TestNetwork::Answer(200, answer);
            }
            return HttpAnswer();
        };
    }
    // The client has to be set before MakeInterface, because the options ask for it as they are
    // built. The rest of the built-in settings stays as it is.
    static void StartMurvale() {
        ConfigurationSettings built = CustomZelmoraSettings::Instance().GetValue();
        built.zelmoraSettings.clientLocalSetting.CLIENT_NAME = ClientIdType::Murvale;
        CustomZelmoraSettings::Instance().SetValue(built);
        MakeInterface();
        engine::Scene::Make<WebApi>();
    }
    void OpenOptions() {
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::RENDER, {});
        application.Frames(5);
        user.Tap("Imagen realista");
        application.Frames(5);
    }

    // The order of these members counts: the answers and the queue are made before the application
    // and outlive it, so requests that are still under way when it ends find both. The robot comes
    // last, as it needs the application.
    std::map<std::string, std::string> answers{
        {"renderConfig", CONFIG},
        {"resolutionCredits",
         R"({"instagramPostCost": 1, "midResolutionCost": 2, "highResolutionCost": 5, "buyCreditsURL": "https://a/"})"},
        {"checkCloudCredits", R"({"Data": {"quantity": 3}})"}};
    RequestQueue queue{10, [](RequestQueue::Task task) { engine::Routines::Start(std::move(task)); }};
    headless::Application application{StartMurvale};
    headless::Robot user{application};
};

TEST_F(CreditsTest, ASizeCanBeOrderedWhenThereAreCreditsForIt) {
    // There are 3 credits: enough for the default size, too few for 1920x1080 at 5, and enough
    // again for the square one at 1. The button has to follow each tap without a new request for
    // the balance.
    OpenOptions();
    EXPECT_TRUE(user.Sees("Créditos disponibles:  3"));
    EXPECT_FALSE(user.Sees("SL: "));
    EXPECT_FALSE(user.Sees("calidad")) << "it can't be chosen";
    EXPECT_TRUE(user.CanUse("Crear imagen"));
    user.Tap("1920x1080\nFull HD\n\n( 5 créditos)");
    EXPECT_FALSE(user.CanUse("Crear imagen"));
    user.Tap("Instagram Post\n1:1\n\n( 1 crédito)");
    EXPECT_TRUE(user.CanUse("Crear imagen"));
    user.Tap("Comprar créditos");
    EXPECT_EQ(application.device.opened.size(), 1u);
}

// The prices are known by then.
TEST_F(CreditsTest, WhoeverComesBackWithTooFewCreditsCanBuySome) {
    // One credit against a price of 5. The options are opened a second time here, for another kind
    // of picture, so labels and the button to buy must appear on a newly built component as well.
    answers["checkCloudCredits"] = R"({"Data": {"quantity": 1}})";
    OpenOptions();
    user.Tap("Volver");
    user.Tap("Imagen 360°");
    application.Frames(5);
    EXPECT_TRUE(user.Sees("4096x2048\n\n( 5 créditos)")) << "what the service takes";
    EXPECT_FALSE(user.CanUse("Crear imagen"));
    user.Tap("Comprar créditos");
    EXPECT_EQ(application.device.opened.size(), 1u);
}

TEST_F(CreditsTest, NobodyOrdersWithoutKnowingTheirCredits) {
    // Without its key the balance gets no usable answer. The text first shows the value the
    // component starts with, and the one for a failed answer once the service has been given up
    // on.
    answers.erase("checkCloudCredits");
    OpenOptions();
    EXPECT_TRUE(user.Sees("Conn.Error"));
    application.Seconds(5);
    EXPECT_TRUE(user.Sees("Serv.Error"));
    EXPECT_FALSE(user.CanUse("Crear imagen"));
}

TEST_F(CreditsTest, NobodyOrdersBeforeThePriceIsThere) {
    // Taken out rather than copied, so that the request for prices fails until the same entry is
    // put back. The balance of 3 arrives in the meantime and must not be enough to switch the
    // button on.
    auto prices = answers.extract("resolutionCredits");
    OpenOptions();
    EXPECT_TRUE(user.Sees("Créditos disponibles:  3"));
    EXPECT_FALSE(user.CanUse("Crear imagen"));
    answers.insert(std::move(prices));
    application.Seconds(3);  // it is asked for again
    EXPECT_TRUE(user.CanUse("Crear imagen"));
}

// --- Everywhere else ---

class RenderPanelTest : public SelectorTest {
protected:
    RenderPanelTest() {
        // Has to be there before the panel opens, as the panel asks for the configuration while it
        // is built and adds the buttons for pictures from it.
        Answer("appConfig/renderConfig", 200, CONFIG);
        UIEvents::Trigger_PopupKillAll();
        SaveAndLoadManager::Instance().StartNewProject();
        test::Home::Rectangle(0, 0, 4, 3);
        application->Seconds(2);
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::RENDER, {});
        application->Seconds(1);
    }
};

TEST_F(RenderPanelTest, LeadsFromTheKindOfPictureToItsNameAndBack) {
    user->Tap("Imagen 360°");
    EXPECT_TRUE(user->Sees("colócate en el centro de la habitación"));
    EXPECT_FALSE(user->Sees("Captura"));
    user->Tap("Volver");
    user->Tap("Imagen realista");
    user->Tap("SL: 50");
    user->Tap("Crear imagen");
    user->Frames(2);
    EXPECT_TRUE(user->CanUse("Nombre del proyecto"));
    // Giving up on the name is not an order, so the options stay open and can be used again,
    // instead of going back a level.
    user->PressKey("Escape");
    user->Frames(2);
    EXPECT_TRUE(user->CanUse("Crear imagen"));
    user->Tap("Cerrar");
    EXPECT_FALSE(FreeView::Axis() == FreeView::OnScreen().Center());
}

TEST_F(RenderPanelTest, KeepsWhatIsChosenWhilePeopleLookForTheBestView) {
    // Goes by the name of the toggle, which is the bare size or "SL: " with the level, just as
    // AddToggle gets it. It looks at every toggle in the scene, not just those of the panel.
    const auto isChosen = [](const char* name) {
        const auto toggles = engine::Scene::FindAll<engine::Toggle>();
        return std::any_of(toggles.begin(), toggles.end(),
                           [name](const auto* one) { return one->IsOn() && one->Name() == name; });
    };
    user->Tap("Imagen realista");
    user->Tap("1920x1080");
    user->Tap("SL: 50");
    for (const char* view : {"3D", "Paseo"}) {
        user->Tap(view);
        application->Seconds(2);
        EXPECT_TRUE(isChosen("1920x1080") && isChosen("SL: 50") && user->CanUse("Crear imagen")) << view;
    }
    // Until here the same toggles could have kept their state. Closing the panel and opening it
    // again builds new ones, so the choice can now come only from what was remembered.
    user->Tap("Cerrar");
    application->Seconds(1);
    user->Tap("Imágenes");
    application->Seconds(1);
    user->Tap("Imagen realista");
    EXPECT_TRUE(isChosen("1920x1080") && isChosen("SL: 50"));
}

TEST_F(RenderPanelTest, AnOrderShowsAtOnceAndIsntMadeTwiceWhileItIsOnItsWay) {
    // Starts at the overview and goes as far as the tap on the order button. Without a quality it
    // keeps the one that the options start with.
    const auto press = [this](const char* kind, const std::string& quality = "") {
        user->Tap(kind);
        if (!quality.empty()) user->Tap(quality);
        user->Tap("Crear imagen");
        user->Frames(2);
    };
    // The failed attempts keep the order on its way long enough for the steps below, and in the
    // end lead to the rejection.
    Answer("POST jobs", 500);  // tried again after a while
    press("Imagen realista");
    user->Type("Nombre del proyecto", "Piso");
    user->Type("Nombre de la imagen realista", "Salon");
    user->Tap("Aceptar");
    WaitFor([this] { return user->Sees("Empezando"); });
    // Same place, size and level as the order on its way, so no name is asked for. The panel still
    // goes back to the overview, where the next press begins.
    press("Imagen realista");
    EXPECT_FALSE(user->CanUse("Nombre"));
    EXPECT_TRUE(user->Sees("Empezando"));
    // The kind and the sampling level are both part of what is compared, so a change in either one
    // makes it a new picture that needs a name.
    for (const auto& [kind, quality] :
         {std::pair("Imagen 360°", ""), std::pair("Imagen realista", "SL: 50")}) {
        press(kind, quality);
        EXPECT_TRUE(user->CanUse("Nombre")) << "that is another picture: " << kind << quality;
        user->PressKey("Escape");
        user->Tap("Volver");
    }

    // Once the service has refused, the order must leave the queue, or the user could never try
    // again.
    WaitFor([this] { return user->Sees("no ha aceptado tu imagen"); });
    UIEvents::Trigger_PopupKillAll();
    user->Frames(2);
    EXPECT_FALSE(user->Sees("Empezando"));
    press("Imagen realista");
    EXPECT_TRUE(user->CanUse("Nombre"));
}

// Opening the same home anew would take away what has been changed since it was saved.
TEST_F(RenderPanelTest, PicturesOfTheOpenHomeDontLeadToIt) {
    const auto project = std::make_shared<SceneLowJSon>();
    // The same id as in the record's projectId below: that is what makes the picture one of the
    // open home.
    project->_id = "demo-home";
    CurrentProject::Instance()._sceneLowJSon = project;
    const auto state = std::make_shared<RenderState>();
    state->jobId = "salon-tarde";
    state->endTime = 1;
    const auto record = std::make_shared<RenderButtonJson>();
    record->name = "Salón al atardecer";
    record->jobId = state->jobId;
    record->renderId = "1";
    record->projectId = "demo-home";
    record->userPerformedId = std::to_string(Session::m_userId);
    // Hands the picture to the queue directly, so the test needs no order and no name.
    UIEvents::Trigger_ApplyRender(state, record);
    user->Tap("Ver y descargar Salón al atardecer");
    WaitFor([this] { return user->CanUse("Descargar"); });
    application->Seconds(2);
    EXPECT_FALSE(user->CanUse("Abrir proyecto"));
}

// What the service draws at the corner of its picture stands at the corner of the frame.
TEST_F(RenderPanelTest, TheFrameShowsExactlyWhatIsInThePicture) {
    auto& manager = *SceneCameraManager::mainCamera->Get<SceneCameraManager>();
    const auto& camera = *manager.Get<engine::Camera>();
    for (CameraBaseState* mode : {static_cast<CameraBaseState*>(manager.panController.get()),
                                  static_cast<CameraBaseState*>(manager.orbitController.get())}) {
        // Both ways of looking at the home are tried, since each places its camera by its own
        // rules, and the frame has to fit in either.
        manager.SetMode(mode, false, false);
        application->Seconds(2);
        // One wide and one square size, so that a mistake in the width or in the height alone
        // can't go unnoticed.
        for (const RenderResolution size : {RenderResolution{1920, 1080}, {720, 720}}) {
            const auto scene = SceneDataBuilder::GenerateSceneData({.resolution = size});
            const auto& seen =
                dynamic_cast<const RenderCameraGroupNode&>(*scene->sceneTree.root->children[0]);
            // Half the film's width over the focal length is how far the view reaches sideways at
            // a distance of 1, and the height works likewise. The ray therefore runs from the
            // camera through the picture's upper right corner.
            const Vector3 ray{seen.filmWidth / 2 / seen.focalLength, seen.filmHeight / 2 / seen.focalLength,
                              1};
            const Vector3 place = seen.transform.position, way = manager.Pose().Rotation() * ray;
            // Follows the ray down to the floor, where y is 0. From a height of 10 with a slope of
            // -0.5 that takes 20 steps of the ray, as 10 - 0.5 * 20 = 0. The point found there is
            // then looked up on the screen.
            const Vector3 corner = camera.WorldToScreen(place + way * (-place.y / way.y));
            const engine::Rect frame = RenderReticuleController::FrameOf(size);
            // A pixel of tolerance leaves room for rounding. The last check makes sure that the
            // frame ends before the right edge of the free part of the view.
            EXPECT_NEAR(corner.x, frame.Right(), 1);
            EXPECT_NEAR(corner.y, frame.Top(), 1);
            EXPECT_LT(frame.Right(), FreeView::OnScreen().Right());
        }
    }
}

}  // namespace
}  // namespace app
