// The base of every popup: what they all have, and how it is filled and answered.
#pragma once

#include "app/core/options.h"
#include "app/ui/popup_type.h"
#include "engine/ui/build.h"

namespace app {

// A kind puts its parts together in OnCreated(); what it lacks stays nobody. Answers go out as events, and
// whoever has opened the popup closes it.
class Popup : public engine::Component {
public:
    PopupType myType = PopupType::NONE;  // set by the host
    engine::Ref<engine::Label> title, message, OKLabel, cancelLabel;
    engine::Ref<engine::Button> OKButton, cancelButton;
    engine::Ref<engine::Button> closeButton;  // the cross

    // The arguments: title, message, then what the opener has added; most kinds begin that with the labels
    // of the two buttons. Title and message may have markup, so other people's texts in them need Literal().
    virtual void Populate(const Options& args);
    virtual void UnSubscribe();  // it is about to be destroyed
    virtual void PopupOK();
    virtual void PopupCancel();
    void Activate(bool status);  // shows or hides it, whatever was typed stays

    void OnStart() override;

protected:
    // A card in the middle of the screen that rises a little as it appears.
    engine::build::Piece MakeCard();
    void AddTexts(engine::build::Piece card);
    void AddButtons(engine::build::Piece card, bool withCancel);
    void AddCross(engine::build::Piece card);
};

}  // namespace app
