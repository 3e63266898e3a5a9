// From the picture's name to the moment at which the service works on it, with a real local cloud for all but
// the jobs.
#include <gmock/gmock.h>

#include <set>

#include "app/catalogue/data_provider.h"
#include "app/core/session.h"
#include "app/core/texts/trimmed.h"
#include "app/home/current_project.h"
#include "app/home/objects/object_3d_entity.h"
#include "app/home/objects/object_3d_entity_builder.h"
#include "app/home/records/object_data.h"
#include "app/home/rooms/test_rooms.h"
#include "app/projects/save_and_load_manager.h"
#include "app/render/queue/component_render_queue.h"
#include "app/render/render_events.h"
#include "app/render/render_manager.h"
#include "app/render/scene_data_builder.h"
#include "app/render/unsent_orders.h"
#include "app/selector/test_selector.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/panels/panel.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"
#include "cloud/render_order.h"
#include "engine/io/json.h"
#include "engine/io/record_json.h"
#include "engine/visit.h"

namespace app {
namespace {

using engine::HttpAnswer;
using engine::HttpRequest;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::IsEmpty;
using testing::Pair;

// The fixture plays the job service itself and lets other requests go on to the network. A test
// steers it through `refusals`, `answers` and the network's `held`, then reads back what was asked
// from `calls`, `job` and `scene`.
class RenderOrderingTest : public SelectorTest {
protected:
    // Leaves one room of 4 by 3 in a new, unsaved project. The room matters: without one,
    // MakeRenderProcess shows a message instead of its dialog. Tests that need a saved home call
    // SaveProject on top of this.
    RenderOrderingTest() {
        UIEvents::Trigger_PopupKillAll();
        SaveAndLoadManager::Instance().StartNewProject();
        test::Home::Rectangle(0, 0, 4, 3);
        application->network.intercept = [this](const HttpRequest& request) { return Serve(request); };
        UIEvents::OnApplyRender.Add(&listener, [this](auto& state, auto& record) {
            applied.push_back(state->jobId + " " + record->Title());
        });
    }

    // The jobs of the service, numbered from 1 on. A refused request is tried again.
    std::optional<HttpAnswer> Serve(const HttpRequest& request) {
        // The query is cut off first, so that calls compare by path alone: ".../api/jobs/1?x=2"
        // becomes "jobs/1", since "/api/" has five characters. A verb in front gives the keys used
        // by `calls`, `refusals` and `answers`, such as "GET jobs/1".
        const std::string address = request.url.substr(0, request.url.find('?')),
                          path = address.substr(address.find("/api/") + 5);
        const std::string call = request.verb + " " + path;
        const bool isJob = path.starts_with("jobs") || path.starts_with("scene/");
        // Returning nullopt leaves a request to the network. Of the requests that aren't for jobs
        // or scenes, just the posting of an asset and deletions go on to be noted, so the saving
        // of a project's other data stays out of `calls`.
        if (!isJob && call != "POST assets" && request.verb != "DELETE") return std::nullopt;
        // Noted before anything is decided, so a call counts even if it is then held or refused,
        // and a repeated attempt appears again.
        calls.push_back(call);
        const std::string& held = application->network.held;
        // Comes before the refusals, so a held request gets no answer from here, not even a
        // refusal that is set for it.
        if (!held.empty() && address.find(held) != std::string::npos) return std::nullopt;
        // Comes before the job is numbered and the scene is kept. A refused "POST jobs" therefore
        // uses up no number, and the attempt that succeeds gets the one the test expects.
        if (const auto refusal = refusals.find(call); refusal != refusals.end())
            return TestNetwork::Answer(refusal->second, "");
        if (!isJob) return std::nullopt;
        if (path.starts_with("scene/")) scene = request.body;
        // Prepared answers win over the defaults below, but a refusal for the same call wins over
        // them. Tests use this to keep an answer back until they clear `refusals`.
        if (const auto told = answers.find(call); told != answers.end())
            return TestNetwork::Answer(200, told->second);
        // By default a job has equal times of creation and update and an empty render, which the
        // client takes for one that was never launched.
        if (request.verb == "GET")
            return TestNetwork::Answer(200, "{" + created + R"(, "renders": {"1": {}}})");
        // Uploads of scenes, launches and deletions of jobs have nothing to tell, so they succeed
        // with an empty object.
        if (call != "POST jobs") return TestNetwork::Answer(200, "{}");
        job = Parse(request.body);
        // Counted up before use: the first job is "1", and `jobs + 1` is the id that the next
        // order will get.
        const std::string id = std::to_string(++jobs);
        // The address for the scene points back to "/api/scene/" with the job's id, so the upload
        // passes through Serve too and shows up as "POST scene/1".
        engine::Json answer{
            {"_id", id}, {"name", job["name"]}, {"fileUrl", service.address + "/api/scene/" + id}};
        // The order lists its renders in an array, while the answer has them in an object by
        // number, with the first under "1".
        answer["renders"]["1"] = job["renders"][0];
        return TestNetwork::Answer(200, engine::ToText(answer));
    }

