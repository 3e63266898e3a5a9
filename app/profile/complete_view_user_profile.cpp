/*
 * Builds a page with a greeting, two buttons and, below them, the section that was chosen last. A
 * section's content is made when it is first shown and from then on only switched on and off, so
 * it keeps its state. Both buttons must exist before a section is shown, because ShowOnly restyles
 * the two of them. A changed name comes back from the user data through an event and goes into the
 * greeting.
 */
#include "app/profile/complete_view_user_profile.h"

#include "app/core/session.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/profile/purchase_history_section.h"
#include "app/profile/user_data_section.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

static constexpr float WIDTH = 760;
static constexpr engine::TextStyle GREETING{15, 22, 400, 1}, SELECTED{28, 36, 800}, UNSELECTED{20, 36, 700};

void CompleteViewUserProfile::InitializeView() {
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece column = Column(Owner(), "Profile").FillWidth().MaxWidth(WIDTH);
    column.Padding(isPhone ? engine::Insets{16, 16, 20, 40} : engine::Insets{24, 24, 36, 40});
    page = column;

    userNameTitle = Text(column, "", GREETING).FillWidth().Tint(Theme::Current().secondary);
    // Greets with the e-mail address until the user data section reports a name.
    ShowName("");
    Piece sections = Row(column, "Sections").FillWidth().Gap(24).Padding({0, 0, 4, 16});
    AddSection(sections, userData, Localized("USR_01", "Tus datos"), &CompleteViewUserProfile::ShowUserData);
    AddSection(sections, shippingHistory, Localized("USR_02", "Tus compras"),
               &CompleteViewUserProfile::ShowPurchaseHistory);
    ShowUserData();
}

// Fills the section's label and button but leaves its content empty, which is how the show methods
// know that it is still to be made.
void CompleteViewUserProfile::AddSection(engine::SceneObject& buttons, Section& section,
                                         const std::string& title, void (CompleteViewUserProfile::*show)()) {
    const Theme& theme = Theme::Current();
    const engine::Color none = theme.white.WithAlpha(0);
    Piece button = EmptyButton(buttons, {{8},
                                         engine::StateColors::All(none),
                                         {{theme.secondary, theme.ink, theme.ink, theme.ink, theme.medium}},
                                         {}});
    button.Height(48).InRow().Align(Align::Left);
    section.label = Text(button, title, UNSELECTED);
    section.button = button;
    section.button->onClick.Add(this, show);
}

// --- The sections ---

void CompleteViewUserProfile::ShowUserData() {
    // Later visits skip this: a second section would lie below the first and report names as well.
    if (!userData.content) {
        Piece content = Column(*page, "User data").FillWidth();
        userData.content = content;
        auto& section = UserDataSection::Make(content, Localized("SAV_00", "Guardar"));
        section.onNameChanged.Add(this, &CompleteViewUserProfile::ShowName);
    }
    ShowOnly(userData);
}

void CompleteViewUserProfile::ShowPurchaseHistory() {
    if (!shippingHistory.content) {
        Piece content = Column(*page, "Purchase history").FillWidth();
        shippingHistory.content = content;
        content.Add<PurchaseHistorySection>();
    }
    ShowOnly(shippingHistory);
}

void CompleteViewUserProfile::ShowOnly(const Section& shown) {
    for (const Section* section : {&userData, &shippingHistory}) {
        const bool isShown = section == &shown;
        section->label->SetStyle(isShown ? SELECTED : UNSELECTED);
        section->button->SetChosen(isShown);
        // A section that nobody has opened yet has no content to hide.
        if (section->content) section->content->SetActive(isShown);
    }
}

void CompleteViewUserProfile::ShowName(const std::string& name) {
    // An empty name, also one that the user has just cleared, brings the e-mail address back.
    userNameTitle->SetText(Localized("USR_28", "Hola,") + " " + (name.empty() ? Session::m_email : name));
}

}  // namespace app
