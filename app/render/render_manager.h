// The user's renders on the server: how they are ordered, what is known of them, their pictures, and how they
// are deleted.
#pragma once

#include <vector>

#include "app/net/records/render_button_json.h"
#include "app/render/render_controller.h"
#include "engine/graphics/texture.h"
#include "engine/time/promise.h"

namespace app {

class NativeImageAdjuster;
struct RenderOrder;

struct RenderPicture {
    engine::Shared<engine::Texture> texture;
    std::shared_ptr<NativeImageAdjuster> adjuster;  // of a raw picture, whose texture is the neutral one
};

// A rejection's reason is for the user.
class RenderManager {
public:
    // --- Ordering: failures tell the user themselves ---
    // Asks for the picture's name; a project that was never saved is saved first. Resolves when the order is
    // on its way, at once when it already was, and never when the user changes their mind.
    static engine::Promise<> MakeRenderProcess(RenderOrder order);
    // Of the order's scene, or else of the home as it stands now. UIEvents::OnApplyRender tells of the new
    // job.
    static void MakeRender(RenderOrder order);

    // --- Jobs ---
    static engine::Promise<RenderController::States> GetRendersStates();
    static engine::Promise<std::shared_ptr<RenderState>> GetRenderState(
        const std::string& jobId);  // null: there is none
    static engine::Promise<> StopAndDeleteRender(const std::string& jobId);
    // With its record. UIEvents::OnRenderGone tells that it is done. When the picture wasn't finished in that
    // state, but is by now, it stays, and this answers its new state; else null.
    static engine::Promise<std::shared_ptr<RenderState>> RemoveRender(const RenderState& render);

    // --- Records ---
    static bool IsOwn(const RenderButtonJson& render);  // the others are the team's
    // Everything that the user may see, the team's too, in the order in which it was stored.
    static engine::Promise<std::vector<RenderButtonJson>> LoadRenderButtons();
    static engine::Promise<> SaveRenderButton(const RenderButtonJson& render);
    static engine::Promise<> DeleteRenderButton(const RenderButtonJson& render);  // and its thumbnail
    static engine::Promise<> DeleteRenderButton(const RenderState& render);  // its record, if there is one

    static engine::Promise<RenderPicture> GetRenderImage(const RenderButtonJson& render,
                                                         FileIdType type = FileIdType::_none);
};

}  // namespace app
