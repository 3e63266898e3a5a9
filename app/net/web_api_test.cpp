/*
 * Drives the web API through a test network and checks what is sent and what the callers are told.
 * A test sets network.respond, makes its calls, lets time pass with Seconds so that answers and
 * repeated attempts can arrive, and then looks at network.sent, the collected results or the log.
 * Requests pile up in network.sent, so tests that count them in several rounds clear it before
 * each round. The fixture signs a user in before each test and out after it, because the session
 * is shared by the whole program.
 */
#include "app/net/web_api.h"

#include <gmock/gmock.h>

#include "app/catalogue/records/material_json.h"
#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/net/records/asset_data.h"
#include "app/net/records/render_button_json.h"
#include "app/net/records/render_job.h"
#include "app/net/records/scene_low_json.h"
#include "app/net/test_client.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/popup_events.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;
using testing::StartsWith;

class WebApiTest : public ClientTest {
protected:
    // The tests look for these values again in the headers token, userId and crmAccountId.
    WebApiTest() { Session::SetCredentials("ana@zelmora.local", "t0k3n", 7, "team"); }
    ~WebApiTest() override { Session::CleanCredential(); }

    static std::string Body(const engine::HttpRequest& request) {
        return {request.body.begin(), request.body.end()};
    }
    // Without the name of what it creates, which is another one each time.
    static std::string Address(const engine::HttpRequest& request) {
        // An address without the mark comes back whole, because find then gives npos and substr
        // takes everything. So this also serves for requests that create nothing.
        return request.url.substr(0, request.url.find("?creation="));
    }
    // A missing header and an empty one both give an empty text, so the tests cannot tell them
    // apart.
    static std::string Header(const engine::HttpRequest& request, const std::string& name) {
        for (const auto& [known, value] : request.headers) {
            if (known == name) return value;
        }
        return "";
    }
    // The answer holds for all requests until respond is set again. Status and body are copied,
    // because the function is called after this one has returned.
    void AnswerWith(int status, const std::string& body) {
        network.respond = [=](auto&) { return TestNetwork::Answer(status, body); };
    }
    // Makes the hour of the user's clock this one.
    static void SetHour(int hour) {
        const std::time_t now = std::time(nullptr);
        // In TZ a positive offset lies west of Greenwich, so it is what must be added to local
        // time to reach UTC. At 20 UTC the hour 15 gives 5 and "TST5"; at 9 UTC it gives -6 and
        // "TST-6", and 9 + 6 is 15 again.
        const int behind = std::gmtime(&now)->tm_hour - hour;
        setenv("TZ", ("TST" + std::to_string(behind)).c_str(), 1);
        // Makes the C library read the changed variable, so that later conversions to local time
        // use it.
        tzset();
    }
};

