/*
 * Builds a catalogue tile, fills it with a product or a box, and takes that into the room. A tile
 * holds one of the two and never both; which one it is decides the picture, the page behind the
 * lower button, and whether there is anything to place yet. Pressing and holding, or dragging,
 * ends in SelectStart, a click in OnClick. What still needs a size isn't placed but answered with
 * a hint.
 */
#include "app/browser/asset_tile.h"

#include "app/browser/place_product.h"
#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/data_provider.h"
#include "app/catalogue/records/object_json.h"
#include "app/catalogue/records/object_vexa.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/edition_manager.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/panels/panel.h"
#include "app/ui/pointer/input_utils.h"
#include "app/ui/widgets/press_and_hold.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

static constexpr const char *HOW_TO_PLACE = "HINT_29", *SIZE_FIRST = "HINT_37";
static constexpr float HINT_SECONDS = 4;
static constexpr ViewSettings<float> SPACE_FOR_TEXTS{.Tablet = 62, .Mobile = 46, .Desktop = 62};

// --- Its parts ---

Asset_UIElement& Asset_UIElement::Build(engine::SceneObject& row) {
    const Theme& theme = Theme::Current();
    engine::ControlLook look = theme.Tile();
    look.outline->pressed = theme.active;
    Piece tile = EmptyButton(row, look, "Product").Fill().InColumn().Padding(2);
    // OnCreated uses button, m_moreInfoButton and the PressAndHold on this same object, so Build
    // has to set all three before that runs.
    auto& made = tile.Add<Asset_UIElement>();
    made.button = tile;
    tile.Add<PressAndHold>();

    // Only the upper corners are round.
    Piece place = Element(tile, "Picture").Fill().Mask();
    // All four corners are round by 8, but the box reaches 8 below the masked place, which cuts
    // the lower two off.
    made.ground = Element(place, "Ground").Stretch({0, 0, 0, -8}).Box(theme.light, {8});
    made.icon = Symbol(place, "cube", 48).Tint(theme.secondary).Pin(Align::Center);
    Piece picture = Element(place, "Thumbnail").Stretch(4).Box(theme.white);
    picture.Get<engine::Image>().SetKeepsAspect(true);
    made.thumbnail = RemotePicture::Make(picture);

    Piece versions = Row(place, "Versions").Pin(Align::TopLeft, {6, -6}).Height(22).Padding({7, 0}).Gap(4);
    // The label lies over the tile's button; if it caught the pointer, presses on it wouldn't
    // reach the tile.
    versions.Box(theme.white.WithAlpha(0.94f), {6}).Get<engine::Image>().SetCatchesPointer(false);
    Symbol(versions, "swatches", 14).Tint(theme.secondary);
    made.m_variants = Text(versions, "", {12, 16, 600}).Tint(theme.secondary);
    made.variantsSection = versions;
    made.m_brandIcon = PictureOf(place, nullptr, 22, 22).Pin(Align::TopRight, {-6, -6});

    // A long name, whose last word may be what counts, takes the place of the brand.
    Piece texts = Column(tile, "Texts")
                      .FillWidth()
                      .Height(SPACE_FOR_TEXTS.GetSettingByCurrentPlatform())
                      .Padding({10, 8, 8, 2})
                      .Mask();
    // The name comes first in a masked column of fixed height, so each further line of it pushes
    // the brand down until that is cut off.
    made.m_name = Text(texts, "", {14, 18, 700}).FillWidth();
    made.m_brand = Text(texts, "", engine::type::Small).Tint(theme.secondary).FillWidth();
    made.m_brand->SetOverflow(engine::Overflow::Ellipsis);

    Piece more =
        EmptyButton(tile, theme.Quiet(), "More").FillWidth().Height(44).InRow().Padding({10, 8, 0, 0});
    more.Align(Align::Left);
    made.moreInfoText = Text(more, "", {13, 17, 700}).FillWidth();
    Symbol(more, "caret-right", 16).Tint(theme.secondary);
    made.m_moreInfoButton = more;
    return made;
}

void Asset_UIElement::OnCreated() {
    button->onClick.Add(this, &Asset_UIElement::OnClick);
    m_moreInfoButton->onClick.Add(this, &Asset_UIElement::OnMoreInfoButtonClick);
    Get<PressAndHold>()->onTake.Add(this, &Asset_UIElement::SelectStart);
}

// --- What it shows ---

