// Makes a material as its catalogue record describes it.
#pragma once

#include <functional>

#include "app/catalogue/records/material_json.h"
#include "engine/graphics/material.h"

namespace app {

// The record must have its `low` part. Calls back once, when all textures have arrived or turned out to be
// missing; those that come later still show.
void BuildMaterial(
    const MaterialJson& record, EntitySize size,
    std::function<void(const engine::Shared<engine::Material>& material, bool isComplete)> onMaterialReady);

}  // namespace app
