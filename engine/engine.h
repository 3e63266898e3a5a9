// The running engine: made by a host, which then calls Frame() as often as the screen can show one.
#pragma once

#include "engine/host.h"
#include "engine/input/host_events.h"

namespace engine {

class Engine {
public:
    explicit Engine(Host host);
    ~Engine();  // quits, then destroys everything in the scene
    Engine(const Engine&) = delete;
    Engine& operator=(const Engine&) = delete;

    void Receive(HostEvent event);  // takes effect at the beginning of the next frame
    void Frame();
    void Pause(bool paused);  // one more frame has to follow at once: what is put aside may end there
    void Quit();

private:
    Host host;
};

}  // namespace engine
