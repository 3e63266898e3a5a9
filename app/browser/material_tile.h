// A material in a list, with its picture and name. Pressed, it tells so over SceneEvents::OnSetMaterial.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "engine/ui/build.h"

namespace app {

// Scrolling gives it one material after another; pictures that come late for an earlier one are dropped.
class Material_UIElement final : public engine::Component {
public:
    static Material_UIElement& Build(engine::SceneObject& row);

    void SetMaterial(const std::shared_ptr<MaterialJson>& material);
    const std::string& Id() const;
    void SetSelected(bool isSelected);

    void OnCreated() override;

private:
    void SetThumbnail(const engine::Shared<engine::Sprite>& picture);

    engine::Ref<engine::Button> button;
    engine::Ref<engine::Image> thumbnail;
    engine::Ref<engine::Label> description;
    engine::Ref<engine::SceneObject> loading;
    std::shared_ptr<MaterialJson> m_material;
};

}  // namespace app
