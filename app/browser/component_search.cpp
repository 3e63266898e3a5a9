#include "app/browser/component_search.h"

#include "app/core/texts/character.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/trimmed.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/panels/panel.h"
#include "engine/ui/interface.h"

namespace app {

using namespace engine::build;

static bool IsLongEnough(const std::string& text) {
    return CountCharacters(text) >= ComponentSearch::MIN_TEXTLENGTH_SEARCH;
}

void ComponentSearch::Build(const std::string& placeholder) {
    const float margin = Panel::MARGIN.GetSettingByCurrentPlatform();
    Piece place = Row(Owner(), "Search").FillWidth().Padding({margin, 0});
    Piece field = Field(place, placeholder, engine::FieldKind::Search);
    inputSearch = field;
    inputSearch->SetPadding({38, 44, 0, 0});
    // The button comes when there is enough to look for.
    Piece button = IconButton(field, "arrow-right", Localized("AST_05", "Buscar"));
    searchButton = button.Pin(engine::Align::Right);
    button.Hidden();

    inputSearch->onChange.Add(
        this, [this](const auto& text) { searchButton->Owner().SetActive(IsLongEnough(Trimmed(text))); });
    inputSearch->onSubmit.Add(this, &ComponentSearch::DoSearch);
    searchButton->onClick.Add(this, [this] { DoSearch(inputSearch->Text()); });
    // Whoever goes on by categories has done with it.
    UIEvents::OnSetBrowserLevel.Add(this, [this](int) { inputSearch->SetText(""); });
    UIEvents::OnAddToBreadCrumb.Add(this, [this](const auto&, const auto&) { inputSearch->SetText(""); });
}

std::any ComponentSearch::CollectData() const {
    return inputSearch->Text();
}

void ComponentSearch::Restore(const std::any& data) {
    inputSearch->SetText(std::any_cast<const std::string&>(data));
}

void ComponentSearch::DoSearch(const std::string& searchText) {
    const std::string wanted = Trimmed(searchText);
    if (!IsLongEnough(wanted)) return;
    // A keyboard on the screen would cover what is found.
    if (CurrentPlatform() != BuildPlatform::Desktop) engine::Interface::Select(nullptr);
    UIEvents::Trigger_SearchAssets(wanted);
}

}  // namespace app
