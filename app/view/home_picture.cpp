#include "app/view/home_picture.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "app/home/rooms/build_measures.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/world_manager.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"
#include "engine/graphics/camera.h"
#include "engine/math/mathf.h"
#include "engine/object/scene.h"

namespace app {

using engine::Vector3;

static constexpr float ROOM_AROUND = 1.1f;  // times the home
// Of a large one. The first parts meet what nothing has been drawn with yet.
static constexpr float METRES_AT_FIRST = 15, METRES_AT_ONCE = 120;

namespace {

struct Part {  // of the picture, from its lower left corner, in pixels
    int left, bottom, width, height;
};

std::array<Part, 2> Halves(Part whole) {
    Part one = whole, other = whole;
    if (whole.width > whole.height) {
        one.width /= 2;
        other.width -= one.width;
        other.left += one.width;
    } else {
        one.height /= 2;
        other.height -= one.height;
        other.bottom += one.height;
    }
    return {one, other};
}

// Sees what the main camera sees until it is told otherwise, and only takes pictures.
class OwnCamera {
public:
    engine::Camera& camera;

    OwnCamera() : camera(Make(*engine::Camera::Main())) {}
    ~OwnCamera() { engine::Scene::DestroyNow(&camera.Owner()); }
    OwnCamera(const OwnCamera&) = delete;
    OwnCamera& operator=(const OwnCamera&) = delete;

private:
    static engine::Camera& Make(const engine::Camera& main) {
        engine::SceneObject& object = engine::Scene::Create("Camera for pictures");
        object.SetActive(false);
        object.pose.SetPosition(main.Pose().Position());
        object.pose.SetRotation(main.Pose().Rotation());
        return object.Add<engine::Camera>(main);
    }
};

engine::Bytes Encode(engine::Picture picture) {
    constexpr int QUALITY = 85;
    return engine::Texture::FromPixels(picture.width, picture.height, std::move(picture.pixels))
        ->EncodeJpeg(QUALITY);
}

// The home from above, taken as a whole or part by part.
class PlanPicture {
public:
    PlanPicture(int width, int height)
        : picture{width, height, engine::Bytes(size_t{4} * static_cast<size_t>(width) * height)} {
        for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices())
            home.Include(corner.GetPosition());
        const Vector3 half = home.Size() / 2;
        metresOfPixel = std::max(half.z * 2 / height, half.x * 2 / width) * ROOM_AROUND;
    }

    static bool IsWanted() { return engine::Camera::Main() && engine::Camera::Main()->IsOrthographic(); }
    bool IsEmpty() const { return home.IsEmpty(); }
    float Metres(int pixels) const { return static_cast<float>(pixels) * metresOfPixel; }

    void Take(Part part) {
        const auto [left, bottom, width, height] = part;
        const OwnCamera own;
        engine::Camera& camera = own.camera;
        const float right = (static_cast<float>(left * 2 + width - picture.width)) / 2 * metresOfPixel;
        const float up = (static_cast<float>(bottom * 2 + height - picture.height)) / 2 * metresOfPixel;
        const Vector3 middle = home.Center() + camera.Pose().Right() * right + camera.Pose().Up() * up;
        camera.Pose().SetPosition({middle.x, camera.Pose().Position().y, middle.z});
        camera.SetOrthographicSize(static_cast<float>(height) / 2 * metresOfPixel);
        const engine::Picture taken = camera.Capture(width, height);
        for (int row = 0; row < height; ++row) {
            std::copy_n(taken.pixels.begin() + 4 * row * width, 4 * width,
                        picture.pixels.begin() + 4 * ((bottom + row) * picture.width + left));
        }
    }

    engine::Bytes File() { return Encode(std::move(picture)); }

private:
    engine::Picture picture;
    engine::Bounds home;
    float metresOfPixel = 0;
};

}  // namespace

// --- In space ---

using Corners = std::vector<Vector3>;  // of all rooms, on the floor and under the ceiling

static Corners CornersOfHome() {
    Corners corners;
    for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices()) {
        const Vector3 foot = corner.GetPosition();
        corners.push_back(foot);
        corners.push_back(foot + Vector3::Up() * BuildMeasures::buildHeight);
    }
    return corners;
}

// As on a glass one metre ahead of the eye.
static engine::Bounds OutlineOf(const Corners& corners, Vector3 eye, engine::Quaternion rotation) {
    engine::Bounds outline;
    for (const Vector3 corner : corners) {
        const Vector3 seen = rotation.Inverse() * (corner - eye);
        outline.Include(seen / seen.z);
    }
    return outline;
}

// Turns the camera until the home is in the middle, and gives it a longer lens.
static void FitView(engine::Camera& camera, const Corners& corners, float shape) {
    const Vector3 eye = camera.Pose().Position();
    engine::Quaternion rotation = camera.Pose().Rotation();
    for (int i = 0; i < 3; ++i)  // each turn changes the outline, but less and less
        rotation = engine::Quaternion::LookRotation(rotation * OutlineOf(corners, eye, rotation).Center());
    const Vector3 half = OutlineOf(corners, eye, rotation).Size() / 2;
    camera.Pose().SetRotation(rotation);
    camera.SetPhysical(false);
    camera.SetFieldOfView(2 * std::atan(std::max(half.y, half.x * shape) * ROOM_AROUND) * engine::DEGREES);
}

// Whoever looks at a part of the home wants a picture of that, but by day: at night a home with few lamps is
// too dark to be shown to a client.
static engine::Bytes TakeView(int width, int height) {
    if (!engine::Camera::Main()) return {};
    const OwnCamera own;
    const Corners corners = CornersOfHome();
    const auto frustum = own.camera.FrustumPlanes();
    const bool isWhole = std::all_of(corners.begin(), corners.end(), [&](Vector3 corner) {
        return engine::IsInside(frustum, {corner, corner});
    });
    if (isWhole && !corners.empty())
        FitView(own.camera, corners, static_cast<float>(height) / static_cast<float>(width));
    engine::Picture taken;
    Scenery::Instance().m_dirLightController->ByDay([&] { taken = own.camera.Capture(width, height); });
    return Encode(std::move(taken));
}

// --- Either way ---

engine::Bytes TakeHomePicture(int width, int height) {
    PlanPicture plan(width, height);
    if (!PlanPicture::IsWanted() || plan.IsEmpty()) return TakeView(width, height);
    plan.Take({0, 0, width, height});
    return plan.File();
}

engine::Routine TakeHomePictureInParts(int width, int height, engine::Bytes& file) {
    PlanPicture plan(width, height);
    std::vector<Part> parts = {{0, 0, width, height}};
    for (float most = METRES_AT_FIRST; !parts.empty();) {
        if (!PlanPicture::IsWanted() || plan.IsEmpty()) {
            file = TakeView(width, height);
            co_return;
        }
        const Part part = parts.back();
        parts.pop_back();
        if (plan.Metres(std::max(part.width, part.height)) > most && part.width * part.height > 1) {
            for (const Part half : Halves(part)) parts.push_back(half);
            continue;
        }
        plan.Take(part);
        most = std::min(most * 1.5f, METRES_AT_ONCE);
        co_await engine::NextFrame();
    }
    file = plan.File();
}

}  // namespace app
