// The frame of the pages before the editor: a column to fill in beside a picture, or above it on a phone.
#pragma once

#include "engine/ui/build.h"

namespace app {

// Makes a page of an element and answers the column.
engine::build::Piece MakeSignInPage(engine::SceneObject& page);
// The product's logo, or the edition's.
void AddMenuLogo(engine::SceneObject& parent);
// A button that looks like a word in a text.
engine::build::Piece LinkButton(engine::SceneObject& parent, const std::string& text);
// A warning, hidden until it has a text.
engine::Ref<engine::Label> AddErrorLine(engine::SceneObject& parent);
void SetErrorLine(engine::Label& line, const std::string& text);

}  // namespace app
