/*
 * Fills the menu from one table and raises HamburgerButtonClick with the action of the entry that
 * is tapped; what the action does is up to the listeners. Populate goes through the table in
 * order, leaves out what IsVisible refuses and puts the languages where their entry stands.
 * AddEntry then uses IsAllowed to decide whether a button can be tapped. Both are asked only while
 * the menu is being filled, so a later change shows when it is filled again.
 */
#include "app/frame/bars/panel_hamburger.h"

#include "app/core/session.h"
#include "app/core/settings/catalogue_owner.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/location_controller.h"
#include "app/home/current_project.h"
#include "app/projects/save_and_load_manager.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/panels/component_header.h"
#include "engine/visit.h"

namespace app {

using namespace engine::build;
using Action = HamburgerItemAction;

struct HamburgerItemData {
    Action action;
    const char *icon, *locationKey, *label;
    // Puts a divider above the entry.
    bool beginsGroup = false;
    // Handed to Session::HasCurrentUserRole. Entries that name no role ask for Basic.
    ZelmoraRole ZelmoraRoleAllowed = ZelmoraRole::Basic;
};

// The order here is the order of the menu. The texts of ChangeLanguage are not read, because
// AddLanguages takes the names from the LocationController.
static constexpr HamburgerItemData ITEMS[] = {
    {Action::NewProject, "file-plus", "MEN_00", "Nuevo proyecto"},
    {Action::OpenProject, "folder-open", "MEN_01", "Abrir proyecto"},
    {Action::SelectDemo, "squares-four", "MEN_02", "Proyectos de ejemplo"},
    {Action::ViewImages, "images", "MEN_13", "Mis imágenes"},
    {Action::OpenProjectByCode, "hash", "MEN_03", "Abrir por código"},
    {Action::Save, "floppy-disk", "MEN_04", "Guardar", true},
    {Action::SaveAs, "copy-simple", "MEN_05", "Guardar como"},
    {Action::Share, "share-network", "MEN_06", "Compartir"},
    {Action::Profile, "user-circle", "MEN_07", "Perfil", true},
    {Action::ChangeLanguage, "translate", "", ""},
    {Action::Help, "question", "MEN_09", "Ayuda"},
    {Action::About, "info", "MEN_10", "Acerca de"},
    {Action::DesignerPanel, "upload-simple", "MEN_11", "Subir productos", false, ZelmoraRole::Designer},
    {Action::Exit, "sign-out", "MEN_12", "Cerrar sesión", true},
};

static bool MayUploadProducts() {
    // The setting alone is not enough; there must be a catalogue of one's own to upload to.
    return ConfigurationInstaller::Instance().GetVendorsPanel() && OwnsCatalogue();
}

static bool IsVisible(const HamburgerItemData& item) {
    if (item.action == Action::ViewImages && !ConfigurationInstaller::Instance().Switches().renderOnCloud)
        return false;
    // This entry has three conditions: the two in MayUploadProducts, and the Designer role checked
    // below.
    if (item.action == Action::DesignerPanel && !MayUploadProducts()) return false;
    return Session::HasCurrentUserRole(item.ZelmoraRoleAllowed);
}

// The first save asks for a name; a project of somebody else can only be copied.
static bool IsAllowed(Action action) {
    const auto& projects = SaveAndLoadManager::Instance();
    // A project that is not yet in the backend can be saved by anybody. After that it takes the
    // right to save this very project.
    if (action == Action::Save)
        return !CurrentProject::Instance().IsSceneSavedInBackend() || projects.CanUserSaveThisProject();
    // Every action other than Save and SaveAs is allowed.
    return action != Action::SaveAs || projects.CanUserCopyThisProject();
}

void PanelHamburger::Populate(const Options&) {
    Add<ComponentHeader>(Localized("BAR_04", "Menú"));
    Piece list = AddContent();
    list.Gap(0);
    for (const HamburgerItemData& item : ITEMS) {
        // One line of the table becomes several entries here, or none if there is no other
        // language. They don't pass through IsVisible.
        if (item.action == Action::ChangeLanguage) {
            AddLanguages(list, item);
        } else if (IsVisible(item)) {
            AddEntry(list, item, Localized(item.locationKey, item.label));
        }
    }
    AddVersion(list);
}

// All but the present one.
void PanelHamburger::AddLanguages(Piece list, const HamburgerItemData& item) {
    LocationController& texts = *LocationController::Current();
    for (const auto& [language, name] : texts.Languages()) {
        if (language == texts.m_currentLocale) continue;
        // The language is copied, since the loop's variable is gone by the time of the tap. The
        // controller is held by reference and has to outlive the button.
        AddEntry(list, item, name, [&texts, chosen = language] { texts.m_currentLocale = chosen; });
    }
}

void PanelHamburger::AddEntry(Piece list, const HamburgerItemData& item, const std::string& name,
                              std::function<void()> prepare) {
    const auto& theme = engine::Theme::Current();
    if (item.beginsGroup) Divider(Column(list).FillWidth().Padding({0, 6}));
    // Ink without any opacity, for the parts of the look that should not be seen.
    const engine::Color none = theme.ink.WithAlpha(0);
    const engine::ControlLook look{{10},
                                   {none, theme.ink, theme.dark, none, none},
                                   {{theme.ink, theme.white, theme.white, theme.ink, theme.medium}},
                                   {}};
    Piece entry = EmptyButton(list, look, "Entry").Height(44).FillWidth().InRow().Gap(12).Padding({12, 0});
    entry.Align(engine::Align::Left);
    Symbol(entry, item.icon);
    Text(entry, name, {14, 20, 600});
    auto& button = entry.Get<engine::Button>();
    // An entry that is not allowed stays in its place but can't be tapped, unlike one that is not
    // visible, which is never added.
    button.SetInteractable(IsAllowed(item.action));
    button.onClick.Add(this, [action = item.action, prepare = std::move(prepare)] {
        // Has to run before the event, so that whoever hears ChangeLanguage already finds the new
        // locale. Ordinary entries pass no function, and calling an empty one would throw.
        if (prepare) prepare();
        UIEvents::Trigger_HamburgerButtonClick(action);
    });
}

void PanelHamburger::AddVersion(Piece list) {
    const ZelmoraSettings& build = ConfigurationInstaller::Instance().Build();
    std::string text = "Zelmora.\n" + Localized("MEN_14", "Versión") + ": " + build.runtimeVersion;
    // Without a build date in the settings, the date of the program itself is used. If that is
    // empty too, the version stands alone, without a comma.
    const std::string date = build.lastBuildDate.empty() ? engine::Visit::Current().ProgramDate()
                                                         : std::string(build.lastBuildDate);
    if (!date.empty()) text += ", " + date;
    // Outside production a further line says so.
    if (build.Environment != ENVIRONMENT::Production)
        text += "\n" + Localized("MEN_15", "Entorno de desarrollo");
    Piece place = Column(list).Padding({12, 12, 16, 20});
    Text(place, text, engine::type::Small).Tint(engine::Theme::Current().secondary);
}

}  // namespace app
