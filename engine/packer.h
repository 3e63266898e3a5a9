// Packs and unpacks what is large beside the frames, which go on meanwhile.
#pragma once

#include "engine/host.h"

namespace engine {

class Packer {
public:
    virtual ~Packer() = default;

    // As the device's operations of the same names, and done by them at once where the host knows no better.
    virtual void Gzip(const Bytes& plain, std::function<void(Bytes)> onPacked) {
        onPacked(Host::Current().device.Gzip(plain));
    }
    virtual void Gunzip(const Bytes& packed, size_t limit,
                        std::function<void(std::optional<Bytes>)> onUnpacked) {
        onUnpacked(Host::Current().device.Gunzip(packed, limit));
    }

    static Packer& Current() {
        static Packer atOnce;
        return current ? *current : atOnce;
    }
    static inline Packer* current = nullptr;
};

}  // namespace engine
