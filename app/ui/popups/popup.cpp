/*
 * Fills a popup's texts, turns clicks into answers and builds the card that small popups share. An
 * answer has two ways: if there is an `opener`, Reply() closes the popup and tells only him;
 * otherwise TellAll() raises a common event. Listen() connects the buttons and fields it finds, so
 * they must have been made before.
 */
#include "app/ui/popups/popup.h"

#include <algorithm>

#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/hint_popup_controller.h"
#include "engine/time/tween.h"
#include "engine/ui/safe_area.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

constexpr float MARGIN = 20;  // around a card on a small screen
constexpr float RISE = 8, RISE_SECONDS = 0.16f;

// --- Filling and answering ---

static void Fill(const engine::Ref<engine::Label>& label, const Options& args, size_t index) {
    if (!label) return;
    label->SetMarkup(OptionAt<std::string>(args, index));
    // A label without text is hidden altogether, and comes back when a later filling has one.
    label->Owner().SetActive(!label->Text().empty());
}

static void FillButton(const engine::Ref<engine::Label>& label, const Options& args, size_t index,
                       const char* key, const char* builtIn) {
    if (!label) return;
    const auto text = OptionAt<std::string>(args, index);
    // An empty label falls back to the localized standard text, so openers can leave theirs out.
    label->SetText(text.empty() ? Localized(key, builtIn) : text);
}

void Popup::Populate(const Options& args) {
    Fill(title, args, 0);
    Fill(message, args, 1);
    FillButton(OKLabel, args, 2, "POP_00", "Aceptar");
    FillButton(cancelLabel, args, 3, "POP_01", "Cancelar");
}

void Popup::Listen() {
    if (OKButton) OKButton->onClick.Add(this, &Popup::PopupOK);
    if (cancelButton) cancelButton->onClick.Add(this, &Popup::PopupCancel);
    if (closeButton) closeButton->onClick.Add(this, &Popup::PopupClose);
    // Hidden fields too, so that one shown later also submits.
    for (auto* field : Owner().GetAllBelow<engine::InputField>(engine::Inactive::Include))
        field->onSubmit.Add(this, &Popup::Submit);
}

void Popup::Submit(const std::string&) {
    // Goes through the button's click, so that submitting a field does whatever OK does. Without
    // an OK button nothing happens.
    if (OKButton) OKButton->Click();
}

void Popup::PopupOK() {
    if (!Reply(Answer::YES)) TellAll(UIEvents::OnPopupOK);
}

void Popup::PopupCancel() {
    if (!Reply(Answer::NO)) TellAll(UIEvents::OnPopupCancel);
}

// Without an opener the cross is the same as cancelling, including what a derived kind does in
// PopupCancel().
void Popup::PopupClose() {
    if (!Reply(Answer::CLOSED)) PopupCancel();
}

bool Popup::Reply(Answer answer, const std::string& text) {
    if (!opener) return false;
    // Emptied first, so the opener is told at most once. The popup is closed before he is told,
    // because closing goes by kind: a popup of the same kind opened in his answer would otherwise
    // be closed with it.
    const AnswerTo tell = std::exchange(opener, nullptr);
    UIEvents::Trigger_PopupKill(myType);
    tell(answer, text);
    return true;
}

void Popup::TellAll(HubEvent<void()>& answer) const {
    // Listeners have to close the popup themselves; if there are none, it closes here.
    answer.HasListeners() ? answer() : UIEvents::Trigger_PopupKill(myType);
}

void Popup::Activate(bool status) {
    Owner().SetActive(status);
}

// A field to type in comes first, then OK, then whatever control there is.
engine::Control* Popup::First() const {
    if (auto* field = Owner().GetBelow<engine::InputField>()) return field;
    return OKButton ? OKButton.Get() : Owner().GetBelow<engine::Control>();
}

// --- The look of small popups ---

