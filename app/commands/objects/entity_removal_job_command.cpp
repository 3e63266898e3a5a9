#include "app/commands/objects/entity_removal_job_command.h"

#include "app/catalogue/records/object_json.h"
#include "app/commerce/stock_control_factory.h"
#include "app/net/usage_metrics.h"
#include "app/projects/save_and_load_manager.h"
#include "app/rooms/location_state.h"
#include "app/scene/objects/object_3d_entity.h"
#include "app/scene/tree/scene_group_node.h"
#include "app/ui/bars/bar_events.h"

namespace app {

void EntityRemovalJobCommand::Execute() {
    Report();
    Redo();
}

void EntityRemovalJobCommand::Redo() {
    _carried.emplace(*_entity);
    _group = _entity->GetEntityNode()->GetGroup();
    LocationState::HideEntityNode(*_entity);
    _carried->ComeDown();
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

void EntityRemovalJobCommand::Undo() {
    LocationState::ShowEntityNode(*_entity);
    if (_group) _group->AddSceneNode(_entity->GetEntityNode());
    _carried->GoBack();
    UIEvents::Trigger_UpdateBuyCartIconNumber();
}

// Furniture, not what homes are built with.
void EntityRemovalJobCommand::Report() const {
    const auto* object = dynamic_cast<const Object3dEntity*>(_entity.Get());
    if (!object || !UsageMetrics::AreWanted() || object->m_objectJson->IsConstructive()) return;
    const auto report = [project = SaveAndLoadManager::Instance().GetProjectId(),
                         product = object->GetId()](const std::string& price) {
        UsageMetrics::DeleteObject(project, product, price);
    };
    StockControlFactory::Instance().GetSalePrice(*object->m_objectJson, report);
}

}  // namespace app