TEST_F(WebApiTest, SaysWhatTheServiceExpects) {
    const auto ignoreText = [](const engine::OptionalText&) {};
    const auto ignoreDone = [](bool) {};
    struct Case {
        std::function<void()> call;
        // Verb, address without /api/, and body, with blanks between them. A request without a
        // body therefore ends in a blank, as in "GET jobs ".
        std::string request;
        // The expected Content-Type, empty when the request should have none.
        std::string type;
        // Signing in happens before there is a token, and UploadFileToBucket sends none either;
        // those two cases set this to false.
        bool isSigned = true;
    };
    const std::string FORM = "application/x-www-form-urlencoded", JSON = "application/json";
    // The calls are only stored here and run in the loop below, one at a time. They refer to the
    // locals above, which is why the list must not outlive the test.
    const std::vector<Case> cases{
        {[&] { api.LoginToServer("a@b.es", "p&w"); },
         "POST auth/signin email=a%40b.es&password=p%26w&sessionDuration=18000", FORM, false},
        {[&] { api.LogoutToServer("a@b.es", ignoreDone); }, "POST users/logout email=a%40b.es", FORM},
        {[&] { api.GetPrivateEndpointCall("appConfig/appSetting", ignoreText); }, "GET appConfig/appSetting ",
         ""},
        {[&] { api.UploadBucketAssets("sofa\\low.json", {}, "objects", ignoreDone); },
         "POST objects/upload/ path=sofa%2Flow.json&Content-Type=application%2Fjson", FORM},
        {[&] {
             // The two bytes must arrive unchanged; the expected text writes them as \1 and \2.
             api.UploadAssetToFileUrl({1, 2}, "/api/up", ignoreDone);
         },
         "POST up \1\2", ""},
        {[&] { api.UploadAssetToFileUrl({}, "/api/up", ignoreDone); }, "POST up ", FORM},
        {[&] { api.UploadFileToBucket("/api/up", {3}, ignoreDone); }, "POST up \3", "", false},

        {[&] { api.GetScenes("scenelow", ignoreText); },
         "GET assets?shared=0&typeFilter=scenelow&limit=0&offset=0 ", ""},
        {[&] { api.GetScenes("demoScene", ignoreText); },
         R"(POST assets/search [{"where": ["type","==","demoScene"]}])", JSON},
        {[&] { api.GetAssetsByFilter("a\"b", [](auto&) {}); },
         R"(POST assets/search [{"where": ["productID","==","a\"b"]}])", JSON},
        {[&] { api.DeleteAssetById("7"); }, "DELETE assets/7 ", ""},
        {[&] { api.GetSceneUploadURLBySceneID("7", ignoreText); }, "GET scenes/7/uploadURL ", ""},

        {[&] { api.GetObjects(0, ignoreText); },
         R"(POST objects/search [{"where": ["type","==","object"]},{"limit": [0]},{"offset": [0]}])", JSON},
        {[&] {
             // Two ids, so that the comma between them is tested as well.
             api.GetModel3DJsonsById({"a", "b"}, ignoreText);
         },
         R"(POST models3d/search [{"where":["low","in",["a","b"]]}])", JSON},
        {[&] { api.GetObjectsByModels3D("m", ignoreText); },
         R"(POST objects/search [{"where": ["low.model3D_id","==","m"]}])", JSON},
        {[&] { api.GetBinaryById("objects", "sofa", "frames", [](auto) {}); },
         "GET objects/sofa/file?file=frames ", ""},

        {[&] {
             // One render with nothing filled in shows that empty members are written out as [],
             // null or 0 and are not left away.
             api.AddRenderJob(
                 {"Cocina", {{}}}, [](auto&) {}, [](auto&) {});
         },
         R"(POST jobs {"name":"Cocina","renders":[{"commandArguments":[],"scene":null,"platform":null,)"
         R"("outputImage":null,"command":null,"sl":0}]})",
         JSON},
        {[&] { api.GetJobList(7, ignoreText, true); }, "GET jobs?userId=7 ", ""},
        {[&] { api.GetJobList(7, ignoreText, false); }, "GET jobs ", ""},
        {[&] { api.StartRender("j", {}); }, "POST jobs/j/render \"\"", ""},
        {[&] { api.ForceStopRender("j", "r", ignoreDone); }, "POST jobs/j/render/r/forceStop \"\"", ""},
        {[&] { api.GetRenderFileNamesData("j", "r", [](auto) {}); }, "GET jobs/j/render/r/files/ ", ""},
        {[&] { api.GetRendersFileInfo("j", "r", "f", [](auto*) {}); },
         "GET jobs/j/render/r/files/f/fileInfo ", ""},
    };
    // With a 404 each of these calls ends after its first request. A usable answer would let some
    // of them go on, for example to upload a file, and the count of one would no longer hold.
    AnswerWith(404, "");
    for (const Case& c : cases) {
        network.sent.clear();
        c.call();
        Seconds(0.1);
        // An assertion and not an expectation, because front() on an empty list would be
        // undefined.
        ASSERT_EQ(network.sent.size(), 1u) << c.request;
        const engine::HttpRequest& sent = network.sent.front();
        // sizeof counts the closing zero, so sizeof("/api/") - 1 is 5, and "/api/jobs/j/render" is
        // compared as "jobs/j/render".
        EXPECT_EQ(sent.verb + " " + Address(sent).substr(sizeof("/api/") - 1) + " " + Body(sent), c.request);
        EXPECT_EQ(Header(sent, "Content-Type"), c.type) << c.request;
        EXPECT_EQ(Header(sent, "token"), c.isSigned ? "t0k3n" : "") << c.request;
        EXPECT_EQ(Header(sent, "userId"), c.isSigned ? "7" : "") << c.request;
        EXPECT_EQ(Header(sent, "crmAccountId"), c.isSigned ? "team" : "") << c.request;
        // Searches are given 15, all others 10. The comparison uses the whole address, so a search
        // must not get anything after "/search".
        EXPECT_EQ(sent.timeout, sent.url.ends_with("/search") ? 15 : 10) << c.request;
    }
}

