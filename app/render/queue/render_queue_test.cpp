// The queue of ordered renders: what its rows show, and how they follow the render service.
#include <fmt/format.h>
#include <gmock/gmock.h>

#include "app/core/session.h"
#include "app/home/current_project.h"
#include "app/net/records/scene_low_json.h"
#include "app/net/test_client.h"
#include "app/render/queue/component_render_queue.h"
#include "app/render/render_events.h"
#include "app/render/render_manager.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/panels/panel.h"
#include "engine/ui/scroll_view.h"
#include "engine/voice.h"
#include "headless/robot.h"

namespace app {
namespace {

// --- The bar ---

RenderState State(float progress, double secondsLeft, std::time_t startTime = 1) {
    RenderState state;
    state.progress = progress;
    state.secondsLeft = secondsLeft;
    // Any start time but zero counts as begun, so the default of 1 gives a render that is being
    // worked on.
    state.startTime = startTime;
    return state;
}

float FillAfter(RenderProgress& progress, int seconds) {
    float before = progress.FillAmount();
    // Steps of a tenth of a second imitate frames. One big step would reach the estimate at once,
    // and neither the smoothing nor a step backwards in between would be noticed.
    for (int i = 0; i < seconds * 10; ++i) {
        progress.Advance(0.1f);
        EXPECT_GE(progress.FillAmount(), before) << "it went back";
        before = progress.FillAmount();
    }
    return before;
}

TEST(RenderProgressTest, TheBarGoesOnUntilTheServiceTellsMore) {
    RenderProgress waiting(State(0, 0, 0));
    EXPECT_EQ(FillAfter(waiting, 300), 0) << "nobody works on it yet";
    EXPECT_TRUE(waiting.IsWaiting());
    waiting.Take(State(0, 0));
    EXPECT_FALSE(waiting.IsWaiting());
    // This render was created waiting, so it has the full 240 seconds of loading ahead: half of
    // them give half of 0.4. The bar trails its estimate by about 0.005, hence the wider
    // tolerance. After 260 seconds the loading is over, and a further 1000 change nothing.
    EXPECT_NEAR(FillAfter(waiting, 120), 0.2f, 0.01f);
    EXPECT_NEAR(FillAfter(waiting, 140), 0.4f, 0.001f);
    EXPECT_NEAR(FillAfter(waiting, 1000), 0.4f, 0.001f);

    const RenderProgress begun(State(0, 0));
    // A render that has begun at an unknown time gets between 0.3 and 0.7 of the loading time, so
    // between 72 and 168 seconds are left. That puts the bar between 0.4 * 0.3 = 0.12 and 0.4 *
    // 0.7 = 0.28.
    EXPECT_GE(begun.FillAmount(), 0.12f);
    EXPECT_LE(begun.FillAmount(), 0.28f);

    RenderProgress running(State(0.3f, 100));
    EXPECT_EQ(running.PercentageText(), "30%");
    EXPECT_NEAR(FillAfter(running, 500), 0.65f, 0.01f);
    // The report lies behind the bar, which is at 0.65, so the countdown isn't restarted. Only its
    // time left goes from 50 back to 100, and the bar waits.
    running.Take(State(0.5f, 100));
    EXPECT_NEAR(FillAfter(running, 1), 0.65f, 0.01f);
    // This one is ahead and restarts the countdown at 0.8. In one second the bar closes some 29%
    // of the gap and gets to about 0.69. The 20 seconds take 200 at the countdown's speed, so 500
    // are enough to reach the cap.
    running.Take(State(0.8f, 20));
    EXPECT_LT(FillAfter(running, 1), 0.75f) << "it doesn't jump";
    EXPECT_NEAR(FillAfter(running, 500), 0.99f, 0.001f);
    EXPECT_TRUE(running.IsRenderProcessFinish());

    // The first progress reported is far behind the 0.4 that loading has reached, and must not
    // pull the bar down to 0.01.
    waiting.Take(State(0.01f, 200));
    EXPECT_GE(FillAfter(waiting, 10), 0.399f);
}

TEST(RenderProgressTest, TellsTheTimeLeft) {
    for (const auto& [seconds, text] : std::vector<std::pair<double, std::string>>{
             {220, "3m:40s"}, {120, "2m:"}, {3 * 3600 + 5, "3h:5s"}, {25 * 3600, "1h:"}, {0, ""}}) {
        EXPECT_EQ(RenderProgress(State(0.5f, seconds)).TimeText(), text);
    }
    RenderProgress running(State(0.5f, 100));
    // The time for people runs at full speed: 100 - 10 = 90 seconds. The bar's own countdown has
    // spent only one second by then.
    running.Advance(10);
    EXPECT_EQ(running.TimeText(), "1m:30s");
}

// --- The rows ---

class RenderQueueTest : public ClientTest {
protected:
    RenderQueueTest() {
        Session::m_userId = 7;
        // Set before the panel opens, because opening it already sends requests. Answer reads the
        // members at each request, so a test changes what the service says by assigning to job,
        // records or listed.
        network.respond = [this](const engine::HttpRequest& request) { return Answer(request); };
        auto project = std::make_shared<SceneLowJSon>();
        project->_id = "home";
        CurrentProject::Instance()._sceneLowJSon = project;
        OpenPanel();
    }
    // Anew: it reads the list again.
    void OpenPanel() {
        if (panel) engine::Scene::DestroyNow(panel.Get());
        panel = engine::Canvas::Make("Panel");
        engine::build::Column(Panel::ContentOf(*panel)).Add<ComponentRenderQueue>().Build();
    }

