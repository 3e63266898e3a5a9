#include "app/ui/widgets/room_drawing.h"

#include <algorithm>

#include "engine/ui/build.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Color;
using engine::Rect;

constexpr float WALL = 0.25f, BOARD = 0.4f;  // metres

engine::Vector2 RoomDrawing::Outside(engine::Vector2 floor) {
    return floor + engine::Vector2{WALL, WALL} * 2;
}

void RoomDrawing::Add(engine::SceneObject& place, std::span<const Rect> floor, float metre) {
    const Color walls = *Color::FromHex("2B3746"), boards = *Color::FromHex("E9DCC6"),
                seams = Color::FromHex("8A6A44")->WithAlpha(0.22f);
    engine::Vector2 size;
    for (const Rect& area : floor) size = {std::max(size.x, area.Right()), std::max(size.y, area.Top())};
    Piece room = Element(place, "Room").Size(size.x * metre, size.y * metre).Pin(Align::Center);
    const auto add = [&](const char* name, Rect area) {
        return Element(room, name)
            .Size(area.width * metre, area.height * metre)
            .Pin(Align::BottomLeft, {area.x * metre, area.y * metre});
    };
    for (const Rect& area : floor) {
        add("Walls", {area.x - WALL, area.y - WALL, area.width + WALL * 2, area.height + WALL * 2})
            .Box(walls);
    }
    for (const Rect& area : floor) {
        Piece part = add("Floor", area).Box(boards);
        for (float y = BOARD; y < area.height; y += BOARD) {
            Element(part, "Seam").Dock(Align::Top, 1, {0, 0, y * metre, 0}).Box(seams);
        }
    }
}

}  // namespace app
