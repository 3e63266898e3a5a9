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

void ReplyTexts(Call& call, const std::string& folder) {
    std::ifstream file(folder + call.Part(1) + ".csv");
    if (!file) return call.Refuse(404, "There is no such table");
    std::ostringstream table;
    table << file.rdbuf();
    call.Reply(WithVersion(table.str()), "text/csv; charset=utf-8");
}

}  // namespace

void AddSettings(Routes& routes, Service& service) {
    const std::string content = service.options.content.string();
    const auto serve = [&](const std::string& pattern, const std::string& folder) {
        routes.Get(pattern, Access::Anyone, [=](Call& call) {
            call.SetHeader("Cache-Control", "no-cache");
            call.ReplyFile(content + folder + call.Part(1) + ".json", "application/json");
        });
    };
    serve("/api/appConfig/([A-Za-z]+)", "/settings/");
    serve("/bundles/((?:Development|Production)/[A-Za-z]+)", "/settings/bundles/");
    routes.Get("/texts/([a-z]+)\\.csv", Access::Anyone,
               [=](Call& call) { ReplyTexts(call, content + "/texts/"); });
}

}  // namespace cloud
