// Packs and unpacks while the page goes on.
#pragma once

#include "engine/packer.h"

namespace web {

class Network;

class Packer final : public engine::Packer {
public:
    explicit Packer(Network& network) : network(network) { current = this; }

    void Gzip(const engine::Bytes& plain, std::function<void(engine::Bytes)> onPacked) override;
    void Gunzip(const engine::Bytes& packed, size_t limit,
                std::function<void(std::optional<engine::Bytes>)> onUnpacked) override;

private:
    Network& network;  // delivers answers in the next frame
};

}  // namespace web
