/*
 * Runs each HTTP request on a thread of its own and hands the results to whoever calls Deliver.
 * Send either queues an intercepted answer or starts a Transfer, whose Run blocks in httplib and
 * leaves progress and answer to be picked up. Deliver polls the running transfers, gathers their
 * callbacks, drops the transfers that it answers and only then calls back, so no callback runs on
 * a transfer's thread. The two sides share the client under a mutex, two atomics and a future.
 */
#include "headless/network.h"

#include <httplib.h>

#include <atomic>
#include <chrono>
#include <csignal>
#include <future>
#include <regex>

#include "engine/time/log.h"

namespace headless {

using engine::HttpAnswer;
using engine::HttpRequest;
using Clock = std::chrono::steady_clock;

class Network::Transfer {
public:
    // Members are built in the order of their declaration: url is copied before the request moves
    // into the thread's lambda.
    Transfer(HttpRequest request, std::function<void(HttpAnswer)> answered, engine::HttpProgress progressed)
        : url(request.url),
          onAnswer(std::move(answered)),
          onProgress(std::move(progressed)),
          answer(std::async(std::launch::async, [this, sent = std::move(request)] { return Run(sent); })) {}
    // A future from std::async waits for its thread when it is destroyed. As the last member it
    // goes first, so the thread ends before the others are gone; cancelling shortens that wait.
    ~Transfer() { Cancel(); }

    void Cancel() {
        cancelled = true;
        // The other thread creates the client under the same lock. If there is none yet, the flag
        // alone stops the transfer later, in the handlers of Run.
        const std::scoped_lock lock(mutex);
        if (client) client->stop();
    }

    bool HasEnded() { return answer.wait_for(std::chrono::seconds(0)) == std::future_status::ready; }
    void Wait() { answer.wait(); }
    HttpAnswer Answer() { return answer.get(); }
    // What has arrived since the last call; nothing when that is nothing.
    std::optional<float> NewProgress() {
        // Reading puts back -1, so each share is reported once.
        const float share = progress.exchange(-1);
        return share < 0 ? std::nullopt : std::optional(share);
    }

    const std::string url;
    const std::function<void(HttpAnswer)> onAnswer;
    const engine::HttpProgress onProgress;

private:
    HttpAnswer Run(const HttpRequest& request);

