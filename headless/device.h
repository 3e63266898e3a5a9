// A device whose clock tests advance, and which remembers what it was asked to do.
#pragma once

#include "engine/host.h"

namespace headless {

class Network;

class Device final : public engine::Device {
public:
    explicit Device(Network& network) : network(network) {}

    double now = 0;  // seconds
    engine::Culture culture;
    bool isHandheld = false;
    bool isPointerShown = true;
    std::optional<engine::MemoryFigures> memory;  // nothing: this computer's
    std::vector<engine::PickedFile> nextPick;  // what the user chooses next; none: they change their mind

    std::vector<engine::PickedFile> saved;
    std::vector<engine::ShareContent> shared;
    std::vector<std::string> copied, opened;
    std::vector<int> vibrations;

    double Now() override { return now; }
    engine::Culture UserCulture() override { return culture; }
    engine::MemoryFigures Memory() override;
    bool IsHandheld() override { return isHandheld; }
    void ShowPointer(bool isShown) override { isPointerShown = isShown; }

    void PickFiles(const std::string& kinds, engine::PickCount count,
                   std::function<void(std::vector<engine::PickedFile>)> onPicked) override;
    void SaveFile(const engine::PickedFile& file) override { saved.push_back(file); }
    void Share(const engine::ShareContent& content, std::function<void(bool)> onShared) override;
    void CopyText(const std::string& text) override { copied.push_back(text); }
    void OpenAddress(const std::string& httpAddress) override;
    void Vibrate(int milliseconds) override { vibrations.push_back(milliseconds); }

    engine::Bytes Gzip(const engine::Bytes& plain) override;
    std::optional<engine::Bytes> Gunzip(const engine::Bytes& packed, size_t limit) override;
    // The definition's texts one below the other, without its looks.
    void MakePdf(const std::string& definition, std::function<void(engine::Bytes)> onMade) override;

private:
    Network& network;  // delivers answers in the next frame
};

}  // namespace headless