    engine::HttpAnswer Answer(const engine::HttpRequest& request) {
        // The tests below go by parts of the address, and the first match wins. A lost connection
        // comes before them all. Every job whose id begins with j gets the same answer, and a job
        // text without an _id is sent with status 404.
        const auto isFor = [&](const char* part) { return request.url.find(part) != std::string::npos; };
        if (!isConnected) return TestNetwork::NoConnection();
        if (isFor("/files/")) return TestNetwork::Answer(404, "");
        if (request.url.ends_with("/jobs"))
            return TestNetwork::Answer(200, listed.empty() ? "[" + job + "]" : listed);
        if (isFor("jobs/j"))
            return TestNetwork::Answer(job.find("_id") == std::string::npos ? 404 : 200, job);
        if (isFor("typeFilter=renderButtonsJson")) return TestNetwork::Answer(200, records);
        return TestNetwork::Answer(200, "{}");
    }
    static std::string Job(const std::string& more) {
        // The fields are put after a comma into the output r, the renderId that Order uses, so
        // they can't be empty: the JSON would end in a stray comma.
        return R"({"_id": "j", "name": "Salon", "renders": {"r": {"outputImage": "Salon.jpg",)" + more +
               "}}}";
    }
    void Order(const std::string& projectId = "home", bool lacksLightOrObjects = false) {
        // Stands for the moment when the service has accepted an order. The record has no _id yet,
        // and the state knows nothing but its job.
        auto state = std::make_shared<RenderState>();
        state->jobId = "j";
        auto record = std::make_shared<RenderButtonJson>();
        record->name = "Salon";
        record->jobId = "j";
        record->renderId = "r";
        record->projectId = projectId;
        record->userPerformedId = "7";
        record->lacksLightOrObjects = lacksLightOrObjects;
        UIEvents::Trigger_ApplyRender(state, record);
    }
    bool Sees(const std::string& text) const {
        // Looks through the whole scene, not only the panel. The tests count on hidden labels not
        // being found: the words for an empty list stay in their label when a row takes their
        // place.
        const auto labels = engine::Scene::FindAll<engine::Label>();
        return std::any_of(labels.begin(), labels.end(),
                           [&](const auto* label) { return label->Text().find(text) != std::string::npos; });
    }
    int Asked(const std::string& part) const {
        return static_cast<int>(std::count_if(
            network.sent.begin(), network.sent.end(),
            [&](const engine::HttpRequest& one) { return one.url.find(part) != std::string::npos; }));
    }
    // The forms that were stored for the record, by their address.
    std::vector<std::string> Stored() const {
        std::vector<std::string> stored;
        for (const engine::HttpRequest& request : network.sent) {
            // Leaves out what was only read. What remains is shortened to verb and path, such as
            // PATCH/assets/record.
            if (request.verb != "GET" && request.url.find("/assets") != std::string::npos)
                stored.push_back(request.verb + request.url.substr(request.url.find("/assets")));
        }
        return stored;
    }

    engine::Ref<engine::SceneObject> panel;
    bool isConnected = true;
    std::string records = R"([{"_id": "record", "jobId": "j", "renderId": "r", "name": "Salon",
        "userPerformedId": "7", "endTimeString": "1970/01/01 01:00:00"}])";
    std::string job = Job(R"("progress": "0", "startTime": {"_seconds": 0})");
    std::string listed;  // instead of this job alone
};