TEST_F(WebApiTest, TheEnvironmentOfTheMomentChoosesTheServer) {
    // A copy of the present settings is changed and set again, so that everything but the two
    // addresses stays as it was.
    ConfigurationSettings built = CustomZelmoraSettings::Instance().GetValue();
    built.zelmoraSettings.clientLocalSetting.DEV_BASE_API_URL = "https://dev/api/";
    built.zelmoraSettings.clientLocalSetting.PROD_BASE_API_URL = "https://prod/api/";
    CustomZelmoraSettings::Instance().SetValue(built);
    api.DeleteAssetById("1");
    // The last argument sends this creation to the production address, while the deletion before
    // it goes to the development one. This shows that the address is chosen for each call and not
    // once at the start.
    api.CreateAsset(
        {}, [](auto&) {}, true);
    // No time has to pass first, since a request is in network.sent as soon as the call returns.
    // at() throws when one is missing.
    EXPECT_EQ(network.sent.at(0).url, "https://dev/api/assets/1");
    EXPECT_EQ(Address(network.sent.at(1)), "https://prod/api/assets");
}

TEST_F(WebApiTest, AProjectIsCreatedOnceAndThenChanged) {
    // At 15 o'clock the date of a project must show 03, as the pattern below expects. A morning
    // hour would look the same with 12 and with 24 hours and prove nothing.
    SetHour(15);
    // The upload gets an empty object. Everything else gets a record whose fileUrl leads to that
    // upload.
    network.respond = [](const engine::HttpRequest& request) {
        return TestNetwork::Answer(
            200, request.url == "/up" ? "{}"
                                      : R"({"_id": "p1", "fileUrl": "/up", "author": "7", "version": "v1"})");
    };
    auto project = std::make_shared<SceneLowJSon>();
    project->name = "Piso";
    project->type = WebApi::m_scene;
    project->thumbnailId = "t1";
    std::vector<std::string> told;
    // Adds the id of the project or "failed" to told, so one list shows both the number of answers
    // and their result.
    const auto save = [&] {
        api.PostScene(project, {1},
                      [&](auto& problem) { told.push_back(problem.empty() ? project->_id : "failed"); });
        Seconds(0.2);
    };
    save();
    // The first save has put p1 into the project, so the same call must now change that project.
    save();
    EXPECT_THAT(told, ElementsAre("p1", "p1"));
    // Two saves of two requests each: the record at 0 and 2, the upload of its file at 1 and 3.
    ASSERT_EQ(network.sent.size(), 4u);
    EXPECT_EQ(project->author, "7");
    EXPECT_EQ(network.sent[0].verb + Address(network.sent[0]), "POST/api/assets");
    // In the escaped date %2F is a slash, %20 a blank and %3A a colon. Without end marks in the
    // pattern the whole body still has to match, so an added field breaks the test.
    EXPECT_THAT(Body(network.sent[0]),
                testing::MatchesRegex(
                    "name=Piso&file=scenefile&date=[0-9]{4}%2F[0-9]{2}%2F[0-9]{2}%2003%3A[0-9]{2}%3A[0-9]{2}"
                    "&thumbnailId=t1&type=scenelow&shared=0"));
    // The whole address is compared here, without cutting, because a change must not carry a
    // creation name.
    EXPECT_EQ(network.sent[2].verb + network.sent[2].url, "PATCH/api/assets/p1");
    // The type is told at the creation only, while the version from the last answer goes along
    // with each change.
    EXPECT_THAT(Body(network.sent[2]), AllOf(Not(HasSubstr("type=")), HasSubstr("version=v1")));

    // Without a place for the file nothing is uploaded, also not to the place of the last time.
    AnswerWith(200, R"({"_id": "p1"})");
    save();
    EXPECT_EQ(told.back(), "failed");
    // Four requests from before and one for the record; an upload would have made it six.
    EXPECT_EQ(network.sent.size(), 5u);
}

