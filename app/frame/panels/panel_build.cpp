#include "app/frame/panels/panel_build.h"

#include <fmt/format.h>

#include <utility>

#include "app/commands/job_manager.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/building/place_instance_mode.h"
#include "app/editing/building/room_instantiable_data.h"
#include "app/editing/building/room_shape.h"
#include "app/editing/edition_manager.h"
#include "app/editing/plans/import_floor_plan.h"
#include "app/editing/wall_build_mode.h"
#include "app/ui/events/camera_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/panels/component_header.h"
#include "app/ui/pointer/input_utils.h"
#include "app/ui/widgets/press_and_hold.h"
#include "app/ui/widgets/room_drawing.h"
#include "app/view/cameras/scene_camera_manager.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

namespace {

// All rooms are drawn to one scale.
void Draw(engine::SceneObject& tile, const RoomShape& shape) {
    constexpr float METRE = 18, HIGHEST = 5.2f;
    Piece place = Element(tile, "Place").FillWidth().Height(HIGHEST * METRE);
    RoomDrawing::Add(place, shape.InRectangles(), METRE);
}

engine::Button& AddWay(engine::SceneObject& ways, const char* icon, const std::string& name) {
    Piece way = EmptyButton(ways, Theme::Current().Tile(), name).FillWidth().InColumn();
    way.Padding({8, 10}).Gap(4).Align(Align::Center);
    Symbol(way, icon);
    Text(way, name, engine::type::Strong);
    return way.Get<engine::Button>();
}

}  // namespace

void PanelBuild::Populate(const Options&) {
    Add<ComponentHeader>(Localized("BLD_00", "Construir"));
    Piece content = AddContent();
    Piece ways = Grid(content, 2).Gap(12);
    AddWay(ways, "blueprint", Localized("PLN_05", "Importar plano")).onClick.Add(this, ImportFloorPlan);
    AddWay(ways, "ruler", Localized("BLD_03", "Ver medidas")).onClick.Add(this, &PanelBuild::ShowMeasures);
    Piece rooms = AddSection(content, Localized("BLD_01", "Añade una habitación"));
    Text(rooms, InputUtils::isMobile() ? Localized("BLD_02",
                                                   "Toca una para ponerla junto a las que hay, o mantenla "
                                                   "pulsada y llévala a su sitio en el plano.")
                                       : Localized("BLD_04",
                                                   "Haz clic en una para ponerla junto a las que hay, o "
                                                   "arrástrala a su sitio en el plano."));
    Piece grid = Grid(rooms, 2).Gap(12);
    for (const RoomShape& shape : RoomShape::All()) AddTile(grid, shape);
    JobManager::Instance()->onEdited.Add(this, &PanelBuild::ShowAddedRoom);
}

void PanelBuild::AddTile(engine::SceneObject& grid, const RoomShape& shape) {
    Piece tile = EmptyButton(grid, Theme::Current().Tile(), shape.label).FillWidth().InColumn();
    tile.Padding({8, 12}).Gap(2).Align(Align::Center);
    Draw(tile, shape);
    float squareMetres = 0;
    for (const engine::Rect& area : shape.InRectangles()) squareMetres += area.width * area.height;
    Text(tile, Localized(shape.locationKey, shape.label), engine::type::Strong);
    Text(tile, fmt::format("{:.0f} m²", squareMetres), engine::type::Small).Tint(Theme::Current().secondary);

    tile.Add<PressAndHold>().onTake.Add(this, [this, &shape] { Carry(shape); });
    tile.Get<engine::Button>().onClick.Add(this, [this, &shape] {
        EditionManager::Instance()->DeselectSelectedObject();  // the room may join or divide a selected wall
        shape.AddToHome();
        isAdding = true;
    });
}

void PanelBuild::ShowMeasures() {
    SceneCameraManager::mainCamera->Get<SceneCameraManager>()->SetIdleState();
    const auto editing = EditionManager::Instance();
    editing->SetMode(*editing->m_wallBuildMode);
    UIEvents::Trigger_AnimClosePanel(container);
    UIEvents::Trigger_SetBuildMode(true, false, false);
}

void PanelBuild::Carry(const RoomShape& shape) {
    SceneCameraManager::mainCamera->Get<SceneCameraManager>()->SetIdleState();
    const auto room = std::make_shared<RoomInstantiableData>(shape);
    EditionManager::Instance()->SetPlaceInstanceMode(room);
    if (CurrentPlatform() != BuildPlatform::Desktop) engine::Routines::Start(MakeWay(room));
}

// The panel covers much of the plan. It comes back when the room hasn't found a place. Nobody owns the
// routine, since one of the panel's would end as soon as that is out of sight.
engine::Routine PanelBuild::MakeWay(std::shared_ptr<const RoomInstantiableData> room) {
    const engine::Ref panel(*this);
    constexpr float MOVED = 8;
    const engine::Vector2 start = InputUtils::position();
    const auto isCarried = [editing = EditionManager::Instance()] {
        return editing->GetCurrentMode() == editing->placeInstanceMode.get();
    };
    co_await engine::Until(
        [&] { return !isCarried() || engine::Vector2::Distance(start, InputUtils::position()) > MOVED; });
    if (!panel || !isCarried()) co_return;
    UIEvents::Trigger_AnimClosePanel(container);
    isAdding = true;
    co_await engine::Until([&] { return !isCarried(); });
    if (!panel || room->IsBuilt()) co_return;
    isAdding = false;
    UIEvents::Trigger_AnimOpenPanel(container);
}

void PanelBuild::ShowAddedRoom() {
    if (!std::exchange(isAdding, false)) return;
    SceneCameraManager::mainCamera->Get<SceneCameraManager>()->ShowWholePlan();
}

}  // namespace app
