/*
 * Builds a scrolling column with the ways to begin a project: a card for an empty one, a card with
 * two length fields for a room of one's own size, and a grid of ready rooms drawn to scale. On a
 * wide layout the two cards follow the columns of that grid; otherwise they stand one below the
 * other. A click goes to the selector directly or through a TemplateProjectButton, which is given
 * its size or its fields while the panel is being built.
 */
#include "app/selector/new_project_panel.h"

#include <algorithm>
#include <array>

#include "app/core/settings/built_in.h"
#include "app/core/texts/length.h"
#include "app/core/texts/localization_helper.h"
#include "app/net/accounts/sign_in_page.h"
#include "app/selector/popup_project.h"
#include "app/selector/selector_menu.h"
#include "app/selector/template_project_button.h"
#include "app/selector/unsaved_project_card.h"
#include "app/ui/widgets/length_field.h"
#include "app/ui/widgets/room_drawing.h"
#include "embedded/ROOM_TEMPLATES.h"
#include "engine/io/record_description.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;
using engine::Vector2;

namespace {

constexpr int ROOMS_IN_ROW = 3;
constexpr float ROOM_PADDING = 8;  // beside the drawing of a room

struct RoomTemplate {
    float width = 0, length = 0;

    ZELMORA_RECORD(RoomTemplate, width, length)
};

Piece Card(engine::SceneObject& parent) {
    return Element(parent, "Card").Box(Theme::Current().light, {14});
}

void AddEmptyProject(Piece card, PopupProject& selector) {
    card.InRow().Padding({20, 18}).Gap(16).Align(Align::Left);
    Piece texts = Column(card).FillWidth();
    Text(texts, Localized("SEL_13", "Proyecto vacío"), engine::type::SectionTitle);
    Text(texts, Localized("SEL_14", "Añade habitaciones o importa un plano"), engine::type::Small)
        .Tint(Theme::Current().secondary);
    Piece start = TextButton(card, Localized("SEL_15", "Empezar"), Theme::Current().Primary());
    start.Get<engine::Button>().onClick.Add(&selector, &PopupProject::GoNewProject);
}

// The example is put in as real text, so the field starts with a usable value and not with a mere
// hint.
engine::InputField& AddMeasure(Piece row, const std::string& caption, float example) {
    Piece block = Column(row).FillWidth().Gap(4);
    Text(block, caption, {13, 17, 400}).Tint(Theme::Current().secondary);
    engine::InputField& input = LengthField(block, caption, LengthUnit::Metre);
    input.SetText(PlainLength(example));
    return input;
}

// The button keeps hold of the two fields rather than of numbers, since the size has to be the one
// typed by the time of the click.
void AddOwnSize(Piece card, ErrorLine& error, PopupProject& selector) {
    card.InColumn().Padding({20, 16}).Gap(8);
    Text(card, Localized("SEL_16", "A tu medida"), engine::type::SectionTitle);
    Piece row = Row(card).FillWidth().Gap(10).Align(Align::BottomLeft);
    auto& width = AddMeasure(row, Localized("SEL_17", "Ancho"), 4.2f);
    auto& length = AddMeasure(row, Localized("SEL_18", "Largo"), 3.5f);
    Piece create = TextButton(row, Localized("SEL_19", "Crear"), Theme::Current().Primary());
    create.Add<TemplateProjectButton>().InitCustom(width, length, error, selector);
}

// Every room is drawn to the same scale.
void AddRooms(Piece column, const SelectorLayout& layout, float width, PopupProject& selector) {
    // Static, so the embedded list is read on the first call and shared by later rebuilds of the
    // panel.
    static const auto rooms = ReadBuiltIn<std::vector<RoomTemplate>>(embedded::ROOM_TEMPLATES);
    // Width and length are maximised separately: rooms of 5 x 3 and 4 x 6 give 5 x 6, a size that
    // no room in the list needs to have.
    Vector2 largest;
    for (const RoomTemplate& room : rooms) {
        largest = {std::max(largest.x, room.width), std::max(largest.y, room.length)};
    }
    const float cell = (width - layout.gap * (ROOMS_IN_ROW - 1)) / ROOMS_IN_ROW;
    // The widest room has to fit a cell with its padding. With a width of 632 and a gap of 16 a
    // cell is 200, which leaves 184 for the drawing; the layout's own scale is kept if it is
    // smaller.
    const float metre = std::min(layout.metre, (cell - ROOM_PADDING * 2) / RoomDrawing::Outside(largest).x);

    Piece grid = Grid(column, ROOMS_IN_ROW).Gap(layout.gap);
    for (const RoomTemplate& room : rooms) {
        const Vector2 size{room.width, room.length};
        Piece button = EmptyButton(grid, Theme::Current().Tile()).InColumn().Align(Align::Center);
        button.Padding({0, 0, layout.gap, 14}).Gap(layout.gap * 0.75f);
        // The height comes from the longest room and not from this one, so all the buttons are
        // equally tall.
        Piece place = Element(button, "Place").FillWidth().Height(RoomDrawing::Outside(largest).y * metre);
        RoomDrawing::Add(place, std::array{engine::Rect{0, 0, size.x, size.y}}, metre);
        button.Add<TemplateProjectButton>().Init(size, selector);
    }
}

}  // namespace

