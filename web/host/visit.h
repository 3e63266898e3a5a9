// The page among others of this browser.
#pragma once

#include "engine/visit.h"

namespace web {

class Network;

class Visit final : public engine::Visit {
public:
    explicit Visit(Network& network) : network(network) { current = this; }

    std::string ProgramDate() override;
    bool IsRemembered(const std::string& folder) override;
    void Remember(std::function<void()> onDone) override;
    void AskBeforeLeaving(bool asks) override;
    int MemoryLimit() override;

    std::string Name() override;
    void TakeName(const std::string& name) override;
    void Refresh(double patience, std::function<void()> onDone) override;
    bool KnowsOthers() override;
    bool IsGoingOn(const std::string& name) override;

private:
    Network& network;  // delivers answers in the next frame
};

}  // namespace web
