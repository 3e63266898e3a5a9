#include "app/ui/widgets/length_field.h"

namespace app {

using namespace engine::build;

engine::InputField& LengthField(engine::SceneObject& parent, const std::string& name, LengthUnit unit) {
    const bool isMetre = unit == LengthUnit::Metre;
    Piece field = Field(parent, "", engine::FieldKind::Number).Called(name);
    engine::SceneObject& beside = Text(field, isMetre ? "m" : "cm")
                                      .Tint(engine::Theme::Current().secondary)
                                      .Pin(engine::Align::Right, {-12, 0});
    auto& input = field.Get<engine::InputField>();
    input.SetPadding({12, isMetre ? 28.0f : 36.0f, 0, 0});
    input.onChange.Add(&beside, [&beside](const std::string& typed) {
        beside.SetActive(typed.find_first_of("cCmM") == std::string::npos);
    });
    return input;
}

}  // namespace app
