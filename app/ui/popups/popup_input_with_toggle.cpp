/*
 * Adds two checkboxes and a picture to the question for a text. The first checkbox shows or hides
 * the button that opens the file browser; the picked picture is kept as bytes until OK sends it
 * along with the text and both states.
 */
#include "app/ui/popups/popup_input_with_toggle.h"

#include "app/core/texts/localization_helper.h"
#include "app/core/utils.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/files/file_browser.h"

namespace app {

using namespace engine::build;

void PopupInputWithToggle::Build() {
    Piece card = MakeCard();
    inputText = AddField(card);
    Piece content = Column(card, "Content").FillWidth().Gap(6).Padding({0, 0, 6, 0});
    choices = Column(content, "Choices").FillWidth();
    thumbnailUpdaterButton = TextButton(content, Localized("POP_78", "Elegir miniatura"),
                                        engine::Theme::Current().Secondary(), "image")
                                 .Hidden();
    AddCross(card);
    AddButtons(card);
}

void PopupInputWithToggle::Populate(const Options& args) {
    PopupInput::Populate(args);
    // Made here and not in Build(), since their labels come with the arguments.
    firstToggle = Checkbox(*choices, OptionAt<std::string>(args, 5));
    secondToggle = Checkbox(*choices, OptionAt<std::string>(args, 6));
    firstToggle->onChange.Add(this, &PopupInputWithToggle::OnFirstToggle);
    thumbnailUpdaterButton->onClick.Add(this, &PopupInputWithToggle::PickThumbnail);
}

void PopupInputWithToggle::OnFirstToggle(bool isOn) {
    // Just hides the button: a picture picked before stays and is still sent.
    thumbnailUpdaterButton->Owner().SetActive(isOn);
}

void PopupInputWithToggle::PopupOK() {
    if (!CheckFilled(*inputText)) return;
    // Empty when there is no picture, so that the receiver can tell.
    const std::any picture = thumbnailData.empty() ? std::any() : std::any(thumbnailData);
    UIEvents::Trigger_PopupResponse(inputText->Text(), {firstToggle->IsOn(), secondToggle->IsOn(), picture});
}

void PopupInputWithToggle::PickThumbnail() {
    FileBrowserFactory::Instance().GetMediaFromFileBrowser(
        [popup = engine::Ref(*this)](const engine::Shared<engine::Texture>& picture) {
            // People may have closed the popup while the browser was open.
            if (!popup) return;
            // A null picture leaves earlier bytes as they are, so the placeholder below speaks of
            // what will be sent, not of the latest pick.
            if (picture) popup->thumbnailData = Utils::GetTextureBytes(picture, false);
            popup->inputText->SetPlaceholder(popup->thumbnailData.empty()
                                                 ? Localized("POP_34", "No se ha podido cargar la imagen")
                                                 : Localized("POP_33", "Imagen cargada"));
        });
}

}  // namespace app
