/*
 * Shows a row of lens buttons and puts the chosen lens on the main camera. A click reaches the row
 * by way of an event: the row remembers the lens, marks the button that has it and sets the focal
 * length. As the row keeps its choice, showing it again runs through the same method.
 */
#include "app/view/cameras/fov_buttons.h"

#include <array>

#include "app/ui/events/camera_events.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/io/culture.h"

namespace app {

using namespace engine::build;

struct Lens {
    float factor, focalLength;
};
// The value of the type is the index, so the entries must stay in the order of FovType; at()
// throws beyond the last.
static const Lens& LensOf(FovType fovType) {
    static constexpr std::array<Lens, 3> ALL = {{{0.5f, CameraBaseState::FOCAL_LENGTH_MIN},
                                                 {1, CameraBaseState::FOCAL_LENGTH_MEDIUM},
                                                 {2, CameraBaseState::FOCAL_LENGTH_MAX}}};
    return ALL.at(static_cast<size_t>(fovType));
}

FovButton& FovButton::Make(engine::SceneObject& row, FovType fovType) {
    Piece button = EmptyButton(row, engine::Theme::Current().Option(), "Lens").Size(52, 44);
    const engine::Culture culture = engine::Host::Current().device.UserCulture();
    Text(button, engine::WriteNumber(LensOf(fovType).factor, culture) + "x", engine::type::Strong)
        .Pin(engine::Align::Center);
    auto& fov = button.Add<FovButton>();
    fov.fovType = fovType;
    return fov;
}

void FovButton::OnFovButtonPressed() {
    UIEvents::Trigger_WalkFoveButtonClick(fovType);
}

FovButtons& FovButtons::Make(engine::SceneObject& parent) {
    Piece row = Row(parent, "Lenses").Gap(4);
    for (const FovType fovType : {FovType::FOV_05x, FovType::FOV_1x, FovType::FOV_2x})
        FovButton::Make(row, fovType);
    return row.Add<FovButtons>();
}

void FovButtons::OnCreated() {
    UIEvents::OnWalkFoveButtonClick.Add(this, &FovButtons::FovButtonPressed);
}

void FovButtons::FovButtonPressed(FovType fovType) {
    _fovType = fovType;
    // Each child of the row needs a FovButton, since it is used without asking whether it is
    // there.
    for (const engine::SceneObject* child : Owner().Children()) {
        auto& button = *child->Get<FovButton>();
        button.fovType == fovType ? button.SetActiveStyle() : button.SetDefaultStyle();
    }
    SceneCameraManager::mainCamera->Get<SceneCameraManager>()->SetFocalLength(LensOf(fovType).focalLength);
}

}  // namespace app
