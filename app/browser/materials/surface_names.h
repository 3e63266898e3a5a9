// What people call the things that they give materials to.
#pragma once

#include <string>

#include "app/core/texts/localization_helper.h"
#include "app/home/shell/painted_surface.h"

namespace app {

inline std::string NameOf(const PaintedSurface& surface) {
    if (surface.IsFloor()) return LocalizationHelper::TextOr("MAT_17", "Suelo");
    const auto molding = surface.GetMolding();
    if (!molding) return LocalizationHelper::TextOr("MAT_18", "Pared");
    return molding->kind == MoldingKind::Baseboard ? LocalizationHelper::TextOr("MAT_14", "Rodapié")
                                                   : LocalizationHelper::TextOr("MAT_15", "Cornisa");
}

}  // namespace app
