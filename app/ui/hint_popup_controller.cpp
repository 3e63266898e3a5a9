/*
 * Keeps one bubble for all hints and fills it with the text of a key. A plain hint sets its text
 * and then drops into place, and a timed one takes the same way inside a routine, which later puts
 * the earlier key back and hides the bubble. While the bubble is active, its place is measured
 * anew in each frame against the elements that registered themselves in a list shared by the whole
 * file, and it becomes narrower or moves down to leave them free.
 */
#include "app/ui/hint_popup_controller.h"

#include <algorithm>

#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/layers.h"
#include "engine/time/tween.h"
#include "engine/ui/safe_area.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

// Plain pointers that own nothing: an element is in here from OnEnabled to OnDisabled. Their order
// doesn't matter, since StandClear takes only the smallest room and the greatest lowering.
static std::vector<const ClearOfHints*> keptClear;

void ClearOfHints::OnEnabled() {
    keptClear.push_back(this);
}
void ClearOfHints::OnDisabled() {
    std::erase(keptClear, this);
}

// On a phone that lies on its side it ends where a panel begins.
static float Widest() {
    return CurrentPlatform() == BuildPlatform::Mobile ? 400 : 580;
}

// The bubble is built once and stays hidden until Drop. LowerBy comes last because it sets the
// padding of the layer through _content.
void HintPopupController::OnCreated() {
    const Theme& theme = Theme::Current();
    const ConfigurationInstaller& settings = ConfigurationInstaller::Instance();
    auto style = settings.InstallSettings<ApplicationStyle>();
    if (!style) style = settings.GetDefaultApplicationStyle();
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece layer = Element(engine::Canvas::Make("Hint", Layers::HINT)).Stretch().InColumn();
    layer.Add<engine::SafeArea>();
    Piece bubble = Row(layer, "Bubble").Gap(12).Padding({16, 6, 6, 6});
    bubble.Box(theme.ink, Theme::Floating()).MaxWidth(Widest()).Hidden();
    if (isPhone) bubble.FillWidth();
    icon = Symbol(bubble, "info");
    icon->SetSolid(true).SetColor(style->activeAltColor);
    _hintText = Text(bubble, "", {14, 20, 500}).FillWidth().Tint(theme.white);
    _hintText->SetAnnounced(true);
    closeButton = IconButton(bubble, "x", "", theme.OnDark());
    closeButton->onClick.Add(this, &HintPopupController::CloseHintPopup);
    _content = bubble;
    LowerBy(0);
}

// On a phone that lies on its side the home needs all the height: there they stand in the top bar, beside its
// buttons.
void HintPopupController::LowerBy(float height) {
    // The padding is set as a whole, so the usual top is worked out again each time. An upright
    // phone gets 56 + 12 = 68, a desktop 72 + 20 = 92, and a low phone just 4, each plus the
    // lowering.
    constexpr float IN_BAR = 4;
    lowered = height;
    isInBar = IsLowPhone();
    const float margin = CurrentPlatform() == BuildPlatform::Mobile ? 12 : 20;
    const float top = isInBar ? IN_BAR : TOP_BAR_HEIGHT.GetSettingByCurrentPlatform() + margin;
    Piece(*_content->Parent()).Padding({margin, margin, top + lowered, margin});
}

void HintPopupController::OnFrame() {
    if (_content->IsActive()) StandClear();
}

// Heights count upward here. Adding what it was lowered by gives the place where the bubble would
// hang by itself; measured from its present place, it would spring back as soon as it had got out
// of the way.
void HintPopupController::StandClear() {
    constexpr float GAP = 8, NARROWEST = 260;
    engine::Rect usual = OnScreen();
    usual.y += lowered;
    float room = Widest(), needed = 0;
    for (const ClearOfHints* one : keptClear) {
        const engine::Rect kept = one->Get<engine::RectTransform>()->OnScreen();
        // Whatever lies wholly above or below the usual place is no obstacle, and touching edges
        // count as apart.
        if (kept.Bottom() >= usual.Top() || kept.Top() <= usual.Bottom()) continue;
        const float beside = kept.Left() - GAP - usual.Left();
        // Standing beside is preferred. With the bubble starting at 20 and an element at 400, 372
        // remain and become the greatest width; with the element at 200 only 172 would remain, so
        // the bubble goes below if the two overlap.
        if (beside >= NARROWEST) {
            room = std::min(room, beside);
        } else if (const float below = usual.Top() - kept.Bottom() + GAP;
                   usual.Overlaps(kept) && below <= usual.Bottom()) {  // still in the window
            needed = std::max(needed, below);
        }
    }
    // The width starts at 0, so the first frame sets it in any case; later ones touch the layout
    // only after a change.
    if (room != std::exchange(width, room)) Piece(*_content).MaxWidth(room);
    // A phone that was turned needs a new padding even if the lowering is the same.
    if (needed != lowered || isInBar != IsLowPhone()) LowerBy(needed);
}

// The text has to be set first, since Drop looks at the label to see whether there is anything to
// show.
void HintPopupController::ShowHintPopupLocation(const std::string& newLocationKey, Kind kind) {
    SetHintPopupLocationText(newLocationKey, kind);
    Drop();
}

void HintPopupController::SetHintPopupLocationText(const std::string& newLocationKey, Kind kind) {
    shownKey = newLocationKey;
    _hintText->SetText(LocalizationHelper().LocalizeTextId(newLocationKey));
    icon->SetName(kind == Kind::Refusal ? "warning" : "info");
    // The bubble is older than the texts, and people may change their language.
    closeButton->SetName(Localized("POP_56", "Cerrar"));
}

void HintPopupController::SetHintPopupLocationTextForALimitedTime(const std::string& newLocationKey,
                                                                  float limitedTime) {
    ShowForALimitedTime(newLocationKey, limitedTime, Kind::Advice);
}

void HintPopupController::Refuse(const std::string& reasonKey, float seconds) {
    ShowForALimitedTime(reasonKey, seconds, Kind::Refusal);
}

void HintPopupController::ShowForALimitedTime(const std::string& key, float seconds, Kind kind) {
    // Nothing is queued: the running hint keeps its text and its time.
    if (changeTextCoroutine.IsRunning()) return;
    changeTextCoroutine = StartRoutine(ShowFor(key, seconds == 0 ? timeForLimitedMessages : seconds, kind));
}

// The key is taken by value, because the routine goes on after the caller's string may be gone.
engine::Routine HintPopupController::ShowFor(std::string key, float seconds, Kind kind) {
    const std::string before = shownKey;
    ShowHintPopupLocation(key, kind);
    co_await engine::RealSeconds(seconds);
    SetHintPopupLocationText(before);
    CloseHintPopup();
}

// Only hides the bubble; its text and shownKey stay as they are.
void HintPopupController::CloseHintPopup() {
    _content->SetActive(false);
}

// Lets a caller take back its own hint without closing another that has replaced it.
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
    // Both insets change by the same amount, so the layer sinks by 8 without changing its size.
    // The padding, which LowerBy sets, isn't touched by this.
    engine::Tween::Value<float>(Id(), HEIGHT, 0, SECONDS,
                                [&layer](float above) {
                                    layer.SetInsets({0, 0, -above, above});
                                },
                                {.realTime = true});
}

}  // namespace app
