// Copies texts, and tells whether that has worked.
#pragma once

#include "engine/host.h"

namespace engine {

class Clipboard {
public:
    virtual ~Clipboard() = default;

    // By the device's own operation, which always works, where the host knows no better.
    virtual void Copy(const std::string& text, std::function<void(bool)> onDone) {
        Host::Current().device.CopyText(text);
        onDone(true);
    }

    static Clipboard& Current() {
        static Clipboard device;
        return current ? *current : device;
    }
    static inline Clipboard* current = nullptr;
};

}  // namespace engine
