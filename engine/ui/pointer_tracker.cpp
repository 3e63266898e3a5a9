/*
 * Follows each touch from its beginning to its end and passes it on as moments to the handlers of
 * the elements. Follow first goes through the touches, where a Press links a touch to the element
 * it began on, and then sees to pinching, hovering and the wheel. A moment starts at one element
 * and goes outwards through Offer until a handler uses it. Handlers may destroy elements or let go
 * of a touch, so elements that outlast a call are held by Refs, which are checked again
 * afterwards.
 */
#include "engine/ui/pointer_tracker.h"

#include <algorithm>

#include "engine/time/log.h"
#include "engine/ui/input_field.h"
#include "engine/ui/interface.h"
#include "engine/ui/scroll_view.h"

namespace engine {
namespace {

using Moment = bool (PointerHandler::*)(const Pointer&);

// Calls all handlers on an element. They may change or destroy anything.
template <class Call>
void TellHandlers(const Ref<RectTransform>& element, const Call& call) {
    // The object is held by a Ref and its components are counted anew on each turn, since a
    // handler may destroy the object or change the list. An empty element is told nothing.
    const Ref<SceneObject> object = element ? &element->Owner() : nullptr;
    for (size_t i = 0; object && i < object->Components().size(); ++i) {
        Component& component = *object->Components()[i];
        auto* handler = dynamic_cast<PointerHandler*>(&component);
        if (handler && component.IsActive()) Guarded("Pointer", [&] { call(*handler); });
    }
}

// A mouse selects its text by dragging, and has the keyboard at once. Fingers scroll from it like from
// anywhere else: it is theirs once they have tapped it, which opens a phone's keyboard.
InputField* FieldOfFinger(const RectTransform& element) {
    return Input::IsByMouse() ? nullptr : element.Owner().Get<InputField>();
}

// Looks at the element's own control only; an element without one takes input.
bool TakesInput(const RectTransform& element) {
    const auto* control = element.Owner().Get<Control>();
    return !control || control->IsInteractable();
}

// Offers a moment to the element and to those around it until one uses it, which is the answer.
RectTransform* Offer(RectTransform* element, Moment moment, const Pointer& pointer) {
    // Pinching counts as a drag here, so it too passes over text fields under fingers and over
    // controls that are switched off.
    const bool isDrag = moment == &PointerHandler::OnDragStart || moment == &PointerHandler::OnDrag ||
                        moment == &PointerHandler::OnDragEnd || moment == &PointerHandler::OnPinch;
    for (Ref<RectTransform> here = element; here; here = here->Parent()) {
        bool used = false;
        if (isDrag && FieldOfFinger(*here)) continue;
        if (TakesInput(*here)) {
            // All handlers on the element hear the moment, even after one has used it. Only then
            // is it decided whether it goes further out.
            TellHandlers(here, [&](PointerHandler& handler) { used |= (handler.*moment)(pointer); });
        } else {
            // A control that is switched off swallows all but the drags that scroll what is around it.
            used = !isDrag;
        }
        // If a handler has destroyed the element, there is no way to its parent any more, so the
        // offer ends with null.
        if (used || !here) return here.Get();
    }
    return nullptr;
}

}  // namespace

void PointerTracker::Follow() {
    for (Touch& touch : Input::touches) {
        if (touch.phase == Touch::Phase::Began) Begin(touch);
        const auto press = std::find_if(presses.begin(), presses.end(),
                                        [&touch](const Press& one) { return one.touch == touch.id; });
        // A touch has no press if it began beside all elements or came from the right button.
        if (press == presses.end()) continue;
        Move(*press, touch);
        if (!touch.IsOver()) continue;
        // The press is copied and taken off the list before the handlers hear of the end, so a
        // LetGo from one of them no longer meets it.
        const Press ended = *press;
        presses.erase(press);
        End(ended, touch);
    }
    Pinch();
    Hover();
    Scroll();
}

bool PointerTracker::IsSecondOfDoubleClick(const Touch& touch) const {
    constexpr double SECONDS = 0.4;
    constexpr float TREMBLE = 8;
    // A second touch 0.3 seconds later and {3, 4} away is 5 units off and counts. One 0.5 seconds
    // later doesn't.
    return lastOnInterface && touch.beganTime - lastOnInterface->beganTime < SECONDS &&
           Vector2::Distance(touch.position, lastOnInterface->beganAt) < TREMBLE;
}

void PointerTracker::Begin(Touch& touch) {
    RectTransform* hit = Interface::ElementAt(touch.position);
    // The first may have closed what it was meant for.
    touch.onInterface = hit || IsSecondOfDoubleClick(touch);
    // Set after the check above, which needs the touch before this one. Touches that hit nothing
    // aren't kept, so they don't extend the time.
    if (hit) lastOnInterface = touch;
    if (touch.fromRightButton) return;

    Control* control = hit ? hit->Owner().GetAbove<Control>() : nullptr;
    const bool isInteractable = control && control->IsInteractable();
    // A finger on a usable text field changes no selection yet; End selects the field if this
    // becomes a tap. Anything else selects its control at once, or clears the selection if there
    // is none to use.
    if (!isInteractable || !FieldOfFinger(control->Element()))
        Interface::Select(isInteractable ? control : nullptr);
    if (!hit) return;

    for (const SceneObject* above = &hit->Owner(); above; above = above->Parent()) {
        if (auto* scroll = above->Get<ScrollView>()) scroll->Stop();
    }
    Press press{touch.id, hit, nullptr};
    press.held =
        Offer(hit, &PointerHandler::OnPointerDown, {touch.id, touch.position, {}, touch.beganAt, hit});
    // Only the element that used the press is asked. With 0 the first movement away from the start
    // begins a drag.
    TellHandlers(press.held, [&press](const PointerHandler& handler) {
        if (handler.DragsAtOnce()) press.tremble = 0;
    });
    presses.push_back(press);
}

void PointerTracker::Move(Press& press, const Touch& touch) {
    if (touch.movement == Vector2{} || !press.on) return;
    const Pointer pointer{touch.id, touch.position, touch.movement, touch.beganAt,
                          Interface::ElementAt(touch.position)};
    const bool starts = !press.dragging;
    // Measured in a straight line from the start, not along the way: {5, 5} is 7.1 units and no
    // drag yet, {6, 6} is 8.5 and begins one. Once it has begun, coming back doesn't end it.
    if (starts && (touch.position - touch.beganAt).Length() <= press.tremble) return;
    press.dragging = true;
    const RectTransform* user =
        Offer(press.on.Get(), starts ? &PointerHandler::OnDragStart : &PointerHandler::OnDrag, pointer);
    // A drag that nobody uses leaves dragUsed false, so lifting the finger can still be a click.
    if (!user) return;
    press.dragUsed = true;
    // What is being scrolled isn't being pressed.
    Control* control = press.held ? press.held->Owner().Get<Control>() : nullptr;
    // If a list takes the drag that began on a button in it, the button is released. A control
    // that uses the drag itself stays pressed.
    if (control && press.held != user) control->Release();
}

void PointerTracker::End(const Press& press, const Touch& touch) {
    RectTransform* over = Interface::ElementAt(touch.position);
    const Pointer pointer{touch.id, touch.position, touch.movement, touch.beganAt, over};
    TellHandlers(press.held, [&](PointerHandler& handler) { handler.OnPointerUp(pointer); });

    if (!press.dragUsed && touch.phase == Touch::Phase::Ended && over) {
        // The click goes to an element around both ends of the press. Pressed on a button's icon
        // and lifted over its text, it starts at the button.
        RectTransform* clicked = press.on.Get();
        while (clicked && !over->Owner().IsBelow(clicked->Owner())) clicked = clicked->Parent();
        const RectTransform* user = Offer(clicked, &PointerHandler::OnPointerClick, pointer);
        InputField* field = user ? FieldOfFinger(*user) : nullptr;
        if (field && field->IsInteractable()) field->Select();
    }
    // Whoever could hear of the start of a drag hears of its end, used or not. If the element is
    // gone or let go, Offer gets null and does nothing.
    if (press.dragging) Offer(press.on.Get(), &PointerHandler::OnDragEnd, pointer);
}

// The element may be in the middle of a moment of that press.
void PointerTracker::LetGo(int id) {
    for (Touch& touch : Input::touches) {
        if (touch.id == id) touch.onInterface = false;
    }
    for (Press& press : presses) {
        if (press.touch != id) continue;
        if (Control* control = press.held ? press.held->Owner().Get<Control>() : nullptr) control->Release();
        // The press is emptied but stays in the list, because Follow may be holding its place
        // there. Move and End find nothing to tell, and Follow removes it when the touch ends.
        press.on = press.held = {};
    }
}

void PointerTracker::Pinch() {
    const auto& touches = Input::touches;
    // Both fingers must have begun on the interface; with one of them on the scene there is only
    // one press.
    if (presses.size() != 2 || touches.size() != 2 || !presses[0].on) return;
    const Vector2 middle = (touches[0].position + touches[1].position) / 2;
    // Fingers that move by 5 in opposite directions cancel out and only pinch. If one moves by 4
    // and the other rests, the middle moves by 2.
    const Vector2 movement = (touches[0].movement + touches[1].movement) / 2;
    if (movement == Vector2{} && Input::Pinch() == 1) return;
    Offer(presses[0].on.Get(), &PointerHandler::OnPinch,
          {.touch = touches[0].id, .position = middle, .movement = movement, .pinch = Input::Pinch()});
}

void PointerTracker::Hover() {
    const auto at = Input::HoverPosition();
    // A resting pointer is looked at again only after ElementsChanged.
    if (hoverKnown && at == hoveredAt) return;
    hoverKnown = true;
    hoveredAt = at;

    RectTransform* top = at ? Interface::ElementAt(*at) : nullptr;
    if (under.empty() ? !top : under.front() == top) return;
    const auto before = std::exchange(under, {});
    for (RectTransform* element = top; element; element = element->Parent()) under.emplace_back(element);

    const Pointer pointer{0, at.value_or(Vector2{}), {}, {}, top};
    const auto isIn = [](const auto& list, const Ref<RectTransform>& one) {
        return std::find(list.begin(), list.end(), one) != list.end();
    };
    // The loops walk a copy, so they don't depend on what handlers cause to happen to the member.
    const auto now = under;
    for (const auto& element : before) {
        // Elements in both lists hear nothing: between two buttons of a panel, the panel is
        // neither left nor entered. Leaving is told from the inside out, entering from the outside
        // in. Only entering asks whether the element takes input, so one switched off meanwhile
        // still hears that the pointer has left.
        if (!element || isIn(now, element)) continue;
        TellHandlers(element, [&](PointerHandler& handler) { handler.OnPointerExit(pointer); });
    }
    for (size_t i = now.size(); i-- > 0;) {
        if (!now[i] || isIn(before, now[i]) || !TakesInput(*now[i])) continue;
        TellHandlers(now[i], [&](PointerHandler& handler) { handler.OnPointerEnter(pointer); });
    }
}

void PointerTracker::Scroll() {
    if (Input::wheel == 0 && Input::wheelPinch == 1) return;
    RectTransform* element = Interface::ElementAt(Input::wheelAt);
    if (!element) return;
    // Taken only when an element is there; over the scene the values stay in Input. Setting them
    // back keeps the same turn from being used twice.
    const float turns = std::exchange(Input::wheel, 0), pinch = std::exchange(Input::wheelPinch, 1);
    for (const SceneObject* above = &element->Owner(); above; above = above->Parent()) {
        auto* scroll = above->Get<ScrollView>();
        if (scroll && scroll->OnWheel(turns)) return;
    }
    // Reached when no scroll view around the element has used the wheel.
    Offer(element, &PointerHandler::OnPinch, {.position = Input::wheelAt, .pinch = pinch});
}

}  // namespace engine
