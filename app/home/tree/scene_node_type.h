// What a node of the scene tree stands for.
#pragma once

namespace app {

enum class SceneNodeType {
    None = 0,
    Root = 1,
    Group = 2,  // holds others: a branch, a group of a room, the mouldings of a wall
    Location = 3,
    Wall = 4,
    WallObject = 5,
    FloorObject = 6,
    Ceiling = 7,
    Floor = 8,
    Vertex = 9,
    CeilingCornice = 10,
    BaseBoard = 11,
};

}  // namespace app
