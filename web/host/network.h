// Requests go out through the page; their answers wait here for the next frame.
#pragma once

#include <map>

#include "engine/host.h"

namespace web {

class Network final : public engine::Network {
public:
    uint64_t Send(const engine::HttpRequest& request, std::function<void(engine::HttpAnswer)> onAnswer,
                  engine::HttpProgress onProgress) override;
    void Cancel(uint64_t request) override;
    void Deliver() override;

    // Whatever else ends between two frames is delivered with the answers.
    void DeliverLater(std::function<void()> callback) { finished.push_back(std::move(callback)); }
    // A piece of an answer, and the size of all; 0: nobody knows.
    void Receive(uint32_t request, const engine::Bytes& piece, size_t size);
    void Answer(uint32_t request, engine::HttpAnswer answer);

private:
    struct Pending {
        std::function<void(engine::HttpAnswer)> onAnswer;
        engine::HttpProgress onProgress;
        std::optional<float> progress = {};  // not told yet
        engine::Bytes received = {};
    };
    std::map<uint32_t, Pending> pending;
    std::vector<std::function<void()>> finished;
    uint32_t lastRequest = 0;
};

}  // namespace web
