/*
 * Fades materials out and back in, with one record per material number that holds the opacity and
 * blend mode to restore. SetHidden starts a fade, or completes it in a single step with AtOnce;
 * Advance moves the running ones on and drops a record once its material is restored. While
 * nothing moves, isFading lets Advance return at once.
 */
#include "app/view/surface_fader.h"

#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::BlendMode;

static constexpr float FADE_SPEED = 0.75f;

SurfaceFader::Fade& SurfaceFader::Begin(const engine::Shared<engine::Material>& material) {
    const BlendMode mode = material->GetBlendMode();
    if (mode == BlendMode::Opaque || mode == BlendMode::Cutout) material->SetBlendMode(BlendMode::Fade);
    return fades.emplace(material->Number(), Fade{material, material->GetColor().a, mode}).first->second;
}

void SurfaceFader::SetHidden(engine::MeshRenderer& surface, bool hide, Pace pace) {
    if (!hide && fades.empty()) return;
    const int parts = static_cast<int>(surface.SharedMaterials().size());
    for (int part = 0; part < parts; ++part) {
        auto material = surface.SharedMaterial(part);
        if (!material) continue;
        auto known = fades.find(material->Number());
        if (known == fades.end()) {
            if (!hide) continue;
            material = surface.OwnMaterial(part);
            // The surface's own material can have another number than the shared one, so the
            // search is repeated.
            known = fades.find(material->Number());
        }
        Fade& fade = known == fades.end() ? Begin(material) : known->second;
        if (fade.isHidden == hide) continue;
        fade.isHidden = hide;
        fade.time = 0;
        isFading = true;
        if (pace == Pace::AtOnce && Step(fade, 1)) fades.erase(material->Number());
    }
}

void SurfaceFader::Advance(float seconds) {
    if (!isFading) return;
    isFading = false;
    for (auto one = fades.begin(); one != fades.end();) {
        Fade& fade = one->second;
        // Also forgets what belonged to surfaces that are gone or look different now.
        const bool isOver = !fade.material || fade.material.IsLast() || Step(fade, seconds * FADE_SPEED);
        one = isOver ? fades.erase(one) : std::next(one);
    }
}

bool SurfaceFader::Step(Fade& fade, float time) {
    // A hidden material's record stays after its fade, because it is needed to bring the material
    // back.
    if (fade.time >= 1) return false;
    fade.time += time;
    const engine::Color color = fade.material->GetColor();
    // Each step starts from the current alpha, so a fade can turn round midway. Steps of 0.25 take
    // 1 to 0.75, 0.375, about 0.09 and 0.
    fade.material->SetColor(
        color.WithAlpha(engine::Lerp(color.a, fade.isHidden ? 0 : fade.opacity, fade.time)));
    if (fade.time < 1) {
        isFading = true;
        return false;
    }
    if (!fade.isHidden) fade.material->SetBlendMode(fade.mode);
    return !fade.isHidden;
}

}  // namespace app