    std::mutex mutex;
    std::unique_ptr<httplib::Client> client;
    std::atomic<bool> cancelled = false;
    std::atomic<float> progress = -1;
    std::future<HttpAnswer> answer;  // last: its thread uses all the others
};

static httplib::Request Translate(const HttpRequest& request, const std::string& path) {
    httplib::Request translated;
    translated.method = request.verb;
    translated.path = path;
    for (const auto& [name, value] : request.headers) translated.headers.emplace(name, value);
    if (request.body.empty()) return translated;
    // A plain body would get a Content-Type that nobody asked for.
    translated.content_length_ = request.body.size();
    // Refers to the body without copying it, so the request must outlive the translated one; in
    // Run it does.
    translated.content_provider_ = [&body = request.body](size_t offset, size_t length,
                                                          httplib::DataSink& sink) {
        return sink.write(reinterpret_cast<const char*>(body.data()) + offset, length);
    };
    return translated;
}

// A connection that closes while it is written to is an error of this transfer, not the end of the program.
static void OutliveClosedConnections() {
    sigset_t closed;
    sigemptyset(&closed);
    sigaddset(&closed, SIGPIPE);
    pthread_sigmask(SIG_BLOCK, &closed, nullptr);
}

HttpAnswer Network::Transfer::Run(const HttpRequest& request) {
    OutliveClosedConnections();
    static const std::regex ADDRESS("(https?://[^/?#]+)([^#]*).*", std::regex::icase);
    std::smatch parts;
    HttpAnswer answer;
    answer.error = "not an address: " + request.url;
    if (!std::regex_match(request.url, parts, ADDRESS)) return answer;
    answer.error.clear();
    // The part after # is dropped, and a query right after the host gets its slash: ?x=1#top
    // becomes /?x=1.
    const std::string path = parts[2].str().starts_with('/') ? parts[2].str() : "/" + parts[2].str();
    {
        const std::scoped_lock lock(mutex);
        client = std::make_unique<httplib::Client>(parts[1].str());
    }
    const auto timeout = std::chrono::milliseconds(static_cast<int64_t>(request.timeout * 1000));
    client->set_connection_timeout(timeout);
    client->set_read_timeout(timeout);
    client->set_write_timeout(timeout);
    client->set_follow_location(true);

    Clock::time_point lastMove = Clock::now();
    httplib::Request sent = Translate(request, path);
    sent.response_handler = [&](const httplib::Response& response) {
        lastMove = Clock::now();
        // Without a Content-Length this reads an empty text as 0 and lets the answer pass; the
        // receiver below then counts what really arrives.
        const bool fits = std::strtoull(response.get_header_value("Content-Length").c_str(), nullptr, 10) <=
                          request.largestAnswer;
        if (!fits) answer.error = "the answer is too long";
        return fits && !cancelled;
    };
    sent.content_receiver = [&](const char* data, size_t length, uint64_t, uint64_t) {
        lastMove = Clock::now();
        answer.body.insert(answer.body.end(), data, data + length);
        if (answer.body.size() > request.largestAnswer) answer.error = "the answer is too long";
        return answer.error.empty() && !cancelled;
    };
    sent.progress = [&](uint64_t received, uint64_t total) {
        if (total > 0) progress = static_cast<float>(received) / static_cast<float>(total);
        return !cancelled;
    };

    httplib::Response response;
    httplib::Error error = httplib::Error::Success;
    if (client->send(sent, response, error) && !cancelled) {
        answer.outcome = HttpAnswer::Outcome::Answered;
        answer.status = response.status;
        answer.headers.assign(response.headers.begin(), response.headers.end());
        return answer;
    }
    // What arrived before the failure is dropped. A reason set by the handlers is kept over
    // httplib's own.
    answer.body.clear();
    if (answer.error.empty()) answer.error = httplib::to_string(error);
    // Cancelling makes send fail as well, so it is asked first. After that the silence since the
    // last sign of the server tells a timeout: with 5 seconds allowed, a refusal after 0.1 is
    // none.
    if (cancelled) {
        answer.outcome = HttpAnswer::Outcome::Cancelled;
    } else if (Clock::now() - lastMove >= timeout) {
        answer.outcome = HttpAnswer::Outcome::TimedOut;
    }
    return answer;
}

Network::Network() = default;
Network::~Network() = default;

uint64_t Network::Send(const HttpRequest& asked, std::function<void(HttpAnswer)> onAnswer,
                       engine::HttpProgress onProgress) {
    if (auto answer = intercept ? intercept(asked) : std::nullopt) {
        DeliverLater([tell = std::move(onAnswer), answer = std::move(*answer)] {
            if (tell) tell(answer);
        });
        return ++lastRequest;
    }
    HttpRequest request = asked;
    if (request.url.starts_with('/')) request.url = home + request.url;
    constexpr double PATIENCE = 300;  // seconds
    if (frameWaits) request.timeout = PATIENCE;
    running[++lastRequest] =
        std::make_unique<Transfer>(std::move(request), std::move(onAnswer), std::move(onProgress));
    return lastRequest;
}

void Network::Cancel(uint64_t request) {
    const auto found = running.find(request);
    if (found != running.end()) found->second->Cancel();
}

void Network::Deliver() {
    // What a callback sends or asks for is delivered in a later frame.
    std::vector<std::function<void()>> callbacks = std::exchange(owed, {});
    for (auto next = running.begin(); next != running.end();) {
        // Moved on first, because erasing invalidates the iterator of this transfer.
        const auto transfer = next++;
        if (frameWaits) transfer->second->Wait();
        // A held transfer stays in running even when it has ended, and its answer waits in the
        // future, from which it can be taken only once.
        const bool isHeld = !held.empty() && transfer->second->url.find(held) != std::string::npos;
        const bool isDelivered = transfer->second->HasEnded() && !isHeld;
        const auto answer = isDelivered ? transfer->second->Answer() : HttpAnswer();
        const auto progress = transfer->second->NewProgress();
        if (progress && transfer->second->onProgress) {
            // Queued before the answer, so the last progress is heard first. The body is empty
            // until the answer is delivered, too.
            callbacks.push_back([tell = transfer->second->onProgress, share = *progress, body = answer.body] {
                tell(share, body);
            });
        }
        if (!isDelivered) continue;
        callbacks.push_back([tell = transfer->second->onAnswer, answer] {
            if (tell) tell(answer);
        });
        running.erase(transfer);
    }
    // By now nothing walks over running, so a callback may send or cancel.
    for (const auto& callback : callbacks) engine::Guarded("Answer of the host", callback);
}

}  // namespace headless
