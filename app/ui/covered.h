// Whether something lies over the editor.
#pragma once

namespace app {

bool IsBehindPage();
// By a page, a popup or the loading overlay. These have the keys for themselves.
bool IsEditorCovered();

}  // namespace app
