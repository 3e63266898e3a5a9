// The user's renders on the server: what is known of them, their pictures, and how they are deleted.
#pragma once

#include <vector>

#include "app/render/render_button_json.h"
#include "engine/graphics/texture.h"
#include "engine/time/promise.h"

namespace app {

// A rejection's reason is for the user.
class RenderManager {
public:
    // Everything that the user may see, the team's too, in the order in which it was stored.
    static engine::Promise<std::vector<RenderButtonJson>> LoadRenderButtons();
    static void SaveRenderButton(const RenderButtonJson& render);  // a failure leaves the stored one as it is
    static engine::Promise<> DeleteRenderButton(const RenderButtonJson& render);  // and its thumbnail

    static engine::Promise<engine::Shared<engine::Texture>> GetRenderImage(const RenderButtonJson& render);
};

}  // namespace app
