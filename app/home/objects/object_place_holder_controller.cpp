/*
 * Builds a unit box below an object, scales it to the product's measures and lets it dissolve by
 * moving the material's "_Fill" from FULL to EMPTY. SetVisible and SetInvisible may follow each
 * other at any moment; each stops the running fade first, so that a single one has the say over
 * the fill.
 */
#include "app/home/objects/object_place_holder_controller.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/home/shell/wall_entity.h"
#include "engine/object/scene.h"
#include "engine/time/tween.h"

namespace app {

using engine::Mesh;
using engine::Shared;
using engine::Vector3;

static constexpr float FULL = 2, EMPTY = -2, FADE_SECONDS = 3;
static constexpr float OPACITY = 0.35f;

// A metre in every direction, standing on its origin.
static Shared<Mesh> StandingBox() {
    auto box = Mesh::Box();
    std::vector<Vector3> vertices = box->Vertices();
    // The box reaches from -0.5 to 0.5 and is lifted to 0 to 1. Scaling its height then leaves its
    // foot on the origin.
    for (Vector3& vertex : vertices) vertex.y += 0.5f;
    box->SetVertices(std::move(vertices));
    return box;
}

ObjectPlaceHolderController& ObjectPlaceHolderController::Make(engine::SceneObject& parent) {
    engine::SceneObject& box = engine::Scene::Create("PlaceHolder", &parent);
    box.pose.SetLocalPose({}, {}, Vector3::One());
    auto material = Shared<engine::Material>::Make("Dissolve");
    material->SetBlendMode(engine::BlendMode::Fade);
    if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>())
        material->SetColor(engine::Color(style->zelmoraColor).WithAlpha(OPACITY));
    // The material is made anew for each box, so SetFill can change the shared material without
    // dissolving other boxes.
    box.Add<engine::MeshRenderer>(StandingBox(), std::move(material))
        .SetCastsShadows(engine::ShadowCasting::Off);
    auto& controller = box.Add<ObjectPlaceHolderController>();
    controller.SetFill(FULL);
    return controller;
}

void ObjectPlaceHolderController::SetDimensions(float length, float height, float width) {
    // As the mesh measures one metre, its scale is its size: 1000, 2000 and 500 mm give 1, 2 and
    // 0.5.
    Pose().SetLocalScale(Vector3{length, height, width} * WallEntity::FURNITURE_SCALE);
}

void ObjectPlaceHolderController::SetFill(float fill) {
    Get<engine::MeshRenderer>()->SharedMaterial()->SetNumber(fill, "_Fill");
}

void ObjectPlaceHolderController::SetVisible() {
    // A fade left running would go on lowering the fill and switch the box off at its end.
    fade.Stop();
    SetFill(FULL);
    Owner().SetActive(true);
}

void ObjectPlaceHolderController::SetInvisible() {
    fade.Stop();
    // Nobody's routine: it must end even if the object is parked meanwhile.
    const engine::Ref self(*this);
    const auto end = [self] {
        // The tween can outlive the box, which may be destroyed with its object in the meantime.
        if (!self) return;
        self->Owner().SetActive(false);
        self->OnFadeCompleted.Raise();
    };
    fade = engine::Tween::Value<float>({}, FULL, EMPTY, FADE_SECONDS,
                                       [self](float fill) {
                                           if (self) self->SetFill(fill);
                                       },
                                       {.onEnd = end});
}

}  // namespace app
