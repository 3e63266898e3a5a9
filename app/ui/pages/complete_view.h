// The base of the pages that cover the whole editor, such as the user's profile.
#pragma once

#include "app/core/options.h"
#include "engine/ui/build.h"

namespace app {

enum class CompletePanelType { None = 0, UserProfile = 1, Payment = 2 };

class CompleteView : public engine::Component {
public:
    CompletePanelType completePanelType = CompletePanelType::None;

    virtual void InitializeView() = 0;        // its elements from top to bottom
    virtual void Populate(const Options&) {}  // what its opener hands over
    virtual void DestroyView() {}             // it is about to go
};

}  // namespace app
