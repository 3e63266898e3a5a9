#include "app/view/light/skybox_controller.h"

#include "app/home/static_resources.h"
#include "engine/graphics/environment.h"

namespace app {

using engine::Environment;
using engine::Material;

static constexpr const char* ROTATION = "_Rotation";
static constexpr const char* EXPOSURE = "_Exposure";

void SkyboxController::OnCreated() {
    m_defaultSkybox = engine::Shared<Material>::Make("Skybox/Panoramic");
    m_otherSkybox = StaticResources::Instance()->m_skyboxMat;
    m_defaultSkyTexture = m_otherSkybox->GetTexture();
    defaultExposure = GetSkyboxExposure();
    defaultRotation = GetSkyboxRotation();
}

void SkyboxController::SetDefaultSkybox() {
    Environment::SetSky(m_defaultSkybox);
}
void SkyboxController::SetSkybox() {
    Environment::SetSky(m_otherSkybox);
}
void SkyboxController::SetSkyboxTexture(const engine::Shared<engine::Texture>& picture) {
    m_otherSkybox->SetTexture(picture ? picture : m_defaultSkyTexture);
}

void SkyboxController::SetSkyboxRotation(float rotation) {
    m_otherSkybox->SetNumber(rotation, ROTATION);
}
float SkyboxController::GetSkyboxRotation() const {
    return m_otherSkybox->GetNumber(ROTATION);
}
void SkyboxController::SetSkyboxExposure(float exposure) {
    m_otherSkybox->SetNumber(exposure, EXPOSURE);
}
float SkyboxController::GetSkyboxExposure() const {
    return m_otherSkybox->GetNumber(EXPOSURE);
}

void SkyboxController::ResetSkyboxProperties() {
    SetSkyboxExposure(defaultExposure);
    SetSkyboxRotation(defaultRotation);
}

}  // namespace app