    static engine::Json Parse(const engine::Bytes& json) {
        return engine::ParseJson(std::string(json.begin(), json.end())).value;
    }

    // The scene travels compressed, so it is unpacked before parsing. Call this after a scene was
    // accepted; waiting for the launch ensures that, as the launch comes after the upload.
    engine::Json Scene() { return Parse(*application->device.Gunzip(scene, 1 << 20)); }

    // Waits for the saving as well as for the cover over the page to go, then forgets the calls so
    // far, so that a test sees just those of its orders.
    void SaveProject() {
        SaveAndLoadManager::Instance().TrySaveSceneNoPopup("Piso", true);
        WaitFor([] { return CurrentProject::Instance().IsSceneSavedInBackend() && !Loading::isCovering; });
        calls.clear();
    }
    // Looks through the calls since the last clearing, so it returns at once if the call was made
    // earlier. It tells that the request was made, not that it was answered or accepted.
    void WaitForCall(const std::string& call) {
        WaitFor([&] { return std::count(calls.begin(), calls.end(), call) > 0; });
    }
    // Reads the records through the RenderManager, as the app does. Ids of one character limit a
    // test to nine jobs: the record of job "10" would be left out. The callback writes to local
    // variables, which is why the method must not return before `isDone`.
    std::vector<RenderButtonJson> Records() {
        std::vector<RenderButtonJson> records;
        bool isDone = false;
        RenderManager::LoadRenderButtons().Then([&](const std::vector<RenderButtonJson>& all) {
            std::copy_if(all.begin(), all.end(), std::back_inserter(records),
                         [](const auto& one) { return one.jobId.size() == 1; });  // not the demo account's
            isDone = true;
        });
        WaitFor([&] { return isDone; });
        return records;
    }

