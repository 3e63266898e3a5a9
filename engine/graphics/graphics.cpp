#include "engine/graphics/graphics.h"

#include <deque>

#include "engine/graphics/camera.h"
#include "engine/graphics/draw_commands.h"
#include "engine/graphics/environment.h"

namespace engine {
namespace {

struct State {
    uint32_t lastNumber = 0;
    uint64_t display = 1;
    std::vector<Drawn*> waiting;  // with gaps, where one was withdrawn
    std::vector<draw::Remove> gone;
    CommandBuffer changes;
    std::deque<Bytes> kept;
    Vector2 screen;
};

// Never destroyed: assets in static variables outlive everything else.
State& Now() {
    static State& state = *new State;
    return state;
}

}  // namespace

Drawn::Drawn() : number(++Now().lastNumber) {}

Drawn::~Drawn() {
    Withdraw(false);
}

void Drawn::Appear() {
    if (knownTo != Now().display) Wait();
}

void Drawn::Change(uint32_t parts) {
    if (knownTo != Now().display) return;
    changedParts |= parts;
    Wait();
}

void Drawn::Withdraw(bool inUse) {
    StopWaiting();
    if (knownTo == Now().display) Now().gone.push_back({number, inUse});
    knownTo = 0;
}

uint32_t Drawn::Introduce(CommandBuffer& changes) {
    if (knownTo == Now().display) return number;
    StopWaiting();
    knownTo = Now().display;
    Tell(changes, EVERYTHING);
    return number;
}

void Drawn::Wait() {
    if (waiting != NOT_WAITING) return;
    waiting = Now().waiting.size();
    Now().waiting.push_back(this);
}

void Drawn::StopWaiting() {
    if (waiting != NOT_WAITING) Now().waiting[waiting] = nullptr;
    waiting = NOT_WAITING;
    changedParts = 0;
}

void Graphics::Draw() {
    State& now = Now();
    Display& display = Host::Current().display;
    const Vector2 size = display.Shape().size;
    if (!(size == now.screen)) {
        now.screen = size;
        Camera::ScreenChanged();
    }
    Collect();
    if (now.changes.IsEmpty()) return;
    display.Draw(now.changes);
    now.changes.Clear();
    now.kept.clear();
}

void Graphics::Collect() {
    State& now = Now();
    // By index: one that is told may make others wait.
    for (size_t i = 0; i < now.waiting.size(); ++i) {
        Drawn* thing = now.waiting[i];
        if (!thing) continue;
        const bool known = thing->knownTo == now.display;
        const uint32_t parts = known ? thing->changedParts : Drawn::EVERYTHING;
        thing->StopWaiting();
        thing->knownTo = now.display;
        thing->Tell(now.changes, parts);
    }
    now.waiting.clear();
    for (const draw::Remove& one : now.gone) draw::Put(now.changes, one);
    now.gone.clear();
}

void Graphics::Reset() {
    State& now = Now();
    ++now.display;
    now.gone.clear();
    now.changes.Clear();
    now.screen = {};
    Environment::Reset();
}

Picture Graphics::Capture(const CommandBuffer& camera, int width, int height) {
    Draw();
    return Host::Current().display.Capture(camera, width, height);
}

const Bytes& Graphics::KeepUntilTold(Bytes bytes) {
    return Now().kept.emplace_back(std::move(bytes));
}

}  // namespace engine
