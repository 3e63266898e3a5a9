// A sky of the catalogue, to be chosen by its picture.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/ui/widgets/remote_picture.h"
#include "app/ui/widgets/toggle_ui_element.h"

namespace app {

class HDRToggle final : public Toggle_UIElement {
public:
    engine::Shared<engine::Texture> hdrTexture;  // once it has been chosen and has arrived
    engine::Ref<engine::Label> label, m_selectedText;
    engine::Ref<engine::Image> m_overlayPanel;
    engine::Ref<RemotePicture> thumbnail;
    std::shared_ptr<HdriMaterialJson> m_hdriMaterialJson;  // null: a picture that is no sky

    static HDRToggle& Make(engine::SceneObject& grid);

    // Lists use their tiles again, so these may be called any number of times.
    void Populate(const std::shared_ptr<HdriMaterialJson>& hdriMaterial);
    void PopulateDefault(const std::shared_ptr<HdriMaterialJson>& hdriMaterial);  // the built-in sky
    void ShowThumbnail(const engine::Shared<engine::Sprite>& picture);
    void SelectEnd();

    void ToggleOn() override;  // makes it the project's sky
    void SetSelectedColor() override;
    void SetHighLightColor() override;
    void SetNormalColor() override;
    void OnStart() override;

private:
    void Show(const std::shared_ptr<HdriMaterialJson>& hdriMaterial, const std::string& name);
    void FollowSky();
    bool IsChosenSky() const;
    void Paint(engine::Color color, int weight, engine::Color ring);
};

}  // namespace app
