/*
 * Builds small trees of elements under a canvas and compares the rects they report with numbers
 * worked out by hand. Places are asked for right after a change, mostly without a frame in
 * between, so the tests also check that remembered sizes are dropped in time. Rects start at the
 * lower left corner and y grows upwards. The expected numbers take 10 units for a character and 20
 * for a line of text.
 */
#include "engine/ui/test_screen.h"

namespace engine {
namespace {

using namespace build;

class LayoutTest : public InterfaceTest {
protected:
    SceneObject& canvas = Canvas::Make("Canvas");
};

TEST_F(LayoutTest, AnchorsPivotAndInsetsPlaceAnElement) {
    struct Case {
        const char* what;
        std::function<void(RectTransform&)> set;
        Rect expected;
    };
    // Within a parent of 200 x 100.
    const Case cases[] = {
        {"in the middle",
         [](auto& r) {
             r.SetSize({50, 20});
         },
         {75, 40, 50, 20}},
        {"hung in the upper right",
         [](auto& r) {
             r.SetSize({50, 20}).Pin({1, 1}, {-10, -5});
         },
         {140, 75, 50, 20}},
        {"stretched",
         [](auto& r) {
             r.Stretch({1, 2, 3, 4});
         },
         {1, 4, 197, 93}},
        {"across the top",
         [](auto& r) {
             r.SetAnchors({0, 1}, {1, 1}).SetPivot({0.5f, 1}).SetSizeDelta({-20, 30});
         },
         {10, 70, 180, 30}},
        {"one inset changed", [](auto& r) { r.Stretch(10).SetRight(50); }, {10, 10, 140, 80}},
        {"pivot outside",
         [](auto& r) {
             // With a pivot of -1 the element begins one width to the right of its anchor: 0 - (-1
             // * 10) = 10.
             r.SetSize({10, 10}).SetAnchors({0, 0}, {0, 0}).SetPivot({-1, 0});
         },
         {10, 0, 10, 10}},
        {"a size in spite of anchors",
         [](auto& r) {
             // The anchors already span 200 x 100, so SetSize has to store {-140, -50} to reach 60
             // x 50 around the middle.
             r.Stretch().SetSize({60, 50});
         },
         {70, 25, 60, 50}},
    };
    SceneObject& parent = Element(canvas).Size(200, 100);
    for (const Case& one : cases) {
        auto& rect = Scene::Create("Child", &parent).Add<RectTransform>();
        one.set(rect);
        EXPECT_EQ(rect.InParent(), one.expected) << one.what;
    }
}

TEST_F(LayoutTest, InsetsReadBackAsTheyWereSet) {
    // The uneven pivot matters: insets are kept as a position and a size, and the position depends
    // on the pivot. For the left and right insets 3 and 5 that is a size of -8 and a position of 3
    // - 8 * 0.2 = 1.4.
    auto& rect = Element(canvas).Rect().SetPivot({0.2f, 0.9f}).SetInsets({3, 5, 7, 11});
    EXPECT_EQ(rect.GetInsets(), Insets(3, 5, 7, 11));
    EXPECT_EQ(rect.SetLeft(4).SetTop(8).GetInsets(), Insets(4, 5, 8, 11));
}

TEST_F(LayoutTest, ACopiedTemplateIsArrangedAtOnce) {
    SceneObject& original = Column(canvas).Width(300).Padding(10).Gap(5).Hidden();
    Text(original, "four");
    Text(original, "and a text that is longer than one line");

    SceneObject& copy = Scene::Copy(original, &canvas);
    const auto sizes = [](const SceneObject& object) {
        std::vector<Rect> rects;
        for (const SceneObject* child : object.Children())
            rects.push_back(child->Get<RectTransform>()->InParent());
        return rects;
    };
    // Within the padding 280 units are left. The second text has 39 characters, needs 390 and
    // breaks into two lines. The height is 10 + 20 + 5 + 40 + 10 = 85, so the first text lies at
    // 85 - 10 - 20 = 55.
    const std::vector<Rect> expected{{10, 55, 40, 20}, {10, 10, 280, 40}};
    EXPECT_EQ(sizes(copy), expected) << "while it is hidden";
    copy.SetActive(true);
    EXPECT_EQ(sizes(copy), expected);
    EXPECT_EQ(copy.Get<RectTransform>()->Size(), (Vector2{300, 85}));
}

TEST_F(LayoutTest, AsksFromACreatedHookAreAnsweredRightly) {
    struct Asker : Component {
        Vector2 size;
        void OnCreated() override { size = Get<RectTransform>()->Size(); }
    };
    SceneObject& row = Row(canvas).Size(100, 50);
    Element(row).Size(30, 50);
    SceneObject& late = Element(row).Fill().Hidden();
    auto& asker = late.Add<Asker>();
    // Makes the row arrange itself without the hidden child, so that there is an outdated
    // arrangement when the hook asks. The right answer is 100 - 30 = 70.
    row.Get<RectTransform>()->Size();
    late.SetActive(true);
    EXPECT_EQ(asker.size, (Vector2{70, 50}));
}

TEST_F(LayoutTest, GroupsSkipHiddenChildrenAndFollowTheOthers) {
    Piece row = Row(canvas).Gap(10);
    SceneObject& first = Element(row).Size(50, 20);
    SceneObject& second = Element(row).Size(70, 20);
    SceneObject& third = Element(row).Size(30, 40);
    const auto left = [](SceneObject& object) { return object.Get<RectTransform>()->InParent().x; };
    // 50 + 70 + 30 and two gaps of 10; the highest child gives the height. A hidden child takes
    // its gap with it, hence 90 below.
    EXPECT_EQ(row.Rect().Size(), (Vector2{170, 40}));

    second.SetActive(false);
    EXPECT_EQ(row.Rect().Size(), (Vector2{90, 40}));
    EXPECT_EQ(left(third), 60);
    third.SetIndex(0);
    EXPECT_EQ(left(first), 40);
    Scene::DestroyNow(&third);
    EXPECT_EQ(left(first), 0);
    second.SetActive(true);
    second.Get<RectTransform>()->SetWidth(80);
    EXPECT_EQ(row.Rect().Size(), (Vector2{140, 20}));
}

TEST_F(LayoutTest, FillingChildrenShareWhatIsLeft) {
    Piece row = Row(canvas).Size(320, 50).Gap(10);
    SceneObject& label = Text(row, "12345");
    SceneObject& a = Element(row).Fill();
    SceneObject& b = Element(row).FillWidth().Height(20);
    // The text takes 50 and the gaps 20, so the two that fill get (320 - 70) / 2 = 125 each. What
    // is 20 high lies in the middle of 50, at 15.
    EXPECT_EQ(label.Get<RectTransform>()->InParent(), Rect({0, 15, 50, 20}));
    EXPECT_EQ(a.Get<RectTransform>()->InParent(), Rect({60, 0, 125, 50}));
    EXPECT_EQ(b.Get<RectTransform>()->InParent(), Rect({195, 15, 125, 20}));
}

TEST_F(LayoutTest, TheLongestTextOfARowBreaksWhereThereIsNoRoom) {
    Piece row = Row(canvas).Width(150).Gap(10);
    Text(row, "five5");
    Space(row);
    SceneObject& longest = Text(row, "fifteen letters");
    // The short text keeps its 50 and the space shrinks to nothing, but both gaps stay: 150 - 50 -
    // 20 = 80 for a text that would need 150.
    EXPECT_EQ(longest.Get<RectTransform>()->InParent(), Rect({70, 0, 80, 40}));
    EXPECT_EQ(row.Rect().Size(), (Vector2{150, 40}));
}

TEST_F(LayoutTest, AGridBreaksItsLines) {
    Piece grid = Grid(canvas, 3).Width(320).Gap(10);
    for (int i = 0; i < 4; ++i) Element(grid).Height(i == 1 ? 40 : 20);
    // Three columns share 320 - 2 * 10, so each is 100 wide. The highest child sets the height of
    // all cells: 40 + 10 + 40 = 90. The fourth begins the lower line and fills its cell, though it
    // asked for a height of 20.
    EXPECT_EQ(grid.Rect().Size(), (Vector2{320, 90}));
    EXPECT_EQ(grid.Rect().Children()[3]->InParent(), Rect({0, 0, 100, 40}));
}

TEST_F(LayoutTest, ALongerTextPushesWhatIsBelowIt) {
    Piece card = Column(canvas).Width(100);
    Piece text = Text(card, "short");
    SceneObject& below = Element(card).Size(10, 10);
    // Lets a frame pass with the short text, so that the new one has to replace sizes already in
    // use.
    NextFrame();
    text.Get<Label>().SetText("a text of two lines");
    EXPECT_EQ(card.Rect().Size().y, 50);
    NextFrame();
    text.Get<Label>().SetText("short");
    EXPECT_EQ(card.Rect().Size().y, 30);
    EXPECT_EQ(below.Get<RectTransform>()->InParent().y, 0);
}

TEST_F(LayoutTest, ScaleMirrorsAndMovesOnTheScreen) {
    Piece box = Element(canvas).Size(100, 50).Pin(Align::BottomLeft);
    Piece child = Element(box).Size(10, 10).Pin(Align::BottomLeft);
    // The box now spans 50 to 150 and 75 to 125. Mirrored about x = 100, the child moves from the
    // left end to the right, 140 to 150.
    box.Rect().SetPivot({0.5f, 0.5f}).SetAnchoredPosition({100, 100}).SetScale({-1, 1});
    EXPECT_EQ(child.Rect().OnScreen(), Rect({140, 75, 10, 10}));
    EXPECT_TRUE(child.Rect().IsAt({145, 80}));
    box.Rect().SetScale({1, 1}).SetRotation(90);
    // The child's middle is {-45, -20} from the pivot. A quarter turn makes that {20, -45}, and
    // {100, 100} is added.
    EXPECT_EQ(child.Rect().OnScreen().Center(), (Vector2{120, 55}));
}

}  // namespace
}  // namespace engine
