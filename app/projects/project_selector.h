// How everybody opens the project selector: on which of its pages, and whether people may close it again.
#pragma once

#include "app/core/options.h"

namespace app {

enum class SelectorPage { NEW_PROJECT, OWN_PROJECTS, EXAMPLES, BY_CODE, RENDERS };

// What becomes of unsaved changes once another home takes the place of theirs: their copy on this device
// stays, or it goes, since people have just said that they don't want them. Who comes back has said nothing.
enum class Unsaved { KEPT, GIVEN_UP };

void OpenProjectSelector(SelectorPage page, Unsaved changes = Unsaved::KEPT);
void OpenFirstProjectSelector();  // there is no home to go back to

// What a popup of that kind was opened with.
struct SelectorRequest {
    SelectorPage page = SelectorPage::NEW_PROJECT;
    bool canClose = true;
    Unsaved changes = Unsaved::KEPT;

    explicit SelectorRequest(const Options& args);
};

}  // namespace app
