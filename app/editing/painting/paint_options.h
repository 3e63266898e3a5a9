// A paint in the colour and finish that people have chosen.
#pragma once

#include <memory>

#include "app/catalogue/catalogue_fwd.h"
#include "engine/graphics/material.h"

namespace app {

struct PaintOptions {
    static constexpr std::string_view MATERIAL_BUMP_SCALE = "_BumpScale", MATERIAL_GLOSSINESS = "_Glossiness";

    std::shared_ptr<MaterialJson> materialJson;
    engine::Color color;
    float normal = 0;        // how deep its grain is
    float roughness = 0;     // 0 is a mirror, 1 is matt
    bool hasAlbedo = false;  // its grain can be seen

    void SetMaterial(const engine::Material& material);  // what a surface wears
    void ApplyOptions(engine::Material& material) const;
};

}  // namespace app
