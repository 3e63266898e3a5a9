/*
 * Pins the JSON that usage metrics post, and the cases in which nothing is posted. The tests call
 * static functions of UsageMetrics and then look at network.sent, where the requests pile up
 * within a test. Where a whole body is compared it is compared as text, so the order of members
 * counts as much as their values.
 */
#include "app/net/usage_metrics.h"

#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/net/test_client.h"

namespace app {
namespace {

class UsageMetricsTest : public ClientTest {
protected:
    // Needs at least one sent request: back() on an empty list is undefined.
    std::string Last() {
        const auto& body = network.sent.back().body;
        return {body.begin(), body.end()};
    }
};

TEST_F(UsageMetricsTest, ASavedProjectListsEveryUnit) {
    // A line of the budget is repeated by its quantity: 3 sofas and 1 lamp give four references
    // and totalObjects "4". The price 12.5 becomes "12,50", with a decimal comma.
    UsageMetrics::Project project{"p1", 2048, 12.5f, {{"sofa", "salon", 3}, {"lamp", "", 1}}};
    UsageMetrics::SaveProject(project);
    EXPECT_EQ(network.sent.back().url, "/api/loggings");
    EXPECT_EQ(Last(),
              R"({"dataProject":{"action":"saveProject","projectId":"p1","size":"2048","totalObjects":"4",)"
              R"("totalPrice":"12,50"},"dataAsset":{"action":"","reference":[)"
              R"({"reference":"sofa","category":"salon"},{"reference":"sofa","category":"salon"},)"
              R"({"reference":"sofa","category":"salon"},{"reference":"lamp","category":""}],)"
              R"("unitPrice":"","categories":[],"description":""}})");
    // A price of zero is written in two ways: saving gives ",00", opening gives "0".
    project.totalPrice = 0;
    UsageMetrics::SaveProject(project);
    EXPECT_NE(Last().find(R"("totalPrice":",00")"), std::string::npos);
    UsageMetrics::OpenProject(project);
    EXPECT_NE(Last().find(R"("totalPrice":"0")"), std::string::npos);
}

TEST_F(UsageMetricsTest, AnObjectIsNamedWithItsPrice) {
    UsageMetrics::AddObject(UsageMetrics::NO_PROJECT, "sofa", "sofas", "Sofá", "12");
    EXPECT_EQ(Last(), R"({"dataProject":{"action":"","size":"","totalObjects":"","totalPrice":"",)"
                      R"("projectId":"Auto Guardado"},"dataAsset":{"action":"addObject",)"
                      R"("reference":[{"category":"sofas","reference":"sofa"}],"categories":[],)"
                      R"("description":"Sofá","unitPrice":"12"}})");
}

TEST_F(UsageMetricsTest, SomeActivityIsNobodysBusiness) {
    ConfigurationSettings built = CustomZelmoraSettings::Instance().GetValue();
    built.zelmoraSettings.clientLocalSetting.EXCLUDED_CRMACCOUNTID = "ours";
    CustomZelmoraSettings::Instance().SetValue(built);
    // The last argument is the account id; it equals the excluded one, so the logout stays unsent.
    Session::SetCredentials("a", "t", 1, "ours");
    UsageMetrics::Logout();
    EXPECT_TRUE(network.sent.empty());
    Session::CleanCredential();
    UsageMetrics::Logout();
    EXPECT_EQ(network.sent.size(), 1u);

    // The count stays at 1 although no excluded account is signed in now: the switch alone stops
    // the sending.
    built.zelmoraGlobalSettings.metrics = false;
    CustomZelmoraSettings::Instance().SetValue(built);
    UsageMetrics::Logout();
    EXPECT_EQ(network.sent.size(), 1u);
}

}  // namespace
}  // namespace app
