// The base of toggles that do something of their own and paint themselves.
#pragma once

#include "engine/ui/build.h"

namespace app {

// On the toggle's object. One that is on keeps its look under the pointer.
class Toggle_UIElement : public engine::Component, public engine::PointerHandler {
public:
    engine::Color m_normalColor, m_highlightedColor, m_selectedColor, m_secondaryColor, m_frameNormalColor;

    engine::Toggle* m_toggle() const { return Get<engine::Toggle>(); }
    virtual void OnToggleValueChange(bool value);
    virtual void ToggleOn() { SetSelectedColor(); }
    virtual void ToggleOff() { SetNormalColor(); }
    virtual void HighLightOn() { SetHighLightColor(); }
    virtual void HighLightOff() { SetNormalColor(); }
    virtual void SetNormalColor() {}
    virtual void SetSelectedColor() {}
    virtual void SetHighLightColor() {}
    virtual void UnSuscribe() { m_toggle()->onChange.Clear(); }

    void OnCreated() override;  // switches it off
    void OnPointerEnter(const engine::Pointer&) override;
    void OnPointerExit(const engine::Pointer&) override;
};

// Frame, icon and label in the colour of the state; what it lacks stays nobody.
class DefaultToogleButton : public Toggle_UIElement {
public:
    engine::Ref<engine::Image> frameImage;
    engine::Ref<engine::Icon> icon;
    engine::Ref<engine::Label> label;

    // An option with its icon above its text. At most one option of a row is on.
    template <class T>
    static T& Make(engine::SceneObject& row, const std::string& text, const std::string& icon) {
        T& toggle = engine::build::Option(row, text, icon).FillWidth().Padding({4, 12}).template Add<T>();
        toggle.Build(row.GetOrAdd<engine::ToggleGroup>());
        return toggle;
    }

    void SetNormalColor() override { Paint(m_frameNormalColor, m_normalColor); }
    void SetSelectedColor() override { Paint(m_selectedColor, m_selectedColor); }
    void SetHighLightColor() override { Paint(m_highlightedColor, m_highlightedColor); }

    void OnStart() override { SetNormalColor(); }

private:
    void Build(engine::ToggleGroup& group);
    void Paint(engine::Color frame, engine::Color content);
};

}  // namespace app
