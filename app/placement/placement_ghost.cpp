/*
 * Shows where an object would go, as a translucent box with outlined edges. Make builds it hidden;
 * SetSize gives the edges their points, and Show puts it in place and makes it visible. The width
 * of the edges follows from the distance to the camera, so KeepWidth has to be called again when
 * the view changes.
 */
#include "app/placement/placement_ghost.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/home/plan/screen_scale.h"

namespace app {

using engine::Vector3;

static constexpr float OPACITY = 0.28f;
static constexpr float EDGE = 1.8f;  // in interface units
// As a share of the wanted width; smaller changes are left alone.
static constexpr float WIDTH_TOLERANCE = 0.02f;
static constexpr int OVER_EVERYTHING = 4000;

PlacementGhost& PlacementGhost::Make(engine::SceneObject& parent) {
    auto& ghost = engine::Scene::Make<PlacementGhost>("PlacementGhost", &parent);
    auto material = engine::Shared<engine::Material>::Make("Unlit/Color");
    material->SetBlendMode(engine::BlendMode::Fade);
    material->SetDrawOrder(OVER_EVERYTHING);  // the place may lie behind a wall
    ghost.sides = engine::Scene::Create("Sides", &ghost.Owner())
                      .Add<engine::MeshRenderer>(engine::Mesh::Box(), std::move(material));
    ghost.sides->SetCastsShadows(engine::ShadowCasting::Off);
    // SetSize relies on this count and order: 0 and 1 are the outlines of bottom and top, 2 to 5
    // the uprights.
    for (int i = 0; i < 6; ++i) {
        auto& edge = engine::Scene::Make<engine::LineRenderer>("Edge", &ghost.Owner());
        // Points are in the ghost's own space, so the edges move and turn with it.
        edge.SetInWorld(false);
        ghost.edges.push_back(edge);
    }
    if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>())
        ghost.SetColor(style->activeSceneColor);
    ghost.Hide();
    return ghost;
}

void PlacementGhost::SetSize(Vector3 metres) {
    // The origin is the middle of the bottom. A size of (2, 1, 0.6) spans -1 to 1, 0 to 1 and -0.3
    // to 0.3.
    const float x = metres.x / 2, y = metres.y, z = metres.z / 2;
    sides->Pose().SetLocalPose({0, y / 2, 0}, {}, metres);
    // The outlines of its bottom and its top, then what connects them.
    const std::vector<Vector3> bottom = {{-x, 0, -z}, {-x, 0, z}, {x, 0, z}, {x, 0, -z}};
    std::vector<Vector3> top = bottom;
    for (Vector3& corner : top) corner.y = y;
    for (size_t i = 0; i < bottom.size(); ++i) edges[i + 2]->SetPoints({bottom[i], top[i]});
    for (const size_t loop : {0, 1}) {
        edges[loop]->SetClosed(true);
        edges[loop]->SetPoints(loop == 0 ? bottom : top);
    }
}

void PlacementGhost::SetColor(engine::Color color) {
    sides->SharedMaterial()->SetColor(color.WithAlpha(OPACITY));
    for (const auto& edge : edges) edge->SetColor(color);
}

void PlacementGhost::Show(Vector3 position, engine::Quaternion rotation) {
    Pose().SetPosition(position);
    Pose().SetRotation(rotation);
    Owner().SetActive(true);
    KeepWidth();
}

void PlacementGhost::KeepWidth() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    const float width = EDGE * MetresPerUnit(*camera, Pose().Position());
    // Edge 0 stands for the others, since they are given their width together.
    if (std::fabs(width - edges[0]->Width()) < width * WIDTH_TOLERANCE) return;
    for (const auto& edge : edges) edge->SetWidth(width);
}

}  // namespace app
