// The settings built into the application: the root of all configuration.
#pragma once

#include <memory>

#include "app/core/service.h"
#include "app/core/settings/category_data.h"
#include "app/core/settings/client_edition.h"
#include "app/core/settings/render_options.h"
#include "app/core/settings/settings_sections.h"
#include "app/core/style/application_style.h"
#include "engine/time/event.h"

namespace app {

// Content of the edition's system-data bundle.
struct SystemData : IRemoteConfiguration {
    std::shared_ptr<ApplicationStyle> style;
    std::shared_ptr<CategoryData> categoryData;
    std::shared_ptr<RenderOptionsData> renderOptionsData;

    ZELMORA_RECORD(SystemData, style, categoryData, renderOptionsData)
};

struct ConfigurationSettings {
    ZelmoraSettings zelmoraSettings;
    std::shared_ptr<SystemData> defaultSystemData;
    std::shared_ptr<ApplicationStyle> defaultApplicationStyle;
    // A default copy of every section.
    ZelmoraGlobalSettings zelmoraGlobalSettings;
    ClientSettings clients;
    DefaultMaterials defaultMaterials;
    VorlaneRenderOptions vorlaneRenderOptions;
    CategoriesSettings categoriesSettings;
    PaymentSettings paymentSettings;
    BuildSettings buildSettings;

    ZELMORA_RECORD(ConfigurationSettings, zelmoraSettings, zelmoraGlobalSettings, clients, defaultMaterials,
                   vorlaneRenderOptions, categoriesSettings, paymentSettings, buildSettings)
};

// Filled from content/ when it is first asked for. Whoever starts the application may change it before.
class CustomZelmoraSettings : public Service<CustomZelmoraSettings> {
public:
    CustomZelmoraSettings();

    const ConfigurationSettings& GetValue() const { return value; }
    void SetValue(ConfigurationSettings newValue) {
        value = std::move(newValue);
        valueChanged.Raise();
    }
    engine::Event<> valueChanged;

private:
    ConfigurationSettings value;
};

}  // namespace app
