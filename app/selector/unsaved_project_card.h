// Offers the home that was open when a page closed too early, or when the sign-in expired.
#pragma once

#include "app/projects/project_scene_loader.h"
#include "app/selector/selector_layout.h"
#include "engine/ui/build.h"

namespace app {

class PopupProject;

class UnsavedProjectCard : public engine::Component {
public:
    // At the top of the column, as soon as it is known whether there is one.
    static void Add(engine::SceneObject& column, const SelectorLayout& layout, PopupProject& selector);
    void Offer();  // the latest one, in place of what it has offered before

private:
    void Show(const SceneRecords& copies);

    const SelectorLayout* layout = nullptr;
    engine::Ref<PopupProject> selector;
};

}  // namespace app
