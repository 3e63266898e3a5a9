#include "app/application.h"

#include "engine/graphics/camera.h"
#include "engine/graphics/light.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/object/scene.h"

namespace app {

using engine::Color;
using engine::Material;
using engine::Mesh;
using engine::Scene;
using engine::Shared;

static constexpr float GROUND_SIZE = 2000;
static constexpr int GRID_REACH = 20;  // metres from the middle, with a line each
static constexpr float GRID_LINE_WIDTH = 0.02f;

static engine::MeshRenderer& MakeSurface(const char* name, Shared<Mesh> mesh, const char* shader,
                                         Color color) {
    auto& surface = Scene::Make<engine::MeshRenderer>(name);
    auto material = Shared<Material>::Make(shader);
    material->SetColor(color);
    surface.SetMesh(std::move(mesh));
    surface.SetMaterial(std::move(material));
    return surface;
}

static void MakeGround() {
    auto& ground =
        MakeSurface("Ground", Mesh::Quad({GROUND_SIZE, GROUND_SIZE}), "Standard", *Color::FromHex("#ECECE8"));
    ground.Pose().SetEulerAngles({90, 0, 0});
}

// One mesh for all lines, a hair above the ground.
static Shared<Mesh> GridMesh() {
    std::vector<engine::Vector3> vertices;
    std::vector<uint32_t> triangles;
    const auto addLine = [&](float x, float z, float halfWidth, float halfDepth) {
        const auto first = static_cast<uint32_t>(vertices.size());
        for (const float side : {-1.0f, 1.0f}) {
            vertices.push_back({x - halfWidth, 0, z + side * halfDepth});
            vertices.push_back({x + halfWidth, 0, z + side * halfDepth});
        }
        for (const uint32_t corner : {0, 2, 1, 1, 2, 3}) triangles.push_back(first + corner);
    };
    for (int i = -GRID_REACH; i <= GRID_REACH; ++i) {
        addLine(static_cast<float>(i), 0, GRID_LINE_WIDTH / 2, GRID_REACH);
        addLine(0, static_cast<float>(i), GRID_REACH, GRID_LINE_WIDTH / 2);
    }
    auto mesh = Shared<Mesh>::Make();
    mesh->SetVertices(std::move(vertices));
    mesh->SetTriangles(std::move(triangles));
    return mesh;
}

static void MakeGrid() {
    auto& grid = MakeSurface("Grid", GridMesh(), "Unlit/Color", Color::FromHex("#18222F")->WithAlpha(0.3f));
    grid.SharedMaterial()->SetBlendMode(engine::BlendMode::Transparent);
    grid.SetCastsShadows(engine::ShadowCasting::Off);
    grid.Pose().SetPosition({0, 0.002f, 0});
}

static void MakeSun() {
    auto& sun = Scene::Make<engine::Light>("Sun");
    sun.SetKind(engine::LightKind::Sun);
    sun.SetIntensity(1.6f);
    sun.Pose().SetEulerAngles({37, 63, 0});
}

static void MakeCamera() {
    auto& camera = Scene::Make<engine::Camera>("Camera");
    camera.SetFieldOfView(45);
    camera.Pose().SetPosition({6, 5, -9});
    camera.Pose().LookAt({0, 1.5f, 0});
}

void Start() {
    MakeGround();
    MakeGrid();
    MakeSun();
    MakeCamera();
}

}  // namespace app
