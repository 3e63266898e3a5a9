#include "app/commands/moving/placed_thing.h"

#include "app/home/records/object_data.h"

namespace app {

template <class Visitor>
static void Visit(Data* record, const Visitor& visit) {
    if (auto* onFloor = dynamic_cast<Object3dData*>(record)) {
        visit(*onFloor);
    } else if (auto* onWall = dynamic_cast<wallDataObject*>(record)) {
        visit(*onWall);
    } else if (auto* box = dynamic_cast<ObjectVexaData*>(record)) {
        visit(*box);
    }
}

Placement PlacedThing::Get() const {
    if (object) return {object->Pose().Position(), object->Pose().Rotation()};
    Placement placement;
    Visit(record.get(), [&](const auto& stored) { placement = {stored.position, stored.rotation}; });
    return placement;
}

void PlacedThing::Put(const Placement& placement) const {
    if (object) {
        object->Pose().SetPosition(placement.position);
        object->Pose().SetRotation(placement.rotation);
    }
    Visit(record.get(), [&](auto& stored) {
        stored.position = placement.position;
        stored.rotation = placement.rotation;
    });
}

}  // namespace app