    const RenderOrder large{.resolution = {1920, 1080}, .samplingLevel = 150};
    // Equal times stand for a job that nothing has happened to since it was made. Tests that need
    // a launched one give a later updateTime.
    const std::string created = R"("createtime": {"_seconds": 5}, "updateTime": {"_seconds": 5})";
    int jobs = 0;
    engine::Json job;     // as it was ordered last
    engine::Bytes scene;  // as it was sent last
    std::vector<std::string> calls, applied;
    std::map<std::string, int> refusals;         // by call, with their status
    std::map<std::string, std::string> answers;  // by call, where they matter
    engine::Object listener;
};

TEST_F(RenderOrderingTest, ASavedHomeIsOrderedStepByStep) {
    SaveProject();
    RenderManager::MakeRenderProcess(large);
    user->Frames(2);
    user->Type("Nombre", "Salón/Comedor 2");
    user->Tap("Aceptar");
    WaitForCall("POST jobs/1/render");
    // The record is posted between the job and the scene: it needs the job's id, and it lets
    // people find the order while the scene is still on its way. The launch comes last, once the
    // scene has arrived.
    EXPECT_THAT(calls, ElementsAre("POST jobs", "POST assets", "POST scene/1", "POST jobs/1/render"));
    EXPECT_THAT(applied, ElementsAre("1 Salón/Comedor 2")) << "as people call it";
    // For the job and its files the title loses its accent and its slash: "Salón/Comedor 2"
    // becomes "SalonComedor 2". The title people typed is kept for the record.
    EXPECT_EQ(engine::ToText(job),
              R"({"name":"SalonComedor 2","renders":[{"commandArguments":["-vls:SalonComedor 2.vls",)"
              R"("-log:vorlane_log_SalonComedor 2.txt","-res:1920x1080","-time:200","-sl:150","-ml:0",)"
              R"("-novli:on","-o:SalonComedor 2.jpg","-noimage:off","-p:normal","-rs:1",)"
              R"("-channel:denoiser,on,16,exr"],"scene":null,"platform":"home",)"
              R"("outputImage":"SalonComedor 2.jpg","command":"vorlane","sl":150}]})");
    const engine::Json document = Scene();
    EXPECT_EQ(document["renderSettings"]["renderResolution"]["width"], 1920);
    EXPECT_EQ(document["sceneTree"]["root"]["children"][0]["type"], "Camera");
}

// A phone's keyboard leaves little of the window while people type the picture's name.
TEST_F(RenderOrderingTest, APictureShowsWhatPeopleSawWhenTheyOrderedIt) {
    SaveProject();
    application->display.shape = {{390, 844}, {0, 0, 390, 844}, 1};
    application->Seconds(2);
    // Taken before the order and the change of the window, as the camera to compare with. It is
    // the first child of the scene's root.
    const auto seen = SceneDataBuilder::GenerateSceneData(large)->sceneTree.root->children.front();
    RenderManager::MakeRenderProcess(large);
    // The height falls from 844 to 480 while the dialog is open. A camera worked out at the tap on
    // "Aceptar" would have this flatter shape and fail the comparison.
    application->display.shape = {{390, 480}, {0, 0, 390, 480}, 1};
    application->Seconds(2);
    user->Type("Nombre", "Salón");
    user->Tap("Aceptar");
    WaitForCall("POST jobs/1/render");
    EXPECT_EQ(engine::ToText(Scene()["sceneTree"]["root"]["children"][0]),
              engine::WriteJson(seen, engine::Nulls::Skip));
    EXPECT_EQ(Scene()["renderSettings"]["name"], "Salon");
}

TEST_F(RenderOrderingTest, ThePictureOfALongTitleIsTaken) {
    SaveProject();
    // The piece added below takes 20 bytes in UTF-8, as ó, í and the no-break space take two each,
    // so 50 of them make 1000. The text ends in a space, hence the comparison with the trimmed
    // title.
    RenderOrder order = large;
    while (order.name.size() < 1000) order.name += "El salón\u00A0de día, ";
    RenderManager::MakeRender(order);
    WaitForCall("POST jobs/1/render");
    // Builds the service's own order from what was sent, which throws if the service wouldn't take
    // it.
    EXPECT_NO_THROW((void)cloud::RenderOrder{job["renders"][0]}) << "by the service";
    EXPECT_EQ(Records().at(0).Title(), Trimmed(order.name));
}

TEST_F(RenderOrderingTest, AHomeThatWasNeverSavedIsSavedFirst) {
    RenderManager::MakeRenderProcess({.imageType = RenderImageType::image360});
    user->Frames(2);
    user->Type("Nombre del proyecto", "Ático");
    // None of these letters has a plain form, so nothing would be left for a file name. The record
    // then falls back on "Imagen 360" for its files and keeps the typed title beside it.
    user->Type("Nombre de la imagen realista 360°", "厨房");
    user->Tap("Aceptar");
    WaitForCall("POST jobs/1/render");
    EXPECT_EQ(CurrentProject::Instance().GetProjectName(), "Ático");
    const auto records = Records();
    ASSERT_EQ(records.size(), 1u);
    // The id exists only after the home was saved, so this shows that the order waited for the
    // saving and took over its result.
    EXPECT_EQ(records[0].projectId, CurrentProject::Instance().GetProjectId());
    EXPECT_EQ(records[0].Title(), "厨房");
    EXPECT_EQ(records[0].fileId, "Imagen 360.jpg") << "files have plain letters";
    EXPECT_EQ(records[0].name, "Imagen 360") << "other clients look for its files under this name";
}

// When it fails, people may look at it long after they have changed the home.
TEST_F(RenderOrderingTest, AnOrderKeepsWhetherItsHomeLackedLightOrObjects) {
    SaveProject();
    const auto lamp = std::make_shared<LightData>();
    // Applied one after the other, with an order after each: a bare room, a sofa that carries a
    // lamp by day, the same at night with the lamp off, and at last with the lamp on. The first
    // lacks objects, the third lacks light.
    const std::function<void()> changes[] = {
        [] {},
        [&] {
            const auto sofa = DataProvider::Instance().FindObjectJson("sofa-alba-azul");
            Object3dEntityBuilder().InstantiateAsset3dEntity(sofa, {2, 0, 1.5f}, {}).SetLightData(lamp);
        },
        [] { Scenery::Instance().m_dirLightController->SetLightMode(LightMode::night); },
        [&] { lamp->turnStatus = true; }};
    // The orders aren't waited for in between, so a record that looked at the home only when it
    // was written could see the state of a later change.
    for (const auto& change : changes) {
        change();
        RenderManager::MakeRender(large);
    }
    WaitFor([] { return !Errand::IsAnyUnderway(); });
    std::map<std::string, bool> lacking;
    for (const auto& record : Records()) lacking[record.jobId] = record.lacksLightOrObjects;
    EXPECT_THAT(lacking, ElementsAre(Pair("1", true), Pair("2", false), Pair("3", true), Pair("4", false)));
}

TEST_F(RenderOrderingTest, NobodyPaysForTheBareGround) {
    // Drops the room that the fixture has built.
    SaveAndLoadManager::Instance().StartNewProject();
    RenderManager::MakeRenderProcess(large);
    application->Frames(2);
    EXPECT_TRUE(user->Sees("Para una imagen hace falta una habitación"));
    EXPECT_FALSE(user->CanUse("Nombre del proyecto"));
}

TEST_F(RenderOrderingTest, NoOtherHomeIsOrderedInPlaceOfOneThatWasClosedMeanwhile) {
    RenderManager::MakeRenderProcess(large);
    user->Frames(2);
    user->Type("Nombre del proyecto", "Ático");
    user->Type("Nombre de la imagen realista", "Salón");
    user->Tap("Aceptar");
    // Closes the home while the order still waits for its saving. The home saved afterwards is a
    // different one, and the waiting order must not take it for its own.
    SaveAndLoadManager::Instance().StartNewProject();
    WaitFor([] { return !Loading::isCovering; });  // the closed one is still being saved
    SaveProject();
    application->Seconds(2);
    EXPECT_EQ(jobs, 0);
    EXPECT_TRUE(user->Sees("Tu casa se ha cerrado antes de guardarse"));
}

// Whichever step of the order finds out.
TEST_F(RenderOrderingTest, AnOrderOutlastsItsSignIn) {
    const std::pair owner(Session::m_userId, Session::m_token);
    // The ids in the last two steps follow from the rounds before: a round ends with one job made,
    // so the third round has job 3 and the fourth job 4.
    for (const char* step : {"POST jobs", "POST assets", "POST scene/3", "POST jobs/4/render"}) {
        SaveProject();
        refusals = {{step, 401}};
        RenderManager::MakeRender(large);
        WaitFor([&] { return user->CanUse("Iniciar sesión"); });
        application->Seconds(70);  // they are away
        user->Tap("Iniciar sesión");
        application->Seconds(5);
        Session::SetCredentials("other@zelmora.local", "other", owner.first + 1, "");
        application->Seconds(5);
        EXPECT_FALSE(Errand::IsAnyUnderway()) << "for which somebody else would have to wait";
        refusals.clear();
        calls.clear();
        Session::SetCredentials(cloud::Options().demoEmail, owner.second, owner.first, "");
        WaitFor([] { return !Errand::IsAnyUnderway(); });
        // The first call after the owner is back is the refused one, so the order goes on where it
        // stopped and doesn't repeat the steps before.
        EXPECT_THAT(calls.front(), step);
        EXPECT_THAT(calls.back(), HasSubstr("/render"));
        EXPECT_FALSE(user->Sees("No se ha podido crear la imagen"));
        UIEvents::Trigger_PopupKillAll();
    }
    EXPECT_EQ(Records().size(), 4u);
}

TEST_F(RenderOrderingTest, NothingIsOrderedTwiceOrInTheNameOfWhoeverTakesOverThePage) {
    const std::pair owner(Session::m_userId, Session::m_token);
    const auto count = [this](const char* call) { return std::count(calls.begin(), calls.end(), call); };
    for (const char* moment : {"POST jobs", "POST scene/2"}) {
        SaveProject();
        bool hasLeft = false;
        application->network.intercept = [&](const HttpRequest& request) {
            const auto answer = Serve(request);
            // The request is served first and the session changes before the answer is handed
            // back, so the answer reaches a page where somebody else is signed in. The exchange
            // makes this happen once a round.
            if (count(moment) > 0 && !std::exchange(hasLeft, true))
                Session::SetCredentials("eva@zelmora.local", "other", owner.first + 1, "");
            return answer;
        };
        refusals = {{"POST jobs/2/render", 404}};  // it isn't hers
        RenderManager::MakeRender(large);
        application->Seconds(5);
        // In the first round the job is number 1, so no scene/2 is sent and no record may be
        // posted either. In the second the owner left during the upload, after the record was
        // posted, and both counts are equal again.
        EXPECT_EQ(count("POST assets"), count("POST scene/2")) << "her record would hide it from its owner";
        refusals.clear();
        Session::SetCredentials(cloud::Options().demoEmail, owner.second, owner.first, "");
        WaitFor([] { return !Errand::IsAnyUnderway(); });
        EXPECT_EQ(count("POST jobs"), 1);
        EXPECT_THAT(calls.back(), HasSubstr("/render"));
        EXPECT_FALSE(user->Sees("No se ha podido crear la imagen"));
    }
}

TEST_F(RenderOrderingTest, OrdersOnTheirWayDontMixUp) {
    SaveProject();
    RenderManager::MakeRender({.name = "a", .imageType = RenderImageType::image360});
    RenderManager::MakeRender({.name = "b"});
    WaitForCall("POST jobs/2/render");
    std::set<std::pair<std::string, RenderImageType>> kinds;
    // The set sorts by name, so the check doesn't depend on which record is listed first.
    for (const auto& record : Records()) kinds.emplace(record.name, record.renderImageType);
    EXPECT_THAT(kinds, ElementsAre(std::pair("a", RenderImageType::image360),
                                   std::pair("b", RenderImageType::imageView)));
}

// Nobody would go on with it, and its row would wait for ever.
TEST_F(RenderOrderingTest, AnOrderThatIsBeingSentHoldsPeopleBack) {
    struct : engine::Visit {
        bool asks = false;
        void AskBeforeLeaving(bool asksNow) override { asks = asksNow; }
    } visit;
    SaveProject();
    engine::Visit::current = &visit;
    RenderManager::MakeRender(large);
    EXPECT_TRUE(visit.asks);
    // Copies, because the session's own values are cleared and replaced below.
    const std::string owner = Session::m_email, signIn = Session::m_token;
    const int32_t id = Session::m_userId;
    Session::CleanCredential();
    EXPECT_TRUE(visit.asks) << "who isn't signed in may be its owner";
    Session::SetCredentials("eva@zelmora.local", "other", id + 1, "");
    EXPECT_FALSE(visit.asks);
    Session::SetCredentials(owner, signIn, id, "");
    EXPECT_TRUE(visit.asks);
    // Signing out has to wait for the order: when the token is gone, the launch must already be
    // the last call.
    SaveAndLoadManager::Instance().GoOn(ActionType::logout);
    WaitFor([] { return Session::m_token.empty(); });
    EXPECT_EQ(calls.back(), "POST jobs/1/render");
    EXPECT_FALSE(visit.asks);
    // The visit is a local variable, so the global pointer must let go of it before the test ends.
    engine::Visit::current = nullptr;
}

// However late the service says that it is deleted.
TEST_F(RenderOrderingTest, WhoStopsAnOrderThatIsBeingSentHearsOfNoFailure) {
    SaveProject();
    application->network.held = "/api/scene/";
    engine::build::Column(Panel::ContentOf(engine::Canvas::Make("Panel")))
        .Add<ComponentRenderQueue>()
        .Build();
    RenderManager::MakeRender({.name = "Salon"});
    WaitForCall("POST assets");
    application->Seconds(1);
    user->Tap("Parar imagen Salon");
    user->Tap("Cancelar");
    user->Tap("Parar imagen Salon");
    application->Frames(2);
    // Neither the cancelled question nor the one that is open now has deleted anything.
    EXPECT_THAT(calls, testing::Not(testing::Contains("DELETE jobs/1")));
    // The upload fails as it would for a job that is gone, while the deletion itself keeps
    // failing. The client must put the first down to the stop and go on trying the second.
    refusals = {{"POST scene/1", 404}, {"DELETE jobs/1", 500}};
    user->Tap("Parar imagen");
    application->network.held = "";
    WaitFor([] { return !Errand::IsAnyUnderway(); });
    application->Frames(2);
    EXPECT_FALSE(user->Sees("No se ha podido crear la imagen"));
    refusals.clear();
    WaitFor([this] { return Records().empty(); });
}

TEST_F(RenderOrderingTest, WhatAClosedPageWasSendingIsTakenBackAtTheNextVisit) {
    struct : engine::Visit {
        std::string name = "first", other;
        std::string Name() override { return name; }
        bool IsGoingOn(const std::string& visit) override { return visit == other; }
    } visit;
    engine::Visit::current = &visit;
    SaveProject();
    // Matches the scene of job 1 but not that of job 2, so the first order gets stuck while the
    // second is launched.
    application->network.held = "/api/scene/1";
    RenderManager::MakeRender(large);
    WaitForCall("POST assets");
    RenderManager::MakeRender(large);
    WaitForCall("POST jobs/2/render");
    // Counts the deletions since the home was saved, not those of one visit. The second 1 at the
    // end therefore means that nothing more was withdrawn.
    const auto comeBack = [this] {
        UnsentOrders::WithdrawThoseOfEarlierVisits();
        application->Seconds(1);
        return std::count_if(calls.begin(), calls.end(),
                             [](const std::string& call) { return call.starts_with("DELETE jobs/"); });
    };
    EXPECT_EQ(comeBack(), 0) << "in the same page";
    visit.name = "second";
    visit.other = "first";
    EXPECT_EQ(comeBack(), 0) << "while the other page still sends it";
    visit.other = "";
    const int32_t owner = std::exchange(Session::m_userId, 99);
    EXPECT_EQ(comeBack(), 0) << "by somebody else";
    Session::m_userId = owner;
    EXPECT_EQ(comeBack(), 1);
    EXPECT_EQ(Records().size(), 1u) << "the one that has arrived";
    EXPECT_EQ(comeBack(), 1);
    engine::Visit::current = nullptr;
}

// A page may be wrong about what others have sent.
TEST_F(RenderOrderingTest, OnlyWhatTheServiceHasNeverLaunchedIsTakenBack) {
    struct : engine::Visit {
        std::string name;
        std::string Name() override { return name; }
    } visit;
    engine::Visit::current = &visit;
    SaveProject();
    application->network.held = "/api/scene/";
    const std::string changed = R"("createtime": {"_seconds": 5}, "updateTime": {"_seconds": 6})";
    // Times of the job, state of its render and whether it is taken back. A later update or any
    // sign of work keeps a job, and so do missing times; an error allows the withdrawal even
    // though the times differ.
    const std::tuple<std::string, std::string, bool> states[] = {
        {changed, "", false},               // it waits for its turn
        {R"("name": "Salon")", "", false},  // nobody knows
        {created, R"("progress": "a half")", false},
        {created, R"("startTime": {"_seconds": 5})", false},
        {created, R"("endTime": {"_seconds": 5})", false},
        {created, "", true},
        {changed, R"("error": ["The home hasn't arrived"], "endTime": {"_seconds": 6})", true}};
    for (const auto& [times, state, isTakenBack] : states) {
        visit.name = "first";
        const std::string id = std::to_string(jobs + 1), question = "GET jobs/" + id;
        RenderManager::MakeRender(large);
        WaitForCall("POST scene/" + id);
        visit.name = "second";
        answers[question] = "{" + times + R"(, "renders": {"1": {)" + state + "}}}";
        // Hides the answer prepared above, since refusals are looked up first. Once they are
        // cleared, the next attempt gets it.
        refusals = {{question, 500}};
        UnsentOrders::WithdrawThoseOfEarlierVisits();
        application->Seconds(4);
        EXPECT_THAT(calls, testing::Not(testing::Contains("DELETE jobs/" + id))) << "nobody knows yet";
        refusals.clear();
        application->Seconds(10);
        // The bool counts as 1 or 0: exactly one deletion, or none. Either way the device must
        // have forgotten the order afterwards.
        EXPECT_EQ(std::count(calls.begin(), calls.end(), "DELETE jobs/" + id), isTakenBack) << times << state;
        EXPECT_THAT(application->storage.List(engine::Folder::Persistent, "orders"), IsEmpty());
    }
    engine::Visit::current = nullptr;
}

// Else the next visit would take it back, should the page be closed right then.
TEST_F(RenderOrderingTest, AnOrderIsLaunchedOnceTheDeviceHasForgottenIt) {
    // Keeps the callback instead of calling it, so the test decides when the device has finished
    // writing.
    struct : engine::Visit {
        std::function<void()> remembered;
        void Remember(std::function<void()> onDone) override { remembered = std::move(onDone); }
    } visit;
    SaveProject();
    engine::Visit::current = &visit;
    RenderManager::MakeRender(large);
    WaitFor([&] { return visit.remembered != nullptr; });
    EXPECT_THAT(application->storage.List(engine::Folder::Persistent, "orders"), IsEmpty());
    application->Seconds(1);
    // The order is already off the list, but the launch still waits for the callback.
    EXPECT_EQ(calls.back(), "POST scene/1");
    visit.remembered();
    WaitForCall("POST jobs/1/render");
    engine::Visit::current = nullptr;
}

// People would order and pay it again.
TEST_F(RenderOrderingTest, AnOrderThatWasLaunchedHasntFailedWhenTheAnswerGetsLost) {
    SaveProject();
    refusals = {{"POST jobs/1/render", 500}, {"GET jobs/1", 500}};
    // The update is later than the creation, so the job was launched although its launch was
    // answered with 500. The client must find this out by asking, and must neither report a
    // failure nor withdraw the job.
    answers["GET jobs/1"] = R"({"createtime": {"_seconds": 5}, "updateTime": {"_seconds": 6},
                                "renders": {"1": {}}})";
    RenderManager::MakeRender(large);
    WaitForCall("GET jobs/1");
    application->Seconds(10);
    EXPECT_FALSE(user->Sees("No se ha podido crear la imagen")) << "before anybody knows";
    refusals.erase("GET jobs/1");
    WaitFor([] { return !Errand::IsAnyUnderway(); });
    EXPECT_FALSE(user->Sees("No se ha podido crear la imagen"));
    EXPECT_THAT(calls, testing::Not(testing::Contains("DELETE jobs/1")));
    EXPECT_EQ(Records().size(), 1u);
}

TEST_F(RenderOrderingTest, AnOrderIsLaunchedHoweverLateTheConnectionIsBack) {
    SaveProject();
    // With 0 seconds the order is still under way when the connection returns; after 100 it no
    // longer holds anybody back, yet it must still be launched within the next 20. The default
    // answer says the job wasn't launched, so launching again is right.
    for (const double seconds : {0, 100}) {
        const std::string job = "jobs/" + std::to_string(jobs + 1), launch = "POST " + job + "/render";
        refusals = {{launch, 500}, {"GET " + job, 500}};
        RenderManager::MakeRender(large);
        WaitForCall("GET " + job);
        application->Seconds(seconds);
        EXPECT_EQ(Errand::IsAnyUnderway(), seconds == 0) << "nobody has to stay for long";
        refusals.clear();
        application->Seconds(20);
        EXPECT_EQ(calls.back(), launch);
        EXPECT_FALSE(user->Sees("No se ha podido crear la imagen"));
    }
}

TEST_F(RenderOrderingTest, ARefusalSaysWhatPeopleCanDo) {
    SaveProject();
    for (const auto& [status, message] :
         {std::pair(402, "No te quedan créditos suficientes"),
          std::pair(507, "Borra alguna de las que tienes"),
          std::pair(500, "El servicio de imágenes no ha aceptado tu imagen")}) {
        refusals["POST jobs"] = status;
        RenderManager::MakeRender(large);
        WaitFor([&, text = message] { return user->Sees(text); });
        UIEvents::Trigger_PopupKillAll();
    }
    EXPECT_THAT(applied, IsEmpty());
}

TEST_F(RenderOrderingTest, NothingStaysOfAnOrderThatCantBeSent) {
    SaveProject();
    // One job a round, so the refused upload belongs to job 1 and the refused launch to job 2.
    // Whatever the step, both the job and its record have to go.
    for (const auto& [step, message] :
         {std::pair("POST scene/1", "no ha llegado al servicio de imágenes"),
          std::pair("POST jobs/2/render", "no ha aceptado tu imagen"),  // although the home has arrived
          std::pair("POST assets",
                    "no ha aceptado tu imagen")}) {  // its record, without which nobody finds it
        refusals = {{step, 500}};
        RenderManager::MakeRender(large);
        WaitFor([&, text = message] { return user->Sees(text); });
        UIEvents::Trigger_PopupKillAll();
        WaitForCall("DELETE jobs/" + std::to_string(jobs));
        WaitFor([this] { return Records().empty(); });
    }
}

TEST_F(RenderOrderingTest, WhatTheConnectionFailedIsWithdrawnOnceItIsBack) {
    SaveProject();
    refusals = {{"POST scene/1", 500}, {"DELETE jobs/1", 500}};
    RenderManager::MakeRender(large);
    WaitFor([this] { return user->Sees("no ha llegado al servicio de imágenes"); });
    application->Seconds(10);
    // The record stays as long as the deletion of its job is refused, and goes once that succeeds.
    EXPECT_EQ(Records().size(), 1u);
    refusals.clear();
    application->Seconds(20);
    EXPECT_THAT(Records(), IsEmpty());
}

}  // namespace
}  // namespace app
