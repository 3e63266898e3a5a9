// The panels beside the home: what to build with, light, measures.
#pragma once

#include "app/frame/panels/panels_manager.h"

namespace engine {
class Button;
}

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
    void FitIfChanged();
    void GetCurrentPanel();

    // --- On a phone ---
    bool IsLow() const;
    float Height() const;
    float HeightWithin(float room) const;
    void StepAside(float share);
    void TellWhatItCovers() const;
    void MakeGrip(engine::SceneObject& sheet);
    void PullTo(float share);

    bool hasBars = true, wasClosed = true;
    engine::Vector2 fittedTo;
    float fittedHeight = 0;
    engine::Ref<engine::Button> grip;  // of a panel that opens low
    float pulledUp = 0, goal = 0;      // the share of the way to its full height
    engine::RoutineHandle pull;
    float aside = 0, asideGoal = 0;  // the share of the way, while something is carried into the home
    engine::RoutineHandle step;
};

}  // namespace app
