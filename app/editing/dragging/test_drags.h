// A furnished home in the plan, and a hand that drags it.
#pragma once

#include <fmt/format.h>

#include "app/commands/job_manager.h"
#include "app/editing/dragging/entity_transform_controller.h"
#include "app/editing/dragging/movable_entity_component.h"
#include "app/home/records/scene_entity_data.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/test_products.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/io/json.h"
#include "engine/io/record_json.h"
#include "headless/robot.h"

namespace app::test {

class DragsTest : public ProductsTest {
protected:
    DragsTest() {
        ScenePointer::Instance();
        camera.SetOrthographicSize(8);
        manager.Pose().SetPosition({0, 10, 0});
        home.application.Frames();
    }

    engine::Vector2 OnScreen(engine::Vector3 point) const {
        const engine::Vector3 place = camera.WorldToScreen(point);
        return {place.x, place.y};
    }
    // What is dragged is the only selection.
    void Drag(Entity& entity, engine::Vector3 from, engine::Vector3 to) {
        Select(entity);
        user.Drag(OnScreen(from), OnScreen(to));
        home.application.Frames(2);
    }
    static void Select(Entity& entity) {
        EntityTransformController::Instance()->ClearEntitiesSelected();
        EntityTransformController::Instance()->AddEntitySelected(entity);
    }
    void Undo() {
        JobManager::Instance()->UndoJob();
        home.application.Frames(2);
    }
    void Redo() {
        JobManager::Instance()->RedoJob();
        home.application.Frames(2);
    }

    // As a project would store it, without what is new each time: ids, and the last digits of turned things.
    static std::string Record() {
        auto saved = SceneEntityData::Make();
        saved->SetLocationData(Home::Scene().GetLocations().ToList());
        saved->SetObject3dDataDetached(Home::Scene().GetAllFloorAssetsWithoutLocation().ToList());
        auto json = nlohmann::ordered_json::parse(engine::WriteJson(*saved));
        Simplify(json);
        return json.dump(1);
    }
    // Its corners, such as "0,0 0,3 4,3 4,0".
    static std::string Outline(const Location& room) {
        std::string outline;
        for (const engine::Vector3 corner : room.GetLocationGraph().GetVerticesPositionInSequence()) {
            if (!outline.empty()) outline += ' ';
            outline += fmt::format("{:g},{:g}", Rounded(corner.x), Rounded(corner.z));
        }
        return outline;
    }
    static std::vector<std::string> Plan() {
        std::vector<std::string> plan;
        for (const Location& room : Home::Scene().GetLocations()) plan.push_back(Outline(room));
        return plan;
    }
    static std::string HintOf(const Entity& entity) {
        return entity.GetEntityComponent<MovableEntityComponent>()->GetValidationFeedBack();
    }

    SceneCameraManager& manager = MakeScenery();
    engine::Camera& camera = *manager.Get<engine::Camera>();
    headless::Robot user{home.application};

private:
    static float Rounded(float metres) { return std::round(metres * 100) / 100 + 0.0f; }
    static void Simplify(nlohmann::ordered_json& value) {
        if (value.is_object()) value.erase("id");
        if (value.is_number_float()) value = std::round(value.get<double>() * 1e5) / 1e5 + 0.0;
        if (!value.is_structured()) return;
        for (auto& item : value) Simplify(item);
    }
};

}  // namespace app::test
