// A list of products as the server sends it.
#pragma once

#include "app/catalogue/records/object_json.h"
#include "app/catalogue/records/record_index.h"

namespace app {

struct ObjectsFromJSon {
    ObjectJsonList objects;

    ZELMORA_RECORD(ObjectsFromJSon, objects)

    std::shared_ptr<ObjectJson> Find(const std::string& id) const { return byId.Find(objects, id); }

    // Records of one 3D model are variants of each other: makes one of them the main variant, unless the
    // server has, and tells each of the others. To be called before anybody else holds a record.
    void GenerateObjectJsonVariants();

private:
    void LinkVariants(const std::vector<size_t>& places);

    RecordIndex<ObjectJson> byId;
};

}  // namespace app
