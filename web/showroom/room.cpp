/*
 * Builds the showroom's room from code: shell, furniture, a measuring line and a canvas standing
 * in the scene, lit by a sun and a lamp. `MakeRoom` sets up camera, light and reflections first
 * and then calls the helpers, which place everything in metres with the floor's top at height 0.
 * Afterwards two components work on the input of each frame: `OrbitView` moves the camera, and
 * `Selection` outlines what a short tap hits. Both pass over touches that belong to the interface.
 */
#include "engine/graphics/camera.h"
#include "engine/graphics/environment.h"
#include "engine/graphics/light.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/mesh_renderer.h"
#include "engine/graphics/outline.h"
#include "engine/graphics/reflection_probe.h"
#include "engine/graphics/scene_label.h"
#include "engine/input/input.h"
#include "engine/object/scene.h"
#include "engine/physics/box_collider.h"
#include "engine/physics/physics.h"
#include "engine/ui/build.h"
#include "web/showroom/showroom.h"
#include "web/showroom/slab.h"

namespace showroom {

using engine::Color;
using engine::Material;
using engine::Mesh;
using engine::MeshRenderer;
using engine::Scene;
using engine::SceneObject;
using engine::Shared;
using engine::Vector3;

namespace {

constexpr float WIDTH = 5, DEPTH = 4, HEIGHT = 2.7f, THICKNESS = 0.1f;

// Makes a new material at each call, so that a later change to one object's paint doesn't reach
// another. The hex text must be valid, because the result is used unchecked.
Shared<Material> Paint(const char* hex, float roughness = 0.9f) {
    auto material = Shared<Material>::Make();
    material->SetColor(*Color::FromHex(hex));
    material->SetNumber(roughness, "_Glossiness");
    return material;
}

// The position is relative to `parent` if there is one. The renderer is returned so that the
// caller can refine it, as the lamp's shade and the ball do.
MeshRenderer& Add(const char* name, Shared<Mesh> mesh, Shared<Material> material, Vector3 position,
                  SceneObject* parent = nullptr) {
    SceneObject& object = Scene::Create(name, parent);
    object.pose.SetLocalPosition(position);
    return object.Add<MeshRenderer>(std::move(mesh), std::move(material));
}

MeshRenderer& AddBox(const char* name, Vector3 size, const char* color, Vector3 position,
                     SceneObject* parent = nullptr) {
    return Add(name, Mesh::Box(size), Paint(color), position, parent);
}

// Turns the view around the room by dragging beside everything, and comes nearer with wheel and pinch.
class OrbitView : public engine::Component {
public:
    float yaw = 28, pitch = 24, distance = 11.5f;

    void OnCreated() override { Place(); }
    void OnFrame() override {
        // Set each frame, before the early return below, so that the view follows a resized window
        // even when nobody touches it.
        Get<engine::Camera>()->SetViewport(RoomBesideControls());
        const float pinch = engine::Input::Pinch();
        const auto touches = engine::Input::Touches();
        // Two fingers pinch and don't turn, and a drag that is on the interface leaves the view
        // alone.
        const bool drags = touches.size() == 1 && !touches[0].onInterface && touches[0].movement.Length() > 0;
        if (!drags && pinch == 1) return;
        if (drags) {
            // A movement of 100 turns the view by 30 degrees. The pitch stays between 2 and 85,
            // which keeps the camera above the floor and short of looking straight down.
            yaw += touches[0].movement.x * 0.3f;
            pitch = std::clamp(pitch - touches[0].movement.y * 0.3f, 2.0f, 85.0f);
        }
        // A pinch of 1 means no change and 2 halves the distance, from 11.5 to 5.75. The limits
        // keep the camera from reaching the centre or getting lost far away.
        distance = std::clamp(distance / pinch, 3.0f, 20.0f);
        Place();
    }

private:
    // Steps back from a point 1 m above the middle of the floor, against the direction of view, so
    // that this point stays in the centre. With yaw and pitch at 0 and a distance of 10 the camera
    // is at {0, 1, -10}.
    void Place() {
        const auto rotation = engine::Quaternion::Euler(pitch, yaw, 0);
        Pose().SetLocalPose(Vector3{0, 1, 0} - rotation * Vector3::Forward() * distance, rotation,
                            Vector3::One());
    }
};

// Outlines what is clicked in the scene.
class Selection : public engine::Component {
public:
    engine::Ref<SceneObject> selected;

