#include "app/browser/light/hdr_toggle.h"

#include <gtest/gtest.h>

#include "app/browser/light/component_hdr.h"
#include "app/catalogue/records/hdri_material_json.h"
#include "app/catalogue/test_catalogue.h"
#include "app/home/current_project.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/static_resources.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"
#include "app/view/test_view.h"

namespace app {

// Keeps thumbnails waiting.
struct SlowServer : TestServer {
    std::vector<TextureReady> thumbnails;

    void GetImageById(const std::string&, const std::string&, const std::string&,
                      TextureReady onImagelReady) override {
        thumbnails.push_back(std::move(onImagelReady));
    }
};

class Skies : public testing::Test, public TestView {
protected:
    SlowServer server;
    DirectionalLightController& sun = *Scenery::Instance().m_dirLightController;
    HDRView& view = HDRView::Make(
        engine::build::Column(engine::Canvas::Make("Panel")).Size(384, 600).Pin(engine::Align::TopLeft));

    Skies() { CurrentProject::Instance().projectHasChanges = false; }

    // With a texture of its own, unless it is the built-in one.
    std::shared_ptr<HdriMaterialJson> Record(const std::string& id) {
        auto record = std::make_shared<HdriMaterialJson>();
        record->_id = record->name = id;
        record->thumbnail = id + "-thumbnail";
        if (id == DirectionalLightController::defaultHdrId) return record;
        record->low.android.etc2 = {.low = id, .medium = id, .high = id};
        server.files[id] = TestTexture(ETC2_RGB, 4, 1, 0, 8);
        return record;
    }
    HDRToggle& Add(const std::string& id) {
        HDRToggle& tile = HDRToggle::Make(*view.parentTransform);
        tile.Populate(Record(id));
        application.Frames();
        return tile;
    }
    static engine::Shared<engine::Texture> Sky() {
        return StaticResources::Instance()->m_skyboxMat->GetTexture();
    }
};

TEST_F(Skies, TheLastOneChosenStaysHoweverLateTheOthersArrive) {
    HDRToggle &dawn = Add("dawn"), &noon = Add("noon");
    HDRToggle& plain = HDRToggle::Make(*view.parentTransform);
    plain.PopulateDefault(Record(DirectionalLightController::defaultHdrId));
    application.Frames();
    EXPECT_TRUE(plain.m_toggle()->IsOn());
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges) << "nobody has chosen anything yet";

    server.held = {"dawn"};
    user.Tap("dawn");
    user.Tap("noon");
    EXPECT_TRUE(CurrentProject::Instance().projectHasChanges);
    EXPECT_EQ(sun.lastHdriId, "noon");
    ASSERT_TRUE(application.Until([&] { return static_cast<bool>(noon.hdrTexture); }));
    server.Release("dawn");
    ASSERT_TRUE(application.Until([&] { return static_cast<bool>(dawn.hdrTexture); }));
    EXPECT_TRUE(Sky() == noon.hdrTexture);

    user.Tap("Cielo azul");
    EXPECT_FALSE(static_cast<bool>(Sky()));
}

TEST_F(Skies, ShowTheOneOfTheProjectThatIsOpened) {
    const HDRToggle &dawn = Add("dawn"), &noon = Add("noon");
    user.Tap("dawn");
    CurrentProject::Instance().projectHasChanges = false;
    auto record = std::make_shared<DirectionalLightData>();
    record->hdrToggleId = "noon";
    sun.ConfigureDirectionalLight(record);
    EXPECT_FALSE(dawn.m_toggle()->IsOn());
    EXPECT_TRUE(noon.m_toggle()->IsOn());
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
}

TEST_F(Skies, ThatOfTheProjectShowsThoughTheOneBeforeArrivesLater) {
    DataProvider::Instance().currentHdriMaterialsData->materialsInfo = {Record("dawn"), Record("noon")};
    server.held = {"dawn"};
    const auto open = [&](const char* id) {
        auto record = std::make_shared<DirectionalLightData>();
        record->hdrToggleId = id;
        sun.ConfigureDirectionalLight(record);
        application.Seconds(0.2);
    };
    open("dawn");
    open("noon");
    const auto noon = Sky();
    EXPECT_TRUE(noon);
    server.Release("dawn");
    application.Seconds(0.2);
    EXPECT_TRUE(Sky() == noon);
}

TEST_F(Skies, ATileUsedAgainIgnoresItsFormerPicture) {
    HDRToggle& tile = Add("dawn");
    tile.Populate(Record("noon"));
    application.Seconds(0.3);
    ASSERT_EQ(server.thumbnails.size(), 2u);
    const auto picture = engine::Texture::FromColor(engine::Color::White());
    server.thumbnails[0](picture);
    EXPECT_TRUE(tile.thumbnail->Owner().IsActive()) << "no picture is better than the wrong one";
    server.thumbnails[1](picture);
    EXPECT_FALSE(tile.thumbnail->Owner().IsActive());
    const auto* shown = engine::Scene::Find("Picture/Thumbnail")->Get<engine::Image>();
    EXPECT_TRUE(shown->GetSprite()->texture == picture);
}

TEST_F(Skies, FixedPicturesAreOnlyMarked) {
    ComponentHDR pictures;
    pictures.hdrToggles = {{"", {}, {}, "Mar"}, {"", {}, {}, "Monte"}};
    pictures.Populate({engine::Ref(view)});
    application.Frames();
    user.Tap("Mar");
    user.Tap("Monte");
    EXPECT_FALSE(pictures.toggleList[0]->m_toggle()->IsOn());
    EXPECT_TRUE(pictures.toggleList[1]->m_toggle()->IsOn());
    EXPECT_EQ(sun.lastHdriId, DirectionalLightController::defaultHdrId);
    EXPECT_FALSE(CurrentProject::Instance().projectHasChanges);
}

}  // namespace app
