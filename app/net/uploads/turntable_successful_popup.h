// Shows the product that a designer has just added to the catalogue, turning if there are pictures for that.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/ui/popups/multiple_button_alert_popup.h"
#include "app/ui/widgets/sprite_animator.h"

namespace app {

// The last argument is the product's record, or none.
class TurntableSuccessfulPopup : public MultipleButtonAlertPopup {
public:
    void Populate(const Options& args) override;

private:
    void AddContent(Piece card) override;
    void Show(const std::vector<engine::Shared<engine::Sprite>>& pictures);
    void OpenTurntable();

    std::shared_ptr<ObjectJson> objectJson;
    engine::Ref<SpriteAnimator> turntableAnimator;
    engine::Ref<engine::Button> turntablePopupButton;
    engine::Ref<engine::SceneObject> product, loadingSpinner;
};

}  // namespace app
