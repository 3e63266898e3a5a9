// A material in a list, with its picture and name. Pressed, it goes to what the panel is about.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/ui/widgets/remote_picture.h"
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
    void MarkIfCurrent();

    engine::Ref<engine::Button> button;
    engine::Ref<RemotePicture> thumbnail;
    engine::Ref<engine::Label> description;
    std::shared_ptr<MaterialJson> m_material;
};

}  // namespace app