    void OnFrame() override {
        for (const engine::Touch& touch : engine::Input::Touches()) {
            // A touch that ends less than 5 from where it began is a tap. Anything longer was
            // meant to turn the view and must not change the selection.
            const bool isTap = touch.phase == engine::Touch::Phase::Ended && !touch.onInterface &&
                               engine::Vector2::Distance(touch.beganAt, touch.position) < 5;
            if (!isTap) continue;
            const auto hit =
                engine::Physics::Raycast(engine::Camera::Main()->ScreenPointToRay(touch.position));
            // A tap that hits nothing clears the selection. The ray finds colliders, which of the
            // furniture only the chairs are given.
            Select(hit ? hit->object : nullptr);
        }
    }
    // Takes the outline from the old object before the new one gets its own, so at most one is
    // outlined. Null just clears.
    void Select(SceneObject* object) {
        if (selected) Scene::Destroy(selected->Get<engine::Outline>());
        selected = object;
        if (object) object->Add<engine::Outline>();
    }
};

void MakeShell() {
    const float x = WIDTH / 2, z = DEPTH / 2;
    const auto wall = Paint("F2EFE8");
    // All outlines here, holes included, run clockwise as seen from the side the normal points to.
    // `Slab` relies on this to turn the rims the right way. The thickness goes away from the
    // normal, so the inside measures stay exactly 5 by 4 by 2.7.
    const Outline floor = {{-x, 0, -z}, {-x, 0, z}, {x, 0, z}, {x, 0, -z}};
    const Outline well = {{1.4f, 0, -1.6f}, {1.4f, 0, -0.9f}, {2.1f, 0, -0.9f}, {2.1f, 0, -1.6f}};
    Add("Floor", Slab(floor, {well}, Vector3::Up(), THICKNESS), Paint("C9A77C", 0.5f), {});

    const Outline back = {{-x, 0, z}, {-x, HEIGHT, z}, {x, HEIGHT, z}, {x, 0, z}};
    const Outline window = {{-1, 0.9f, z}, {-1, 2.2f, z}, {1, 2.2f, z}, {1, 0.9f, z}};
    Add("Wall with window", Slab(back, {window}, Vector3::Back(), THICKNESS), wall, {});
    const Outline left = {{-x, 0, -z}, {-x, HEIGHT, -z}, {-x, HEIGHT, z}, {-x, 0, z}};
    Add("Wall", Slab(left, {}, Vector3::Right(), THICKNESS), wall, {});
}

SceneObject& MakeChair(Vector3 position) {
    SceneObject& chair = Scene::Create("Chair");
    chair.pose.SetLocalPosition(position);
    // The parts are children of the chair and placed relative to it, so it can be moved, copied
    // and mirrored as one.
    AddBox("Seat", {0.46f, 0.05f, 0.44f}, "2F4763", {0, 0.45f, 0}, &chair);
    AddBox("Back", {0.46f, 0.42f, 0.04f}, "2F4763", {0, 0.72f, 0.2f}, &chair);
    // One armrest shows which side is which when the chair is mirrored.
    AddBox("Armrest", {0.05f, 0.05f, 0.4f}, "B5794A", {0.25f, 0.66f, 0}, &chair);
    for (const float x : {-0.2f, 0.2f}) {
        // The legs reach from 0 to 0.43 and the seat begins at 0.425, so they overlap slightly and
        // no gap shows.
        for (const float z : {-0.18f, 0.18f})
            AddBox("Leg", {0.04f, 0.43f, 0.04f}, "B5794A", {x, 0.215f, z}, &chair);
    }
    // One box around all the parts: it reaches from 0 to 0.94, just over the back's top at 0.93,
    // and its half width of 0.275 ends with the armrest.
    chair.Add<engine::BoxCollider>(Vector3{0, 0.47f, 0.02f}, Vector3{0.55f, 0.94f, 0.48f});
    return chair;
}

void MakeFurniture(Selection& selection) {
    SceneObject& chair = MakeChair({-0.7f, 0, 0.2f});
    // Copied before the selection below, or the copy would take the outline with it.
    SceneObject& mirrored = Scene::Copy(chair);
    mirrored.name = "Mirrored chair";
    mirrored.pose.SetLocalPose({0.5f, 0, 0.2f}, {}, {-1, 1, 1});
    selection.Select(&chair);

    SceneObject& lamp = Scene::Create("Lamp");
    lamp.pose.SetLocalPosition({-2, 0, 1.4f});
    Add("Foot", Mesh::Cylinder(0.16f, 0.03f), Paint("2B3038"), {0, 0.015f, 0}, &lamp);
    Add("Pole", Mesh::Cylinder(0.015f, 1.5f), Paint("2B3038"), {0, 0.75f, 0}, &lamp);
    auto shade = Paint("F6E7C8");
    shade->SetColor({0.5f, 0.4f, 0.25f, 1}, "_EmissionColor");
    shade->SetKeyword("_EMISSION", true);
    // The bulb sits at the same height inside the shade, which would hold back its light if it
    // cast shadows.
    Add("Shade", Mesh::Cylinder(0.2f, 0.28f), shade, {0, 1.6f, 0}, &lamp)
        .SetCastsShadows(engine::ShadowCasting::Off);
    SceneObject& bulb = Scene::Create("Bulb", &lamp);
    bulb.pose.SetLocalPosition({0, 1.6f, 0});
    auto& light = bulb.Add<engine::Light>(engine::LightKind::Point);
    light.SetIntensity(0.4f);
    light.SetKelvin(3000);
    light.SetRange(5);

    // Its radius is also its height, so it rests on the floor. Being metallic, it shows what the
    // reflection probe catches.
    Add("Ball", Mesh::Sphere(0.25f), Paint("E8E8E8", 0.05f), {1.6f, 0.25f, 0.9f})
        .SharedMaterial()
        ->SetNumber(1, "_Metallic");
}

void MakeMeasure() {
    // Lies 0.3 in front of the open edge of the floor, at z = -2.3.
    const float z = -DEPTH / 2 - 0.3f;
    const Color blue = *Color::FromHex("1463E6");
    const auto addLine = [&](Vector3 from, Vector3 to) {
        auto& line = Scene::Make<engine::LineRenderer>("Measure");
        line.SetPoints({from, to});
        line.SetWidth(0.02f);
        line.SetColor(blue);
    };
    addLine({-WIDTH / 2, 0.02f, z}, {WIDTH / 2, 0.02f, z});
    // A short stroke across each end of the line, 0.2 long.
    for (const float x : {-WIDTH / 2, WIDTH / 2}) addLine({x, 0.02f, z - 0.1f}, {x, 0.02f, z + 0.1f});
    auto& length = Scene::Make<engine::SceneLabel>("Length");
    // Fixed text, to be changed along with `WIDTH`.
    length.SetText("5,00 m");
    length.SetColor(blue);
    length.Pose().SetLocalPose({0, 0.02f, z - 0.2f}, engine::Quaternion::Euler(90, 0, 0), Vector3::One());
}

// A canvas that stands in the scene: a press on it reaches neither the room nor the view behind it.
void MakeSceneCanvas() {
    using namespace engine::build;
    SceneObject& canvas = engine::Canvas::MakeInScene("Board", {220, 96}, 0.006f);
    // Stands 2 cm in front of the wall's inner face, so that the two surfaces don't fight for the
    // same depth.
    canvas.pose.SetPosition({1.7f, 1.7f, DEPTH / 2 - 0.02f});
    Piece board = Column(canvas).Stretch().Padding(12).Gap(8).Box(Color::White(), engine::Theme::Floating());
    const engine::Ref<engine::Label> count = Text(board, "Sin pulsaciones", engine::type::Strong);
    engine::Button& button =
        TextButton(board, "Pulsar", engine::Theme::Current().Scene()).Get<engine::Button>();
    // The count lives in the handler itself, hence `mutable`. It is raised before it is shown, so
    // the first press reads 1.
    button.onClick.Add(count.Get(), [count, presses = 0]() mutable {
        count->SetText("Pulsaciones: " + std::to_string(++presses));
    });
}

}  // namespace

void MakeRoom() {
    auto& camera = Scene::Make<engine::Camera>("Camera");
    camera.SetFieldOfView(40);
    camera.SetBackground(Color::FromHex("E9EBEE"));
    camera.Owner().Add<OrbitView>();
    auto& sun = Scene::Create("Sun").Add<engine::Light>(engine::LightKind::Sun);
    sun.SetIntensity(30);
    sun.SetColor({1, 0.96f, 0.9f});
    sun.Pose().SetEulerAngles({46, -28, 0});  // over the open side
    engine::Environment::SetExposure(0.21f);
    auto& probe = Scene::Make<engine::ReflectionProbe>("Probe");
    probe.Pose().SetPosition({0, HEIGHT / 2, 0});
    // With half the thickness added on each side, the box ends in the middle of the walls at z =
    // 2.05, so their inner faces at z = 2 are within it.
    probe.SetSize({WIDTH + THICKNESS, HEIGHT + THICKNESS, DEPTH + THICKNESS});

    MakeShell();
    MakeFurniture(Scene::Make<Selection>("Selection"));
    MakeMeasure();
    MakeSceneCanvas();
}

}  // namespace showroom
