// Carries a door, a window or another thing for walls onto a wall; and how high things are hung there, in
// metres above the floor.
#pragma once

#include <memory>

#include "app/editing/edition_base_state.h"
#include "engine/time/event.h"

namespace app {

struct ObjectJson;
struct ObjectVexa;

class PlaceWallObjectMode final : public EditionBaseState {
public:
    // --- Of the object's bottom ---
    static constexpr float GetWindowHeight() { return 0.9f; }
    static constexpr float GetVerticalWindowHeight() { return 0.1f; }  // bay windows with shutters
    static constexpr float GetWallObjectsHeight() { return 1.8f; }
    static constexpr float GetDeskHeigth() { return 0.9f; }
    static constexpr float GetCurtainHeight() { return 0; }
    // --- Of its top ---
    static constexpr float GetDecorationHeight() { return 1.9f; }
    static constexpr float GetMirrorHeight() { return 1.9f; }
    static constexpr float GetEstorHeight() { return 2.5f; }

    static inline engine::Event<> objectPlaced;  // or not, after all

    void SetSelectedAsset(const std::shared_ptr<ObjectJson>&) {}
    void SetSelectedAsset(const std::shared_ptr<ObjectVexa>&) {}

    void Start() override {}
    void End() override {}
};

}  // namespace app
