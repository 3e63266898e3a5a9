#include "app/selector/unsaved_project_card.h"

#include "app/core/texts/localization_helper.h"
#include "app/projects/save_and_load_manager.h"
#include "app/selector/popup_project.h"
#include "app/selector/scene_button.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

static constexpr auto Localized = &LocalizationHelper::TextOr;

static void AddCard(Piece place, const SelectorLayout& layout, PopupProject& selector,
                    const SceneRecords& copies) {
    const SceneRecord latest = copies.front();
    const std::string name = SceneButton::NameOf(*latest);
    Piece card = Element(place, "Unsaved").FillWidth().Box(Theme::Current().activeLight, {14});
    (layout.HasTabBar() ? card.InColumn() : card.InRow().Align(Align::Left)).Padding({20, 18}).Gap(14);

    Piece texts = Column(card).FillWidth();
    Text(texts, Localized("SEL_49", "Tienes un proyecto sin guardar"), engine::type::Strong);
    std::string about = name + " · " + std::string(latest->createTimestamp);
    if (copies.size() > 1) about += " · " + Localized("SEL_52", "y más en Mis proyectos");
    Text(texts, about, engine::type::Small).Tint(Theme::Current().secondary);

    Piece ways = Row(card).Gap(10);
    const auto addWay = [&](const std::string& text, const engine::ControlLook& look, auto go) {
        auto& button = TextButton(ways, text, look).Get<engine::Button>();
        button.SetName(text + " " + name);
        button.onClick.Add(&selector, go);
    };
    addWay(Localized("SEL_51", "Descartar"), Theme::Current().Secondary(),
           [&selector, latest, name] { selector.DeleteProject(latest, name); });
    addWay(Localized("SEL_50", "Continuar"), Theme::Current().Primary(),
           [&selector, latest] { selector.OpenProject(latest); });
}

void OfferUnsavedProject(engine::SceneObject& column, const SelectorLayout& layout, PopupProject& selector) {
    Piece place = Column(column, "Unsaved").FillWidth();
    const engine::Ref<engine::SceneObject> here = place;
    SaveAndLoadManager::Instance().LoadAutoSaveSceneLowJsons().Then(
        [here, &layout, &selector](const SceneRecords& copies) {
            if (!here || copies.empty()) return;
            AddCard(Piece(*here).Padding({0, 0, 0, layout.gap}), layout, selector, copies);
        });
}

}  // namespace app
