// The configuration service: the built-in settings, the sections that the server sends after the sign-in, and
// what the edition's bundles deliver.
#pragma once

#include <functional>
#include <memory>
#include <typeinfo>
#include <vector>

#include "app/core/service.h"
#include "app/core/settings/configuration_settings.h"
#include "engine/time/event.h"

namespace app {

class LocationController;

class ConfigurationInstaller : public Service<ConfigurationInstaller> {
public:
    ConfigurationInstaller();

    // --- Sections ---
    // Installs the sections of "appConfig/appSetting", or the built-in ones in a development build that asks
    // for them; then runs the continuation. When the server sends none, the built-in ones stand in for them
    // until it does.
    using Download = std::function<void(const std::string& address,
                                        std::function<void(const engine::OptionalText& document)> onAnswer)>;
    void DownloadingAppSettings(const Download& download, std::function<void()> continuation);
    bool HaveSettingsCome() const { return haveSettingsCome; }  // at the latest download
    // Fills a section from the first installed one of exactly its class. Without any it stays as it is.
    template <class Section>
    bool InstallSettings(Section& section) const {
        for (const auto& pointer : sections) {
            const ConfigurationSection& installed = *pointer;
            if (typeid(installed) != typeid(Section)) continue;
            section = static_cast<const Section&>(installed);
            return true;
        }
        return false;
    }

    // --- Assets of the settings bundles ---
    // The first that is a T; null before the settings are ready.
    template <class T>
    std::shared_ptr<T> InstallSettings() const {
        for (const auto& asset : assets) {
            if (auto found = std::dynamic_pointer_cast<T>(asset)) return found;
        }
        return nullptr;
    }
    // Runs the action when all of them are there, or now. Not when its owner is gone by then.
    void AddListenerSettingsDownloaded(engine::Object* owner, std::function<void()> action);
    void SetSettingsDownloaded();
    void SetAppStyle(std::shared_ptr<ApplicationStyle> style);   // none: the built-in one
    void SetSystemData(std::shared_ptr<SystemData> systemData);  // none: the built-in one
    std::shared_ptr<ApplicationStyle> GetDefaultApplicationStyle() const;
    std::shared_ptr<SystemData> GetDefaultSystemData() const;

    // --- The build ---
    app::BuildPlatform BuildPlatform() const { return build.buildPlatform; }
    const ClientLocalSetting& GetInstallSettings() const { return build.clientLocalSetting; }
    bool IsProductionEnvironment() const { return build.Environment == ENVIRONMENT::Production; }
    bool IsMurvale() const { return build.clientLocalSetting.CLIENT_NAME == ClientIdType::Murvale; }
    const ZelmoraSettings& Build() const { return build; }

    // --- Language ---
    static constexpr const char* CHOSEN_LANGUAGE = "language";  // a preference: its code
    void InstallZelmoraLanguage(LocationController& texts);     // the chosen one, or else the device's
    SystemLanguage GetLanguage() const;  // of the texts; before there are any, the edition's
    bool WantsItalian() const;           // which products may have, though the texts lack it

    // --- Feature switches of the build ---
    const ZelmoraGlobalSettings& Switches() const { return BuiltIn().zelmoraGlobalSettings; }
    bool GetTurntable() const { return Switches().turntable; }
    bool GetBudgetCart() const { return Switches().budgetCart; }
    bool GetVendorsPanel() const { return Switches().vendorsPanel; }
    bool GetLinkProductToWeb() const { return Switches().linkProductToWeb; }
    const WebApiSettings& AccountGateway() const { return BuiltIn().clients.apiSettings; }

private:
    static const ConfigurationSettings& BuiltIn() { return CustomZelmoraSettings::Instance().GetValue(); }
    void InstallSections(const std::string& document);
    void InstallBuiltInSections();

    ZelmoraSettings build;
    // Of two sections of a class, the first that the server has sent counts for the whole run.
    std::vector<std::shared_ptr<ConfigurationSection>> sections;
    bool haveSettingsCome = false, areStandIns = false;
    std::vector<std::shared_ptr<IRemoteConfiguration>> assets;
    engine::Event<> OnDownloadSettingsCompleted;
    bool areSettingsDownloaded = false;
};

}  // namespace app
