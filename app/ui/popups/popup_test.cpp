/*
 * Drives the interface without a screen, through a robot that taps, types and presses keys, and
 * checks who is told what. The fixture listens to the answer events and notes them in answers;
 * unless closes is false, it then kills the latest popup, as an opener would. After opening or
 * closing, time has to pass through Seconds() or Frames() before the robot looks at the result.
 * Questions put through Ask() are answered to their asker, so answers stays empty for them.
 */
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/interface.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/popups/ask.h"
#include "app/ui/popups/popup_manager.h"
#include "engine/clipboard.h"
#include "engine/ui/interface.h"
#include "headless/robot.h"

namespace app {
namespace {

using testing::ElementsAre;

// Opens popups, notes the answers and closes what was answered, as openers do.
class PopupTest : public testing::Test {
protected:
    PopupTest() {
        UIEvents::OnPopupOK.Add(&opener, [this] { Note("OK"); });
        UIEvents::OnPopupCancel.Add(&opener, [this] { Note("Cancel"); });
        UIEvents::OnPopupResponse.Add(&opener, [this](const std::string& text, const Options& more) {
            options = more;
            Note(text);
        });
        UIEvents::OnPopupDobleResponse.Add(
            &opener, [this](const std::string& first, const std::string& second, const Options&) {
                Note(first + "+" + second);
            });
        // Stands for the editor behind the popups: whether it can be used tells whether the
        // blocker does its work.
        engine::build::TextButton(engine::Canvas::Make("Editor"), "Construir", {})
            .Pin(engine::Align::TopLeft);
        application.Frames();
    }

    void Note(const std::string& answer) {
        answers.push_back(answer);
        // ALERT closes whatever is latest in the stack, but not an overlay.
        if (closes) UIEvents::Trigger_PopupKill(PopupType::ALERT);
    }
    void Open(PopupType type, const std::string& title, const Options& more = {}) {
        UIEvents::Trigger_PopupOpen(type, title, "", more);
        // Gives the card time to appear.
        application.Seconds(0.2);
    }
    void Close(PopupType type = PopupType::ALERT) {
        UIEvents::Trigger_PopupKill(type);
        application.Frames();
    }

