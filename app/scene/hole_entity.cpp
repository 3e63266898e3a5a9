/*
 * Moves a hole's outline and finds its centre, both on the vertices that the entity holds itself.
 */
#include "app/scene/hole_entity.h"

#include "app/core/extensions.h"

namespace app {

void HoleEntity::AddDisplacement(engine::Vector3 amount) {
    for (engine::Vector3& vertex : m_holesVerticesList) vertex += amount;
}

engine::Vector3 HoleEntity::GetCentroid() const {
    return Extensions::Centroid(m_holesVerticesList);
}

}  // namespace app
