#include "app/commerce/usage_reports.h"

#include <charconv>

#include "app/catalogue/records/object_json.h"
#include "app/commerce/budget_manager.h"
#include "app/commerce/files_size.h"
#include "app/commerce/stock_control_factory.h"
#include "app/home/current_project.h"
#include "app/home/scene_events.h"
#include "app/net/records/asset_data.h"
#include "app/net/records/scene_low_json.h"
#include "app/net/usage_metrics.h"
#include "app/net/web_api.h"
#include "app/projects/project_events.h"
#include "engine/time/routine.h"

namespace app {

using Send = void (*)(const UsageMetrics::Project&);

static engine::Promise<int64_t> ProjectFileSize(const std::string& projectId) {
    engine::Promise<int64_t> size;
    WebApi::Instance()->GetAssetFileInfo(projectId, [size](const AssetFileInfoData* info) {
        int64_t bytes = 0;
        if (info) std::from_chars(info->size.data(), info->size.data() + info->size.size(), bytes);
        size.Resolve(bytes);
    });
    return size;
}

static engine::Promise<UsageMetrics::Project> Priced(const std::string& projectId) {
    engine::Promise<UsageMetrics::Project> priced;
    BudgetManager::GETBuyCartItems([priced, projectId](const BudgetManager::Items& items, double totalPrice) {
        UsageMetrics::Project project;
        project.id = projectId;
        project.totalPrice = static_cast<float>(totalPrice);
        for (const auto& line : items)
            project.budget.push_back({line.reference, line.category, line.quantity});
        priced.Resolve(project);
    });
    return priced;
}

static engine::Routine Report(SceneLowJSon record, Send send) {
    const auto priced = Priced(record._id);
    const auto renders = FilesSize::CalculateFileSize(record), file = ProjectFileSize(record._id);
    UsageMetrics::Project project = (co_await priced).Get();
    project.size = (co_await renders).Get() + (co_await file).Get();
    send(project);
}

static void Start(const SceneLowJSon& project, Send send) {
    if (UsageMetrics::AreWanted()) engine::Routines::Start(Report(project, send));
}

UsageReports::UsageReports() {
    SceneEvents::OnProductAdded.Add(this, &ReportAdded);
    SceneEvents::OnProductRemoved.Add(this, &ReportRemoved);
    UIEvents::OnProjectOpened.Add(this, &ReportOpened);
    UIEvents::OnProjectStored.Add(this, &ReportStored);
}

void UsageReports::ReportOpened(const SceneLowJSon& project) {
    Start(project, &UsageMetrics::OpenProject);
}

void UsageReports::ReportStored(const SceneLowJSon& project) {
    Start(project, &UsageMetrics::SaveProject);
}

// --- Furniture, not what homes are built with ---

void UsageReports::ReportAdded(const ObjectJson& product) {
    if (!UsageMetrics::AreWanted() || product.IsConstructive()) return;
    const auto& subType = product.filters.subType;
    const auto report = [project = CurrentProject::Instance().GetProjectId(), id = product._id,
                         category = subType.empty() ? engine::OptionalText() : subType.back(),
                         name = product.name](const std::string& price) {
        UsageMetrics::AddObject(project, id, category, name, price);
    };
    StockControlFactory::Instance().GetPrice(product, &ProductStockPrice::sale_price, report);
}

void UsageReports::ReportRemoved(const ObjectJson& product) {
    if (!UsageMetrics::AreWanted() || product.IsConstructive()) return;
    const auto report = [project = CurrentProject::Instance().GetProjectId(), id = product._id](
                            const std::string& price) { UsageMetrics::DeleteObject(project, id, price); };
    StockControlFactory::Instance().GetPrice(product, &ProductStockPrice::price, report);
}

}  // namespace app
