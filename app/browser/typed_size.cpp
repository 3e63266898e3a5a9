/*
 * Turns what people type as width, height and, if asked for, depth into one size in centimetres.
 * Build comes first: it keeps the limits and creates the fields, and their order in the list
 * decides which axis a number belongs to. From then on an edit of any field makes MeasuresConfig
 * read them all again, mark the wrong ones and raise onChange with a full size or with nothing.
 */
#include "app/browser/typed_size.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/core/texts/length.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/widgets/length_field.h"

namespace app {

using namespace engine::build;
using engine::Theme;

static constexpr float WIDEST = 1000;  // longer than any room needs

void TypedSize::Build(const Limits& itsLimits) {
    limits = itsLimits;
    Piece place = Piece(Owner()).Gap(10);
    Text(place, Localized("INF_26", "Escribe las medidas de tu objeto:"), engine::type::SectionTitle);
    Piece row = Row(place).FillWidth().Gap(10);
    AddField(row, Localized("INF_22", "Ancho"), WIDEST);
    AddField(row, Localized("INF_21", "Alto"), limits.highest);
    if (limits.hasDepth) AddField(row, Localized("INF_23", "Fondo"), WIDEST);

    const std::string side = PlainLength(limits.least);
    const std::string least = side + " × " + side + (limits.hasDepth ? " × " + side : "");
    Piece message = Row(place, "Limits").FillWidth().Gap(8).Align(engine::Align::TopLeft);
    warning = Symbol(message, "warning-circle", 18).Tint(Theme::Current().error).Hidden();
    const std::string hint =
        fmt::format("{} {} cm.\n{} {} cm.\n{} {} cm.", Localized("INF_27", "Las medidas mínimas son"), least,
                    Localized("INF_28", "El alto máximo es"), PlainLength(limits.highest),
                    Localized("INF_40", "Los demás lados pueden medir hasta"), PlainLength(WIDEST));
    extraInfo = Text(message, hint).FillWidth();
}

void TypedSize::AddField(engine::SceneObject& row, const std::string& name, float highest) {
    Piece column = Column(row, name).FillWidth().Gap(6);
    Text(column, name);
    engine::InputField& input = LengthField(column, name, LengthUnit::Centimetre);
    input.onChange.Add(this, [this](const auto&) { MeasuresConfig(); });
    sides.push_back({input, highest});
}

std::vector<std::string> TypedSize::Typed() const {
    std::vector<std::string> texts;
    for (const Side& side : sides) texts.push_back(side.field->Text());
    return texts;
}

void TypedSize::Type(const std::vector<std::string>& texts) {
    // The shorter list sets the end: three texts given to a form without depth fill two fields,
    // and the third is dropped.
    for (size_t i = 0; i < std::min(texts.size(), sides.size()); ++i) sides[i].field->SetText(texts[i]);
}

void TypedSize::MeasuresConfig() {
    const std::string problem = Localized("POP_03", "Medida incorrecta") + ". " + extraInfo->Text();
    std::vector<float> typed;
    bool isRefused = false;
    for (const auto& [field, highest] : sides) {
        const auto number = ReadLength(field->Text(), LengthUnit::Centimetre);
        const bool fits = number && *number >= limits.least && *number <= highest;
        if (fits) typed.push_back(*number);
        // An empty field isn't shown as wrong, yet it adds no number either, so the size is still
        // held back.
        const bool isWrong = !fits && !field->Text().empty();
        field->SetRefused(isWrong, isWrong ? problem : "");
        isRefused |= field->IsRefused();
    }
    warning->SetActive(isRefused);
    extraInfo->SetColor(isRefused ? Theme::Current().error : Theme::Current().ink);
    // Fewer numbers than fields means that one is empty or refused. The indices below rely on this
    // check.
    if (typed.size() < sides.size()) return onChange.Raise(std::nullopt);
    // Without depth there are just two numbers, so the third isn't read and z is 0.
    onChange.Raise(engine::Vector3{typed[0], typed[1], limits.hasDepth ? typed[2] : 0});
}

}  // namespace app
