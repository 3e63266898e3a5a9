// Puts an interface together, a line an element, so that the code reads like the picture:
//     Piece card = Column(host).Width(440).Padding({28, 28, 28, 24}).Gap(8).Box(theme.white, theme.Popup());
//     popup.title = Text(card, "¿Guardar los cambios?", type::PanelTitle);
//     Piece buttons = Row(card).FillWidth().Gap(10).Align(Align::Right);
//     popup.cancelButton = TextButton(buttons, "No guardar", theme.Secondary());
//     popup.OKButton = TextButton(buttons, "Guardar", theme.Primary());
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/element_group.h"
#include "engine/ui/input_field.h"
#include "engine/ui/row_list.h"
#include "engine/ui/slider.h"
#include "engine/ui/theme.h"
#include "engine/ui/toggle.h"

namespace engine::build {

// An element under construction. It turns into a reference to whichever component is asked for, its own or
// the first below. A new one is as large as its content.
class Piece {
public:
    explicit Piece(SceneObject& object) : object(&object) {}

    operator SceneObject&() const { return *object; }
    operator Ref<SceneObject>() const { return *object; }
    template <class T>
    operator Ref<T>() const {
        return Find<T>();
    }
    template <class T>
    T& Get() const {
        return *Ref<T>(Find<T>());  // throws where there is none
    }
    template <class T>
    T& Add() const {
        return object->Add<T>();
    }
    RectTransform& Rect() const { return object->GetOrAdd<RectTransform>(); }

    Piece& Width(float width);
    Piece& Height(float height);
    Piece& Size(float width, float height) { return Width(width).Height(height); }
    Piece& FillWidth();  // what a group has left, or all that the parent has
    Piece& FillHeight();
    Piece& Fill() { return FillWidth().FillHeight(); }
    Piece& MaxWidth(float width);

    // Where no group arranges it.
    Piece& Pin(engine::Align corner, Vector2 offset = {});
    Piece& Stretch(Insets insets = {});
    // Along a whole side of the parent, which is Left, Right, Top or Bottom.
    Piece& Dock(engine::Align side, float thickness, Insets insets = {});
    Piece& OutsideGroup();

    // Its children in a row or a column, and how; a text's lines are aligned too.
    Piece& InRow();
    Piece& InColumn();
    Piece& Padding(Insets insets);
    Piece& Gap(float gap);
    Piece& Gap(Vector2 columnsAndRows);
    Piece& Align(engine::Align place);

    Piece& Box(Color color, BoxLook look = {});
    Piece& Edge(engine::Align side);  // a thin line there
    Piece& Tint(Color color);         // of its text, icon or picture
    Piece& Mask();
    Piece& Hidden();
    Piece& Called(std::string name);  // by assistive technology

private:
    template <class T>
    T* Find() const {
        return object->GetBelow<T>(Inactive::Include);
    }

    SceneObject* object;
};

Piece Element(SceneObject& parent, std::string name = "Element");
Piece Row(SceneObject& parent, std::string name = "Row");
Piece Column(SceneObject& parent, std::string name = "Column");
Piece Grid(SceneObject& parent, int columns, std::string name = "Grid");
Piece Space(SceneObject& parent);    // takes what a group has left
Piece Divider(SceneObject& parent);  // a line across a column

Piece Text(SceneObject& parent, std::string_view text, TextStyle style = type::Body);
Piece MarkedText(SceneObject& parent, std::string_view markup, TextStyle style = type::Body);
Piece Symbol(SceneObject& parent, std::string icon, float size = 22);
Piece PictureOf(SceneObject& parent, Shared<Sprite> sprite, float width, float height);

// To be filled with other pieces.
Piece EmptyButton(SceneObject& parent, const ControlLook& look, std::string name = "Button");
Piece EmptyToggle(SceneObject& parent, const ControlLook& look, std::string name = "Toggle");

Piece TextButton(SceneObject& parent, std::string_view text, const ControlLook& look, std::string icon = {});
Piece IconButton(SceneObject& parent, std::string icon, std::string name,
                 const ControlLook& look = Theme::Current().Quiet());
Piece BarButton(SceneObject& parent, std::string icon, std::string_view text);
Piece Option(SceneObject& parent, std::string_view text, std::string icon = {});
Piece Switch(SceneObject& parent, std::string_view text);
Piece Checkbox(SceneObject& parent, std::string_view text);
Piece Track(SceneObject& parent, float min, float max, std::string name);  // a slider
// A circular one, whose value is in degrees: clockwise from `from`, which counts from the top, up to `sweep`.
Piece Dial(SceneObject& parent, float size, float from, float sweep, std::string name);
Piece Field(SceneObject& parent, std::string placeholder, FieldKind kind = FieldKind::Text);
Piece Choice(SceneObject& parent, std::string_view caption, std::vector<std::string> options);

// A window on a column that may be longer: give pieces to Inside(). For thousands of rows: Rows().
Piece Scroll(SceneObject& parent, std::string name = "Scroll");
SceneObject& Inside(const Piece& scroll);
Piece Rows(SceneObject& parent, SceneObject& rowTemplate, float rowHeight);

}  // namespace engine::build
