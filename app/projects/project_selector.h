// How everybody opens the project selector: on which of its pages, and whether people may close it again.
#pragma once

#include "app/core/options.h"

namespace app {

enum class SelectorPage { NEW_PROJECT, OWN_PROJECTS, EXAMPLES, BY_CODE, RENDERS };

void OpenProjectSelector(SelectorPage page);
void OpenFirstProjectSelector();  // there is no home to go back to

// What a popup of that kind was opened with.
struct SelectorRequest {
    SelectorPage page = SelectorPage::NEW_PROJECT;
    bool canClose = true;

    explicit SelectorRequest(const Options& args);
};

}  // namespace app