void Asset_UIElement::SetAsset(const std::shared_ptr<ObjectJson>& product) {
    // Compared by record and not by id: the same record again keeps its picture and asks for
    // nothing, while a record loaded anew under the same id is shown with its new name.
    if (m_objectJson == product) return;
    m_objectJson = product;
    m_vexaObjectData = nullptr;
    Show(product->_id, product->GetNameLanguage(), product->filters.brandProvider_id);
    ShowBrandIcon(product->brand);
    // Has to follow Show, because the button's name is made from the label's text, as in "Más
    // información: Sofá 3".
    SetMoreInfo(product->IsScalable());
    // The count leaves this product out: with 3 others the label says 4 versions, and with none it
    // is hidden.
    const int others = product->GetNumberOfAssetVariants();
    variantsSection->SetActive(others > 0);
    m_variants->SetText(std::to_string(others + 1) + Localized("ASSET_00", " versiones"));
    // The captured pointer keeps the record alive until the question for its picture is put.
    thumbnail->Show([product](auto onReady) { AssetResourceHandler::GetThumbnail(*product, onReady); });
}

void Asset_UIElement::SetAsset(const std::shared_ptr<ObjectVexa>& box) {
    // Boxes are filled in each time, without the comparison above, as they have no picture to
    // fetch again.
    m_objectJson = nullptr;
    m_vexaObjectData = box;
    Show(box->_id, box->GetNameLanguage(), box->filter.brandProvider_id);
    thumbnail->Hide();
    variantsSection->SetActive(false);
    ShowBrandIcon("");
    SetMoreInfo(true);
    icon->SetName(box->icon);
    // Show has just hidden the icon, so this must come after it.
    icon->Owner().SetActive(true);
}

void Asset_UIElement::Show(const std::string& newId, const std::string& name, const std::string& brand) {
    id = newId;
    m_name->SetText(name);
    m_brand->SetText(brand);
    button->SetName(name);
    // Hidden for both kinds, and only a box shows it again. Otherwise a tile that held a box
    // before would keep its icon behind a product.
    icon->Owner().SetActive(false);
}

void Asset_UIElement::ShowBrandIcon(const std::string& brandID) {
    // Without a brand nothing is looked up. A brand that has no icon ends the same way, with the
    // picture hidden.
    const auto icon = brandID.empty() ? nullptr : DataProvider::Instance().GetBrandIcon(brandID);
    m_brandIcon->SetSprite(icon).Owner().SetActive(icon != nullptr);
}

void Asset_UIElement::SetMoreInfo(bool asksForSize) {
    const std::string more =
        asksForSize ? Localized("INF_09", "Escribir medidas") : Localized("INF_07", "Más información");
    moreInfoText->SetText(more);
    m_moreInfoButton->SetName(more + ": " + m_name->Text());
}

void Asset_UIElement::SetSelected(bool isSelected) {
    button->SetChosen(isSelected);
    ground->SetColor(isSelected ? Theme::Current().activeLight : Theme::Current().light);
}

// --- Into the room ---

// What a mouse still carries of another tile isn't what people want any more.
void Asset_UIElement::Choose() {
    EditionManager::Instance()->SetIdleState();
    UIEvents::Trigger_SetPreviousObjectSelection(*this);
}

// Boxes, and doors and windows made to measure, get theirs in the inspector.
bool Asset_UIElement::HasSize() const {
    // False for a box, which has no m_objectJson, and for a product made to measure. PlaceProduct
    // is called only where this is true, so it doesn't get a null product from here.
    return m_objectJson && !m_objectJson->IsScalable();
}

static void Tell(const char* hint) {
    HintPopupController::Instance()->SetHintPopupLocationTextForALimitedTime(hint, HINT_SECONDS);
}

void Asset_UIElement::SelectStart() {
    Choose();
    HasSize() ? PlaceProduct(m_objectJson) : Tell(SIZE_FIRST);
}

// A mere click places nothing, which people don't know yet. Whoever can't drag goes on to the button that
// does.
void Asset_UIElement::OnClick() {
    // A press without a pointer, as from the keyboard, can't become a drag. It returns before
    // Choose; the page it opens has a button that places the product.
    if (InputUtils::IsPressWithoutPointer()) return OnMoreInfoButtonClick();
    Choose();
    Tell(HasSize() ? HOW_TO_PLACE : SIZE_FIRST);
}

void Asset_UIElement::OnMoreInfoButtonClick() {
    // Both are read from the members before the panel around this tile is closed; after that,
    // nothing here uses the tile any more. The tile must stand somewhere below a Panel, which the
    // next step looks up.
    const Options item = m_objectJson ? Options{m_objectJson} : Options{m_vexaObjectData};
    const PanelType inspector = m_objectJson ? PanelType::INSPECTOR : PanelType::SCALABLEINSPECTOR;
    UIEvents::Trigger_KillPanel(Owner().GetAbove<Panel>()->panelType, true);
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, inspector, item);
    EditionManager::Instance()->SetIdleState();
}

}  // namespace app
