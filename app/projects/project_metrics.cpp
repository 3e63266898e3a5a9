/*
 * Reports a project to the usage metrics once its cart, the size of its renders and the size of
 * its file are known. The two public functions differ in the sender that they pass to Start, which
 * does nothing unless metrics are wanted. Report is a coroutine and takes the record by value,
 * because it goes on after the caller's reference may have ended.
 */
#include "app/projects/project_metrics.h"

#include <charconv>

#include "app/commerce/budget_manager.h"
#include "app/net/asset_data.h"
#include "app/net/usage_metrics.h"
#include "app/net/web_api.h"
#include "app/projects/files_size.h"
#include "app/projects/scene_low_json.h"
#include "engine/time/routine.h"

namespace app {

using Send = void (*)(const UsageMetrics::Project&);

static engine::Promise<int64_t> ProjectFileSize(const std::string& projectId) {
    engine::Promise<int64_t> size;
    WebApi::Instance()->GetAssetFileInfo(projectId, [size](const AssetFileInfoData& info) {
        int64_t bytes = 0;
        // Parsing stops at the first character that isn't a digit, so "2048 B" would count as
        // 2048. Text that doesn't begin with a number leaves bytes at 0, and the promise resolves
        // even so.
        std::from_chars(info.size.data(), info.size.data() + info.size.size(), bytes);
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
            project.budget.push_back({line.reference, line.category, line.quantity, line.unitPrice > 0});
        priced.Resolve(project);
    });
    return priced;
}

static engine::Routine Report(SceneLowJSon record, Send send) {
    const auto priced = Priced(record._id);
    // All three figures are asked for before the first co_await, so their waits overlap instead of
    // adding up.
    const auto renders = FilesSize::CalculateFileSize(record), file = ProjectFileSize(record._id);
    UsageMetrics::Project project = (co_await priced).Get();
    project.size = (co_await renders).Get() + (co_await file).Get();
    send(project);
}

static void Start(const SceneLowJSon& project, Send send) {
    if (UsageMetrics::AreWanted()) engine::Routines::Start(Report(project, send));
}

void ReportOpened(const SceneLowJSon& project) {
    Start(project, &UsageMetrics::OpenProject);
}

void ReportSaved(const SceneLowJSon& project) {
    Start(project, &UsageMetrics::SaveProject);
}

}  // namespace app
