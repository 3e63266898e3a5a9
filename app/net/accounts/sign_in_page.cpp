/*
 * Builds a page of two parts, a scrolling column to fill in and a picture that covers the rest,
 * and the pieces that forms put into the column. MakeSignInPage chooses by platform: a phone gets
 * PhonePage, which measures itself after a frame and moves the picture when its room has changed,
 * and the others get a fixed row. An ErrorLine is made hidden, and Show then moves it between the
 * form's blocks.
 */
#include "app/net/accounts/sign_in_page.h"

#include <algorithm>

#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/view_settings.h"
#include "app/ui/widgets/menu_logo.h"
#include "embedded/SIGN_IN_PICTURE.h"
#include "engine/ui/interface.h"
#include "engine/ui/safe_area.h"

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
        // The larger ratio fills both directions, and the parent's mask cuts what hangs over. A
        // picture of 1000 by 500 in a room of 400 by 300 has ratios of 0.4 and 0.6, so it becomes
        // 600 by 300.
        rect.SetSize(size * std::max(room.x / size.x, room.y / size.y));
    }
};

engine::Shared<engine::Sprite> ReadPicture() {
    const std::string_view file = embedded::SIGN_IN_PICTURE;
    return engine::Shared<engine::Sprite>::Make(
        engine::Texture::FromPicture(engine::Bytes(file.begin(), file.end())));
}

void AddPicture(Piece place, engine::Shared<engine::Sprite> picture) {
    place.Mask();
    Element(place, "Picture")
        .Size(100, 100)
        .Pin(Align::Center)
        .Add<CoveringPicture>()
        .Owner()
        .Add<engine::Image>()
        .SetSprite(std::move(picture));
}

// Its content takes at least the whole window.
Piece ScrollOf(engine::SceneObject& parent) {
    Piece window = Scroll(parent);
    Piece(Inside(window)).Rect().SetSizing(engine::Sizing::Fill, engine::Sizing::Cover);
    return window;
}

// The picture stands below the column, or beside it while the phone lies on its side.
class PhonePage : public engine::Component {
public:
    Piece Build() {
        Piece page(Owner());
        Piece safe = Element(page, "Place").Stretch();
        safe.Add<engine::SafeArea>();
        Piece scroll = ScrollOf(safe).Stretch();
        Piece column = Column(Inside(scroll)).FillWidth();
        Piece room = Element(Inside(scroll), "Room").Height(LEAST_PICTURE).Fill();
        Piece side = Element(page, "Side").Hidden();
        // Read once and shared, since both places show the same sprite and OnAfterFrame only
        // switches between them.
        const auto picture = ReadPicture();
        AddPicture(room, picture);
        AddPicture(side, picture);
        window = scroll.Rect();
        below = room;
        beside = side;
        return column.Padding({20, 28});
    }

    void OnAfterFrame() override {
        constexpr float COLUMN = 420;
        // On its side, a page 800 wide leaves 380 for the picture. One 560 wide would leave 140,
        // less than LEAST_PICTURE, so the width becomes 0 and the picture stays below.
        const float rest = IsUprightPhone() ? 0 : Get<engine::RectTransform>()->Size().x - COLUMN;
        const float width = rest < LEAST_PICTURE ? 0 : rest;
        // The initial 0 matches what Build leaves behind, Side hidden and Room shown, so an
        // upright phone has nothing to change.
        if (width == shownWidth) return;
        shownWidth = width;
        Piece(window->Owner()).Stretch({0, width, 0, 0});
        Piece(*beside).Dock(Align::Right, width);
        beside->SetActive(width > 0);
        below->SetActive(width == 0);
    }

private:
    static constexpr float LEAST_PICTURE = 160;  // high or wide

    engine::Ref<engine::RectTransform> window;
    engine::Ref<engine::SceneObject> below, beside;
    float shownWidth = 0;
};

// Gives its room to what is below it where there is little.
class Heading : public engine::Component {
public:
    void OnAfterFrame() override {
        constexpr float LOW = 460;
        // Hides the first child and not its own object, so that this component stays active and
        // can show the child again. AddHeading puts that child in right after adding the
        // component.
        Owner().Children().front()->SetActive(engine::Host::Current().display.Shape().size.y >= LOW);
    }
};

}  // namespace

Piece MakeSignInPage(engine::SceneObject& page) {
    const BuildPlatform platform = CurrentPlatform();
    Piece(page).Box(Theme::Current().white);
    if (platform == BuildPlatform::Mobile) return page.Add<PhonePage>().Build();
    const bool isDesktop = platform == BuildPlatform::Desktop;
    Piece halves(page);
    halves.InRow();
    Piece window = ScrollOf(halves);
    // The window keeps the width set on the next line, and the picture's room fills what is left
    // of the row.
    window.Rect().SetSizing(engine::Sizing::Own, engine::Sizing::Fill);
    window.Width(isDesktop ? 520 : 440);
    Piece column(Inside(window));
    column.Padding({isDesktop ? 72.0f : 44.0f, 28}).Align(Align::Left);
    AddPicture(Element(halves, "Room").Fill(), ReadPicture());
    return column;
}

// The outer column carries the Heading component and the inner one is answered, so whatever a
// caller adds beside the logo is hidden together with it.
Piece AddHeading(Piece column) {
    Piece place = Column(column, "Heading");
    place.Add<Heading>();
    Piece heading = Column(place);
    AddMenuLogo(heading);
    return heading;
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
    error.place = error.Owner().Index();
    return error;
}

void ErrorLine::Show(const Complaint& complaint) {
    // The old mark goes before the new one is set, so a field that is refused twice in a row ends
    // up marked.
    if (refused) refused->SetRefused(false);
    refused = complaint.text.empty() ? nullptr : complaint.field;
    if (refused) refused->SetRefused(true, complaint.text).Select();
    // A refused field has already been given the text, so the line is announced only when there is
    // no such field.
    label->SetAnnounced(!refused).SetText(complaint.text);
    Owner().SetActive(!complaint.text.empty());
    // Back to its first place before indices are read, or the line would shift the blocks behind
    // it. If it was made at 5 and now stands at 2, block 3 has index 4; after this step it has 3
    // again, and the line goes to 4.
    Owner().SetIndex(place);
    const auto& blocks = Owner().Parent()->Children();
    // Finds the form's direct child that holds the field, which may lie deeper. Without a refused
    // field nothing matches, and the line stays where it was made.
    const auto of = std::find_if(blocks.begin(), blocks.end(), [this](const engine::SceneObject* block) {
        return refused && refused->Owner().IsBelow(*block);
    });
    if (of != blocks.end()) {
        Owner().SetIndex((*of)->Index() + 1);
        // Whoever comes from below would only see the message.
        engine::Interface::Reveal(*(*of)->Get<engine::RectTransform>());
    }
    if (IsActive()) engine::Interface::Reveal(*Get<engine::RectTransform>());
}

}  // namespace app
