// The server without the service behind it.
#include "cloud/http_server.h"

#include <atomic>
#include <thread>

#include "cloud/cloud_test.h"

namespace cloud {
namespace {

// Unless little is asked for, it goes on once the test lets it.
class HeldExchange final : public Exchange {
public:
    // The exchange keeps references to the flag and the counter, so one store frees all held
    // requests. Both must outlive the server that runs them.
    HeldExchange(HttpRequest request, const std::atomic<bool>& mayGoOn, std::atomic<int>& finished)
        : Exchange(std::move(request)), mayGoOn(mayGoOn), finished(finished) {}

    bool Accept() override { return true; }
    bool Receive(std::string_view) override {
        Wait();
        return true;
    }
    void Finish() override {
        Wait();
        ++finished;
    }
    // The target alone picks the pace, so a test chooses it by address: /change, /much and /little
    // all count as Quick.
    Pace GetPace() const override {
        if (request.target == "/large") return Pace::Large;
        if (request.target == "/password") return Pace::Password;
        return request.target == "/list" ? Pace::List : Pace::Quick;
    }
    Asker GetSender() const override { return {request.sender, request.target, false}; }
    Asker GetAsker() override { return GetSender(); }
    size_t Size() const override { return 0; }

private:
    void Wait() const {
        // This blocks while the flag is false and returns at once when it is true, so a request
        // that starts late isn't held.
        if (request.target != "/little") mayGoOn.wait(false);
    }

    const std::atomic<bool>& mayGoOn;
    std::atomic<int>& finished;
};

// How many of a hundred requests are carried out whose clients have gone.
int CarriedOut(const std::string& address) {
    std::atomic<bool> mayGoOn = false;
    std::atomic<int> finished = 0;
    HttpServer server([&](HttpRequest request) {
        return std::make_unique<HeldExchange>(std::move(request), mayGoOn, finished);
    });
    const int port = server.Start("127.0.0.1", 0);
    const std::string request = "GET " + address + " HTTP/1.1\r\nHost: localhost\r\n\r\n";
    const std::string unread(8192, 'x');  // they have gone all the same
    // Each client is a temporary and hangs up at the end of the statement. The 8192 bytes come
    // after a request that is already complete.
    for (int i = 0; i < 100; ++i) RawClient(port).Say(request + unread);
    // This client stays for its answer, so its request is the one taken off the count below.
    const RawClient last(port);
    last.Say(request);
    // The store comes before the notification: a waiter that wakes and still finds false sleeps
    // on.
    mayGoOn = true;
    mayGoOn.notify_all();
    EXPECT_NE(last.Hear(), "");
    // Running requests end here, so the counter is final when it is read.
    server.Stop();
    return finished - 1;
}

TEST(HttpServer, NothingLongIsDoneForWhoeverHasGone) {
    EXPECT_LE(CarriedOut("/large"), 1);
    for (const char* address : {"/list", "/password"})
        EXPECT_LE(CarriedOut(address), static_cast<int>(std::thread::hardware_concurrency()));
    EXPECT_EQ(CarriedOut("/change"), 100) << "a page may close while it saves";
}

TEST(HttpServer, WhoeverSendsMuchAtOnceHoldsUpNobodyElse) {
    std::atomic<bool> mayGoOn = false;
    std::atomic<int> finished = 0;
    HttpServer server([&](HttpRequest request) {
        return std::make_unique<HeldExchange>(std::move(request), mayGoOn, finished);
    });
    const int port = server.Start("127.0.0.1", 0);
    std::vector<RawClient> senders;
    // These bodies have arrived, but their exchanges stay in Receive until the flag is set.
    for (int i = 0; i < 100; ++i) {
        senders.emplace_back(port);
        senders.back().Say(Post("/much", "Content-Length: 1\r\n") + "x");
    }
    const RawClient other(port);
    other.Say(Post("/little", "Content-Length: 1\r\n") + "x");
    // That is a minute at most, 6000 times 10 ms.
    for (int tries = 0; tries < 6000 && !other.HasAnswer(); ++tries)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_TRUE(other.HasAnswer());
    // The held requests have to be freed before the server is destroyed, since they can't end
    // while the flag is false.
    mayGoOn = true;
    mayGoOn.notify_all();
}

}  // namespace
}  // namespace cloud
