/*
 * Shows a floor plan as a sprite lying flat over the home, on the layer of the top view. Two
 * optional plans hold the state: the one on show, and the last one that was given a scale. The
 * editing methods change these and then call Lay, which carries the result over to the sprite, so
 * a new method that changes either must do the same. OnCreated has to come first, as it makes the
 * renderer.
 */
#include "app/view/floor_plan_canvas.h"

#include <algorithm>

#include "app/home/world_manager.h"
#include "app/ui/events/camera_events.h"
#include "engine/graphics/sprite_renderer.h"

namespace app {

using engine::Vector2;

static constexpr Vector2 ROOM{900, 750};      // that a new picture fits into, in its units
static constexpr float ABOVE_EVERYTHING = 5;  // metres
static constexpr float ABOVE_FLOORS = 0.02f;
static constexpr float SEE_THROUGH = 0.7f;

void FloorPlanCanvas::OnCreated() {
    Owner().SetLayer(engine::Layers::Index("TopView"));
    canvas = Owner().Add<engine::SpriteRenderer>();
    canvas->SetEnabled(false);
}

// --- The picture ---

void FloorPlanCanvas::Import(engine::Shared<engine::Texture> picture) {
    picture->SetRepeats(false);
    auto sprite = engine::Shared<engine::Sprite>::Make(std::move(picture));
    // The larger ratio wins, so that both sides fit: 1800 by 750 pixels give max(2, 1) = 2 pixels
    // for a unit, thus 900 by 375 units, or 9 by 3.75 metres at the initial scale.
    sprite->pixelsPerUnit = std::max(sprite->area.width / ROOM.x, sprite->area.height / ROOM.y);
    shown = Plan{std::move(sprite), WorldManager::Instance()->GetRoomCenter()};
    Lay();
}

void FloorPlanCanvas::Turn() {
    if (!shown) return;
    shown->turn = std::fmod(shown->turn + 90, 360.0f);
    Lay();
}

void FloorPlanCanvas::Scale(float factor) {
    if (!shown) return;
    shown->scale *= factor;
    scaled = shown;
    Lay();
}

void FloorPlanCanvas::GoBack() {
    // Without a scaled plan this hides the canvas. Turns made since the last Scale are lost,
    // because only Scale copies them.
    shown = scaled;
    Lay();
}

void FloorPlanCanvas::Clear() {
    shown = scaled = {};
    Lay();
}

void FloorPlanCanvas::ClearPlane() {
    if (!HasPicture()) return;
    Clear();
    UIEvents::Trigger_ShowHidePlaneHiderToggle(false);
}

void FloorPlanCanvas::Lay() {
    canvas->SetEnabled(HasPicture());
    canvas->SetSprite(shown ? shown->picture : nullptr);
    if (!shown) return;
    // Import makes a new sprite, so an older scaled plan doesn't count for it.
    const bool hasScale = scaled && scaled->picture == shown->picture;
    const engine::Vector3 place{shown->place.x, hasScale ? ABOVE_FLOORS : ABOVE_EVERYTHING, shown->place.z};
    canvas->SetOrder(hasScale ? 0 : 100);  // what people hold of the home is drawn after the former
    Pose().SetPosition(place);
    Pose().SetEulerAngles({90, shown->turn, 0});
    Pose().SetLocalScale(engine::Vector3::One() * shown->scale);
}

// --- How it is seen ---

bool FloorPlanCanvas::IsVisible() const {
    return canvas->IsEnabled();
}

void FloorPlanCanvas::SetVisible(bool isVisible) {
    canvas->SetEnabled(isVisible && HasPicture());
}

void FloorPlanCanvas::SetSolid(bool isSolid) {
    canvas->SetColor(engine::Color::White().WithAlpha(isSolid ? 1 : SEE_THROUGH));
}

engine::Bounds FloorPlanCanvas::GetBounds() const {
    return canvas->WorldBounds();
}

}  // namespace app
