// For tests: an interface on a screen of 1000 x 600 units whose letters are all 10 wide, and hands to use it.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <algorithm>

#include "engine/host.h"
#include "engine/input/input.h"
#include "engine/test_device.h"
#include "engine/time/clock.h"
#include "engine/ui/build.h"
#include "engine/ui/interface.h"

namespace engine {

// GoogleTest finds these by argument-dependent lookup, so a failed expectation prints the numbers
// of a rect or a vector.
inline void PrintTo(const Rect& rect, std::ostream* out) {
    *out << rect.width << " x " << rect.height << " at " << rect.x << ", " << rect.y;
}
inline void PrintTo(Vector2 v, std::ostream* out) {
    *out << v.x << ", " << v.y;
}

class TestDisplay final : public Display {
public:
    Vector2 size{1000, 600};
    std::vector<uint32_t> words;  // of the last interface shown
    int shown = 0;

    ScreenShape Shape() override { return {size, {0, 0, size.x, size.y}, 1}; }
    void Draw(const CommandBuffer&) override {}
    void ShowInterface(const CommandBuffer& changes) override {
        words.assign(changes.Words().begin(), changes.Words().end());
        ++shown;
    }
    Picture Capture(const CommandBuffer&, int, int) override { return {}; }
    uint32_t BlockFormats() override { return 0; }
    Vector2 MeasureText(std::string_view text, const TextStyle& style, float width) override {
        const float length = 10 * static_cast<float>(text.size());
        // A width of zero or less means no wrapping. Otherwise only the length counts, not where
        // words end: 25 letters are 250 wide, so at a width of 100 and a line height of 20 they
        // take 3 lines and measure 100 x 60.
        if (width <= 0 || length <= width) return {length, style.lineHeight};
        return {width, std::ceil(length / width) * style.lineHeight};
    }
};

class InterfaceTest : public testing::Test {
protected:
    InterfaceTest() {
        Host::current = &host;
        Input::Reset();
        Interface::Reset();
        Frame::Reset(0);
    }
    // The scene ends while the host can still be reached, and the pointer is cleared before the
    // host it points to is destroyed with the members.
    ~InterfaceTest() override {
        Scene::End();
        Interface::Reset();
        Host::current = nullptr;
    }

    // Input is handled before the frame hooks, so an event given to Input shows its effects in the
    // same frame. The start hooks run a second time for what the input handlers created, before
    // the frame hooks reach it.
    void NextFrame() {
        Frame::Advance(now += 1.0 / 60);
        Input::Sample();
        Scene::RunStartHooks();
        Interface::HandleInput();
        Scene::RunStartHooks();
        Scene::RunFrameHooks();
        Scene::RunAfterFrameHooks();
        Interface::Show();
        Scene::RunDestruction();
    }

    void Mouse(PointerEvent::Kind kind, Vector2 position, int button = 0) {
        Input::Receive(PointerEvent{kind, PointerEvent::Tool::Mouse, 0, button, position});
        NextFrame();
    }
    void Press(Vector2 position) { Mouse(PointerEvent::Kind::Down, position); }
    void MoveTo(Vector2 position) { Mouse(PointerEvent::Kind::Move, position); }
    void Release(Vector2 position) { Mouse(PointerEvent::Kind::Up, position); }
    // Takes two frames, as Mouse runs one for each event: the press is handled before the release
    // arrives.
    void Click(Vector2 position) {
        Press(position);
        Release(position);
    }
    static Vector2 MiddleOf(const SceneObject& object) {
        return object.Get<RectTransform>()->OnScreen().Center();
    }

    TestDisplay display;
    TestDevice device;

private:
    // The interface asks nothing of the other services.
    template <class Service>
    static Service& Nobody() {
        alignas(16) static std::byte nothing[16];
        return reinterpret_cast<Service&>(nothing);
    }
    // Declared after the display and the device, which must exist when it is built from them.
    Host host{display, Nobody<Network>(), Nobody<Storage>(), device};
    double now = 0;
};

}  // namespace engine
