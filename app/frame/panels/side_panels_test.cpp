// What people do with the panels beside the home.
#include <gtest/gtest.h>

#include <ctime>

#include "app/browser/light/hdr_toggle.h"
#include "app/catalogue/data_provider.h"
#include "app/catalogue/records/hdri_material_json.h"
#include "app/catalogue/test_catalogue.h"
#include "app/home/tree/scene_hierarchy_iterator.h"
#include "app/interface.h"
#include "app/ui/events/panel_events.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"
#include "app/view/test_view.h"

namespace app {
namespace {

// Runs the whole interface and drives it with taps and panel events; the waits of 0.6 seconds let
// the panels finish opening or closing.
class SidePanels : public testing::Test, public TestView {
protected:
    SidePanels() { MakeInterface(); }

    void Open(PanelType type) {
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, type, {});
        application.Seconds(0.6);
    }
    // The processor's time for the slowest frame of half a second, in milliseconds.
    double SlowestFrame(PanelType type) {
        // std::clock() counts the processor's time, so waiting between frames doesn't add to it.
        clock_t slowest = 0;
        for (int i = 0; i < 30; ++i) {
            const clock_t start = std::clock();
            // Opening happens inside the first measured interval, so building the panel counts
            // towards that frame.
            if (i == 0) UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, type, {});
            application.Frames();
            slowest = std::max(slowest, std::clock() - start);
        }
        return 1000.0 * static_cast<double>(slowest) / CLOCKS_PER_SEC;
    }

    TestServer server;
};

TEST_F(SidePanels, AddRoomsAndSetTheLight) {
    const auto rooms = [] { return WorldManager::Instance()->hierarchyIterator->GetLocationCount(); };
    Open(PanelType::BUILD);
    user.Tap("Salón 20 m²");
    EXPECT_TRUE(application.Until([&] { return rooms() == 1; }));

    Open(PanelType::ENVIRONMENT);
    user.Tap("Noche");
    EXPECT_EQ(Scenery::Instance().m_dirLightController->GetLightMode(), LightMode::night);
}

TEST_F(SidePanels, OfferTheShopsSkiesAfterTheBuiltInOne) {
    // A reference to the live list: changing it changes what the panel offers the next time it is
    // opened.
    auto& skies = DataProvider::Instance().currentHdriMaterialsData->materialsInfo;
    const auto places = [&](std::initializer_list<const char*> ids) {
        skies.clear();
        for (const char* id : ids) {
            skies.push_back(std::make_shared<HdriMaterialJson>());
            skies.back()->_id = skies.back()->name = id;
        }
        Open(PanelType::ENVIRONMENT);
        std::vector<std::string> names;
        for (const auto* tile : engine::Scene::FindAll<HDRToggle>()) names.push_back(tile->label->Text());
        // Closed after each reading, so the following call opens the panel anew with its own list.
        UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
        application.Seconds(0.6);
        return names;
    };
    // The shop's skies come in as Noon, Dawn and are expected as Dawn, Noon, behind the built-in
    // one. A record with the default id must not add a fourth tile, nor replace the label with its
    // id.
    const std::vector<std::string> expected{"Cielo azul", "Dawn", "Noon"};
    EXPECT_EQ(places({"Noon", "Dawn"}), expected);
    EXPECT_EQ(places({"Noon", DirectionalLightController::defaultHdrId, "Dawn"}), expected)
        << "the shop's own record of it takes its place";
    EXPECT_EQ(places({}), (std::vector<std::string>{"Cielo azul"}));
}

TEST_F(SidePanels, OpenWithinAFrame) {
    // BUILD comes twice to measure a return to a panel that was opened before, too.
    for (const PanelType type : {PanelType::BUILD, PanelType::ENVIRONMENT, PanelType::BUILD}) {
        EXPECT_LT(SlowestFrame(type), 50) << static_cast<int>(type);
    }
}

}  // namespace
}  // namespace app
