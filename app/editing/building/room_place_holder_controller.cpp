/*
 * Draws the outline of a room with a length sign for each wall and one sign for its area.
 * CreateARoom stores the shape around the origin, and SetPosition then moves the object, updates
 * the signs and makes it visible. The length signs are kept and used again for later rooms.
 */
#include "app/editing/building/room_place_holder_controller.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/home/plan/plan_sign.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/room_holes_builder.h"
#include "engine/graphics/line_renderer.h"

namespace app {

using engine::Vector3;

static constexpr float LINE_RENDERER_ADDITIONAL_HEIGHT = 0.3f;  // above the walls, in metres

static void Paint(engine::LineRenderer& line, ApplicationColor color) {
    // Without a style the line keeps the colour it had.
    if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>())
        line.SetColor(style->GetColor(color));
}

void RoomPlaceHolderController::OnCreated() {
    Owner().SetLayer(engine::Layers::Index("TopView"));
    _lineRenderer = Owner().Add<engine::LineRenderer>();
    // The points are relative to this object, so moving it carries the outline along without
    // setting them again.
    _lineRenderer->SetInWorld(false);
    _lineRenderer->SetClosed(true);
    _lineRenderer->SetWidth(BuildMeasures::GetWidth());
    _areaCanvasSizeText = MakeSign();
}

PlanSign& RoomPlaceHolderController::MakeSign() {
    engine::SceneObject& sign = engine::Scene::Create("Sign", &Owner());
    sign.SetLayer(Owner().Layer());
    return sign.Add<PlanSign>();
}

void RoomPlaceHolderController::CreateARoom(const RoomOutline& room) {
    // Hides the old length signs too: after a room with six walls, one with four switches on only
    // the first four.
    HideRoom();
    shown = room;
    std::vector<Vector3> line = room.Corners();
    for (Vector3& corner : line) corner.y = BuildMeasures::buildHeight + LINE_RENDERER_ADDITIONAL_HEIGHT;
    _lineRenderer->SetPoints(std::move(line));
}

void RoomPlaceHolderController::SetPosition(Vector3 position) {
    Pose().SetPosition({position.x, 0, position.z});
    for (int wall = 0; wall < shown.Count(); ++wall) SetCanvasSizeObject(wall);
    SetAreaCanvasSizeObject();
    Owner().SetActive(true);
}

void RoomPlaceHolderController::SetCanvasSizeObject(int wall) {
    // Adds at most one sign, so walls must come in order from 0, as SetPosition passes them.
    if (_canvasSizeTexts.size() <= size_t(wall)) _canvasSizeTexts.push_back(MakeSign());
    PlanSign& sign = *_canvasSizeTexts[size_t(wall)];
    const Vector3 way = shown.Direction(wall), outside{-way.z, 0, way.x};
    // Half a wall width comes off at each end: corners 4 m apart with walls 0.2 m wide are
    // labelled 3.8 m.
    const Vector3 start = Pose().Position() + shown.Start(wall) + way * (BuildMeasures::GetWidth() / 2);
    const Vector3 end = Pose().Position() + shown.End(wall) - way * (BuildMeasures::GetWidth() / 2);
    sign.SetLength(start, end, outside, Vector3::Distance(start, end));
    sign.Owner().SetActive(true);
}

void RoomPlaceHolderController::SetAreaCanvasSizeObject() {
    // Only the sign's place needs the position; the area is the same wherever the room stands.
    _areaCanvasSizeText->SetArea(Pose().Position() + PlanSign::PlaceOfArea(shown.Corners()),
                                 RoomHolesBuilder::CalculateRoomArea(shown.InnerCorners()));
}

void RoomPlaceHolderController::SetCurrentRoomNormalColor() {
    Paint(*_lineRenderer, ApplicationColor::BaseColor);
}
void RoomPlaceHolderController::SetCurrentRoomWrongColor() {
    Paint(*_lineRenderer, ApplicationColor::ErrorColor);
}

void RoomPlaceHolderController::HideRoom() {
    for (const auto& text : _canvasSizeTexts) text->Owner().SetActive(false);
    Owner().SetActive(false);
}

}  // namespace app
