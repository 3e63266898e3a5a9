// The lenses to look through: wide, normal and narrow.
#pragma once

#include "app/ui/events/fov_type.h"
#include "engine/ui/build.h"

namespace app {

// On a button's object.
class FovButton final : public engine::Component {
public:
    FovType fovType = FovType::FOV_1x;

    static FovButton& Make(engine::SceneObject& row, FovType fovType);

    void SetDefaultStyle() { Get<engine::Button>()->SetChosen(false); }
    void SetActiveStyle() { Get<engine::Button>()->SetChosen(true); }
    void OnFovButtonPressed();

    void OnStart() override { Get<engine::Button>()->onClick.Add(this, &FovButton::OnFovButtonPressed); }
};

// All three in a row. The chosen lens is put on again whenever the row shows.
class FovButtons final : public engine::Component {
public:
    static FovButtons& Make(engine::SceneObject& parent);

    void FovButtonPressed(FovType fovType);

    void OnCreated() override;
    void OnEnabled() override { FovButtonPressed(_fovType); }

private:
    FovType _fovType = FovType::FOV_1x;
};

}  // namespace app