// By it the service knows that it has made this already.
TEST_F(WebApiTest, ACreationKeepsItsNameWhenItIsSentAgain) {
    const auto ignore = [](auto&) {};
    // Each of these creates something under a name of its own: a job, an asset and a record of a
    // render.
    const std::vector<std::function<void()>> creations{[&] { api.AddRenderJob({}, ignore, ignore); },
                                                       [&] { api.CreateAsset({}, ignore); },
                                                       [&] { api.PostRenderButton({}, {}); }};
    std::set<std::string> names;
    for (const auto& create : creations) {
        network.sent.clear();
        // Nothing gets through, so the client repeats each request once by itself within the time
        // that passes below.
        network.respond = [](auto&) { return TestNetwork::NoConnection(); };
        create();
        Seconds(3);
        ASSERT_EQ(network.sent.size(), 2u);
        EXPECT_EQ(network.sent[1].url, network.sent[0].url);
        // Cuts the address off and keeps the part from "?creation=" on. It was equal in both
        // attempts, so one of them is enough.
        names.insert(network.sent[0].url.substr(Address(network.sent[0]).size()));
    }
    // A set drops duplicates, so its size reaches three only if no two creations share a name.
    EXPECT_EQ(names.size(), creations.size());
}

TEST_F(WebApiTest, WhoOrdersAPictureAgainAfterAFailureMeansTheSameOne) {
    // Gives the full address of the last attempt, with its creation name. Clearing first makes
    // sure that it belongs to this order.
    const auto order = [&](const std::string& name) {
        network.sent.clear();
        api.AddRenderJob(
            {.name = name}, [](auto&) {}, [](auto&) {});
        Seconds(3);
        return network.sent.back().url;
    };
    network.respond = [](auto&) { return TestNetwork::NoConnection(); };
    const std::string lost = order("Cocina");
    AnswerWith(200, R"({"_id": "j1"})");
    // Another name makes another order, which must not take over the address of the lost one.
    EXPECT_NE(order("Salón"), lost);
    // The same order again goes to the address of the lost one. This time it is answered, so the
    // address is forgotten and the next line must see a new one.
    EXPECT_EQ(order("Cocina"), lost);
    EXPECT_NE(order("Cocina"), lost) << "there is an answer now";
}

TEST_F(WebApiTest, WhatIsGoneIsDeleted) {
    struct Case {
        int status;  // of the second answer; the first one gets lost
        const char* body;
        bool isDeleted;
    };
    using Delete = void (WebApi::*)(const std::string&, WebApi::Done);
    // The three deletions have the same signature and must judge answers alike, so they run
    // through one table.
    for (const Delete remove : {Delete(&WebApi::DeleteAssetById), Delete(&WebApi::DeleteRenderJob),
                                Delete(&WebApi::DeleteUnfinishedRenderJob)}) {
        // A 404 counts as deleted when it has no body or a JSON one. A web page with that status
        // may come from something between client and service, and proves nothing about the record.
        for (const auto& [status, body, isDeleted] : {Case{404, "", true},
                                                      {404, R"({"error": "No such asset"})", true},
                                                      {404, "<html>Not found</html>", false},
                                                      {200, "{}", true},
                                                      {403, "{}", false},
                                                      {500, "{}", false}}) {
            network.sent.clear();
            // The request is already in network.sent when this is asked for an answer, so a size
            // of 1 means the first attempt.
            network.respond = [&, status = status, body = body](auto&) {
                return network.sent.size() == 1 ? TestNetwork::NoConnection()
                                                : TestNetwork::Answer(status, body);
            };
            // Starts without a value, so a callback that is never called fails the comparison for
            // true and for false.
            std::optional<bool> told;
            (api.*remove)("a1", [&](bool isDone) { told = isDone; });
            Seconds(3);
            EXPECT_EQ(told, isDeleted) << status;
            // One repetition after the lost answer and no more, also for status 500.
            EXPECT_EQ(network.sent.size(), 2u);
        }
    }
}

