// Asks for a name and two choices, and lets people add a picture of their own.
#pragma once

#include "app/ui/popups/popup_input.h"

namespace app {

// Arguments after title and message: the labels of both buttons, the field's placeholder, the labels of both
// toggles. The answer's options: whether the first toggle is on, whether the second is, and the picture as
// PNG.
class PopupInputWithToggle : public PopupInput {
public:
    engine::Ref<engine::Toggle> firstToggle, secondToggle;
    engine::Ref<engine::Button> thumbnailUpdaterButton;  // while the first toggle is on

    void Build() override;
    void Populate(const Options& args) override;
    void PopupOK() override;

private:
    void OnFirstToggle(bool isOn);
    void PickThumbnail();

    engine::Ref<engine::SceneObject> choices;
    engine::Bytes thumbnailData;
};

}  // namespace app
