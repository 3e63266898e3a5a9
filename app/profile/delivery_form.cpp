/*
 * Lays out the fields of a delivery record and moves values between them and the record. Most text
 * fields are tied to a member of the record through the list of entries, which Show, Read and
 * ValidateData all walk; the lists and the dial code are handled one by one. The chosen country
 * decides which provinces are offered and what kind of postal code is expected. Whatever people
 * change raises onChange, while values that Show puts in do not. AskForConsent has to come before
 * Show if the record's consent is to appear.
 */
#include "app/profile/delivery_form.h"

#include <algorithm>
#include <array>

#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "engine/ui/interface.h"

namespace app {

using namespace engine::build;
using engine::FieldKind;
using Data = DeliveryAssetData;
using Restriction = TextRestrictionMethod;

static constexpr const char* HOME_COUNTRY = "ES";  // where most buyers live

// Records name countries and documents in Spanish, whatever people read.
struct DocumentKind {
    // The name is what goes into the record; the key leads to the text that people read.
    const char *key, *name;
};
// The list on the form has the same order, and Read takes the chosen index straight into this
// array.
static constexpr std::array<DocumentKind, 3> DOCUMENTS = {
    {{"USR_08", "DNI"}, {"USR_09", "NIE"}, {"USR_10", "Pasaporte"}}};

// --- The fields ---

// Two fields beside each other, where there is room.
static Piece AddLine(engine::SceneObject& form) {
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    return (isPhone ? Column(form, "Line") : Row(form, "Line").Align(engine::Align::TopLeft))
        .FillWidth()
        .Gap(isPhone ? 16.f : 20.f);
}

DeliveryForm& DeliveryForm::Make(engine::SceneObject& column) {
    auto& form = Column(column, "Form").FillWidth().Gap(16).Add<DeliveryForm>();
    form.Build();
    return form;
}

void DeliveryForm::Build() {
    engine::SceneObject& form = Owner();
    Piece person = AddLine(form);
    AddText(person, &Data::userName, Localized("REG_08", "Nombre"), FieldKind::GivenName);
    AddText(person, &Data::lastName, Localized("REG_09", "Apellidos"), FieldKind::FamilyName);

    Piece contact = AddLine(form);
    // The address is shown and saved with the rest, but can't be edited here.
    AddText(contact, &Data::email, Localized("LOG_01", "E-mail"), FieldKind::Email, Restriction::Email)
        .inputField->SetInteractable(false);
    AddPhone(contact);

    Piece identity = AddLine(form);
    std::vector<std::string> documents;
    for (const DocumentKind& one : DOCUMENTS) documents.push_back(Localized(one.key, one.name));
    documentIdType = AddList(identity, Localized("USR_07", "Documento"), documents);
    AddText(identity, &Data::documentNumber, Localized("USR_11", "Número del documento"), FieldKind::Text)
        .canBeEmptyRestriction = true;

    Piece street = AddLine(form);
    AddText(street, &Data::address, Localized("USR_12", "Dirección"), FieldKind::Street);
    AddText(street, &Data::furtherAddress, Localized("USR_13", "Piso, puerta, escalera"),
            FieldKind::StreetDetails)
        .canBeEmptyRestriction = true;

    Piece town = AddLine(form);
    zipCode = AddText(town, &Data::zipCode, Localized("USR_14", "Código postal"), FieldKind::PostalCode);
    AddText(town, &Data::city, Localized("USR_15", "Ciudad"), FieldKind::City);

    Piece land = AddLine(form);
    // Kept as a member because the list only gives an index: names and countries must stay in the
    // same order.
    countries = LocationHelper::GetCountriesByName();
    std::vector<std::string> names;
    for (const Country* one : countries) names.push_back(one->GetNameLanguage());
    country = AddList(land, Localized("USR_16", "País"), names, FieldKind::Country);
    // None to begin with: nobody would notice it, and the order would go there.
    province = AddList(land, Localized("USR_17", "Provincia"), {}, FieldKind::Province,
                       Localized("USR_29", "Elige una provincia"));
    // Has to wait until the postal code and the province exist, since FollowCountry changes both.
    country->dropdownField->onChange.Add(this, &DeliveryForm::FollowCountry);
    for (const Country* one : countries) {
        // Found by its code, as the name in the list depends on the language.
        if (one->countryShortCode != HOME_COUNTRY) continue;
        country->SetOption(one->GetNameLanguage());
        // Only a start: a country chosen later doesn't change the dial code.
        phone->SetOption(one->dialCode);
    }
}

void DeliveryForm::AskForConsent() {
    Piece consent = Checkbox(
        Owner(), Localized("PAY_FORM_27", "La tienda puede conservar estos datos para otras compras"));
    // Without this call the toggle stays null, and Read takes that for consent.
    consentView = consent.FillWidth();
    consentView->onChange.Add(this, [this](bool) { Changed(); });
}

InputFieldDataBlock& DeliveryForm::AddText(Piece place, Field field, const std::string& title, FieldKind kind,
                                           Restriction restriction) {
    auto& block = InputFieldDataBlock::Make(place, title, restriction);
    block.inputField->SetKind(kind);
    block.inputField->onChange.Add(this, [this](const std::string&) { Changed(); });
    // The order of these calls is the order in which ValidateData looks for the first wrong field.
    texts.push_back({field, block});
    return block;
}

void DeliveryForm::AddPhone(Piece place) {
    phone = DropdownInputFieldDataBlock::Make(place, Localized("USR_05", "Teléfono"),
                                              Localized("USR_06", "Prefijo"), Restriction::DigitsSpace);
    std::vector<std::string> codes;
    for (const Country& one : LocationHelper::GetCountriesDataInApp()) {
        // Countries may share a code, as the United States and Canada do; it is offered once,
        // where it first turns up.
        if (std::find(codes.begin(), codes.end(), one.dialCode) == codes.end()) codes.push_back(one.dialCode);
    }
    phone->SetDropdownOptions(codes);
    phone->dropdownField->SetKind(FieldKind::DialCode);
    phone->inputField->SetKind(FieldKind::Phone);
    phone->dropdownField->onChange.Add(this, [this](int) { Changed(); });
    phone->inputField->onChange.Add(this, [this](const std::string&) { Changed(); });
    // Covers the number alone. The code before it is a list, which Show and Read treat separately.
    texts.push_back({&Data::phone, *phone});
}

engine::Ref<DropdownDataBlock> DeliveryForm::AddList(Piece place, const std::string& title,
                                                     const std::vector<std::string>& options, FieldKind kind,
                                                     const std::string& invitation) {
    auto& block = DropdownDataBlock::Make(place, title, invitation);
    block.SetDropdownOptions(options);
    block.dropdownField->SetKind(kind);
    block.dropdownField->onChange.Add(this, [this](int) { Changed(); });
    return block;
}

void DeliveryForm::FollowCountry(int index) {
    // A negative index means that nothing is chosen, so there is no country to look up.
    if (index < 0) return;
    const Country& chosen = *countries[static_cast<size_t>(index)];
    std::vector<std::string> names;
    for (const Regions& region : chosen.regions) names.push_back(region.name);
    // Equal lists are left alone, so choosing the same country again doesn't rebuild the
    // provinces.
    if (names != province->dropdownField->Options()) province->dropdownField->SetOptions(names);
    const bool isAtHome = chosen.countryShortCode == HOME_COUNTRY;
    // Spanish postal codes are all digits, such as 28013; others may have letters, such as SW1A
    // 1AA.
    zipCode->inputField->SetKind(isAtHome ? FieldKind::PostalNumber : FieldKind::PostalCode);
}

void DeliveryForm::Changed() {
    // The fields' own events also end up here while Show fills them in; the flag keeps a loaded
    // record from passing for an edit.
    if (!isShowing) onChange.Raise();
}

// --- What stands in them ---

void DeliveryForm::Show(const DeliveryAssetData& record) {
    isShowing = true;
    for (const auto& [field, block] : texts) block->inputField->SetText(record.*field);
    phone->SetOption(record.phoneCode);
    for (const DocumentKind& one : DOCUMENTS) {
        const std::string shown = Localized(one.key, one.name);  // which older records have
        // Takes the Spanish name as well as the one in the current language. If neither fits, the
        // list stays as it was.
        if (record.documentIdType == one.name || record.documentIdType == shown)
            documentIdType->SetOption(shown);
    }
    for (const Country* one : countries) {
        // Compares the name that records use but chooses by the one people read.
        if (record.country == one->countryName) country->SetOption(one->GetNameLanguage());
    }
    // Comes after the country, which decides what provinces there are. Clearing first drops the
    // choice left from the record before.
    province->dropdownField->SetValue(-1);
    province->SetOption(record.province);
    if (consentView) consentView->SetOn(record.consentDataSave == 1);
    isShowing = false;
}

DeliveryAssetData DeliveryForm::Read() const {
    DeliveryAssetData record;
    for (const auto& [field, block] : texts) record.*field = block->inputField->Text();
    record.phoneCode = phone->GetSelectedOptionString();
    // Stores the Spanish name whatever the list shows: index 2 gives "Pasaporte". Something must
    // be chosen, since -1 stands for no choice and is no valid index; the same holds for the
    // country below.
    record.documentIdType = DOCUMENTS[static_cast<size_t>(documentIdType->dropdownField->Value())].name;
    record.country = countries[static_cast<size_t>(country->dropdownField->Value())]->countryName;
    record.province = province->GetSelectedOptionString();
    // Becomes 1 or 0. A form that doesn't ask counts as agreed.
    record.consentDataSave = !consentView || consentView->IsOn();
    return record;
}

bool DeliveryForm::ValidateData() {
    DataBlock* firstWrong = nullptr;
    const auto check = [&firstWrong](DataBlock& block, engine::Control& control) {
        // The block is validated before firstWrong is looked at; the other way round, the blocks
        // after the first wrong one wouldn't be marked. With a bad e-mail and a bad city both get
        // their message, and the e-mail is selected.
        if (block.ValidateData() || firstWrong) return;
        firstWrong = &block;
        control.Select();
    };
    for (const Entry& entry : texts) check(*entry.block, *entry.block->inputField);
    // Checked last because it stands below the text fields, which keeps the first wrong one the
    // topmost.
    check(*province, *province->dropdownField);
    if (firstWrong) engine::Interface::Reveal(*firstWrong->Get<engine::RectTransform>());
    return !firstWrong;
}

}  // namespace app
