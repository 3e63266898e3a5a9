#include "app/profile/profile_section.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/widgets/spinner.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

Piece ProfileSection::Build(const std::string& help) {
    Piece section(Owner());  // a column already
    section.Gap(20);
    ClientSettings client;
    ConfigurationInstaller::Instance().InstallSettings(client);
    const std::string& address = client.topPanelSettings.salesContactEmail;
    if (!address.empty()) Text(section, help + " " + address).FillWidth().Tint(Theme::Current().secondary);
    message = Column(section, "Message").FillWidth().Gap(16).Padding({0, 40}).Align(Align::Top).Hidden();
    Piece place = Column(section, "Content").FillWidth().Hidden();
    content = place;
    return place;
}

void ProfileSection::Wait() {
    Say("", false);
    AddSpinner(*message);
}

void ProfileSection::Say(const std::string& text, bool mayRetry) {
    content->SetActive(false);
    message->SetActive(true);
    for (engine::SceneObject* child : message->Children()) engine::Scene::DestroyNow(child);
    if (text.empty()) return;
    Text(*message, text, engine::type::Lead).Align(Align::Center).Get<engine::Label>().SetAnnounced(true);
    if (!mayRetry) return;
    Piece retry = TextButton(*message, Localized("SEL_34", "Reintentar"), Theme::Current().Secondary());
    retry.Get<engine::Button>().onClick.Add(this, &ProfileSection::Load);
}

void ProfileSection::ShowContent() {
    message->SetActive(false);
    content->SetActive(true);
}

void ProfileSection::ShowContentBelow(const std::string& problem) {
    Say(problem, true);
    content->SetActive(true);
}

}  // namespace app
