/*
 * Builds an inactive room object with a Location and two inactive children, an area sign and a
 * reflection probe. The children come first because the Location's fields are then pointed at
 * them.
 */
#include "app/rooms/location_template.h"

#include "app/editing/abilities.h"
#include "app/placement/measures/plan_sign.h"
#include "app/rooms/joining/location_merged_entity_component.h"
#include "app/rooms/location.h"
#include "engine/graphics/reflection_probe.h"
#include "engine/object/scene.h"

namespace app {

using engine::Scene;
using engine::SceneObject;

SceneObject& MakeLocationTemplate(SceneObject& parent) {
    SceneObject& room = Scene::Create("Room", &parent);
    // Switched off before anything is attached, so children and components are added to an
    // inactive room.
    room.SetActive(false);

    SceneObject& area = Scene::Create("Area", &room);
    area.SetActive(false);

    SceneObject& probe = Scene::Create("ReflectionProbe", &room);
    probe.SetActive(false);  // until the room is complete
    probe.Add<engine::ReflectionProbe>();

    auto& entity = room.Add<Location>();
    entity.m_RoomArea = area.Add<PlanSign>();
    entity.m_ReflectionProbe = probe;
    room.Add<LocationMergedEntityComponent>();
    GiveRoomAbilities(room);
    return room;
}

}  // namespace app
