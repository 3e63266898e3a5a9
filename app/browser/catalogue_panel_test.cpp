// How people find products in the catalogue, and how they take one into the room.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/browser/asset_tile.h"
#include "app/catalogue/test_catalogue.h"
#include "app/editing/edition_manager.h"
#include "app/editing/place_object_mode.h"
#include "app/editing/place_wall_object_mode.h"
#include "app/ui/interface.h"
#include "app/ui/panels/panel_events.h"
#include "app/view/test_view.h"

namespace app {
namespace {

using engine::Vector2;

class CataloguePanel : public testing::Test, public TestView {
protected:
    CataloguePanel() {
        TestList furniture("objects");
        for (int i = 0; i < 40; ++i) {
            const std::string number = std::to_string(i);
            furniture.Add("sofa-" + number, {"objeto", "sofas", "asientos"},
                          R"("name": "Sofá )" + number + R"(", "thumbnail": "picture-)" + number +
                              R"(", "low": {"mainVariant": true})");
        }
        furniture.Add("cama", {"objeto", "camas"}, R"("name": "Cama Marea", "low": {"mainVariant": true})");
        DataProvider::Instance().DeserializeObjectsJson(furniture.Json());
        TestList elements("objects");
        elements.Add("door", {"puerta"}, R"("name": "Puerta lisa", "low": {"mainVariant": true})");
        DataProvider::Instance().DeserializeConstructiveObjectsJson(elements.Json());
        MakeInterface();
    }

    void Open(PanelType type) {
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, type, {});
        application.Seconds(0.8);
    }

    TestServer server;
};

TEST_F(CataloguePanel, FindsASofaByCategories) {
    Open(PanelType::ASSETS);
    EXPECT_TRUE(user.CanUse("Dormitorio"));
    EXPECT_FALSE(user.CanUse("Cocina")) << "there is nothing in it";
    user.Tap("Salón");
    application.Seconds(0.2);
    user.Tap("Sofás y butacas");
    application.Frames(2);
    EXPECT_TRUE(user.CanUse("Sofá 0"));
    EXPECT_FALSE(user.CanUse("Cama Marea"));

    user.Tap("Un nivel arriba");
    application.Seconds(0.2);
    EXPECT_TRUE(user.CanUse("Sofás y butacas"));
    user.Tap("Categorías");
    application.Seconds(0.2);
    EXPECT_TRUE(user.CanUse("Dormitorio"));
}

TEST_F(CataloguePanel, FindsProductsByName) {
    Open(PanelType::ASSETS);
    user.Type("Buscar muebles", "cam");
    user.PressKey("Enter");
    EXPECT_FALSE(user.CanUse("Cama Marea")) << "too short to look for";
    user.Type("Buscar muebles", "cama");
    user.PressKey("Enter");
    EXPECT_TRUE(user.CanUse("Cama Marea"));
    EXPECT_FALSE(user.CanUse("Sofá 0"));
    EXPECT_TRUE(user.Sees("Resultado búsqueda \"cama\""));
}

TEST_F(CataloguePanel, AProductGoesWithThePointerIntoTheRoom) {
    auto& edition = *EditionManager::Instance();
    Open(PanelType::ASSETS);
    user.Tap("Dormitorio");
    application.Seconds(0.2);
    user.Tap("Camas");
    application.Frames(2);
    user.Hold(user.PlaceOf("Cama Marea"), 0.1);
    user.Release();
    application.Seconds(0.4);
    EXPECT_NE(edition.GetCurrentMode(), edition.placeObjectMode.get()) << "a tap";
    user.Hold(user.PlaceOf("Cama Marea"), 0.4);
    EXPECT_EQ(edition.GetCurrentMode(), edition.placeObjectMode.get());
    user.Release();

    Open(PanelType::CONSTRUCTIVE_ELEMENTS);
    user.Tap("Puertas");
    application.Frames(2);
    user.tool = engine::PointerEvent::Tool::Mouse;
    user.Drag(user.PlaceOf("Puerta lisa"), {300, 400});
    EXPECT_EQ(edition.GetCurrentMode(), edition.placeWallObjectMode.get());
}

}  // namespace
}  // namespace app
