// A material in a list, with its picture and name. Pressed, it goes to what the panel is about.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/core/latest_request.h"
#include "engine/ui/build.h"

namespace app {

// Scrolling gives it one material after another; pictures that come late for an earlier one are dropped.
class Material_UIElement final : public engine::Component {
public:
    static Material_UIElement& Build(engine::SceneObject& place);

    void SetMaterial(const std::shared_ptr<MaterialJson>& material);
    const std::string& Id() const;

    void OnStart() override;

private:
    void SetThumbnail(const engine::Shared<engine::Sprite>& sprite);
    void MarkIfCurrent();

    engine::Ref<engine::Button> button;
    engine::Ref<engine::Image> thumbnail;
    engine::Ref<engine::Label> description;
    engine::Ref<engine::SceneObject> loading;
    std::shared_ptr<MaterialJson> m_material;
    LatestRequest picture;
};

}  // namespace app
