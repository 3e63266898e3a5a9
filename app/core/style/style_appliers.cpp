/*
 * When enabled, the styling components fetch the installed style and push its colours and weights
 * into the elements they refer to; without a style they return and touch nothing. Those that react
 * to focus or pointer keep the style from that moment, so a style installed later shows after the
 * next enabling. LocationKeyGenericConfig works alike with texts, and needs a current
 * LocationController instead of a style.
 */
#include "app/core/style/style_appliers.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/location_controller.h"

namespace app {

using engine::Label;
using engine::Ref;

namespace {

std::shared_ptr<ApplicationStyle> InstalledStyle() {
    return ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
}

// Expects every listed element to be set; only the single text in ApplyText may be absent.
template <class Element>
void ApplyColors(const ApplicationStyle& style,
                 const std::vector<std::pair<Ref<Element>, ApplicationColor>>& elements) {
    for (const auto& [element, color] : elements) element->SetColor(style.GetColor(color));
}

void ApplyFonts(const ApplicationStyle& style, const ApplicationFontTextMeshDictionary& labels) {
    for (const auto& [label, font] : labels) label->SetWeight(style.GetFont(font));
}

void ApplyText(const ApplicationStyle& style, const Ref<Label>& text, ApplicationColor color,
               ApplicationFont font) {
    if (!text) return;
    text->SetColor(style.GetColor(color));
    text->SetWeight(style.GetFont(font));
}

}  // namespace

void ApplicationStyleButtonConfig::OnEnabled() {
    _applicationStyle = InstalledStyle();
    if (!_applicationStyle) return;
    const ApplicationStyle& style = *_applicationStyle;

    // The button wins when both are set. The cast gives both branches the common type Control*,
    // which the conditional needs.
    engine::Control* control = button ? static_cast<engine::Control*>(button.Get()) : toggle.Get();
    if (control) {
        engine::StateColors colors = control->Colors();  // keeps multiplier and fade
        colors.normal = style.GetColor(normalColor);
        colors.highlighted = style.GetColor(highlightedColor);
        colors.pressed = style.GetColor(pressedColor);
        colors.selected = style.GetColor(selectedColor);
        colors.disabled = style.GetColor(disabledColor);
        control->SetColors(colors);
    }
    ApplyText(style, text, textColor, textFont);
    ApplyColors(style, additionalImages);
    ApplyFonts(style, additionalFonts);
}

void ApplicationStyleButtonTextConfig::OnSelect() {
    // Enabling paints the text with textColor; the two colours of this class appear only once the
    // focus changes.
    if (_applicationStyle && text) text->SetColor(_applicationStyle->GetColor(textSelectedColor));
}

void ApplicationStyleButtonTextConfig::OnDeselect() {
    if (_applicationStyle && text) text->SetColor(_applicationStyle->GetColor(textNormalColor));
}

void ApplicationStyleGenericConfig::OnEnabled() {
    const auto style = InstalledStyle();
    if (!style) return;
    ApplyColors(*style, applicationColorImage);
    ApplyColors(*style, applicationColorTextMesh);
    ApplyFonts(*style, applicationFontTextMesh);
}

void ApplicationStyleImageEventsConfig::OnEnabled() {
    _applicationStyle = InstalledStyle();
    if (!_applicationStyle) return;
    _enabled = true;
    ApplyText(*_applicationStyle, text, textNormalColor, textFont);
    ApplyColors(*_applicationStyle, additionalImages);
    ApplyFonts(*_applicationStyle, additionalFonts);
}

// Changes the colours and the _enabled flag alone, without calling the component's own switch.
// Before a style is there it does nothing.
void ApplicationStyleImageEventsConfig::SetEnabled(bool enabled) {
    if (!_applicationStyle) return;
    // Has to run while _enabled is still true, as OnDeselect returns at once otherwise. It clears
    // the selection and resets the text; the next line then covers the normal colour with the
    // disabled one.
    if (!enabled) OnDeselect();
    Paint(enabled ? normalColor : disabledColor);
    _enabled = enabled;
}

void ApplicationStyleImageEventsConfig::OnSelect() {
    if (!_enabled) return;
    _selected = true;
    Paint(selectedColor);
    PaintText(textSelectedColor);
}

void ApplicationStyleImageEventsConfig::OnDeselect() {
    if (!_enabled) return;
    _selected = false;
    Paint(normalColor);
    PaintText(textNormalColor);
}

void ApplicationStyleImageEventsConfig::OnPointerEnter(const engine::Pointer&) {
    // The selected colour outranks the highlight, so the pointer changes nothing while the element
    // has the focus.
    if (_enabled && !_selected) Paint(highlightedColor);
}

void ApplicationStyleImageEventsConfig::OnPointerExit(const engine::Pointer&) {
    if (_enabled && !_selected) Paint(normalColor);
}

void ApplicationStyleImageEventsConfig::Paint(ApplicationColor imageColor) const {
    image->SetColor(_applicationStyle->GetColor(imageColor));
}

void ApplicationStyleImageEventsConfig::PaintText(ApplicationColor color) const {
    if (text) text->SetColor(_applicationStyle->GetColor(color));
}

void LocationKeyGenericConfig::OnEnabled() {
    // Without a controller onCompleted is not raised either. With one it is raised even if no key
    // had a text.
    if (!LocationController::Current()) return;
    for (const auto& [key, label] : locationKeyTextMeshFont) {
        const std::string text = LocalizationHelper().LocalizeTextId(key);
        if (!text.empty()) label->SetMarkup(text);
    }
    onCompleted.Raise();
}

}  // namespace app
