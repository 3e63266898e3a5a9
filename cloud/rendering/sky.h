// The sky and the sun over a home.
#pragma once

#include <memory>

#include "cloud/rendering/order.h"
#include "cloud/rendering/shop.h"
#include "cloud/rendering/texture.h"

namespace cloud::rendering {

class Sky {
public:
    Sky() = default;
    // By the description's environment.
    Sky(const Json& environment, Shop& shop);

    // What comes from this direction. Who looks out of a room sees trees at the horizon.
    engine::Vector3 Light(engine::Vector3 way, bool isSeenFromRoom) const;
    bool HasSun() const { return sunlight.LengthSquared() > 0; }

    engine::Vector3 toSun{0, 1, 0}, sunlight;  // thousands of lux

private:
    std::shared_ptr<const Texture> picture;  // none: a clear day over hills
    float turn = 0, brightness = 1;
};

// The colour of a glowing body, to eyes that are used to daylight.
engine::Vector3 ColorOfKelvin(float kelvin);

}  // namespace cloud::rendering
