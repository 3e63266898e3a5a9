#include "app/projects/selector/room_drawing.h"

#include "engine/ui/build.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Color;

constexpr float WALL = 0.25f, BOARD = 0.4f;    // metres
constexpr float WINDOW = 0.4f, GLASS = 0.45f;  // of the wall's length, of its thickness

engine::Vector2 RoomDrawing::Outside(engine::Vector2 size) {
    return size + engine::Vector2{WALL, WALL};
}

void RoomDrawing::Add(engine::SceneObject& place, engine::Vector2 size, float metre) {
    const Color walls = *Color::FromHex("2B3746"), boards = *Color::FromHex("E9DCC6"),
                seams = Color::FromHex("8A6A44")->WithAlpha(0.22f), glass = *Color::FromHex("A9CBE0");
    const engine::Vector2 outside = Outside(size) * metre;
    const float wall = WALL * metre;

    Piece room = Element(place, "Room").Size(outside.x, outside.y).Pin(Align::Center).Box(walls);
    Piece floor = Element(room, "Floor").Stretch(wall).Box(boards);
    for (float y = BOARD; y < size.y - WALL; y += BOARD) {
        Element(floor, "Seam").Dock(Align::Top, 1, {0, 0, y * metre, 0}).Box(seams);
    }
    const float beside = outside.x * (1 - WINDOW) / 2;
    Piece window = Element(room, "Window").Dock(Align::Top, wall, {beside, beside, 0, 0}).Box(Color::White());
    Element(window, "Glass").Stretch({0, wall * (1 - GLASS) / 2}).Box(glass);
}

}  // namespace app
