// The profiles of baseboards and cornices.
#pragma once

#include <map>

#include "app/home/moldings/moldings_id.h"
#include "engine/object/singleton.h"

namespace app {

class MoldingPrefabs : public engine::Singleton<MoldingPrefabs> {
public:
    // An inactive piece, a metre long along its x axis, with its back on the wall ahead of it. A baseboard
    // stands on its origin, a cornice hangs from it. There is none for `none`, which throws.
    static const engine::SceneObject& Get(MoldingsId moldingId) {
        return *Instance()->moldings.at(moldingId);
    }

    void OnCreated() override;

private:
    std::map<MoldingsId, engine::Ref<engine::SceneObject>> moldings;
};

}  // namespace app
