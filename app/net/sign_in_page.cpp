/*
 * Builds the page around a sign-in form and the small pieces that go into it. MakeSignInPage
 * chooses the layout by platform and returns an empty column, which the caller fills with the
 * logo, links and error line made here. Two components then correct sizes after layout: one makes
 * the picture cover its room, the other centres the column. An error line is made once by
 * AddErrorLine and afterwards changed through SetErrorLine.
 */
#include "app/net/sign_in_page.h"

#include <algorithm>

#include "app/core/configuration_installer.h"
#include "app/core/view_settings.h"
#include "embedded/SIGN_IN_PICTURE.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Insets;
using engine::Theme;
using engine::Vector2;

namespace {

// Covers its parent without distortion.
class CoveringPicture : public engine::Component {
public:
    void OnAfterFrame() override {
        auto& rect = *Get<engine::RectTransform>();
        const auto& picture = *Get<engine::Image>()->GetSprite();
        const Vector2 room = rect.Parent()->Size(), size = picture.area.Size();
        // The larger ratio wins, so no gap is left: a 400 x 400 picture in a room of 800 x 600
        // gets the factor 2 and becomes 800 x 800. The mask of the room cuts off what sticks out.
        rect.SetSize(size * std::max(room.x / size.x, room.y / size.y));
    }
};

// Keeps a column in the middle of its scroll view's window for as long as it fits in there.
class CentredColumn : public engine::Component {
public:
    void OnAfterFrame() override {
        auto& layout = *Get<engine::LayoutGroup>();
        const auto& rect = *Get<engine::RectTransform>();
        Insets padding = layout.Padding();
        // The padding set last time is taken out first, or the result would feed on itself.
        const float height = rect.Size().y - padding.top - padding.bottom;
        // A content of 500 in a window of 800 gets 150 above and below. One of 780 would get 10,
        // so it gets MARGIN and the column scrolls.
        padding.top = padding.bottom = std::max((rect.Parent()->Size().y - height) / 2, MARGIN);
        if (!(padding == layout.Padding())) layout.SetPadding(padding);
    }

private:
    static constexpr float MARGIN = 28;
};

void AddPicture(Piece place) {
    const std::string_view file = embedded::SIGN_IN_PICTURE;
    const auto picture = engine::Texture::FromPicture(engine::Bytes(file.begin(), file.end()));
    place.Mask();
    // The size is provisional, as CoveringPicture replaces it. Pinning to the centre makes the
    // picture lose equally on opposite sides.
    Element(place, "Picture")
        .Size(100, 100)
        .Pin(Align::Center)
        .Add<CoveringPicture>()
        .Owner()
        .Add<engine::Image>()
        .SetSprite(engine::Shared<engine::Sprite>::Make(picture));
}

}  // namespace

Piece MakeSignInPage(engine::SceneObject& page) {
    const BuildPlatform platform = CurrentPlatform();
    Piece(page).Box(Theme::Current().white);
    if (platform == BuildPlatform::Mobile) {
        // On a phone the column and the picture scroll together, and the picture has a fixed
        // height.
        engine::SceneObject& all = Inside(Scroll(page).Stretch());
        Piece column = Column(all).FillWidth().Padding({20, 28});
        AddPicture(Element(all, "Room").FillWidth().Height(240));
        return column;
    }
    const bool isDesktop = platform == BuildPlatform::Desktop;
    Piece halves(page);
    halves.InRow();
    Piece window = Scroll(halves);
    window.Rect().SetSizing(engine::Sizing::Own, engine::Sizing::Fill);
    window.Width(isDesktop ? 520 : 440);
    Piece column(Inside(window));
    column.Padding({isDesktop ? 72.0f : 44.0f, 28}).Add<CentredColumn>();
    // The column's window has a fixed width, so the picture takes whatever is left.
    AddPicture(Element(halves, "Room").Fill());
    return column;
}

void AddMenuLogo(engine::SceneObject& parent) {
    const auto style = ConfigurationInstaller::Instance().InstallSettings<ApplicationStyle>();
    // Without settings, or with settings that hold no logo, the drawn one below is used.
    if (const auto logo = style ? style->zelmoraLogoMenus.ToSprite() : nullptr) {
        PictureOf(parent, logo, 130, 26);
        return;
    }
    // Two strips that meet like the walls of a room.
    const Theme& theme = Theme::Current();
    Piece row = Row(parent, "Logo").Gap(10);
    Piece sign = Element(row, "Sign").Size(26, 26);
    // Here y counts downwards from the top edge, hence the minus sign in the offset.
    const auto bar = [&](engine::Color color, float x, float y, float width, float height) {
        Element(sign, "Wall").Size(width, height).Pin(Align::TopLeft, {x, -y}).Box(color);
    };
    bar(theme.ink, 3, 4, 20, 6);
    bar(theme.ink, 17, 10, 6, 3);
    bar(theme.scene, 3, 16, 20, 6);
    bar(theme.scene, 3, 13, 6, 3);
    Text(row, "zelmora", {21, 26, 800});
}

Piece LinkButton(engine::SceneObject& parent, const std::string& text) {
    const engine::Color none = engine::Color::Clear(), blue = Theme::Current().scene;
    Piece link = EmptyButton(parent, {{}, engine::StateColors::All(none), engine::StateColors::All(blue), {}});
    link.Height(44).InRow().Align(Align::Left);
    Text(link, text, engine::type::Strong);
    return link;
}

// Returns the label and not the row around it, because SetErrorLine finds the row as the label's
// parent.
engine::Ref<engine::Label> AddErrorLine(engine::SceneObject& parent) {
    const engine::Color red = Theme::Current().error;
    Piece line = Row(parent, "Error").FillWidth().Gap(6).Padding({0, 0, 8, 0}).Align(Align::TopLeft).Hidden();
    Symbol(line, "warning-circle", 18).Tint(red);
    return Text(line, "").FillWidth().Tint(red);
}

void SetErrorLine(engine::Label& line, const std::string& text) {
    line.SetText(text);
    // Switches the whole row, so the symbol goes with the text. Use it only with a label from
    // AddErrorLine: any other would have its own parent hidden.
    line.Owner().Parent()->SetActive(!text.empty());
}

}  // namespace app
