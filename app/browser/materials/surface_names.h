// What people call the things that they give materials to.
#pragma once

#include <string>
#include <vector>

#include "app/core/texts/localization_helper.h"
#include "app/home/shell/painted_surface.h"

namespace app {

// A moulding is reached by its wall.
inline std::vector<std::string> WayTo(const PaintedSurface& surface) {
    if (surface.IsFloor()) return {Localized("MAT_17", "Suelo")};
    std::vector<std::string> way{Localized("MAT_18", "Pared")};
    if (const auto molding = surface.GetMolding()) {
        way.push_back(molding->kind == MoldingKind::Baseboard ? Localized("MAT_14", "Rodapié")
                                                              : Localized("MAT_15", "Cornisa"));
    }
    return way;
}

inline std::string NameOf(const PaintedSurface& surface) {
    return WayTo(surface).back();
}

}  // namespace app
