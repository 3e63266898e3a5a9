/*
 * Takes a JPEG of the home, in one capture or in parts spread over frames. If the main camera is
 * orthographic and there are vertices, PlanPicture derives a scale from their bounds, moves the
 * camera for each part and copies the result into one picture. Otherwise both functions take a
 * plain screenshot. File() moves the pixels out, so it comes last.
 */
#include "app/projects/home_picture.h"

#include <algorithm>

#include "app/core/utils.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/world_manager.h"
#include "engine/graphics/camera.h"

namespace app {

using engine::Vector3;

static constexpr float ROOM_AROUND = 1.1f;   // times the home
static constexpr float METRES_AT_ONCE = 45;  // of a large one

namespace {

// The home from above, taken as a whole or part by part. Between two of them the camera is as it was.
class PlanPicture {
public:
    PlanPicture(int width, int height)
        : picture{width, height, engine::Bytes(size_t{4} * static_cast<size_t>(width) * height)} {
        for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices())
            home.Include(corner.GetPosition());
        const Vector3 half = home.Size() / 2;
        // The larger scale wins, so the home fits both ways: 10 by 6 metres in 1000 by 500 pixels
        // gives max(0.012, 0.01) * 1.1 = 0.0132.
        metresOfPixel = std::max(half.z * 2 / height, half.x * 2 / width) * ROOM_AROUND;
    }

    static bool IsWanted() { return engine::Camera::Main() && engine::Camera::Main()->IsOrthographic(); }
    bool IsEmpty() const { return home.IsEmpty(); }
    // With 0.0132 metres a pixel this is 3409. At least 1, or the loops over the parts would never
    // advance.
    int PixelsAtOnce() const { return std::max(engine::RoundToInt(METRES_AT_ONCE / metresOfPixel), 1); }

    // From the lower left corner, in pixels.
    void Take(int left, int bottom, int width, int height) {
        engine::Camera& camera = *engine::Camera::Main();
        const Vector3 place = camera.Pose().Position();
        const float size = camera.OrthographicSize();
        // From the picture's middle to the part's: 400 pixels at the left edge of 1000 give (0 +
        // 400 - 1000) / 2 = -300 pixels.
        const float right = (static_cast<float>(left * 2 + width - picture.width)) / 2 * metresOfPixel;
        const float up = (static_cast<float>(bottom * 2 + height - picture.height)) / 2 * metresOfPixel;
        const Vector3 middle = home.Center() + camera.Pose().Right() * right + camera.Pose().Up() * up;
        camera.Pose().SetPosition({middle.x, place.y, middle.z});
        camera.SetOrthographicSize(static_cast<float>(height) / 2 * metresOfPixel);
        const engine::Picture part = camera.Capture(width, height);
        camera.Pose().SetPosition(place);
        camera.SetOrthographicSize(size);
        for (int row = 0; row < height; ++row) {
            std::copy_n(part.pixels.begin() + 4 * row * width, 4 * width,
                        picture.pixels.begin() + 4 * ((bottom + row) * picture.width + left));
        }
    }

    engine::Bytes File() {
        constexpr int QUALITY = 85;
        return engine::Texture::FromPixels(picture.width, picture.height, std::move(picture.pixels))
            ->EncodeJpeg(QUALITY);
    }

private:
    engine::Picture picture;
    engine::Bounds home;
    float metresOfPixel = 0;
};

}  // namespace

engine::Bytes TakeHomePicture(int width, int height) {
    PlanPicture plan(width, height);
    if (!PlanPicture::IsWanted() || plan.IsEmpty()) return Utils::TakeScreenShot(width, height, true);
    plan.Take(0, 0, width, height);
    return plan.File();
}

// Writes to file after some frames, so the caller must keep it until the routine ends.
engine::Routine TakeHomePictureInParts(int width, int height, engine::Bytes& file) {
    PlanPicture plan(width, height);
    const int step = plan.IsEmpty() ? width : plan.PixelsAtOnce();
    for (int bottom = 0; bottom < height; bottom += step) {
        for (int left = 0; left < width; left += step) {
            // Asked before each part, as the camera may have changed between frames.
            if (!PlanPicture::IsWanted() || plan.IsEmpty()) {
                file = Utils::TakeScreenShot(width, height, true);
                co_return;
            }
            plan.Take(left, bottom, std::min(step, width - left), std::min(step, height - bottom));
            co_await engine::NextFrame();
        }
    }
    file = plan.File();
}

}  // namespace app
