// What people call the things that they give materials to.
#pragma once

#include <string>

#include "app/core/texts/localization_helper.h"
#include "app/home/shell/painted_surface.h"

namespace app {

inline std::string NameOf(const PaintedSurface& surface) {
    if (surface.IsFloor()) return Localized("MAT_17", "Suelo");
    const auto molding = surface.GetMolding();
    if (!molding) return Localized("MAT_18", "Pared");
    return molding->kind == MoldingKind::Baseboard ? Localized("MAT_14", "Rodapié")
                                                   : Localized("MAT_15", "Cornisa");
}

}  // namespace app
