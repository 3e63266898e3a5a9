// The gallery of finished renders, and how people look at them.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "app/core/session.h"
#include "app/home/current_project.h"
#include "app/home/static_resources.h"
#include "app/projects/save_and_load_manager.h"
#include "app/render/viewing/popup_image.h"
#include "app/render/viewing/render_viewing.h"
#include "app/selector/render_scene_button.h"
#include "app/selector/test_selector.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/popup_manager.h"
#include "app/view/cameras/image_360_viewer_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using testing::IsSupersetOf;

std::string PictureFile(int width, int height) {
    const engine::Bytes pixels(static_cast<size_t>(width * height) * 4, 200);
    const engine::Bytes file = engine::Texture::FromPixels(width, height, pixels)->EncodePng();
    return {file.begin(), file.end()};
}

class RenderGalleryTest : public SelectorTest {
protected:
    RenderGalleryTest() { Answer("picture.jpg", 200, PictureFile(64, 32)); }  // raw ones are the cloud's own

    void OpenGallery() {
        user->Tap("Mis imágenes");
        WaitForList();
    }
    // What the server lists from now on; each is a JSON object's members. Their jobs have ended well, unless
    // a test says more.
    void List(const std::vector<std::string>& records) {
        std::string list;
        for (const std::string& one : records) list += (list.empty() ? "{" : ",{") + one + "}";
        Answer("typeFilter=renderButtonsJson", 200, "[" + list + "]");
        Answer("jobs/", 200, R"({"renders": {"1": {"endTime": {"_seconds": 1800000000}}}})");
    }
    static std::string Record(const std::string& name, const std::string& more = "") {
        return fmt::format(
            R"({3} "_id": "{0}", "name": "{0}", "jobId": "{0}", "renderId": "1", "userPerformedId": "{1}",
            "renderThumbnailId": "t-{0}", "endTimeString": "2026/12/0{2} 10:00:00")",
            name, Session::m_userId, name.size(), more);
    }
    static SceneCameraManager& Camera() { return *SceneCameraManager::mainCamera->Get<SceneCameraManager>(); }
    static engine::Texture* Panorama() {
        return StaticResources::Instance()->sphere360ImageViewer->SharedMaterial()->GetTexture().Get();
    }
};

TEST_F(RenderGalleryTest, APanoramaIsSeenFromInsideAndLeavesTheGalleryAsItWas) {
    OpenGallery();
    user->Type("Buscar", "360");
    ASSERT_THAT(Names(), ElementsAre("Salón 360°"));
    const CameraBaseState* before = Camera().currentMode;

    user->Tap("Abrir Salón 360°");
    WaitFor([this] { return user->CanUse("Descargar"); });
    EXPECT_EQ(Camera().currentMode, Camera().image360ViewerCameraController.get());
    EXPECT_EQ(Panorama()->Width(), 64);
    EXPECT_FALSE(user->Sees("Mis imágenes"));
    const engine::Vector3 ahead = Camera().Pose().Forward();
    user->Drag({700, 400}, {800, 400});
    EXPECT_NE(Camera().Pose().Forward(), ahead) << "a popup behind it would hold the camera";

    user->Tap("Cerrar y volver");
    EXPECT_EQ(Camera().currentMode, before);
    EXPECT_EQ(Panorama(), nullptr);
    EXPECT_THAT(Names(), ElementsAre("Salón 360°"));
    EXPECT_TRUE(user->Sees("Mis imágenes") && PopupManager::isAnyPopupOpened);
}

TEST_F(RenderGalleryTest, AFlatPictureFitsIntoTheScreenAndOnlyASmallOneCanBeEnlarged) {
    const auto size = [] {
        for (const auto* image : engine::Scene::Find<PopupImage>()->Owner().GetAllBelow<engine::Image>()) {
            if (image->GetSprite()) return image->Element().Size();
        }
        return engine::Vector2();
    };
    OpenGallery();
    user->Tap("Abrir Salón al atardecer");
    WaitFor([this] { return user->CanUse("Descargar"); });
    EXPECT_EQ(size(), (engine::Vector2{64, 32}));
    for (int i = 0; i < 20; ++i) user->Tap("Acercar");
    EXPECT_FLOAT_EQ(size().x, 2 * size().y);
    EXPECT_GT(size().x, 1000);
    user->PressKey("Escape");
    EXPECT_TRUE(user->CanUse("Abrir Salón al atardecer"));

    Answer("files/renders/", 200, PictureFile(3000, 1500));
    user->Tap("Abrir Salón al atardecer");
    WaitFor([this] { return user->CanUse("Descargar"); });
    EXPECT_FALSE(user->CanUse("Acercar"));
    EXPECT_LT(size().x, 1440);
}

