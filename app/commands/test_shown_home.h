// What can be seen of a home, whichever of its parts shows it.
#pragma once

#include <fmt/format.h>

#include "app/core/utils.h"
#include "app/home/world_manager.h"
#include "engine/graphics/mesh_renderer.h"

namespace app::test {

// A snapshot: the constructor copies names, bounds and areas, so later edits don't change it. Take
// one before and one after, and ask Without both ways, since either call tells of one side's
// surplus.
class ShownHome {
public:
    ShownHome() {
        for (const auto* one : WorldManager::Instance()->GetRoot().GetAllBelow<engine::MeshRenderer>()) {
            const auto mesh = one->GetMesh();
            if (!one->IsEnabled() || !mesh || mesh->Triangles().empty()) continue;
            const auto material = one->SharedMaterial();
            // A surface without a material gets an empty name, which takes part in the comparison
            // like another.
            surfaces.push_back({one->Owner().name, material ? Utils::GetMaterialNameId(*material) : "",
                                one->WorldBounds(), AreaOf(*mesh)});
        }
    }

    // What only this one shows, a line for each.
    std::string Without(const ShownHome& other) const {
        // A copy, because a match is used up: two equal surfaces here against one there still give
        // one line.
        std::vector<Surface> rest = other.surfaces;
        std::string lines;
        for (const Surface& one : surfaces) {
            const auto same =
                std::find_if(rest.begin(), rest.end(), [&](const Surface& two) { return IsSame(one, two); });
            if (same != rest.end()) {
                rest.erase(same);
            } else {
                const engine::Vector3 from = one.bounds.min, to = one.bounds.max;
                lines += fmt::format(
                    "{} of '{}' from ({:.2f}, {:.2f}, {:.2f}) to ({:.2f}, {:.2f}, {:.2f}), {:.2f} m2\n",
                    one.name, one.material, from.x, from.y, from.z, to.x, to.y, to.z, one.area);
            }
        }
        return lines;
    }

private:
    struct Surface {
        std::string name, material;
        engine::Bounds bounds;
        float area;
    };
    static constexpr float INEXACT = 0.02f;  // faces in one plane are kept a hair's breadth apart

    // The cross product of two sides is twice the triangle's area: legs of 3 and 4 give 12, so 6.
    static float AreaOf(const engine::Mesh& mesh) {
        const auto& corners = mesh.Vertices();
        const auto& triangles = mesh.Triangles();
        float area = 0;
        for (size_t i = 0; i < triangles.size(); i += 3) {
            const engine::Vector3 a = corners[triangles[i]];
            area += engine::Vector3::Cross(corners[triangles[i + 1]] - a, corners[triangles[i + 2]] - a)
                        .Length() /
                    2;
        }
        return area;
    }
    // Names of objects aren't compared. The slack in area grows with the surface: 0.02 up to 1 m2,
    // but 0.2 for 10 m2.
    static bool IsSame(const Surface& one, const Surface& other) {
        return engine::Vector3::Distance(one.bounds.min, other.bounds.min) < INEXACT &&
               engine::Vector3::Distance(one.bounds.max, other.bounds.max) < INEXACT &&
               one.material == other.material &&
               std::fabs(one.area - other.area) < INEXACT * std::max(1.0f, one.area);
    }

    std::vector<Surface> surfaces;
};

}  // namespace app::test
