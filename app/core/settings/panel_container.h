// Where panels slide in: at the side (catalogue, inspector) or from the top bar (cart, menu).
#pragma once

namespace app {

enum class PanelContainer { SIDE, TOP };

}  // namespace app
