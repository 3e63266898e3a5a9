/*
 * Puts a picture of the product into an alert popup. AddContent builds the frame, a spinner and a
 * hidden button; Populate then asks for the turntable's frames or, failing these, for the
 * thumbnail, and both answers end in Show. The pieces have to exist before Populate uses them. The
 * frames that the animator holds are also what the button passes on to the larger view.
 */
#include "app/net/uploads/turntable_successful_popup.h"

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/records/object_json.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/widgets/spinner.h"

namespace app {

using namespace engine::build;
using engine::Theme;

void TurntableSuccessfulPopup::AddContent(Piece card) {
    Piece place = Row(card).FillWidth().Padding({0, 0, 18, 0});
    product = place;
    Piece picture = Element(place, "Product").FillWidth().Height(220).Box(Theme::Current().light, {10});
    Piece frame = Element(picture, "Picture").Stretch(12);
    turntableAnimator = frame.Add<SpriteAnimator>();
    loadingSpinner = AddSpinner(picture).Pin(engine::Align::Center);
    turntablePopupButton = IconButton(picture, "arrows-clockwise", Localized("POP_85", "Ver en 360°"))
                               .Pin(engine::Align::BottomRight, {-8, 8})
                               .Hidden();
    turntablePopupButton->onClick.Add(this, &TurntableSuccessfulPopup::OpenTurntable);
}

void TurntableSuccessfulPopup::Populate(const Options& args) {
    MultipleButtonAlertPopup::Populate(args);
    objectJson = OptionAt<std::shared_ptr<ObjectJson>>(args, 5);
    // Without a record there is nothing to picture: the whole area goes, and the rest of the alert
    // stays.
    if (!objectJson) return product->SetActive(false);
    // The answers may come when the popup is gone, so the callbacks hold a Ref and test it before
    // they touch anything.
    const engine::Ref popup(*this);
    // With a thumbnail alone the button stays hidden, since there is nothing to turn.
    if (objectJson->turntable.empty() || !ConfigurationInstaller::Instance().GetTurntable()) {
        return AssetResourceHandler::GetThumbnail(*objectJson,
                                                  [popup](const engine::Shared<engine::Sprite>& picture) {
                                                      if (popup && picture) popup->Show({picture});
                                                  });
    }
    AssetResourceHandler::GetTurntable(*objectJson,
                                       [popup](const std::vector<engine::Shared<engine::Sprite>>& frames) {
                                           if (!popup) return;
                                           popup->Show(frames);
                                           popup->turntablePopupButton->Owner().SetActive(!frames.empty());
                                       });
}

// A thumbnail comes as a list of one, so both kinds of picture take the same way.
void TurntableSuccessfulPopup::Show(const std::vector<engine::Shared<engine::Sprite>>& pictures) {
    loadingSpinner->SetActive(false);
    turntableAnimator->SetFrames(pictures);
    turntableAnimator->PlayAnimation();
}

void TurntableSuccessfulPopup::OpenTurntable() {
    // Passes on the frames that are already loaded.
    UIEvents::Trigger_PopupOpen(PopupType::TURNTABLE, "", "", {{}, {}, turntableAnimator->GetFrames()});
}

}  // namespace app