    headless::Application application{MakeInterface};
    headless::Robot user{application};
    engine::Object opener;
    std::vector<std::string> answers;
    Options options;
    bool closes = true;
};

TEST_F(PopupTest, TheTopmostOneKeepsAllOthersAndTheEditorFromBeingUsed) {
    Open(PopupType::CONFIRM, "Guardar", {"Sí", "No"});
    Open(PopupType::ALERT, "Aviso");
    EXPECT_TRUE(user.Sees("Guardar") && user.Sees("Aviso"));
    // "Sí" belongs to the covered popup and "Construir" to the editor; both lie behind the
    // blocker.
    EXPECT_FALSE(user.CanUse("Construir") || user.CanUse("Sí"));

    // No option names the alert's button, so it has its default label.
    user.Tap("Aceptar");
    EXPECT_THAT(answers, ElementsAre("OK"));
    EXPECT_TRUE(PopupManager::isAnyPopupOpened);
    EXPECT_FALSE(user.CanUse("Construir"));
    user.Tap("No");
    EXPECT_THAT(answers, ElementsAre("OK", "Cancel"));
    EXPECT_FALSE(PopupManager::isAnyPopupOpened);
    EXPECT_TRUE(user.CanUse("Construir"));
    // With an empty stack, PopupKill() hands CleanPopup() an empty reference, and that returns at
    // once.
    Close();  // nothing is left to close
}

TEST_F(PopupTest, AQuestionIsAnsweredToItsAskerAlone) {
    std::vector<Answer> heard;
    // Has a value from the start, so that a reply can be told from silence.
    std::optional<std::string> name = "unanswered";
    const auto ask = [&] {
        Ask(Confirm{.title = "Guardar", .no = "No guardar"}).Then([&](Answer answer) {
            heard.push_back(answer);
        });
        application.Seconds(0.2);
    };
    ask();
    // Opened above the first question, which must hear nothing while this one is answered.
    Ask(TextQuestion{.title = "Nombre", .placeholder = "Proyecto"}).Then([&](const auto& text) {
        name = text;
    });
    application.Seconds(0.2);
    user.Type("Proyecto", "Ático");
    user.Tap("Aceptar");
    EXPECT_EQ(name, "Ático");
    EXPECT_TRUE(heard.empty());
    user.Tap("No guardar");
    ask();
    user.Tap("Cerrar");
    ask();
    UIEvents::Trigger_PopupKillAll();
    ask();
    user.Tap("Aceptar");
    // In order: the second button, the cross, closing everything, the first button. Each question
    // is heard once.
    EXPECT_THAT(heard, ElementsAre(Answer::NO, Answer::CLOSED, Answer::CLOSED, Answer::YES));
    EXPECT_TRUE(answers.empty());
    EXPECT_FALSE(PopupManager::isAnyPopupOpened);
}

TEST_F(PopupTest, TheKeyboardBeginsWhereItDoesNoHarm) {
    std::vector<Answer> heard;
    // Enter gives YES at first; with destroys set, First() hands the keyboard to the cancel
    // button, and the same key gives NO.
    for (const bool destroys : {false, true}) {
        Ask(Confirm{.title = "Proyecto", .destroys = destroys}).Then([&](Answer answer) {
            heard.push_back(answer);
        });
        application.Seconds(0.2);
        user.PressKey("Enter");
    }
    EXPECT_THAT(heard, ElementsAre(Answer::YES, Answer::NO));
}

TEST_F(PopupTest, AnAlertAboutTheConnectionInterruptsWithoutLosingWhatWasTyped) {
    Open(PopupType::INPUT, "Nombre", {"Aceptar", "Cancelar", "Nombre del proyecto"});
    user.Type("Nombre del proyecto", "Ático");
    const std::function<void()> signIn = [this] { answers.push_back("custom"); };
    // An action in place of the second label leaves one button, which runs the action instead of
    // answering.
    Open(PopupType::CONNECTION_ALERT, "Sin conexión", {"Reintentar", signIn});
    Open(PopupType::ALERT, "Otro");  // waits behind it
    EXPECT_FALSE(user.Sees("Ático") || user.Sees("Otro"));

    user.Tap("Reintentar");
    EXPECT_THAT(answers, ElementsAre("custom"));
    // The action closes nothing, so the overlay is still there until now.
    Close(PopupType::CONNECTION_ALERT);
    EXPECT_TRUE(user.Sees("Otro"));
    Close();
    EXPECT_TRUE(user.Sees("Ático"));
    // "Ático" has outlasted both popups that came after it, and Enter now sends it.
    user.PressKey("Enter");
    EXPECT_THAT(answers, ElementsAre("custom", "Ático"));
}

TEST_F(PopupTest, ClosingAllLeavesOnlyTheAlertAboutTheConnection) {
    Open(PopupType::CONFIRM, "Uno");
    Open(PopupType::ALERT, "Dos");
    Open(PopupType::CONNECTION_ALERT, "Sin conexión");
    UIEvents::Trigger_PopupKillAll();
    application.Frames();
    // False although the overlay is still open: closing all resets the flag without regard to it.
    EXPECT_FALSE(PopupManager::isAnyPopupOpened);
    EXPECT_TRUE(user.Sees("Sin conexión"));
    EXPECT_FALSE(user.Sees("Uno") || user.Sees("Dos"));
    Close(PopupType::CONNECTION_ALERT);
    EXPECT_FALSE(user.Sees("Sin conexión"));
}

TEST_F(PopupTest, AQuestionRunsItsActionsBeforeItAnswersAndItsCrossDoesNeither) {
    const std::function<void()> save = [this] { answers.push_back("save"); };
    const std::function<void()> leave = [this] { answers.push_back("leave"); };
    Open(PopupType::CONFIRM, "Guardar", {"Sí", "No", save, leave});
    // save writes to answers directly and closes nothing; the popup closes with the "OK" that
    // Note() hears after it.
    user.PressKey("Enter");
    EXPECT_THAT(answers, ElementsAre("save", "OK"));
    answers.clear();
    Open(PopupType::CONFIRM, "Guardar", {"Sí", "No", save, leave});
    user.Tap("No");
    EXPECT_THAT(answers, ElementsAre("leave", "Cancel"));
    answers.clear();
    Open(PopupType::CONFIRM, "Guardar", {"Sí", "No", save, leave});
    // Escape clicks the cross, which kills the popup without an event for either answer.
    user.PressKey("Escape");
    EXPECT_THAT(answers, ElementsAre());
    EXPECT_FALSE(user.Sees("Guardar"));
}

TEST_F(PopupTest, EscapeLeavesAnAlertByTheButtonThatChangesNothing) {
    Open(PopupType::ALERT, "Aviso");
    // With a single button there is no other way out, so Escape counts as OK.
    user.PressKey("Escape");
    EXPECT_THAT(answers, ElementsAre("OK"));
    answers.clear();
    // A text as second label keeps the cancel button, and Escape takes it. Note() can't close an
    // overlay, so PopupCancel() does that itself.
    Open(PopupType::CONNECTION_ALERT, "Sin conexión", {"Reintentar", "Ahora no"});
    user.PressKey("Escape");
    EXPECT_THAT(answers, ElementsAre("Cancel"));
}

TEST_F(PopupTest, NobodyAnswersThroughTheLoadingOverlay) {
    Open(PopupType::CONFIRM, "Guardar", {"Sí", "No"});
    // While this covers the popups, OnFrame() returns before it takes either key.
    UIEvents::Trigger_ShowLoading(1, 0.8f, true);
    user.PressKey("NumpadEnter");
    user.PressKey("Escape");
    EXPECT_THAT(answers, ElementsAre());
    UIEvents::Trigger_HideLoading();
    user.PressKey("NumpadEnter");
    EXPECT_THAT(answers, ElementsAre("OK"));
}

TEST_F(PopupTest, EmptyTextsAreNoAnswer) {
    Open(PopupType::DOBLE_INPUT, "Proyecto e imagen", {"Aceptar", "Cancelar", "Proyecto", "Imagen"});
    // A blank isn't empty and passes, so "Proyecto" alone is refused and gets the keyboard.
    user.Type("Imagen", " ");
    user.Tap("Aceptar");
    EXPECT_THAT(answers, ElementsAre());
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Proyecto");
    user.Type("Proyecto", "Ático");
    user.Tap("Aceptar");
    EXPECT_THAT(answers, ElementsAre("Ático+ "));
}

TEST_F(PopupTest, MoreThanThreeOptionsAskForANameWithChoicesAndAPicture) {
    // Five options with title and message make 7 arguments, more than 5, so the class with toggles
    // is made.
    Open(PopupType::INPUT, "Escena", {"Aceptar", "Cancelar", "Nombre", "Demo", "En producción"});
    EXPECT_FALSE(user.CanUse("Elegir miniatura"));
    user.Tap("Demo");
    application.device.nextPick = {
        {"foto.JPG", engine::Texture::FromColor(engine::Color::White())->EncodeJpeg()}};
    user.Tap("Elegir miniatura");
    application.Frames(2);
    user.Tap("Demo");
    EXPECT_FALSE(user.CanUse("Elegir miniatura"));
    user.Type("Nombre", "Piso");
    user.Tap("Aceptar");
    EXPECT_THAT(answers, ElementsAre("Piso"));
    // The defaults are true, so a flag that is missing fails here just like one that is set.
    EXPECT_FALSE(OptionAt<bool>(options, 0, true) || OptionAt<bool>(options, 1, true));
    EXPECT_FALSE(OptionAt<engine::Bytes>(options, 2).empty()) << "picked while the toggle was on";
}

TEST_F(PopupTest, AnAlertThatNobodyWaitsForClosesItself) {
    // Without this listener nobody is left who would close the alert.
    UIEvents::OnPopupOK.RemoveAll(&opener);
    Open(PopupType::ALERT, "Aviso");
    user.Tap("Aceptar");
    EXPECT_FALSE(PopupManager::isAnyPopupOpened);
}

TEST_F(PopupTest, ACodeIsCopiedAndStaysInSight) {
    Open(PopupType::SHARED_CODE, "Compartir", {"", "", "ab12"});
    // The field takes back its own text, so the whole code is copied and not what was typed.
    user.Type("Compartir", "ab1");  // a finger on the field
    user.PressKey("Enter");
    EXPECT_THAT(application.device.copied, ElementsAre("ab12"));
    EXPECT_TRUE(user.Sees("ab12"));
}

TEST_F(PopupTest, OnlyWhatHasBeenCopiedIsSaidToBe) {
    struct Refusing final : engine::Clipboard {
        // Takes the place of the current clipboard while it lives. The destructor resets the
        // pointer, so that nothing reaches a dead object after this test.
        Refusing() { current = this; }
        ~Refusing() override { current = nullptr; }
        // Reports a failure, so the hint is right only if it goes by onDone.
        void Copy(const std::string&, std::function<void(bool)> onDone) override { onDone(false); }
    } clipboard;
    Open(PopupType::SHARED_CODE, "Compartir", {"", "", "ab12"});
    user.Tap("Copiar");
    application.Seconds(0.5);
    EXPECT_TRUE(user.Sees("No se ha podido copiar"));
    EXPECT_FALSE(user.Sees("Copiado"));
}

TEST_F(PopupTest, HintsStandBelowItInALowWindow) {
    // With a height of 400 there is little room left below the card.
    application.display.shape = {{800, 400}, {0, 0, 800, 400}, 1};
    Open(PopupType::SHARED_CODE, "Compartir", {"", "", "ab12"});
    user.Tap("Copiar");
    application.Seconds(0.5);
    const engine::Rect hint = HintPopupController::Instance()->OnScreen();
    // Here y grows upwards: the top of the hint is below the button, and its bottom is still
    // inside the window.
    EXPECT_LT(hint.Top(), user.PlaceOf("Copiar").y);
    EXPECT_GT(hint.Bottom(), 0);
}

TEST_F(PopupTest, TwoWaysToGoOnNeedTheirActions) {
    // No options where LeastOptions() wants 2: an error is logged and nothing opens.
    Open(PopupType::MODELER_OVERWRITE_ALERT, "");
    EXPECT_FALSE(PopupManager::isAnyPopupOpened);

    // The fixture must close nothing here, so that whatever closes is the popup's own doing.
    closes = false;
    Open(PopupType::ALERT, "Debajo");
    const std::function<void()> left = [this] { answers.push_back("left"); },
                                right = [this] { answers.push_back("right"); },
                                canceled = [this] { answers.push_back("canceled"); };
    Open(PopupType::PAYMENT_SUCCESSFUL_ALERT, "", {left, right, canceled});
    user.Tap("Ver mis compras");
    user.Tap("Descargar presupuesto");
    user.Tap("Cerrar");
    // The first two buttons run their actions without an answer and leave the popup open;
    // cancelling sends the event before its action runs.
    EXPECT_THAT(answers, ElementsAre("right", "left", "Cancel", "canceled"));
    EXPECT_FALSE(PopupManager::isAnyPopupOpened) << "cancelling closes all";
}

TEST_F(PopupTest, TheKeyboardReturnsToWhereItWas) {
    Open(PopupType::INPUT, "Nombre", {"Aceptar", "Cancelar", "Nombre"});
    Open(PopupType::ALERT, "Aviso");
    // The alert takes the keyboard when it opens. Once it has closed, the field has it again,
    // which is named after its placeholder.
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Aceptar");
    user.PressKey("Enter");
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Nombre");
}

TEST_F(PopupTest, ItsButtonsAreWithinReachHoweverLowTheWindowIs) {
    application.display.shape = {{320, 256}, {0, 0, 320, 256}, 4};
    std::string reasons;
    // Makes the message far too long for a window that is 256 high, so the card has to scroll.
    for (int i = 0; i < 20; ++i) reasons += "Una razón entre otras muchas. ";
    UIEvents::Trigger_PopupOpen(PopupType::CONFIRM, "Guardar", reasons,
                                {std::string("Sí"), std::string("No")});
    application.Seconds(0.2);
    const float height = user.PlaceOf("Sí").y;
    // More than 20 away from both edges, since 256 - 20 = 236.
    EXPECT_TRUE(height > 20 && height < 236) << height;
    user.Tap("Sí");
    EXPECT_THAT(answers, ElementsAre("OK"));
}

TEST_F(PopupTest, TheWholeLayerCanBeHidden) {
    // Hiding an empty layer is allowed and leaves nothing to bring back.
    UIEvents::Trigger_ShowHidePopup(false);
    EXPECT_FALSE(PopupManager::isAnyPopupOpened);
    Open(PopupType::ALERT, "Aviso");
    UIEvents::Trigger_ShowHidePopup(false);
    EXPECT_FALSE(PopupManager::isAnyPopupOpened);
    application.Frames();
    EXPECT_TRUE(user.CanUse("Construir"));
    // Opens while "Aviso" is hidden, so it is alone in the stack; once it has closed, the stack is
    // empty and "Aviso" still waits among the hidden.
    Open(PopupType::ALERT, "Otro");
    user.PressKey("Enter");
    application.Frames();
    EXPECT_FALSE(user.Sees("Aviso")) << "what closes meanwhile doesn't bring the others back";
    UIEvents::Trigger_ShowHidePopup(true);
    application.Frames();
    EXPECT_TRUE(PopupManager::isAnyPopupOpened && user.CanUse("Aceptar"));
}

}  // namespace
}  // namespace app
