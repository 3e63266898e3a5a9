#include "app/ui/hint_popup_controller.h"

#include <algorithm>
#include <array>

#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/layers.h"
#include "engine/time/tween.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

// Hints that say why something wasn't done.
static bool IsRefusal(const std::string& key) {
    constexpr std::array<std::string_view, 15> KEYS = {"HINT_04", "HINT_15", "HINT_16", "HINT_17", "HINT_18",
                                                       "HINT_19", "HINT_20", "HINT_21", "HINT_22", "HINT_23",
                                                       "HINT_24", "HINT_25", "HINT_28", "HINT_32", "HINT_33"};
    return std::find(KEYS.begin(), KEYS.end(), key) != KEYS.end();
}

void HintPopupController::OnCreated() {
    const Theme& theme = Theme::Current();
    const ConfigurationInstaller& settings = ConfigurationInstaller::Instance();
    auto style = settings.InstallSettings<ApplicationStyle>();
    if (!style) style = settings.GetDefaultApplicationStyle();
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    const float margin = isPhone ? 12 : 20, topBar = isPhone ? 56 : 72;
    Piece layer = Element(engine::Canvas::Make("Hint", Layers::HINT)).Stretch().InColumn();
    layer.Padding({margin, margin, margin + topBar, margin});
    engine::Canvas::FitToSafeArea(layer.Rect());
    Piece bubble = Row(layer, "Bubble").Gap(12).Padding({16, 6, 6, 6});
    // On a phone that lies on its side it ends where a panel begins.
    bubble.Box(theme.ink, Theme::Floating()).MaxWidth(isPhone ? 400 : 580).Hidden();
    if (isPhone) bubble.FillWidth();
    icon = Symbol(bubble, "info");
    icon->SetSolid(true).SetColor(style->activeAltColor);
    _hintText = Text(bubble, "", {14, 20, 500}).FillWidth().Tint(theme.white);
    _hintText->SetAnnounced(true);
    Piece close = IconButton(bubble, "x", LocalizationHelper::TextOr("POP_56", "Cerrar"), theme.OnDark());
    close.Get<engine::Button>().onClick.Add(this, &HintPopupController::CloseHintPopup);
    _content = bubble;
}

void HintPopupController::ShowHintPopupLocation(const std::string& newLocationKey) {
    SetHintPopupLocationText(newLocationKey);
    Drop();
}

void HintPopupController::SetHintPopupLocationText(const std::string& newLocationKey) {
    shownKey = newLocationKey;
    _hintText->SetText(LocalizationHelper().LocalizeTextId(newLocationKey));
    icon->SetName(IsRefusal(newLocationKey) ? "warning" : "info");
}

void HintPopupController::SetHintPopupLocationTextForALimitedTime(const std::string& newLocationKey,
                                                                  float limitedTime) {
    if (changeTextCoroutine.IsRunning()) return;
    changeTextCoroutine =
        StartRoutine(ShowFor(newLocationKey, limitedTime == 0 ? timeForLimitedMessages : limitedTime));
}

engine::Routine HintPopupController::ShowFor(std::string key, float seconds) {
    const std::string before = shownKey;
    ShowHintPopupLocation(key);
    co_await engine::RealSeconds(seconds);
    SetHintPopupLocationText(before);
    CloseHintPopup();
}

void HintPopupController::CloseHintPopup() {
    _content->SetActive(false);
}

void HintPopupController::CloseHintPopup(const std::string& locationKey) {
    if (shownKey == locationKey) CloseHintPopup();
}

engine::Rect HintPopupController::OnScreen() const {
    return _content->IsActive() ? _content->Get<engine::RectTransform>()->OnScreen() : engine::Rect{};
}

void HintPopupController::Drop() {
    const bool isEmpty = _hintText->Text().empty();   // the table doesn't know it
    if (isEmpty || _content->IsActiveSelf()) return;  // a new text takes the old one's place
    constexpr float HEIGHT = 8, SECONDS = 0.2f;
    _content->SetActive(true);
    if (engine::Motion::isReduced) return;
    auto& layer = *_content->Parent()->Get<engine::RectTransform>();
    engine::Tween::Value<float>(Id(), HEIGHT, 0, SECONDS,
                                [&layer](float above) {
                                    layer.SetInsets({0, 0, -above, above});
                                },
                                {.realTime = true});
}

}  // namespace app
