// Uses an application as a person does, by what it shows:
//     Robot user(application);
//     user.Type("E-mail", "demo@zelmora.local");
//     user.Tap("Entrar");
//     EXPECT_TRUE(user.Sees("Proyectos"));
#pragma once

#include <string>
#include <string_view>

#include "engine/math/vector.h"
#include "headless/application.h"

namespace engine {
class Control;
}

namespace headless {

// Controls are known by the name that assistive technology tells too. What isn't there, is switched off or
// lies behind something else can't be used: that throws, with the names of what can.
class Robot {
public:
    explicit Robot(Application& application) : application(application) {}

    engine::PointerEvent::Tool tool = engine::PointerEvent::Tool::Touch;  // what it points with
    bool isPageSlow = false;  // its frames are long: it hears of a whole tap or drag at once

    void Tap(std::string_view name);
    void TapAt(engine::Vector2 position);
    // Puts the text in place of what the field holds.
    void Type(std::string_view field, const std::string& text);
    void Choose(std::string_view list, std::string_view option);
    void PressKey(const std::string& code);               // "Escape"; "Enter" in a field hands its text in
    void Drag(engine::Vector2 from, engine::Vector2 to);  // in ten frames
    // Keeps a finger on something, such as a tile that is then carried into the scene.
    void Hold(engine::Vector2 position, double seconds);
    void MoveTo(engine::Vector2 position);
    void Release();

    bool Sees(std::string_view text) const;  // anywhere within a text or a field
    bool CanUse(std::string_view name) const;
    engine::Vector2 PlaceOf(std::string_view name);  // scrolls there if it has to

    void Frames(int count = 1) { application.Frames(count); }

private:
    engine::Control& Reach(std::string_view name);
    void Touch(engine::PointerEvent::Kind kind, engine::Vector2 position);
    void Use(const engine::Control& control, engine::ElementEvent::Kind kind, std::string text = {},
             float value = 0);

    Application& application;
    engine::Vector2 finger;
};

}  // namespace headless
