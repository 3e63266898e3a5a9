// Retailers' services that answer as a test tells them to.
#pragma once

#include <map>

#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/net/test_client.h"

namespace app {

class RetailersTest : public ClientTest {
protected:
    RetailersTest() {
        network.respond = [this](const engine::HttpRequest& request) {
            for (const auto& [part, body] : answers) {
                if (request.url.find(part) != std::string::npos) return TestNetwork::Answer(200, body);
            }
            return TestNetwork::NoConnection();
        };
    }
    ~RetailersTest() override { Session::CleanCredential(); }

    // Somebody signs in, and the settings come.
    void Start(ClientIdType edition = ClientIdType::Orv, int32_t userId = 42) {
        ConfigurationSettings built = CustomZelmoraSettings::Instance().GetValue();
        built.zelmoraSettings.clientLocalSetting.CLIENT_NAME = edition;
        built.zelmoraGlobalSettings.usersWithoutStockApi = {"042", "7"};
        CustomZelmoraSettings::Instance().SetValue(built);
        Session::SetCredentials("ana@example.org", "token", userId, "");
        const auto download = [](const std::string&, auto onAnswer) {
            onAnswer(R"({"Sections": [{"sectionName": "Serialization.ZelmoraSettings.ClientSettings",
                "controlStock": {"clientId": "us", "clientSecret": "_", "prodBaseApiPriceURL": "https://orv.es",
                    "devBaseApiPriceURL": "https://orv.es", "identityURL": "https://orv.es",
                    "webSiteURL": "https://orv.es", "stockURL": "https://tolm.es/"}}]})");
        };
        ConfigurationInstaller::Instance().DownloadingAppSettings(download, [] {});
    }

    // By a part of the address; without one there is no connection.
    std::map<std::string, std::string> answers{
        {"oauth2", R"({"access_token":"abc","token_type":"Bearer","expires_in":3600})"},
        {"stockprice", R"({"products_stock_prices":[{"price":"100","sale_price":"75","stock":3}]})"},
        {"statusflow", R"({"products":[{"id":"sofa 1","add_to_cart":"ADD"}]})"}};
};

}  // namespace app
