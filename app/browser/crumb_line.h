// The way to what a panel shows: each step back along it is a link. A phone shows only where one is.
#pragma once

#include <string>
#include <vector>

#include "engine/ui/label.h"

namespace app {

engine::Label& AddCrumbLine(engine::SceneObject& place);
void ShowCrumbs(engine::Label& line, const std::vector<std::string>& crumbs);  // a link says which, from 0

}  // namespace app