void BuildNewProjectPanel(engine::SceneObject& panel, const SelectorLayout& layout, PopupProject& selector) {
    const bool isWide = layout.menuWidth > 250;
    const float width =
        panel.Get<engine::RectTransform>()->Size().x - layout.margin.left - layout.margin.right;
    // The scroll area sticks out to the right by the width of its handle, and the column inside is
    // padded by the same amount, so the content keeps the width computed above.
    Piece window = Scroll(Element(panel, "Place").Fill()).Stretch({0, -SelectorLayout::HANDLE, 0, 0});
    Piece column(Inside(window));
    column.Padding({0, SelectorLayout::HANDLE, 22, 28});

    UnsavedProjectCard::Add(column, layout, selector);
    constexpr float CARD_HEIGHT = 130;
    Piece starts = Element(column, "Starts").FillWidth();
    Piece empty = Card(starts), own = Card(starts);
    // Made after the cards' container, to stand below it, but before the cards are filled, because
    // AddOwnSize passes it on.
    ErrorLine& error = ErrorLine::Make(column);
    AddEmptyProject(empty, selector);
    AddOwnSize(own, error, selector);
    if (isWide) {
        // As wide as one and as two of the rooms below.
        const float gap = layout.gap;
        starts.Height(CARD_HEIGHT);
        empty.Stretch();
        // With a width of 632 and a gap of 16 this card is 632 / 3 - 32 / 3 = 200 wide, one cell
        // of the grid in AddRooms. The other begins at 632 / 3 + 16 / 3 = 216, exactly one gap
        // further on.
        empty.Rect().SetAnchors({0, 0}, {1.0f / 3, 1}).SetInsets({0, gap * 2 / 3, 0, 0});
        own.Stretch();
        own.Rect().SetAnchors({1.0f / 3, 0}, {1, 1}).SetInsets({gap / 3, 0, 0, 0});
        // The same 216 as the left edge of the second card, so the message lines up with the
        // fields it is about.
        Piece(error.Owner()).Padding({(width + gap) / 3, 0, 8, 0});
    } else {
        starts.InColumn().Gap(layout.gap);
        empty.FillWidth();
        own.FillWidth();
    }

    Text(Row(column).Padding({0, 0, 24, 14}), Localized("SEL_20", "Habitaciones a escala"),
         engine::type::SectionTitle);
    AddRooms(column, layout, width, selector);
    // With a tab bar PopupProject leaves the account out of its menu, so it has to be reachable
    // from here.
    if (layout.HasTabBar()) {
        AddAccount(Column(column).FillWidth().Padding({0, 0, 20, 0}), layout,
                   [&selector] { selector.DoLogout(); });
    }
}

}  // namespace app
