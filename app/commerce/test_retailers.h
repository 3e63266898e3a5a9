// Retailers' services that answer as a test tells them to.
#pragma once

#include <map>

#include "app/core/settings/settings_sections.h"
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

    // By a part of the address; without one there is no connection.
    std::map<std::string, std::string> answers{
        {"oauth2", R"({"access_token":"abc","token_type":"Bearer","expires_in":3600})"},
        {"stockprice", R"({"products_stock_prices":[{"price":"100","sale_price":"75","stock":3}]})"},
        {"statusflow", R"({"products":[{"id":"sofa 1","add_to_cart":"ADD"}]})"}};
};

}  // namespace app
