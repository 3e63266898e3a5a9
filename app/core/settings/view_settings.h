// Values that differ between the layouts for tablet, phone and computer.
#pragma once

#include "app/core/settings/client_edition.h"

namespace app {

// The layout of this run; an error for a value that is none of the three.
BuildPlatform CurrentPlatform();
bool IsUprightPhone();
bool IsLowPhone();  // one on its side, or a computer's window that is as low

// const ViewSettings<float> HEIGHT{.Tablet = 72, .Mobile = 56, .Desktop = 72};
template <class T>
struct ViewSettings {
    T Tablet, Mobile, Desktop;

    const T& GetSettingByCurrentPlatform() const {
        const BuildPlatform platform = CurrentPlatform();
        if (platform == BuildPlatform::Tablet) return Tablet;
        return platform == BuildPlatform::Mobile ? Mobile : Desktop;
    }
};

}  // namespace app
