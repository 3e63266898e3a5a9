#include "app/core/configuration_installer.h"
#include "app/net/web_api.h"
#include "engine/io/record_json.h"
#include "engine/time/log.h"

namespace app {

static constexpr const char* baseSettingsURL = "appConfig/appSetting";

void ConfigurationInstaller::DownloadingAppSettings(std::function<void()> continuation) {
    if (build.useLocalSettings && !IsProductionEnvironment()) {
        InstallBuiltInSections();
        continuation();
        return;
    }
    WebApi::Instance()->GetPrivateEndpointCall(baseSettingsURL, [this, continuation](const std::string& answer) {
        const auto document = engine::ReadJson<AppSetting>(answer);
        const size_t before = sections.size();
        for (const auto& section : document.value.Sections) {
            if (section) sections.push_back(section);  // none where the name is unknown
        }
        if (sections.size() == before) {
            // Without any section nothing could be built or bought; the start goes on with what the build knows.
            engine::Log::Warning("No settings came from the server: " +
                                 (document ? std::string("the document has no sections") : document.error));
            InstallBuiltInSections();
        }
        continuation();
    });
}

}  // namespace app
