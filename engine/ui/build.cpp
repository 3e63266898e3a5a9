/*
 * Builds the parts of the user interface from scene objects and their components. Each builder
 * makes an object under a parent, adds what it needs and returns a Piece, whose methods change
 * that object and return the same Piece for chaining. The order in a chain matters: Padding, Gap,
 * Tint and Called work on a component that has to be there already. Colours come from the theme
 * that is current while a part is built.
 */
#include "engine/ui/build.h"

namespace engine::build {
namespace {

// Shared by text and icon buttons, switches, checkboxes, sliders, fields and choices, so that they
// line up beside each other. Bar buttons and options have their own heights.
constexpr float CONTROL_HEIGHT = 44;

const Theme& Colors() {
    return Theme::Current();
}

// `add` puts the control on the new object and answers it as a plain Control, so buttons and
// toggles can share this path. The look is applied to the control together with the image on the
// same object.
Piece Dressed(SceneObject& parent, const ControlLook& look, std::string name, Control& (*add)(SceneObject&)) {
    Piece piece = Element(parent, std::move(name));
    look.ApplyTo(add(piece), piece.Add<Image>());
    return piece;
}

// A template so that AddTo<Button> and AddTo<Toggle> have the same signature and either can be
// passed to Dressed as a function pointer.
template <class T>
Control& AddTo(SceneObject& object) {
    return object.Add<T>();
}

}  // namespace

// --- Piece ---

Piece& Piece::Width(float width) {
    Rect().SetWidth(width);
    return *this;
}

Piece& Piece::Height(float height) {
    Rect().SetHeight(height);
    return *this;
}

Piece& Piece::FillWidth() {
    // SetSizing takes both directions, so the present one of the height is handed back. That lets
    // FillWidth and FillHeight follow each other in either order.
    Rect().SetSizing(Sizing::Fill, Rect().HeightFrom());
    return *this;
}

Piece& Piece::FillHeight() {
    Rect().SetSizing(Rect().WidthFrom(), Sizing::Fill);
    return *this;
}

Piece& Piece::MaxWidth(float width) {
    Rect().SetMaxWidth(width);
    return *this;
}

Piece& Piece::Pin(engine::Align corner, Vector2 offset) {
    Rect().Pin(PointOf(corner), offset);
    return *this;
}

Piece& Piece::Stretch(Insets insets) {
    Rect().Stretch(insets);
    return *this;
}

// Expects one of the four sides. The piece spans that side, less the insets, and is `thickness`
// deep.
Piece& Piece::Dock(engine::Align side, float thickness, Insets insets) {
    Stretch(insets);
    const Vector2 point = PointOf(side);
    // Left and Right lie off the middle in x, so their bar stands upright and spans the height.
    // Top and Bottom give a lying one.
    const bool upright = point.x != 0.5f;
    // Both anchors fall on the docked side in one direction and span 0 to 1 in the other.
    Rect().SetAnchors({upright ? point.x : 0, upright ? 0 : point.y},
                      {upright ? point.x : 1, upright ? 1 : point.y});
    // With both anchors on one edge the width is what the insets leave of nothing: -left - right.
    // A left inset of 4 and a thickness of 10 give right = -14, and 4 - 14 turned round is 10. The
    // other sides work alike.
    if (side == engine::Align::Left) insets.right = -insets.left - thickness;
    if (side == engine::Align::Right) insets.left = -insets.right - thickness;
    if (side == engine::Align::Top) insets.bottom = -insets.top - thickness;
    if (side == engine::Align::Bottom) insets.top = -insets.bottom - thickness;
    Rect().SetInsets(insets);
    return *this;
}

Piece& Piece::OutsideGroup() {
    Rect().SetOutsideGroup(true);
    return *this;
}

Piece& Piece::InRow() {
    Add<RowLayout>();
    return *this;
}

Piece& Piece::InColumn() {
    Add<ColumnLayout>();
    return *this;
}

Piece& Piece::Padding(Insets insets) {
    // The layout is fetched and not added, so InRow, InColumn or a grid has to come first; the
    // same goes for Gap.
    Get<LayoutGroup>().SetPadding(insets);
    return *this;
}

Piece& Piece::Gap(float gap) {
    return Gap(Vector2{gap, gap});
}

Piece& Piece::Gap(Vector2 columnsAndRows) {
    Get<LayoutGroup>().SetSpacing(columnsAndRows);
    return *this;
}

// Acts on whichever is there, the label's text or the children of a layout, and does nothing when
// the object has neither. In a chain it therefore has to follow InRow, InColumn or the adding of
// the label.
Piece& Piece::Align(engine::Align place) {
    if (auto* label = object->Get<Label>()) label->SetAlignment(place);
    if (auto* layout = object->Get<LayoutGroup>()) layout->SetAlignment(place);
    return *this;
}

Piece& Piece::Box(Color color, BoxLook look) {
    // A second call changes the look of the same image instead of adding another.
    object->GetOrAdd<Image>().SetLook(look).SetColor(color);
    return *this;
}

Piece& Piece::Edge(engine::Align side) {
    Element(*object, "Edge").Dock(side, 1).OutsideGroup().Box(Colors().line);
    return *this;
}

Piece& Piece::Tint(Color color) {
    Get<Graphic>().SetColor(color);
    return *this;
}

Piece& Piece::Mask() {
    Rect().SetMask(true);
    return *this;
}

Piece& Piece::Hidden() {
    object->SetActive(false);
    return *this;
}

Piece& Piece::Called(std::string name) {
    // Needs a button, toggle or other control on the piece. The name belongs to the control; that
    // of the scene object stays as it was.
    Get<Control>().SetName(std::move(name));
    return *this;
}

// --- Groups ---

Piece Element(SceneObject& parent, std::string name) {
    Piece piece(Scene::Create(std::move(name), &parent));
    // The common start of the builders here: no size of its own and fitted to its content both
    // ways. Width, Fill, Stretch and the like then change what a part needs otherwise.
    piece.Rect().SetSizeDelta({0, 0}).SetSizing(Sizing::Content, Sizing::Content);
    return piece;
}

Piece Row(SceneObject& parent, std::string name) {
    // Align comes after InRow because it sets the layout which that adds.
    return Element(parent, std::move(name)).InRow().Align(Align::Left);
}

Piece Column(SceneObject& parent, std::string name) {
    return Element(parent, std::move(name)).InColumn();
}

Piece Grid(SceneObject& parent, int columns, std::string name) {
    Piece piece = Element(parent, std::move(name)).FillWidth();
    piece.Add<GridLayout>().SetColumns(columns);
    return piece;
}

Piece Space(SceneObject& parent) {
    return Element(parent, "Space").Fill();
}

Piece Divider(SceneObject& parent) {
    return Element(parent, "Divider").Height(1).FillWidth().Box(Colors().line);
}

// --- Texts and pictures ---

Piece Text(SceneObject& parent, std::string_view text, TextStyle style) {
    Piece piece = Element(parent, "Text");
    piece.Add<Label>().SetStyle(style).SetText(text);
    return piece;
}

Piece MarkedText(SceneObject& parent, std::string_view markup, TextStyle style) {
    // Starts with an empty text so that the style is in place before the markup is read.
    Piece piece = Text(parent, "", style);
    piece.Get<Label>().SetMarkup(markup);
    return piece;
}

Piece Symbol(SceneObject& parent, std::string icon, float size) {
    Piece piece = Element(parent, "Icon").Size(size, size);
    piece.Add<Icon>().SetName(std::move(icon));
    return piece;
}

Piece PictureOf(SceneObject& parent, Shared<Sprite> sprite, float width, float height) {
    Piece piece = Element(parent, "Picture").Size(width, height);
    // The sprite keeps its proportions, so width and height are the room it may use and not the
    // shape it is forced into.
    piece.Add<Image>().SetSprite(std::move(sprite)).SetKeepsAspect(true);
    return piece;
}

// --- Buttons and toggles ---

Piece EmptyButton(SceneObject& parent, const ControlLook& look, std::string name) {
    return Dressed(parent, look, std::move(name), AddTo<Button>);
}

Piece EmptyToggle(SceneObject& parent, const ControlLook& look, std::string name) {
    return Dressed(parent, look, std::move(name), AddTo<Toggle>);
}

Piece TextButton(SceneObject& parent, std::string_view text, const ControlLook& look, std::string icon) {
    Piece button =
        EmptyButton(parent, look).Height(CONTROL_HEIGHT).InRow().Padding({18, 0}).Gap(8).Align(Align::Center);
    // Added before the text, so it comes first in the row. Without an icon no child is made, and
    // the gap of 8 does not push the text off the middle.
    if (!icon.empty()) Symbol(button, std::move(icon), 18);
    Text(button, text, type::Strong);
    return button;
}

Piece IconButton(SceneObject& parent, std::string icon, std::string name, const ControlLook& look) {
    // There is no text on this button, so the control is given its name here.
    Piece button = EmptyButton(parent, look).Size(CONTROL_HEIGHT, CONTROL_HEIGHT).Called(std::move(name));
    Symbol(button, std::move(icon));
    return button;
}

Piece BarButton(SceneObject& parent, std::string icon, std::string_view text) {
    Piece button = EmptyButton(parent, Colors().Quiet()).Size(64, 60).InColumn().Gap(3).Align(Align::Center);
    button.Get<Button>().SetEmphasis(true);
    Symbol(button, std::move(icon), 24);
    // Long words get smaller letters. The bold ones of the chosen button may be a little wider.
    constexpr float ROOM = 60;
    TextStyle letters = type::Caption;
    const float width = Host::Current().display.MeasureText(text, letters, 0).x;
    // Shrinks, but does not enlarge: a text 75 wide gets 60 / 75 = 0.8 of the size, one 40 wide
    // keeps it. A width of 0 gives infinity, and the minimum is again 1.
    letters.size *= std::min(1.0f, ROOM / width);
    Text(button, text, letters).Align(Align::Center).Get<Label>().SetOverflow(Overflow::Show);
    return button;
}

Piece Option(SceneObject& parent, std::string_view text, std::string icon) {
    Piece option =
        EmptyToggle(parent, Colors().Option()).InColumn().Padding({14, 10}).Gap(6).Align(Align::Center);
    if (!icon.empty()) Symbol(option, std::move(icon));
    Text(option, text, {13, 17, 600}).Align(Align::Center);
    return option;
}

Piece Switch(SceneObject& parent, std::string_view text) {
    const Theme& colors = Colors();
    Piece row = Row(parent, "Switch").Height(CONTROL_HEIGHT).Gap(12);
    Text(row, text, {14, 20, 600});
    Piece track = Element(row, "Track").Size(40, 24);
    Piece knob = Element(track, "Knob").Size(18, 18).Box(colors.white, {9});
    // The toggle belongs to the whole row, words included, while its look goes to the image of the
    // track alone.
    auto& toggle = row.Add<Toggle>();
    const Color off = colors.mediumAlt;
    // The radius of 12 is half the height of the track, and the knob's 9 is half of its 18, so
    // both have round ends.
    ControlLook{{12}, {off, off, off, colors.active, off.WithAlpha(0.4f)}, {}, {}}.ApplyTo(
        toggle, track.Add<Image>());
    toggle.SetKnob(&knob.Rect()).SetKind(ToggleKind::Switch);
    return row;
}

Piece Checkbox(SceneObject& parent, std::string_view text) {
    const Theme& colors = Colors();
    Piece row = Row(parent, "Checkbox").Height(CONTROL_HEIGHT).Gap(10);
    Piece box = Element(row, "Box").Size(24, 24);
    Piece check = Symbol(box, "check", 16).Tint(colors.white);
    if (!text.empty()) Text(row, text);
    auto& toggle = row.Add<Toggle>();
    // In the fourth state fill and border have the same active colour, so the box looks solid
    // behind the white check.
    const ControlLook look{
        {7, 1.5f},
        {colors.white, colors.white, colors.white, colors.active, colors.light},
        {},
        {{colors.fieldLine, colors.fieldLine, colors.fieldLine, colors.active, colors.line}}};
    look.ApplyTo(toggle, box.Add<Image>());
    // The cast yields the scene object behind the piece. The address of `check` itself would point
    // to a local that is gone after the return.
    toggle.SetMark(&static_cast<SceneObject&>(check));
    return row;
}

// --- Values ---

Piece Track(SceneObject& parent, float min, float max, std::string name) {
    const Theme& colors = Colors();
    Piece slider = Element(parent, "Slider").Height(CONTROL_HEIGHT).FillWidth();
    // Of the height of 44, 20 are left free above and below. The rail is 4 thick, and the radius
    // of 2 rounds its ends.
    Piece track = Element(slider, "Track").Stretch({0, 20}).Box(colors.mediumLight, {2});
    Piece filled = Element(track, "Filled").Stretch().Box(colors.secondary, {2});
    Piece handle =
        Element(track, "Handle").Size(22, 22).Box(colors.white, {11, 2, colors.secondary, 0, Shadow::Raised});
    // Gets the parts by address. They belong to the scene objects, so they outlast the Piece
    // variables of this function.
    slider.Add<Slider>()
        .SetRange(min, max)
        .SetParts(&filled.Get<Image>(), &handle.Rect())
        .SetName(std::move(name));
    return slider;
}

Piece Dial(SceneObject& parent, float size, float from, float sweep, std::string name) {
    constexpr float THICKNESS = 6, HANDLE = 24;
    const Theme& colors = Colors();
    const Image::Arc arc{THICKNESS, from, sweep};
    Piece dial = Element(parent, "Dial").Size(size, size);
    // The handle moves along the middle of the ring.
    Piece circle = Element(dial, "Circle").Stretch(HANDLE / 2);
    // Pushes the ring out by half its thickness, so that its middle lies on the circle. For a size
    // of 100 the circle is 76 across and the ring 82, reaching from radius 35 to 41 around the
    // handle's path at 38.
    Piece ring = Element(circle, "Ring").Stretch(-THICKNESS / 2).Box(colors.mediumLight);
    Piece filled = Element(circle, "Filled").Stretch(-THICKNESS / 2).Box(colors.secondary);
    Piece handle =
        Element(circle, "Handle").Size(HANDLE, HANDLE).Box(colors.white, {HANDLE / 2, 2, colors.secondary});
    ring.Get<Image>().SetArc(arc);
    // The same arc as the ring, so the filled part lies exactly over it.
    filled.Get<Image>().SetArc(arc);
    auto& slider = dial.Add<CircularSlider>().SetArc(from, sweep);
    // The range ends at the sweep, so the value is the angle covered since `from`, in the same
    // unit.
    slider.SetRange(0, sweep).SetParts(&filled.Get<Image>(), &handle.Rect()).SetName(std::move(name));
    return dial;
}

Piece Field(SceneObject& parent, std::string placeholder, FieldKind kind) {
    const Theme& colors = Colors();
    Piece field = Element(parent, "Field").Height(CONTROL_HEIGHT).FillWidth();
    auto& input = field.Add<InputField>();
    colors.Field().ApplyTo(input, field.Add<Image>());
    input.SetKind(kind)
        .SetPlaceholder(std::move(placeholder))
        .SetStyle({14, 20, 600}, colors.ink, colors.medium);
    if (kind == FieldKind::Search) {
        Symbol(field, "magnifying-glass", 20).Tint(colors.secondary).Pin(Align::Left, {12, 0});
        // The icon begins at 12 and is 20 wide, so it ends at 32. A left padding of 38 keeps the
        // text 6 away from it.
        input.SetPadding({38, 12, 0, 0});
    }
    return field;
}

Piece Choice(SceneObject& parent, std::string_view caption, std::vector<std::string> options) {
    const Theme& colors = Colors();
    Piece choice = Element(parent, "Choice")
                       .Height(CONTROL_HEIGHT)
                       .FillWidth()
                       .InRow()
                       .Padding({12, 0})
                       .Align(Align::Left);
    auto& dropdown = choice.Add<Dropdown>();
    colors.Field().ApplyTo(dropdown, choice.Add<Image>());
    // Fills what the row has left, which moves the caret to the right end. A text too long for
    // that room is cut with an ellipsis.
    Piece text = Text(choice, caption, {14, 20, 600}).FillWidth();
    text.Get<Label>().SetOverflow(Overflow::Ellipsis);
    Symbol(choice, "caret-down", 18).Tint(colors.secondary);
    // The caption is used twice: as the first text of the label handed to the dropdown, and as the
    // control's name.
    dropdown.SetOptions(std::move(options)).SetCaption(&text.Get<Label>()).SetName(std::string(caption));
    return choice;
}

// --- Scrolling ---

Piece Scroll(SceneObject& parent, std::string name) {
    Piece window = Element(parent, std::move(name)).Fill().Mask();
    Piece content = Column(window, "Content").FillWidth();
    // A child of the window and not of the content, so it does not move along with what is
    // scrolled.
    Piece handle = Element(window, "Handle").Box(Colors().mediumAlt.WithAlpha(0.6f), {2});
    // Element fits its size to the content, and the handle has none, so it is switched to its own
    // size. Anchored to the right edge, the insets of -5 and 1 make it 4 wide and keep it 1 off
    // that edge.
    handle.Rect().SetSizing(Sizing::Own, Sizing::Own).SetAnchors({1, 0}, {1, 1}).SetInsets({-5, 1, 2, 2});
    window.Add<ScrollView>().SetContent(&content.Rect()).SetHandle(&handle.Rect());
    return window;
}

// For pieces made by Scroll or Rows. What is to be scrolled goes under this object; the window
// itself also holds the handle.
SceneObject& Inside(const Piece& scroll) {
    return scroll.Get<ScrollView>().Content()->Owner();
}

Piece Rows(SceneObject& parent, SceneObject& rowTemplate, float rowHeight) {
    Piece window = Scroll(parent, "Rows");
    // Removed before the list is added, so that no column layout moves or sizes it.
    Scene::DestroyNow(Inside(window).Get<ColumnLayout>());  // rows are placed by their number
    Piece place = Element(Inside(window), "List").Stretch();
    window.Add<RowList>().SetPlace(place).SetTemplate(&rowTemplate).SetRowHeight(rowHeight);
    return window;
}

}  // namespace engine::build
