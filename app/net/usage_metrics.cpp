#include "app/net/usage_metrics.h"

#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/net/web_api.h"
#include "engine/io/culture.h"

namespace app {
namespace {

using engine::Json;

void Send(Json dataProject, Json dataAsset) {
    if (!UsageMetrics::AreWanted()) return;
    WebApi::Instance()->AddMetrics(
        {{"dataProject", std::move(dataProject)}, {"dataAsset", std::move(dataAsset)}}, {});
}

struct Figures {
    std::string size, totalObjects, totalPrice;
};

void SendProjectAction(const char* action, const std::string& projectId, const Figures& figures = {},
                       Json reference = Json::array()) {
    Send({{"action", action},
          {"projectId", projectId},
          {"size", figures.size},
          {"totalObjects", figures.totalObjects},
          {"totalPrice", figures.totalPrice}},
         {{"action", ""},
          {"reference", std::move(reference)},
          {"unitPrice", ""},
          {"categories", Json::array()},
          {"description", ""}});
}

void SendAssetAction(const char* action, const std::string& projectId, const std::string& reference,
                     const std::string& category, const std::string& description,
                     const std::string& unitPrice) {
    const Json product{{"category", category}, {"reference", reference}};
    Send({{"action", ""}, {"size", ""}, {"totalObjects", ""}, {"totalPrice", ""}, {"projectId", projectId}},
         {{"action", action},
          {"reference", Json::array({product})},
          {"categories", Json::array()},
          {"description", description},
          {"unitPrice", unitPrice}});
}

Figures FiguresOf(const UsageMetrics::Project& project, std::string totalPrice) {
    int objects = 0;
    for (const auto& line : project.budget) objects += line.quantity;
    return {std::to_string(project.size), std::to_string(objects), std::move(totalPrice)};
}

engine::Culture UserCulture() {
    return engine::Host::Current().device.UserCulture();
}

}  // namespace

bool UsageMetrics::AreWanted() {
    const auto& configuration = ConfigurationInstaller::Instance();
    const std::string& excluded = configuration.GetInstallSettings().EXCLUDED_CRMACCOUNTID;
    return configuration.Switches().metrics && (excluded.empty() || Session::m_crmAccountId != excluded);
}

void UsageMetrics::CreateProject(bool fromTemplate) {
    SendProjectAction("createProject", fromTemplate ? NO_PROJECT : "");
}

void UsageMetrics::OpenProject(const Project& project) {
    SendProjectAction("openProject", project.id,
                      FiguresOf(project, engine::WriteNumber(project.totalPrice, UserCulture())));
}

void UsageMetrics::SaveProject(const Project& project) {
    Json units = Json::array();
    for (const auto& line : project.budget) {
        const Json unit{{"reference", line.reference}, {"category", line.category}};
        for (int i = 0; i < line.quantity; ++i) units.push_back(unit);
    }
    SendProjectAction("saveProject", project.id,
                      FiguresOf(project, engine::WriteNumber(project.totalPrice, "#.00", UserCulture())),
                      std::move(units));
}

void UsageMetrics::DeleteProject(const std::string& projectId) {
    SendProjectAction("deleteProject", projectId);
}

void UsageMetrics::Logout() {
    SendProjectAction("logout", "");
}

void UsageMetrics::AddObject(const std::string& projectId, const std::string& reference,
                             const std::string& category, const std::string& name, const std::string& price) {
    SendAssetAction("addObject", projectId, reference, category, name, price);
}

void UsageMetrics::DeleteObject(const std::string& projectId, const std::string& reference,
                                const std::string& price) {
    SendAssetAction("deleteObject", projectId, reference, "", "", price);
}

}  // namespace app
