/*
 * Drives ServerEndpointCall through a scripted network and a simulated clock, and checks what the
 * caller hears, what is sent and which popups open. Call starts a signed GET, AnswerInTurn or
 * network.respond decides the answers, and Seconds runs the frames in which requests are answered
 * and waiting routines go on. Handlers and events write into outcomes, popups, tasks and finished,
 * which a test compares afterwards. Calls made while a popup is open wait for it, so a test that
 * goes on from there has to call answer first.
 */
#include "app/net/server_endpoint_call.h"

#include <gmock/gmock.h>

#include "app/core/session.h"
#include "app/net/api_calls.h"
#include "app/net/test_client.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/popup_events.h"
#include "engine/io/http.h"
#include "engine/time/clock.h"

namespace app {
namespace {

using engine::Http;
using testing::ElementsAre;
using testing::HasSubstr;
using testing::Not;

class CallTest : public ClientTest {
protected:
    // Signs in before any call is made, because a 401 leads to a popup only if the call carries a
    // token and that token is still the session's.
    CallTest() {
        Session::SetCredentials("ana@zelmora.local", "ana's", 1, "");
        UIEvents::OnPopupOpen.Add(&listener,
                                  [this](PopupType type, auto& title, auto&, const Options& options) {
                                      popups.push_back(type == PopupType::LOGIN ? "sign-in" : title);
                                      // Kept instead of called, so that a test can let time pass
                                      // or make more calls before the user decides.
                                      answer = OptionAt<AnswerTo>(options, 2);
                                  });
        NetworkEvents::OnLoadAddTask.Add(&listener, [this] { ++tasks; });
        NetworkEvents::OnLoadUpdateTasks.Add(&listener, [this] { ++finished; });
    }

    // The session is static and would otherwise stay signed in for the next test.
    ~CallTest() override { Session::CleanCredential(); }

    // An outcome is the address and then "done" or the error text, as in "/a ResourceNotFound", so
    // one list shows the order of the answers and would also show a call that ended twice.
    void Call(const std::string& url, CallOptions options = {}) {
        ServerEndpointCall::Start(
            Signed(Http::Get(url)), [this, url](const engine::Bytes&) { outcomes.push_back(url + " done"); },
            [this, url](const std::string& error) { outcomes.push_back(url + " " + error); }, options);
    }
    // A status of 0 means no connection, and the last one repeats: {500, 200} gives 500, 200, 200.
    // The count is shared by all addresses and moves when an answer is delivered, so a held
    // request uses none up. The list must not be empty.
    void AnswerInTurn(std::vector<int> statuses) {
        network.respond = [statuses, next = size_t{0}](auto&) mutable {
            const int status = statuses.at(std::min(next++, statuses.size() - 1));
            return status == 0 ? TestNetwork::NoConnection() : TestNetwork::Answer(status, "");
        };
    }
    std::vector<std::string> Sent() const {
        std::vector<std::string> urls;
        for (const auto& request : network.sent) urls.push_back(request.url);
        return urls;
    }

