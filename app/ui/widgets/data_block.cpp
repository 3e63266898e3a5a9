/*
 * Builds labelled form fields that check their own content and write what is wrong below. Make
 * lays out title, control and a hidden status text; ValidateData marks the control, shows or hides
 * the message and returns whether all is well. Until a control has been marked, changes to it are
 * not checked; from then on each change checks it again until it passes. The block with both a
 * list and a text reuses the text block's Build and puts its list into the row that Build returns.
 */
#include "app/ui/widgets/data_block.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"

namespace app {

using namespace engine::build;

constexpr float DIAL_CODE_WIDTH = 110;

static engine::Ref<engine::Label> AddTitle(engine::SceneObject& block, const std::string& title) {
    return Text(block, title, engine::type::Strong);
}

void DataBlock::AddStatusText() {
    statusText = Text(Owner(), "").FillWidth().Hidden();
}

void DataBlock::ShowStatusText(const std::string& text) {
    statusText->SetText(text);
    // An empty text hides the label, so a field without an error shows no blank line.
    statusText->Owner().SetActive(!text.empty());
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    if (style) statusText->SetColor(style->GetColor(errorColor));
}

static Piece MakeBlock(engine::SceneObject& column, const std::string& title) {
    return Column(column, title).FillWidth().Gap(6);
}

// --- A text ---

InputFieldDataBlock& InputFieldDataBlock::Make(engine::SceneObject& column, const std::string& title,
                                               TextRestrictionMethod restriction) {
    auto& block = MakeBlock(column, title).Add<InputFieldDataBlock>();
    block.Build(title, restriction);
    return block;
}

// Forms that ask for something more special say so themselves.
static engine::FieldKind KindOf(TextRestrictionMethod restriction) {
    // This picks the kind of field; the text itself is judged in ErrorIn.
    switch (restriction) {
        case TextRestrictionMethod::Email:
            return engine::FieldKind::Email;
        case TextRestrictionMethod::Digits:
        case TextRestrictionMethod::Float:
            return engine::FieldKind::Number;
        default:
            return engine::FieldKind::Text;
    }
}

Piece InputFieldDataBlock::Build(const std::string& name, TextRestrictionMethod restriction) {
    textRestrictionMethod = restriction;
    title = AddTitle(Owner(), name);
    Piece row = Row(Owner()).FillWidth().Gap(8);
    inputField = Field(row, "", KindOf(restriction)).Called(name);
    AddStatusText();
    // Who mends it sees at once that it is right now.
    inputField->onChange.Add(this, [this](const std::string&) {
        if (inputField->IsRefused()) ValidateData();
    });
    return row;
}

bool InputFieldDataBlock::ValidateData() {
    const std::string error = ErrorIn(inputField->Text());
    EnableStatusText(!error.empty(), error);
    return error.empty();
}

std::string InputFieldDataBlock::ErrorIn(const std::string& text) const {
    // Emptiness is settled first, so neither the objection nor the restriction below gets an empty
    // text.
    if (text.empty() && canBeEmptyRestriction) return "";
    if (text.empty()) return TextRestriction::RestrictionFailText(TextRestrictionMethod::Empty);
    // An objection replaces the restriction instead of adding to it; an empty answer from it means
    // the text is accepted.
    if (objection) return objection(text);
    const bool isSound = TextRestriction::CheckRestriction(text, textRestrictionMethod);
    return isSound ? "" : TextRestriction::RestrictionFailText(textRestrictionMethod);
}

void InputFieldDataBlock::EnableStatusText(bool enable, const std::string& errorText) {
    inputField->SetRefused(enable, errorText);
    ShowStatusText(enable ? errorText : "");
}

// --- A list ---

void DropdownChoice::SetDropdownOptions(const std::vector<std::string>& options) {
    dropdownField->SetOptions(options);
    // The first entry is picked at once, so a filled list doesn't wait for a choice; an empty one
    // has no entry 0 to pick.
    if (!options.empty()) dropdownField->SetValue(0);
}

std::string DropdownChoice::GetSelectedOptionString() const {
    return dropdownField->Text();
}

void DropdownChoice::SetOption(const std::string& optionString) {
    const auto& options = dropdownField->Options();
    const auto found = std::find(options.begin(), options.end(), optionString);
    // A text that isn't in the list leaves the choice as it was; of equal entries the first is
    // taken.
    if (found != options.end()) dropdownField->SetValue(static_cast<int>(found - options.begin()));
}

DropdownDataBlock& DropdownDataBlock::Make(engine::SceneObject& column, const std::string& title,
                                           const std::string& invitation) {
    Piece place = MakeBlock(column, title);
    auto& block = place.Add<DropdownDataBlock>();
    block.title = AddTitle(place, title);
    block.dropdownField = Choice(place, invitation, {}).Called(title);
    block.AddStatusText();
    block.statusText->SetAnnounced(true);
    block.dropdownField->onChange.Add(&block, [&block](int) {
        // IsChosen is the error mark that ValidateData sets, so a first choice isn't checked, but
        // one after a complaint clears it.
        if (block.dropdownField->IsChosen()) block.ValidateData();
    });
    return block;
}

bool DropdownDataBlock::ValidateData() {
    // A value below zero means no choice; with an empty list there is nothing to choose, so that
    // passes.
    const bool isMissing = dropdownField->Value() < 0 && !dropdownField->Options().empty();
    dropdownField->SetChosen(isMissing);  // fields look like that when something is wrong
    ShowStatusText(isMissing ? Localized("ERR_10", "Elige una opción") : "");
    return !isMissing;
}

DropdownInputFieldDataBlock& DropdownInputFieldDataBlock::Make(engine::SceneObject& column,
                                                               const std::string& title,
                                                               const std::string& listName,
                                                               TextRestrictionMethod restriction) {
    auto& block = MakeBlock(column, title).Add<DropdownInputFieldDataBlock>();
    Piece row = block.Build(title, restriction);
    Piece list = Choice(row, "", {}).Called(listName);
    list.Rect().SetSizing(engine::Sizing::Own, engine::Sizing::Own);
    list.Width(DIAL_CODE_WIDTH);
    // The list was added after the field; index 0 moves it in front.
    static_cast<engine::SceneObject&>(list).SetIndex(0);
    block.dropdownField = list;
    return block;
}

// --- The keyboard ---

void LinkTabOrder(const std::vector<engine::Ref<engine::Control>>& controls) {
    // The remainder closes the ring: of three controls, the last gets (2 + 1) % 3 = 0, the first;
    // a single one leads to itself.
    for (size_t i = 0; i < controls.size(); ++i)
        controls[i]->SetNext(controls[(i + 1) % controls.size()].Get());
}

}  // namespace app
