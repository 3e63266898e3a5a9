// Something with a place in the home: an object, or the record of one that can't be shown for now.
#pragma once

#include <memory>

#include "app/home/objects/object_entity.h"

namespace app {

struct Placement {
    engine::Vector3 position;
    engine::Quaternion rotation;
    bool operator==(const Placement&) const = default;
};

class PlacedThing {
public:
    explicit PlacedThing(ObjectEntity& object) : object(object) {}
    explicit PlacedThing(std::shared_ptr<Data> record) : record(std::move(record)) {}

    Placement Get() const;
    void Put(const Placement& placement) const;  // ignored once it is gone
    bool operator==(const PlacedThing&) const = default;

private:
    engine::Ref<ObjectEntity> object;
    std::shared_ptr<Data> record;
};

}  // namespace app
