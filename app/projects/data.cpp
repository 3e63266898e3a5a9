/*
 * Makes record ids from the local time to the minute; the random number tells apart those made
 * within one minute.
 */
#include "app/projects/data.h"

#include <limits>

#include "engine/io/culture.h"
#include "engine/math/random.h"

namespace app {

engine::Text Data::NewId() {
    const std::string datePattern = engine::Host::Current().device.UserCulture().datePattern;
    return engine::WriteDate(engine::LocalTime(), datePattern + "HH:mm") +
           std::to_string(engine::Random::Below(std::numeric_limits<int32_t>::max()));
}

}  // namespace app
