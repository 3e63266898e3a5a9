#include "app/projects/autosave_cycle.h"

#include "app/projects/save_and_load_manager.h"
#include "app/ui/pointer/scene_pointer.h"

namespace app {

void AutosaveCycle::OnCreated() {
    autoSaveScene = [] { SaveAndLoadManager::Instance().AutoSaveScene(false); };
}

void AutosaveCycle::StartAutosaveCycle() {
    StopAutosaveCycle();
    autosave = StartRoutine(Autosave());
}

void AutosaveCycle::StopAutosaveCycle() {
    autosave.Stop();
}

// A page that is closed, or that a phone closes while something else is in front of it, was hidden first.
// This can't wait until people let go of what they drag.
void AutosaveCycle::OnPaused(bool paused) {
    if (paused && autosave.IsRunning()) autoSaveScene();
}

engine::Routine AutosaveCycle::Autosave() {
    for (;;) {
        co_await engine::RealSeconds(AUTOSAVE_DELAY);
        // A copy has no place for what is in somebody's hands.
        while (ScenePointer::Instance()->IsTaken()) co_await engine::NextFrame();
        autoSaveScene();
    }
}

}  // namespace app
