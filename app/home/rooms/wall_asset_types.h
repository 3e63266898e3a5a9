// The kinds of objects on walls.
#pragma once

namespace app {

enum class WallAssetTypes {
    ventana = 0,  // a window
    puerta,       // a door
    pared,        // whatever is none of the others
    armario,      // a wardrobe built into the wall
    cortina,
    estor,  // a roller blind
    otros,  // pictures, shelves, clocks
    mesaPared,
    espejo,
};
constexpr bool OpensWall(WallAssetTypes type) {
    return type == WallAssetTypes::ventana || type == WallAssetTypes::puerta;
}
constexpr bool TakesWholeWall(WallAssetTypes type) {  // no two of them have room in one place
    return OpensWall(type) || type == WallAssetTypes::armario;
}
constexpr bool HangsBeforeWindows(WallAssetTypes type) {
    return type == WallAssetTypes::cortina || type == WallAssetTypes::estor;
}

}  // namespace app