TEST_F(RenderGalleryTest, TheSlidersOfARawPictureLeaveItInSight) {
    application->display.shape = {{1280, 720}, {0, 0, 1280, 720}, 1};
    OpenGallery();
    user->Tap("Abrir Salón de noche");
    WaitFor([this] { return user->CanUse("Brillo"); });
    application->Frames(3);
    for (const auto* image : engine::Scene::Find<PopupImage>()->Owner().GetAllBelow<engine::Image>()) {
        if (image->GetSprite()) EXPECT_GT(image->Element().OnScreen().y, user->PlaceOf("Brillo").y + 20);
    }
}

TEST_F(RenderGalleryTest, TwoFingersBringAPictureNearerAndOneMovesIt) {
    OpenGallery();
    Answer("files/renders/", 200, PictureFile(3000, 1500));
    user->Tap("Abrir Salón al atardecer");
    WaitFor([this] { return user->CanUse("Descargar"); });
    const engine::RectTransform* picture = nullptr;
    for (const auto* image : engine::Scene::Find<PopupImage>()->Owner().GetAllBelow<engine::Image>()) {
        const bool isLarger = !picture || image->Element().Size().x > picture->Size().x;  // than the logo
        if (image->GetSprite() && isLarger) picture = &image->Element();
    }
    const engine::Rect fitted = picture->OnScreen();
    const engine::Vector2 middle = fitted.Center(), between = middle + engine::Vector2{200, 50};
    const auto touch = [&](engine::PointerEvent::Kind kind, int finger, engine::Vector2 place) {
        application->engine.Receive(
            engine::PointerEvent{kind, engine::PointerEvent::Tool::Touch, finger, 0, place});
    };
    using Kind = engine::PointerEvent::Kind;
    for (const int finger : {1, 2})
        touch(Kind::Down, finger, between + engine::Vector2{finger * 60.0f - 90, 0});
    application->Frames();
    for (const int finger : {1, 2})
        touch(Kind::Move, finger, between + engine::Vector2{finger * 120.0f - 180, 0});
    application->Frames();
    for (const int finger : {1, 2})
        touch(Kind::Up, finger, between + engine::Vector2{finger * 120.0f - 180, 0});
    application->Frames(2);
    EXPECT_NEAR(picture->OnScreen().width, 2 * fitted.width, 1);
    EXPECT_NEAR(picture->OnScreen().Center().x, middle.x - 200, 1) << "what is between the fingers stays";

    user->Drag(middle, middle + engine::Vector2{100, 0});
    EXPECT_NEAR(picture->OnScreen().Center().x, middle.x - 100, 10);
    user->Drag(middle, middle + engine::Vector2{600, 0});
    user->Drag(middle, middle + engine::Vector2{600, 0});
    EXPECT_NEAR(picture->OnScreen().Left(), fitted.Left(), 30)
        << "its edge doesn't leave the edge of the room";
}

TEST_F(RenderGalleryTest, APictureThatCannotBeHadCanBeAskedForAgainOrLeft) {
    OpenGallery();
    const std::vector<std::pair<std::string, engine::HttpAnswer>> troubles{
        {"/files/Sal", TestNetwork::Answer(404, "")},
        {"files/renders/", TestNetwork::Answer(200, "no picture at all")}};
    for (const char* name : {"Abrir Salón 360°", "Abrir Salón al atardecer"}) {
        for (const auto& [address, answer] : troubles) {
            const auto usual = std::exchange(answers, {{address, answer}});
            user->Tap(name);
            WaitFor([this] { return user->Sees("No se ha podido cargar la imagen."); });
            answers = usual;
            user->Tap("Reintentar");
            WaitFor([this] { return user->CanUse("Descargar"); });
            user->Tap("Cerrar y volver");

            answers = {{address, answer}};
            user->Tap(name);
            WaitFor([this] { return user->Sees("No se ha podido cargar la imagen."); });
            user->Tap("Cerrar");
            EXPECT_TRUE(user->CanUse(name)) << "back in the gallery";
            answers = usual;
        }
    }
}

TEST_F(RenderGalleryTest, APictureThatComesLateIsNotShownInPlaceOfAnother) {
    const auto render = [](const char* id, const char* name) {
        auto record = std::make_shared<RenderButtonJson>();
        record->jobId = id;
        record->renderId = "1";
        record->name = name;
        return record;
    };
    application->network.held = "salon-tarde";
    ShowRender(render("salon-tarde", "Salón al atardecer"));
    application->Frames(2);
    UIEvents::Trigger_PopupKill(PopupType::IMAGE);
    ShowRender(render("unknown", "Cocina"));
    WaitFor([this] { return user->Sees("No se ha podido cargar la imagen."); });
    application->network.held = "";
    application->Seconds(1);
    EXPECT_TRUE(user->Sees("No se ha podido cargar la imagen."));
    EXPECT_FALSE(user->Sees("Salón al atardecer"));
}

