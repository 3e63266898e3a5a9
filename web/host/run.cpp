/*
 * Connects the engine to the page and lets the page drive it. Run sets the engine's hooks, builds
 * the one Page object and calls `start`. After that, control comes from outside: the page calls
 * the exported functions for frames, input, and pieces and ends of requests. Most of them use the
 * Page object, so none of those may be called before Run has made it.
 */
#include "web/host/run.h"

#include <emscripten.h>
#include <emscripten/console.h>

#include <memory>

#include "engine/engine.h"
#include "engine/graphics/shown_picture.h"
#include "engine/input/input.h"
#include "engine/letters.h"
#include "engine/time/clock.h"
#include "engine/time/log.h"
#include "engine/time/tween.h"
#include "engine/ui/interface.h"
#include "engine/voice.h"
#include "web/host/border.h"
#include "web/host/device.h"
#include "web/host/display.h"
#include "web/host/network.h"
#include "web/host/packer.h"
#include "web/host/storage.h"
#include "web/host/visit.h"

EM_JS(void, PageAddLetters, (const char* file, int weight),
      { Module.page.addLetters(UTF8ToString(file), weight); })
EM_JS(bool, PagePrefersLessMotion, (), { return Module.page.prefersLessMotion(); })
EM_JS(void, PageSay, (const char* text), { Module.page.say(UTF8ToString(text)); })
EM_JS(bool, PageIsPictureDue, (), { return Module.page.isPictureDue(); })
EM_JS(void, PageSetLanguage, (const char* code), { Module.page.setLanguage(UTF8ToString(code)); })

namespace web {

// The order matters: members are made from top to bottom and destroyed in reverse. The network
// comes before the three that are given it, and the engine last, since its host refers to four of
// the others.
struct Page {
    Display display;
    Network network;
    Storage storage;
    Device device{network};
    Visit visit{network};
    Packer packer{network};
    engine::Engine engine{engine::Host{display, network, storage, device}};
};

// Global because the exported functions are plain C functions with no object to work on.
static std::unique_ptr<Page> page;

static void WriteToConsole(engine::LogLevel level, std::string_view text) {
    // The console functions need a closing zero, which a string_view does not promise.
    const std::string line(text);
    switch (level) {
        case engine::LogLevel::Info:
            return emscripten_console_log(line.c_str());
        case engine::LogLevel::Warning:
            return emscripten_console_warn(line.c_str());
        case engine::LogLevel::Error:
            return emscripten_console_error(line.c_str());
    }
}

// The page only learns that the program has stopped, not why.
template <class Call>
static void Explained(Call call) {
    try {
        call();
    } catch (const std::exception& error) {
        engine::Log::Error(std::string("The program stops: ") + error.what());
        throw;
    }
}

void Run(void (*start)()) {
    // Set first, so that messages from building the Page already reach the console.
    engine::Log::sink = WriteToConsole;
    engine::Letters::add = [](const std::string& file, int weight) { PageAddLetters(file.c_str(), weight); };
    engine::Voice::say = [](const std::string& text) { PageSay(text.c_str()); };
    engine::Voice::speak = [](const std::string& code) { PageSetLanguage(code.c_str()); };
    engine::ShownPicture::isDue = [] { return PageIsPictureDue(); };
    // Asked once at the start, while isDue above asks the page at every call.
    engine::Motion::isReduced = PagePrefersLessMotion();
    page = std::make_unique<Page>();
    Explained(start);
}

}  // namespace web

using engine::Bytes;
using web::page;

