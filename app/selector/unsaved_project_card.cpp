/*
 * Offers to continue or discard a project that is kept only on this device. Add places an empty
 * column and starts loading the autosaved copies; when they arrive, Show fills it with a card for
 * the first one, or leaves it empty if there are none. Both buttons hand that copy to the
 * PopupProject, which does the work.
 */
#include "app/selector/unsaved_project_card.h"

#include "app/core/texts/localization_helper.h"
#include "app/projects/save_and_load_manager.h"
#include "app/selector/popup_project.h"
#include "app/selector/scene_button.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

void UnsavedProjectCard::Add(engine::SceneObject& column, const SelectorLayout& layout,
                             PopupProject& selector) {
    auto& card = Column(column, "Unsaved").FillWidth().Add<UnsavedProjectCard>();
    // Only the address is kept, so the layout has to outlive the card, as the static ones from
    // SelectorLayout::For do.
    card.layout = &layout;
    card.selector = selector;
    card.Offer();
}

void UnsavedProjectCard::Offer() {
    // The copies arrive later, when the card may already be gone.
    const engine::Ref<UnsavedProjectCard> self = *this;
    SaveAndLoadManager::Instance()
        .LoadAutoSaveSceneLowJsons(engine::Visit::LONG_PATIENCE)
        .Then([self](const SceneRecords& copies) {
            if (self) self->Show(copies);
        });
}

void UnsavedProjectCard::Show(const SceneRecords& copies) {
    // Removes what an earlier call has built, so that there is never a second card.
    for (engine::SceneObject* shown : Owner().Children()) engine::Scene::DestroyNow(shown);
    // The gap belongs to the card: without copies the column takes no space from what follows.
    Piece place = Piece(Owner()).Padding({0, 0, 0, copies.empty() ? 0 : layout->gap});
    if (copies.empty()) return;
    // Relies on the order of the list: the first copy is the one offered, and the others are only
    // hinted at below.
    const SceneRecord latest = copies.front();
    const std::string name = SceneButton::NameOf(*latest);
    Piece card = Element(place, "Card").FillWidth().Box(Theme::Current().activeLight, {14});
    (layout->HasTabBar() ? card.InColumn() : card.InRow().Align(Align::Left)).Padding({20, 18}).Gap(14);

    // Decides the wording: changes to a project that is in the cloud, or a project that isn't
    // there at all.
    const bool isInCloud = SaveAndLoadManager::HoldsOnlyChanges(*latest);
    Piece texts = Column(card).FillWidth();
    Text(texts,
         isInCloud ? Localized("SEL_64", "Tienes cambios sin guardar")
                   : Localized("SEL_49", "Tienes un proyecto sin guardar"),
         engine::type::SectionTitle);
    std::string about = name + " · " + SceneButton::DateOf(*latest);
    if (copies.size() > 1) about += " · " + Localized("SEL_52", "y más en Mis proyectos");
    Text(texts, about, engine::type::Small).Tint(Theme::Current().secondary);
    // Some browsers delete what a page has kept after a week without a visit.
    Text(texts,
         isInCloud
             ? Localized("SEL_65", "Solo están en este navegador: guárdalos en la nube para no perderlos.")
             : Localized("SEL_63", "Solo está en este navegador: guárdalo en la nube para no perderlo."),
         engine::type::Small)
        .FillWidth()
        .Tint(Theme::Current().secondary);

    Piece ways = Row(card).Gap(10);
    const auto addWay = [&](const std::string& text, const engine::ControlLook& look, auto go) {
        auto& button = TextButton(ways, text, look).Get<engine::Button>();
        // The name adds the project to the visible word, as in "Continuar Casa", so that the
        // button can be understood by itself.
        button.SetName(text + " " + name);
        button.onClick.Add(selector.Get(), go);
    };
    // Record and name are captured by value, because Show has long returned when a button is
    // clicked.
    addWay(Localized("SEL_51", "Descartar"), Theme::Current().Secondary(),
           [this, latest, name] { selector->DeleteProject(latest, name); });
    addWay(Localized("SEL_50", "Continuar"), Theme::Current().Primary(),
           [this, latest] { selector->OpenProject(latest); });
}

}  // namespace app
