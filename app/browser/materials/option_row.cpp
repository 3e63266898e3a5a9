/*
 * Builds a row of toggles in one group and reports a person's choice by its index. Make creates
 * the toggles in the order of the names and ties each to the component; Show sets the choice from
 * code without raising onChoose.
 */
#include "app/browser/materials/option_row.h"

namespace app {

using namespace engine::build;

static constexpr float HEIGHT = 44;  // for fingers

OptionRow& OptionRow::Make(engine::SceneObject& section, const std::vector<std::string>& names) {
    Piece row = Row(section, "Options").FillWidth().Gap(8);
    auto& group = row.Add<engine::ToggleGroup>();
    auto& made = row.Add<OptionRow>();
    for (const std::string& name : names) {
        const int index = static_cast<int>(made.options.size());
        auto& option = Option(row, name).FillWidth().Height(HEIGHT).Padding({4, 0}).Get<engine::Toggle>();
        option.SetGroup(&group);
        option.onChange.Add(&made, [&made, index](bool isOn) {
            if (!isOn || made.shown == index) return;
            made.shown = index;
            made.onChoose.Raise(index);
        });
        made.options.push_back(option);
    }
    return made;
}

void OptionRow::Show(int index) {
    // Set before the toggles change: the handler in Make then finds the index already shown and
    // raises nothing.
    shown = index;
    for (int i = 0; i < static_cast<int>(options.size()); ++i)
        options[static_cast<size_t>(i)]->SetOn(i == index);
}

}  // namespace app
