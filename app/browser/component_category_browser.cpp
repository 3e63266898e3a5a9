/*
 * Shows the last category in levelData as a grid of buttons, and moves through the menu by
 * lengthening or shortening that vector. FillCategory() clears the grid and starts ShowItems(),
 * which asks about all the items and adds a button for each one that has contents. A click goes
 * through DoButtonAction(), which opens a subcategory here or triggers the event for a list or a
 * panel.
 */
#include "app/browser/component_category_browser.h"

#include "app/catalogue/categories.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/panels/panel.h"
#include "engine/time/clock.h"
#include "engine/ui/interface.h"

namespace app {

using namespace engine::build;

static constexpr double PATIENCE = 5;  // seconds for the retailer's answers

void ComponentCategoryBrowser::Build(const Category& root, const ObjectType& kind) {
    dataType = kind;
    levelData = {root};
    Piece(Owner()).Fill();
    const float margin = Panel::MARGIN.GetSettingByCurrentPlatform();
    Piece content = Piece(Inside(Scroll(Owner(), "Categories"))).Padding({margin, margin, 0, margin});
    grid = Grid(content, 3).Gap(10);
    FillCategory();

    UIEvents::OnSetBrowserLevel.Add(this, &ComponentCategoryBrowser::JumpToLevel);
    UIEvents::onApplyCatalogBrandFilters.Add(this, &ComponentCategoryBrowser::FillCategory);
    // The breadcrumbs fall back to the root on a search, and the levels have to follow. The grid
    // is filled anew when JumpToLevel() is called.
    UIEvents::OnSearchAssets.Add(this, [this](const auto&) { levelData.resize(1); });
}

// --- What it shows ---

void ComponentCategoryBrowser::FillCategory() {
    // Stopped first, or the earlier routine could go on adding its category's buttons to the
    // cleared grid.
    fill.Stop();
    const engine::Control* selected = engine::Interface::Selected();
    // Found out before the buttons go. An earlier wish, such as that of JumpToLevel(), is kept
    // until a button has taken the keyboard.
    takesKeyboard |= selected && selected->Owner().IsBelow(*grid);
    // The loop runs over a copy, so that destroying buttons can't disturb it.
    for (engine::SceneObject* button : std::vector(grid->Children())) {  // one of them may have been clicked
        button->SetActive(false);
        engine::Scene::Destroy(button);
    }
    fill = engine::Routines::Start(ShowItems(levelData.back()), Id());
}

// In their order, however the answers arrive.
engine::Routine ComponentCategoryBrowser::ShowItems(Category category) {
    std::vector<engine::Promise<bool>> answers;
    // All the questions go out before the first wait, so the answers take their time side by side
    // and share a single deadline.
    for (const CategoryItemData& item : category->items) answers.push_back(HasContents(item, dataType));
    const double end = engine::Frame::RealTime() + PATIENCE;
    for (size_t i = 0; i < answers.size(); ++i) {
        const auto isKnown = [&] { return !answers[i].IsPending() || engine::Frame::RealTime() > end; };
        // Answers that are already known are used without giving up control. If the first takes 3
        // seconds and the second 1, both buttons appear after 3.
        if (!isKnown()) co_await engine::Until(isKnown);
        // An item whose answer failed, or is still pending at the deadline, gets no button.
        if (answers[i].State() == engine::PromiseState::Resolved && answers[i].Get())
            AddButton(category->items[i]);
    }
}

void ComponentCategoryBrowser::AddButton(const CategoryItemData& item) {
    Piece button = EmptyButton(*grid, engine::Theme::Current().Option(), "Category");
    button.FillWidth().Height(96).InColumn().Padding({3, 10}).Gap(6).Align(engine::Align::Center);
    Symbol(button, item.icon, 32);
    Text(button, Localized(item.locationKey, item.label), {13, 17, 700}).Align(engine::Align::Center);
    // The item is captured by reference, so its category has to outlive the button; levelData
    // holds it.
    button.Get<engine::Button>().onClick.Add(this, [this, &item] { DoButtonAction(item); });
    if (std::exchange(takesKeyboard, false)) engine::Interface::Select(&button.Get<engine::Control>());
}

// --- Where one goes from here ---

void ComponentCategoryBrowser::DoButtonAction(const CategoryItemData& item) {
    switch (item.actionType) {
        case CategoryAction::ASSET_LIST:
            UIEvents::Trigger_ShowAssetList(ListWordsOf(item), dataType);
            break;
        case CategoryAction::VEXA_ASSET_LIST:
            UIEvents::Trigger_ShowAssetList(ListWordsOf(item), ObjectType::VEXA_OBJECT);
            break;
        case CategoryAction::SUBCATEGORY:
            levelData.push_back(item.subCategory);
            FillCategory();
            break;
        case CategoryAction::OPEN_PANEL: {
            const auto args = item.panelArgs.empty() ? std::vector<std::string>() : WordsOf(item.panelArgs);
            UIEvents::Trigger_OpenInternalPanel(item.panelContainer, item.panelType,
                                                Options(args.begin(), args.end()));
            break;
        }
        case CategoryAction::TOGGLE:
            // Returns rather than breaks, because a toggle leads nowhere and adds no breadcrumb.
            return;
    }
    // After a step into a subcategory the clicked button is gone, but item still exists, as its
    // category remains in levelData.
    UIEvents::Trigger_AddToBreadCrumb(item.locationKey, item.label);
}

void ComponentCategoryBrowser::JumpToLevel(int level) {
    // A list adds a breadcrumb but no level here. With two categories and level 2 asked for, the
    // minimum of 2 and 3 keeps both instead of adding an empty one.
    levelData.resize(std::min(levelData.size(), static_cast<size_t>(level) + 1));
    Owner().SetActive(true);
    takesKeyboard = !engine::Interface::Selected();  // there may be no way up any more
    FillCategory();
}

// --- Coming back ---

std::any ComponentCategoryBrowser::CollectData() const {
    return levelData;
}

void ComponentCategoryBrowser::Restore(const std::any& data) {
    levelData = std::any_cast<const std::vector<Category>&>(data);
    FillCategory();
}

}  // namespace app
