/*
 * Plays a person's part: it finds a control by name, checks that a finger could get to it, and
 * sends the engine pointer, element and key events. Named actions go through Reach, which scrolls
 * if it has to or throws, while Sees and CanUse only look. Frames run after the events, so that
 * the next step meets a scene that has reacted; on a slow page they wait until the finger lifts.
 */
#include "headless/robot.h"

#include <fmt/format.h>

#include <algorithm>

#include "engine/object/scene.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/element_group.h"
#include "engine/ui/input_field.h"
#include "engine/ui/interface.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/toggle.h"

namespace headless {

using engine::Control;
using engine::ElementEvent;
using engine::PointerEvent;
using engine::RectTransform;
using engine::Scene;
using engine::Vector2;

// Only the middle counts: it must lie within each mask on the way up and within the root, and no
// group there may be wholly transparent. What lies in front isn't looked at.
static bool IsInSight(const RectTransform& element) {
    const Vector2 middle = element.OnScreen().Center();
    for (const RectTransform* around = &element; around; around = around->Parent()) {
        const auto* group = around->Owner().Get<engine::ElementGroup>();
        if (group && group->Opacity() == 0) return false;
        const bool cuts = around->IsMask() || !around->Parent();
        if (cuts && !around->IsAt(middle)) return false;
    }
    return true;
}

// The topmost element at the control's middle must belong to the control, so anything else lying
// over that point makes it unreachable.
static bool IsReachable(const Control& control) {
    const RectTransform* top = engine::Interface::ElementAt(control.Element().OnScreen().Center());
    return control.IsInteractable() && top && top->Owner().IsBelow(control.Owner());
}

// The first reachable control of that name wins. One that is interactable but out of sight is
// remembered and tried again after scrolling; one that is merely covered isn't, so it ends in the
// exception.
Control& Robot::Reach(std::string_view name) {
    Control* hidden = nullptr;
    std::string others;
    for (Control* control : Scene::FindAll<Control>()) {
        const std::string called = control->Name();
        if (called == name && IsReachable(*control)) return *control;
        if (called == name && control->IsInteractable() && !IsInSight(control->Element())) hidden = control;
        if (!called.empty() && IsReachable(*control)) others += fmt::format(" \"{}\"", called);
    }
    if (hidden) {
        // The focus brings what is scrolled away into sight; for what has it already, a hand does.
        Use(*hidden, ElementEvent::Kind::Focus);
        if (auto* list = hidden->Owner().GetAbove<engine::ScrollView>()) list->Reveal(hidden->Element());
        if (IsReachable(*hidden)) return *hidden;
    }
    throw std::runtime_error(fmt::format("\"{}\" can't be used. These can:{}", name, others));
}

// On a slow page Down and Move run no frame. Up then runs three, with the clock put forward by
// 0.15 s before each, so the engine has the whole gesture before the first of them.
void Robot::Touch(PointerEvent::Kind kind, Vector2 position) {
    finger = position;
    application.engine.Receive(PointerEvent{kind, tool, 1, 0, position});
    if (!isPageSlow) return Frames();
    if (kind != PointerEvent::Kind::Up) return;
    constexpr double SLOW_FRAME = 0.15;
    for (int i = 0; i < 3; ++i) {
        application.device.now += SLOW_FRAME;
        Frames();
    }
}

void Robot::Use(const Control& control, ElementEvent::Kind kind, std::string text, float value) {
    application.engine.Receive(ElementEvent{kind, control.Element().Number(), std::move(text), value});
    Frames();
}

void Robot::Tap(std::string_view name) {
    TapAt(PlaceOf(name));
}

void Robot::TapAt(Vector2 position) {
    Touch(PointerEvent::Kind::Down, position);
    Touch(PointerEvent::Kind::Up, position);
}

void Robot::Type(std::string_view field, const std::string& text) {
    Control& control = Reach(field);
    TapAt(control.Element().OnScreen().Center());
    Use(control, ElementEvent::Kind::Type, text);
}

void Robot::Choose(std::string_view list, std::string_view option) {
    Control& control = Reach(list);
    // Throws std::bad_cast when the control of that name isn't a dropdown.
    const auto& options = dynamic_cast<engine::Dropdown&>(control).Options();
    const auto found = std::find(options.begin(), options.end(), option);
    if (found == options.end())
        throw std::runtime_error(fmt::format("\"{}\" has no option \"{}\"", list, option));
    // The value is the option's index, so the third option sends 2. The list isn't opened for it.
    Use(control, ElementEvent::Kind::Choose, {}, static_cast<float>(found - options.begin()));
}

void Robot::PressKey(const std::string& code) {
    const Control* selected = engine::Interface::Selected();
    const bool isField = dynamic_cast<const engine::InputField*>(selected);
    const bool enters = selected && code == "Enter" && !dynamic_cast<const engine::Toggle*>(selected);
    // Tells the engine whether the interface takes the key itself: Tab, Enter on a selected
    // control other than a toggle, or any key but Escape while a field is selected.
    const bool isUsed = code == "Tab" || enters || (isField && code != "Escape");
    application.engine.Receive(engine::KeyEvent{code, true, isUsed});
    if (enters) Use(*selected, isField ? ElementEvent::Kind::Commit : ElementEvent::Kind::Press);
    if (code == "Tab" && selected && selected->Next()) Use(*selected->Next(), ElementEvent::Kind::Focus);
    application.engine.Receive(engine::KeyEvent{code, false, false});
    Frames(2);
}

void Robot::Drag(Vector2 from, Vector2 to) {
    constexpr int FRAMES = 10;
    Touch(PointerEvent::Kind::Down, from);
    // From 0 to 100 the finger stops at 10, 20 and so on up to 100, so Release lifts it at the end
    // of the way.
    for (int i = 1; i <= FRAMES; ++i) MoveTo(Vector2::Lerp(from, to, static_cast<float>(i) / FRAMES));
    Release();
}

void Robot::Hold(Vector2 position, double seconds) {
    Touch(PointerEvent::Kind::Down, position);
    application.Seconds(seconds);
}

void Robot::MoveTo(Vector2 position) {
    Touch(PointerEvent::Kind::Move, position);
}

void Robot::Release() {
    Touch(PointerEvent::Kind::Up, finger);
}

// The text must stand within a single label or field. One that is covered by something else still
// counts as seen.
bool Robot::Sees(std::string_view text) const {
    const auto shows = [text](const auto* part) {
        return part->Text().find(text) != std::string::npos && IsInSight(part->Element());
    };
    const auto labels = Scene::FindAll<engine::Label>();
    const auto fields = Scene::FindAll<engine::InputField>();
    return std::any_of(labels.begin(), labels.end(), shows) ||
           std::any_of(fields.begin(), fields.end(), shows);
}

// Doesn't scroll, so what Reach could still bring into sight counts as unusable here.
bool Robot::CanUse(std::string_view name) const {
    const auto controls = Scene::FindAll<Control>();
    return std::any_of(controls.begin(), controls.end(),
                       [name](const Control* one) { return one->Name() == name && IsReachable(*one); });
}

Vector2 Robot::PlaceOf(std::string_view name) {
    return Reach(name).Element().OnScreen().Center();
}

}  // namespace headless
