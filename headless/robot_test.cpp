/*
 * Tries the robot on a form that has to be scrolled: typing and tapping bring their controls into
 * sight, and a covered button is refused until the cover is gone.
 */
#include "headless/robot.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/ui/build.h"

namespace headless {
namespace {

using namespace engine;
using namespace engine::build;

// A list that is longer than its window, with a form at its end.
class Form : public Component {
public:
    void OnCreated() override {
        Piece list = Scroll(Owner()).Width(300).Height(200);
        // Twice as high as the window, so the field and the button after it start out of sight.
        Element(Inside(list)).Size(10, 400);
        name = Field(Inside(list), "Nombre");
        Piece save = TextButton(Inside(list), "Guardar", Theme::Current().Primary());
        // Outside the list, so that scrolling can't move it out of sight.
        answer = Text(Owner(), "");
        save.Get<Button>().onClick.Add(this, &Form::Save);
    }

private:
    void Save() { answer->SetText("Hola, " + name->Text()); }

    Ref<InputField> name;
    Ref<Label> answer;
};

TEST(RobotTest, UsesOnlyWhatAPersonCouldUse) {
    Application application([] { Canvas::Make("Canvas").Add<Form>(); });
    application.Frames();
    Robot user(application);
    EXPECT_FALSE(user.CanUse("Guardar")) << "scrolled away";
    user.Type("Nombre", "<b>Ana</b>");
    EXPECT_TRUE(user.Sees("Ana")) << "in the field";
    user.Tap("Guardar");
    EXPECT_TRUE(user.Sees("Hola, <b>Ana</b>"));

    SceneObject& scrim = Element(Canvas::Make("Above", 1)).Stretch().Box(Color::Black());
    // The button is in sight but covered, so Reach has nothing to scroll to and throws.
    EXPECT_THROW(user.Tap("Guardar"), std::runtime_error);
    scrim.SetActive(false);
    user.Tap("Guardar");
}

}  // namespace
}  // namespace headless
