// The translucent box in the hand of whoever is placing something, as large as that.
#pragma once

#include "engine/graphics/line_renderer.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/object/scene_object.h"

namespace app {

class PlacementGhost final : public engine::Component {
public:
    static PlacementGhost& Make(engine::SceneObject& parent);  // hidden

    void SetSize(engine::Vector3 metres);
    void SetColor(engine::Color color);  // the selection's, until it is told another
    // The ghost stands on its position.
    void Show(engine::Vector3 position, engine::Quaternion rotation);
    void Hide() { Owner().SetActive(false); }
    bool IsShown() const { return Owner().IsActiveSelf(); }

    void OnAfterFrame() override { KeepWidth(); }

private:
    void KeepWidth();

    engine::Ref<engine::MeshRenderer> sides;
    std::vector<engine::Ref<engine::LineRenderer>> edges;
};

}  // namespace app
