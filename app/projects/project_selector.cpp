#include "app/projects/project_selector.h"

#include "app/ui/events/popup_events.h"

namespace app {

static void Open(const Options& options) {
    UIEvents::Trigger_PopupOpen(PopupType::PROJECT_SELECTOR, "", "", options);
}

// The popup tells its pages apart by how many options there are: each has its own, which is the last.
void OpenProjectSelector(SelectorPage page, Unsaved changes) {
    switch (page) {
        case SelectorPage::NEW_PROJECT:
            return Open({changes});
        case SelectorPage::OWN_PROJECTS:
            return Open({changes, "", true});
        case SelectorPage::EXAMPLES:
            return Open({changes, "", false, true, true});
        case SelectorPage::BY_CODE:
            return Open({changes, "", false, true, false, true});
        case SelectorPage::RENDERS:
            return Open({changes, "", false, false, false, false, true});
    }
}

void OpenFirstProjectSelector() {
    Open({"", "", false, true});
}

// Title and message come before them.
SelectorRequest::SelectorRequest(const Options& args)
    : canClose(args.size() != 6), changes(OptionAt<Unsaved>(args, 2)) {
    const auto asksFor = [&args](size_t count) {
        return args.size() == count && OptionAt<bool>(args, count - 1);
    };
    if (OptionAt<bool>(args, 4)) page = SelectorPage::OWN_PROJECTS;
    if (asksFor(7)) page = SelectorPage::EXAMPLES;
    if (asksFor(8)) page = SelectorPage::BY_CODE;
    if (asksFor(9)) page = SelectorPage::RENDERS;
}

}  // namespace app
