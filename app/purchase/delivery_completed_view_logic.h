// Where the order goes, in short.
#pragma once

#include "engine/ui/build.h"

namespace app {

class DropDownItemCompletedView;

class DeliveryCompletedViewLogic final : public engine::Component {
public:
    static void Make(DropDownItemCompletedView& view);
    void OnEnabled() override;  // the data may have changed

private:
    engine::Ref<engine::Label> _tmpUserText, _tmpAddressText;
};

}  // namespace app
