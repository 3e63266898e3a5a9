#include "app/home/plan/wall_object_place_holder_controller.h"

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/plan/plan_marks.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/shell/wall_entity.h"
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
static constexpr float TWO_LEAVES = 1.2f;  // from this width on
static constexpr Color OPENING{0.98f, 0.98f, 0.97f, 1}, GLASS{0.72f, 0.84f, 0.91f, 1}, SWING{1, 1, 1, 0.5f},
    LINE{0.12f, 0.16f, 0.22f, 1};

bool IsSliding(const ObjectJson& door) {
    return AnyContainsText(door.filters.subType, "corredera");
}

// Draws areas on the plan, later ones over earlier ones: x along the wall, y across it.
class PlanDrawing {
public:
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
    const float half = BuildMeasures::GetWidth() / 2;
    plan.AddRectangle({-length / 2, -half}, {length / 2, half}, OPENING);
    plan.AddRectangle({-length / 2, -half / 3}, {length / 2, half / 3}, GLASS);
}

// Its hinge is at one end of the opening; `way` leads along the wall to the other.
static void DrawLeaf(PlanDrawing& plan, Vector2 hinge, float way, float length) {
    const auto at = [&](int step, float distance) {
        const float angle = engine::PI / 2 * static_cast<float>(step) / ARC_STEPS;
        return hinge + Vector2{way * std::sin(angle), -std::cos(angle)} * distance;
    };
    for (int i = 0; i < ARC_STEPS; ++i) {
        // Seen from above, the other hand turns the other way.
        const int from = way > 0 ? i : i + 1, to = way > 0 ? i + 1 : i;
        plan.Add({hinge, at(from, length), at(to, length)}, SWING);
        plan.Add({at(from, length - ARC), at(from, length), at(to, length), at(to, length - ARC)}, LINE);
    }
    const float open = hinge.x + way * LEAF;
    plan.AddRectangle({std::min(hinge.x, open), hinge.y - length}, {std::max(hinge.x, open), hinge.y}, LINE);
}

// Half open, within the wall.
static void DrawSlidingDoor(PlanDrawing& plan, float length) {
    const float half = BuildMeasures::GetWidth() / 2;
    plan.AddRectangle({-length / 2, -half}, {length / 2, half}, OPENING);
    plan.AddRectangle({-length / 2, -LEAF / 2}, {0, LEAF / 2}, LINE);
}

// A door opens towards the room in front of it; a wide one in the middle.
static void DrawDoor(PlanDrawing& plan, float length) {
    const float half = BuildMeasures::GetWidth() / 2;
    plan.AddRectangle({-length / 2, -half}, {length / 2, half}, OPENING);
    if (length < TWO_LEAVES) return DrawLeaf(plan, {-length / 2, -half}, 1, length);
    DrawLeaf(plan, {-length / 2, -half}, 1, length / 2);
    DrawLeaf(plan, {length / 2, -half}, -1, length / 2);
}

WallObjectPlaceHolderController& WallObjectPlaceHolderController::Make(engine::SceneObject& parent) {
    engine::SceneObject& symbol = engine::Scene::Create("PlanSymbol", &parent);
    symbol.SetLayer(engine::Layers::Index("TopView"));
    symbol.pose.SetLocalPose({}, {}, Vector3::One());
    auto material = engine::Shared<engine::Material>::Make("Unlit/Color");
    material->SetBlendMode(engine::BlendMode::Fade);
    symbol.Add<engine::MeshRenderer>(nullptr, std::move(material))
        .SetCastsShadows(engine::ShadowCasting::Off);
    symbol.Add<engine::BoxCollider>();
    auto& controller = symbol.Add<WallObjectPlaceHolderController>();
    controller.OnMoved();
    return controller;
}

// Also for an object that was parked while the view changed.
void WallObjectPlaceHolderController::OnEnabled() {
    SetPickable(PlanMarks::Instance().ArePickable());
}

void WallObjectPlaceHolderController::SetDimensions(WallAssetTypes type, float length, float width,
                                                    bool isSliding) {
    const float along = length * WallEntity::FURNITURE_SCALE, across = width * WallEntity::FURNITURE_SCALE;
    PlanDrawing plan;
    Vector3 reach{along, OPENING_REACH, OPENING_REACH};
    if (type == WallAssetTypes::ventana) {
        DrawWindow(plan, along);
    } else if (type == WallAssetTypes::puerta) {
        isSliding ? DrawSlidingDoor(plan, along) : DrawDoor(plan, along);
    } else {
        reach = {std::max(along, SMALLEST_REACH), OPENING_REACH, std::max(across, SMALLEST_REACH)};
    }
    Get<engine::MeshRenderer>()->SetMesh(plan.Finish());
    Get<engine::BoxCollider>()->SetBox({}, reach);
}

void WallObjectPlaceHolderController::SetPickable(bool pickable) {
    Get<engine::BoxCollider>()->SetEnabled(pickable);
}

void WallObjectPlaceHolderController::OnMoved() {
    Vector3 place = Pose().Position();  // read each time: only a known pose tells of its next move
    if (rising_) return;
    place.y = BuildMeasures::buildHeight + BuildMeasures::GetVertexHeight() + ABOVE_WALLS;
    rising_ = true;
    Pose().SetPosition(place);
    rising_ = false;
}

}  // namespace app
