// The page on which the cart is bought. Its opener populates it with the cart's lines.
#pragma once

#include "app/ui/pages/complete_view.h"

namespace app {

class CompletePaymentView final : public CompleteView {
public:
    void InitializeView() override;
    void Populate(const Options& args) override;
};

}  // namespace app
