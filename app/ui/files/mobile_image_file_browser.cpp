/*
 * Obtains the right to read the gallery, then lets the user pick one image and answers with a
 * texture or null. InitialiseCommunication checks the permission and either asks the system or
 * opens an alert; GetMediaFromFileBrowser then picks at once if it is granted, else it leaves the
 * callback waiting in _onImageLoaded. The alert's answer resumes that pick, opens the settings or
 * ends it with null.
 */
#include "app/ui/files/mobile_image_file_browser.h"

#include "app/core/texts/localization_helper.h"
#include "app/core/texts/lower_case.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/popup_answer.h"
#include "engine/host.h"
#include "engine/time/log.h"

namespace app {

static engine::Shared<engine::Texture> LoadImage(engine::PickedFile picked) {
    engine::Log::Info("Image path: " + picked.name);
    const std::string name = LowerCase(picked.name);
    // Goes by the ending alone, in lower case, so "foto.JPEG" passes and "foto.gif" gives null
    // before anything is decoded.
    if (!name.ends_with(".png") && !name.ends_with(".jpg") && !name.ends_with(".jpeg")) return nullptr;
    auto image = engine::Texture::FromPicture(std::move(picked.content));
    if (!image) engine::Log::Error("Couldn't load texture from " + picked.name);
    return image;
}

void MobileImageFileBrowser::InitialiseCommunication() {
    _permission = access->Check();
    if (_permission == GalleryPermission::Granted) return;
    // The system is asked directly just once per object; after that, or after a refusal, the alert
    // comes first.
    if (_permission == GalleryPermission::Denied || popUpShowed) return Explain();
    popUpShowed = true;
    _permission = access->Request();
}

void MobileImageFileBrowser::GetMediaFromFileBrowser(ImagePicked onImageLoaded) {
    // Stored before the check, so that the alert's answer finds it when the permission is still
    // lacking.
    _onImageLoaded = std::move(onImageLoaded);
    if (_permission != GalleryPermission::Granted) return;
    // The callback moves into the picker's answer and leaves the member empty, so a later cancel
    // can't answer it again.
    engine::Host::Current().device.PickFiles(
        "image/png,image/jpeg", engine::PickCount::One,
        [answer = std::exchange(_onImageLoaded, {})](std::vector<engine::PickedFile> picked) {
            answer(picked.empty() ? nullptr : LoadImage(std::move(picked[0])));
        });
}

// --- The alert ---

void MobileImageFileBrowser::Explain() {
    std::string message = Localized("POP_75", "Permite el acceso a tus imágenes para usar una como plano.");
    std::string button = Localized("POP_00", "Aceptar");
    if (_permission == GalleryPermission::Denied) {
        message += " " + Localized("POP_76",
                                   "Para permitirlo, activa el permiso en la configuración de la aplicación");
        button = Localized("POP_77", "Ir a configuración");
    }
    const AnswerTo onAnswer = [self = engine::Ref(*this)](Answer answer, const std::string&) {
        // The alert may be answered when this browser is gone, hence the check of the reference.
        if (self) answer == Answer::YES ? self->OnPopupResponse() : self->OnPopupCancel();
    };
    UIEvents::Trigger_PopupOpen(PopupType::ALERT_WITH_CHOICE,
                                Localized("POP_74", "Zelmora quiere acceder a tus imágenes"), message,
                                {button, onAnswer});
}

void MobileImageFileBrowser::OnPopupResponse() {
    if (_permission == GalleryPermission::Denied) return access->OpenSettings();
    _permission = access->Request();
    // Taken out first, because the call stores it anew; if the request wasn't granted it simply
    // waits again.
    if (_onImageLoaded) GetMediaFromFileBrowser(std::exchange(_onImageLoaded, {}));
}

// Whoever waits for an image learns that there is none.
void MobileImageFileBrowser::OnPopupCancel() {
    // Emptied before the call, so a callback that asks for another image doesn't have its new
    // request wiped.
    if (_onImageLoaded) std::exchange(_onImageLoaded, {})(nullptr);
}

}  // namespace app
