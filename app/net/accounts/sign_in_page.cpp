#include "app/net/accounts/sign_in_page.h"

#include <algorithm>

#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/view_settings.h"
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
        const float height = rect.Size().y - padding.top - padding.bottom;
        padding.top = padding.bottom = std::max((rect.Parent()->Size().y - height) / 2, MARGIN);
        if (!(padding == layout.Padding())) layout.SetPadding(padding);
    }

private:
    static constexpr float MARGIN = 28;
};

// Takes what its scroll view's window has left below the column that it ends.
class RestOfWindow : public engine::Component {
public:
    void OnAfterFrame() override {
        auto& rect = *Get<engine::RectTransform>();
        const engine::RectTransform& column = *rect.Parent();
        const float above = column.Size().y - rect.Size().y;
        rect.SetHeight(std::max(column.Parent()->Size().y - above, LEAST_HEIGHT));
    }

private:
    static constexpr float LEAST_HEIGHT = 190;
};

void AddPicture(Piece place) {
    const std::string_view file = embedded::SIGN_IN_PICTURE;
    const auto picture = engine::Texture::FromPicture(engine::Bytes(file.begin(), file.end()));
    place.Mask();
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
        Piece window = Scroll(page).Stretch();
        engine::Canvas::FitToSafeArea(window.Rect());
        engine::SceneObject& all = Inside(window);
        Piece column = Column(all).FillWidth().Padding({20, 28});
        Piece room = Element(all, "Room").FillWidth();
        room.Add<RestOfWindow>();
        AddPicture(room);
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
    AddPicture(Element(halves, "Room").Fill());
    return column;
}

void AddMenuLogo(engine::SceneObject& parent) {
    constexpr float HEIGHT = 26;
    const auto& settings = ConfigurationInstaller::Instance();
    const auto style = settings.InstallSettings<ApplicationStyle>();
    auto logo = style ? style->zelmoraLogoMenus.ToSprite() : nullptr;
    if (!logo) logo = settings.GetDefaultApplicationStyle()->zelmoraLogoMenus.ToSprite();
    const Vector2 size = logo->area.Size();
    PictureOf(parent, logo, HEIGHT * size.x / size.y, HEIGHT);
}

Piece LinkButton(engine::SceneObject& parent, const std::string& text) {
    const engine::Color none = engine::Color::Clear(), blue = Theme::Current().scene;
    Piece link =
        EmptyButton(parent, {{}, engine::StateColors::All(none), engine::StateColors::All(blue), {}});
    link.Height(44).InRow().Align(Align::Left);
    Text(link, text, engine::type::Strong);
    return link;
}

std::string TypedEmail(const engine::InputField& field) {
    constexpr const char* BLANKS = " \t\u00A0";
    const std::string& text = field.Text();
    const size_t start = text.find_first_not_of(BLANKS);
    if (start == std::string::npos) return {};
    return text.substr(start, text.find_last_not_of(BLANKS) + 1 - start);
}

// --- Errors ---

ErrorLine& ErrorLine::Make(engine::SceneObject& form) {
    const engine::Color red = Theme::Current().error;
    Piece line = Row(form, "Error").FillWidth().Gap(6).Padding({0, 0, 8, 0}).Align(Align::TopLeft).Hidden();
    Symbol(line, "warning-circle", 18).Tint(red);
    auto& error = line.Add<ErrorLine>();
    error.label = Text(line, "").FillWidth().Tint(red);
    error.label->SetAnnounced(true);
    return error;
}

void ErrorLine::Show(const Complaint& complaint) {
    if (refused) refused->SetRefused(false);
    refused = complaint.field;
    if (refused) refused->SetRefused(true).Select();
    label->SetText(complaint.text);
    Owner().SetActive(!complaint.text.empty());
}

}  // namespace app
