// The client of the cloud service with a server that answers as a test tells it to.
#pragma once

#include <gtest/gtest.h>

#include <algorithm>
#include <set>

#include "app/net/connection_control_management.h"
#include "app/net/web_api.h"
#include "engine/engine.h"
#include "engine/time/log.h"
#include "headless/application.h"

namespace app {

// Send only notes a request and Deliver answers it later, so an answer never arrives inside the
// call that sent it.
class TestNetwork final : public engine::Network {
public:
    // Every attempt adds an entry, so a call that was tried twice is in here twice.
    std::vector<engine::HttpRequest> sent;
    std::set<std::string> held;  // addresses that don't answer yet
    bool latestFirst = false;    // answers come in the opposite order
    std::function<engine::HttpAnswer(const engine::HttpRequest&)> respond = [](auto&) {
        return Answer(200, "{}");
    };

    static engine::HttpAnswer Answer(int status, const std::string& body) {
        engine::HttpAnswer answer;
        answer.outcome = engine::HttpAnswer::Outcome::Answered;
        answer.status = status;
        answer.body.assign(body.begin(), body.end());
        return answer;
    }
    // Has neither an outcome of Answered nor a status, which callers treat as a failed connection.
    static engine::HttpAnswer NoConnection() { return {}; }

    uint64_t Send(const engine::HttpRequest& request, std::function<void(engine::HttpAnswer)> onAnswer,
                  engine::HttpProgress onProgress) override {
        sent.push_back(request);
        owed.push_back({request, std::move(onAnswer), std::move(onProgress)});
        return sent.size();
    }
    // A cancelled request is answered all the same.
    void Cancel(uint64_t) override {}
    void Deliver() override {
        // Emptied before the loop, because handlers may send again and held requests are put back
        // while it runs. Both then wait for the next delivery.
        auto answering = std::exchange(owed, {});
        if (latestFirst) std::reverse(answering.begin(), answering.end());
        for (const Call& call : answering) {
            if (held.count(call.request.url)) {
                owed.push_back(call);
                continue;
            }
            // Asked now and not when the request was sent, so a test can still change respond for
            // a request on its way.
            const engine::HttpAnswer answer = respond(call.request);
            if (call.onProgress) call.onProgress(1, answer.body);
            call.onAnswer(answer);
        }
    }

private:
    struct Call {
        engine::HttpRequest request;
        std::function<void(engine::HttpAnswer)> onAnswer;
        engine::HttpProgress onProgress;
    };
    std::vector<Call> owed;
};

class ClientTest : public testing::Test {
protected:
    ClientTest() {
        ConnectionControlManagement::Instance().SetRequestQueue(queue);
        engine::Log::sink = [this](engine::LogLevel, std::string_view line) {
            log += std::string(line) + "\n";
        };
    }
    // Runs while log still exists; afterwards the sink would write into a destroyed string.
    ~ClientTest() override { engine::Log::sink = std::move(usualLog); }

    // Moves the clock before each frame and stops at the first frame that reaches the end, so it
    // may overshoot by up to a sixtieth of a second.
    void Seconds(double seconds) {
        constexpr double FRAME = 1.0 / 60;
        for (const double end = device.now + seconds; device.now < end;) {
            device.now += FRAME;
            engine.Frame();
        }
    }

    // The order matters: the engine is built from the display, network, storage and device, so
    // they come before it and are destroyed after it.
    headless::TestFolder folder;
    headless::Display display;
    headless::Storage storage{folder.path};
    headless::Network pickers;
    headless::Device device{pickers};
    TestNetwork network;
    std::string log;
    // Copied before the constructor's body puts its own sink in place.
    decltype(engine::Log::sink) usualLog = engine::Log::sink;
    RequestQueue queue{10, [](RequestQueue::Task task) { engine::Routines::Start(std::move(task)); }};
    engine::Engine engine{engine::Host{display, network, storage, device}};
    WebApi& api = engine::Scene::Make<WebApi>();
    engine::Object listener;  // of events, until the end of the test
};

}  // namespace app