    std::vector<std::string> outcomes, popups;
    AnswerTo answer;  // to the latest popup
    int tasks = 0, finished = 0;
};

TEST_F(CallTest, EndsOnceWithWhatTheServerSaysInTheEnd) {
    struct Case {
        std::vector<int> statuses;  // 0: no connection
        const char* outcome;
        size_t attempts;
        int finishedTasks;
    };
    // A 404 or a 401 reports a finished task at once and the end of the call reports another:
    // {401, 200} makes 2, one for the refusal and one for the success. 404 and 409 end with the
    // first attempt, while other failures get a second one, whose result is what the caller hears.
    for (const Case& c : std::vector<Case>{{{200}, "/a done", 1, 1},
                                           {{404}, "/a ResourceNotFound", 1, 2},
                                           {{409}, "/a ResourceChanged", 1, 1},
                                           {{500, 200}, "/a done", 2, 1},
                                           {{0, 200}, "/a done", 2, 1},
                                           {{401, 200}, "/a done", 2, 2},
                                           {{403, 500}, "/a HTTP status 500", 2, 1},
                                           {{0, 0}, "/a Cannot connect to the server", 2, 1}}) {
        outcomes.clear();
        network.sent.clear();
        tasks = finished = 0;
        AnswerInTurn(c.statuses);
        Call("/a");
        // Long enough for both attempts and the two seconds between them.
        Seconds(5);
        EXPECT_THAT(outcomes, ElementsAre(c.outcome));
        EXPECT_EQ(network.sent.size(), c.attempts) << c.outcome;
        EXPECT_EQ(tasks, 1);
        EXPECT_EQ(finished, c.finishedTasks) << c.outcome;
    }
    EXPECT_TRUE(popups.empty());
}

TEST_F(CallTest, AWebPageIsNobodysAnswer) {
    // The byte order mark, the line break and the capitals have to be seen through, since the
    // first rows give no content type that would help.
    const char *page = "\xEF\xBB\xBF\r\n<!-- Wi-Fi --><HTML>Accept our terms</HTML>", *done = "/a done",
               *none = "/a A web page has answered";
    struct Case {
        int status;
        std::string type, body, outcome;
    };
    // A page is refused where its status would say something of a record, but a 503 keeps its own
    // error text. The type text/html alone proves nothing: an empty body or one that begins with a
    // brace still counts as the server's answer.
    for (const Case& c : std::vector<Case>{{200, "", page, none},
                                           {200, "text/html", "<script>location = '/terms'</script>", none},
                                           {404, "", page, none},
                                           {409, "", page, none},
                                           {503, "", page, "/a HTTP status 503"},
                                           {200, "text/html", "", done},
                                           {200, "text/html; charset=UTF-8", R"({"_id": "a1"})", done},
                                           {200, "application/xml", "<?xml version=\"1.0\"?><Stored/>", done},
                                           {200, "image/svg+xml", "<svg/>", done},
                                           {404, "application/xml", "<Error/>", "/a ResourceNotFound"}}) {
        network.respond = [&c](auto&) {
            engine::HttpAnswer answer = TestNetwork::Answer(c.status, c.body);
            answer.headers = {{"Content-Type", c.type}};
            return answer;
        };
        outcomes.clear();
        Call("/a");
        Seconds(5);
        EXPECT_THAT(outcomes, ElementsAre(c.outcome)) << c.body;
    }
}

TEST_F(CallTest, TriesAgainAfterTwoRealSeconds) {
    AnswerInTurn({0});
    // Stops scaled time, so the second attempt comes only if the delay is measured in real time.
    engine::Frame::SetTimeScale(0);
    Call("/a");
    Seconds(1.9);
    EXPECT_EQ(network.sent.size(), 1u);
    Seconds(0.2);
    EXPECT_EQ(network.sent.size(), 2u);
    Seconds(10);
    EXPECT_EQ(network.sent.size(), 2u);
}

TEST_F(CallTest, SendsTheSameAgain) {
    AnswerInTurn({500, 200});
    ServerEndpointCall::Start(Http::Form("PATCH", "/a", {{"name", "Salón"}}), {});
    Seconds(3);
    ASSERT_EQ(network.sent.size(), 2u);
    EXPECT_EQ(network.sent[1].verb, "PATCH");
    EXPECT_EQ(network.sent[1].body, network.sent[0].body);
    EXPECT_EQ(network.sent[1].headers, network.sent[0].headers);
}

// Both calls fail twice, but only the one with UseRetryPopup waits for the user; the other is told
// of its failure at once.
TEST_F(CallTest, WithoutConnectionEverythingWaitsForTheUser) {
    AnswerInTurn({0});
    Call("/impatient");
    Call("/patient", {.UseRetryPopup = true});
    Seconds(3);
    EXPECT_THAT(outcomes, ElementsAre("/impatient Cannot connect to the server"));
    EXPECT_THAT(popups, ElementsAre("Sin conexión con el servicio"));

    network.sent.clear();
    for (const char* url : {"/1", "/2", "/3"}) Call(url);
    Seconds(5);
    EXPECT_TRUE(network.sent.empty());

    AnswerInTurn({200});
    outcomes.clear();
    answer(Answer::YES, "");
    Seconds(1);
    // The call that opened the popup was queued first and is sent first, followed by the later
    // ones in the order they were made.
    EXPECT_THAT(Sent(), ElementsAre("/patient", "/1", "/2", "/3"));
    EXPECT_THAT(outcomes, ElementsAre("/patient done", "/1 done", "/2 done", "/3 done"));
}

TEST_F(CallTest, WhoeverDoesNotWantToRetryGoesBack) {
    AnswerInTurn({502});
    Call("/patient", {.UseRetryPopup = true});
    Seconds(3);
    Call("/new");
    answer(Answer::NO, "");
    // Giving up ends every waiting call, even "/new", which was never sent and didn't ask for a
    // popup. No frame runs in between, so the handlers are called within the answer itself.
    EXPECT_THAT(outcomes, ElementsAre("/patient GivenUp", "/new GivenUp"));
    AnswerInTurn({200});
    Call("/b");
    Seconds(1);
    EXPECT_EQ(outcomes.back(), "/b done");
}

TEST_F(CallTest, SaysWhoseFaultItIs) {
    const std::pair<int, const char*> cases[] = {{0, "Sin conexión con el servicio"},
                                                 {408, "El servicio tarda demasiado"},
                                                 {429, "El servicio está muy ocupado"},
                                                 {500, "El servicio ha fallado"},
                                                 {502, "El servicio ha fallado"}};
    for (const auto& [status, title] : cases) {
        AnswerInTurn({status});
        Call("/a", {.UseRetryPopup = true});
        Seconds(3);
        EXPECT_EQ(popups.back(), title) << status;
        // Closes the popup, or the next call would wait behind it instead of being sent.
        answer(Answer::NO, "");
    }
}

TEST_F(CallTest, GivesASlowServerMoreTimeAtEachAttempt) {
    network.respond = [](auto&) {
        engine::HttpAnswer late;
        late.outcome = engine::HttpAnswer::Outcome::TimedOut;
        return late;
    };
    Call("/a", {.UseRetryPopup = true});
    Seconds(3);
    EXPECT_EQ(popups.back(), "El servicio tarda demasiado");
    // The automatic attempt is spent after the first two, so each YES sends exactly one more and a
    // second is enough for it.
    for (int i = 0; i < 3; ++i) {
        answer(Answer::YES, "");
        Seconds(1);
    }
    std::vector<double> waits;
    for (const auto& request : network.sent) waits.push_back(request.timeout);
    // Each timeout doubles the wait for the next attempt: 10, 20, 40, then 60 instead of 80.
    EXPECT_THAT(waits, ElementsAre(10, 20, 40, 60, 60));
}

TEST_F(CallTest, WhatFailsBehindThePopupIsTriedOnceMore) {
    AnswerInTurn({0});
    Call("/patient", {.UseRetryPopup = true});
    network.held = {"/impatient"};  // on its way when the popup opens
    Call("/impatient");
    Seconds(3);
    network.held.clear();
    // The released call now fails for the first time. As the popup is open, its second attempt
    // joins the queue instead of starting after two seconds.
    Seconds(3);
    ASSERT_EQ(popups.size(), 1u);
    EXPECT_TRUE(outcomes.empty());

    network.sent.clear();
    answer(Answer::YES, "");
    Seconds(0.5);
    EXPECT_THAT(Sent(), ElementsAre("/patient", "/impatient"));
    // That was its last attempt, so it is told, while "/patient" opens the popup anew.
    EXPECT_THAT(outcomes, ElementsAre("/impatient Cannot connect to the server"));
    EXPECT_EQ(popups.size(), 2u) << "the patient one asks again";
}

TEST_F(CallTest, AfterAnExpiredSignInNothingIsSentButEverybodyGetsAnAnswer) {
    AnswerInTurn({401});
    Call("/a");
    network.held = {"/late"};
    Call("/late");
    Seconds(3);
    EXPECT_THAT(popups, ElementsAre("La sesión ha caducado"));
    Call("/b");
    bool allClosed = false;
    UIEvents::OnPopupKillAll.Add(&listener, [&] { allClosed = true; });

    answer(Answer::YES, "");
    EXPECT_TRUE(allClosed);
    EXPECT_EQ(Session::m_token, "") << "who isn't known is signed in no more";
    // "/late" still carries the old token, which no longer matches the emptied session. Its 401
    // therefore goes straight to the caller, without a second attempt or popup.
    network.held.clear();
    Seconds(3);
    EXPECT_THAT(popups, ElementsAre("La sesión ha caducado", "sign-in")) << "nobody asks twice";
    network.sent.clear();
    AnswerInTurn({200});
    Call("/c");
    Seconds(5);
    EXPECT_THAT(Sent(), ElementsAre("/c"));
    EXPECT_THAT(outcomes, ElementsAre("/a GivenUp", "/b GivenUp", "/late Unauthorized", "/c done"));
}

// The 401 switches UseRetryPopup on for this call and it stays on, so the 500 of the second
// attempt opens a popup although the caller never asked for one.
TEST_F(CallTest, TheLastFailureChoosesThePopup) {
    AnswerInTurn({401, 500});
    Call("/a");
    Seconds(3);
    EXPECT_THAT(popups, ElementsAre("El servicio ha fallado"));
}

TEST_F(CallTest, NobodyHearsThatAnotherPersonsSignInHasExpired) {
    AnswerInTurn({401});
    network.held = {"/ana"};
    Call("/ana");
    Seconds(1);
    // Somebody else signs in while the request is held, so its 401 concerns a token that is no
    // longer in use.
    Session::SetCredentials("luis@zelmora.local", "luis's", 2, "");
    network.held.clear();
    Seconds(3);
    Call("/metric", {.TellsOfExpiredSignIn = false});
    Seconds(3);
    EXPECT_THAT(popups, ElementsAre());
    EXPECT_THAT(outcomes, ElementsAre("/ana Unauthorized", "/metric Unauthorized"));
}

// The secret is put into the path, the query, the form, a header and the answer. The log keeps the
// address up to its last slash, and of the answer only the status and size.
TEST_F(CallTest, SecretsStayOutOfTheLog) {
    network.respond = [](auto&) { return TestNetwork::Answer(400, "echo secret"); };
    engine::HttpRequest request = Http::Form("POST", "/uploads/secret?key=secret", {{"password", "secret"}});
    request.headers.emplace_back("token", "secret");
    ServerEndpointCall::Start(request, {});
    Seconds(3);
    EXPECT_THAT(log, HasSubstr("ERROR, CALL: /uploads/… "));
    EXPECT_THAT(log, HasSubstr("Code 400"));
    EXPECT_THAT(log, Not(HasSubstr("secret")));
}

}  // namespace
}  // namespace app
