// Carries a product, or a box of the user's own size, onto a floor, under a ceiling or onto furniture.
#pragma once

#include <memory>

#include "app/editing/edition_base_state.h"
#include "engine/time/event.h"

namespace app {

struct ObjectJson;
struct ObjectVexa;

class PlaceObjectMode final : public EditionBaseState {
public:
    static inline engine::Event<> objectPlaced;  // or not, after all

    void SetSelectedAsset(const std::shared_ptr<ObjectJson>&) {}
    void SetSelectedAsset(const std::shared_ptr<ObjectVexa>&) {}

    void Start() override {}
    void End() override {}
};

}  // namespace app
