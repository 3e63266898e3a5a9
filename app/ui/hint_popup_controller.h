// The hint bubble over the editor.
#pragma once

#include <string>

#include "engine/object/singleton.h"

namespace app {

class HintPopupController : public engine::Singleton<HintPopupController> {
public:
    // Shows the text of a key for so many seconds; 0: as long as such hints usually stay.
    void SetHintPopupLocationTextForALimitedTime(const std::string& newLocationKey, float limitedTime);
};

}  // namespace app
