#include "app/editing/building/room_place_holder_controller.h"

#include "app/core/extensions.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/style/application_style.h"
#include "app/editing/wall_build_mode.h"
#include "app/placement/wall_measures_and_line_renderer.h"
#include "app/rooms/location.h"
#include "app/rooms/room_holes_builder.h"
#include "app/scene/shell/wall_entity.h"
#include "app/scene/static_resources.h"
#include "engine/graphics/line_renderer.h"
#include "engine/graphics/scene_label.h"
#include "engine/io/culture.h"

namespace app {

using engine::SceneObject;
using engine::Vector3;

static constexpr float LINE_RENDERER_ADDITIONAL_HEIGHT = 0.3f;  // above the walls, in metres

static void Paint(engine::LineRenderer& line, ApplicationColor color) {
    if (const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>())
        line.SetColor(style->GetColor(color));
}

// Signs that rooms have too, so that nothing changes when this one becomes a room.
void RoomPlaceHolderController::OnCreated() {
    Owner().SetLayer(engine::Layers::Index("TopView"));
    _lineRenderer = Owner().Add<engine::LineRenderer>();
    _lineRenderer->SetInWorld(false);
    _lineRenderer->SetClosed(true);
    _lineRenderer->SetWidth(WallBuildMode::GetWidth());
    const auto& room = *StaticResources::Instance()->m_locationInteriorEntityPrefab->Get<Location>();
    _areaCanvasSizeText = engine::Scene::Copy(*room.m_RoomArea, &Owner());
    _areaCanvasSizeText->SetLayerOfAll(Owner().Layer());
}

void RoomPlaceHolderController::CreateARoom(const RoomOutline& room) {
    HideRoom();
    std::vector<Vector3> line = room.Corners();
    for (Vector3& corner : line) corner.y = WallBuildMode::buildHeight + LINE_RENDERER_ADDITIONAL_HEIGHT;
    _lineRenderer->SetPoints(std::move(line));
    for (int wall = 0; wall < room.Count(); ++wall) SetCanvasSizeObject(room, wall);
    SetAreaCanvasSizeObject(room);
}

void RoomPlaceHolderController::SetCanvasSizeObject(const RoomOutline& room, int wall) {
    if (_canvasSizeTexts.size() <= size_t(wall)) {
        const auto& original = *StaticResources::Instance()->m_WallEntityPrefab->Get<WallEntity>();
        _canvasSizeTexts.push_back(engine::Scene::Copy(*original.m_wallLenght, &Owner()));
    }
    SceneObject& text = *_canvasSizeTexts[size_t(wall)];
    const Vector3 start = room.Start(wall), end = room.End(wall), way = room.Direction(wall);
    const Vector3 outside = Vector3{-way.z, 0, way.x} * WallMeasuresAndLineRenderer::LengthDistance();
    WallMeasuresAndLineRenderer::WriteLength(text, Vector3::Distance(start, end) - WallBuildMode::GetWidth());
    text.pose.SetLocalPosition((start + end) / 2 + outside + Vector3::Up() * WallBuildMode::buildHeight);
    text.SetActive(true);
}

void RoomPlaceHolderController::SetAreaCanvasSizeObject(const RoomOutline& room) {
    const engine::Culture culture = engine::Host::Current().device.UserCulture();
    const float area = RoomHolesBuilder::CalculateRoomArea(room.InnerCorners());
    _areaCanvasSizeText->GetBelow<engine::SceneLabel>(engine::Inactive::Include)
        ->SetText(engine::WriteNumber(area, "0.0", culture) + " m²");
    const Vector3 middle = Extensions::Centroid(room.Corners());
    _areaCanvasSizeText->pose.SetLocalPosition({middle.x, WallBuildMode::buildHeight, middle.z});
    _areaCanvasSizeText->SetActive(true);
}

void RoomPlaceHolderController::SetPosition(Vector3 position) {
    Pose().SetPosition({position.x, 0, position.z});
    Owner().SetActive(true);
}

void RoomPlaceHolderController::SetCurrentRoomNormalColor() {
    Paint(*_lineRenderer, ApplicationColor::BaseColor);
}
void RoomPlaceHolderController::SetCurrentRoomWrongColor() {
    Paint(*_lineRenderer, ApplicationColor::ErrorColor);
}

void RoomPlaceHolderController::HideRoom() {
    for (const auto& text : _canvasSizeTexts) text->SetActive(false);
    Owner().SetActive(false);
}

}  // namespace app
