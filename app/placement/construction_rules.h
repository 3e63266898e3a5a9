// What rooms must not be: each rule is named for what it forbids.
#pragma once

#include <span>
#include <string_view>

#include "app/placement/floor_plan.h"

namespace app {

// The key of the text that tells the user what is wrong; empty when nothing is.
using HintKey = std::string_view;

// The first hint of these functions, in this order; those behind it aren't called.
template <class... Rules>
HintKey FirstHint(const Rules&... rules) {
    HintKey hint;
    (void)((hint = rules(), hint.empty()) && ...);
    return hint;
}

class ConstructionRules {
public:
    // --- The shape of one room ---
    static HintKey CornerDraggedAcrossRoom(const RoomOutline& room, int corner);
    static HintKey WallDraggedAcrossRoom(const RoomOutline& room, int wall);
    static HintKey WallFoldedOntoNeighbour(const RoomOutline& room, int wall);
    static HintKey RoomTooSmall(const RoomOutline& room);  // or inside out
    static HintKey CornerOnAnother(const RoomOutline& room, int corner);
    static HintKey WallTooShort(const RoomOutline& room, int wall);  // opening the home would take it out
    static HintKey HalvesTooShort(engine::Vector3 start, engine::Vector3 end);  // of a wall, likewise
    // In a sharp corner: the wall's middle is within another one.
    static HintKey MiddleInAnotherWall(const RoomOutline& room, int wall);
    // Of the corners dragged together, the first one lands on another corner of one of these rooms: with four
    // corners, that one would lose a wall.
    static HintKey CornerOnAnotherOfFour(const FloorPlan& plan, std::span<const int> rooms,
                                         std::span<const PlanPlace> together);

    // --- Two rooms ---
    static HintKey SameOutline(const RoomOutline& moved, const RoomOutline& other);
    static HintKey CornersAlmostMeet(const RoomOutline& moved, const RoomOutline& other);
    static HintKey RoomsOverlap(const RoomOutline& moved, const RoomOutline& other);  // unless one is inside
    static HintKey RoomCutInTwo(const RoomOutline& moved, const RoomOutline& other);  // either of them
    static HintKey WallsCross(const RoomOutline& moved, int wall, const RoomOutline& other);
    // Side by side, they are neither one wall nor apart: each runs through the other.
    static HintKey WallsAlmostMeet(const RoomOutline& moved, int wall, const RoomOutline& other);
    static HintKey RoomSwallowed(const RoomOutline& added, const RoomOutline& other);

    // --- Doors, windows and whatever else is on walls ---
    static HintKey CornerInObject(const RoomOutline& moved, const RoomOutline& other);
    static HintKey CornerInObject(engine::Vector3 corner, const RoomOutline& room, int wall);
    // None of these walls holds the object any more.
    static HintKey ObjectOffWalls(const FloorPlan& plan, std::span<const PlanPlace> walls, int room,
                                  const WallObjectOutline& object);
    // Doors, windows and wardrobes run into one another.
    static HintKey ObjectsOverlap(const FloorPlan& plan, PlanPlace wall);
};

}  // namespace app
