#include "app/browser/asset_tile.h"

#include "app/browser/browser_events.h"
#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/records/object_json.h"
#include "app/catalogue/records/object_vexa.h"
#include "app/editing/edition_manager.h"
#include "app/ui/widgets/press_and_hold.h"
#include "app/ui/widgets/spinner.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

// --- Its parts ---

Asset_UIElement& Asset_UIElement::Build(engine::SceneObject& row) {
    const Theme& theme = Theme::Current();
    engine::ControlLook look = theme.Tile();
    look.outline->pressed = theme.active;
    Piece tile = EmptyButton(row, look, "Product").Fill().InColumn().Padding(2);
    auto& made = tile.Add<Asset_UIElement>();
    made.button = tile;
    tile.Add<PressAndHold>();

    // Only the upper corners are round.
    Piece place = Element(tile, "Picture").Fill().Mask();
    made.ground = Element(place, "Ground").Stretch({0, 0, 0, -8}).Box(theme.light, {8});
    made.loading = AddSpinner(place).Tint(theme.mediumAlt).Pin(Align::Center);
    made.icon = Symbol(place, "cube", 48).Tint(theme.secondary).Pin(Align::Center);
    Piece picture = Element(place, "Thumbnail").Stretch(4).Box(theme.white);
    picture.Get<engine::Image>().SetKeepsAspect(true).SetCatchesPointer(false);
    made.m_image = picture;

    Piece texts = Column(tile, "Texts").FillWidth().Height(60).Padding({10, 8, 8, 4});
    made.m_name = Text(texts, "", {14, 18, 700}).FillWidth();
    made.m_brand = Text(texts, "", engine::type::Small).Tint(theme.secondary).FillWidth();
    made.m_brand->SetOverflow(engine::Overflow::Ellipsis);
    return made;
}

void Asset_UIElement::OnCreated() {
    button->onClick.Add(this, [this] { UIEvents::Trigger_SetPreviousObjectSelection(*this); });
    Get<PressAndHold>()->onTake.Add(this, &Asset_UIElement::SelectStart);
}

// --- What it shows ---

void Asset_UIElement::SetAsset(const std::shared_ptr<ObjectJson>& product) {
    if (m_objectJson == product) return;
    m_objectJson = product;
    m_vexaObjectData = nullptr;
    Show(product->_id, product->GetNameLanguage(), product->filters.brandProvider_id);
    const engine::Ref<Asset_UIElement> self = *this;
    AssetResourceHandler::GetThumbnail(
        *product,
        [self](const engine::Shared<engine::Sprite>& picture, const std::string& shownId) {
            if (self && self->id == shownId) self->SetThumbnail(picture);
        },
        id);
}

void Asset_UIElement::SetAsset(const std::shared_ptr<ObjectVexa>& box) {
    m_objectJson = nullptr;
    m_vexaObjectData = box;
    Show(box->_id, box->GetNameLanguage(), box->filter.brandProvider_id);
    loading->SetActive(false);
    icon->SetName(box->icon);
    icon->Owner().SetActive(true);
}

void Asset_UIElement::Show(const std::string& newId, const std::string& name, const std::string& brand) {
    id = newId;
    m_name->SetText(name);
    m_brand->SetText(brand);
    button->SetName(name);
    icon->Owner().SetActive(false);
    SetThumbnail(nullptr);
}

void Asset_UIElement::SetThumbnail(const engine::Shared<engine::Sprite>& picture) {
    m_image->SetSprite(picture);
    m_image->Owner().SetActive(picture != nullptr);
    loading->SetActive(picture == nullptr);
}

void Asset_UIElement::SetSelected(bool isSelected) {
    button->SetChosen(isSelected);
    ground->SetColor(isSelected ? Theme::Current().activeLight : Theme::Current().light);
}

// --- Into the room ---

// The first word says where a product belongs. Doors and windows of any size get theirs in the inspector.
void Asset_UIElement::SelectStart() {
    if (!m_objectJson || m_objectJson->filters.subType.empty() || m_objectJson->IsScalable()) return;
    UIEvents::Trigger_SetPreviousObjectSelection(*this);
    const std::string& kind = m_objectJson->filters.subType.front();
    auto& edition = *EditionManager::Instance();
    if (kind == "objeto" || kind == "techo" || kind == "decoracion") {
        edition.SetPlaceObjectMode(m_objectJson);
    } else if (kind == "pared" || kind == "puerta" || kind == "ventana") {
        edition.SetPlaceWallAssetMode(m_objectJson);
    }
}

}  // namespace app
