#include "engine/allocations.h"
#include "engine/ui/test_screen.h"

namespace engine {
namespace {

using namespace build;
using testing::ElementsAre;
using testing::IsEmpty;

class InteractionTest : public InterfaceTest {
protected:
    // Keeps what happens, in order.
    void Note(std::string what) { notes.push_back(std::move(what)); }
    std::vector<std::string> TakeNotes() { return std::exchange(notes, {}); }
    void NoteClicks(const Piece& button, const std::string& what) {
        button.Get<Button>().onClick.Add(this, [this, what] { Note(what); });
    }

    SceneObject& canvas = Canvas::Make("Canvas");
    std::vector<std::string> notes;
};

TEST_F(InteractionTest, TheTopmostElementGetsTheClickAndABlockerSwallowsIt) {
    Piece button = EmptyButton(canvas, {}).Size(100, 50);
    NoteClicks(button, "click");
    NextFrame();
    Click({500, 300});
    EXPECT_THAT(TakeNotes(), ElementsAre("click"));

    SceneObject& blocker = Element(canvas).Stretch().Box(Color::Black());
    NextFrame();
    Click({500, 300});
    EXPECT_THAT(notes, IsEmpty());
    blocker.SetActive(false);
    Click({500, 300});
    EXPECT_THAT(TakeNotes(), ElementsAre("click"));
}

TEST_F(InteractionTest, ADoubleClickDoesNotGoThroughWhatItsFirstHalfHasClosed) {
    Piece button = EmptyButton(canvas, {}).Size(100, 50);
    button.Get<Button>().onClick.Add(this, [button] { Piece(button).Hidden(); });
    NextFrame();
    Click({500, 300});
    const auto isOnInterface = [this](Vector2 position) {
        Press(position);
        const bool isIt = Input::Touches()[0].onInterface;
        Release(position);
        return isIt;
    };
    EXPECT_TRUE(isOnInterface({502, 300}));
    EXPECT_FALSE(isOnInterface({560, 300}));
    for (int i = 0; i < 60; ++i) NextFrame();
    EXPECT_FALSE(isOnInterface({500, 300}));
}

TEST_F(InteractionTest, AClickNeedsPressAndReleaseOnTheSameElement) {
    Piece button = EmptyButton(canvas, {}).Size(100, 50);
    NoteClicks(button, "click");
    NextFrame();
    Press({500, 300});
    Release({700, 300});
    Press({700, 300});
    Release({500, 300});
    EXPECT_THAT(notes, IsEmpty());
    // However fast: both arrive between two frames.
    Input::Receive(PointerEvent{PointerEvent::Kind::Down, PointerEvent::Tool::Touch, 7, 0, {500, 300}});
    Input::Receive(PointerEvent{PointerEvent::Kind::Up, PointerEvent::Tool::Touch, 7, 0, {500, 300}});
    NextFrame();
    NextFrame();
    EXPECT_THAT(TakeNotes(), ElementsAre("click"));
}

TEST_F(InteractionTest, APressInTheFirstFrameIsHeardByWhoeverListensFromTheStart) {
    struct Listener : Component {
        int heard = 0;
        void OnStart() override {
            Get<Button>()->onClick.Add(this, [this] { ++heard; });
        }
    };
    struct Opener : Component {
        Ref<Listener> opened;
        void OnFrame() override {
            if (!opened) opened = EmptyButton(Owner(), {}).Add<Listener>();
        }
    };
    auto& opener = canvas.Add<Opener>();
    NextFrame();
    Input::Receive(
        ElementEvent{ElementEvent::Kind::Press, opener.opened->Get<RectTransform>()->Number(), "", 0});
    NextFrame();
    EXPECT_EQ(opener.opened->heard, 1);
}

TEST_F(InteractionTest, AControlThatIsSwitchedOffTakesNoInput) {
    Piece button = EmptyButton(canvas, {}).Size(100, 50);
    NoteClicks(button, "click");
    auto& group = canvas.Add<ElementGroup>();
    NextFrame();
    button.Get<Button>().SetInteractable(false);
    Click({500, 300});
    button.Get<Button>().Click();
    button.Get<Button>().SetInteractable(true);
    group.SetInteractable(false);
    Click({500, 300});
    EXPECT_THAT(notes, IsEmpty());
    EXPECT_EQ(Interface::Selected(), nullptr);
    group.SetInteractable(true);
    Click({500, 300});
    EXPECT_THAT(notes, ElementsAre("click"));
}

TEST_F(InteractionTest, APressOnACanvasInTheSceneDoesNotReachTheScene) {
    SceneObject& eye = Scene::Create("Camera");
    eye.Add<Camera>();
    // Half a metre wide, two metres ahead, turned a little, to the right of the middle.
    SceneObject& standing = Canvas::MakeInScene("Actions", {100, 40}, 0.005f);
    standing.pose.SetPosition({0.3f, 0, 2});
    standing.pose.SetEulerAngles({0, 30, 0});
    Piece button = EmptyButton(standing, {}).Size(50, 40).Pin(Align::Left);
    NoteClicks(button, "delete");
    NextFrame();

    const Vector2 middle = MiddleOf(button);
    EXPECT_GT(middle.x, 500);
    Press(middle);
    ASSERT_EQ(Input::Touches().size(), 1u);
    EXPECT_TRUE(Input::Touches()[0].onInterface);
    Release(middle);
    EXPECT_THAT(TakeNotes(), ElementsAre("delete"));

    Press(MiddleOf(standing) + Vector2{60, 0});
    EXPECT_FALSE(Input::Touches()[0].onInterface) << "beside the button";
    eye.pose.SetEulerAngles({0, 180, 0});
    EXPECT_FALSE(Interface::IsPointerOver(middle)) << "behind the camera";
}

// A tile in a list: holds on to drags only while it is being placed.
class Tile : public Component, public PointerHandler {
public:
    std::function<void(std::string)> note;
    bool placing = false;
    bool OnPointerDown(const Pointer&) override { return Note("down", true); }
    bool OnPointerUp(const Pointer&) override { return Note("up", true); }
    bool OnPointerClick(const Pointer&) override { return Note("click", true); }
    bool OnDrag(const Pointer&) override { return placing && Note("drag", true); }

private:
    bool Note(const char* what, bool used) {
        note(what);
        return used;
    }
};

TEST_F(InteractionTest, DragsThatATileDoesNotUseScrollTheListAroundIt) {
    Piece list = Scroll(canvas).Width(200).Height(100);
    SceneObject& content = Inside(list);
    SceneObject& object = Element(content).Size(200, 300).Box(Color::White());
    auto& tile = object.Add<Tile>();
    tile.note = [this](std::string what) { Note(std::move(what)); };
    auto& scroll = list.Get<ScrollView>();
    NextFrame();

    Press({500, 300});
    MoveTo({500, 302});
    EXPECT_EQ(scroll.Offset().y, 0) << "fingers tremble";
    MoveTo({500, 330});
    const float after = scroll.Offset().y;
    EXPECT_GT(after, 0);
    tile.placing = true;
    MoveTo({500, 340});
    EXPECT_EQ(scroll.Offset().y, after);
    Release({500, 340});
    EXPECT_THAT(TakeNotes(), ElementsAre("down", "drag", "up")) << "a drag is no click";

    Click({500, 300});
    EXPECT_THAT(TakeNotes(), ElementsAre("down", "up", "click"));
    scroll.SetPosition({0, 0});
    EXPECT_EQ(scroll.Offset().y, 200);
    object.Get<RectTransform>()->SetHeight(150);
    NextFrame();
    EXPECT_EQ(scroll.Offset().y, 50) << "the content has shrunk";
}

TEST_F(InteractionTest, FingersScrollFromAFieldAndTheMouseSelectsItsText) {
    using Tool = PointerEvent::Tool;
    Piece list = Scroll(canvas).Width(200).Height(100);
    SceneObject& content = Inside(list);
    auto& field = Field(content, "Ciudad").Get<InputField>();
    Element(content).Size(200, 300);
    NextFrame();
    const auto swipe = [&](Tool tool, Vector2 way) {
        list.Get<ScrollView>().SetOffset({});
        Interface::Select(nullptr);
        NextFrame();
        const Vector2 from = MiddleOf(field.Owner());
        for (const auto& [kind, place] : {std::pair{PointerEvent::Kind::Down, from},
                                          {PointerEvent::Kind::Move, from + way},
                                          {PointerEvent::Kind::Up, from + way}}) {
            Input::Receive(PointerEvent{kind, tool, 1, 0, place});
            NextFrame();
        }
        return std::pair(list.Get<ScrollView>().Offset().y > 0, field.IsSelected());
    };
    EXPECT_EQ(swipe(Tool::Touch, {1, 1}), std::pair(false, true));
    EXPECT_EQ(swipe(Tool::Mouse, {0, 40}), std::pair(false, true));
    EXPECT_EQ(swipe(Tool::Touch, {0, 40}), std::pair(true, false)) << "no keyboard covers half of the phone";
}

TEST_F(InteractionTest, AFieldAndItsMessageStayInSightWhileTheKeyboardTakesHalfOfTheScreen) {
    Piece list = Scroll(canvas).Stretch();
    SceneObject& content = Inside(list);
    Element(content).Size(200, 400);
    Piece field = Field(content, "Ciudad");
    Piece message = Element(content).Size(200, 40);
    Element(content).Size(200, 900);
    NextFrame();
    field.Get<InputField>().Select();
    Interface::Reveal(message.Rect());
    NextFrame();
    for (const float height : {400.f, 300.f}) {  // it slides in
        display.size.y = height;
        NextFrame();
        NextFrame();
        EXPECT_GE(message.Rect().OnScreen().Bottom(), 0);
        EXPECT_LE(field.Rect().OnScreen().Top(), height);
    }
}

TEST_F(InteractionTest, TheOthersOffArrivesBeforeTheNewOn) {
    auto& group = canvas.Add<ToggleGroup>();
    std::vector<Toggle*> toggles;
    for (const char* name : {"a", "b", "c"}) {
        auto& toggle = Option(canvas, name).Get<Toggle>().SetGroup(&group);
        toggle.onChange.Add(
            this, [this, name = std::string(name)](bool on) { Note(name + (on ? " on" : " off")); });
        toggles.push_back(&toggle);
    }
    toggles[0]->SetOn(true);
    toggles[0]->SetOn(true);
    toggles[2]->SetOn(true);
    EXPECT_THAT(TakeNotes(), ElementsAre("a on", "a off", "c on"));
    EXPECT_EQ(group.On(), toggles[2]);

    NextFrame();
    Click(MiddleOf(toggles[2]->Owner()));
    EXPECT_THAT(notes, IsEmpty()) << "one of them stays on";
}

TEST_F(InteractionTest, ACopiedGroupExcludesAmongItsOwn) {
    SceneObject& row = Row(canvas).Hidden();
    auto& group = row.Add<ToggleGroup>();
    for (const char* name : {"a", "b"}) Option(row, name).Get<Toggle>().SetGroup(&group);
    group.Toggles()[0]->SetOn(true);
    SceneObject& copy = Scene::Copy(row, &canvas);
    const auto toggles = copy.GetAllBelow<Toggle>(Inactive::Include);
    toggles[1]->SetOn(true);
    EXPECT_FALSE(toggles[0]->IsOn());
    EXPECT_TRUE(group.Toggles()[0]->IsOn());
}

TEST_F(InteractionTest, ASliderFollowsTheHandAndRaisesOnlyChanges) {
    Piece slider = Track(canvas, 0, 10, "Intensity").Width(200);
    slider.Get<Slider>().SetStep(1).onChange.Add(
        this, [this](float value) { Note(std::to_string(static_cast<int>(value))); });
    NextFrame();
    Press({440, 300});
    MoveTo({441, 300});
    MoveTo({500, 310});
    MoveTo({900, 310});
    Release({900, 310});
    slider.Get<Slider>().SetValue(12);
    slider.Get<Slider>().SetRange(0, 7);
    EXPECT_THAT(notes, ElementsAre("2", "5", "10", "7"));
}

TEST_F(InteractionTest, TheHostTypesPressesAndMovesTheFocus) {
    Piece field = Field(canvas, "Name");
    Piece button = TextButton(canvas, "Save", {});
    NoteClicks(button, "saved");
    auto& input = field.Get<InputField>();
    input.validate = [](const std::string& text) { return text.substr(0, 3); };
    const auto note = [this](const char* what) {
        return std::function<void(const std::string&)>(
            [this, what](const std::string& text) { Note(what + text); });
    };
    input.onChange.Add(this, note("change "));
    input.onEnd.Add(this, note("end "));
    NextFrame();

    // Elements are numbered in the order in which they are first shown: canvas, field, button.
    using Kind = ElementEvent::Kind;
    Input::Receive(ElementEvent{Kind::Focus, 2, "", 0});
    Input::Receive(ElementEvent{Kind::Type, 2, "Anna", 0});
    Input::Receive(ElementEvent{Kind::Type, 2, "Annb", 0});
    NextFrame();
    EXPECT_EQ(Interface::Selected(), &input);
    Input::Receive(ElementEvent{Kind::Focus, 3, "", 0});
    Input::Receive(ElementEvent{Kind::Press, 3, "", 0});
    Input::Receive(ElementEvent{Kind::Press, 99, "", 0});
    NextFrame();
    EXPECT_THAT(notes, ElementsAre("change Ann", "end Ann", "saved"));
}

TEST_F(InteractionTest, OnlyFieldsOfSeveralLinesAndPasswordsKeepTabsAndLineEnds) {
    auto& input = Field(canvas, "Name").Get<InputField>();
    NextFrame();
    for (const auto& [kind, text] : {std::pair{FieldKind::Text, "a b  c d"},
                                     {FieldKind::Lines, "a\tb\r\nc d"},
                                     {FieldKind::Password, "a\tb\r\nc d"},
                                     {FieldKind::NewPassword, "a\tb\r\nc d"},
                                     {FieldKind::ShownPassword, "a\tb\r\nc d"}}) {
        input.SetKind(kind);
        Input::Receive(ElementEvent{ElementEvent::Kind::Type, 2, "a\tb\r\nc\vd", 0});
        NextFrame();
        EXPECT_EQ(input.Text(), text);
    }
}

TEST_F(InteractionTest, TheFocusGoesBackToWhereItWasWhenItsPlaceVanishes) {
    SceneObject &menu = TextButton(canvas, "Menu", {}), &panel = Element(canvas), &dialog = Element(canvas);
    SceneObject &entry = TextButton(panel, "Share", {}), &yes = TextButton(dialog, "Yes", {}),
                &no = TextButton(dialog, "No", {});
    const auto focus = [this](SceneObject& next) {
        next.Get<Button>()->Select();
        NextFrame();
    };
    const auto hasFocus = [this](SceneObject& button) {
        NextFrame();
        return button.Get<Button>()->IsSelected();
    };
    focus(menu);
    focus(entry);
    focus(yes);
    yes.Get<Button>()->SetInteractable(false);
    EXPECT_TRUE(hasFocus(yes)) << "switched off, but still there";

    panel.SetActive(false);  // as a menu does when it opens a dialog
    dialog.SetActive(false);
    EXPECT_TRUE(hasFocus(menu));

    dialog.SetActive(true);
    dialog.Add<ElementGroup>().SetModal(true);
    focus(no);
    focus(menu);
    focus(yes);
    yes.SetActive(false);
    EXPECT_TRUE(hasFocus(no)) << "what lies behind a dialog is out of reach";

    menu.SetActive(false);
    Interface::Leave(dialog);
    dialog.SetActive(false);
    EXPECT_FALSE(hasFocus(menu));
    menu.SetActive(true);
    EXPECT_TRUE(hasFocus(menu)) << "as soon as there is somewhere to go";
}

TEST_F(InteractionTest, NoKeyboardOpensInHandsBecauseSomethingVanishes) {
    auto& field = Field(canvas, "Search").Get<InputField>();
    for (const bool isHandheld : {false, true}) {
        device.isHandheld = isHandheld;
        SceneObject& found = TextButton(canvas, "Sofa", {});
        field.Select();
        found.Get<Button>()->Select();
        NextFrame();
        found.SetActive(false);  // a list scrolls on
        NextFrame();
        EXPECT_EQ(field.IsSelected(), !isHandheld);
    }
}

TEST_F(InteractionTest, AListBindsOnlyTheRowsInSight) {
    SceneObject& row = Element(canvas, "Row").Hidden();
    Piece list = Rows(canvas, row, 20).Width(100).Height(100);
    auto& rows = list.Get<RowList>();
    std::vector<int> filled;
    rows.onFill.Add(this, [&](int index, SceneObject&) { filled.push_back(index); });

    rows.Show(10000);
    EXPECT_THAT(std::exchange(filled, {}), ElementsAre(0, 1, 2, 3, 4, 5, 6));
    auto& scroll = list.Get<ScrollView>();
    const size_t objects = Inside(list).Children().size();
    scroll.SetOffset({0, 20});
    NextFrame();
    EXPECT_THAT(std::exchange(filled, {}), ElementsAre(7));
    scroll.SetPosition({0, 0});
    NextFrame();
    EXPECT_THAT(std::exchange(filled, {}), ElementsAre(9994, 9995, 9996, 9997, 9998, 9999));
    EXPECT_LE(Inside(list).Children().size(), objects + 2);
    EXPECT_EQ(rows.Row(9999)->Get<RectTransform>()->OnScreen().Bottom(),
              scroll.Element().OnScreen().Bottom());
    const Rect handle = scroll.Owner().Children().back()->Get<RectTransform>()->OnScreen();
    EXPECT_GT(handle.height, 20) << "to be seen however long the list is";
    EXPECT_GE(handle.Bottom(), scroll.Element().OnScreen().Bottom());

    rows.Show(9000);
    EXPECT_EQ(std::exchange(filled, {}).front(), 0) << "a new list is read from its beginning";
    rows.Show(3);
    EXPECT_THAT(std::exchange(filled, {}), ElementsAre(0, 1, 2));
    rows.Show(0);
    EXPECT_THAT(filled, IsEmpty());
}

TEST_F(InteractionTest, TheKeyboardGoesOnThroughAListWhereSomeRowsAreSwitchedOff) {
    SceneObject& row = Element(canvas, "Row").Hidden();
    TextButton(row, "", {});
    Piece list = Rows(canvas, row, 20).Width(100).Height(100);
    auto& rows = list.Get<RowList>();
    const std::set<int> off = {5, 6, 7, 8, 20, 21, 22, 23};
    rows.onFill.Add(this, [&](int index, SceneObject& filled) {
        filled.GetBelow<Button>()->SetInteractable(!off.contains(index));
    });
    rows.Show(100);
    EXPECT_TRUE(rows.Row(9)) << "the next one to go to";
    EXPECT_FALSE(rows.Row(10));
    list.Get<ScrollView>().SetOffset({0, 24 * 20});
    NextFrame();
    EXPECT_TRUE(rows.Row(19)) << "also on the way back";
    EXPECT_FALSE(rows.Row(18));
    const SceneObject* before = rows.Row(26);
    rows.Refill();
    EXPECT_EQ(rows.Row(26), before) << "where the keyboard may be";
}

TEST_F(InteractionTest, AListScrollsWithWhatStandsAboveIt) {
    SceneObject& row = Element(canvas, "Row").Hidden();
    Piece list = Rows(canvas, row, 20).Width(100).Height(100);
    auto& rows = list.Get<RowList>();
    Piece header = Element(canvas, "Header").Size(100, 70);
    rows.SetHeader(header);
    rows.Show(0);
    NextFrame();
    const auto top = [&](const Piece& piece) {
        return list.Rect().OnScreen().Top() - piece.Rect().OnScreen().Top();
    };
    EXPECT_EQ(top(header), 0);
    rows.Show(10);
    NextFrame();
    EXPECT_EQ(top(Piece(*rows.Row(0))), 70);
    header.Height(90);
    NextFrame();
    NextFrame();
    EXPECT_EQ(top(Piece(*rows.Row(0))), 90);
    list.Get<ScrollView>().SetPosition({0, 0});
    NextFrame();
    EXPECT_EQ(top(header), -190);
    EXPECT_EQ(top(Piece(*rows.Row(9))), 80);
}

TEST_F(InteractionTest, ForeignTextStaysText) {
    auto& label = Text(canvas, "<b>x</b><script>").Get<Label>();
    EXPECT_EQ(label.Text(), "<b>x</b><script>");
    const std::string name = "</b><link=evil>\x01 click";
    label.SetMarkup("<b>Project</b> " + Literal(name) + " <i>");
    EXPECT_EQ(label.Text(), "Project </b><link=evil> click <i>");
    label.SetMarkup("a<link=terms>b</link>");
    EXPECT_EQ(label.Text(), "ab");
}

TEST_F(InteractionTest, AnIdleFrameSendsAndAllocatesNothing) {
    Piece column = Column(canvas);
    for (int i = 0; i < 300; ++i) TextButton(column, "Button", Theme::Current().Primary());
    Piece list = Scroll(canvas);
    Text(Inside(list), "inside");
    auto& label = column.Rect().Children()[250]->Owner().Get<RectTransform>()->Children()[0]->Owner();
    MoveTo({500, 300});
    NextFrame();
    NextFrame();

    const int shown = display.shown;
    const size_t before = allocations;
    NextFrame();
    EXPECT_EQ(allocations, before);
    EXPECT_EQ(display.shown, shown);

    label.Get<Label>()->SetText("Buttom");
    NextFrame();
    EXPECT_EQ(display.shown, shown + 1);
    EXPECT_LT(display.words.size(), 40u) << "the text and the button's name";
}

}  // namespace
}  // namespace engine
