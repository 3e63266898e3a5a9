/*
 * Shows a text on a rounded field in the plan, at the same size on the screen from near and far.
 * Make() sets up the field without a mesh, and SetText() builds one as soon as the length of the
 * text changes. Face() turns the label to the camera and scales it, so it has to be called again
 * after the camera has moved. Size() is the common measure for the mesh and for hits in IsAt().
 */
#include "app/home/plan/measure_label.h"

#include <algorithm>

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/home/plan/screen_scale.h"

namespace app {

using engine::Shared;
using engine::Vector3;

// In interface units.
static constexpr float LETTERS = 13, LETTER_WIDTH = 7.6f, MARGIN = 8, FIELD_HEIGHT = 24, ROUNDING = 6;
static constexpr int FIELD_ORDER = 4010;  // over everything else in the scene, handles included

// Around the origin, facing back as letters do.
static Shared<engine::Mesh> RoundedField(float width, float height) {
    constexpr int STEPS = 6;
    // The first vertex is the centre, which all triangles share. Four corners of seven points
    // follow, 29 vertices in all.
    std::vector<Vector3> vertices{{}};
    std::vector<uint32_t> triangles;
    for (int corner = 0; corner < 4; ++corner) {
        // The corners go round from the upper right to the upper left, lower left and lower right,
        // so each arc begins at the angle where the previous one ended.
        const float x = corner == 0 || corner == 3 ? 1.0f : -1.0f, y = corner < 2 ? 1.0f : -1.0f;
        // A field of 61.6 by 24 has the middles of its arcs at 24.8 and 6 from the centre.
        const Vector3 middle{x * (width / 2 - ROUNDING), y * (height / 2 - ROUNDING), 0};
        for (int step = 0; step <= STEPS; ++step) {
            const float angle =
                engine::PI / 2 * (static_cast<float>(corner) + static_cast<float>(step) / STEPS);
            vertices.push_back(middle + Vector3{std::cos(angle), std::sin(angle), 0} * ROUNDING);
        }
    }
    const auto count = static_cast<uint32_t>(vertices.size());
    // The last triangle goes back to vertex 1 and closes the outline. Naming the later point first
    // makes the front face look back.
    for (uint32_t i = 1; i < count; ++i) triangles.insert(triangles.end(), {0, i + 1 < count ? i + 1 : 1, i});
    auto mesh = Shared<engine::Mesh>::Make();
    mesh->SetVertices(std::move(vertices));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

MeasureLabel& MeasureLabel::Make(engine::SceneObject& parent) {
    engine::SceneObject& object = engine::Scene::Create("Label", &parent);
    object.SetLayer(parent.Layer());
    auto material = Shared<engine::Material>::Make("Unlit/Color");
    material->SetBlendMode(engine::BlendMode::Fade);
    material->SetDrawOrder(FIELD_ORDER);
    if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>())
        material->SetColor(style->activeSceneColor);
    object.Add<engine::MeshRenderer>(nullptr, std::move(material))
        .SetCastsShadows(engine::ShadowCasting::Off);
    auto& text = object.Add<engine::SceneLabel>();
    text.SetSize(LETTERS);
    text.SetWeight(700);
    text.SetColor(engine::Color::White());
    text.SetOnTop(true);
    return object.Add<MeasureLabel>();
}

bool MeasureLabel::IsAt(engine::Vector2 place) {
    const engine::Camera& camera = *engine::Camera::Main();
    const auto labels = engine::Scene::FindAll<MeasureLabel>();
    return std::any_of(labels.begin(), labels.end(), [&](const MeasureLabel* label) {
        const Vector3 middle = camera.WorldToScreen(label->Pose().Position());
        const engine::Vector2 half = label->Size() / 2;
        // The label counts only if the camera draws its layer and it lies in front of the camera,
        // since a point behind it can also land on the screen.
        return (camera.Layers() >> label->Owner().Layer() & 1) && middle.z > 0 &&
               std::fabs(place.x - middle.x) <= half.x && std::fabs(place.y - middle.y) <= half.y;
    });
}

engine::Vector2 MeasureLabel::Size() const {
    // Six characters give 6 * 7.6 + 2 * 8 = 61.6.
    return {static_cast<float>(Text().size()) * LETTER_WIDTH + 2 * MARGIN, FIELD_HEIGHT};
}

void MeasureLabel::SetText(std::string text) {
    if (text == Text()) return;
    // Has to be compared before the new text is set. The width depends on the number of characters
    // alone, so a change from one number to another of equal length keeps the mesh.
    const bool hasOtherSize = text.size() != Text().size();
    Get<engine::SceneLabel>()->SetText(std::move(text));
    if (hasOtherSize) Get<engine::MeshRenderer>()->SetMesh(RoundedField(Size().x, Size().y));
}

void MeasureLabel::SetColors(engine::Color field, engine::Color letters) {
    // Make() gives each label a material of its own, so this leaves the other labels as they are.
    Get<engine::MeshRenderer>()->SharedMaterial()->SetColor(field);
    Get<engine::SceneLabel>()->SetColor(letters);
}

void MeasureLabel::Face() {
    const engine::Camera* camera = engine::Camera::Main();
    if (!camera) return;
    // Sizes are in interface units, so the scale is what one unit measures in metres at the
    // label's distance.
    const Vector3 scale = Vector3::One() * MetresPerUnit(*camera, Pose().Position());
    if (engine::Quaternion::Angle(Pose().Rotation(), camera->Pose().Rotation()) > 0.01f)
        Pose().SetRotation(camera->Pose().Rotation());
    Pose().SetLocalScale(scale);
}

}  // namespace app
