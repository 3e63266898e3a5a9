// Authored documents that anyone may read, straight from content/, so that an edit shows at the next request:
// settings documents, the editions' settings bundles and the table of texts.
#include <algorithm>
#include <fstream>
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

void ReplySettings(Call& call, Service& service) {
    call.SetHeader("Cache-Control", "no-cache");
    call.ReplyFile(service.options.content / "settings" / (call.Part(1) + ".json"), "application/json");
}

void ReplyBundle(Call& call, Service& service) {
    call.SetHeader("Cache-Control", "no-cache");
    call.ReplyFile(service.options.content / "settings/bundles" / (call.Part(1) + ".json"),
                   "application/json");
}

// An edition's style says only what differs from the product's own.
void ReplyStyleBundle(Call& call, Service& service) {
    std::ifstream base(service.options.content / "style/zelmora.json");
    std::ifstream changes(service.options.content / "settings/bundles" / (call.Part(1) + ".json"));
    if (!base || !changes) return call.Refuse(404, "This edition has no style of its own");
    auto style = nlohmann::ordered_json::parse(base);
    style.merge_patch(nlohmann::ordered_json::parse(changes));
    call.Reply(style);
}

}  // namespace

void AddSettings(Routes& routes) {
    routes.Get("/api/appConfig/([A-Za-z]+)", Access::Anyone, ReplySettings);
    const std::string bundles = "/bundles/(?:Development|Production)/";  // the same on this computer
    routes.Get(bundles + "(UIStyle[A-Za-z]+)", Access::Anyone, ReplyStyleBundle);
    routes.Get(bundles + "(SystemData[A-Za-z]+)", Access::Anyone, ReplyBundle);
    routes.Get("/texts/([a-z]+)\\.csv", Access::Anyone, ReplyTexts);
}

}  // namespace cloud
