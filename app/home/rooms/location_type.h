// Whether a room has a ceiling or is open to the sky. Stored in projects by number.
#pragma once

namespace app {

enum class LocationType { Interior = 0, Exterior = 1 };
constexpr const char* RecordName(LocationType) {
    return "Builder.Location.LocationType";
}

}  // namespace app
