// Does something when it is clicked.
#pragma once

#include "engine/ui/control.h"

namespace engine {

class Button final : public Control {
public:
    Event<> onClick;
    void Click();  // as by hand

    bool OnPointerClick(const Pointer&) override;

private:
    void TellKind(CommandBuffer& changes) override;
    void OnPress() override { Click(); }
};

}  // namespace engine
