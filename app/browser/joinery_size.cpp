#include "app/browser/joinery_size.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/catalogue/records/object_json.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/wall_build_mode.h"
#include "engine/io/culture.h"

namespace app {

using namespace engine::build;
using engine::Theme;

static constexpr auto Localized = &LocalizationHelper::TextOr;
static constexpr float LINTEL = 0.25f;  // metres of wall above it

float JoinerySize::GetMaximunHeight() {
    return std::round((WallBuildMode::buildHeight - LINTEL) * 100);
}

static engine::Ref<engine::InputField> AddField(engine::SceneObject& row, const std::string& name) {
    Piece column = Column(row, name).FillWidth().Gap(6);
    Text(column, name);
    Piece field = Field(column, name, engine::FieldKind::Number).Called(name);
    Text(field, "cm").Tint(Theme::Current().secondary).Pin(engine::Align::Right, {-12, 0});
    field.Get<engine::InputField>().SetPadding({12, 36, 0, 0});
    return field;
}

void JoinerySize::Build(const std::shared_ptr<ObjectJson>& product) {
    m_objectJson = product;
    Piece place = Piece(Owner()).Gap(10);
    Text(place, Localized("INF_26", "Define las medidas de tu objeto:"), engine::type::Strong);
    Piece fields = Row(place).FillWidth().Gap(10);
    length = AddField(fields, Localized("INF_22", "Ancho"));
    height = AddField(fields, Localized("INF_21", "Alto"));
    const std::string text =
        fmt::format("{0} {1}cm x {1}cm.\n{2} {3}cm", Localized("INF_27", "Las medidas mínimas son"),
                    MIN_SCALABLEJOINERY_SIZE, Localized("INF_28", "El alto máximo es"), GetMaximunHeight());
    limits = Text(place, text).FillWidth();
    limits->Get<engine::Label>()->SetAnnounced(true);
    for (const auto& field : {length, height})
        field->onChange.Add(this, [this](const auto&) { MeasuresConfig(); });
}

// People type a point or a comma.
static std::optional<float> Read(const std::string& typed) {
    std::string text = typed;
    std::replace(text.begin(), text.end(), ',', '.');
    const auto number = engine::ReadNumber(text, engine::INVARIANT);
    return number ? std::optional(static_cast<float>(*number)) : std::nullopt;
}

void JoinerySize::MeasuresConfig() {
    const auto newLength = Read(length->Text()), newHeight = Read(height->Text());
    const bool lengthFits = newLength && *newLength >= MIN_SCALABLEJOINERY_SIZE;
    const bool heightFits =
        newHeight && *newHeight >= MIN_SCALABLEJOINERY_SIZE && *newHeight <= GetMaximunHeight();
    length->SetRefused(!lengthFits && !length->Text().empty());
    height->SetRefused(!heightFits && !height->Text().empty());
    const bool isRefused = length->IsRefused() || height->IsRefused();
    limits->Get<engine::Label>()->SetColor(isRefused ? Theme::Current().error : Theme::Current().ink);
    const bool fits = lengthFits && heightFits;
    if (fits) {
        m_objectJson->info.newDimensions.length = *newLength * 10;
        m_objectJson->info.newDimensions.height = *newHeight * 10;
    }
    onChange.Raise(fits);
}

}  // namespace app
