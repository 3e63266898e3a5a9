// The part of the render panel that lists what was ordered of this project, the newest first.
#pragma once

#include "app/render/queue/render_queue_ui_element.h"
#include "app/ui/panels/panel_component.h"

namespace app {

class ComponentRenderQueue final : public PanelComponent {
public:
    ComponentRenderQueue() : PanelComponent(ComponentType::RENDER_QUEUE) {}

    void Build();

private:
    using States = std::vector<std::shared_ptr<RenderState>>;

    void ShowOrders();  // that the service hasn't taken yet
    void LoadRenders();
    void ProcessRendersQueue(States states, const std::vector<RenderButtonJson>& records);
    RenderQueue_UIElement* FindRow(const std::string& jobId) const;  // null: it isn't listed
    static void RemoveRender(RenderQueue_UIElement& row);
    bool IsEmpty() const { return orders->Children().empty() && list->Children().empty(); }
    void ShowText(const std::string& text);  // in place of rows

    engine::Ref<engine::SceneObject> orders, list, spinner;
    engine::Ref<engine::Label> textBackground;
    engine::Ref<engine::Button> retryButton;
};

}  // namespace app
