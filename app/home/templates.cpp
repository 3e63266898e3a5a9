/*
 * Assembles the objects that corners, walls and mouldings are copied from. Each begins as an
 * inactive root; corners and walls then get child parts on named layers and, last, the entity
 * component that holds references to those parts. Corners and walls are announced through
 * SceneEvents once these references are set, so a listener finds them complete.
 */
#include "app/home/templates.h"

#include "app/home/plan/plan_sign.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/scene_events.h"
#include "app/home/shell/molding_entity.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/sprite_renderer.h"
#include "engine/object/scene.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/mesh_collider.h"

namespace app {

using engine::Color;
using engine::Layers;
using engine::Material;
using engine::Scene;
using engine::SceneObject;
using engine::Shared;
using engine::Vector3;

// In metres.
static constexpr float HANDLE_RADIUS = 0.08f, HANDLE_BORDER = 0.02f, HANDLE_REACH = 0.15f;
// Handles float this far above the standard wall height, so walls of that height don't cover them
// from above.
static constexpr float ABOVE_WALLS = 0.5f;
static constexpr Vector3 FACING_UP{90, 0, 0};  // read from above

static SceneObject& MakeTemplate(const char* name, SceneObject& parent) {
    SceneObject& object = Scene::Create(name, &parent);
    // Switched off before any part or component is added, so nothing wakes half made.
    object.SetActive(false);
    return object;
}

static SceneObject& MakePart(const char* name, SceneObject& parent, const char* layer) {
    SceneObject& part = Scene::Create(name, &parent);
    part.SetLayer(Layers::Index(layer));
    return part;
}

// --- Corners ---

// White, with soft edges.
static Shared<engine::Sprite> MakeDisc() {
    static constexpr int SIZE = 64;
    engine::Bytes pixels;
    for (int i = 0; i < SIZE * SIZE; ++i) {
        // Measured from the disc's centre to the pixel's centre: column 0 gives -31.5 and column
        // 31 gives -0.5. SIZE must be even for the halves to be exact.
        const float x = i % SIZE + 0.5f - SIZE / 2, y = i / SIZE + 0.5f - SIZE / 2;
        // Opacity falls from full to none over the last pixel of the radius. Column 0 in row 31 is
        // 31.504 from the centre, which leaves 0.496 and an alpha of 126; the image's corners come
        // out negative and are clamped to 0.
        const float inside = engine::Clamp01(SIZE / 2 - std::sqrt(x * x + y * y));
        pixels.insert(pixels.end(), {255, 255, 255, static_cast<uint8_t>(255 * inside)});
    }
    return Shared<engine::Sprite>::Make(engine::Texture::FromPixels(SIZE, SIZE, std::move(pixels)));
}

SceneObject& MakeVertexTemplate(SceneObject& parent) {
    SceneObject& vertex = MakeTemplate("Vertex", parent);
    SceneObject& handle = MakePart("Handle", vertex, "TopView");
    handle.tag = "Vertex";
    handle.pose.SetLocalPosition({0, BuildMeasures::buildHeight + ABOVE_WALLS, 0});
    // The box is 0.30 m wide, while the drawn disc with its border is only 0.20 m, so a near miss
    // still hits the handle.
    handle.Add<engine::BoxCollider>(Vector3{}, Vector3::One() * (2 * HANDLE_REACH));

    const auto disc = MakeDisc();
    const auto makeCircle = [&](const char* name, float radius, int order) {
        SceneObject& object = MakePart(name, vertex, "TopView");
        object.pose.SetLocalPose({0, BuildMeasures::buildHeight + ABOVE_WALLS, 0},
                                 engine::Quaternion::Euler(FACING_UP), Vector3::One());
        auto& circle = object.Add<engine::SpriteRenderer>();
        circle.SetSprite(disc);
        circle.SetSize(engine::Vector2{2 * radius, 2 * radius});
        circle.SetOrder(order);
        circle.SetEnabled(false);  // corners have handles while one of their walls is selected
        return engine::Ref(circle);
    };
    // The sprites are filled in after the component is added, which works because the template is
    // inactive.
    auto& entity = vertex.Add<VertexEntity>();
    // The larger disc is drawn first and the smaller one over it, which leaves a ring 0.02 m wide.
    entity.borderSprite = makeCircle("Border", HANDLE_RADIUS + HANDLE_BORDER, 1);
    entity.circleSprite = makeCircle("Circle", HANDLE_RADIUS, 2);
    SceneEvents::Trigger_EntityMade(entity);
    return vertex;
}

// --- Walls ---

static void AddFace(SceneObject& wall, const char* name, const Shared<Material>& material,
                    engine::Ref<SceneObject>& face, engine::Ref<engine::MeshRenderer>& renderer,
                    engine::Ref<engine::MeshCollider>& collider) {
    // Fills the caller's three references. The renderer and the collider start without a mesh.
    face = MakePart(name, wall, "WallFace");
    renderer = face->Add<engine::MeshRenderer>(nullptr, material);
    renderer->SetCastsShadows(engine::ShadowCasting::TwoSided);  // no sunlight through the seams
    collider = face->Add<engine::MeshCollider>();
}

Color WallSectionColor() {
    // The literal is a valid colour, so the result is dereferenced without a check.
    return *Color::FromHex("#3A3F47");
}

SceneObject& MakeWallTemplate(SceneObject& parent) {
    SceneObject& wall = MakeTemplate("Wall", parent);
    WallParts parts;
    const auto plaster = Shared<Material>::Make();
    // Cut walls look the same from above in every light.
    const auto section = Shared<Material>::Make("Unlit/Color");
    section->SetColor(WallSectionColor());
    AddFace(wall, "FrontFace", plaster, parts.m_frontFace, parts.m_frontRenderer, parts.m_frontMeshCollider);
    AddFace(wall, "BackFace", plaster, parts.m_backFace, parts.m_backRenderer, parts.m_backMeshCollider);
    AddFace(wall, "FrameFaces", section, parts.m_frameFaces, parts.m_frameRenderer,
            parts.m_frameMeshCollider);

    // The solid core has an object and a layer of its own, so a query by layer can tell it from
    // the faces.
    parts.m_wallColliderObject = MakePart("Core", wall, "Wall");
    parts.m_wallCollider = parts.m_wallColliderObject->Add<engine::BoxCollider>();

    parts.m_lineRenderer = MakePart("PlanLine", wall, "TopView").Add<engine::LineRenderer>();
    // Two points from the start, one for each end of the wall.
    parts.m_lineRenderer->SetPoints({{}, {}});
    parts.m_lineRenderer->SetWidth(BuildMeasures::GetWidth());
    SceneObject& length = MakePart("Length", wall, "TopView");
    // Switched off by itself, so activating a copied wall doesn't show the sign yet.
    length.SetActive(false);
    parts.m_wallLenght = length.Add<PlanSign>();

    SceneEvents::Trigger_EntityMade(wall.Add<WallEntity>(parts));
    return wall;
}

// --- Mouldings ---

SceneObject& MakeMoldingTemplate(SceneObject& parent) {
    SceneObject& molding = MakeTemplate("Molding", parent);
    molding.Add<MoldingEntity>();
    return molding;
}

}  // namespace app
