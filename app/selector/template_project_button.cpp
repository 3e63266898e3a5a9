/*
 * Starts a project with a rectangular room when its button is clicked. Init gives the button a
 * fixed size, while InitCustom ties it to two input fields that are read anew at each click. One
 * of the two has to be called first, since they also supply the selector that creates the room.
 * Typed sides are checked here, and a refused one is explained in the error line without creating
 * anything.
 */
#include "app/selector/template_project_button.h"

#include "app/core/texts/length.h"
#include "app/core/texts/localization_helper.h"
#include "app/net/accounts/sign_in_page.h"
#include "app/net/usage_metrics.h"
#include "app/selector/popup_project.h"

namespace app {

void TemplateProjectButton::Init(engine::Vector2 itsSize, PopupProject& selector) {
    size = itsSize;
    projectsPopup = selector;
    engine::build::Text(Owner(), PlainLength(size.x) + " x " + PlainLength(size.y) + " m", {15, 20, 700});
    Get<engine::Button>()->onClick.Add(this, &TemplateProjectButton::OnCreateProjectTemplateClick);
}

void TemplateProjectButton::InitCustom(engine::InputField& widthField, engine::InputField& lengthField,
                                       ErrorLine& errorLine, PopupProject& selector) {
    widthInput = widthField;
    largeInput = lengthField;
    error = errorLine;
    projectsPopup = selector;
    Get<engine::Button>()->onClick.Add(this, &TemplateProjectButton::OnCreateProjectTemplateClick);
    // Submitting either field does the same as a click on the button.
    const auto create = [this](const std::string&) { OnCreateProjectTemplateClick(); };
    widthField.onSubmit.Add(this, create);
    lengthField.onSubmit.Add(this, create);
}

std::optional<float> TemplateProjectButton::ReadMetres(const std::string& text) {
    const auto metres = ReadLength(text);
    // Both limits are allowed: 0.5 and 100 pass, 0.4 and 120 don't.
    return metres && *metres >= LEAST_SIZE && *metres <= LARGEST_SIZE ? metres : std::nullopt;
}

// What is wrong with something that can't be the side of a room.
static std::string ProblemOf(const std::string& text) {
    // Nothing but spaces counts as empty and gets the general hint instead of a quotation.
    if (text.find_first_not_of(' ') == std::string::npos) {
        return Localized("SEL_21",
                         "Escribe el ancho y el largo en metros, como 4,2. Cada lado mide al menos 0,5 m.");
    }
    // Within the quotation marks of its language.
    std::string problem = ReadLength(text)
                              ? Localized("SEL_54", "«{}»: cada lado mide entre 0,5 y 100 m")
                              : Localized("SEL_53", "«{}»: escribe los metros con números, como 4,2");
    const size_t place = problem.find("{}");
    // The two characters {} give way to what was typed, so 120 is quoted as «120». A translation
    // without them is shown as it is.
    return place == std::string::npos ? problem : problem.replace(place, 2, text);
}

void TemplateProjectButton::OnCreateProjectTemplateClick() {
    // Only InitCustom sets the fields; without them the size from Init is used.
    if (widthInput) {
        const auto x = ReadMetres(widthInput->Text()), z = ReadMetres(largeInput->Text());
        if (!x || !z) {
            // If both sides are wrong, the width is reported first. With 4 and 120 it is the
            // length.
            const auto& refused = x ? largeInput : widthInput;
            return error->Show({ProblemOf(refused->Text()), refused});
        }
        size = {*x, *z};
    }
    projectsPopup->CreateRoomTemplate(size.x, size.y);
    UsageMetrics::CreateProject(true);
}

}  // namespace app