TEST_F(RenderGalleryTest, LeadsFromARenderToItsProject) {
    for (const char* name : {"Abrir Salón 360°", "Abrir Salón al atardecer"}) {
        SaveAndLoadManager::Instance().GoOn(ActionType::renderGallery);
        WaitForList();
        user->Tap(name);
        WaitFor([this] { return user->CanUse("Abrir proyecto"); });
        user->Tap("Abrir proyecto");
        WaitFor([] { return !PopupManager::isAnyPopupOpened && !Loading::isCovering; });
        EXPECT_EQ(CurrentProject::Instance().GetProjectId(), "demo-home");
        EXPECT_FALSE(StaticResources::Instance()->sphere360ImageViewer->IsActive());
        EXPECT_TRUE(user->CanUse("Construir"));
        SaveAndLoadManager::Instance().StartNewProject();
    }
}

TEST_F(RenderGalleryTest, DeletesARenderWithItsThumbnailAfterAsking) {
    List({Record("a"), Record("bb")});
    OpenGallery();
    user->Tap("Borrar a");
    user->Tap("Cancelar");
    EXPECT_THAT(Deleted(), IsEmpty());

    Answer("DELETE assets/a", 500);
    user->Tap("Borrar a");
    user->Tap("Borrar");
    WaitFor([this] { return user->Sees("No se ha podido borrar la imagen."); });
    user->Tap("Aceptar");
    EXPECT_TRUE(user->CanUse("Abrir a"));

    asked.clear();
    Answer("DELETE assets/", 200, "{}");
    answers.erase("DELETE assets/a");
    user->Tap("Borrar a");
    List({Record("bb")});
    user->Tap("Borrar");
    WaitFor([this] { return !user->CanUse("Abrir a") && user->CanUse("Abrir bb"); });
    EXPECT_THAT(Deleted(), ElementsAre("DELETE assets/a", "DELETE assets/t-a"));
}