Piece Popup::MakeCard(float width) {
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece window = Scroll(Owner(), "Window").Stretch();
    window.Add<engine::SafeArea>();
    Piece frame = Piece(Inside(window)).Padding(MARGIN).Align(Align::Center);
    frame.Rect().SetSizing(engine::Sizing::Fill, engine::Sizing::Cover);
    Piece card =
        Column(frame, "Card").FillWidth().MaxWidth(width).Box(Theme::Current().white, Theme::Popup());
    card.Padding(isPhone ? engine::Insets{20, 20, 24, 20} : engine::Insets{28, 28, 28, 24});
    card.Add<ClearOfHints>();

    Piece texts = Column(card, "Texts").FillWidth().Gap(8);
    // The cross may stand beside it.
    Piece heading = Row(texts).FillWidth().Padding({0, 44, 0, 0});
    title = Text(heading, "", engine::type::PanelTitle).FillWidth();
    message = Text(texts, "", engine::type::Lead).FillWidth();

    // From now on OnEnabled() repeats the rise; kinds without this card appear at once.
    isCard = true;
    Rise();
    return card;
}

// Also when it comes back: what was hidden on its way up would stay half transparent.
void Popup::OnEnabled() {
    if (isCard) Rise();
}

void Popup::Rise() {
    auto& fading = Owner().GetOrAdd<engine::ElementGroup>();
    auto& place = *Get<engine::RectTransform>();
    // With reduced motion the card still fades in, but stays in its place.
    const float rise = engine::Motion::isReduced ? 0 : RISE;
    const auto step = [&fading, &place, rise](float way) {
        fading.SetOpacity(way);
        // The two insets are opposite, so the card moves without changing its height: 8 and -8 at
        // the beginning, 4 and -4 half way, 0 at the end.
        place.SetInsets({0, 0, rise * (1 - way), rise * (way - 1)});
    };
    engine::Tween::Run(Id(), RISE_SECONDS, step, {.easing = engine::easing::QuadOut, .realTime = true});
}

namespace {

// Sets the height of one part after every frame so that its whole card fits into the window,
// whatever else in the card has grown or shrunk.
class PartInSight final : public engine::Component {
public:
    engine::Ref<engine::RectTransform> card;
    std::function<float()> wantedHeight;

    void OnAfterFrame() override {
        auto& part = *Get<engine::RectTransform>();
        const float window = card->Parent()->Parent()->Size().y, others = card->Size().y - part.Size().y;
        // In a window of 600 with 300 for the rest of the card, 260 are left after both margins: a
        // wanted 400 becomes 260, a wanted 200 stays. In a window of 400 only 60 would be left, so
        // it gets LEAST.
        part.SetHeight(std::min(wantedHeight(), std::max(LEAST, window - 2 * MARGIN - others)));
    }

private:
    static constexpr float LEAST = 100;  // then the card scrolls
};

}  // namespace

// The part must lie inside the card, as its height is taken off the card's. `wantedHeight` is
// asked in every frame, so what it refers to must live as long as the part.
void Popup::KeepInSight(Piece card, Piece part, std::function<float()> wantedHeight) {
    auto& kept = part.Add<PartInSight>();
    kept.card = card.Rect();
    kept.wantedHeight = std::move(wantedHeight);
}

void Popup::AddButtons(Piece card, bool withCancel) {
    const Theme& theme = Theme::Current();
    const bool isPhone = IsUprightPhone();
    Piece buttons = isPhone ? Column(card, "Buttons") : Row(card, "Buttons").Align(Align::Right);
    buttons.FillWidth().Gap(10).Padding({0, 0, 24, 0});
    const auto add = [&](const engine::ControlLook& look) {
        Piece button = TextButton(buttons, "", look);
        if (isPhone) button.Height(48).FillWidth();
        return button;
    };
    // The thumb finds the main one first.
    if (isPhone) OKButton = add(theme.Primary());
    // The order of making is the order on the screen: OK is on top in the phone's column and last
    // in the row elsewhere.
    if (withCancel) cancelButton = add(theme.Secondary());
    if (!isPhone) OKButton = add(theme.Primary());
    OKLabel = OKButton->Owner().GetBelow<engine::Label>();
    if (withCancel) cancelLabel = cancelButton->Owner().GetBelow<engine::Label>();
}

void Popup::AddCross(Piece card) {
    // Outside the group, so that the card's column doesn't place it and it can sit in the corner.
    closeButton =
        IconButton(card, "x", Localized("POP_56", "Cerrar")).OutsideGroup().Pin(Align::TopRight, {-14, -14});
}

}  // namespace app
