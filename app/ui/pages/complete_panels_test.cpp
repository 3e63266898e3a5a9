// Pages over the whole editor: which one is shown, and what of the editor can be used meanwhile.
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/interface.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/pages/complete_panel_manager.h"
#include "app/ui/popups/ask.h"
#include "engine/time/log.h"
#include "engine/ui/interface.h"
#include "headless/robot.h"

namespace app {
namespace {

using testing::ElementsAre;
using testing::IsEmpty;
using Type = CompletePanelType;

// The type is a template argument, so FIRST and OTHER get classes and captions of their own, such
// as "Página 8", by which the robot tells the pages apart.
template <Type TYPE>
class Page final : public CompleteView {
    void InitializeView() override {
        engine::build::TextButton(Owner(), "Página " + std::to_string(static_cast<int>(TYPE)), {});
        // Tall on purpose: with 2000 below the button there is something to scroll, which the
        // check of the scroll position relies on.
        engine::build::Element(Owner()).Size(10, 2000);
    }
};

class CompletePanels : public testing::Test {
protected:
    // Numbers outside the named types, so no page of the application stands behind them. 7 is left
    // without a template for the test of an unknown type.
    static constexpr Type FIRST = static_cast<Type>(8), OTHER = static_cast<Type>(9);

    CompletePanels() {
        pages.SetTemplate<Page<FIRST>>(FIRST);
        pages.SetTemplate<Page<OTHER>>(OTHER);
        UIEvents::OnShowHidePanelBar.Add(&listener, [this](bool isVisible) { bars.push_back(isVisible); });
    }
    // Two frames pass before a test looks, so that it sees the page after its frame work. When
    // OpenPanel throws, they don't run.
    void Open(Type type, bool closeLastOpened = false) {
        pages.OpenPanel(type, closeLastOpened);
        application.Frames(2);
    }
    Type Shown() const {
        const CompleteView* view = pages.GetCurrentPanel();
        return view ? view->completePanelType : Type::None;
    }

    // The order of these members matters: the robot takes the application, and the manager's
    // instance is asked for once the application exists.
    headless::Application application{MakeInterface};
    headless::Robot user{application};
    engine::Object listener;
    CompletePanelManager& pages = *CompletePanelManager::Instance();
    std::vector<bool> bars;  // when the side bar was hidden and shown
};

TEST_F(CompletePanels, LieOnEachOtherAndGiveTheEditorBackWithTheLastOne) {
    Open(FIRST);
    // Scrolls the first page to its other end. The 1 that is expected further down can then only
    // come from opening the second page.
    pages.Owner().GetBelow<engine::ScrollView>()->SetPosition({0, 0});
    Open(OTHER);
    EXPECT_TRUE(user.CanUse("Página 9") && !user.Sees("Página 8"));
    EXPECT_EQ(pages.Owner().GetBelow<engine::ScrollView>()->Position().y, 1) << "from its beginning";
    // Two pages were opened but the bar was told once: the second opening finds the editor hidden
    // already.
    EXPECT_THAT(bars, ElementsAre(false));

    // The first call takes the page from under the shown one; the second finds none of that type
    // and must change nothing.
    pages.ClosePanel(FIRST);  // below the one that is shown
    pages.ClosePanel(FIRST);
    EXPECT_EQ(Shown(), OTHER);
    // Only OTHER is open here, and it goes as FIRST comes. One tap on "Cerrar" therefore leaves
    // nothing open.
    Open(FIRST, true);
    EXPECT_EQ(Shown(), FIRST);
    user.Tap("Cerrar");
    EXPECT_EQ(Shown(), Type::None) << "the other one was closed as this one opened";
    EXPECT_TRUE(bars.back());

    bars.clear();
    pages.CloseAllPanels();
    pages.CloseLastPanel();
    EXPECT_THAT(bars, IsEmpty()) << "nothing was open";
    // With two pages open, "Volver al proyecto" must close both, where "Cerrar" would go back by
    // one.
    Open(FIRST);
    Open(OTHER);
    user.Tap("Volver al proyecto");
    EXPECT_EQ(Shown(), Type::None);
}

TEST_F(CompletePanels, KeepWhatIsThereWhenTheNextOneIsUnknown) {
    Open(FIRST);
    // Asks for the latest page to be closed as well, so the failure has to come before that
    // closing.
    EXPECT_THROW(Open(static_cast<Type>(7), true), std::exception);
    EXPECT_EQ(Shown(), FIRST);
}

TEST_F(CompletePanels, AreLeftWithEscapeUnlessAPopupIsInFront) {
    // Selected before the page opens, so that the end of the test can tell whether the selection
    // was given back.
    engine::build::Piece editor = engine::build::TextButton(engine::Canvas::Make("Editor", 1), "Muebles", {});
    editor.Get<engine::Button>().Select();
    Open(FIRST);
    EXPECT_FALSE(user.CanUse("Muebles"));
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Página 8");

    // Popup and page both react to Escape. The first press may reach just the popup, the second
    // the page.
    Ask(Confirm{.title = "¿Seguro?"});
    application.Frames(2);
    user.PressKey("Escape");
    application.Frames(2);
    EXPECT_FALSE(user.Sees("¿Seguro?"));
    EXPECT_EQ(Shown(), FIRST);
    user.PressKey("Escape");
    EXPECT_EQ(Shown(), Type::None);
    EXPECT_EQ(engine::Interface::Selected()->Name(), "Muebles");
}

}  // namespace
}  // namespace app
