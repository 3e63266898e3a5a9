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

// Also true while its picture is missing but may still come.
bool HasPicture(const engine::Material& material);
void TakePictureOff(engine::Material& material);  // as paint has it; none comes late then

}  // namespace app
