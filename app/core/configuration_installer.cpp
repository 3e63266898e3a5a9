#include "app/core/configuration_installer.h"

#include "app/core/location_controller.h"
#include "app/core/view_settings.h"
#include "engine/host.h"
#include "engine/io/record_json.h"
#include "engine/time/log.h"

namespace app {
namespace {

template <class Section>
std::shared_ptr<ConfigurationSection> CopyOf(const Section& section) {
    return std::make_shared<Section>(section);
}

}  // namespace

ConfigurationInstaller::ConfigurationInstaller() : build(BuiltIn().zelmoraSettings) {}

void ConfigurationInstaller::InstallBuiltInSections() {
    const ConfigurationSettings& built = BuiltIn();
    for (auto& section : {CopyOf(built.clients), CopyOf(built.categoriesSettings), CopyOf(built.defaultMaterials),
                          CopyOf(built.vorlaneRenderOptions), CopyOf(built.zelmoraGlobalSettings),
                          CopyOf(built.buildSettings), CopyOf(built.paymentSettings)}) {
        sections.push_back(section);
    }
}

void ConfigurationInstaller::SetAppStyle(std::shared_ptr<ApplicationStyle> style) {
    if (!style) {
        style = GetDefaultApplicationStyle();
        engine::Log::Info("Default Style Initialized");
    }
    style->PaintInterface();
    assets.push_back(std::move(style));
}

void ConfigurationInstaller::SetSystemData(std::shared_ptr<SystemData> systemData) {
    if (!systemData) {
        systemData = GetDefaultSystemData();
        engine::Log::Info("Default System data Initialized");
    }
    assets.push_back(systemData);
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
    build.currentLanguage = LanguageFromCode(engine::Host::Current().device.UserCulture().language);
    texts.m_currentLocale = build.currentLanguage;
}

BuildPlatform CurrentPlatform() {
    const BuildPlatform platform = ConfigurationInstaller::Instance().BuildPlatform();
    if (platform < BuildPlatform::Tablet || platform > BuildPlatform::Desktop) {
        throw std::out_of_range("There is no layout " + std::to_string(static_cast<int>(platform)));
    }
    return platform;
}

}  // namespace app
