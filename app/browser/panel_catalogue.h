// What can be put into the home: furniture, or doors, windows and whatever else is built in.
#pragma once

#include "app/ui/panels/panel.h"

namespace app {

class PanelCatalogue final : public Panel {
public:
    static std::string TitleOf(PanelType type);

private:
    void Populate(const Options& args) override;
};

}  // namespace app
