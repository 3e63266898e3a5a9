// People build over the picture of a floor plan, and measure.
#include <gtest/gtest.h>

#include "app/core/broker_event_manager.h"
#include "app/editing/edition_manager.h"
#include "app/editing/measures/object_to_object_distance_controller.h"
#include "app/editing/measures/object_wall_distance_controller.h"
#include "app/editing/plans/build_mode_ui.h"
#include "app/editing/plans/distance_drag_and_drop_plane.h"
#include "app/editing/plans/measurements_controller.h"
#include "app/frame/bars/camera_bar.h"
#include "app/interface.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/layers.h"
#include "app/view/cameras/orbit_camera_controller.h"
#include "app/view/floor_plan_canvas.h"
#include "app/view/test_view.h"

namespace app {
namespace {

using engine::Vector2;

// Sets up the bars, the build mode strip and the rulers on canvases of their own, and gives the
// tests short ways to import a picture, find the handles and answer the question for the length.
class FloorPlans : public testing::Test, public TestView {
protected:
    FloorPlans() {
        MakeInterface();
        CameraBarComponent::Make(engine::Canvas::Make("Bars", Layers::BARS));
        engine::Canvas::Make("Building", Layers::BARS).Add<BuildModeUI>();
        engine::Canvas::Make("Rulers", Layers::RULERS).Add<MeasurementsController>();
        // Lengths are typed and shown with a decimal comma in these tests, as in "3,00 m".
        application.device.culture.decimalPoint = ',';
    }

    void Open(PanelType type) {
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, type, {});
        application.Seconds(0.6);
    }
    // The picture is plain, four bytes to a pixel, and is handed over as the next file that people
    // pick. The wait at the end gives the view time to come to rest, which the ruler needs before
    // it places itself.
    void Import(int width, int height) {
        const engine::Bytes pixels(size_t{4} * width * height, 200);
        const auto picture = engine::Texture::FromPixels(width, height, pixels);
        application.device.nextPick = {{"plano.png", picture->EncodePng()}};
        Open(PanelType::BUILD);
        user.Tap("Importar plano");
        application.Seconds(2);
    }
    // The ruler makes its first handle before its second, and the tests count on finding them in
    // that order.
    std::vector<Vector2> Handles() const {
        std::vector<Vector2> places;
        for (const auto* element : engine::Scene::FindAll<engine::RectTransform>()) {
            if (element->Owner().name == "Handle") places.push_back(element->OnScreen().Center());
        }
        return places;
    }
    // The handles of the only ruler, onto points of the plan that are so many metres apart.
    void Measure(float metres) {
        // Pixels in a metre: the orthographic size is half the height of the view, so 600 pixels
        // at a size of 5 make 60.
        const Vector2 unit{camera.PixelSize().y / (2 * camera.OrthographicSize()), 0};
        // Taking the second handle below the first sends the accept button upwards, away from the
        // right side where the next drag ends.
        user.Drag(Handles()[1], Handles()[0] - Vector2{0, 60});
        user.Drag(Handles()[1], Handles()[0] + unit * metres);
    }
    void Answer(const std::string& length) {
        // This first tap is on the ruler's own button and opens the question; the one after typing
        // answers it.
        user.Tap("Aceptar");
        user.Type("Medida en metros", length);
        user.Tap("Aceptar");
        application.Seconds(2);
    }

