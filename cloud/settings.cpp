// Authored documents that anyone may read, straight from content/, so that an edit shows at the next request:
// settings documents, the editions' settings bundles and the table of texts.
#include <algorithm>
#include <fstream>
#include <optional>
#include <sstream>

#include "cloud/secrets.h"
#include "cloud/service.h"

namespace cloud {

namespace {

// Clients keep their copy until the first cell of the second line changes. It is made here, where no editor
// of the texts can forget it.
std::string WithVersion(const std::string& table) {
    const size_t headerEnd = std::min(table.find('\n'), table.size());
    const std::string version = Fingerprint(table).substr(0, 12);
    std::string line = "\n" + version;
    for (auto i = std::count(table.begin(), table.begin() + headerEnd, ','); i > 0; --i)
        line += "," + version;
    return table.substr(0, headerEnd) + line + table.substr(headerEnd);
}

void ReplyTexts(Call& call, Service& service) {
    std::ifstream file(service.options.content / "texts" / (call.Part(1) + ".csv"));
    if (!file) return call.Refuse(404, "There is no such table");
    std::ostringstream table;
    table << file.rdbuf();
    std::string text = table.str();
    while (text.ends_with('\n')) text.pop_back();  // clients would take the rest for a text without a key
    call.Reply(WithVersion(text), "text/csv; charset=utf-8");
}

// Who has signed in also gets the keys to the retailers' services, and learns whether the catalogue is
// theirs.
void ReplyAppSettings(Call& call, Service& service) {
    std::ifstream file(service.options.content / "settings/appSetting.json");
    auto settings = nlohmann::ordered_json::parse(file);
    if (!call.Header("token").empty()) {
        if (!SignIn(call, service)) return;
        for (auto& section : settings.at("Sections")) {
            if (section.contains("controlStock")) section["controlStock"].update(RetailerKeys(call, service));
            if (section.contains("vendorsPanel")) section["vendorsPanel"] = call.user.id == service.owner;
        }
    }
    call.SetHeader("Cache-Control", "no-store");
    call.Reply(settings);
}

void ReplySettings(Call& call, Service& service) {
    call.SetHeader("Cache-Control", "no-cache");
    call.ReplyFile(service.options.content / "settings" / (call.Part(1) + ".json"), "application/json");
}

// An edition's file says only what differs from the product's own style.
std::optional<nlohmann::ordered_json> StyleOf(const std::string& edition, const Service& service) {
    std::ifstream base(service.options.content / "style/zelmora.json");
    std::ifstream changes(service.options.content / "settings/bundles" / ("UIStyle" + edition + ".json"));
    if (!base || !changes) return std::nullopt;
    auto style = nlohmann::ordered_json::parse(base);
    style.merge_patch(nlohmann::ordered_json::parse(changes));
    return style;
}

void ReplyStyle(Call& call, Service& service) {
    const auto style = StyleOf(call.Part(1), service);
    style ? call.Reply(*style) : call.Refuse(404, "There is no such edition");
}

void ReplySystemData(Call& call, Service& service) {
    const auto style = StyleOf(call.Part(1), service);
    std::ifstream categories(service.options.content / "settings/categories.json");
    if (!style || !categories) return call.Refuse(404, "There is no such edition");
    call.Reply({{"style", *style}, {"categoryData", nlohmann::ordered_json::parse(categories)}});
}

}  // namespace

void AddSettings(Routes& routes) {
    routes.Get("/api/appConfig/appSetting", Access::Anyone, ReplyAppSettings);
    routes.Get("/api/appConfig/([A-Za-z]+)", Access::Anyone, ReplySettings);
    const std::string bundles = "/bundles/(?:Development|Production)/";  // the same on this computer
    routes.Get(bundles + "UIStyle([A-Za-z]+)", Access::Anyone, ReplyStyle);
    routes.Get(bundles + "SystemData([A-Za-z]+)", Access::Anyone, ReplySystemData);
    routes.Get("/texts/([a-z]+)\\.csv", Access::Anyone, ReplyTexts);
}

}  // namespace cloud
