// Authored documents that anyone may read, straight from content/, so that an edit shows at the next request:
// settings documents, the editions' settings bundles and the table of texts.
#include "cloud/service.h"

namespace cloud {

void AddSettings(Routes& routes, Service& service) {
    const std::string content = service.options.content.string();
    const auto serve = [&](const std::string& pattern, const std::string& folder, const std::string& ending,
                           const std::string& type) {
        routes.Get(pattern, Access::Anyone, [=](Call& call) {
            call.SetHeader("Cache-Control", "no-cache");
            call.ReplyFile(content + folder + call.Part(1) + ending, type);
        });
    };
    serve("/api/appConfig/([A-Za-z]+)", "/settings/", ".json", "application/json");
    serve("/bundles/((?:Development|Production)/[A-Za-z]+)", "/settings/bundles/", ".json",
          "application/json");
    serve("/texts/([a-z]+)\\.csv", "/texts/", ".csv", "text/csv; charset=utf-8");
}

}  // namespace cloud
