#include "app/browser/light/component_hdr.h"

#include "app/core/texts/localization_helper.h"

namespace app {

HDRView& HDRView::Make(engine::SceneObject& parent) {
    engine::build::Piece scroll = engine::build::Scroll(parent, "Skies");
    auto& view = scroll.Add<HDRView>();
    // Leaves room for the ring around a chosen one.
    view.parentTransform = engine::build::Grid(engine::build::Inside(scroll), 2).Padding(5).Gap({12, 14});
    return view;
}

void ComponentHDR::Populate(const Options& args) {
    toggleList.clear();
    const auto view = OptionAt<engine::Ref<HDRView>>(args, 0);
    if (!view) return;
    for (const HDRToggleStruct& one : hdrToggles) {
        HDRToggle& toggle = HDRToggle::Make(*view->parentTransform);
        if (one.icon) toggle.ShowThumbnail(one.icon);
        toggle.hdrTexture = one.hdrTexture;
        toggle.label->SetText(Localized(one.locationKey, one.label));
        toggle.m_selectedText->SetText(Localized(selectedHDRLocationKey, ""));
        toggleList.emplace_back(toggle);
    }
}

void ComponentHDR::UnSubscribe() {
    for (const auto& toggle : toggleList) {
        if (toggle) toggle->UnSuscribe();
    }
}

}  // namespace app
