/*
 * Runs the download of the catalogue and of the settings bundles against a scripted network, and
 * checks what ends up in the DataProvider and the ConfigurationInstaller. A test sets
 * network.respond, starts a download, lets time pass with Seconds, and then looks at the store and
 * at how often the end was reported. A popup listener keeps the last question and its callback, so
 * that a test can answer in the user's place. The store is a shared instance whose content
 * outlasts one download, and some checks rely on that.
 */
#include "app/net/dependencies_manager.h"

#include <gmock/gmock.h>

#include "app/catalogue/data_provider.h"
#include "app/catalogue/test_catalogue.h"
#include "app/net/test_client.h"
#include "app/ui/events/popup_events.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;

class CatalogueDownloadTest : public ClientTest {
protected:
    static std::string Body(const engine::HttpRequest& request) {
        return {request.body.begin(), request.body.end()};
    }
    // Every list has one record, called after the kind that was asked for.
    static engine::HttpAnswer Catalogue(const engine::HttpRequest& request) {
        // Brands and settings are told by the end of their URL, the lists further down by the
        // clauses in the request's body.
        if (request.url.ends_with("brandSettings"))
            return TestNetwork::Answer(200, R"({"brands": [{"brandID": "orv", "brandName": "Orvalia"}]})");
        if (request.url.ends_with("appSetting")) {
            return TestNetwork::Answer(200, R"({"Sections": [{"buildHeight": 2.7,
                "sectionName": "Serialization.ZelmoraSettings.BuildSettings"}]})");
        }
        const std::string clauses = Body(request);
        // The kind is looked for with its quotation marks, as a whole JSON string. A body with
        // ["type","==","object"] gets a record with the _id "object", which Store() looks for
        // later.
        for (const std::string kind :
             {"object", "constructiveObject", "constructiveMaterial", "hdr", "material", "model3D"}) {
            if (clauses.find('"' + kind + '"') == std::string::npos) continue;
            return TestNetwork::Answer(
                200,
                R"([{"_id": ")" + kind + R"(", "platform": ["home"], "filters": {"subType": ["suelo"]}}])");
        }
        return TestNetwork::Answer(404, "");
    }
    // How often the end was reported. Whoever is asked goes on without what is missing.
    int Download() {
        int ended = 0;
        DependenciesManager::Instance().DownloadDependencies([&] { ++ended; });
        Seconds(6);
        // An open question holds the download back, so its end can't have been reported yet. The
        // exchange empties the member before the callback runs; otherwise the next Download()
        // would take this old question for a new one.
        if (answer) {
            EXPECT_EQ(ended, 0);
            std::exchange(answer, {})(Answer::NO, "");
            Seconds(1);
        }
        return ended;
    }
    void SetUp() override {
        // The last option is the callback that takes the answer. It is only kept here, so the
        // download stays waiting until a test calls it.
        UIEvents::OnPopupOpen.Add(&listener, [this](PopupType, auto& title, auto&, const Options& options) {
            question = title;
            answer = OptionAt<AnswerTo>(options, options.size() - 1);
        });
    }
    std::string question;
    AnswerTo answer;
    // One entry for each kind, in the order that IsComplete() expects. What is missing leaves a
    // different text at its own place, so a failure shows which kind it was.
    static std::vector<std::string> Store() {
        const DataProvider& store = DataProvider::Instance();
        return {Ids(store.allObjectsData->objects),
                Ids(store.allConstructiveElementsData->objects),
                Ids(store.allFloorData->materialsInfo),
                Ids(store.allHdriMaterialsData->materialsInfo),
                store.FindObjectMaterialJson("material") ? "material" : "",
                store.FindModel3dJSon("model3D") ? "model3D" : "",
                store.GetBrandCompleteName("orv")};
    }
    static auto IsComplete() {
        return ElementsAre("object", "constructiveObject", "constructiveMaterial", "hdr", "material",
                           "model3D", "Orvalia");
    }
};

TEST_F(CatalogueDownloadTest, AnswersInAnyOrderFillTheStoreOnce) {
    network.respond = Catalogue;
    // The second round has the network deliver the latest request first, so nothing may depend on
    // the order of the answers.
    for (const bool latestFirst : {false, true}) {
        network.latestFirst = latestFirst;
        // With a fresh list, the objects found afterwards must come from this round and not from
        // the one before.
        DataProvider::Instance().allObjectsData = std::make_shared<ObjectsFromJSon>();
        network.sent.clear();
        EXPECT_EQ(Download(), 1);
        EXPECT_THAT(Store(), IsComplete()) << latestFirst;
        // Six lists, the brands and the settings make the 8 requests of PARTS. The assertion also
        // ends the test before sent[0] is read from an empty list.
        ASSERT_GE(network.sent.size(), 8u) << "and the brand's icon";
        EXPECT_EQ(Body(network.sent[0]),
                  R"([{"where": ["type","==","object"]},{"limit": [0]},{"offset": [0]}])");
    }
}