// Else each of its pages would make a second project of that name.
TEST_F(WebApiTest, NoProxySaysThatAProjectIsGone) {
    struct Case {
        int status;
        // The answer to the change, the text the caller should be told, which is empty after
        // success, and the id that the project should have afterwards.
        const char *body, *problem, *id;
    };
    // Only a 404 without a body or with a JSON one means that the project is gone. It is then
    // created anew and takes the id p2. In the other rows it keeps p1 and the caller hears of a
    // problem.
    for (const Case& c : std::vector<Case>{{404, "<html>Not found</html>", "A web page has answered", "p1"},
                                           {403, "<html>Blocked</html>", "A web page has answered", "p1"},
                                           {403, R"({"error": "Not yours"})", "Forbidden", "p1"},
                                           {404, R"({"error": "No such asset"})", "", "p2"},
                                           {404, "", "", "p2"}}) {
        SCOPED_TRACE(c.body);
        // The change gets the answer of the case, and every other request one that would let a new
        // project succeed. So a wrongly made second project shows itself by the id p2.
        network.respond = [&c](const engine::HttpRequest& request) {
            return request.verb == "PATCH" ? TestNetwork::Answer(c.status, c.body)
                                           : TestNetwork::Answer(200, R"({"_id": "p2", "fileUrl": "/up"})");
        };
        const auto project = std::make_shared<SceneLowJSon>();
        project->_id = "p1";
        // An empty text means success, so the start value must be another one to notice a callback
        // that never comes.
        std::string told = "nothing";
        api.PostScene(project, {1}, [&](auto& problem) { told = problem; });
        Seconds(5);
        EXPECT_EQ(told, c.problem);
        EXPECT_EQ(project->_id, c.id);
    }
}

// Unlike a project, an asset is not created anew when the service does not know its id: there is
// one request, a failure, and the old id.
TEST_F(WebApiTest, AnAssetKeepsItsIdWhenAChangeFails) {
    auto asset = std::make_shared<AssetData>();
    asset->_id = "a1";
    AnswerWith(404, "");
    // Starts as true, so that only the callback can bring it to false.
    bool isDone = true;
    api.UploadAsset(asset, {1}, [&](bool result, auto&) { isDone = result; });
    Seconds(0.2);
    EXPECT_FALSE(isDone);
    EXPECT_EQ(asset->_id, "a1");
    EXPECT_EQ(network.sent.size(), 1u);
}

TEST_F(WebApiTest, RenderRecordsCountHoursTo24) {
    // An hour after noon is needed to tell 24 hours from 12: the body must contain " 15:", escaped
    // as %2015%3A.
    SetHour(15);
    RenderButtonJson render;
    render.name = "Cocina";
    render.renderImageType = RenderImageType::image360;
    api.PostRenderButton(render, [](bool) {});
    // The render has not ended, so endTimeString holds the fixed date of 1970. The present date
    // cannot be known exactly, so only its hour is looked for. Type stands last because none of
    // the optional fields is set.
    EXPECT_THAT(
        Body(network.sent.at(0)),
        testing::AllOf(
            StartsWith(
                "name=Cocina&jobId=&renderId=&fileId=&projectId=&userPerformedId=&userCrmAccountId=&"
                "renderImageTypeName=image360&endTimeString=1970%2F01%2F01%2001%3A00%3A00&error=&date="),
            HasSubstr("%2015%3A"), testing::EndsWith("&type=renderButtonsJson")));

    // With an id the same call becomes a change of that record.
    render._id = "r1";
    render.errors = {"out of memory"};
    render.renderThumbnailId = "t1";
    api.PostRenderButton(render, [](bool) {});
    EXPECT_EQ(network.sent.at(1).verb + network.sent.at(1).url, "PATCH/api/assets/r1");
    // The list of errors arrives as the JSON text ["out of memory"], escaped, and the thumbnail as
    // an optional field behind all the fixed ones.
    EXPECT_THAT(Body(network.sent.at(1)), testing::AllOf(HasSubstr("&error=%5B%22out%20of%20memory%22%5D&"),
                                                         testing::EndsWith("&renderThumbnailId=t1")));
}

