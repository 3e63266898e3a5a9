// Packs what is large beside the frames, which go on meanwhile.
#pragma once

#include "engine/host.h"

namespace engine {

class Packer {
public:
    virtual ~Packer() = default;

    // With gzip. Done at once where the host knows no better.
    virtual void Gzip(const Bytes& plain, std::function<void(Bytes)> onPacked) {
        onPacked(Host::Current().device.Gzip(plain));
    }

    static Packer& Current() {
        static Packer atOnce;
        return current ? *current : atOnce;
    }
    static inline Packer* current = nullptr;
};

}  // namespace engine