TEST_F(CatalogueDownloadTest, EndsWithoutWhatTheServerDoesNotGive) {
    network.respond = Catalogue;
    // Fills the store first, so that the failing rounds below can show that they leave it as it
    // was.
    Download();
    // A refusal, a text that is no JSON, and JSON that breaks off within a string.
    for (const auto& [status, answer] :
         std::vector<std::pair<int, std::string>>{{404, ""}, {200, "busy"}, {200, R"([{"_id": "ha)"}}) {
        // The copies are needed because the responder stays in network.respond when the loop's
        // vector is gone. This answer is the server's text and hides the fixture's member of the
        // same name.
        network.respond = [status = status, answer = answer](auto&) {
            return TestNetwork::Answer(status, answer);
        };
        EXPECT_EQ(Download(), 1) << answer;
        // Taking the question out makes each round prove that it has asked again.
        EXPECT_EQ(std::exchange(question, ""), "El catálogo no ha llegado completo") << answer;
        EXPECT_THAT(Store(), IsComplete()) << "as it was before " << answer;
    }
    EXPECT_THAT(log, HasSubstr("The list \"objects\" can't be read"));
}

TEST_F(CatalogueDownloadTest, WhatHasComeDamagedIsAskedForAgain) {
    // The first part is found in a request's body, the other two in its URL, which is why both are
    // joined for the search below.
    for (const std::string part : {"\"object\"", "brandSettings", "appSetting"}) {
        SCOPED_TRACE(part);
        network.respond = [part](const engine::HttpRequest& request) {
            return (request.url + Body(request)).find(part) == std::string::npos
                       ? Catalogue(request)
                       : TestNetwork::Answer(200, R"([{"_id": "ob)");
        };
        int ended = 0;
        DependenciesManager::Instance().DownloadDependencies([&] { ++ended; });
        Seconds(1);
        EXPECT_TRUE(std::exchange(question, "").starts_with("El catálogo"));
        EXPECT_EQ(ended, 0);
        // The server is mended and the record of requests emptied before the answer, so that what
        // is sent from here on belongs to the repeat alone.
        network.respond = Catalogue;
        network.sent.clear();
        std::exchange(answer, {})(Answer::YES, "");
        Seconds(1);
        EXPECT_EQ(ended, 1);
        EXPECT_THAT(Store(), IsComplete());
        EXPECT_THAT(network.sent.front().url + Body(network.sent.front()), HasSubstr(part));
        // Of the 8 parts, the 7 that came whole must not be fetched again.
        EXPECT_LE(network.sent.size(), 2u) << "only what was missing, and a brand's icon";
    }
    // The settings were damaged in the last round, so the 2.7 of Catalogue() can be installed only
    // if the repeat has brought them.
    BuildSettings settings;
    EXPECT_TRUE(ConfigurationInstaller::Instance().InstallSettings(settings));
    EXPECT_EQ(settings.buildHeight, 2.7f);
}

TEST_F(CatalogueDownloadTest, WithoutConnectionItWaitsForTheUser) {
    network.respond = [](auto&) { return TestNetwork::NoConnection(); };
    int ended = 0;
    DependenciesManager::Instance().DownloadDependencies([&] { ++ended; });
    Seconds(5);
    EXPECT_EQ(ended, 0);
    // The connection must be back before the answer YES, since that starts the requests again.
    network.respond = Catalogue;
    answer(Answer::YES, "");
    Seconds(1);
    EXPECT_EQ(ended, 1);
    EXPECT_THAT(Store(), IsComplete());
}

TEST_F(CatalogueDownloadTest, AMissingBundleIsReplacedByWhatIsBuiltIn) {
    // Only the bundle with UIStyle in its URL is refused. The others get the same JSON, to show
    // that one missing bundle doesn't cost the rest.
    network.respond = [](const engine::HttpRequest& request) {
        const bool isStyle = request.url.find("UIStyle") != std::string::npos;
        return isStyle ? TestNetwork::Answer(404, "")
                       : TestNetwork::Answer(200, R"({"categoryData": {"items": [{"label": "Cocina"}]}})");
    };
    int ended = 0;
    DependenciesManager::Instance().DownloadSettings([&] { ++ended; });
    Seconds(6);
    EXPECT_EQ(ended, 1);
    const auto& configuration = ConfigurationInstaller::Instance();
    EXPECT_EQ(configuration.InstallSettings<ApplicationStyle>(), configuration.GetDefaultApplicationStyle());
    EXPECT_EQ(configuration.InstallSettings<CategoryData>()->items.front().label, "Cocina");
}

}  // namespace
}  // namespace app
