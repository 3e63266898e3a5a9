// What the home is built with: rooms to add.
#pragma once

#include "app/ui/panels/panel.h"

namespace app {

class PanelBuild final : public Panel {
    void Populate(const Options& args) override;
    void ShowAddedRoom();

    bool isAdding = false;
};

}  // namespace app
