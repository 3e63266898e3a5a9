/*
 * Makes the flat symbol that stands for a wall object in the plan, with a box by which it can be
 * picked. Make builds it without a shape; SetDimensions then draws a door or a window and fits the
 * box. OnMoved holds it just above the walls wherever its parent goes, and OnEnabled decides by
 * the current view whether it can be picked.
 */
#include "app/placement/wall_object_place_holder_controller.h"

#include "app/editing/wall_build_mode.h"
#include "app/scene/shell/wall_entity.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/object/scene.h"
#include "engine/physics/box_collider.h"

namespace app {

using engine::Color;
using engine::Vector2;
using engine::Vector3;

static constexpr float ABOVE_WALLS = 0.02f;
static constexpr float SMALLEST_REACH = 0.35f, OPENING_REACH = 0.15f;  // of fingers, in metres
static constexpr float LEAF = 0.035f, ARC = 0.012f;                    // widths of a door's lines
static constexpr int ARC_STEPS = 24;
static constexpr Color OPENING{0.98f, 0.98f, 0.97f, 1}, GLASS{0.72f, 0.84f, 0.91f, 1}, SWING{1, 1, 1, 0.5f},
    LINE{0.12f, 0.16f, 0.22f, 1};

// Draws areas on the plan, later ones over earlier ones: x along the wall, y across it.
class PlanDrawing {
public:
    // Spreads triangles from the first corner, so the outline has to be convex, and its corners
    // have to run from x towards y to face up. Four corners give (0, 2, 1) and (0, 3, 2), counted
    // from `first`.
    void Add(std::initializer_list<Vector2> corners, Color color) {
        const auto first = static_cast<uint32_t>(vertices.size());
        for (const Vector2 corner : corners) {
            vertices.push_back({corner.x, 0, corner.y});
            colors.push_back(color);
        }
        // The other way round, they would look down.
        for (uint32_t i = 2; i < corners.size(); ++i)
            triangles.insert(triangles.end(), {first, first + i, first + i - 1});
    }
    void AddRectangle(Vector2 from, Vector2 to, Color color) {
        Add({from, {to.x, from.y}, to, {from.x, to.y}}, color);
    }
    // Hands its lists over to the mesh, so a drawing is good for one.
    engine::Shared<engine::Mesh> Finish() {
        auto mesh = engine::Shared<engine::Mesh>::Make();
        mesh->SetVertices(std::move(vertices));
        mesh->SetColors(std::move(colors));
        mesh->SetTriangles(std::move(triangles));
        return mesh;
    }

private:
    std::vector<Vector3> vertices;
    std::vector<Color> colors;
    std::vector<uint32_t> triangles;
};

static void DrawWindow(PlanDrawing& plan, float length) {
    const float half = WallBuildMode::GetWidth() / 2;
    plan.AddRectangle({-length / 2, -half}, {length / 2, half}, OPENING);
    // The glass takes the middle third of the thickness: in a wall of 0.12 m, 0.02 to either side
    // of the middle.
    plan.AddRectangle({-length / 2, -half / 3}, {length / 2, half / 3}, GLASS);
}

// It opens towards the room in front of it.
static void DrawDoor(PlanDrawing& plan, float length) {
    const float half = WallBuildMode::GetWidth() / 2;
    plan.AddRectangle({-length / 2, -half}, {length / 2, half}, OPENING);
    const Vector2 hinge{-length / 2, -half};
    // Step 0 points straight out of the wall, where the open leaf is drawn, and the last step
    // along it to the other jamb. A door of 0.9 m has its hinge at -0.45 and its arc ends at 0.45.
    const auto at = [&](int step, float distance) {
        const float angle = engine::PI / 2 * static_cast<float>(step) / ARC_STEPS;
        return hinge + Vector2{std::sin(angle), -std::cos(angle)} * distance;
    };
    for (int i = 0; i < ARC_STEPS; ++i) plan.Add({hinge, at(i, length), at(i + 1, length)}, SWING);
    for (int i = 0; i < ARC_STEPS; ++i)
        plan.Add({at(i, length - ARC), at(i, length), at(i + 1, length), at(i + 1, length - ARC)}, LINE);
    plan.AddRectangle({hinge.x, hinge.y - length}, {hinge.x + LEAF, hinge.y}, LINE);
}

WallObjectPlaceHolderController& WallObjectPlaceHolderController::Make(engine::SceneObject& parent) {
    engine::SceneObject& symbol = engine::Scene::Create("PlanSymbol", &parent);
    symbol.SetLayer(engine::Layers::Index("TopView"));
    symbol.pose.SetLocalPose({}, {}, Vector3::One());
    auto material = engine::Shared<engine::Material>::Make("Unlit/Color");
    // The area that the door swings over is half transparent and needs blending to let the plan
    // show through.
    material->SetBlendMode(engine::BlendMode::Fade);
    symbol.Add<engine::MeshRenderer>(nullptr, std::move(material))
        .SetCastsShadows(engine::ShadowCasting::Off);
    // Added before the controller, whose OnEnabled and SetDimensions reach for it without asking
    // whether it is there.
    symbol.Add<engine::BoxCollider>();
    auto& controller = symbol.Add<WallObjectPlaceHolderController>();
    // Lifts the symbol to its height at once instead of at the parent's first move.
    controller.OnMoved();
    return controller;
}

// Also for an object that was parked while the view changed.
void WallObjectPlaceHolderController::OnEnabled() {
    const auto& camera = SceneCameraManager::mainCamera;
    const auto* manager = camera ? camera->Get<SceneCameraManager>() : nullptr;
    // Just the orbit view switches picking off. Without a camera or its manager the symbol can be
    // picked.
    SetPickable(!manager || manager->currentMode != manager->orbitController.get());
}

void WallObjectPlaceHolderController::SetDimensions(WallAssetTypes type, float length, float width) {
    const float along = length * WallEntity::FURNITURE_SCALE, across = width * WallEntity::FURNITURE_SCALE;
    PlanDrawing plan;
    Vector3 reach{along, OPENING_REACH, OPENING_REACH};
    if (type == WallAssetTypes::ventana) {
        DrawWindow(plan, along);
    } else if (type == WallAssetTypes::puerta) {
        DrawDoor(plan, along);
    } else {
        // Other things get no drawing, just a box that fingers can hit: 0.2 by 0.1 m grows to 0.35
        // by 0.35, while a length of 1.2 m stays.
        reach = {std::max(along, SMALLEST_REACH), OPENING_REACH, std::max(across, SMALLEST_REACH)};
    }
    Get<engine::MeshRenderer>()->SetMesh(plan.Finish());
    Get<engine::BoxCollider>()->SetBox({}, reach);
}

void WallObjectPlaceHolderController::SetPickable(bool pickable) {
    Get<engine::BoxCollider>()->SetEnabled(pickable);
}

void WallObjectPlaceHolderController::OnMoved() {
    Vector3 place = Pose().Position();
    const float height = WallBuildMode::buildHeight + WallBuildMode::GetVertexHeight() + ABOVE_WALLS;
    // Setting the position below reports a move again; this ends it there. The 2 mm of tolerance
    // keep rounding from starting another round.
    if (std::fabs(place.y - height) < ABOVE_WALLS / 10) return;  // also after its own move
    place.y = height;
    Pose().SetPosition(place);
}

}  // namespace app
