// The base of every popup: what they all have, and how it is filled and answered.
#pragma once

#include "app/core/hub_event.h"
#include "app/core/options.h"
#include "app/ui/events/popup_type.h"
#include "app/ui/popups/popup_answer.h"
#include "engine/ui/build.h"

namespace app {

// A kind puts its parts together in Build(); what it lacks stays nobody. Answers go out as events, and
// whoever has opened the popup closes it.
class Popup : public engine::Component {
public:
    PopupType myType = PopupType::NONE;
    engine::Ref<engine::Label> title, message, OKLabel, cancelLabel;
    engine::Ref<engine::Button> OKButton, cancelButton;
    engine::Ref<engine::Button> closeButton;  // the cross
    AnswerTo opener;                          // hears the answer in place of everybody

    virtual void Build() = 0;
    // The arguments: title, message, then what the opener has added; most kinds begin that with the labels of
    // the two buttons. Title and message may have markup, so other people's texts in them need Literal().
    virtual void Populate(const Options& args);
    virtual void UnSubscribe() {}  // it is about to be destroyed
    virtual void PopupOK();
    virtual void PopupCancel();
    virtual void PopupClose();  // by the cross

    void Activate(bool status);              // shows or hides it; what was typed stays
    virtual engine::Control* First() const;  // has the keyboard when it opens
    virtual engine::Button* WayOut() const { return closeButton.Get(); }  // pressed by Escape

    void Listen();  // to its own buttons and fields: from the beginning, since people may press Enter at once
    void OnEnabled() override;

protected:
    using Piece = engine::build::Piece;
    // A card in the middle of the screen, with title and message, that rises a little as it appears. One that
    // is higher than the window scrolls.
    Piece MakeCard(float width = 440);
    // A part of it that is as high as wanted where the window is high enough for the card.
    static void KeepInSight(Piece card, Piece part, std::function<float()> wantedHeight);
    void AddButtons(Piece card, bool withCancel = true);
    void AddCross(Piece card);
    // Closes it and tells its opener; false when the answer is for everybody.
    bool Reply(Answer answer, const std::string& text = {});

private:
    // Nobody waits for the answer: then nobody would close the popup either.
    void TellAll(HubEvent<void()>& answer) const;
    void Rise();
    void Submit(const std::string&);  // Enter in a field

    bool isCard = false;
};

}  // namespace app
