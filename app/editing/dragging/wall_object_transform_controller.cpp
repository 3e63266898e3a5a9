#include "app/editing/dragging/wall_object_transform_controller.h"

#include <array>

#include "app/commands/job_manager.h"
#include "app/commands/multiple_job_commands.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/editing/measures/object_wall_distance_controller.h"
#include "app/editing/picking/high_light_controller.h"
#include "app/editing/picking/scene_pick.h"
#include "app/home/scene_events.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/world_manager.h"
#include "app/placement/wall_finder.h"
#include "app/placement/wall_object_shape.h"
#include "app/ui/events/editing_events.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/pointer/input_utils.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/camera.h"

namespace app {

using engine::Ray;
using engine::Vector3;

static constexpr float HINT_SECONDS = 3;

static Ray PointerRay() {
    return engine::Camera::Main()->ScreenPointToRay(InputUtils::position());
}
static bool IsPlan() {
    return engine::Camera::Main()->IsOrthographic();
}

WallObjectTransformController::WallObjectTransformController() = default;
WallObjectTransformController::~WallObjectTransformController() = default;

void WallObjectTransformController::OnCreated() {
    SceneEvents::OnSelectionCleared.Add(this, &WallObjectTransformController::ClearElementSelected);
    SceneEvents::OnRotateWallAsset.Add(this, &WallObjectTransformController::FlipWallObject);
    JobManager::Instance()->onEdited.Add(this, &WallObjectTransformController::UpdateUI);
}

// --- The selection ---

void WallObjectTransformController::ClearElementSelected() {
    FinishWallAssetTranslation(problem.empty());
    selectedAsset = nullptr;
}

void WallObjectTransformController::UpdateUI() {
    if (!selectedAsset || !selectedAsset->IsActive() || !SceneCameraManager::mainCamera) return;
    auto& distances = *ObjectWallDistanceController::Instance();
    IsPlan() ? distances.SetWallAssetDistances2D(*selectedAsset)
             : distances.SetWallAssetDistances3D(*selectedAsset);
}

// What hangs before a wall would turn its back to the room.
void WallObjectTransformController::FlipWallObject() {
    if (!selectedAsset || !OpensWall(selectedAsset->m_wallAssetTypeSelected)) return;
    const WallPlace before = WallPlace::Of(*selectedAsset);
    WallPlace turned = before;
    turned.rotation = before.rotation * engine::Quaternion::AngleAxis(180, Vector3::Up());
    JobManager::Instance()->AddJob(
        std::make_shared<WallObject3dTransformationJobCommand>(*selectedAsset, before, turned));
}

// --- The drag ---

bool WallObjectTransformController::IsUnder(const Ray& pointer, Vector3* where) const {
    static const engine::LayerMask OBJECTS = engine::Layers::Mask({"WallAsset", "TopView"});
    std::array<engine::Hit, 32> buffer;
    for (const engine::Hit& hit : engine::Physics::RaycastAll(pointer, buffer, engine::INFINITE, OBJECTS)) {
        if (!hit.object->IsBelow(selectedAsset->Owner())) continue;
        if (where) *where = hit.point;
        return true;
    }
    return false;
}

bool WallObjectTransformController::TakesPress() {
    if (!selectedAsset || !selectedAsset->Owner().IsActive() || !SceneCameraManager::mainCamera) return false;
    const CameraBaseState* mode = SceneCameraManager::mainCamera->Get<SceneCameraManager>()->currentMode;
    if (!mode || !mode->IsEditing()) return false;
    const Ray pointer = PointerRay();
    if (IsUnder(pointer, &gripped)) return true;
    gripped = pointer.origin;  // beside it, as far as a finger may miss it in the plan
    const engine::SceneObject* meant = IsPlan() ? PickFromScene(pointer, true) : nullptr;
    return meant && meant->IsBelow(selectedAsset->Owner());
}

void WallObjectTransformController::StartDrag() {
    if (!selectedAsset) return;
    walls = std::make_unique<WallFinder>(*WorldManager::Instance()->hierarchyIterator);
    start = WallPlace::Of(*selectedAsset);
    carried.emplace(*selectedAsset);
    problem.clear();
}

void WallObjectTransformController::Drag() {
    if (!walls || !selectedAsset) return;
    const auto spot = IsPlan() ? TranslateWallAsset2D(PointerRay()) : TranslateWallAsset3D(PointerRay());
    const WallObjectShape shape(*selectedAsset);
    const auto place = spot ? PlaceAt(*spot, shape) : std::nullopt;
    if (!place || *place == WallPlace::Of(*selectedAsset)) return;
    place->Take(*selectedAsset);
    carried->Follow();
    CheckSelectedAsset(shape);
    SetHighlightColor();
    UpdateUI();
}

void WallObjectTransformController::CheckSelectedAsset(const WallObjectShape& shape) {
    const WallPlace place = WallPlace::Of(*selectedAsset);
    problem = shape.RunsIntoOthers(*place.wall, place.position, place.rotation, selectedAsset.Get())
                  ? "HINT_24"
              : place.position.y + shape.size.y >= place.wall->height ? "HINT_25"
                                                                      : "";
}

void WallObjectTransformController::EndDrag() {
    if (!problem.empty() && walls) HintPopupController::Instance()->Refuse(problem, HINT_SECONDS);
    FinishWallAssetTranslation(problem.empty());
}

void WallObjectTransformController::CancelDrag() {
    FinishWallAssetTranslation(false);
}

void WallObjectTransformController::FinishWallAssetTranslation(bool mayStay) {
    if (!std::exchange(walls, nullptr) || !selectedAsset) return;
    const WallPlace end = WallPlace::Of(*selectedAsset);
    if (end == start) return;
    if (mayStay) {
        std::vector<JobCommand> commands{
            std::make_shared<WallObject3dTransformationJobCommand>(*selectedAsset, start, end)};
        carried->AddCommands(commands);
        return JobManager::Instance()->AddJob(
            std::make_shared<MultipleJobCommandsInOneJobCommand>(std::move(commands)));
    }
    start.Take(*selectedAsset);
    carried->GoBack();
    problem.clear();
    SetHighlightColor();
    UpdateUI();
}

void WallObjectTransformController::SetHighlightColor() {
    if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>()) {
        HightLightController::Instance()->SetHightLight(
            selectedAsset->Owner(), problem.empty() ? style->activeSceneColor : style->errorColor);
    }
}

}  // namespace app