TEST_F(RenderQueueTest, ARowFollowsItsRenderThroughALostConnection) {
    Seconds(1);
    // The fixture's record names no project, so it isn't taken for one of this project and the
    // list begins empty.
    EXPECT_TRUE(Sees("aparecerán aquí"));
    Order();
    Seconds(1);
    EXPECT_TRUE(Sees("Empezando"));
    EXPECT_FALSE(Sees("aparecerán aquí"));
    Seconds(60);
    EXPECT_TRUE(Sees("Esperando su turno"));
    EXPECT_FALSE(Sees("%"));

    job = Job(R"("progress": "0.5", "secondsLeft": "100", "startTime": {"_seconds": 5})");
    Seconds(8);
    // Matches 1m:30s to 1m:39s, so it doesn't matter at which of the 8 seconds the row asked the
    // service.
    EXPECT_TRUE(Sees("1m:3"));
    isConnected = false;
    Seconds(40);
    EXPECT_TRUE(Sees("% · ")) << "it goes on by itself";
    isConnected = true;
    job = Job(R"("progress": "1", "startTime": {"_seconds": 5}, "endTime": {"_seconds": 1800000000})");
    Seconds(20);
    EXPECT_TRUE(Sees("15/01/2027 | Finalizada"));
    EXPECT_THAT(Stored(), testing::ElementsAre("PATCH/assets/record")) << "not a second one without its id";
    // Counted once the row has seen the end; from then on the number of requests has to stand
    // still.
    const size_t questions = network.sent.size();
    Seconds(20);
    EXPECT_EQ(network.sent.size(), questions) << "there is nothing more to ask";
}

TEST_F(RenderQueueTest, PeopleAreToldWhatAPictureLacks) {
    std::vector<std::string> said;
    const auto before =
        std::exchange(engine::Voice::say, [&](const std::string& text) { said.push_back(text); });
    Seconds(1);
    Order();
    job = Job(R"("notes": ["No sofa"], "startTime": {"_seconds": 5}, "endTime": {"_seconds": 1800000000})");
    Seconds(10);
    // Put back before the checks: the ASSERT below may leave the test, and the function refers to
    // a local list.
    engine::Voice::say = before;
    EXPECT_TRUE(Sees("15/01/2027 | Faltan productos"));
    EXPECT_THAT(said, testing::ElementsAre("Salon: 15/01/2027 | Faltan productos"));
    const auto stored = std::find_if(network.sent.begin(), network.sent.end(),
                                     [](const auto& request) { return request.verb == "PATCH"; });
    ASSERT_NE(stored, network.sent.end());
    EXPECT_TRUE(std::string(stored->body.begin(), stored->body.end()).ends_with("&notes=No%20sofa"));

    records = R"([{"_id": "record", "jobId": "j", "renderId": "r", "name": "Salon", "projectId": "home",
        "userPerformedId": "7", "endTimeString": "2027/01/15 10:00:00", "notes": "No sofa"}])";
    // Clears the list and loads it anew, so this row comes from the stored record and the listed
    // job instead of from the order. It has to say the same.
    UIEvents::Trigger_AddRendersToQueue();
    Seconds(1);
    EXPECT_TRUE(Sees("15/01/2027 | Faltan productos"));
}

// Whatever has become of the home since then: here it is empty.
TEST_F(RenderQueueTest, AFailureIsToldWithItsReason) {
    std::string told;
    UIEvents::OnPopupOpen.Add(&listener, [&](auto, auto&, auto& message, auto&) { told = message; });
    Seconds(1);
    for (const auto& [lacksLightOrObjects, error, reason] :
         {std::tuple(false, "It failed", "El fallo es nuestro"), std::tuple(true, "It failed", "Falta luz"),
          std::tuple(true, "The home hasn't arrived", "no ha llegado")}) {
        // The order knows whether light or objects were lacking, the job only brings the error.
        // The third case shows that a home that hasn't arrived outranks what it lacked.
        Order("home", lacksLightOrObjects);
        job = Job(fmt::format(R"("error": ["{}"], "endTime": {{"_seconds": 1800000000}})", error));
        Seconds(10);
        EXPECT_THAT(told, testing::HasSubstr(reason));
        // Takes the row away, so that the next round has only its own one for the same job.
        UIEvents::Trigger_RenderGone("j");
    }
}

