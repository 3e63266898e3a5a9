// The panels beside the home: what to build with, light, measures.
#pragma once

#include "app/ui/panels/panels_manager.h"

namespace app {

class SidePanelManager final : public PanelsManager {
public:
    static constexpr ViewSettings<float> WIDTH{
        .Tablet = 344, .Mobile = 0, .Desktop = 384};  // 0: the screen's

    SidePanelManager() : PanelsManager(PanelContainer::SIDE) {}

    void OnCreated() override;
    void OnFrame() override;

private:
    engine::build::Piece MakeFrame() override;
    void FitToBars(bool areThere);
    void GetCurrentPanel();
};

}  // namespace app
