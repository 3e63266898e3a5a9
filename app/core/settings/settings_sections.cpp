/*
 * Decides which class a JSON object is read as: sections by their "sectionName", render options by
 * their "engine".
 */
#include "app/core/settings/settings_sections.h"

#include <array>

#include "app/core/settings/render_options.h"
#include "engine/io/json.h"
#include "engine/io/record_description.h"

namespace app {
namespace {

// Folds ASCII letters only. Texts of different length are unequal, so a mere prefix of a name
// doesn't match.
bool SameIgnoringCase(std::string_view a, std::string_view b) {
    const auto lower = [](char c) { return c >= 'A' && c <= 'Z' ? static_cast<char>(c + 32) : c; };
    return std::equal(a.begin(), a.end(), b.begin(), b.end(),
                      [&](char left, char right) { return lower(left) == lower(right); });
}

}  // namespace

const engine::RecordClass* ConfigurationSection::ClassOf(const nlohmann::ordered_json& section) {
    using engine::RecordClass;
    // A new section class has to be added here, or its sections are read as null and the installer
    // drops them.
    static const std::array KNOWN = {
        &RecordClass::Of<ZelmoraGlobalSettings>(), &RecordClass::Of<DefaultMaterials>(),
        &RecordClass::Of<ClientSettings>(),        &RecordClass::Of<VorlaneRenderOptions>(),
        &RecordClass::Of<CategoriesSettings>(),    &RecordClass::Of<PaymentSettings>(),
        &RecordClass::Of<BuildSettings>(),
    };
    const auto name = section.find("sectionName");
    // The type is checked first because get_ref throws on a value that isn't a string.
    if (name == section.end() || !name->is_string()) return nullptr;
    for (const RecordClass* known : KNOWN) {
        if (SameIgnoringCase(name->get_ref<const std::string&>(), known->Name())) return known;
    }
    return nullptr;
}

void RenderOptionsData::DescribeFields(engine::Fields<RenderOptionsData>& fields) {
    fields.ReadAs([](const engine::Json& options) {
        const auto engine = options.find("engine");
        // Unlike section names this is case-sensitive: "vorlane" or a missing key gives
        // CyclesRenderOptionsData.
        const bool isVorlane = engine != options.end() && *engine == "Vorlane";
        return engine::RecordClass::Find(isVorlane ? "VorlaneRenderOptionsData" : "CyclesRenderOptionsData",
                                         engine::RecordClass::Of<RenderOptionsData>());
    });
}

}  // namespace app