TEST_F(RenderQueueTest, WhatIsOrderedOfAnotherProjectStaysOutOfThisOne) {
    Seconds(1);
    // The accepted order reaches the open panel through the same event as any other, and only its
    // project id keeps it out.
    Order("the home that was open before");
    Seconds(1);
    EXPECT_FALSE(Sees("Salon"));
    EXPECT_TRUE(Sees("aparecerán aquí"));
}

TEST_F(RenderQueueTest, ARenderThatWasDeletedElsewhereGoesFromTheList) {
    Seconds(1);
    Order();
    Seconds(20);
    EXPECT_TRUE(Sees("Salon"));
    // Neither this text nor the empty one holds an _id, so both come with status 404. Only the
    // body differs: a page from something in between proves nothing about the render, an empty
    // answer does.
    job = "<html>Not found</html>";
    Seconds(20);
    EXPECT_TRUE(Sees("Salon")) << "says a proxy";
    job = "";
    Seconds(20);
    EXPECT_FALSE(Sees("Salon"));
    EXPECT_TRUE(Sees("aparecerán aquí"));
}

TEST_F(RenderQueueTest, OnlyWhatTheServiceStillHasAndNobodyHasStoppedIsListed) {
    records = R"([{"_id": "a", "jobId": "gone", "renderId": "r", "name": "Gone", "projectId": "home",
        "userPerformedId": "7", "endTimeString": "2026/01/01 10:00:00"},
        {"_id": "b", "jobId": "j", "renderId": "r", "name": "Salon", "projectId": "home",
        "userPerformedId": "7", "endTimeString": "2026/01/01 10:00:00"}])";
    // The two records are dropped for different reasons: the service lists no job for the first,
    // and the second was stopped. The panel is opened again because it had already loaded with the
    // fixture's answers.
    job = Job(R"("stopRender": true, "startTime": {"_seconds": 5}, "endTime": {"_seconds": 1800000000})");
    OpenPanel();
    Seconds(1);
    EXPECT_FALSE(Sees("Gone") || Sees("Salon"));
    EXPECT_TRUE(Sees("aparecerán aquí"));
}

TEST_F(RenderQueueTest, ThePicturesOfTheProjectsAuthorCanOnlyBeLookedAt) {
    // The user is 7 and the author 8, so the record passes as the author's and not as the user's
    // own. The job has ended while its record still has the old end time; for an own render that
    // would be stored, here nothing may be written.
    CurrentProject::Instance()._sceneLowJSon->author = "8";
    records = R"([{"_id": "record", "jobId": "j", "renderId": "r", "name": "Salon", "projectId": "home",
        "userPerformedId": "8", "endTimeString": "1970/01/01 01:00:00"}])";
    job = Job(R"("startTime": {"_seconds": 5}, "endTime": {"_seconds": 1800000000})");
    OpenPanel();
    Seconds(5);
    EXPECT_TRUE(Sees("Finalizada"));
    for (const engine::Button* button : engine::Scene::FindAll<engine::Button>())
        EXPECT_NE(button->Name(), "Eliminar Salon");
    EXPECT_THAT(Stored(), testing::IsEmpty());
}

