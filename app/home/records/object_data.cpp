/*
 * Tells the JSON reader a wall object's class: a "vexaType" key, whatever its value, selects
 * VexaWallDataObject.
 */
#include "app/home/records/object_data.h"

#include "engine/io/json.h"

namespace app {

const engine::RecordClass* wallDataObject::ClassOf(const nlohmann::ordered_json& object) {
    return object.contains("vexaType") ? &engine::RecordClass::Of<VexaWallDataObject>()
                                       : &engine::RecordClass::Of<wallDataObject>();
}

}  // namespace app
