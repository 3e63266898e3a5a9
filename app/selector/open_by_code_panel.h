// Opens the project that somebody has shared, by its code.
#pragma once

#include "engine/ui/build.h"

namespace app {

class ErrorLine;
class PopupProject;

class OpenByCodePanel : public engine::Component {
public:
    static void Build(engine::SceneObject& panel, PopupProject& selector);

private:
    void OnOpenCodeClick();
    void ShowOpenCodeError(const std::string& error);

    engine::Ref<PopupProject> selector;
    engine::Ref<engine::InputField> codeInput;
    engine::Ref<ErrorLine> errorText;
};

}  // namespace app
