/*
 * Reads and writes one position and rotation, be they those of a live object or of a stored
 * record. Get and Put apply the same ceiling correction in opposite directions, so that what one
 * returns the other can take.
 */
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

// A lamp is placed at the ceiling and comes down when its model arrives, which may be between the two.
static engine::Vector3 DropOf(ObjectEntity& object) {
    const bool hangs = object.m_meshRenderer && object.HangsFromCeiling();
    return engine::Vector3::Up() * (hangs ? object.GetBounds().Size().y : 0);
}

Placement PlacedThing::Get() const {
    // Given as the height before it came down: a lamp 0.5 high whose origin is at 2.2 gives 2.7.
    // Put makes that 2.2 again, or leaves it at 2.7 while there is no model.
    if (object) return {object->Pose().Position() + DropOf(*object), object->Pose().Rotation()};
    Placement placement;
    Visit(record.get(), [&](const auto& stored) { placement = {stored.position, stored.rotation}; });
    return placement;
}

void PlacedThing::Put(const Placement& placement) const {
    if (object) {
        object->Pose().SetPosition(placement.position - DropOf(*object));
        object->Pose().SetRotation(placement.rotation);
    }
    // A null record fails each cast in Visit, and nothing is written.
    Visit(record.get(), [&](auto& stored) {
        stored.position = placement.position;
        stored.rotation = placement.rotation;
    });
}

}  // namespace app