// A page instead of a record, a record that breaks off, and one of another shape.
TEST_F(WebApiTest, NonsenseIsAFailure) {
    // Breaks off inside fileUrl, so a careless reader could take "/door" for a whole address and
    // upload to it.
    const std::string upload = R"({"_id": "a1", "fileUrl": "/door)";
    for (const std::string& nonsense : {std::string(), std::string("<!doctype html><p>Bad gateway</p>"),
                                        upload, std::string("[]"), std::string(R"({"fileUrl": {"a": 1}})")}) {
        SCOPED_TRACE(nonsense);
        AnswerWith(200, nonsense);
        network.sent.clear();
        std::vector<std::string> told;
        // Makes a callback that notes its result under the name of the operation. The name is
        // copied, since the answer comes after tell has returned.
        const auto tell = [&](const std::string& operation) {
            return
                [&, operation](bool isDone) { told.push_back(operation + (isDone ? " done" : " failed")); };
        };
        // All seven operations run at the same time against the same nonsense, and each has to
        // report one failure.
        api.PostScene(std::make_shared<SceneLowJSon>(), {1},
                      [&](auto& problem) { tell("project")(problem.empty()); });
        api.UploadAsset(std::make_shared<AssetData>(), {1},
                        [&](bool isDone, auto&) { tell("asset")(isDone); });
        api.UploadBucketAssets("sofa/low.obj", {1}, "objects", tell("product"));
        api.UploadResourceChange({},
                                 [&](auto* changed) { tell("change")(changed && !changed->_id.empty()); });
        // Both callbacks write under "render", so an order that called both would leave one entry
        // too many. A job without an id counts as failed too.
        api.AddRenderJob(
            {}, [&](auto& job) { tell("render")(!job._id.empty()); }, [&](auto&) { tell("render")(false); });
        api.GetMaterialById("oak",
                            [&](auto material) { tell("material")(material && !material->_id.empty()); });
        api.GetRenderFileNamesData("j", "r", [&](auto* names) { tell("files")(names && !names->empty()); });
        Seconds(3);
        // The answers may come in any order, but an entry that is missing or doubled breaks the
        // match.
        EXPECT_THAT(told, testing::UnorderedElementsAre("project failed", "asset failed", "product failed",
                                                        "change failed", "render failed", "material failed",
                                                        "files failed"));
        // A web page is taken for a passing trouble and asked for once more, which makes 14
        // requests in all. Other nonsense is not repeated and leaves 7.
        const size_t attempts = nonsense.starts_with('<') ? 2 : 1;
        EXPECT_EQ(network.sent.size(), 7 * attempts) << "nothing is uploaded to nowhere";
    }
    // The broken record contains this address, so an error message that quoted the answer would
    // bring it into the log.
    EXPECT_THAT(log, Not(HasSubstr("/door"))) << "an upload address opens a door";
}

