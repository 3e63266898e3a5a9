#include "app/projects/home_picture.h"

#include "app/core/utils.h"
#include "app/scene/shell/vertex_entity.h"
#include "app/world_manager.h"
#include "engine/graphics/camera.h"

namespace app {

using engine::Vector3;

static constexpr float ROOM_AROUND = 1.1f;  // times the home

engine::Bytes TakeHomePicture(int width, int height) {
    engine::Bounds home;
    for (const VertexEntity& corner : WorldManager::Instance()->hierarchyIterator->GetVertices())
        home.Include(corner.GetPosition());
    engine::Camera* camera = engine::Camera::Main();
    if (!camera || !camera->IsOrthographic() || home.IsEmpty())
        return Utils::TakeScreenShot(width, height, true);

    const Vector3 place = camera->Pose().Position(), middle = home.Center(), half = home.Size() / 2;
    const float size = camera->OrthographicSize();
    const float shape = static_cast<float>(height) / static_cast<float>(width);
    camera->Pose().SetPosition({middle.x, place.y, middle.z});
    camera->SetOrthographicSize(std::max(half.z, half.x * shape) * ROOM_AROUND);
    engine::Bytes picture = Utils::TakeScreenShot(width, height, true);
    camera->Pose().SetPosition(place);
    camera->SetOrthographicSize(size);
    return picture;
}

}  // namespace app
