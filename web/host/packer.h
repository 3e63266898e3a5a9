// Packs in a thread of the browser's own.
#pragma once

#include "engine/packer.h"

namespace web {

class Network;

class Packer final : public engine::Packer {
public:
    explicit Packer(Network& network) : network(network) { current = this; }

    void Gzip(const engine::Bytes& plain, std::function<void(engine::Bytes)> onPacked) override;

private:
    Network& network;  // delivers answers in the next frame
};

}  // namespace web
