// The base of buttons that do something of their own, such as the entries of bars and menus.
#pragma once

#include "engine/ui/build.h"

namespace app {

// On the button's object or above it. Parts that it lacks stay nobody.
class DefaultButton : public engine::Component {
public:
    engine::Ref<engine::Image> frame;
    engine::Ref<engine::Icon> icon;
    engine::Ref<engine::Label> label;
    engine::Ref<engine::LayoutGroup> childLayoutGroup;

    engine::Button& myButton() const;
    virtual void OnButtonClick() {}
    virtual void DisableIcon();
    void UnSuscribe() { myButton().onClick.Clear(); }
    void SetElementsSize(float factor);

    void OnStart() override { myButton().onClick.Add(this, &DefaultButton::OnButtonClick); }
};

// Turns dark under the pointer, with icon and label in white.
class DefaultButtonOverlay : public DefaultButton, public engine::PointerHandler {
public:
    engine::Ref<engine::SceneObject> overlay;
    engine::Color overlayColor;

    virtual void HighLightOn();
    virtual void HighLightOff();

    void OnPointerEnter(const engine::Pointer&) override { HighLightOn(); }
    void OnPointerExit(const engine::Pointer&) override { HighLightOff(); }

private:
    void Paint(engine::Color content, bool showsOverlay);
};

}  // namespace app
