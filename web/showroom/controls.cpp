/*
 * Builds the panel that shows the interface's controls in their states, and decides how the panel
 * and the room share the screen. `MakeControls` makes one scrolling page and lets each helper
 * append its lines to it in turn, so the order of the calls is the order on screen.
 * `RoomBesideControls` is the single source of the split: the panel reads it each frame here, and
 * the room's camera reads it for its viewport, so the two meet without a gap.
 */
#include <fmt/format.h>

#include "engine/object/scene.h"
#include "engine/ui/build.h"
#include "web/showroom/showroom.h"

namespace showroom {

using namespace engine::build;
using engine::Align;
using engine::Color;
using engine::ControlLook;
using engine::SceneObject;
using engine::Theme;
namespace type = engine::type;

namespace {

// A caption, four states and the four gaps of 4 between them take 104 + 4 * 128 + 16 = 632, which
// is the panel's 680 less the page's padding of 24 on both sides. Change one of these and the
// others have to follow.
constexpr float CAPTION_WIDTH = 104, STATE_WIDTH = 128, PANEL_WIDTH = 680;

Piece StateCell(SceneObject& row) {
    return Row(row, "State").Width(STATE_WIDTH).Align(Align::Left);
}

Piece Line(SceneObject& page, std::string_view caption) {
    Piece line = Row(page).FillWidth().Gap(4).Padding({0, 7}).Align(Align::Left);
    Text(line, caption, type::Strong).Width(CAPTION_WIDTH);
    return line;
}

// Beside the room where there is width for both, else below it.
class PanelPlace : public engine::Component {
public:
    // Repeated each frame so that the panel follows a resized window. A room width of exactly 1
    // marks the stacked layout, where the panel spans the full width from 0 up to the room's lower
    // edge at 0.5. Otherwise it starts where the room ends and has the full height.
    void OnFrame() override {
        const engine::Rect room = RoomBesideControls();
        Get<engine::RectTransform>()
            ->SetAnchors({room.width == 1 ? 0 : room.width, 0}, {1, room.width == 1 ? room.y : 1})
            .SetInsets({});
    }
};

// The look of one state, kept whatever the pointer does.
ControlLook Frozen(ControlLook look, Color engine::StateColors::*state) {
    // The member pointer picks one colour, which then fills all the states. `look` was passed by
    // value, so the theme's own look stays as it was.
    const auto freeze = [state](engine::StateColors& colors) {
        colors = engine::StateColors::All(colors.*state);
    };
    freeze(look.fill);
    if (look.content) freeze(*look.content);
    if (look.outline) freeze(*look.outline);
    return look;
}

// One control a state: it answers to people in the first place, and shows the other states beside it.
template <class Make>
void States(SceneObject& page, std::string_view caption, const ControlLook& look, const Make& make) {
    // The first cell stays live. The next two are frozen because the pointer can't hold them in
    // their state, while the last needs no freezing: a control that is switched off shows that
    // state by itself.
    Piece line = Line(page, caption);
    make(StateCell(line), look);
    make(StateCell(line), Frozen(look, &engine::StateColors::highlighted));
    make(StateCell(line), Frozen(look, &engine::StateColors::pressed));
    make(StateCell(line), look).template Get<engine::Control>().SetInteractable(false);
}

void AddButtons(SceneObject& page) {
    Piece header = Row(page).FillWidth().Gap(4);
    Text(header, "", type::Small).Width(CAPTION_WIDTH);
    for (const char* state : {"Normal", "Encima", "Pulsado", "Desactivado"}) {
        Text(StateCell(header), state, type::Small);
    }
    Divider(page);
    const auto button = [](const char* text) {
        // Only the pointer is kept, so `text` has to outlive the maker, as the string literals
        // below do.
        return [text](SceneObject& cell, const ControlLook& look) { return TextButton(cell, text, look); };
    };
    States(page, "Principal", Theme::Current().Primary(), button("Guardar"));
    States(page, "Secundario", Theme::Current().Secondary(), button("Cancelar"));
    States(page, "Crear imagen", Theme::Current().Scene(), button("Crear Imagen"));
    States(page, "Barra", Theme::Current().Quiet(), [](SceneObject& cell, const ControlLook& look) {
        return IconButton(cell, "share-network", "Compartir", look);
    });
}

void AddToggles(SceneObject& page) {
    // Fills the first three state columns with the control as made, switched on, and disabled.
    const auto pair = [&page](const char* caption, const auto& make) {
        Piece line = Line(page, caption);
        make(StateCell(line));
        make(StateCell(line)).template Get<engine::Toggle>().SetOn(true);
        make(StateCell(line)).template Get<engine::Control>().SetInteractable(false);
    };
    pair("Interruptor", [](SceneObject& cell) { return Switch(cell, "Todas"); });
    pair("Casilla", [](SceneObject& cell) { return Checkbox(cell, "Recordar"); });

    Piece line = Line(page, "Opciones");
    auto& group = line.Add<engine::ToggleGroup>();
    for (const auto& [icon, name] :
         {std::pair{"sun-horizon", "Amanecer"}, {"sun", "Soleado"}, {"moon-stars", "Noche"}}) {
        // The group is set before the state, so that it already knows its members when "Soleado"
        // goes on.
        Option(line, name, icon)
            .Get<engine::Toggle>()
            .SetGroup(&group)
            .SetOn(std::string_view(name) == "Soleado");
    }
}

void AddFields(SceneObject& page) {
    Piece texts = Line(page, "Texto").Gap(8);
    Field(texts, "Nombre de la escena").Width(200);
    Field(texts, "Contraseña", engine::FieldKind::Password).Width(130);
    Piece states = Line(page, "").Gap(8);
    Field(states, "Con error").Width(200).Get<engine::InputField>().SetRefused(true).SetText("420");
    Field(states, "Desactivado").Width(130).Get<engine::InputField>().SetInteractable(false);
    Choice(Line(page, "Lista"), "Elige una marca", {"Orvanta", "Alba", "Lino"}).Width(200);
}

void AddSliders(SceneObject& page) {
    Piece line = Line(page, "Intensidad");
    engine::Slider& slider = Track(line, 0, 2, "Intensidad").Width(200).Get<engine::Slider>();
    const engine::Ref<engine::Label> value = Text(line, "0,0", type::Strong);
    // The listener is added before the first `SetValue`, so that the label can follow that change
    // too.
    slider.onChange.Add(value.Get(), [value](float now) {
        std::string text = fmt::format("{:.1f}", now);
        // Puts a decimal comma in place of the point, which is at index 1 only while a single
        // digit precedes it: 0.94 gives "0.9" and then "0,9". With a range that reached 10, "10.0"
        // would become "1,.0".
        text[1] = ',';
        value->SetText(text);
    });
    slider.SetValue(0.9f);
    Dial(Line(page, "Dirección"), 96, 0, 360, "Dirección del sol").Get<engine::Slider>().SetValue(0.3f);
}

// Ten thousand rows, of which only those in sight exist.
void AddList(SceneObject& page) {
    Text(page, "10.000 filas", type::Strong);
    Piece rowTemplate = Row(page, "Product").FillWidth().Padding({8, 0}).Gap(10).Align(Align::Left);
    Symbol(rowTemplate, "couch");
    Text(rowTemplate, "", type::Body);
    Piece list = Rows(page, rowTemplate, 40)
                     .FillWidth()
                     .Height(200)
                     .Box(Theme::Current().white, Theme::Current().Card());
    auto& rows = list.Get<engine::RowList>();
    // The text depends on the index alone, which counts from zero: index 41 reads "Producto 42".
    // The handler must be there before `Show` asks for rows.
    rows.onFill.Add(&rows, [](int index, SceneObject& row) {
        row.GetBelow<engine::Label>()->SetText("Producto " + std::to_string(index + 1));
    });
    rows.Show(10000);
}

}  // namespace

engine::Rect RoomBesideControls() {
    const float width = engine::Host::Current().display.Shape().size.x;
    // Below 680 * 1.6 = 1088 the room takes the upper half and the panel the lower. From there on
    // the panel keeps its 680 and the room gets the rest: at a width of 1700 that is 1 - 0.4 =
    // 0.6.
    return width < PANEL_WIDTH * 1.6f ? engine::Rect{0, 0.5f, 1, 0.5f}
                                      : engine::Rect{0, 0, 1 - PANEL_WIDTH / width, 1};
}

void MakeControls() {
    SceneObject& canvas = engine::Canvas::Make("Controls");
    Piece panel = Column(canvas, "Panel").Stretch().Box(Theme::Current().white, Theme::Floating());
    // Takes over from `Stretch`, whose anchors it replaces in each frame.
    panel.Add<PanelPlace>();
    Piece page(Inside(Scroll(panel).Fill()));
    page.Padding(24).Gap(10);
    Text(page, "Estados de los controles", type::PanelTitle);
    AddButtons(page);
    AddToggles(page);
    AddFields(page);
    AddSliders(page);
    AddList(page);
    MarkedText(page,
               "Texto con <b>negrita</b>, <u>subrayado</u>, <s>tachado</s> y un <link=help>enlace</link>.");
    Text(page, "<script>alert('inofensivo')</script>", type::Small);
}

}  // namespace showroom
