/*
 * Builds the bar with the way up, the way to the categories and, if there are brands, their
 * filter. The buttons change no level themselves: they trigger a breadcrumb link, and the level
 * comes back through OnUpdateBackButton, which sets currentLevel and the back button's visibility.
 */
#include "app/browser/component_filter.h"

#include "app/browser/filters_toggle_controller.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/panels/panel.h"
#include "app/ui/widgets/way_up.h"

namespace app {

using namespace engine::build;

// On a phone a square with the icon alone.
static Piece FilterButton(engine::SceneObject& parent, const char* icon, const std::string& name) {
    const engine::ControlLook look = engine::Theme::Current().Option();
    if (CurrentPlatform() == BuildPlatform::Mobile) return IconButton(parent, icon, name, look);
    Piece button =
        EmptyButton(parent, look, name).Height(CurrentPlatform() == BuildPlatform::Tablet ? 44 : 40);
    button.InRow().Padding({12, 0}).Gap(6).Align(engine::Align::Center);
    Symbol(button, icon, 18);
    Text(button, name, {13, 17, 700});
    return button;
}

void ComponentFilter::Build(const bool& hasBrands) {
    const float margin = Panel::MARGIN.GetSettingByCurrentPlatform();
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece place = Column(Owner(), "Way").FillWidth().Gap(8);
    place.Padding(isPhone ? engine::Insets{margin, margin, 8, 10} : engine::Insets{margin, margin, 12, 14});
    // On larger screens the breadcrumbs get a line of their own above the bar. On a phone their
    // place is made further down, after the back button and before the categories, since the order
    // of creation is the order in the row.
    if (!isPhone) placeOfCrumbs = Column(place, "Crumbs").FillWidth();
    bar = Row(place, "Filters").FillWidth().Gap(8);
    const std::string back = Localized("AST_03", "Un nivel arriba");
    Piece backPiece = IconButton(*bar, "arrow-left", back, engine::Theme::Current().Option());
    if (CurrentPlatform() == BuildPlatform::Desktop) backPiece.Size(40, 40);
    backButton = backPiece;
    backPiece.Add<WayUp>();
    if (isPhone) placeOfCrumbs = Column(*bar, "Crumbs").FillWidth();
    categoriesButton = AddButton("squares-four", Localized("AST_04", "Categorías"));
    if (hasBrands) {
        Piece brands = FilterButton(*bar, "funnel-simple", Localized("AST_08", "Marcas"));
        brands.Add<FiltersToggleController>().Build(place);
    }
    // The level is read at the click, not when the bar is built: from level 3 it asks for link 2.
    // At level 0 the button is hidden.
    backButton->onClick.Add(this, [this] { UIEvents::Trigger_BreadCrumbLink(currentLevel - 1); });
    categoriesButton->onClick.Add(this, [] { UIEvents::Trigger_BreadCrumbLink(0); });
    UpdateBackButton(0);
    UIEvents::OnUpdateBackButton.Add(this, &ComponentFilter::UpdateBackButton);
}

engine::Button& ComponentFilter::AddButton(const char* icon, const std::string& name) {
    // The bar must have been built. Buttons added from outside come after those that Build() made.
    return FilterButton(*bar, icon, name).Get<engine::Button>();
}

void ComponentFilter::UpdateBackButton(int level) {
    currentLevel = level;
    backButton->Owner().SetActive(level > 0);
}

}  // namespace app
