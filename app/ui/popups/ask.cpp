/*
 * Opens a popup for each question and returns a promise at once. Every function hands over a
 * callback, `settle`, as the last of the popup's options; it holds a copy of the promise and
 * resolves it when the popup has been answered. Popups read their options by position, so the
 * order in the braces matters.
 */
#include "app/ui/popups/ask.h"

#include "app/ui/events/popup_events.h"
#include "app/ui/popups/popup_input.h"

namespace app {

engine::Promise<Answer> Ask(const Confirm& question) {
    engine::Promise<Answer> answered;
    const AnswerTo settle = [answered](Answer answer, const std::string&) { answered.Resolve(answer); };
    // Title and message are 0 and 1, so the labels are 2 and 3. The two empty places keep
    // `destroys` at 6 and `settle` at 7.
    UIEvents::Trigger_PopupOpen(PopupType::CONFIRM, question.title, question.message,
                                {question.yes, question.no, {}, {}, question.destroys, settle});
    return answered;
}

engine::Promise<std::optional<std::string>> Ask(const TextQuestion& question) {
    engine::Promise<std::optional<std::string>> answered;
    const AnswerTo settle = [answered](Answer answer, const std::string& text) {
        // "No" and the cross both give none; an empty text with "yes" would still be a value.
        answered.Resolve(answer == Answer::YES ? std::optional(text) : std::nullopt);
    };
    UIEvents::Trigger_PopupOpen(
        PopupType::INPUT, question.title, question.message,
        {question.yes, question.no, AskedText{question.placeholder, question.missing}, settle});
    return answered;
}

// That popup tells everybody its answer, and waits to be closed.
engine::Promise<std::optional<TwoTexts>> Ask(const TwoTextsQuestion& question) {
    struct Listener : engine::Object {
        std::optional<TwoTexts> answer;

        void OnResponse(const std::string& first, const std::string& second, const Options&) {
            // Stored before the popup is closed, since `settle` reads it from here.
            answer = {first, second};
            UIEvents::Trigger_PopupKill(PopupType::DOBLE_INPUT);
        }
    };
    engine::Promise<std::optional<TwoTexts>> answered;
    const auto listener = std::make_shared<Listener>();  // lives as long as the popup
    UIEvents::OnPopupDobleResponse.Add(listener.get(), &Listener::OnResponse);
    // Which answer it was doesn't matter: without a response the listener has none, and the
    // promise gives none.
    const AnswerTo settle = [answered, listener](Answer, const std::string&) {
        answered.Resolve(listener->answer);
    };
    UIEvents::Trigger_PopupOpen(
        PopupType::DOBLE_INPUT, question.title, question.message,
        {question.yes, question.no, question.placeholder, question.secondPlaceholder, settle});
    return answered;
}

engine::Promise<> Tell(const Notice& notice) {
    engine::Promise<> read;
    // Whatever closes the notice counts as having read it.
    const AnswerTo settle = [read](Answer, const std::string&) { read.Resolve(); };
    UIEvents::Trigger_PopupOpen(PopupType::ALERT, notice.title, notice.message, {notice.button, settle});
    return read;
}

}  // namespace app
