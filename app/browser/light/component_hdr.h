// Pictures of skies that aren't in the catalogue. Choosing one marks it and does no more.
#pragma once

#include "app/browser/light/hdr_toggle.h"
#include "app/core/options.h"
#include "app/view/light/light_mode.h"

namespace app {

struct HDRToggleStruct {
    std::string locationKey;
    engine::Shared<engine::Sprite> icon;
    engine::Shared<engine::Texture> hdrTexture;
    std::string label;  // when the key has no text
    LightMode lightMode = LightMode::sunny;
    bool startOn = false;
};

// Tiles in two columns, which scroll.
class HDRView final : public engine::Component {
public:
    engine::Ref<engine::SceneObject> parentTransform;  // of the tiles

    static HDRView& Make(engine::SceneObject& parent);
};

class ComponentHDR {
public:
    std::vector<HDRToggleStruct> hdrToggles;
    std::string selectedHDRLocationKey;  // of what a chosen one says
    std::vector<engine::Ref<HDRToggle>> toggleList;

    void Populate(const Options& args);  // an engine::Ref<HDRView>
    void UnSubscribe();
};

}  // namespace app
