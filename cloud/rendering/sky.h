// The sky and the sun over a home.
#pragma once

#include <memory>
#include <optional>

#include "cloud/rendering/order.h"
#include "cloud/rendering/shop.h"
#include "cloud/rendering/texture.h"

namespace cloud::rendering {

class Sky {
public:
    Sky() = default;
    // By the description's environment.
    Sky(const Json& environment, Shop& shop);

    // What comes from this direction to light up the home.
    engine::Vector3 Light(engine::Vector3 way) const;
    // That eyes see by everywhere.
    float LeastLight() const { return leastLight; }
    // That of the hour from above, whatever picture was chosen for it.
    float Daylight() const;
    // What is seen there, with the park that the editor shows behind windows, out of focus. A chosen one
    // keeps its colours on a film that takes `white` for a light of one; without a film it is about as bright
    // as a clear one.
    engine::Vector3 View(engine::Vector3 way, const std::optional<engine::Vector3>& white) const;
    // How much it looks like one, from 0 to 1.
    float Evening() const;
    bool HasSun() const { return sunlight.LengthSquared() > 0; }

    engine::Vector3 toSun{0, 1, 0}, sunlight;  // thousands of lux

private:
    void ReadSun(const Json& environment);
    engine::Vector3 Air(engine::Vector3 way) const;
    engine::Vector3 ClearAir(engine::Vector3 way) const;
    engine::Vector3 Pictured(engine::Vector3 way) const;
    engine::Vector3 OnGround() const { return brightness + engine::Vector3::One() * (clouds / 5); }
    engine::Vector3 AtLeast(engine::Vector3 light) const;

    std::shared_ptr<const Texture> picture;  // none: a clear day over a park
    engine::Vector3 mean;                    // of the picture
    float turn = 0;
    engine::Vector3 brightness = engine::Vector3::One();  // times that of a clear day
    float leastLight = 0;
    float clouds = 0;                               // light from all sides instead of the sun's
    engine::Vector3 haze = engine::Vector3::One();  // colour of the air around the sun
};

}  // namespace cloud::rendering
