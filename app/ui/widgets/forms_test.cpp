#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/ui/widgets/custom_drop_down_view.h"
#include "app/ui/widgets/data_block.h"
#include "app/ui/widgets/length_field.h"
#include "app/ui/widgets/slider_ui_element.h"
#include "app/ui/widgets/sprite_animator.h"
#include "app/ui/widgets/toggle_ui_element.h"
#include "engine/ui/interface.h"
#include "headless/robot.h"

namespace app {
namespace {

using namespace engine::build;
using testing::ElementsAre;

class FormsTest : public testing::Test {
protected:
    headless::Application application;
    headless::Robot user{application};
    Piece column = Column(engine::Canvas::Make("Canvas")).Pin(engine::Align::TopLeft).Width(400);
};

TEST_F(FormsTest, AUnitThatPeopleTypeStandsThereOnce) {
    engine::InputField& field = LengthField(column, "Ancho", LengthUnit::Centimetre);
    const engine::SceneObject& unit = field.Owner().GetBelow<engine::Label>()->Owner();
    for (const auto& [typed, isShown] :
         {std::pair{"120", true}, {"1,2 m", false}, {"120 CM", false}, {"", true}}) {
        field.SetText(typed);
        EXPECT_EQ(unit.IsActive(), isShown) << typed;
    }
}

// --- Steps ---

class StepsTest : public FormsTest {
protected:
    using Header = DropDownHeaderView::State;

    StepsTest() {
        form._onDropdownCompletion = [this](bool isComplete) { told.push_back(isComplete); };
        for (const char* title : {"Uno", "Dos", "Tres"}) {
            auto& step = form.AddStep(title);
            step.openBody = [this](DropdownItemOpenedView& view) { opened.push_back(view); };
            step.completedBody = [this](DropDownItemCompletedView& view) { completed.push_back(view); };
        }
        form.InitialiseComponents();
        form.ActivateNextItem();
        application.Frames();
    }
    std::vector<Header> States() const {
        std::vector<Header> states;
        for (const auto& header : form.Headers()) states.push_back(header->GetState());
        return states;
    }

