// Real requests to real servers, each on a thread of its own.
#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>

#include "engine/host.h"

namespace headless {

class Network final : public engine::Network {
public:
    Network();
    ~Network() override;

    // Whether a frame waits for all running requests, so that a test sees the same frames each time. Then a
    // busy server isn't late either: only one that is silent for minutes is given up.
    bool frameWaits = true;
    std::string home;  // the server that the application came from, such as "http://localhost:8080"
    // Sees every request, and may answer in the server's place.
    std::function<std::optional<engine::HttpAnswer>(const engine::HttpRequest&)> intercept;
    // A part of the addresses whose answers wait until it is empty. The server gets the requests all the
    // same.
    std::string held;

    uint64_t Send(const engine::HttpRequest& request, std::function<void(engine::HttpAnswer)> onAnswer,
                  engine::HttpProgress onProgress) override;
    void Cancel(uint64_t request) override;
    void Deliver() override;

    // Whatever else a callback is owed for comes with the answers.
    void DeliverLater(std::function<void()> callback) { owed.push_back(std::move(callback)); }

private:
    class Transfer;
    std::map<uint64_t, std::unique_ptr<Transfer>> running;
    std::vector<std::function<void()>> owed;
    uint64_t lastRequest = 0;
};

}  // namespace headless
