// The outline of a hole in a floor or in a wall's face.
#pragma once

#include <vector>

#include "engine/math/vector.h"

namespace app {

class HoleEntity {
public:
    explicit HoleEntity(std::vector<engine::Vector3> vertices) : m_holesVerticesList(std::move(vertices)) {}

    const std::vector<engine::Vector3>& GetVertexList() const { return m_holesVerticesList; }
    void AddDisplacement(engine::Vector3 amount);
    engine::Vector3 GetCentroid() const;

private:
    std::vector<engine::Vector3> m_holesVerticesList;
};

}  // namespace app
