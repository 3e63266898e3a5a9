// Makes stored boxes of the user's own size again. Those on walls come with their wall.
#pragma once

#include <memory>

#include "app/home/records/records_fwd.h"

namespace app {

class VexaCubeEntity;

class ObjectVexa3dEntityBuilder {
public:
    // Null when the record is of another kind of shape.
    VexaCubeEntity* InstantiateFromData(const std::shared_ptr<ObjectVexaData>& data);
};

}  // namespace app