// What the page calls; src/page.ts has the other side.
extern "C" {

EMSCRIPTEN_KEEPALIVE Bytes* NewBytes(size_t size) {
    // Filled through BytesStart, then handed to a function that takes Bytes and deletes them.
    return new Bytes(size);
}
EMSCRIPTEN_KEEPALIVE uint8_t* BytesStart(Bytes* bytes) {
    return bytes->data();
}

// Returns how many frames a second are wanted; 0: as many as the screen shows.
EMSCRIPTEN_KEEPALIVE int ShowFrame() {
    web::Explained([] { page->engine.Frame(); });
    // Read after the frame, so a rate that was changed during it counts at once.
    return engine::Frame::TargetRate();
}

EMSCRIPTEN_KEEPALIVE void Pause(bool paused) {
    page->engine.Pause(paused);
}
EMSCRIPTEN_KEEPALIVE void Quit() {
    page->engine.Quit();
}

EMSCRIPTEN_KEEPALIVE void FontsArrived() {
    engine::Interface::MeasureTextsAgain();
}

EMSCRIPTEN_KEEPALIVE void PointerMoved(int kind, int tool, int id, int button, float x, float y,
                                       double time) {
    using engine::PointerEvent;
    // Kind and tool arrive as bare numbers and are cast unchecked, so the page must number them
    // exactly as the enums do.
    page->engine.Receive(PointerEvent{static_cast<PointerEvent::Kind>(kind),
                                      static_cast<PointerEvent::Tool>(tool),
                                      id,
                                      button,
                                      {x, y},
                                      time});
}

EMSCRIPTEN_KEEPALIVE void WheelTurned(float x, float y, float turns, bool pinch) {
    page->engine.Receive(engine::WheelEvent{{x, y}, turns, pinch});
}

EMSCRIPTEN_KEEPALIVE void KeyPressed(Bytes* code, bool down, bool typing) {
    page->engine.Receive(engine::KeyEvent{web::Text(code), down, typing});
}

// What Escape leaves, or a level of it, for those who have no such key. False: there is nothing.
EMSCRIPTEN_KEEPALIVE bool LeaveOne() {
    // Presses the key, runs a whole frame for the application to react, and looks whether the
    // press is still there. If it is gone, somebody used it. The key is released in either case,
    // or it would stay down.
    const auto isUsed = [](const char* key) {
        page->engine.Receive(engine::KeyEvent{key, true, false});
        ShowFrame();
        const bool isLeft = engine::Input::WasPressed(key);
        page->engine.Receive(engine::KeyEvent{key, false, false});
        return !isLeft;
    };
    // Escape is tried only if nobody used the first key, so one call leaves at most one level. It
    // runs one frame or two.
    return isUsed("BrowserBack") || isUsed("Escape");
}

EMSCRIPTEN_KEEPALIVE void ElementUsed(int kind, uint32_t element, Bytes* text, float value) {
    page->engine.Receive(
        engine::ElementEvent{static_cast<engine::ElementEvent::Kind>(kind), element, web::Text(text), value});
}

EMSCRIPTEN_KEEPALIVE uint32_t NextElement(uint32_t element) {
    return engine::Interface::NextOf(element);
}

EMSCRIPTEN_KEEPALIVE void RequestReceived(uint32_t request, Bytes* piece, uint32_t size) {
    // The piece must not be null. A size of 0 means that the total is unknown.
    page->network.Receive(request, *web::OptionalBytes(piece), size);
}

// `headers` are lines of "name: value".
EMSCRIPTEN_KEEPALIVE void RequestAnswered(uint32_t request, int outcome, int status, Bytes* headers,
                                          Bytes* error) {
    // The body stays empty here; the network puts in the pieces it has gathered, if the outcome is
    // Answered.
    engine::HttpAnswer answer{.outcome = static_cast<engine::HttpAnswer::Outcome>(outcome),
                              .status = status,
                              .headers = {},
                              .body = {},
                              .error = web::Text(error)};
    const std::string lines = web::Text(headers);
    // Every line, the last one too, must end in "\r\n" and contain ": ". For "a: 1\r\nb: 2\r\n"
    // the first round finds colon 1 and end 4, takes "a" and, from 3, one character "1", and goes
    // on at 6. Only the first ": " splits, so a value may contain more of them.
    for (size_t start = 0; start < lines.size();) {
        const size_t end = lines.find("\r\n", start), colon = lines.find(": ", start);
        answer.headers.emplace_back(lines.substr(start, colon - start),
                                    lines.substr(colon + 2, end - colon - 2));
        start = end + 2;
    }
    page->network.Answer(request, std::move(answer));
}

}  // extern "C"
