/*
 * Builds the surroundings a home is shown in and hands out references to them. MakeScenery runs
 * everything: it puts the surfaces, the sun and the sky's material into StaticResources, has the
 * controllers added to the world's object and noted in Scenery, and makes the camera last. Ground
 * and grid come from the same disc and surface helpers and differ in reach, draw order, texture
 * and colour. The WorldManager must exist before, because its object carries the controllers.
 */
#include "app/view/scenery.h"

#include "app/home/static_resources.h"
#include "app/home/world_manager.h"
#include "app/view/cameras/beside_panels.h"
#include "app/view/cameras/fov_camera_controller.h"
#include "app/view/cameras/pinch_camera_zoom.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/cameras/stereo_camera_controller.h"
#include "app/view/cameras/wall_transparency_controller.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/light/lamp_light_controller.h"
#include "app/view/light/skybox_controller.h"
#include "app/view/light/window_lights.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/light.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/physics/box_collider.h"

namespace app {

using engine::Color;
using engine::Material;
using engine::Mesh;
using engine::MeshRenderer;
using engine::Scene;
using engine::Shared;
using engine::Texture;
using engine::Vector3;

static constexpr float DEPTH = 0.02f;  // of ground and grid below the floors, which must not mix with them
static constexpr float GROUND_REACH = 400;  // of what rays hit
static constexpr int FIRST_ORDER =
    2500;  // after all solid things and before whatever else lets light through

// Flat, with texture coordinates in metres. Beyond `solid` it fades away, so that it has no edge.
static Shared<Mesh> FadingDisc(float solid, float end) {
    // The centre and 13 rings of 96 make 1,249 vertices. Ring 0 lies at `solid` and ring 12 at
    // `end`.
    constexpr int SIDES = 96, RINGS = 12;
    std::vector<Vector3> vertices{{}};
    std::vector<engine::Vector2> uv{{}};
    std::vector<Color> colors{{}};
    std::vector<uint32_t> triangles;
    for (uint32_t ring = 0; ring <= RINGS; ++ring) {
        // Squaring the share crowds the rings near `solid`: from 60 to 600, ring 6 has a share of
        // 0.5 and a radius of 195, not 330.
        const float share = static_cast<float>(ring) / RINGS, radius = solid + (end - solid) * share * share;
        // Falls from 1 to 0 and is level at both ends, so that neither the start nor the end of
        // the fading shows as a ring. Halfway it is 0.5.
        const float opacity = (1 - share) * (1 - share) * (1 + 2 * share);
        for (uint32_t side = 0; side < SIDES; ++side) {
            const float angle = 2 * engine::PI * static_cast<float>(side) / SIDES;
            vertices.push_back({radius * std::sin(angle), 0, radius * std::cos(angle)});
            uv.push_back({vertices.back().x, vertices.back().z});
            colors.push_back(Color::White().WithAlpha(opacity));
            // `next` goes from side 95 back to 0, which closes the ring. For ring 0 `inner` wraps
            // below zero, which unsigned numbers allow, and the branch for that ring doesn't use
            // it.
            const uint32_t next = (side + 1) % SIDES, outer = 1 + ring * SIDES, inner = outer - SIDES;
            if (ring == 0) {
                triangles.insert(triangles.end(), {0, 1 + side, 1 + next});
            } else {
                triangles.insert(triangles.end(), {inner + side, outer + side, outer + next});
                triangles.insert(triangles.end(), {inner + side, outer + next, inner + next});
            }
        }
    }
    auto mesh = Shared<Mesh>::Make();
    mesh->SetVertices(std::move(vertices));
    mesh->SetUv(std::move(uv));
    mesh->SetColors(std::move(colors));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

// Surfaces made here lie at the same height, so `order` has to settle which is drawn over the
// other: the ground has 0, the grid 1.
static MeshRenderer& MakeSurface(const char* name, Shared<Mesh> mesh, int order) {
    auto material = Shared<Material>::Make("Unlit/Color");
    material->SetBlendMode(engine::BlendMode::Fade);
    material->SetDrawOrder(FIRST_ORDER + order);
    auto& surface = Scene::Make<MeshRenderer>(name);
    surface.SetMesh(std::move(mesh));
    surface.SetMaterial(std::move(material));
    surface.SetCastsShadows(engine::ShadowCasting::Off);
    surface.Pose().SetPosition({0, -DEPTH, 0});
    return surface;
}

static MeshRenderer& MakeGround() {
    auto& ground = MakeSurface("Ground", FadingDisc(60, 600), 0);
    ground.Owner().SetLayer(engine::Layers::Index("Ground"));
    // The box is 1 high and its centre lies 0.5 below DEPTH, while its object is lowered by DEPTH.
    // Its top is therefore at height 0, level with the floors and not with the drawn ground.
    ground.Owner().Add<engine::BoxCollider>(Vector3{0, DEPTH - 0.5f, 0},
                                            Vector3{GROUND_REACH, 1, GROUND_REACH});
    return ground;
}

// One square metre, with a line along two of its sides.
static Shared<Texture> GridTexture() {
    constexpr int SIZE = 256, LINE = 2;
    engine::Bytes pixels(SIZE * SIZE * 4, 255);
    // All pixels start white and opaque. Clearing the alpha from 2 onwards leaves rows and columns
    // 0 and 1, a line of 2 in 256 pixels or about 8 mm; the next square's line closes the other
    // two sides.
    for (int y = LINE; y < SIZE; ++y) {
        for (int x = LINE; x < SIZE; ++x) pixels[(y * SIZE + x) * 4 + 3] = 0;
    }
    return Texture::FromPixels(SIZE, SIZE, std::move(pixels));
}

static MeshRenderer& MakeGrid() {
    auto& grid = MakeSurface("Grid", FadingDisc(15, 200), 1);
    grid.SharedMaterial()->SetTexture(GridTexture());
    grid.SharedMaterial()->SetColor(Color::FromHex("#18222F")->WithAlpha(0.15f));
    return grid;
}

// Its picture has the way forward in its middle.
static MeshRenderer& MakePictureSphere() {
    constexpr float RADIUS = 10;
    auto material = Shared<Material>::Make("Unlit/Texture");
    material->SetBlendMode(engine::BlendMode::Fade);  // dark, not white, until the picture is there
    material->SetDoubleSided(true);
    auto& sphere = Scene::Make<MeshRenderer>("Picture of all directions");
    sphere.SetMesh(Mesh::Sphere(RADIUS, 64));
    sphere.SetMaterial(std::move(material));
    sphere.SetCastsShadows(engine::ShadowCasting::Off);
    // From inside, left and right are the other way round.
    sphere.Pose().SetLocalScale({-1, 1, 1});
    sphere.Pose().SetEulerAngles({0, 180, 0});
    sphere.Owner().SetLayer(engine::Layers::Index("Image360View"));
    // Whoever shows a panorama has to activate it first.
    sphere.Owner().SetActive(false);
    return sphere;
}

static void MakeWorldControllers() {
    Scenery& scenery = Scenery::Instance();
    engine::SceneObject& world = WorldManager::Instance()->Owner();
    scenery.m_skyboxController = world.Add<SkyboxController>();
    scenery.m_dirLightController = world.Add<DirectionalLightController>();
    world.Add<WindowLights>();
    scenery.m_wallTransparencyController = world.Add<WallTransparencyController>();
    scenery.m_fovCameraController = world.Add<FovCameraController>();
    scenery.lampLightController = world.Add<LampLightController>();
}

SceneCameraManager& MakeScenery() {
    StaticResources& resources = *StaticResources::Instance();
    resources.m_ground = MakeGround();
    resources.m_grid = MakeGrid();
    resources.m_directionalLight = Scene::Create("Sun").Add<engine::Light>(engine::LightKind::Sun);
    resources.sphere360ImageViewer = MakePictureSphere();
    resources.m_skyboxMat = Shared<Material>::Make("Skybox/Panoramic");
    // The resources are filled by now, so a controller can read them while it is being added. The
    // camera below doesn't exist yet, so none can rely on it at that point.
    MakeWorldControllers();

    auto& camera = Scene::Make<engine::Camera>("Camera");
    camera.SetOrthographic(true);
    camera.SetOrthographicSize(4.5f);
    camera.Pose().SetPosition({0, 12.5f, 0});
    camera.Pose().SetEulerAngles({90, 0, 0});
    camera.Owner().Add<PinchCameraZoom>();
    camera.Owner().Add<BesidePanels>();
    camera.Owner().Add<StereoCameraController>().SetEnabled(false);  // walks have use for it
    // Added last, when the camera's other components are already on the same object.
    return camera.Owner().Add<SceneCameraManager>();
}

}  // namespace app
