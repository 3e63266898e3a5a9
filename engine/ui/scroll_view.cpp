/*
 * Moves the content within the window by its anchored position, which is the sole record of the
 * offset. Drags, the wheel, flings, Reveal and SetPosition all end in SetOffset, which clamps to
 * Room, updates the handle and raises onScroll. OnFrame looks for changes of size, which nothing
 * reports here, and carries on a fling with the speed that OnDrag has measured.
 */
#include "engine/ui/scroll_view.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "engine/time/clock.h"
#include "engine/ui/control.h"
#include "engine/ui/interface.h"

namespace engine {
namespace {

constexpr float WHEEL_TURN = 100;    // units
constexpr float SPEED_LEFT = 0.05f;  // of a fling, after a second
constexpr float REVEALED = 4;        // units around what is revealed, for the mark of the focus
constexpr float SHORTEST_HANDLE = 28;
constexpr float SLOWEST = 20;  // units a second; a slower fling has ended

Vector2 Clamp(Vector2 offset, Vector2 room) {
    return {std::clamp(offset.x, 0.0f, room.x), std::clamp(offset.y, 0.0f, room.y)};
}

}  // namespace

ScrollView& ScrollView::SetContent(RectTransform* newContent) {
    content = newContent;
    // Anchors and pivot share the upper left corner, so that the anchored position is the offset
    // itself, with x negated; Offset and SetOffset rely on this.
    newContent->SetAnchors({0, 1}, {0, 1}).SetPivot({0, 1}).SetAnchoredPosition({});
    return *this;
}

ScrollView& ScrollView::SetDirections(bool isHorizontal, bool isVertical) {
    horizontal = isHorizontal;
    vertical = isVertical;
    return *this;
}

Vector2 ScrollView::Room() const {
    if (!content) return {};
    const Vector2 more = content->Size() - Element().Size();
    return {horizontal ? std::max(more.x, 0.0f) : 0, vertical ? std::max(more.y, 0.0f) : 0};
}

Vector2 ScrollView::Offset() const {
    if (!content) return {};
    const Vector2 position = content->AnchoredPosition();
    return {-position.x, position.y};
}

void ScrollView::SetOffset(Vector2 offset) {
    if (!content) return;
    offset = Clamp(offset, Room());
    // Nothing is raised when the clamped offset is the present one, as when pushing on at an edge.
    if (offset == Offset()) return;
    content->SetAnchoredPosition({-offset.x, offset.y});
    ShowHandle();
    onScroll.Raise(Position());
}

Vector2 ScrollView::Position() const {
    const Vector2 room = Room(), offset = Offset();
    // The offset counts down from the top, the position up from the bottom: an offset of 100 in a
    // room of 400 gives 0.75.
    return {room.x > 0 ? offset.x / room.x : 1, room.y > 0 ? 1 - offset.y / room.y : 1};
}

void ScrollView::SetPosition(Vector2 position) {
    SetOffset(Vector2{position.x, 1 - position.y} * Room());
}

void ScrollView::Reveal(const RectTransform& element) {
    if (!content) return;
    revealed = element;
    MoveTo(element);
}

void ScrollView::MoveTo(const RectTransform& element) {
    const Rect window = Element().OnScreen(), wanted = element.OnScreen();
    const auto way = [](float low, float high, float from, float to) {
        low -= REVEALED;
        high += REVEALED;
        // What begins before the window, or is too large for it, is aligned at its start;
        // otherwise it moves just until the end fits. A window from 0 to 300 and an element from
        // 280 to 320 give 324 - 300 = 24.
        if (low < from || high - low > to - from) return low - from;
        return high > to ? high - to : 0;
    };
    const float right = way(wanted.Left(), wanted.Right(), window.Left(), window.Right());
    // Screen heights grow upward but offsets downward, so top and bottom are negated to serve as
    // low and high.
    const float down = way(-wanted.Top(), -wanted.Bottom(), -window.Top(), -window.Bottom());
    speed = {};
    SetOffset(Offset() + Vector2{right, down});
}

void ScrollView::KeepInSight() {
    if (revealed && revealed->Owner().IsActive()) MoveTo(*revealed);
    const Control* selected = Interface::Selected();
    // Comes second, so that the focus wins where both don't fit.
    if (selected && content && selected->Owner().IsBelow(content->Owner())) MoveTo(selected->Element());
}

ScrollView& ScrollView::SetHandle(RectTransform* newHandle) {
    handle = newHandle;
    ShowHandle();
    return *this;
}

void ScrollView::ShowHandle() {
    // Noted even without a handle, since OnFrame compares with it.
    shownRoom = Room();
    if (!handle || !content) return;
    const Vector2 whole = content->Size(), window = Element().Size(), position = Position();
    const bool upright = vertical;
    const float inSight = upright ? window.y : window.x, length = upright ? whole.y : whole.x;
    // A window of 200 on a content of 1000 gives 0.2; on 4000 it would be 0.05, but the shortest
    // handle raises it to 28 / 200 = 0.14.
    const float share = std::min(1.0f, std::max(SHORTEST_HANDLE / inSight, inSight / length));
    // The handle travels over what its own length leaves: at position 0.25 with a share of 0.2 it
    // begins 0.75 * 0.8 = 0.6 from the top.
    const float from = (upright ? 1 - position.y : position.x) * (1 - share);
    handle->Owner().SetActive(share < 1);
    if (upright) {
        handle->SetAnchors({handle->AnchorMin().x, 1 - from - share}, {handle->AnchorMax().x, 1 - from});
    } else {
        handle->SetAnchors({from, handle->AnchorMin().y}, {from + share, handle->AnchorMax().y});
    }
}

void ScrollView::OnFrame() {
    const Vector2 room = Room();
    if (!(room == shownRoom)) {  // the content has grown or shrunk
        SetOffset(Offset());
        // SetOffset returns early when the old offset still fits, yet the handle's length has
        // changed.
        ShowHandle();
    }
    const float height = Element().Size().y;
    if (height < std::exchange(shownHeight, height)) KeepInSight();
    if (dragged || speed == Vector2{}) return;
    const float passed = Frame::RealDelta();
    SetOffset(Offset() + speed * passed);
    // The power makes the fading independent of the frame rate: 1000 units a second become 50
    // after one second, and the fling ends after about 1.3.
    speed *= std::pow(SPEED_LEFT, passed);
    if (speed.Length() < SLOWEST) speed = {};
}

bool ScrollView::OnDragStart(const Pointer& pointer) {
    const Vector2 way = pointer.position - pointer.pressedAt, room = Room();
    // Only along the ways it can move: a row of tiles leaves upright drags to the list around it.
    dragged = std::fabs(way.y) >= std::fabs(way.x) ? room.y > 0 : room.x > 0;
    return OnDrag(pointer);
}

bool ScrollView::OnDrag(const Pointer& pointer) {
    if (!dragged) return false;
    // People have taken over, so a shrinking window no longer brings back what was revealed.
    revealed = nullptr;
    const Vector2 way{-pointer.movement.x, pointer.movement.y};
    SetOffset(Offset() + way);
    const float passed = std::max(Frame::RealDelta(), 0.001f);
    // Averaged with the speed so far, to even out single frames: from rest, two movements of 10
    // units in 0.02 seconds each give 250, then 375.
    speed = speed * 0.5f + way / passed * 0.5f;
    return true;
}

bool ScrollView::OnDragEnd(const Pointer&) {
    if (!dragged) return false;
    dragged = false;
    return true;
}

bool ScrollView::OnWheel(float turns) {
    if (Room() == Vector2{}) return false;
    speed = {};
    revealed = nullptr;
    const float way = -turns * WHEEL_TURN;
    SetOffset(Offset() + (vertical ? Vector2{0, way} : Vector2{way, 0}));
    return true;
}

}  // namespace engine