// Maintenance pages and proxies answer 200 for whatever is sent to them, and some services without a word.
TEST_F(WebApiTest, AChangeIsDoneUnlessAWebPageSaysSo) {
    // Without a listener that answers, a call that offers a retry would stay open and its callback
    // would not be heard. The third option is the function that takes the user's answer.
    UIEvents::OnPopupOpen.Add(&listener, [](PopupType, auto&, auto&, const Options& options) {
        OptionAt<AnswerTo>(options, 2)(Answer::NO, "");  // nobody wants to retry
    });
    RenderButtonJson picture;
    // With an id the record is changed and not created, so the plain answers below are enough for
    // it.
    picture._id = "r1";
    // All operations are brought to the same form, a function that takes a yes or no callback. The
    // key names the operation in the message of a failed check.
    const std::map<std::string, std::function<void(WebApi::Done)>> changes{
        {"saving a project",
         [&](auto done) {
             api.PostScene(std::make_shared<SceneLowJSon>(), {1},
                           [done](auto& problem) { done(problem.empty()); });
         }},
        {"uploading a picture",
         [&](auto done) {
             api.UploadAsset(std::make_shared<AssetData>(), {1},
                             [done](bool isDone, auto&) { done(isDone); });
         }},
        {"uploading a product",
         [&](auto done) { api.UploadBucketAssets("sofa/low.obj", {1}, "objects", done); }},
        {"deleting", [&](auto done) { api.DeleteAssetById("a1", done); }},
        {"starting a picture", [&](auto done) { api.StartRender("j1", done); }},
        {"deleting a picture", [&](auto done) { api.DeleteRenderJob("j1", done); }},
        {"keeping a picture's record", [&](auto done) { api.PostRenderButton(picture, done); }},
        {"signing out", [&](auto done) { api.LogoutToServer("ana@zelmora.local", done); }}};
    for (const auto& [what, change] : changes) {
        // Silence, "OK" and an empty object all count as done; only the web page does not.
        for (const std::string answer : {"", "<!doctype html><p>Back soon</p>", "OK", "{}"}) {
            network.respond = [answer](const engine::HttpRequest& request) {
                const std::string address = Address(request);
                // Creations always get a proper record with a place for the file. Only so does the
                // operation reach its upload, and it is the upload that receives the answer under
                // test.
                const bool hasFile = address.ends_with("/assets") || address.ends_with("/upload/");
                // After an upload without a word the client asks for the file. The size of 1 fits
                // the single byte that was sent, so the silent upload is confirmed.
                if (address.ends_with("/fileInfo")) return TestNetwork::Answer(200, R"({"size": "1"})");
                return TestNetwork::Answer(200, hasFile ? R"({"_id": "a1", "fileUrl": "/up"})" : answer);
            };
            std::optional<bool> isDone;
            change([&](bool result) { isDone = result; });
            Seconds(3);
            EXPECT_EQ(isDone, !answer.starts_with('<')) << what << ": " << answer;
        }
    }
}

TEST_F(WebApiTest, AProjectWhoseFileIsTakenWithoutAWordIsLookedUp) {
    // An empty answer to the upload does not say whether the file was stored, so the client
    // compares what fileInfo tells with what it has sent. Each case is one such answer.
    struct Case {
        int status;
        const char* info;
        bool isSaved;
    };
    // Three bytes are sent, so a size of 2 belongs to another file, and with a size of 3 the hash
    // still has to fit. Information without a size, as in the fifth and sixth rows, does not make
    // the save fail. No information at all does, whatever the status.
    for (const Case& c :
         std::vector<Case>{{200, R"({"size": "3"})", true},
                           {200, R"({"size": "2"})", false},  // the file before
                           {200, R"({"size": "3", "md5Hash": "Uonfc331cyb83SJZevsfrA=="})", true},
                           {200, R"({"size": "3", "md5Hash": "rg+EpxyYdgclcwm/Nt+0Gg=="})", false},
                           {200, R"({"md5Hash": "ae0f84a71c98760725730c3f36dfb41a"})", true},
                           {200, R"({"name": "scenefile"})", true},
                           {200, "", false},
                           {404, "", false},
                           {500, "", false}}) {
        network.sent.clear();
        // The record is created and the upload to /up is answered with an empty body, which is
        // what leads to the question for fileInfo.
        network.respond = [&c](const engine::HttpRequest& request) {
            if (request.url == "/api/assets/p1/fileInfo") return TestNetwork::Answer(c.status, c.info);
            return TestNetwork::Answer(200, request.url == "/up" ? "" : R"({"_id": "p1", "fileUrl": "/up"})");
        };
        std::optional<bool> isSaved;
        api.PostScene(std::make_shared<SceneLowJSon>(), {1, 2, 3},
                      [&](auto& problem) { isSaved = problem.empty(); });
        Seconds(3);
        EXPECT_EQ(isSaved, c.isSaved) << c.status << c.info;
    }
}

