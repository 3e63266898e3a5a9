// The buttons of the side panel bar.
#pragma once

namespace app {

enum class ButtonPanelType { OpenClose, Build, Constructive_Elements, Assets, Environment, None, Ruler };

}  // namespace app
