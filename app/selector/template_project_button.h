// Starts a project with one rectangular room, of the button's own size or of the one that was typed.
#pragma once

#include <optional>

#include "engine/ui/input_field.h"

namespace app {

class ErrorLine;
class PopupProject;

// On the button's object.
class TemplateProjectButton : public engine::Component {
public:
    static constexpr float LEAST_SIZE = 0.5f, LARGEST_SIZE = 100;  // metres

    void Init(engine::Vector2 itsSize, PopupProject& selector);  // shows it below what the button has
    void InitCustom(engine::InputField& width, engine::InputField& length, ErrorLine& error,
                    PopupProject& selector);
    void OnCreateProjectTemplateClick();

    // Of what was typed as a side. None unless a room can have that size.
    static std::optional<float> ReadMetres(const std::string& text);

private:
    engine::Vector2 size;
    engine::Ref<engine::InputField> widthInput, largeInput;  // or what was typed there
    engine::Ref<ErrorLine> error;
    engine::Ref<PopupProject> projectsPopup;
};

}  // namespace app
