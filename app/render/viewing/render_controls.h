// What stands around a render that people look at: its name, the way out and, once it has come, what to do
// with it.
#pragma once

#include "app/render/viewing/native_image_adjuster.h"
#include "engine/ui/build.h"

namespace app {

class RenderControls : public engine::Component {
public:
    static RenderControls& Make(engine::build::Piece place);

    engine::Ref<engine::Button> closeButton;  // whoever shows the render closes it

    void SetImage(const engine::Shared<engine::Texture>& texture, const std::string& name);
    void SetProjectRelated(const std::string& id);  // shows the way there if it still exists
    // Sliders for a raw picture, and who shows what they make of it.
    using Show = std::function<void(const engine::Shared<engine::Texture>& picture)>;
    void SetAdjuster(std::shared_ptr<NativeImageAdjuster> newAdjuster, Show newShow);
    float HeightBelow() const;  // of what stands below the picture

private:
    void AddAdjustment(engine::SceneObject& place);
    void AdjustImage();
    engine::Routine FinishAtRest();
    void FinishImageAdjustment();
    void ResetImageAdjustment();
    void DownloadImage();
    void OpenProject();

    engine::Ref<engine::Label> title;
    engine::Ref<engine::SceneObject> spinner;
    engine::Ref<engine::Button> downloadButton, openProjectButton;
    engine::Shared<engine::Texture> image;
    std::string imageName, projectId;

    std::shared_ptr<NativeImageAdjuster> adjuster;
    Show show;
    engine::Ref<engine::SceneObject> imageAdjustmentView;
    engine::Ref<engine::Slider> brightnessSlider, contrastSlider;
    engine::RoutineHandle finishing;
};

}  // namespace app
