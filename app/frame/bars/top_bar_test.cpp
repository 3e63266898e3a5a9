/*
 * Checks that the cart button shows the edition's own picture when the style has one, and the
 * standard icon otherwise.
 */
#include "app/frame/bars/top_bar.h"

#include <gtest/gtest.h>

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/home/world_manager.h"
#include "app/interface.h"
#include "headless/robot.h"

namespace app {
namespace {

TEST(TopBarTest, ShowsTheEditionsOwnCartWhereItHasOne) {
    for (const bool hasOwn : {false, true}) {
        // Each round starts a new application, so the style set in one does not reach the other.
        headless::Application application{MakeInterface};
        WorldManager::Instance()->CreateSceneHierarchy();
        auto& configuration = ConfigurationInstaller::Instance();
        const auto style = std::make_shared<ApplicationStyle>(*configuration.GetDefaultApplicationStyle());
        // The logo serves as the cart picture, since the test asks whether there is a sprite and
        // not which.
        if (hasOwn) style->budgetCartICon = style->zelmoraLogo;
        configuration.SetAppStyle(style);
        // The style must be set before this, because the bar reads it while it is being created.
        TopBarComponent::Make(engine::Canvas::Make("Bars", 1));
        application.Frames(2);
        const auto buttons = engine::Scene::FindAll<engine::Button>();
        // The plain name matches while the cart is empty; with products in it the name would also
        // carry their number.
        const auto cart = std::find_if(buttons.begin(), buttons.end(),
                                       [](const auto* button) { return button->Name() == "Carrito"; });
        ASSERT_NE(cart, buttons.end());
        const auto pictures = (*cart)->Owner().GetAllBelow<engine::Image>();
        EXPECT_EQ(std::any_of(pictures.begin(), pictures.end(),
                              [](const auto* picture) { return picture->GetSprite() != nullptr; }),
                  hasOwn);
        // The standard icon is switched off rather than destroyed, so this relies on the search
        // passing over inactive objects.
        EXPECT_EQ((*cart)->Owner().GetBelow<engine::Icon>() == nullptr, hasOwn);
    }
}

}  // namespace
}  // namespace app
