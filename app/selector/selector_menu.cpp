/*
 * Builds the selector's menu in one of two shapes, a bar of tabs or a column, as the layout says.
 * Make creates the frame and notes the shape, Add puts in the entries one by one, and Highlight
 * marks one of them as chosen. A click only runs the function given to Add; it doesn't highlight
 * anything by itself. AddAccount stands apart from the menu and can be put in any place.
 */
#include "app/selector/selector_menu.h"

#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

constexpr float TAB_BAR_HEIGHT = 68, ENTRY_HEIGHT = 48, RADIUS = 10;

// Chosen, it stands out as a white card.
static engine::ControlLook EntryLook() {
    const Theme& theme = Theme::Current();
    const engine::Color none = theme.white.WithAlpha(0);
    return {{RADIUS},
            {none, theme.medium.WithAlpha(0.1f), theme.medium.WithAlpha(0.2f), theme.white, none},
            {{theme.ink, theme.ink, theme.ink, theme.active, theme.medium}},
            {}};
}

SelectorMenu& SelectorMenu::Make(engine::SceneObject& page, const SelectorLayout& layout) {
    const Theme& theme = Theme::Current();
    const bool isTabBar = layout.HasTabBar();
    Piece menu = isTabBar ? Row(page, "Menu").FillWidth().Height(TAB_BAR_HEIGHT).Align(Align::Center)
                          : Column(page, "Menu").Width(layout.menuWidth).FillHeight().Gap(4);
    menu.Padding(layout.menuPadding).Box(isTabBar ? theme.white : theme.light);
    // The line is on the side that faces the page.
    menu.Edge(isTabBar ? Align::Top : Align::Right);
    menu.Add<engine::ElementGroup>().SetName(Localized("BAR_04", "Menú"));
    auto& made = menu.Add<SelectorMenu>();
    // Set before the first Add, which takes both the place and the form of the entries from it.
    made.isTabBar = isTabBar;
    return made;
}

// In a low window they scroll, so that what stands below them stays within reach.
static Piece ListOfEntries(engine::SceneObject& menu) {
    constexpr float SIDE = SelectorLayout::HANDLE;
    // The window is 8 wider at either side and its content is padded by the same 8. So the entries
    // stay where they would be without scrolling, and the handle gets the strip beside them.
    Piece window = Scroll(Element(menu, "Entries").Fill()).Stretch({-SIDE, 0});
    return Piece(Inside(window)).Gap(4).Padding({SIDE, 0});
}

engine::Button& SelectorMenu::Add(const Entry& entry, std::function<void()> onClick) {
    // Made with the first entry. Tabs stand directly in the bar, without a scrolling window.
    if (!list) list = isTabBar ? Owner() : ListOfEntries(Owner());
    // Tabs share the width of the bar, but none gets wider than 96.
    Piece button = isTabBar ? BarButton(*list, entry.icon, entry.shortText).FillWidth().MaxWidth(96)
                            : EmptyButton(*list, EntryLook()).FillWidth().Height(ENTRY_HEIGHT);
    if (!isTabBar) {
        button.InRow().Padding({12, 0}).Gap(12).Align(Align::Left);
        Symbol(button, entry.icon, 24);
        Text(button, entry.text, engine::type::Strong).FillWidth();
    }
    auto& made = button.Get<engine::Button>();
    made.SetEmphasis(true);
    made.onClick.Add(this, std::move(onClick));
    entries.push_back(made);
    return made;
}

// Goes through all entries, so the one chosen before loses its look. With null none is chosen.
void SelectorMenu::Highlight(engine::Button* entry) {
    chosen = entry;
    for (const auto& one : entries) {
        const bool isChosen = one.Get() == entry;
        one->SetChosen(isChosen);
        // Only in the column does the chosen entry get a shadow; a tab is marked by SetChosen
        // alone.
        const bool isRaised = isChosen && !isTabBar;
        one->Target()->SetLook(isRaised ? engine::BoxLook{RADIUS, 0, {}, 0, engine::Shadow::Raised}
                                        : engine::BoxLook{RADIUS});
    }
}

void AddAccount(engine::SceneObject& place, const SelectorLayout& layout, std::function<void()> onSignOut) {
    const Theme& theme = Theme::Current();
    const bool isRow = layout.HasTabBar();
    Piece account = isRow ? Row(place, "Account") : Column(place, "Account");
    account.FillWidth().Padding(isRow ? engine::Insets{0, 0, 8, 8} : engine::Insets{12, 12, 14, 0});
    account.Edge(Align::Top);
    // The address is read once, when this is built.
    Piece email = Text(account, Session::m_email, {13, 20, 400}).FillWidth().Tint(theme.secondary);
    // A long address is cut short instead of breaking into more lines.
    email.Get<engine::Label>().SetOverflow(engine::Overflow::Ellipsis);

    const std::string text = Localized("SEL_11", "Cerrar sesión");
    Piece signOut = EmptyButton(account, theme.Quiet()).Height(44).InRow().Gap(6).Align(Align::Left);
    signOut.Padding({0, 8, 0, 0});
    Symbol(signOut, "sign-out", 18);
    Text(signOut, text, engine::type::Strong);
    auto& button = signOut.Get<engine::Button>();
    // The button is its own listener, as there is no component here to tie the function to.
    button.onClick.Add(&button, std::move(onSignOut));
}

}  // namespace app
