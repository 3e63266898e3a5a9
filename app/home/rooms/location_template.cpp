/*
 * Assembles the object that rooms are copied from, switched off from the start, and announces it
 * when it is complete.
 */
#include "app/home/rooms/location_template.h"

#include "app/home/joining/location_merged_entity_component.h"
#include "app/home/plan/plan_sign.h"
#include "app/home/rooms/location.h"
#include "app/home/scene_events.h"
#include "engine/graphics/reflection_probe.h"
#include "engine/object/scene.h"

namespace app {

using engine::Scene;
using engine::SceneObject;

SceneObject& MakeLocationTemplate(SceneObject& parent) {
    SceneObject& room = Scene::Create("Room", &parent);
    room.SetActive(false);

    SceneObject& area = Scene::Create("Area", &room);
    area.SetActive(false);

    SceneObject& probe = Scene::Create("ReflectionProbe", &room);
    probe.SetActive(false);  // until the room is complete
    probe.Add<engine::ReflectionProbe>();

    // The room entity refers to the sign and the probe directly, so both objects have to exist by
    // now.
    auto& entity = room.Add<Location>();
    entity.m_RoomArea = area.Add<PlanSign>();
    entity.m_ReflectionProbe = probe;
    room.Add<LocationMergedEntityComponent>();
    // Comes last, so that listeners find the sign, the probe and the merging component in place.
    SceneEvents::Trigger_EntityMade(entity);
    return room;
}

}  // namespace app
