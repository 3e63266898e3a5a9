// A product's picture on its pale ground, as lists of what is bought show it.
#pragma once

#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/records/object_json.h"
#include "app/ui/widgets/remote_picture.h"

namespace app {

inline void AddProductPicture(engine::SceneObject& parent, const std::shared_ptr<ObjectJson>& product,
                              float size) {
    using namespace engine::build;
    const engine::Theme& theme = engine::Theme::Current();
    Piece ground = Element(parent, "Picture").Size(size, size).Box(theme.light, {8});
    Piece picture = Element(ground, "Thumbnail").Stretch(4).Box(theme.light);
    picture.Get<engine::Image>().SetKeepsAspect(true);
    RemotePicture::Make(picture).Show(
        [product](auto onReady) { AssetResourceHandler::GetThumbnail(*product, onReady); });
}

}  // namespace app
