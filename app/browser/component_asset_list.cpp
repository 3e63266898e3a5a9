/*
 * Keeps one Question and shows the catalogue's answer to it as rows of product tiles. Ask() stores
 * the question, empties the list and passes it on through AskCatalogue(); FillWithData() then sets
 * the length, and FillRow() reads the tiles out of the catalogue's current list for the question's
 * type. So the question and the current list must belong together whenever a row is filled.
 * CollectData() and Restore() hand over the question with the scroll offset and the product last
 * in use, so that a return ends where it began.
 */
#include "app/browser/component_asset_list.h"

#include "app/browser/asset_tile.h"
#include "app/catalogue/data_provider.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/place_object_mode.h"
#include "app/editing/place_wall_object_mode.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/panels/panel.h"
#include "app/ui/widgets/spinner.h"
#include "engine/ui/interface.h"
#include "engine/voice.h"

namespace app {

using namespace engine::build;
using engine::Align;

static constexpr ViewSettings<float> ROW_HEIGHT{.Tablet = 237, .Mobile = 213, .Desktop = 249};
static constexpr float GAP = 12;
static constexpr int TILES_A_ROW = 2;

void ComponentAssetList::Build(const ObjectType& kind) {
    searched = kind;
    Piece place = Piece(Owner()).Fill();
    // This hides the owner itself: the list stays out of sight until Ask() activates it.
    place.Hidden();
    Piece row = Row(place, "Row").Gap(GAP).Padding({Panel::MARGIN.GetSettingByCurrentPlatform(), 0});
    for (int i = 0; i < TILES_A_ROW; ++i) Asset_UIElement::Build(Column(row, "Place").Fill());
    rows = Rows(place, row, ROW_HEIGHT.GetSettingByCurrentPlatform());
    rows->SetColumns(TILES_A_ROW).SetSpacing(GAP).onFill.Add(this, &ComponentAssetList::FillRow);
    loadingView = AddSpinner(place).OutsideGroup().Pin(Align::Center);
    nothingFound = Text(place, "").OutsideGroup().Pin(Align::Top, {0, -24});

    UIEvents::OnShowAssetList.Add(this, [this](const auto& words, ObjectType type) {
        Ask({type, words, {}});
    });
    UIEvents::OnSearchAssets.Add(this, &ComponentAssetList::Search);
    UIEvents::OnSetBrowserLevel.Add(this, [this](int) { Owner().SetActive(false); });
    // Asks the same question again under the new brands, but only if the list is in sight, as
    // Ask() would otherwise bring it up.
    UIEvents::onApplyCatalogBrandFilters.Add(this, [this] {
        if (Owner().IsActive()) Ask(question);
    });
    NetworkEvents::OnObjectsLoaded.Add(this, &ComponentAssetList::FillWithData);
    NetworkEvents::OnRecordsRenewed.Add(this, &ComponentAssetList::Renew);

    // Anything other than a product's tile casts to null and takes the mark away here.
    UIEvents::OnSetPreviousObjectSelection.Add(this, [this](const auto& tile) {
        const auto* product = dynamic_cast<const Asset_UIElement*>(tile.Get());
        Select(product ? product->Id() : "");
    });
    UIEvents::OnClearPreviousObjectSelection.Add(this, [this](Object_Type) { Select(""); });
    PlaceObjectMode::objectPlaced.Add(this, [this] { Select(""); });
    PlaceWallObjectMode::objectPlaced.Add(this, [this] { Select(""); });
}

// --- What it shows ---

void ComponentAssetList::Ask(const Question& newQuestion) {
    question = newQuestion;
    Owner().SetActive(true);
    UIEvents::Trigger_HideComponent(ComponentType::BROWSER);
    // The keyboard was on the category that has gone, or on a product's page. Whoever searches keeps it in
    // the field.
    const bool isNewSearch = !question.text.empty() && question.opened.empty();
    // A search restored from a product's page has both text and opened set, so it does not count
    // as new and its tile may take the keyboard.
    takesKeyboard = !engine::Interface::Selected() && !isNewSearch;
    // Emptied before the catalogue is asked, because boxes are filled in within AskCatalogue()
    // itself, and FillWithData() tells a new list from a growing one by rows->Count().
    rows->Show(0);
    nothingFound->SetText("");
    loadingView->SetActive(true);
    AskCatalogue();
}

void ComponentAssetList::AskCatalogue() {
    DataProvider& catalogue = DataProvider::Instance();
    const auto& [type, words, text, scrolledTo, opened] = question;
    const bool isSearch = !text.empty();
    switch (type) {
        case ObjectType::FURNITURE:
            return isSearch ? catalogue.FilterObjectsBySearch(text, type, false)
                            : catalogue.FilterObjects(words, type, false, true);
        case ObjectType::CONSTRUCTIVE_ELEMENT:
            return isSearch ? catalogue.FilterConstructiveElementsBySearch(text, type, true)
                            : catalogue.FilterConstructiveElements(words, type, true);
        case ObjectType::VEXA_OBJECT:
            isSearch ? catalogue.FilterVexaObjectsBySearch(text, type)
                     : catalogue.FilterVexaObjectsElements(words, type);
            // The boxes' result is read as soon as the filter returns. The other kinds are shown
            // when OnObjectsLoaded names their type.
            return FillWithData(type);
        default:
            return;
    }
}

// Whoever looks at the list stays where they are.
void ComponentAssetList::Renew(ObjectType type) {
    if (!Owner().IsActive() || type != question.type) return;
    // Noted before the filter runs, for ReturnToPlace() to go back to. Ask() is passed over
    // because it would empty the list and show the spinner.
    question.scrolledTo = rows->Get<engine::ScrollView>()->Offset().y;
    AskCatalogue();
}

// Boxes are found where they are listed. Whoever looks for something else there finds that, too.
void ComponentAssetList::Search(const std::string& text) {
    const bool listsBoxes = Owner().IsActive() && question.type == ObjectType::VEXA_OBJECT;
    if (listsBoxes) Ask({ObjectType::VEXA_OBJECT, {}, text});
    // The count can be read at once, since a search for boxes has already been answered when Ask()
    // returns. If it found none, the same text is looked for among the usual kind.
    if (!listsBoxes || ItemCount() == 0) Ask({searched, {}, text});
}

// Each type other than furniture and boxes counts as constructive elements. IdOf() and FillRow()
// choose their list in the same way and have to be changed together with this.
size_t ComponentAssetList::ItemCount() const {
    const DataProvider& catalogue = DataProvider::Instance();
    if (question.type == ObjectType::FURNITURE) return catalogue.currentObjectData->objects.size();
    if (question.type == ObjectType::VEXA_OBJECT) return catalogue.currentVexaObjectsList->objectVexa.size();
    return catalogue.currentConstructiveElementsData->objects.size();
}

// The item must be below ItemCount(). The reference points into the catalogue's own product, so it
// should not be kept across another filter.
const std::string& ComponentAssetList::IdOf(size_t item) const {
    const DataProvider& catalogue = DataProvider::Instance();
    if (question.type == ObjectType::FURNITURE) return catalogue.currentObjectData->objects[item]->_id;
    if (question.type == ObjectType::VEXA_OBJECT)
        return catalogue.currentVexaObjectsList->objectVexa[item]->_id;
    return catalogue.currentConstructiveElementsData->objects[item]->_id;
}

// Products may arrive one after another: the list grows where it is.
void ComponentAssetList::FillWithData(ObjectType type) {
    // An answer to an earlier question of another type is dropped here.
    if (type != question.type) return;
    const size_t count = ItemCount();
    loadingView->SetActive(false);
    nothingFound->SetText(count == 0 ? WhyNothing() : "");
    rows->Show(static_cast<int>(count), rows->Count() == 0);
    // Comes after Show(), since the offset can only be reached once the rows for it are there.
    ReturnToPlace();
    // Each arrival starts the wait anew: three batches in quick succession are spoken of once,
    // with the last count. Categories are not announced.
    telling.Stop();
    if (!question.text.empty()) telling = StartRoutine(TellFound());
}

std::string ComponentAssetList::WhyNothing() const {
    const bool areBrandsChosen = !DataProvider::Instance().settedBrandsFilters.empty();
    return question.type == ObjectType::FURNITURE && areBrandsChosen
               ? Localized("AST_12", "No hay productos de las marcas elegidas.")
               : Localized("AST_01", "No hay productos que mostrar.");
}

// To people who can't see it, once no more arrive.
engine::Routine ComponentAssetList::TellFound() const {
    constexpr double REST = 0.5;  // seconds
    co_await engine::RealSeconds(REST);
    const std::string found = Localized("AST_11", "Productos encontrados") + ": ";
    engine::Voice::say(ItemCount() > 0 ? found + std::to_string(ItemCount()) : WhyNothing());
}

// Once the list is as long again as it was.
void ComponentAssetList::ReturnToPlace() {
    // Three cases: no offset means that the opened product is to be looked for, 0 that nothing is
    // left to do, and any other value is where to scroll.
    if (!question.scrolledTo) return ShowOpened();
    if (question.scrolledTo == 0) return;
    auto& scroll = *rows->Get<engine::ScrollView>();
    scroll.SetOffset({0, *question.scrolledTo});
    // While the list is too short the offset reads back smaller, and the wish is kept for the next
    // batch. With 900 wanted and only 400 possible it stays 900; once 900 is reached it becomes 0,
    // and later batches no longer move the list.
    if (scroll.Offset().y == question.scrolledTo) question.scrolledTo = 0;
}

void ComponentAssetList::ShowOpened() {
    for (size_t item = 0; item < ItemCount(); ++item) {
        if (IdOf(item) != question.opened) continue;
        // Whole division gives the row: item 7 is in row 3, which on a phone starts at 3 * (213 +
        // 12) = 675.
        const auto row = static_cast<float>(item / TILES_A_ROW);
        rows->Get<engine::ScrollView>()->SetOffset(
            {0, row * (ROW_HEIGHT.GetSettingByCurrentPlatform() + GAP)});
        Select(question.opened);
        // Ends the search for the product, so that later arrivals don't pull the list back to it.
        // If it was not found, the offset stays unset and the next batch is looked through again.
        question.scrolledTo = 0;
        return;
    }
}

void ComponentAssetList::FillRow(int row, engine::SceneObject& object) {
    const DataProvider& catalogue = DataProvider::Instance();
    size_t index = static_cast<size_t>(row) * TILES_A_ROW;
    // Inactive tiles are included because this method may itself have hidden one earlier. With 7
    // products, row 3 starts at index 6 and its second tile is hidden.
    for (auto* tile : object.GetAllBelow<Asset_UIElement>(engine::Inactive::Include)) {
        const bool isThere = index < ItemCount();
        tile->Owner().SetActive(isThere);
        if (!isThere) continue;
        if (question.type == ObjectType::VEXA_OBJECT) {
            tile->SetAsset(catalogue.currentVexaObjectsList->objectVexa[index]);
        } else {
            tile->SetAsset(question.type == ObjectType::FURNITURE
                               ? catalogue.currentObjectData->objects[index]
                               : catalogue.currentConstructiveElementsData->objects[index]);
        }
        tile->SetSelected(tile->Id() == selected);
        // On a return only the opened product's tile will do, otherwise the first one filled.
        // TakeKeyboard() clears the flag, so no second tile gets it.
        if (takesKeyboard && (question.opened.empty() || question.opened == tile->Id())) TakeKeyboard(*tile);
        ++index;
    }
}

void ComponentAssetList::TakeKeyboard(const Asset_UIElement& tile) {
    takesKeyboard = false;
    engine::Interface::Select(tile.Owner().GetBelow<engine::Control>());
}

void ComponentAssetList::Select(const std::string& id) {
    selected = id;
    // Tiles that are filled later get their mark from selected in FillRow().
    for (auto* tile : Owner().GetAllBelow<Asset_UIElement>()) tile->SetSelected(tile->Id() == selected);
}

// --- Coming back ---

std::any ComponentAssetList::CollectData() const {
    // A hidden list has no place to come back to and gives an empty value.
    if (!Owner().IsActive()) return {};
    Question shown = question;
    shown.scrolledTo = rows->Get<engine::ScrollView>()->Offset().y;
    const engine::Control* pressed = engine::Interface::Selected();
    const auto* tile = pressed ? pressed->Owner().GetAbove<Asset_UIElement>() : nullptr;
    if (tile) shown.opened = tile->Id();
    return shown;
}

void ComponentAssetList::Restore(const std::any& data) {
    // The cast throws unless the data holds a Question, so the empty value of a hidden list must
    // not be passed in.
    Ask(std::any_cast<const Question&>(data));
}

}  // namespace app
