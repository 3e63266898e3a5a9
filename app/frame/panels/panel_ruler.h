// What is measured in the plan: distances to walls, distances to objects, or with a ruler between any two
// points.
#pragma once

#include <optional>

#include "app/ui/panels/panel.h"

namespace app {

enum class RulerMode { toWall = 0, toAssets = 1, Ruler = 2 };

class PanelRuler final : public Panel {
    void Populate(const Options& args) override;
    void OnDestroyed() override;

    void AddToggle(Piece list, RulerMode mode, const char* icon, const std::string& name,
                   const std::string& help);
    static void Measure(std::optional<RulerMode> mode);
    void LeaveRuler();

    bool hasRuler = false;
    bool measuredToWalls = false, measuredToObjects = false;  // when it was opened
};

}  // namespace app
