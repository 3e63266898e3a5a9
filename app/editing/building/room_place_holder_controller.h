// The outline of a room that is being carried through the plan, with its lengths and its area.
#pragma once

#include <vector>

#include "app/placement/room_outline.h"
#include "engine/object/singleton.h"

namespace engine {
class LineRenderer;
}

namespace app {

class PlanSign;

class RoomPlaceHolderController final : public engine::Singleton<RoomPlaceHolderController> {
public:
    void CreateARoom(const RoomOutline& room);   // appears with its first position
    void SetPosition(engine::Vector3 position);  // of the outline's origin
    void SetCurrentRoomNormalColor();
    void SetCurrentRoomWrongColor();
    void HideRoom();

    void OnCreated() override;

private:
    PlanSign& MakeSign();
    void SetCanvasSizeObject(int wall);
    void SetAreaCanvasSizeObject();

    RoomOutline shown{{}};  // around the origin
    engine::Ref<engine::LineRenderer> _lineRenderer;
    std::vector<engine::Ref<PlanSign>> _canvasSizeTexts;  // of the walls; those of earlier rooms too
    engine::Ref<PlanSign> _areaCanvasSizeText;
};

}  // namespace app
