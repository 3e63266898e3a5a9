// Where designers upload a product, step by step.
#pragma once

#include "app/ui/popups/popup.h"
#include "app/ui/widgets/custom_drop_down_view.h"

namespace app {

// The steps made by Build call back into this popup later, so the view and the spinner have to be
// set before a step is opened.
class PopupModeler : public Popup {
public:
    void Build() override;
    void PopupClose() override;

private:
    void AddUploadStep(const std::string& title, const std::string& bucket,
                       const std::vector<std::string>& endings, const std::string& requirements);
    void OpenLastStep(bool isReached);

    engine::Ref<CustomDropDownView> customDropDownView;
    engine::Ref<engine::SceneObject> loadingSpinner;
};

}  // namespace app
