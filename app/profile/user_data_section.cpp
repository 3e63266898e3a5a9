#include "app/profile/user_data_section.h"

#include "app/core/session.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/profile/delivery_user_data_controller.h"
#include "app/profile/user_data_provider.h"
#include "app/ui/popups/ask.h"
#include "engine/time/log.h"

namespace app {

using namespace engine::build;
using engine::Theme;

static DeliveryUserDataController& Records() {
    return DeliveryUserDataController::Instance();
}

UserDataSection& UserDataSection::Make(engine::SceneObject& column, const std::string& saveLabel) {
    auto& section = column.Add<UserDataSection>();
    section.Build(saveLabel);
    section.Load();
    return section;
}

void UserDataSection::ServePurchase() {
    isForPurchase = true;
    form->AskForConsent();
}

void UserDataSection::Build(const std::string& saveLabel) {
    Piece content = ProfileSection::Build(Localized("USR_03", "¿Necesitas cambiar tu e-mail? Escríbenos a"));
    form = DeliveryForm::Make(content);

    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece row = isPhone ? Column(content, "Save") : Row(content, "Save");
    row.FillWidth().Gap(16).Padding({0, 0, 28, 0});
    Piece save = TextButton(row, saveLabel, Theme::Current().Primary()).Height(48);
    isPhone ? save.FillWidth() : save.Width(160);
    saveDataButton = save;
    outcome = Text(row, "").FillWidth();
    outcome->SetAnnounced(true);

    saveDataButton->onClick.Add(this, &UserDataSection::Save);
    form->onChange.Add(this, [this] {
        Records().Keep(form->Read(), isForPurchase);
        if (!question) question.emplace();
        saveDataButton->SetInteractable(true);
        Tell("", {});
    });
}

// Whoever returns may confirm once more what is there.
void UserDataSection::OnEnabled() {
    if (!saveDataButton) return;
    saveDataButton->SetInteractable(true);
    TellOfDraft();  // in place of how it went the last time
}

void UserDataSection::Load() {
    Wait();
    const engine::Ref<UserDataSection> self = *this;
    Records()
        .DownloadDeliveryDataOfCurrentUser()
        .Then([self](bool) {
            if (self) self->Show();
        })
        .Catch([self](const std::string& reason) {
            engine::Log::Error(reason);
            if (self) self->Show();
        });
}

// What is typed and not stored. Nobody has said yet that purchases go to what is just being typed in the
// profile.
std::shared_ptr<const DeliveryAssetData> UserDataSection::Draft() const {
    const bool isOfProfile = isForPurchase && !Records().IsUnsavedMeant();
    return isOfProfile && UserDataProvider::Instance().DeliveryAssetData ? nullptr : Records().Unsaved();
}

void UserDataSection::TellOfDraft() {
    const auto draft = Draft();
    const bool isToBeStored = draft && draft->consentDataSave;
    const std::string note =
        isForPurchase ? Localized("USR_30", "Estos datos no están guardados. Revísalos antes de continuar.")
                      : Localized("USR_19", "Tienes cambios sin guardar.");
    Tell(isToBeStored ? note : "", Theme::Current().secondary);
}

void UserDataSection::Show() {
    const auto& stored = UserDataProvider::Instance().DeliveryAssetData;
    const auto draft = Draft();
    DeliveryAssetData shown = draft ? *draft : stored ? *stored : DeliveryAssetData();
    if (!draft && !stored) {
        shown.userName = Session::m_name;
        shown.lastName = Session::m_lastName;
    }
    if (shown.email.empty()) shown.email = Session::m_email;
    if (isForPurchase && !Records().IsUnsavedMeant() && draft) shown.consentDataSave = 0;
    form->Show(shown);
    TellOfDraft();
    onNameChanged.Raise(stored ? std::string(stored->userName) : Session::m_name);
    if (!Records().IsRead())
        return ShowContentBelow(Localized(
            "USR_18", "No se han podido leer tus datos. Vuelve a intentarlo o escríbelos de nuevo."));
    ShowContent();
    if (stored && !draft) onAccepted.Raise();
}

void UserDataSection::Save() {
    if (!form->ValidateData()) return;
    const DeliveryAssetData typed = form->Read();
    Records().Keep(typed, true);
    saveDataButton->SetInteractable(false);
    Tell(Localized("USR_20", "Guardando…"), Theme::Current().secondary);

    const engine::Ref<UserDataSection> self = *this;
    const auto sent = Records().Unsaved();
    Records()
        .Save()
        .Then([self, typed](bool isLatest) {
            if (!self) return;
            self->onNameChanged.Raise(typed.userName);
            if (!isLatest) return;
            self->question.reset();
            self->Tell(typed.consentDataSave ? Localized("POP_08", "Guardado") : "",
                       Theme::Current().secondary);
            self->onAccepted.Raise();
        })
        .Catch([self, sent](const std::string&) {
            const std::string title = Localized("USR_21", "No se han podido guardar tus datos"),
                              advice = Localized("USR_22",
                                                 "Lo que has escrito sigue en tu perfil. Vuelve a guardarlo "
                                                 "cuando tengas conexión.");
            if (!self) return void(app::Tell({.title = title, .message = advice}));
            self->saveDataButton->SetInteractable(true);
            self->Tell(title + ". " + advice, Theme::Current().error);
            if (Records().Unsaved() == sent) self->onNotStored.Raise(sent->consentDataSave == 1);
        });
}

void UserDataSection::Tell(const std::string& text, engine::Color color) {
    outcome->SetText(text).SetColor(color);
}

}  // namespace app
