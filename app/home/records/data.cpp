#include "app/home/records/data.h"

#include <limits>
#include <utility>

#include "engine/io/culture.h"
#include "engine/math/random.h"

namespace app {

// Large homes make thousands of records at once: date and time are written out once a minute.
static const std::string& DateAndTime() {
    static std::time_t minute = 0;
    static std::string text;
    const std::time_t now = std::time(nullptr);
    if (std::exchange(minute, now / 60) != now / 60) {
        const std::string datePattern = engine::Host::Current().device.UserCulture().datePattern;
        text = engine::WriteDate(engine::LocalTime(now), datePattern + "HH:mm");
    }
    return text;
}

engine::OptionalText Data::NewId() {
    return DateAndTime() + std::to_string(engine::Random::Below(std::numeric_limits<int32_t>::max()));
}

}  // namespace app
