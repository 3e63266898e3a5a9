/*
 * Gathers configuration in two lists and answers lookups from them. Downloaded or built-in
 * sections go into `sections`, styles and system data into `assets`; in both the first match wins,
 * so the order of insertion decides what callers get. DownloadingAppSettings fills the first list
 * and may run again at a later sign-in, adding behind what is there. SetAppStyle belongs before
 * SetSystemData, whose own style would otherwise be found first.
 */
#include "app/core/settings/configuration_installer.h"

#include "app/core/texts/location_controller.h"
#include "engine/host.h"
#include "engine/io/record_json.h"
#include "engine/time/log.h"

namespace app {
namespace {

constexpr const char* baseSettingsURL = "appConfig/appSetting";

// Made as its own class, not as the base, because InstallSettings compares the exact typeid.
template <class Section>
std::shared_ptr<ConfigurationSection> CopyOf(const Section& section) {
    return std::make_shared<Section>(section);
}

}  // namespace

// Whatever else counts for the whole run: this the service says of whoever has signed in.
static void TellWhoOwnsTheCatalogue(const std::vector<std::shared_ptr<ConfigurationSection>>& sections) {
    ZelmoraGlobalSettings* first = nullptr;
    for (const auto& section : sections) {
        auto* switches = dynamic_cast<ZelmoraGlobalSettings*>(section.get());
        // Lookups return the first of this class, so the latest answer's switch is written into
        // that one: after false, then true, the first holds true.
        if (!first) first = switches;
        if (switches) first->vendorsPanel = switches->vendorsPanel;
    }
}

// A copy: a later SetValue on CustomZelmoraSettings changes Switches(), which reads afresh, but
// not this.
ConfigurationInstaller::ConfigurationInstaller() : build(BuiltIn().zelmoraSettings) {}

void ConfigurationInstaller::DownloadingAppSettings(const Download& download,
                                                    std::function<void()> continuation) {
    if (build.useLocalSettings && !IsProductionEnvironment()) {
        InstallBuiltInSections();
        // Counts as come, though nothing was asked of the server.
        haveSettingsCome = true;
        continuation();
        return;
    }
    download(baseSettingsURL, [this, continuation](const auto& answer) {
        InstallSections(answer);
        continuation();
    });
}

void ConfigurationInstaller::InstallSections(const std::string& document) {
    auto settings = engine::ReadJson<AppSetting>(document);
    auto& sent = settings.value.Sections;
    // Done before the count, so that unknown names alone count as no sections; lookups also
    // dereference each pointer, so none may be null.
    std::erase(sent, nullptr);  // none where the name is unknown
    haveSettingsCome = !sent.empty();
    if (haveSettingsCome) {
        if (std::exchange(areStandIns, false)) sections.clear();
        sections.insert(sections.end(), sent.begin(), sent.end());
        TellWhoOwnsTheCatalogue(sections);
        return;
    }
    engine::Log::Warning("No settings came from the server: " +
                         (settings ? std::string("the document has no sections") : settings.error));
    if (!sections.empty()) return;
    // Without any section nothing could be built: the start goes on with what the build knows.
    InstallBuiltInSections();
    areStandIns = true;
}

void ConfigurationInstaller::InstallBuiltInSections() {
    const ConfigurationSettings& built = BuiltIn();
    for (auto& section :
         {CopyOf(built.clients), CopyOf(built.categoriesSettings), CopyOf(built.defaultMaterials),
          CopyOf(built.vorlaneRenderOptions), CopyOf(built.zelmoraGlobalSettings),
          CopyOf(built.buildSettings), CopyOf(built.paymentSettings)}) {
        sections.push_back(section);
    }
}

void ConfigurationInstaller::AddListenerSettingsDownloaded(engine::Object* owner,
                                                           std::function<void()> action) {
    if (areSettingsDownloaded) return action();
    OnDownloadSettingsCompleted.Add(owner, std::move(action));
}

void ConfigurationInstaller::SetSettingsDownloaded() {
    // Set before raising, so that an action which adds another listener has it run at once instead
    // of losing it to Clear().
    areSettingsDownloaded = true;
    OnDownloadSettingsCompleted.Raise();
    OnDownloadSettingsCompleted.Clear();
}

void ConfigurationInstaller::SetAppStyle(std::shared_ptr<ApplicationStyle> style) {
    if (!style) {
        style = GetDefaultApplicationStyle();
        engine::Log::Info("Default Style Initialized");
    }
    // Comes before the move, which leaves `style` empty.
    style->PaintInterface();
    assets.push_back(std::move(style));
}

void ConfigurationInstaller::SetSystemData(std::shared_ptr<SystemData> systemData) {
    if (!systemData) {
        systemData = GetDefaultSystemData();
        engine::Log::Info("Default System data Initialized");
    }
    assets.push_back(systemData);
    // Each part is listed by itself, since InstallSettings<T>() looks at the assets, not inside
    // them.
    if (systemData->style) assets.push_back(systemData->style);
    if (systemData->categoryData) assets.push_back(systemData->categoryData);
    if (systemData->renderOptionsData) assets.push_back(systemData->renderOptionsData);
}

std::shared_ptr<ApplicationStyle> ConfigurationInstaller::GetDefaultApplicationStyle() const {
    return BuiltIn().defaultApplicationStyle;
}

std::shared_ptr<SystemData> ConfigurationInstaller::GetDefaultSystemData() const {
    return BuiltIn().defaultSystemData;
}

void ConfigurationInstaller::InstallZelmoraLanguage(LocationController& texts) {
    engine::Host& host = engine::Host::Current();
    const auto chosen = host.storage.Preference(CHOSEN_LANGUAGE);
    texts.m_currentLocale = LanguageFromCode(chosen ? *chosen : host.device.UserCulture().language);
}

SystemLanguage ConfigurationInstaller::GetLanguage() const {
    const LocationController* texts = LocationController::Current();
    return texts ? texts->m_currentLocale : build.currentLanguage;
}

bool ConfigurationInstaller::WantsItalian() const {
    const LocationController* texts = LocationController::Current();
    return texts && texts->Wanted() == SystemLanguage::Italian;
}

}  // namespace app