    // Bound after the TestView base is constructed and before the body of the constructor runs.
    FloorPlanCanvas& plan = *FloorPlanCanvas::Instance();
};

TEST_F(FloorPlans, GetTheirScaleFromALengthThatTheyName) {
    Import(400, 300);
    EXPECT_TRUE(user.Sees("Escala del plano"));
    // The ruler has cleared the mode on starting, and it stays so until a length is accepted.
    EXPECT_EQ(EditionManager::Instance()->GetCurrentMode(), nullptr);
    const float width = plan.GetBounds().Size().x;

    Measure(4);
    user.Tap("Aceptar");
    user.Tap("Cancelar");  // not yet: the ruler stays for another try
    Answer("8");
    // A line of 4 m that is called 8 doubles the scale, and with it the width that was noted
    // before.
    EXPECT_NEAR(plan.GetScale(), 0.02f, 1e-4f);
    EXPECT_NEAR(plan.GetBounds().Size().x, 2 * width, 0.05f);
    EXPECT_FALSE(user.Sees("Escala del plano"));
    EXPECT_TRUE(Handles().empty());
    EXPECT_TRUE(user.CanUse("Importar plano")) << "the panel to build with is open";

    user.Tap("Mostrar plano importado");
    EXPECT_FALSE(plan.IsVisible());
    user.Tap("Mostrar plano importado");
    EXPECT_TRUE(plan.IsVisible());
    user.Tap("3D");
    EXPECT_FALSE(user.CanUse("Mostrar plano importado"));
}

// An event that turns the editor on while the ruler still waits must bring the bars back and end
// the question of scale.
TEST_F(FloorPlans, DontStayInTheWayOfTheNextHome) {
    Import(400, 300);
    EXPECT_FALSE(user.CanUse("3D"));
    BrokerEventManager::editorModeOnEvent.Raise();
    application.Seconds(1);
    EXPECT_TRUE(user.CanUse("3D"));
    EXPECT_FALSE(user.Sees("Escala del plano"));
}

TEST_F(FloorPlans, AreTurnedByQuarters) {
    Import(400, 300);
    const engine::Vector3 lying = plan.GetBounds().Size();
    user.Tap("Girar");
    const engine::Vector3 standing = plan.GetBounds().Size();
    // After a quarter turn width and depth have changed places.
    EXPECT_NEAR(standing.x, lying.z, 0.01f);
    EXPECT_NEAR(standing.z, lying.x, 0.01f);
}

// Cancelling an import restores the earlier picture together with the scale it had been given, or
// leaves none if there was none.
TEST_F(FloorPlans, GiveTheirPlaceBackToTheOneBefore) {
    Import(400, 300);
    user.Tap("Cancelar");
    EXPECT_FALSE(plan.HasPicture()) << "there was none before";

    Import(400, 300);
    Measure(4);
    Answer("8");
    const engine::Vector3 size = plan.GetBounds().Size();
    Import(100, 300);
    // The narrower picture has really taken the place of the first, so the equal size after
    // cancelling shows a return.
    EXPECT_LT(plan.GetBounds().Size().x, size.x);
    user.Tap("Cancelar");
    EXPECT_EQ(plan.GetBounds().Size(), size);

    // Clearing must also forget the picture kept for a cancelled import, or that of the former
    // project would come back here.
    plan.Clear();  // as for another project
    Import(100, 300);
    user.Tap("Cancelar");
    EXPECT_FALSE(plan.HasPicture());
}

// Escape has to work here although no editing mode is current to receive it.
TEST_F(FloorPlans, AreLeftByEscapeWhileTheyHaveNoScale) {
    Import(400, 300);
    user.PressKey("Escape");
    EXPECT_FALSE(plan.HasPicture());
    EXPECT_TRUE(user.CanUse("3D"));
}

TEST_F(FloorPlans, AreStillThereAfterAWrongLength) {
    Import(400, 300);
    Measure(4);
    // Zero and 99999 lie outside the range above 0 and up to 1000 metres; the first text is
    // refused whether it is read as 2500.5 or not at all.
    for (const char* wrong : {"2.500,5", "0", "99999"}) {
        Answer(wrong);
        EXPECT_TRUE(user.Sees("Esta medida no es correcta")) << wrong;
        // Closing the notice asks for the length again. That question is cancelled too, so that
        // the next round starts from the ruler's button.
        user.Tap("Aceptar");
        application.Seconds(0.5);
        user.Tap("Cancelar");
        application.Seconds(0.5);
    }
    // An empty answer brings no notice: the question stays open and its placeholder says what is
    // missing. So the next length is typed without tapping the ruler's button first.
    Answer("");
    EXPECT_EQ(engine::Scene::Find<engine::InputField>()->Placeholder(), "Escribe una medida");
    user.Type("Medida en metros", "8,00 m");
    user.Tap("Aceptar");
    application.Seconds(2);
    EXPECT_NEAR(plan.GetScale(), 0.02f, 1e-4f);
}

TEST_F(FloorPlans, AreMeasuredWithARuler) {
    // Noted before a panel opens, to tell later whether the ruler's panel has given back all of
    // its room.
    const engine::Rect free = FreeView::OnScreen();
    // Starting from the orbit view shows that choosing the ruler leads to the plan by itself.
    manager.SetMode(manager.orbitController.get(), false, false);
    Open(PanelType::RULER);
    user.Tap("Regla");
    application.Seconds(2);
    EXPECT_TRUE(camera.IsOrthographic());
    Measure(3);
    EXPECT_TRUE(user.Sees("3,00 m") || user.Sees("2,99 m")) << "as exactly as one points on the screen";
    user.Tap("Centrar");
    EXPECT_FALSE(Handles().empty());
    user.Tap("3D");
    EXPECT_TRUE(Handles().empty());

    application.Seconds(1);
    EXPECT_EQ(FreeView::OnScreen(), free) << "an empty panel is left";
    Open(PanelType::RULER);
    user.Tap("Regla");
    application.Seconds(2);
    EXPECT_FALSE(Handles().empty());
    user.PressKey("Escape");
    EXPECT_TRUE(Handles().empty());
    application.Seconds(1);
    EXPECT_EQ(FreeView::OnScreen(), free);
}

TEST_F(FloorPlans, ShowOneKindOfMeasureAtATime) {
    // Distances to walls come first in the pair, those between objects second.
    const auto measures = [] {
        return std::pair(ObjectWallDistanceController::Instance()->isEnabled,
                         ObjectToObjectDistanceController::Instance()->isEnabled);
    };
    const auto choose = [this](const char* name) {
        Open(PanelType::RULER);
        user.Tap(name);
        application.Seconds(0.6);
    };
    choose("Distancias entre objetos");
    EXPECT_EQ(measures(), std::pair(false, true));
    choose("Distancias a paredes");
    EXPECT_EQ(measures(), std::pair(true, false));
    choose("Regla");
    EXPECT_EQ(measures(), std::pair(false, false));
    EXPECT_EQ(Handles().size(), 2u);
    // Wall distances were the last kind on before the ruler, so these return and not those between
    // objects.
    Open(PanelType::BUILD);
    EXPECT_TRUE(Handles().empty()) << "the ruler goes with its panel";
    EXPECT_EQ(measures(), std::pair(true, false)) << "distances are shown as before";
    // Choosing the ruler a second time must not make its own state, with both kinds off, the one
    // that is brought back.
    choose("Regla");
    choose("Regla");
    user.Tap("3D");
    EXPECT_TRUE(Handles().empty());
    EXPECT_EQ(measures(), std::pair(true, false)) << "also when the view has changed";
}

}  // namespace
}  // namespace app
