// What is behind the scene: a plain sky, or a picture all around.
#pragma once

#include "engine/graphics/material.h"
#include "engine/object/component.h"

namespace app {

class SkyboxController final : public engine::Component {
public:
    engine::Shared<engine::Material> m_defaultSkybox, m_otherSkybox;  // plain, picture

    void SetDefaultSkybox();
    void SetSkybox();                                                       // the picture
    void SetSkyboxTexture(const engine::Shared<engine::Texture>& picture);  // none: the default one
    void SetDefaultSkyboxTexture() { SetSkyboxTexture(nullptr); }

    // Of the picture: in degrees, and how bright it is.
    void SetSkyboxRotation(float rotation);
    float GetSkyboxRotation() const;
    void SetSkyboxExposure(float exposure);
    float GetSkyboxExposure() const;
    void ResetSkyboxProperties();

    void OnCreated() override;
    void OnStart() override { SetDefaultSkybox(); }
    void OnQuitting() override { ResetSkyboxProperties(); }

private:
    engine::Shared<engine::Texture> m_defaultSkyTexture;
    float defaultExposure = 1, defaultRotation = 0;
};

}  // namespace app
