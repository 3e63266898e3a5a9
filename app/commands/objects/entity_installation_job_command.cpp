#include "app/commands/objects/entity_installation_job_command.h"

#include "app/catalogue/assets/memory_usage.h"
#include "app/catalogue/records/object_json.h"
#include "app/commerce/stock_control_factory.h"
#include "app/net/usage_metrics.h"
#include "app/projects/save_and_load_manager.h"
#include "app/rooms/location_state.h"
#include "app/scene/entity.h"
#include "app/ui/bars/bar_events.h"

namespace app {

// --- Any object ---

void EntityInstallationJobCommand::Place() {
    _entity = InstantiateAndPlaceEntity();
}

void EntityInstallationJobCommand::Undo() {
    isUndone = true;
    if (_entity) LocationState::HideEntityNode(*_entity);
}

void EntityInstallationJobCommand::Redo() {
    isUndone = false;
    _entity ? LocationState::ShowEntityNode(*_entity) : Place();
}

void EntityInstallationJobCommand::Destroy() {
    if (isUndone && _entity) _entity->DestroyMe();
}

// --- Products ---

void ProductInstallationJobCommand::Place() {
    if (!MemoryUsage::Instance().IsThereAvailableMemory())
        return MemoryUsage::Instance().ShowMemoryUsagePopup({}, false);
    EntityInstallationJobCommand::Place();
    Report();
    if (IsForSale(*_selectedObjectJson)) UIEvents::Trigger_UpdateBuyCartIconNumber();
}

void ProductInstallationJobCommand::Report() const {
    if (!UsageMetrics::AreWanted() || _selectedObjectJson->IsConstructive()) return;
    const auto report = [project = SaveAndLoadManager::Instance().GetProjectId(),
                         product = _selectedObjectJson](const std::string& price) {
        const auto& subType = product->filters.subType;
        UsageMetrics::AddObject(project, product->_id, subType.empty() ? "" : subType.back(), product->name,
                                price);
    };
    StockControlFactory::Instance().GetSalePrice(*_selectedObjectJson, report);
}

}  // namespace app
