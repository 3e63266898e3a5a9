// Makes rooms: from the corners of an outline, or from stored records.
#pragma once

#include <memory>
#include <vector>

#include "app/home/records/records_fwd.h"
#include "engine/math/vector.h"

namespace app {

class Location;

class LocationDataBuilder {
public:
    // The record of a new room, with a wall from each corner to the next.
    static std::shared_ptr<LocationData> CreateLocationData(
        const std::vector<engine::Vector3>& locationVertices);

    // Throws, before anything is built, when the record is no room: it needs three walls with both of their
    // ends. Catalogue objects appear over the next frames.
    static Location& BuildLocation(const LocationData& locationData);
};

}  // namespace app
