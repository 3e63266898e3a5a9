#include "app/view/light/daylight.h"

#include <array>

namespace app {

// The sun crosses the sky in one arc, from low in front over a steep noon to low behind; at night it is the
// moon, too faint to be seen on a floor by lamplight. Longer exposure makes up for weaker light, so that all
// days are about equally bright.
const Daylight& Daylight::Of(LightMode mode) {
    static const std::array<Daylight, 5> ALL = {{
        {12, 5, {1, 0.79f, 0.64f}, 0.3f, {1, 0.88f, 0.8f}, {0.9f, 0.87f, 0.85f}, 2.9f, 0.85f},
        {130, 38, {1, 0.96f, 0.9f}, 1, {0.93f, 0.97f, 1}, {0.914f, 0.922f, 0.933f}, 1.12f, 0.14f},
        {90, 0, {1, 1, 1}, 0.45f, {0.93f, 0.95f, 0.97f}, {0.87f, 0.88f, 0.89f}, 2.1f, 0.7f},
        {168, 12, {1, 0.73f, 0.53f}, 0.42f, {1, 0.8f, 0.7f}, {0.91f, 0.86f, 0.82f}, 1.7f, 0.5f},
        {130, 0.002f, {0.72f, 0.8f, 1}, 0.00004f, {0.77f, 0.86f, 1}, {0.2f, 0.235f, 0.3f}, 42, 40},
    }};
    return ALL[static_cast<size_t>(mode == LightMode::defaultMode ? LightMode::sunny : mode)];
}

}  // namespace app