TEST_F(RenderGalleryTest, ShowsFinishedRendersOnceTheNewestFirst) {
    List({Record("a"), Record("ccc"), Record("bb"), Record("a", R"("renderImageTypeName": "image360",)"),
          Record("failed", R"("error": "[\"no light\"]",)"), Record("failed"),
          R"("name": "never ended", "jobId": "n")",
          Record("team", fmt::format(R"("userPerformedId": "77", "userCrmAccountId": "{}",)",
                                     Session::m_crmAccountId)),
          Record("stranger", R"("userPerformedId": "78", "userCrmAccountId": "another team",)"),
          Record("stopped"), Record("deleted")});
    Answer("jobs/stopped", 200, R"({"renders": {"1": {"stopRender": true, "endTime": {"_seconds": 1}}}})");
    Answer("jobs/deleted", 404);
    OpenGallery();
    EXPECT_THAT(Names(), ElementsAre("ccc", "bb", "a"));
    EXPECT_THAT(Deleted(), IsEmpty());
    user->Tap("Fecha");
    user->Tap("Fecha");
    EXPECT_THAT(Names(), ElementsAre("a", "bb", "ccc"));
    user->Type("Buscar", "B");
    EXPECT_THAT(Names(), ElementsAre("bb"));
    user->Type("Buscar", "x");
    EXPECT_TRUE(user->Sees("Ninguna imagen se llama así."));
    user->Tap("Nombre");
    EXPECT_TRUE(user->Sees("Ninguna imagen se llama así.")) << "the search stays";

    user->Tap("Del equipo");
    WaitForList();
    EXPECT_THAT(Names(), ElementsAre("team"));
    EXPECT_FALSE(user->CanUse("Borrar team")) << "it belongs to somebody else";

    List({});
    user->Tap("Mías");
    WaitForList();
    user->Tap("Ver mis proyectos");
    WaitForList();
    EXPECT_TRUE(user->Sees("Todavía no tienes proyectos"));
}

TEST_F(RenderGalleryTest, AListThatArrivesDamagedIsNoEmptyOne) {
    Answer("typeFilter=renderButtonsJson", 200, R"([{"name": "a", "jobI)");
    OpenGallery();
    EXPECT_FALSE(user->Sees("Todavía no tienes imágenes"));
    List({Record("a")});
    user->Tap("Reintentar");
    WaitForList();
    EXPECT_THAT(Names(), ElementsAre("a"));
}

TEST_F(RenderGalleryTest, ARenderThatWasLeftEndsNobodysWaiting) {
    OpenGallery();
    user->Tap("Abrir Salón al atardecer");
    UIEvents::Trigger_PopupKill(PopupType::IMAGE);
    UIEvents::Trigger_ShowLoading(100, 0.8f, true);  // a project is opened
    application->Seconds(2);
    EXPECT_TRUE(Loading::isCovering);
}

TEST_F(RenderGalleryTest, AsksWhetherRendersHaveEndedMeanwhile) {
    const char* unfinished = R"("endTimeString": "1970/01/01 01:00:00", "date": "2026/12/24 10:00:00",)";
    const std::string theirs = fmt::format(R"("userPerformedId": "77", "userCrmAccountId": "{}", {})",
                                           Session::m_crmAccountId, unfinished);
    List({Record("a"), Record("ended", unfinished), Record("running", unfinished),
          Record("failed", unfinished), Record("lost", unfinished), Record("unknown", unfinished),
          Record("theirs", theirs), Record("gone", theirs)});
    const auto answer = [this](const std::string& job, const std::string& how) {
        Answer("jobs/" + job, 200, fmt::format(R"({{"_id": "{}", "renders": {{"1": {{{}}}}}}})", job, how));
    };
    for (const char* job : {"ended", "theirs"}) answer(job, R"("endTime": {"_seconds": 1800000000})");
    answer("running", R"("progress": "0.5")");
    answer("failed", R"("error": ["no light"], "endTime": {"_seconds": 1800000000})");
    Answer("jobs/unknown", 500);  // it may still be made
    for (const std::string gone : {"lost", "gone"}) Answer("jobs/" + gone, 404);
    Answer("PATCH assets/", 200, "{}");
    OpenGallery();
    EXPECT_THAT(Names(), ElementsAre("ended", "a"));
    EXPECT_THAT(asked, IsSupersetOf({"PATCH assets/ended", "PATCH assets/failed"}));
    user->Tap("Del equipo");
    WaitForList();
    EXPECT_THAT(Names(), ElementsAre("theirs"));
    EXPECT_THAT(asked, testing::Not(testing::Contains("PATCH assets/theirs"))) << "that is their business";
    EXPECT_THAT(Deleted(), ElementsAre("DELETE assets/lost", "DELETE assets/t-lost")) << "its job is gone";
}

TEST_F(RenderGalleryTest, ShowsTheSmallPicturesThatTheServiceHas) {
    OpenGallery();
    const auto count = [this](const std::string& part) {
        return std::count_if(asked.begin(), asked.end(),
                             [&](const std::string& one) { return one.find(part) != std::string::npos; });
    };
    const auto records = static_cast<ptrdiff_t>(Names().size());
    user->Tap("Nombre");
    WaitFor([&] { return count("picture_preview.jpg") >= records; });
    WaitFor([&] { return count("PATCH assets/") > 0; });
    application->Seconds(1);
    EXPECT_EQ(count("PATCH assets/salon-noche"), 1) << "knows its thumbnail: a raw picture is large";
    EXPECT_EQ(count("POST uploads/"), 1);
    asked.clear();
    OpenGallery();
    WaitFor([&] { return count("/file") > 0; });
    application->Seconds(1);
    EXPECT_EQ(count("files/renders/") + count("POST uploads/"), 0) << "they are still there";
}

using RenderSceneButtonTest = ClientTest;

TEST_F(RenderSceneButtonTest, NeverShowsThePictureOfAnEarlierRender) {
    RenderSceneButton::Build(engine::Canvas::Make("Renders"));
    auto& tile = *engine::Scene::Find<RenderSceneButton>();
    network.respond = [](const engine::HttpRequest&) { return TestNetwork::Answer(200, PictureFile(4, 2)); };
    const auto show = [&](const char* thumbnail) {
        const auto record = std::make_shared<RenderButtonJson>();
        record->renderThumbnailId = thumbnail;
        tile.SetSceneButtonJson(record);
    };
    const auto showsPicture = [&] {
        Seconds(0.2);
        const auto images = tile.Owner().GetAllBelow<engine::Image>();
        return std::any_of(images.begin(), images.end(), [](auto* image) { return image->GetSprite(); });
    };
    network.held.insert("/api/assets/second/file");
    show("first");
    show("second");
    EXPECT_FALSE(showsPicture());
    network.held.clear();
    EXPECT_TRUE(showsPicture());
}

}  // namespace
}  // namespace app