TEST_F(RenderQueueTest, WhoStopsAPictureKeepsItWhenItHasBeenFinishedMeanwhile) {
    const std::string running = job,
                      finished = Job(R"("startTime": {"_seconds": 5}, "endTime": {"_seconds": 1800000000})"),
                      failed = Job(R"("error": ["It failed"], "endTime": {"_seconds": 1800000000})");
    records = R"([{"_id": "record", "jobId": "j", "renderId": "r", "name": "Salon", "projectId": "home",
        "userPerformedId": "7", "endTimeString": "1970/01/01 01:00:00"}])";
    AnswerTo confirm;
    std::string told;
    UIEvents::OnPopupOpen.Add(&listener, [&](PopupType type, auto& title, auto&, const Options& options) {
        // Keeps the answer function of the last option, so that a test can let time pass between
        // the question and the yes.
        if (type == PopupType::CONFIRM) confirm = OptionAt<AnswerTo>(options, options.size() - 1);
        if (type == PopupType::ALERT) told = title;
    });
    const auto press = [&](const std::string& name) {
        for (engine::Button* button : engine::Scene::FindAll<engine::Button>()) {
            if (button->Name() == name) return button->Click();
        }
        ADD_FAILURE() << "there is no " << name;
    };

    // The render may end while the question is open and the row has time to hear of it, after that
    // but before the request, or just as the request arrives.
    enum class Moment { WhileAsked, BeforeTheService, AsItDeletes };
    struct Case {
        Moment moment;
        const std::string& end;
        bool isKept;
    };
    for (const auto& [moment, end, isKept] : {Case{Moment::WhileAsked, finished, true},
                                              {Moment::BeforeTheService, finished, true},
                                              {Moment::AsItDeletes, finished, true},
                                              {Moment::WhileAsked, failed, false},
                                              {Moment::AsItDeletes, running, false}}) {
        job = running;
        OpenPanel();
        Seconds(1);
        press("Parar imagen Salon");
        network.sent.clear();
        // Replaces the answer to the deletion alone; the rest still goes to Answer. The job
        // changes before the refusal is decided, so in the last moment, too, a finished picture is
        // met by the condition in the address and gets 409, while a failed or running one is
        // deleted.
        network.respond = [&, end = end](const engine::HttpRequest& request) {
            if (request.verb != "DELETE" || request.url.find("jobs/j") == std::string::npos)
                return Answer(request);
            job = end;
            const bool isRefused = job == finished && request.url.ends_with("?if=unfinished");
            return TestNetwork::Answer(isRefused ? 409 : 200, "");
        };
        if (moment != Moment::AsItDeletes) job = end;
        if (moment == Moment::WhileAsked) Seconds(10);
        // Emptied only now, so that an alert from the ten seconds of waiting isn't taken for the
        // answer to the deletion.
        told = "";
        confirm(Answer::YES, "");
        EXPECT_TRUE(Errand::IsAnyUnderway()) << "who leaves now would pay for it";
        Seconds(1);
        EXPECT_EQ(told, isKept ? "La imagen ya está terminada" : "");
        EXPECT_EQ(Sees("Finalizada"), isKept);
        // The list of requests was emptied after the press, so just this round's deletion counts.
        // A kept picture must keep its record as well.
        EXPECT_EQ(std::ranges::count(Stored(), "DELETE/assets/record"), isKept ? 0 : 1);
    }
}

TEST_F(RenderQueueTest, WithAPictureOnlyItsOwnRecordIsDeleted) {
    // One record shares only the renderId and one only the jobId. Both ids have to match, or
    // another picture would lose its record.
    records =
        R"([{"_id": "another", "jobId": "k", "renderId": "r"}, {"_id": "second", "jobId": "j", "renderId": "s"},
        {"_id": "record", "jobId": "j", "renderId": "r"}])";
    RenderState state;
    state.jobId = "j";
    state.renderId = "r";
    RenderManager::RemoveRender(state);
    Seconds(1);
    EXPECT_THAT(Stored(), testing::ElementsAre("DELETE/assets/record"));
}

TEST_F(RenderQueueTest, OfFinishedPicturesOnlyThoseInSightAreAskedFor) {
    constexpr int COUNT = 40;
    records = listed = "[";
    for (int i = 0; i < COUNT; ++i) {
        records += fmt::format(R"({}{{"_id": "{}", "jobId": "j{}", "renderId": "r", "name": "Salon {}",
            "projectId": "home", "userPerformedId": "7", "endTimeString": "2026/01/01 10:00:{:02}"}})",
                               i ? "," : "", i, i, i, i);
        // The end times rise with the number, so j39 is the newest and j0 the last row. The
        // records already have an end time, which is why nothing needs storing at the end.
        listed += fmt::format(R"({}{{"_id": "j{}", "name": "Salon", "renders": {{"r": {{"endTime":
            {{"_seconds": {}}}}}}}}})",
                              i ? "," : "", i, 1700000000 + i);
    }
    records += "]";
    listed += "]";
    OpenPanel();
    Seconds(5);
    // The row of the oldest is there with its name although its job hasn't been asked for. The
    // slash after the number in the addresses keeps j3 apart from j39.
    EXPECT_TRUE(Sees("Salon 0"));
    EXPECT_GT(Asked("/jobs/j39/"), 0) << "the latest is on top";
    EXPECT_EQ(Asked("/jobs/j0/"), 0);

    // Jumps to the lower end, where j0 is. The rows in the middle are never in sight long enough
    // to ask.
    engine::Scene::FindAll<engine::ScrollView>().front()->SetPosition({0, 0});
    Seconds(5);
    EXPECT_GT(Asked("/jobs/j0/"), 0);
    EXPECT_EQ(Asked("/jobs/j20/"), 0) << "passed by";
    EXPECT_THAT(Stored(), testing::IsEmpty());
}

}  // namespace
}  // namespace app
