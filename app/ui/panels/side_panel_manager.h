// The panels beside the home: what to build with, light, measures.
#pragma once

#include "app/ui/panels/panels_manager.h"

namespace app {

class SidePanelManager final : public PanelsManager {
public:
    static constexpr ViewSettings<float> WIDTH{
        .Tablet = 344, .Mobile = 0, .Desktop = 384};  // 0: it lies over the home, in the screen's width

    SidePanelManager() : PanelsManager(PanelContainer::SIDE) {}

    void OnCreated() override;
    void OnFrame() override;

private:
    engine::build::Piece MakeFrame() override;
    void Fit();
    void GetCurrentPanel();

    bool hasBars = true;
    engine::Vector2 fittedTo;
};

}  // namespace app
