/*
 * Sends requests through the page and gathers their answers until the engine asks for them. Each
 * request has an entry in `pending` under its number. Receive adds pieces to it, Answer queues its
 * end, and Deliver runs the callbacks, progress first.
 */
#include "web/host/network.h"

#include <emscripten.h>

#include <algorithm>

#include "engine/time/log.h"

EM_JS(void, PageSend,
      (uint32_t request, const char* verb, const char* url, const char* headers, const uint8_t* body,
       size_t size, double timeout, double largestAnswer),
      {
          Module.page.send(request, UTF8ToString(verb), UTF8ToString(url), UTF8ToString(headers), body, size,
                           timeout, largestAnswer);
      })
EM_JS(void, PageCancel, (uint32_t request), { Module.page.cancel(request); })

namespace web {

uint64_t Network::Send(const engine::HttpRequest& request, std::function<void(engine::HttpAnswer)> onAnswer,
                       engine::HttpProgress onProgress) {
    std::string headers;
    for (const auto& [name, value] : request.headers) headers += name + ": " + value + "\n";
    // Numbers start at 1. The entry is made before PageSend, so that it is there as soon as the
    // page reports on it.
    const uint32_t number = ++lastRequest;
    pending[number] = {std::move(onAnswer), std::move(onProgress)};
    PageSend(number, request.verb.c_str(), request.url.c_str(), headers.c_str(), request.body.data(),
             request.body.size(), request.timeout, static_cast<double>(request.largestAnswer));
    return number;
}

void Network::Cancel(uint64_t request) {
    // Only tells the page. The entry stays until an answer for this number is delivered.
    PageCancel(static_cast<uint32_t>(request));
}

void Network::Receive(uint32_t request, const engine::Bytes& piece, size_t size) {
    Pending& sent = pending.at(request);
    // With the full size known, room is made once rather than with each piece.
    sent.received.reserve(size);
    sent.received.insert(sent.received.end(), piece.begin(), piece.end());
    // 50 of 200 bytes give 0.25. The limit of 1 holds when more arrives than was announced.
    sent.progress = size ? std::min(static_cast<float>(sent.received.size()) / size, 1.0f) : 0;
}

void Network::Answer(uint32_t request, engine::HttpAnswer answer) {
    DeliverLater([this, request, answer = std::move(answer)]() mutable {
        // Taken out of the map before the callback runs, which may send new requests. The node
        // keeps the entry alive until then.
        const auto node = pending.extract(request);
        if (answer.outcome == engine::HttpAnswer::Outcome::Answered)
            answer.body = std::move(node.mapped().received);
        if (node.mapped().onAnswer) node.mapped().onAnswer(std::move(answer));
    });
}

void Network::Deliver() {
    // What a callback sends or asks for is delivered in a later frame.
    std::vector<std::function<void()>> progress;
    // Gathered first and called afterwards, since a callback may send and so add to the map during
    // the loop. Entries of a std::map stay in place, so the references hold.
    for (auto& [number, request] : pending) {
        if (request.progress && request.onProgress) {
            progress.push_back(
                [&sent = request, share = *request.progress] { sent.onProgress(share, sent.received); });
        }
        // Several pieces between two frames are thus told once, with the latest share.
        request.progress.reset();
    }
    for (const auto& callback : progress) engine::Guarded("Progress of a request", callback);
    // Comes after progress, as an answer removes the entry that progress refers to. The exchange
    // leaves an empty list for what the callbacks queue.
    for (const auto& callback : std::exchange(finished, {})) engine::Guarded("Answer of the page", callback);
}

}  // namespace web
