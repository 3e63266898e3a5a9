#include "app/browser/light/hdr_toggle.h"

#include "app/catalogue/records/hdri_material_json.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/asset_list_object_type.h"
#include "app/ui/events/browser_events.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"

namespace app {

using namespace engine::build;
using engine::Align;

static DirectionalLightController& Sun() {
    return *Scenery::Instance().m_dirLightController;
}

HDRToggle& HDRToggle::Make(engine::SceneObject& grid) {
    constexpr float RADIUS = 8, PICTURE_HEIGHT = 72;
    const auto& theme = engine::Theme::Current();
    Piece tile = Column(grid, "Sky").FillWidth().Gap(6);
    tile.Add<engine::Toggle>().SetGroup(&grid.GetOrAdd<engine::ToggleGroup>());
    Piece picture =
        Element(tile, "Picture").FillWidth().Height(PICTURE_HEIGHT).Box(theme.mediumLight, {RADIUS});
    Piece thumbnail = Element(picture, "Thumbnail").Stretch().Box(engine::Color::White(), {RADIUS});
    Piece ring = Element(picture, "Ring").Stretch().Box(engine::Color::Clear(), {RADIUS, 3, theme.active, 2});
    Piece selectedText =
        Text(picture, "", engine::type::Caption).Pin(Align::Bottom, {0, 6}).Tint(theme.white);
    Piece name = Text(tile, "", {14, 18, 600});

    auto& toggle = tile.Add<HDRToggle>();
    toggle.m_normalColor = theme.ink;
    toggle.m_highlightedColor = theme.active.WithAlpha(0.4f);
    toggle.m_selectedColor = theme.active;
    toggle.thumbnail = RemotePicture::Make(thumbnail);
    toggle.m_overlayPanel = ring;
    toggle.m_selectedText = selectedText;
    toggle.label = name;
    toggle.SetNormalColor();
    return toggle;
}

// --- What it shows ---

void HDRToggle::Populate(const std::shared_ptr<HdriMaterialJson>& hdriMaterial) {
    Show(hdriMaterial, hdriMaterial->GetHDRINameLanguage());
    thumbnail->Show([hdriMaterial](auto onReady) { hdriMaterial->GetThumbnailFilterButtonTest(onReady); });
}

void HDRToggle::PopulateDefault(const std::shared_ptr<HdriMaterialJson>& hdriMaterial) {
    Show(hdriMaterial, Localized("ENV_15", "Cielo azul"));
    ShowThumbnail(hdriMaterial->m_thumbnail);
    hdrTexture = hdriMaterial->m_hdriTexture;
}

void HDRToggle::Show(const std::shared_ptr<HdriMaterialJson>& hdriMaterial, const std::string& name) {
    m_hdriMaterialJson = hdriMaterial;
    hdrTexture = nullptr;
    label->SetText(name);
    m_toggle()->SetInteractable(true);
    FollowSky();
}

void HDRToggle::ShowThumbnail(const engine::Shared<engine::Sprite>& picture) {
    thumbnail->Show([picture](auto onReady) { onReady(picture); });
}

void HDRToggle::SetNormalColor() {
    Paint(m_normalColor, 600, engine::Color::Clear());
}

void HDRToggle::SetHighLightColor() {
    Paint(m_normalColor, 600, m_highlightedColor);
}

void HDRToggle::SetSelectedColor() {
    Paint(m_selectedColor, 800, m_selectedColor);
    m_selectedText->Owner().SetActive(true);
}

void HDRToggle::Paint(engine::Color color, int weight, engine::Color ring) {
    label->SetColor(color);
    label->SetWeight(weight);
    engine::BoxLook look = m_overlayPanel->Look();
    look.outlineColor = ring;
    m_overlayPanel->SetLook(look);
    m_selectedText->Owner().SetActive(false);
}

void HDRToggle::SelectEnd() {
    if (!m_toggle()->IsOn()) SetNormalColor();
}

// --- The project's sky ---

void HDRToggle::OnStart() {
    Sun().OnTurned.Add(this, &HDRToggle::FollowSky);
    FollowSky();
}

bool HDRToggle::IsChosenSky() const {
    return m_hdriMaterialJson && m_hdriMaterialJson->_id == Sun().lastHdriId;
}

void HDRToggle::FollowSky() {
    if (m_hdriMaterialJson) m_toggle()->SetOn(IsChosenSky());
}

void HDRToggle::ToggleOn() {
    SetSelectedColor();
    if (IsChosenSky()) return;  // it only follows
    UIEvents::Trigger_ClearPreviousObjectSelection(Object_Type::HDRI);
    if (!m_hdriMaterialJson) return;
    // This tile may show another sky by the time the picture arrives, or be gone.
    Sun().ChooseSky(*m_hdriMaterialJson, [self = engine::Ref(*this), chosen = m_hdriMaterialJson](
                                             const engine::Shared<engine::Texture>& picture) {
        if (self && self->m_hdriMaterialJson == chosen) self->hdrTexture = picture;
    });
    m_toggle()->Select();
    UIEvents::Trigger_SetPreviousObjectSelection(engine::Ref<engine::Component>(*this));
}

}  // namespace app
