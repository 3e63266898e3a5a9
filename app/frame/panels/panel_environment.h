// The light around the home: time of day, sun and sky.
#pragma once

#include "app/ui/panels/panel.h"

namespace app {

class PanelEnvironment final : public Panel {
    void Populate(const Options& args) override;
};

}  // namespace app
