// What a press in the scene means at the moment: picking, building or placing something. EditionManager owns
// the modes for the whole run and calls the current one.
#pragma once

namespace app {

class EditionBaseState {
public:
    virtual ~EditionBaseState() = default;

    virtual void Awake() {}       // once, whether it is ever entered or not
    virtual void Start() = 0;     // becomes current
    virtual void Update() {}      // in every frame
    virtual void LateUpdate() {}  // after all others in the frame
    virtual void Escape() {}      // the user wants out; a drag is broken off first
    virtual void End() = 0;       // is current no more
};

}  // namespace app
