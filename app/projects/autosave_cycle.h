// When the open home is copied to this device: every minute, and whenever the page is put aside.
#pragma once

#include <functional>

#include "engine/object/singleton.h"

namespace app {

class AutosaveCycle final : public engine::Singleton<AutosaveCycle> {
public:
    static constexpr double AUTOSAVE_DELAY = 60;  // seconds of real time
    std::function<void()> autoSaveScene;          // copies the open home, by the end of the next frame

    void StartAutosaveCycle();  // from the beginning
    void StopAutosaveCycle();

    void OnCreated() override;
    void OnPaused(bool paused) override;
    void OnQuitting() override { StopAutosaveCycle(); }

private:
    engine::Routine Autosave();

    engine::RoutineHandle autosave;
};

}  // namespace app
