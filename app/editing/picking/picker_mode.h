// The idle mode: a tap selects what lies under it, one thing at a time.
#pragma once

#include <map>

#include "app/core/settings/panel_container.h"
#include "app/core/settings/panel_type.h"
#include "app/editing/edition_base_state.h"
#include "engine/object/scene_object.h"

namespace app {

class Entity;
class PickableEntityComponent;

class PickerMode final : public EditionBaseState, public engine::Object {
public:
    struct View;  // selecting means something else in each, and so does taking it back

    Entity* GetSelectedEntity() const;  // or null
    bool IsForMaterials() const;        // what is selected is being given one

    // Clears the selection with all that shows it; the second also closes what has opened for it.
    void DeselectAllObjects();
    void DeselectAllAndCloseMenus();
    void DeselectPlaneObjects();              // before the camera leaves the plan
    void Pick(engine::SceneObject& element);  // as a tap on it would

    void Awake() override;
    void Start() override { DeselectAllObjects(); }
    void Update() override;
    bool Escape() override;
    void End() override { DeselectAllObjects(); }

private:
    static const View* CurrentView();  // null where nothing can be selected

    void PickUnder(engine::Vector2 position);
    void CheckSelection(engine::Ref<Entity> deleted);

    engine::Ref<PickableEntityComponent> selected;
    engine::Ref<engine::SceneObject> selectedElement;
    const View* selectedIn = nullptr;
    std::map<PanelContainer, PanelType> openPanels{{PanelContainer::SIDE, PanelType::NONE},
                                                   {PanelContainer::TOP, PanelType::NONE}};
    bool isPageClosed = false;  // or replaced, while it stayed selected: another tap opens it again
};

}  // namespace app
