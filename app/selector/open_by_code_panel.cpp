/*
 * Builds a form with one field for a project's code and hands the trimmed code to the selector.
 * The button and the field's submit event both lead to OnOpenCodeClick. An error comes back
 * through a UIEvents event and is shown below the field.
 */
#include "app/selector/open_by_code_panel.h"

#include "app/core/texts/localization_helper.h"
#include "app/core/texts/trimmed.h"
#include "app/net/accounts/sign_in_page.h"
#include "app/projects/project_events.h"
#include "app/selector/popup_project.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

void OpenByCodePanel::Build(engine::SceneObject& panel, PopupProject& selector) {
    auto& made = panel.Add<OpenByCodePanel>();
    made.selector = selector;
    Piece form = Column(panel).FillWidth().MaxWidth(520).Padding({0, 0, 22, 0});
    const std::string help = Localized("SEL_38", "Escribe o pega el código que te han enviado.");
    Text(form, help, engine::type::Lead).FillWidth().Tint(Theme::Current().secondary);

    Piece row = Row(form).FillWidth().Gap(10).Padding({0, 0, 16, 0});
    made.codeInput = Field(row, Localized("SEL_39", "Código del proyecto"), engine::FieldKind::Identifier);
    Piece open = TextButton(row, Localized("SEL_29", "Abrir"), Theme::Current().Primary());
    made.errorText = ErrorLine::Make(form);

    open.Get<engine::Button>().onClick.Add(&made, &OpenByCodePanel::OnOpenCodeClick);
    made.codeInput->onSubmit.Add(&made, [&made](const std::string&) { made.OnOpenCodeClick(); });
    // OpenByCode returns nothing that is used here, so this event is how a failure reaches the
    // form.
    UIEvents::OnShowOpenCodeError.Add(&made, &OpenByCodePanel::ShowOpenCodeError);
}

void OpenByCodePanel::OnOpenCodeClick() {
    // Cleared before the code is looked at, so an old message also goes when the field is empty or
    // holds just spaces, and nothing is opened.
    ShowOpenCodeError("");
    const std::string code = Trimmed(codeInput->Text());
    if (!code.empty()) selector->OpenByCode(code);
}

void OpenByCodePanel::ShowOpenCodeError(const std::string& error) {
    errorText->Show({error, codeInput});
}

}  // namespace app
