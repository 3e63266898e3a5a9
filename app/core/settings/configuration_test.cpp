/*
 * Checks how sections are read, which of several sections or styles wins, and when built-in values
 * take the server's place. The download tests share a fixture that answers each request with a
 * given status and text, runs the whole download and then looks up the floor material, so one id
 * tells which section won. Calls within a test go to the same installer, and what earlier answers
 * left behind is part of what is tested.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/core/settings/catalogue_owner.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/view_settings.h"
#include "app/net/test_client.h"
#include "app/net/web_api.h"
#include "engine/io/record_json.h"

namespace app {
namespace {

TEST(Configuration, SectionsAreChosenByTheirFullNameWhateverItsCase) {
    const auto document = engine::ReadJson<AppSetting>(R"({"Sections": [
        {"sectionName": "serialization.zelmorasettings.buildsettings", "buildHeight": 2.5},
        {"sectionName": "Serialization.ZelmoraSettings.FutureSettings", "anything": 1},
        {"sectionName": "Serialization.ZelmoraSettings.ClientSettings", "topPanelSettings": {"helpUrl": "/help"}}]})");
    ASSERT_TRUE(document) << document.error;
    ASSERT_EQ(document->Sections.size(), 3u);
    EXPECT_EQ(dynamic_cast<BuildSettings&>(*document->Sections[0]).buildHeight, 2.5f);
    // An unknown name keeps its place as a null entry, hence the size of 3; the installer drops it
    // later.
    EXPECT_FALSE(document->Sections[1]);
    EXPECT_EQ(dynamic_cast<ClientSettings&>(*document->Sections[2]).topPanelSettings.helpUrl, "/help");
}

TEST(Configuration, WithoutBundlesTheBuiltInStyleAndCategoriesCount) {
    headless::Application application;
    auto& configuration = ConfigurationInstaller::Instance();
    EXPECT_FALSE(configuration.InstallSettings<ApplicationStyle>());
    configuration.SetAppStyle(nullptr);
    configuration.SetSystemData(nullptr);
    // Compares pointers: the lookup gives the built-in object itself, not a copy.
    EXPECT_EQ(configuration.InstallSettings<ApplicationStyle>(), configuration.GetDefaultApplicationStyle());
    EXPECT_EQ(configuration.InstallSettings<CategoryData>()->items.front().label, "Salón");

    // No section has been installed, so the lookup returns false and must leave the caller's 9
    // alone.
    BuildSettings untouched;
    untouched.buildHeight = 9;
    EXPECT_FALSE(configuration.InstallSettings(untouched));
    EXPECT_EQ(untouched.buildHeight, 9);
}

TEST(Configuration, AnEditionsStyleComesBeforeThatOfTheSystemData) {
    headless::Application application;
    auto& configuration = ConfigurationInstaller::Instance();
    const auto edition = std::make_shared<ApplicationStyle>();
    configuration.SetAppStyle(edition);
    // Puts the built-in style behind the edition's, where the lookup doesn't reach it.
    configuration.SetSystemData(nullptr);
    EXPECT_EQ(configuration.InstallSettings<ApplicationStyle>(), edition);
}

class SettingsDownloadTest : public ClientTest {
protected:
    // Must run before the installer is first asked for, because its constructor copies these
    // settings.
    static void SetBuild(bool useLocalSettings, ENVIRONMENT environment) {
        ConfigurationSettings built = CustomZelmoraSettings::Instance().GetValue();
        built.zelmoraSettings.useLocalSettings = useLocalSettings;
        built.zelmoraSettings.Environment = environment;
        CustomZelmoraSettings::Instance().SetValue(built);
    }
    // What floors are made of after the sign-in, when the server answers so.
    std::string FloorAfter(int status, const std::string& answer) {
        network.respond = [=](auto&) { return TestNetwork::Answer(status, answer); };
        int ended = 0;
        ConfigurationInstaller::Instance().DownloadingAppSettings(
            [](const std::string& address, auto onAnswer) {
                WebApi::Instance()->GetPrivateEndpointCall(address, std::move(onAnswer));
            },
            [&] { ++ended; });
        // Gives the answer time to arrive; the continuation must then have run exactly once,
        // whether the download succeeded or not.
        Seconds(5);
        EXPECT_EQ(ended, 1) << status << " " << answer;
        DefaultMaterials materials;
        ConfigurationInstaller::Instance().InstallSettings(materials);
        return materials.floorMaterialId;
    }
    static std::string Floor(const char* id) {
        return std::string(
                   R"({"sectionName": "Serialization.ZelmoraSettings.DefaultMaterials", "floorMaterialId": ")") +
               id + "\"}";
    }
    // Taken when the fixture is made; SetBuild changes other fields, so it stays valid.
    const std::string builtIn = CustomZelmoraSettings::Instance().GetValue().defaultMaterials.floorMaterialId;
};

TEST_F(SettingsDownloadTest, TheFirstSectionOfAKindCountsForTheWholeRun) {
    EXPECT_EQ(FloorAfter(200, R"({"Sections": [{"sectionName": "Unknown"}, )" + Floor("oak") + ", " +
                                  Floor("tiles") + "]}"),
              "oak");
    // The list is now oak, tiles, marble, and the lookup stops at oak.
    EXPECT_EQ(FloorAfter(200, R"({"Sections": [)" + Floor("marble") + "]}"), "oak");
}

TEST_F(SettingsDownloadTest, WhoOwnsTheCatalogueIsToldAtEachSignIn) {
    // Going back to false shows that the latest answer counts in both directions, not only when it
    // turns the switch on.
    for (const bool owns : {false, true, false}) {
        FloorAfter(200, std::string(R"({"Sections": [{"vendorsPanel": )") + (owns ? "true" : "false") +
                            R"(, "sectionName": "Serialization.ZelmoraSettings.ZelmoraGlobalSettings"}]})");
        EXPECT_EQ(OwnsCatalogue(), owns);
    }
}

TEST_F(SettingsDownloadTest, OnlyADevelopmentBuildCanDoWithoutTheServer) {
    // With both conditions met the server's "oak" is never fetched, which the empty list of sent
    // requests confirms.
    SetBuild(true, ENVIRONMENT::Development);
    EXPECT_EQ(FloorAfter(200, R"({"Sections": [)" + Floor("oak") + "]}"), builtIn);
    EXPECT_TRUE(network.sent.empty());
}

TEST_F(SettingsDownloadTest, AProductionBuildAlwaysAsksTheServer) {
    // Local settings are asked for here too, but the production environment overrules that.
    SetBuild(true, ENVIRONMENT::Production);
    EXPECT_EQ(FloorAfter(200, R"({"Sections": [)" + Floor("oak") + "]}"), "oak");
}

TEST_F(SettingsDownloadTest, WithoutSectionsTheBuiltInOnesCountUntilThereAreSome) {
    const std::string oak = R"({"Sections": [)" + Floor("oak") + "]}";
    const auto hasCome = [] { return ConfigurationInstaller::Instance().HaveSettingsCome(); };
    for (const std::string& damaged : {std::string(), std::string("{}"), oak.substr(0, oak.size() - 4)}) {
        EXPECT_EQ(FloorAfter(200, damaged), builtIn) << damaged;
        EXPECT_FALSE(hasCome());
        EXPECT_THAT(log, testing::HasSubstr("No settings came from the server"));
    }
    EXPECT_EQ(FloorAfter(200, oak), "oak");
    EXPECT_TRUE(hasCome());
    EXPECT_EQ(FloorAfter(404, ""), "oak") << "what has come stays";
    // Tells only of the latest answer, so it is false even though "oak" is still in use.
    EXPECT_FALSE(hasCome());
}

TEST(Configuration, ViewSettingsResolveForTheLayoutOfTheRun) {
    headless::Application application;
    ConfigurationSettings built = CustomZelmoraSettings::Instance().GetValue();
    built.zelmoraSettings.buildPlatform = BuildPlatform::Mobile;
    CustomZelmoraSettings::Instance().SetValue(built);
    // The three values differ, so 0.8 can only come from the Mobile entry.
    const ViewSettings<float> factor{.Tablet = 1.2f, .Mobile = 0.8f, .Desktop = 1};
    EXPECT_EQ(factor.GetSettingByCurrentPlatform(), 0.8f);
}

}  // namespace
}  // namespace app
