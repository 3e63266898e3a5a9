// A window as a place sees it. Directions through it are spread evenly over what it covers of the view (Ureña
// and others, 2013).
#pragma once

#include "cloud/rendering/directions.h"
#include "cloud/rendering/home.h"

namespace cloud::rendering {

// Measures the solid angle of a rectangular opening from one eye point and turns pairs of chances
// from 0 to 1 into directions through it. The constructor moves the rectangle into axes of its
// own, with the eye at the origin and the opening at negative z, and keeps what Direction needs.
// Across and up must be at right angles and longer than zero.
class SeenOpening {
public:
    SeenOpening(const Opening& opening, Vector3 eye) {
        const float width = opening.across.Length(), height = opening.up.Length();
        x = opening.across / width;
        y = opening.up / height;
        z = Vector3::Cross(x, y);
        const Vector3 corner = opening.corner - eye;
        z0 = Vector3::Dot(corner, z);
        if (z0 > 0) {
            z = -z;
            z0 = -z0;
        }
        // An eye in the opening's plane would make z0 zero, and the sides would lose their
        // normals.
        z0 = std::min(z0, -1e-4f);
        x0 = Vector3::Dot(corner, x);
        y0 = Vector3::Dot(corner, y);
        x1 = x0 + width;
        y1 = y0 + height;
        const Vector3 a{x0, y0, z0}, b{x1, y0, z0}, c{x1, y1, z0}, d{x0, y1, z0};
        const auto side = [](Vector3 from, Vector3 to) {
            const Vector3 normal = Vector3::Cross(from, to);
            return normal / std::max(normal.Length(), 1e-12f);
        };
        const Vector3 n0 = side(a, b), n1 = side(b, c), n2 = side(c, d), n3 = side(d, a);
        const auto angle = [](Vector3 one, Vector3 other) {
            return std::acos(std::clamp(-Vector3::Dot(one, other), -1.f, 1.f));
        };
        b0 = n0.z;
        b1 = n2.z;
        k = 2 * engine::PI - angle(n2, n3) - angle(n3, n0);
        // The four corner angles less a full turn. A cube's face seen from its centre has four of
        // 120 degrees, which leaves 2π/3, a sixth of the sphere.
        size = std::max(angle(n0, n1) + angle(n1, n2) - k, 0.f);
    }

    float Size() const { return size; }  // steradians

    Vector3 Direction(Vector2 chance) const {
        const float au = chance.x * size + k;
        const float fu = (std::cos(au) * b0 - b1) / std::sin(au);
        const float cu = std::clamp(std::copysign(1 / std::sqrt(fu * fu + b0 * b0), fu), -1.f, 1.f);
        // The first chance picks a column, so that the share of the solid angle before it equals
        // that chance. Rounding must not carry it past the edges.
        const float xu = std::clamp(-(cu * z0) / std::sqrt(std::max(1 - cu * cu, 1e-9f)), x0, x1);
        const float d = std::sqrt(xu * xu + z0 * z0);
        const float h0 = y0 / std::sqrt(d * d + y0 * y0), h1 = y1 / std::sqrt(d * d + y1 * y1);
        // Within the column, equal steps in the sine of the elevation cover equal solid angles.
        const float h = h0 + chance.y * (h1 - h0);
        // Near a sine of one the root vanishes, so the upper edge stands in.
        const float yv = h * h < 1 - 1e-6f ? h * d / std::sqrt(1 - h * h) : y1;
        return (x * xu + y * yv + z * z0).Normalized();
    }

private:
    Vector3 x, y, z;
    float x0, x1, y0, y1, z0, b0, b1, k, size;
};

}  // namespace cloud::rendering
