// The page on which the cart is bought. Its opener populates it with the cart's lines.
#pragma once

#include "app/ui/pages/complete_view.h"

namespace app {

class CompletePaymentView final : public CompleteView {
public:
    void InitializeView() override;
    void Populate(const Options& args) override;
    void OnFrame() override;

    // A row for the buttons of a step, below what scrolls: it stays in sight however long the step is.
    static engine::build::Piece MakeActions(engine::SceneObject& step);

private:
    void Arrange();  // the summary beside the steps or below them

    engine::Ref<engine::SceneObject> page, parts, summary;
    bool isNarrow = false;
};

}  // namespace app
