// For tests: a device that does nothing.
#pragma once

#include "engine/host.h"

namespace engine {

// Lets code that needs a device run in tests without a host. Callbacks handed to it are dropped
// without being called, so whatever waits for picked files, a share or a PDF stays waiting.
class TestDevice final : public Device {
public:
    bool isHandheld = false;

    // Time stands still here: differences between two readings are 0.
    double Now() override { return 0; }
    Culture UserCulture() override { return {}; }
    MemoryFigures Memory() override { return {}; }
    bool IsHandheld() override { return isHandheld; }
    void ShowPointer(bool) override {}
    void PickFiles(const std::string&, PickCount, std::function<void(std::vector<PickedFile>)>) override {}
    void SaveFile(const PickedFile&) override {}
    void Share(const ShareContent&, std::function<void(bool)>) override {}
    void CopyText(const std::string&) override {}
    void OpenAddress(const std::string&) override {}
    void Vibrate(int) override {}
    Bytes Gzip(const Bytes&) override { return {}; }
    // An empty optional, not an empty array of bytes as from Gzip().
    std::optional<Bytes> Gunzip(const Bytes&, size_t) override { return {}; }
    void MakePdf(const std::string&, std::function<void(Bytes)>) override {}
};

}  // namespace engine
