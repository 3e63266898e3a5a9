/*
 * Fetches settings documents over HTTP from an address made of the edition, the environment and a
 * label. Failures reach the caller as an empty text, which Load turns into a log entry and a null
 * pointer.
 */
#include "app/core/settings/addressable_resource_handler.h"

#include "app/core/settings/configuration_installer.h"
#include "engine/io/http.h"
#include "engine/time/log.h"

namespace app {

// Put together once, so a later change of the environment doesn't reach an existing instance.
AddressableResourceHandler::AddressableResourceHandler()
    : BASE_URL(ConfigurationInstaller::Instance().GetInstallSettings().ADDRESSABLE_URL + "/" +
               NameOf(ConfigurationInstaller::Instance().Build().Environment) + "/") {}

void AddressableResourceHandler::Fetch(const std::string& label,
                                       std::function<void(const std::string&)> onAnswer) {
    // The label "UIStyle" for the client Orv gives "UIStyleOrv".
    const std::string key =
        label + NameOf(ConfigurationInstaller::Instance().GetInstallSettings().CLIENT_NAME);
    engine::Http::Send(engine::Http::Get(BASE_URL + key), [onAnswer](const engine::HttpAnswer& answer) {
        // Any status but 200 counts as not found, even another successful one.
        const bool found = answer.outcome == engine::HttpAnswer::Outcome::Answered && answer.status == 200;
        onAnswer(found ? std::string(answer.body.begin(), answer.body.end()) : "");
    });
}

void AddressableResourceHandler::LogFailure(const char* kind, const std::string& mistake) {
    engine::Log::Error("Error downloading " + std::string(kind) + ": AddressableResourceHandler" +
                       (mistake.empty() ? "" : " (" + mistake + ")"));
}

}  // namespace app
