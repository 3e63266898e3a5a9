// Shows a part of something larger, moved by drags, by the wheel, by keyboard focus and by code. What has the
// focus and what was revealed last stay in sight when the window shrinks, such as above a phone's keyboard.
#pragma once

#include "engine/time/event.h"
#include "engine/ui/element_part.h"
#include "engine/ui/pointer.h"

namespace engine {

// Its element is the window; `content` is a child that may be larger.
class ScrollView final : public ElementPart, public PointerHandler {
public:
    RectTransform* Content() const { return content.Get(); }
    ScrollView& SetContent(RectTransform* newContent);
    ScrollView& SetDirections(bool isHorizontal, bool isVertical);

    // 0 is left and bottom, 1 right and top; 1 where everything fits.
    Vector2 Position() const;
    void SetPosition(Vector2 position);
    // In units, from the upper left corner.
    Vector2 Offset() const;
    void SetOffset(Vector2 offset);
    void Reveal(const RectTransform& element);  // moves just as far as needed
    // A thin bar's handle, which shows the part in sight within its parent; hidden where everything fits.
    ScrollView& SetHandle(RectTransform* newHandle);

    Event<Vector2> onScroll;  // the new Position()

    void Stop() { speed = {}; }  // what a fling has left

    void OnFrame() override;
    bool OnDragStart(const Pointer&) override;
    bool OnDrag(const Pointer& pointer) override;
    bool OnDragEnd(const Pointer&) override;

private:
    friend class PointerTracker;
    bool TakesPointer() const override { return true; }
    bool OnWheel(float turns);  // false: everything fits
    Vector2 Room() const;       // how far it can move
    void ShowHandle();
    void MoveTo(const RectTransform& element);
    void KeepInSight();

    Ref<RectTransform> content, handle;
    Ref<const RectTransform> revealed;  // until people scroll away from it
    bool horizontal = false, vertical = true;
    Vector2 speed;  // units a second, after the finger has left
    bool dragged = false;
    Vector2 shownRoom;
    float shownHeight = 0;
};

}  // namespace engine
