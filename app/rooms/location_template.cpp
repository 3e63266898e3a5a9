#include "app/rooms/location_template.h"

#include "app/editing/abilities.h"
#include "app/rooms/joining/location_merged_entity_component.h"
#include "app/rooms/location.h"
#include "engine/graphics/reflection_probe.h"
#include "engine/graphics/scene_label.h"
#include "engine/object/scene.h"

namespace app {

using engine::Scene;
using engine::SceneObject;

static constexpr float AREA_SIZE = 0.25f;  // height of the text, in metres

SceneObject& MakeLocationTemplate(SceneObject& parent) {
    SceneObject& room = Scene::Create("Room", &parent);
    room.SetActive(false);

    SceneObject& area = Scene::Create("Area", &room);
    area.pose.SetLocalRotation(engine::Quaternion::Euler(90, 0, 0));  // read from above
    auto& text = area.Add<engine::SceneLabel>();
    text.SetSize(AREA_SIZE);
    text.SetWeight(600);
    text.SetOnTop(true);

    SceneObject& probe = Scene::Create("ReflectionProbe", &room);
    probe.SetActive(false);  // until the room is complete
    probe.Add<engine::ReflectionProbe>();

    auto& entity = room.Add<Location>();
    entity.m_RoomArea = area;
    entity.m_ReflectionProbe = probe;
    room.Add<LocationMergedEntityComponent>();
    GiveRoomAbilities(room);
    return room;
}

}  // namespace app
