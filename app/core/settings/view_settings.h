// Values that differ between the layouts for tablet, phone and computer.
#pragma once

#include <string>

#include "app/core/settings/client_edition.h"
#include "engine/math/vector.h"

namespace app {

// The layout of this run; an error for a value that is none of the three.
BuildPlatform CurrentPlatform();

template <class T>
struct ViewSettings {
    bool IsActivated = false;  // an owner applies the value only then, and keeps its design's otherwise
    T Tablet{}, Mobile{}, Desktop{};

    ViewSettings() = default;
    ViewSettings(T tablet, T mobile, T desktop)
        : IsActivated(true),
          Tablet(std::move(tablet)),
          Mobile(std::move(mobile)),
          Desktop(std::move(desktop)) {}

    // Resolves the value for this run's layout; until then it reads as T's default.
    void Initialize() {
        switch (CurrentPlatform()) {
            case BuildPlatform::Tablet:
                settingByCurrentPlatform = Tablet;
                break;
            case BuildPlatform::Mobile:
                settingByCurrentPlatform = Mobile;
                break;
            case BuildPlatform::Desktop:
                settingByCurrentPlatform = Desktop;
                break;
        }
    }
    const T& GetSettingByCurrentPlatform() const { return settingByCurrentPlatform; }

private:
    T settingByCurrentPlatform{};
};

struct CustomAnchor {
    engine::Vector2 anchorMin, anchorMax, pivot;
};
struct CustomTransform {
    engine::Vector2 position, size;
};
struct CustomScale {
    engine::Vector2 scale;
};
struct CustomRectTransform {
    CustomTransform customTransform;
    CustomAnchor customAnchor;
    CustomScale customScale;
};

using FloatSetting = ViewSettings<float>;
using Vector2DSetting = ViewSettings<engine::Vector2>;
using RectSizeSetting = ViewSettings<engine::Vector2>;
using VisibilitySetting = ViewSettings<bool>;
using BooleanSetting = ViewSettings<bool>;
using IntegerSetting = ViewSettings<int32_t>;
using StringSetting = ViewSettings<std::string>;
using AnchorSetting = ViewSettings<CustomAnchor>;
using RecTransformSetting = ViewSettings<CustomRectTransform>;

}  // namespace app