    CustomDropDownView& form = column.Add<CustomDropDownView>();
    std::vector<engine::Ref<DropdownItemOpenedView>> opened;
    std::vector<engine::Ref<DropDownItemCompletedView>> completed;
    std::vector<bool> told;
};

TEST_F(StepsTest, OneStepOpensAfterAnother) {
    EXPECT_THAT(States(), ElementsAre(Header::Open, Header::Close, Header::Close));
    opened[0]->CompleteView();
    EXPECT_THAT(States(), ElementsAre(Header::Completed, Header::Open, Header::Close));
    EXPECT_TRUE(completed[0]->IsActive() && opened[1]->IsActive() && !opened[0]->IsActive());
    EXPECT_THAT(told, ElementsAre());
    opened[1]->CompleteView();
    EXPECT_THAT(States(), ElementsAre(Header::Completed, Header::Completed, Header::Close));
    EXPECT_THAT(told, ElementsAre(true));

    completed[0]->ReStartItem();
    EXPECT_TRUE(opened[0]->IsActive() && !completed[0]->IsActive());
    EXPECT_THAT(told, ElementsAre(true, false));
    opened[0]->CompleteView();
    EXPECT_THAT(told, ElementsAre(true, false, true));
}

TEST_F(StepsTest, HeadersOpenAndCloseWhatIsNotComplete) {
    user.Tap("Tres");
    EXPECT_THAT(States(), ElementsAre(Header::Open, Header::Close, Header::Open));
    user.Tap("Tres");
    EXPECT_THAT(States(), ElementsAre(Header::Open, Header::Close, Header::Close));
    opened[0]->CompleteView();
    application.Frames();
    user.Tap("Uno");
    EXPECT_EQ(States()[0], Header::Completed);
}

TEST_F(FormsTest, AFormWithNothingToFillInIsCompleteAtOnce) {
    auto& form = column.Add<CustomDropDownView>();
    bool isComplete = false;
    form._onDropdownCompletion = [&](bool now) { isComplete = now; };
    form.AddStep("Resumen").completedBody = [](DropDownItemCompletedView&) {};
    form.InitialiseComponents();
    form.ActivateNextItem();
    EXPECT_TRUE(isComplete);
}

// --- Validated rows ---

TEST_F(FormsTest, ARowSaysWhatIsWrongWithItsText) {
    struct Case {
        TextRestrictionMethod restriction;
        bool canBeEmpty;
        const char *text, *message;
    };
    using Method = TextRestrictionMethod;
    const Case cases[] = {
        {Method::Digits, true, "", ""},
        {Method::Digits, false, "", "Rellena este campo"},
        {Method::Digits, true, "12a", "Escribe solo números"},
        {Method::Float, false, "12,5", "Escribe solo números, con un punto para los decimales"},
        {Method::Float, false, "12.5", ""},
        {Method::None, false, "<b>", ""},
    };
    auto& block = InputFieldDataBlock::Make(column, "Precio", Method::None);
    for (const Case& one : cases) {
        block.textRestrictionMethod = one.restriction;
        block.canBeEmptyRestriction = one.canBeEmpty;
        block.inputField->SetText(one.text);
        EXPECT_EQ(block.ValidateData(), std::string(one.message).empty()) << one.text;
        EXPECT_EQ(block.statusText->Text(), one.message);
    }
}

TEST_F(FormsTest, ARowIsContentAsSoonAsItsTextIsMended) {
    auto& block = InputFieldDataBlock::Make(column, "Precio", TextRestrictionMethod::Digits);
    application.Frames();
    user.Type("Precio", "1a");
    EXPECT_FALSE(block.inputField->IsRefused()) << "nobody has finished yet";
    block.ValidateData();
    user.Type("Precio", "12");
    EXPECT_FALSE(block.inputField->IsRefused() || block.statusText->IsActive());
}

TEST_F(FormsTest, AListKeepsItsChoiceWhenAskedForAnUnknownOne) {
    auto& block =
        DropdownInputFieldDataBlock::Make(column, "Teléfono", "Prefijo", TextRestrictionMethod::Digits);
    EXPECT_EQ(block.GetSelectedOptionString(), "");
    block.SetDropdownOptions({"+34", "+351"});
    EXPECT_EQ(block.GetSelectedOptionString(), "+34");
    application.Frames();
    user.Choose("Prefijo", "+351");
    block.SetOption("+1");
    EXPECT_EQ(block.GetSelectedOptionString(), "+351");
    block.SetDropdownOptions({"+1", "+33"});
    EXPECT_EQ(block.GetSelectedOptionString(), "+1") << "of another list";
}

TEST_F(FormsTest, TabGoesRoundTheFormsFields) {
    auto& first = InputFieldDataBlock::Make(column, "Nombre", TextRestrictionMethod::None);
    TextButton(column, "Ayuda", {});
    auto& second = InputFieldDataBlock::Make(column, "Ciudad", TextRestrictionMethod::None);
    LinkTabOrder({first.inputField, second.inputField});
    application.Frames();
    first.inputField->Select();
    for (const char* next : {"Ciudad", "Nombre"}) {
        user.PressKey("Tab");
        EXPECT_EQ(engine::Interface::Selected()->Name(), next);
    }
}

// --- Widgets ---

TEST_F(FormsTest, AToggleThatIsOnKeepsItsLookUnderThePointer) {
    Piece button = EmptyToggle(column, {}).Size(100, 40);
    auto& toggle = button.Add<DefaultToogleButton>();
    toggle.icon = Symbol(button, "cube");
    toggle.m_normalColor = engine::Color::White();
    toggle.m_highlightedColor = engine::Color::Black();
    toggle.m_selectedColor = engine::Color::Magenta();
    application.Frames();
    toggle.OnPointerEnter({});
    EXPECT_EQ(toggle.icon->GetColor(), engine::Color::Black());
    toggle.m_toggle()->SetOn(true);
    toggle.OnPointerEnter({});
    toggle.OnPointerExit({});
    EXPECT_EQ(toggle.icon->GetColor(), engine::Color::Magenta());
    toggle.m_toggle()->SetOn(false);
    EXPECT_EQ(toggle.icon->GetColor(), engine::Color::White());
}

TEST_F(FormsTest, ASliderShowsItsValueAndRefusesOthers) {
    auto& slider = Slider_UIElement::Make(column, "Altura", 0, 10);
    application.Frames();
    slider.SetSliderValue(3.14159f);
    EXPECT_EQ(slider.m_sliderValue->Text(), "3.1");
    slider.SetSliderValue(10.01f);
    EXPECT_EQ(slider.m_sliderValue->Text(), "3.1");
    slider.SetSliderValue(10);
    EXPECT_EQ(slider.m_sliderValue->Text(), "10.0");
}

TEST_F(FormsTest, PicturesFollowEachOtherWhileTheyAreShown) {
    Piece picture = Element(column).Size(10, 10).Box(engine::Color::White());
    auto& animator = picture.Add<SpriteAnimator>();
    animator.animFPS = 10;
    const auto white =
        engine::Shared<engine::Sprite>::Make(engine::Texture::FromColor(engine::Color::White()));
    animator.SetFrames({white, white, white});
    animator.PlayAnimation();
    for (const int expected : {1, 2, 0, 1}) {
        EXPECT_EQ(animator.Shown(), expected);
        application.Seconds(0.1);
    }
    animator.Owner().SetActive(false);
    application.Seconds(0.1);
    animator.Owner().SetActive(true);
    EXPECT_EQ(animator.Shown(), 1) << "it starts again";
}

}  // namespace
}  // namespace app
