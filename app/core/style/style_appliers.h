// Components that give elements the edition's colours and letters, and the texts of the user's language.
// They do so whenever they are enabled; before there is a style, elements stay as designed.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "app/core/style/application_style.h"
#include "engine/ui/button.h"
#include "engine/ui/label.h"
#include "engine/ui/toggle.h"

namespace app {

using ApplicationColorImageDictionary = std::vector<std::pair<engine::Ref<engine::Image>, ApplicationColor>>;
using ApplicationColorTextMeshDictionary =
    std::vector<std::pair<engine::Ref<engine::Label>, ApplicationColor>>;
using ApplicationFontTextMeshDictionary = std::vector<std::pair<engine::Ref<engine::Label>, ApplicationFont>>;
using LocationKeyTextMeshDictionary = std::vector<std::pair<std::string, engine::Ref<engine::Label>>>;

// Styles a button, or else a toggle, with the texts and pictures around it.
class ApplicationStyleButtonConfig : public engine::Component {
public:
    engine::Ref<engine::Button> button;
    engine::Ref<engine::Toggle> toggle;
    engine::Ref<engine::Label> text;
    ApplicationColor normalColor{}, highlightedColor{}, pressedColor{}, selectedColor{}, disabledColor{},
        textColor{};
    ApplicationFont textFont{};
    ApplicationColorImageDictionary additionalImages;
    ApplicationFontTextMeshDictionary additionalFonts;

    void OnEnabled() override;

protected:
    std::shared_ptr<ApplicationStyle> _applicationStyle;
};

// Its text also shows whether it has the focus.
class ApplicationStyleButtonTextConfig : public ApplicationStyleButtonConfig,
                                         public engine::SelectionHandler {
public:
    ApplicationColor textNormalColor{}, textSelectedColor{};

    void OnSelect() override;
    void OnDeselect() override;
};

class ApplicationStyleGenericConfig : public engine::Component {
public:
    ApplicationColorImageDictionary applicationColorImage;
    ApplicationColorTextMeshDictionary applicationColorTextMesh;
    ApplicationFontTextMeshDictionary applicationFontTextMesh;

    void OnEnabled() override;
};

// Colours a picture by whether its element has the focus or lies under the pointer.
class ApplicationStyleImageEventsConfig : public engine::Component,
                                          public engine::SelectionHandler,
                                          public engine::PointerHandler {
public:
    engine::Ref<engine::Image> image;
    engine::Ref<engine::Label> text;
    ApplicationColor normalColor{}, highlightedColor{}, selectedColor{}, disabledColor{}, textNormalColor{},
        textSelectedColor{};
    ApplicationFont textFont{};
    ApplicationColorImageDictionary additionalImages;
    ApplicationFontTextMeshDictionary additionalFonts;

    // A disabled one keeps its look until it is enabled again, or hidden and shown.
    void SetEnabled(bool enabled);

    void OnEnabled() override;
    void OnSelect() override;
    void OnDeselect() override;
    void OnPointerEnter(const engine::Pointer&) override;
    void OnPointerExit(const engine::Pointer&) override;

private:
    void Paint(ApplicationColor imageColor) const;
    void PaintText(ApplicationColor color) const;

    std::shared_ptr<ApplicationStyle> _applicationStyle;
    bool _selected = false, _enabled = false;
};

// Shows localised texts. A label whose key has none keeps the text it was designed with.
class LocationKeyGenericConfig : public engine::Component {
public:
    LocationKeyTextMeshDictionary locationKeyTextMeshFont;
    engine::Event<> onCompleted;

    void OnEnabled() override;
};

}  // namespace app
