/*
 * Works out which part of the screen bars and panels leave free, and how a view must shift or
 * scale to suit it. CoversView components enter a shared list while they are enabled, and OnScreen
 * trims the screen by each of them. The other methods build on that rectangle: Axis and AroundAxis
 * place it relative to the point aimed at, and Cut, StepAside and Fit turn it into a matrix, an
 * offset and a plan view.
 */
#include "app/ui/free_view.h"

#include <algorithm>

#include "engine/ui/rect_transform.h"

namespace app {

using engine::Matrix4;
using engine::Rect;
using engine::Vector2;
using engine::Vector3;

// Of the screen's width and height. A phone's panel may cover nearly all of it: then it isn't made room for.
static constexpr float LEAST_SHARE = 0.2f;
static constexpr float ROOM_AROUND = 1;       // metres beside a home, where its lengths stand
static constexpr float SHARE_AROUND = 0.04f;  // of large ones

// Plain pointers, valid because each component takes itself out when it is disabled.
static std::vector<const CoversView*> shown;

void CoversView::OnEnabled() {
    shown.push_back(this);
}
void CoversView::OnDisabled() {
    std::erase(shown, this);
}

static Vector2 Screen() {
    return engine::Host::Current().display.Shape().size;
}

Rect FreeView::OnScreen() {
    const Vector2 screen = Screen();
    Vector2 min, max = screen;
    for (const CoversView* cover : shown) {
        const Rect bar = cover->Owner().Get<engine::RectTransform>()->OnScreen();
        switch (cover->from) {
            case ScreenEdge::Left:
                min.x = std::max(min.x, bar.Right());
                break;
            case ScreenEdge::Right:
                max.x = std::min(max.x, bar.Left() - cover->aside.x);
                break;
            case ScreenEdge::Bottom:
                min.y = std::max(min.y, bar.Top() - cover->aside.y);
                break;
            case ScreenEdge::Top:
                max.y = std::min(max.y, bar.Bottom());
                break;
        }
    }
    // On a screen 1000 wide, a panel that leaves 150 is below the 200 required, so the full width
    // counts as free. Each direction is judged by itself.
    if (max.x - min.x < screen.x * LEAST_SHARE) min.x = 0, max.x = screen.x;
    if (max.y - min.y < screen.y * LEAST_SHARE) min.y = 0, max.y = screen.y;
    return {min.x, min.y, max.x - min.x, max.y - min.y};
}

static bool isAimed = false;

void FreeView::SetAimed(bool atFreePart) {
    isAimed = atFreePart;
}

Vector2 FreeView::Axis() {
    return isAimed ? OnScreen().Center() : Screen() / 2;
}

Rect FreeView::AroundAxis() {
    const Rect free = OnScreen();
    const Vector2 shift = Axis() - Screen() / 2;
    // When aimed at the free part, its centre lands on the screen's centre, so StepAside gives
    // zero and Cut doesn't shift.
    return {free.x - shift.x, free.y - shift.y, free.width, free.height};
}

Matrix4 FreeView::Cut() {
    const Vector2 screen = Screen();
    const Rect free = AroundAxis();
    Matrix4 cut;
    // Stretches the free part to the whole clip range. With a width of 1000 and 200 to 1000 free,
    // unaimed, the scale is 1.25 and the shift -0.25: the free left edge, at -0.6, goes to -1.
    cut.m[0] = screen.x / free.width;
    cut.m[5] = screen.y / free.height;
    cut.m[12] = (screen.x - 2 * free.Center().x) / free.width;
    cut.m[13] = (screen.y - 2 * free.Center().y) / free.height;
    return cut;
}

Vector3 FreeView::StepAside(float seenHeight) {
    // seenHeight / Screen().y is the length that one pixel shows.
    const Vector2 way = (Screen() / 2 - AroundAxis().Center()) * (seenHeight / Screen().y);
    return {way.x, way.y, 0};
}

PlanView FreeView::Fit(const engine::Bounds& home, float leastSize, const Rect& free) {
    const Vector2 screen = Screen();
    Vector3 half = home.Size() / 2;
    // The share exceeds the fixed metre once half the longer side is over 25 metres.
    const float around = std::max(ROOM_AROUND, SHARE_AROUND * std::max(half.x, half.z));
    half += Vector3{around, 0, around};
    // Size is half the height seen on the full screen. With half sides of 6 and 5, margin
    // included, a screen of 1000 by 800 and 800 by 800 free, it is 6, or leastSize if larger.
    const float size = std::max({leastSize, half.x * screen.y / free.width, half.z * screen.y / free.height});
    const Vector2 aside = (screen / 2 - free.Center()) * (2 * size / screen.y);
    return {home.Center() + Vector3{aside.x, 0, aside.y}, size};
}

}  // namespace app
