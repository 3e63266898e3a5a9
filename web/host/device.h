// What the browser lets a page do with the device.
#pragma once

#include "engine/clipboard.h"

namespace web {

// Offers the device and the clipboard to the engine by way of the page. Some methods return their
// result directly, while those with a callback return before the page has answered. Such answers
// pass through the network, which calls back when it next delivers.
class Network;

class Device final : public engine::Device, public engine::Clipboard {
public:
    // Only a reference is kept, so the network must be made earlier and live longer than the
    // device.
    explicit Device(Network& network) : network(network) { current = this; }

    double Now() override;
    engine::Culture UserCulture() override;
    engine::MemoryFigures Memory() override;
    bool IsHandheld() override;
    void ShowPointer(bool isShown) override;

    void PickFiles(const std::string& kinds, engine::PickCount count,
                   std::function<void(std::vector<engine::PickedFile>)> onPicked) override;
    void SaveFile(const engine::PickedFile& file) override;
    void Share(const engine::ShareContent& content, std::function<void(bool)> onShared) override;
    void CopyText(const std::string& text) override;
    void Copy(const std::string& text, std::function<void(bool)> onDone) override;
    void OpenAddress(const std::string& httpAddress) override;
    void Vibrate(int milliseconds) override;

    // Returns the packed bytes themselves, so the frame waits for them, as it does for Gunzip.
    engine::Bytes Gzip(const engine::Bytes& plain) override;
    // Nothing when the page returns no bytes.
    std::optional<engine::Bytes> Gunzip(const engine::Bytes& packed, size_t limit) override;
    void MakePdf(const std::string& definition, std::function<void(engine::Bytes)> onMade) override;

private:
    // Lives until the page answers.
    std::function<void(bool)>* InTheNextFrame(std::function<void(bool)> onDone);

    Network& network;  // delivers answers in the next frame
};

}  // namespace web
