// The panel behind the cart's button in the top bar.
#pragma once

#include "app/ui/panels/panel.h"

namespace app {

class PanelBuyCart final : public Panel {
public:
    static constexpr float WIDTH = 448;

    void Populate(const Options& args) override;
};

}  // namespace app
