// The sections of the settings document. Each is chosen by its "sectionName", the full name of its class.
#pragma once

#include <memory>

#include "engine/io/record.h"

namespace app {

struct ConfigurationSection {
    engine::OptionalText sectionName;
    virtual ~ConfigurationSection() = default;

    ZELMORA_DESCRIBE(ConfigurationSection, "Serialization.ZelmoraSettings.ConfigurationSection") {
        fields.AddToGraph("ConfigurationSection+sectionName", &ConfigurationSection::sectionName);
        fields.AddProperty("sectionName", &ConfigurationSection::sectionName);
        fields.ReadAs(&ClassOf);
    }

private:
    // The class that a document's section is read as; none for a name that no class has.
    static const engine::RecordClass* ClassOf(const nlohmann::ordered_json& section);
};

#define ZELMORA_SECTION(Class, ...)                                    \
    ZELMORA_DESCRIBE(Class, "Serialization.ZelmoraSettings." #Class) { \
        fields.template Extends<ConfigurationSection>();               \
        ZELMORA_FIELDS(__VA_ARGS__)                                    \
    }

// Feature switches.
struct ZelmoraGlobalSettings : ConfigurationSection {
    bool renderOnCloud = false;         // server renders
    bool renderOnCloudOptions = false;  // their options in the render panel
    bool turntable = false;             // items can be turned in the inspector
    bool budgetCart = false;
    bool metrics = false;           // usage is reported
    bool paymentPlatform = false;   // the purchase can be made here
    bool vendorsPanel = false;      // in the main menu
    bool linkProductToWeb = false;  // items lead to the retailer's page
    bool showTeamProjects = false;  // what other team members share, in the project selector
    std::vector<engine::OptionalText> usersWithoutStockApi;  // ids of users for whom the retailer isn't asked

    ZELMORA_SECTION(ZelmoraGlobalSettings, renderOnCloud, renderOnCloudOptions, turntable, budgetCart,
                    metrics, paymentPlatform, vendorsPanel, linkProductToWeb, showTeamProjects,
                    usersWithoutStockApi)
};

// Catalogue ids of what new walls, floors and mouldings are made of.
struct DefaultMaterials : ConfigurationSection {
    engine::OptionalText wallMaterialId, floorMaterialId, ceilingMaterialId, baseboardMaterialId,
        ceilingCorniceMaterialId;

    ZELMORA_SECTION(DefaultMaterials, wallMaterialId, floorMaterialId, ceilingMaterialId, baseboardMaterialId,
                    ceilingCorniceMaterialId)
};

// The account gateway, and the e-mail domains it accepts (each from its "@" on; none: all).
struct WebApiSettings : ConfigurationSection {
    engine::OptionalText devApiURL, prodApiURL;
    std::vector<engine::OptionalText> whitelistedDomains;

    ZELMORA_SECTION(WebApiSettings, devApiURL, prodApiURL, whitelistedDomains)
};

// The retailers' stock and prices. Client id and secret come only to who has signed in; they are neither
// stored nor logged.
struct ControlStockSettings : ConfigurationSection {
    engine::OptionalText devBaseApiPriceURL,
        prodBaseApiPriceURL;  // Orvanta's services, by the build's environment
    engine::OptionalText identityURL, clientId, clientSecret, grantType;  // who lets us ask them
    engine::OptionalText webSiteURL;                                      // where people find its products
    engine::OptionalText stockURL;  // Tolm's products; without a retailer: the brands' pages

    ZELMORA_SECTION(ControlStockSettings, devBaseApiPriceURL, prodBaseApiPriceURL, identityURL, clientId,
                    clientSecret, grantType, webSiteURL, stockURL)
};

// Where the menu leads to.
struct TopPanelSettings : ConfigurationSection {
    engine::OptionalText aboutUrl, helpContactEmail, salesContactEmail, helpUrl;

    ZELMORA_SECTION(TopPanelSettings, aboutUrl, helpContactEmail, salesContactEmail, helpUrl)
};

struct ClientSettings : ConfigurationSection {
    ControlStockSettings controlStock;
    WebApiSettings apiSettings;
    TopPanelSettings topPanelSettings;

    ZELMORA_SECTION(ClientSettings, controlStock, apiSettings, topPanelSettings)
};

// The category trees in use, by the names of CategoryIdType values.
struct CategoriesSettings : ConfigurationSection {
    enum class CategoryIdType { Default, FurnitureTolm };
    enum class CategoryType { Default, Furniture, ConstructiveElements };
    engine::OptionalText categoryFurnitureId, categoryConstructiveElementsId;

    ZELMORA_SECTION(CategoriesSettings, categoryFurnitureId, categoryConstructiveElementsId)
};

// Wall heights in metres.
struct BuildSettings : ConfigurationSection {
    float buildHeight = 0, buildExteriorHeight = 0;

    ZELMORA_SECTION(BuildSettings, buildHeight, buildExteriorHeight)
};

struct PaymentSettings : ConfigurationSection {
    enum class PaymentServiceType { None, Braintree };
    PaymentServiceType paymentServiceType = PaymentServiceType::None;
    engine::OptionalText merchantAccountId;

    ZELMORA_SECTION(PaymentSettings, paymentServiceType, merchantAccountId)
};

// The settings document.
struct AppSetting {
    std::vector<std::shared_ptr<ConfigurationSection>> Sections;

    ZELMORA_RECORD(AppSetting, Sections)
};

}  // namespace app
