// Puts an interface together, a line an element, so that the code reads like the picture:
//     Piece card = Column(host, "Save").Width(440).Padding({28, 28, 28, 24}).Gap(8).Box(white,
//     theme.Popup()); popup.title = Text(card, "¿Guardar los cambios?", type::PanelTitle); Piece buttons =
//     Row(card).FillWidth().Gap(10).Align(Align::Right); popup.cancelButton = TextButton(buttons, "No
//     guardar", theme.Secondary()); popup.OKButton = TextButton(buttons, "Guardar", theme.Primary());
#pragma once

#include <initializer_list>

#include "engine/ui/canvas.h"
#include "engine/ui/element_group.h"
#include "engine/ui/row_list.h"
#include "engine/ui/theme.h"

namespace engine::build {

// An element under construction. It turns into a reference to whichever of its components is asked for.
class Piece {
public:
    explicit Piece(SceneObject& object) : object(&object) {}

    SceneObject& Object() const { return *object; }
    RectTransform& Rect() const { return object->GetOrAdd<RectTransform>(); }
    template <class T>
    T& Get() const {  // its own or the first below; made when there is none
        T* found = object->GetBelow<T>(Inactive::Include);
        return found ? *found : object->Add<T>();
    }
    template <class T>
    operator Ref<T>() const {
        return Ref<T>(object->GetBelow<T>(Inactive::Include));
    }
    operator Ref<SceneObject>() const { return *object; }
    operator SceneObject&() const { return *object; }
    operator SceneObject*() const { return object; }

    // --- Size: unless set here, that of the content ---
    Piece& Width(float width);
    Piece& Height(float height);
    Piece& Size(float width, float height) { return Width(width).Height(height); }
    Piece& FillWidth();  // what the group has left, or the parent's
    Piece& FillHeight();
    Piece& MaxWidth(float width);
    // --- Place, where no group arranges it ---
    Piece& Pin(Align corner, Vector2 offset = {});
    Piece& Stretch(Insets insets = {});
    Piece& OutsideGroup();
    // --- For groups ---
    Piece& Padding(Insets insets);
    Piece& Gap(float gap);
    Piece& Gap(Vector2 gaps);
    Piece& Align(engine::Align children);  // of a text: its lines
    // --- Look ---
    Piece& Box(Color color, BoxLook look = {});
    Piece& Tint(Color color);  // of its text, icon or picture
    Piece& Mask();
    Piece& Hidden();
    Piece& Named(std::string forAssistiveTechnology);

private:
    SceneObject* object;
};

Piece Element(SceneObject& parent, std::string name = "Element");
Piece Row(SceneObject& parent, std::string name = "Row");
Piece Column(SceneObject& parent, std::string name = "Column");
Piece Grid(SceneObject& parent, int columns, std::string name = "Grid");
Piece Space(SceneObject& parent);  // takes what a group has left
Piece Line(SceneObject& parent);   // a divider across the parent's width

Piece Text(SceneObject& parent, std::string_view text, TextStyle style = type::Body);
Piece Drawing(SceneObject& parent, std::string icon, float size = 22);
Piece Picture(SceneObject& parent, Shared<Sprite> sprite, float width, float height);

// A button or toggle to be filled with pieces, and the usual ones.
Piece EmptyButton(SceneObject& parent, const ControlLook& look, std::string name = "Button");
Piece EmptyToggle(SceneObject& parent, const ControlLook& look, std::string name = "Toggle");
Piece TextButton(SceneObject& parent, std::string_view text, const ControlLook& look, std::string icon = {});
Piece IconButton(SceneObject& parent, std::string icon, std::string name);  // 44 units square
Piece BarButton(SceneObject& parent, std::string icon, std::string_view text);
Piece OptionToggle(SceneObject& parent, std::string_view text, std::string icon = {});
Piece Switch(SceneObject& parent, std::string_view text);
Piece Checkbox(SceneObject& parent, std::string_view text);
Piece ValueSlider(SceneObject& parent, float min, float max, std::string name);
Piece Dial(SceneObject& parent, float from, float sweep, float min, float max, std::string name);
Piece Field(SceneObject& parent, std::string placeholder, InputField::Kind kind = InputField::Kind::Text);
Piece Choice(SceneObject& parent, std::vector<std::string> options, std::string name);
// Its content is a column; give pieces to Content(). A list of thousands: Rows().
Piece Scroll(SceneObject& parent, std::string name = "Scroll");
SceneObject& Content(const Piece& scroll);
Piece Rows(SceneObject& parent, SceneObject& rowTemplate, float rowHeight);

}  // namespace engine::build
