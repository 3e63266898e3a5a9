/*
 * Provides the frame that the selector's tiles have in common: picture, name, dates and bin. A
 * derived class calls AddPicture, AddCaption and AddBin once to build it, and then Describe and
 * AwaitThumbnail whenever the tile gets something else to show. OnCreated ties the clicks to Open
 * and Delete, which the derived class defines. The parts are kept as references from building on,
 * so the later methods rely on all three having been called.
 */
#include "app/selector/thumbnail_tile.h"

#include <algorithm>

#include "app/core/texts/localization_helper.h"
#include "app/ui/widgets/cropped_picture.h"
#include "engine/input/input.h"
#include "engine/io/culture.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

constexpr float BIN_MARGIN = 11;  // around its icon, which ends where the picture does

// --- Its parts ---

void ThumbnailTile::AddPicture(const char* icon, const char* markIcon, const std::string& markText) {
    const Theme& theme = Theme::Current();
    engine::ControlLook look = theme.Tile();
    look.fill = engine::StateColors::All(theme.light);
    look.outline = {{theme.line, theme.active, theme.active, theme.active, theme.line}};
    Piece button = EmptyButton(Owner(), look).Fill();
    m_button = button;
    placeholder = Symbol(button, icon, 40).Tint(theme.mediumAlt).Pin(Align::Center);
    // One unit inside the button, so that its outline stays visible around the picture.
    m_image = Element(button, "Picture").Stretch(1).Box(theme.white, {9});
    Piece label = Row(button, "Mark").Pin(Align::TopLeft, {8, -8}).Height(22).Padding({8, 0}).Gap(4);
    label.Box(theme.white.WithAlpha(0.94f), {6});
    Symbol(label, markIcon, 15);
    Text(label, markText, {12, 16, 700});
    mark = label;
}

// The name has the tile's whole width. What stands beside the dates is higher than one of them, and reaches
// over the name's line. Narrow tiles have no room for words beside dates.
Piece ThumbnailTile::AddCaption(const std::vector<const char*>& dateIcons) {
    Piece caption = Column(Owner(), "Caption").FillWidth().Padding({0, 0, 8, 0});
    // Reckoned from the number of icons and not from the texts, so tiles of one kind are equally
    // high even with a short name or a hidden date.
    caption.Height(CaptionHeight(dateIcons.size()));
    Piece name = Text(caption, "", engine::type::Strong).FillWidth();
    name.Get<engine::Label>().SetOverflow(engine::Overflow::TwoLines);
    m_name = name;
    constexpr engine::TextStyle DATE = engine::type::Small;
    const float height = DATE.lineHeight * static_cast<float>(dateIcons.size());
    Piece line = Row(caption).FillWidth().Height(height + 4).Gap(4).Align(Align::Left);
    Piece column = Column(line, "Dates").FillWidth();
    // The order of the icons is the order in which Describe expects the texts.
    for (const char* icon : dateIcons) {
        Piece date = Row(column).Gap(4).Align(Align::Left);
        if (*icon) Symbol(date, icon, 14).Tint(Theme::Current().secondary);
        Piece text = Text(date, "", DATE).Tint(Theme::Current().secondary).FillWidth();
        text.Get<engine::Label>().SetOverflow(engine::Overflow::Ellipsis);
        dates.emplace_back(text);
    }
    return Row(line, "Buttons").Gap(4).Padding({-BIN_MARGIN, -BIN_MARGIN, 0, 0});
}

void ThumbnailTile::AddBin(Piece line) {
    deleteButton = IconButton(line, "trash", "");
    // Reaches all icons already on the line, also those of hidden buttons. A button added later
    // keeps its own colour.
    for (auto* icon : line.Rect().Owner().GetAllBelow<engine::Icon>(engine::Inactive::Include))
        icon->SetColor(Theme::Current().secondary);
}

// --- What it shows ---

void ThumbnailTile::Describe(const std::string& name, const std::vector<std::string>& dateTexts) {
    m_name->SetText(name);
    // Needs at least as many texts as there are date lines; further ones are ignored.
    for (size_t i = 0; i < dates.size(); ++i) {
        dates[i]->SetText(dateTexts[i]);
        // The whole row is hidden, so that the icon goes along with its text.
        dates[i]->Owner().Parent()->SetActive(!dateTexts[i].empty());
    }
    m_button->SetName(Localized("SEL_29", "Abrir") + " " + name);
    deleteButton->SetName(Localized("DEL_00", "Borrar") + " " + name);
}

std::string ThumbnailTile::DateOf(std::time_t time) {
    // Zero stands for an unknown time and gives an empty text instead of a date in 1970.
    return time > 0 ? engine::WriteDate(engine::LocalTime(time), "dd/MM/yyyy - HH:mm") : "";
}

ThumbnailReady ThumbnailTile::AwaitThumbnail() {
    // Clears the earlier picture at once, before the new one is asked for.
    ShowThumbnail(nullptr);
    return thumbnail.Ask(*this, [this](const Thumbnail& picture) { ShowThumbnail(picture); });
}

void ThumbnailTile::ShowThumbnail(const Thumbnail& picture) {
    // Cropped to the shape of PICTURE, 325 to 190 or about 1.71, so that other shapes aren't
    // distorted.
    m_image->SetSprite(picture ? CroppedTo(*picture, PICTURE.x / PICTURE.y) : nullptr);
    m_image->Owner().SetActive(picture != nullptr);
    // Either the picture or the icon is active, never both.
    placeholder->SetActive(picture == nullptr);
}

// --- What it does ---

static bool WasDragged() {
    const auto touches = engine::Input::Touches();
    return std::any_of(touches.begin(), touches.end(), [](const engine::Touch& touch) {
        // Counts the straight distance between beginning and end of a touch that is over. Moved by
        // (5, 5) it is about 7.1 and still a tap; by (6, 6) it is about 8.5 and a drag.
        return touch.IsOver() && (touch.position - touch.beganAt).Length() >= ThumbnailTile::TAP_DISTANCE;
    });
}

void ThumbnailTile::OnCreated() {
    m_button->onClick.Add(this, [this] {
        // Scrolling the grid also begins on a tile, and letting go there must not open it.
        if (!WasDragged()) Open();
    });
    deleteButton->onClick.Add(this, [this] { Delete(); });
}

}  // namespace app