TEST_F(WebApiTest, ASignInFailsInTheUsersLanguage) {
    std::string error;
    NetworkEvents::OnDropError.Add(&listener, [&](const std::string& message) { error = message; });
    const auto signIn = [&](int status, const std::string& answer) {
        AnswerWith(status, answer);
        // Set back before each attempt, so that a message from the one before cannot pass for a
        // new one.
        error = "none";
        api.LoginToServer("a@b.es", "secret");
        Seconds(0.2);
        return error;
    };
    // A proper answer with an empty token means wrong credentials. It must not be mixed up with a
    // service in trouble, which the next checks expect for unreadable answers and for a 404.
    EXPECT_THAT(signIn(200, R"({"signinBody": {"token": ""}})"),
                "El e-mail o la contraseña no son correctos");
    for (const char* nonsense : {"", "OK", R"({"signinBody": {"token": "secret)"})
        EXPECT_THAT(signIn(200, nonsense), StartsWith("El servicio no responde"));
    EXPECT_THAT(signIn(404, ""), StartsWith("El servicio no responde"));
    // The token of the fixture is still there: a failed sign-in must not touch the present
    // session.
    EXPECT_EQ(Session::m_token, "t0k3n");
    // The word is both the password and the start of the token in the broken answer, so this
    // covers what was sent and what came back.
    EXPECT_THAT(log, Not(HasSubstr("secret")));
}

TEST_F(WebApiTest, MissingIsNotFailed) {
    // Turns what a receiver is told into one text: "nothing" if it is never called, "absent" for
    // an absent text, and otherwise the text in single quotes. The quotes make an empty text
    // visible as ''.
    const auto ask = [&](auto operation) {
        std::string answer = "nothing";
        const WebApi::TextReady take = [&](const engine::OptionalText& text) {
            answer = text.IsAbsent() ? "absent" : "'" + text + "'";
        };
        operation(take);
        Seconds(3);
        return answer;
    };
    const auto record = [&](auto take) { api.GetObjectById("o", take); };
    const auto project = [&](auto take) { api.GetSceneById("p", take); };
    const auto post = [&](auto take) { api.PostJsonCall("/a", {'{', '}'}, take); };
    const auto search = [&](auto take) { api.SearchAssets("[]", take); };
    AnswerWith(200, "[1]");
    EXPECT_EQ(ask(record), "'[1]'");
    // A project comes wrapped in an object under scenesLowInfo, while the record above is handed
    // on as it is.
    EXPECT_EQ(ask(project), "'{\"scenesLowInfo\": [1]}'");
    AnswerWith(404, "");
    // For a record a 404 is an empty text, which says that there is none. For a project the same
    // status is told as absent.
    EXPECT_EQ(ask(record), "''");
    EXPECT_EQ(ask(project), "absent");
    AnswerWith(500, "");
    EXPECT_EQ(ask(record), "absent");
    // After another failure the receiver of a project gets a text with the error in the place of
    // the list. It is not valid JSON, so it cannot pass for a project.
    EXPECT_EQ(ask(project), "'{\"scenesLowInfo\": HTTP status 500}'");
    EXPECT_EQ(ask(post), "absent");
    // A failed search does not call its receiver at all, so a caller must not wait for it.
    EXPECT_EQ(ask(search), "nothing");
}

TEST_F(WebApiTest, AModelOutsideTheCatalogueTakesTwoRequests) {
    // Answers one record and the one file that it names; all else is missing. Both addresses must
    // arrive escaped, or they would fall through to the 404.
    network.respond = [](const engine::HttpRequest& request) {
        if (request.url == "/api/models3d/sof%C3%A1%201")
            return TestNetwork::Answer(200, R"({"_id": "sofá 1", "low": "sofá 1.obj"})");
        if (request.url == "/api/models3d/sof%C3%A1%201/file?file=sof%C3%A1%201.obj")
            return TestNetwork::Answer(200, "v 0 0 0");
        return TestNetwork::Answer(404, "");
    };
    std::vector<std::string> told;
    // Writes "none" for a failed download and a blank with the content for a file, so that an
    // empty file can be told from a failure.
    const auto take = [&](const std::optional<engine::Bytes>& file, const std::string& id) {
        told.push_back(id + (file ? " " + std::string(file->begin(), file->end()) : " none"));
    };
    api.GetMeshFromId("sofá 1", take);
    // This model has no record, so there is no second request. The 404 becomes empty bytes, which
    // is why the expected text "lámpara 1 " ends in a blank.
    api.GetMeshFromId("lámpara 1", take);
    Seconds(0.2);
    EXPECT_THAT(told, testing::UnorderedElementsAre("sofá 1 v 0 0 0", "lámpara 1 "));
}

}  // namespace
}  // namespace app
