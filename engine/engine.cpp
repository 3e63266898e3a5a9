/*
 * Drives the engine's parts, whose state is shared by the whole program, in a fixed order for each
 * frame. Time and input come first, so that physics, hooks and routines see the same moment;
 * drawing follows, and destruction comes after it.
 */
#include "engine/engine.h"

#include "engine/graphics/graphics.h"
#include "engine/input/input.h"
#include "engine/object/scene.h"
#include "engine/physics/physics.h"
#include "engine/time/clock.h"
#include "engine/ui/interface.h"

namespace engine {

Engine::Engine(Host services) : host(services) {
    // Points into this object, so the destructor clears it, but only after the scene has ended
    // with the host still at hand.
    Host::current = &host;
    engine::Frame::Reset(host.device.Now());
    Input::Reset();
    Physics::Reset();
    Graphics::Reset();
    Interface::Reset();
}

Engine::~Engine() {
    Scene::End();
    Routines::StopEverything();
    Host::current = nullptr;
}

void Engine::Receive(HostEvent event) {
    Input::Receive(std::move(event));
}

void Engine::Frame() {
    engine::Frame::Advance(host.device.Now());
    Input::Sample();
    Interface::HandleInput();
    host.network.Deliver();

    Physics::Advance(engine::Frame::Delta());

    Scene::RunStartHooks();
    Scene::RunFrameHooks();
    Routines::Resume();
    Scene::RunAfterFrameHooks();

    Interface::Show();
    Graphics::Draw();

    Routines::ResumeAtEndOfFrame();
    Scene::RunDestruction();
    Scene::RunStartHooks();  // nothing that people see already may miss what they do next
}

void Engine::Pause(bool paused) {
    Scene::Pause(paused);
}

void Engine::Quit() {
    Scene::Quit();
}

}  // namespace engine
