// The menu: projects, saving, the user and help.
#pragma once

#include "app/ui/panels/panel.h"

namespace app {

class PanelHamburger final : public Panel {
public:
    static constexpr float WIDTH = 320;

    void Populate(const Options& args) override;

private:
    void AddLanguages(Piece list, const struct HamburgerItemData& item);
    void AddEntry(Piece list, const HamburgerItemData& item, const std::string& name,
                  std::function<void()> prepare = {});
    static void AddVersion(Piece list);
};

}  // namespace app
