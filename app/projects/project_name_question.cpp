/*
 * Opens the popup that asks for a project's name and gives its answer as a promise. The plain kind
 * hands the name to the closing callback, so OnClosed alone fills in the answer. With toggles,
 * OnResponse first stores the name and the toggles and kills the popup, and OnClosed then resolves
 * the promise with what is stored.
 */
#include "app/projects/project_name_question.h"

#include "app/core/settings/catalogue_owner.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/popup_answer.h"
#include "engine/object/object.h"

namespace app {

// Lives as long as the popup. The kind with toggles tells everybody its answer and waits to be closed.
struct Question : engine::Object {
    engine::Promise<NameAnswer> answered;
    NameAnswer answer;

    void OnResponse(const std::string& name, const Options& options) {
        answer.project = {name, OptionAt<bool>(options, 0), OptionAt<bool>(options, 1),
                          OptionAt<engine::Bytes>(options, 2)};
        UIEvents::Trigger_PopupKill(PopupType::INPUT);
    }
    void OnClosed(Answer how, const std::string& name) {
        // Closing in another way than YES leaves the project as it is: what OnResponse has stored,
        // or nothing if no name was given.
        if (how == Answer::YES) answer.project = {.name = name};
        answer.isRefused = how == Answer::NO;
        answered.Resolve(answer);
    }
};

engine::Promise<NameAnswer> AskForProjectName(const std::string& message) {
    const auto question = std::make_shared<Question>();
    const std::string title = Localized("POP_28", "Nombre del proyecto");
    Options options{Localized("SAV_00", "Guardar"), Localized("PDF_07", "No guardar"), title};
    if (!ConfigurationInstaller::Instance().IsProductionEnvironment() && OwnsCatalogue()) {
        options.emplace_back(Localized("POP_30", "Guardar como proyecto de ejemplo"));
        options.emplace_back(Localized("POP_31", "En producción"));
        UIEvents::OnPopupResponse.Add(question.get(), &Question::OnResponse);
    }
    // The callback goes behind the toggles, if there are any. Its copy of the shared pointer keeps
    // the question alive once this function has returned; the event above was given a bare
    // pointer.
    options.emplace_back(
        AnswerTo([question](Answer how, const std::string& name) { question->OnClosed(how, name); }));
    const std::string usual = Localized("POP_29", "Escribe un nombre para encontrarlo después");
    UIEvents::Trigger_PopupOpen(PopupType::INPUT, title, message.empty() ? usual : message, options);
    return question->answered;
}

}  // namespace app
