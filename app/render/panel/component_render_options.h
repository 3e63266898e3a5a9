// Size and quality of a picture, and the button that orders it. Where pictures cost credits it also says what
// a size costs and how many credits there are.
#pragma once

#include "app/render/render_controller.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/build.h"

namespace app {

class ComponentRenderOptions final : public PanelComponent {
public:
    ComponentRenderOptions() : PanelComponent(ComponentType::RENDER_OPTIONS) {}

    void Build(RenderImageType imageType, const std::shared_ptr<const RenderConfig>& config);

private:
    using Piece = engine::build::Piece;
    using Toggles = std::vector<engine::Ref<engine::Toggle>>;

    void AddSizes(Piece content);
    void AddQualities(Piece content);
    Piece AddToggle(Piece grid, Toggles& toggles, const std::string& name) const;
    void MakeRender();
    const RenderResolution& ChosenSize() const;

    // --- Credits ---
    void AddCredits(Piece actions);
    int CostOf(const RenderResolution& size) const;
    void GetUserCredits();
    void RefreshUserCredits(int credits);
    void ShowWhetherTheyDo();
    void LabelSizes();

    RenderImageType currentImageType = RenderImageType::imageView;
    std::shared_ptr<const RenderConfig> renderConfig;
    Toggles qualityToggles, resolutionToggles;  // in the order of the configuration
    engine::Ref<engine::Button> renderButton;

    std::shared_ptr<const ResolutionCredits> resolutionCredits;  // null: the service doesn't tell
    bool areCostsTold = false;                                   // or not to be had: nobody orders before
    int userCredits = RenderController::NO_ANSWER_YET;
    engine::Ref<engine::Label> creditsText;  // nobody where pictures cost nothing
};

}  // namespace app
