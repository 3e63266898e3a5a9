// What a press in the scene means at the moment: picking, building or placing something. EditionManager owns
// the modes for the whole run and calls the current one.
#pragma once

#include "engine/math/vector.h"

namespace app {

// What the mouse carries with it: the icon's name, and where its middle is.
struct CursorSymbol {
    const char* icon = "";
    float size = 0;
    engine::Vector2 offset;

    static CursorSymbol Pencil() { return {"pencil-simple", 44, {22, 22}}; }
    static CursorSymbol Box() { return {"cube", 56, {0, 28}}; }
};

class EditionBaseState {
public:
    virtual ~EditionBaseState() = default;

    virtual CursorSymbol Cursor() const { return {}; }
    virtual void Awake() {}    // once, whether it is ever entered or not
    virtual void Start() = 0;  // becomes current
    virtual void Update() {}   // in every frame
    // The user wants out; a drag is broken off first. False: there was nothing to leave.
    virtual bool Escape() { return false; }
    virtual void End() = 0;  // is current no more
};

}  // namespace app
