/*
 * Tests the signs through a whole view: rooms are built, the camera is moved, and the labels in
 * the scene are read back. Most tests go through Read, which lets frames pass so that PlanSigns
 * can arrange, and itself expects that labels stay on the screen and apart. Expected lengths are
 * those between the neighbouring walls, so a side of 3 m reads as 2,90 m.
 */
#include "app/home/plan/plan_sign.h"

#include <gmock/gmock.h>

#include "app/core/utils.h"
#include "app/home/plan/wall_measures_and_line_renderer.h"
#include "app/home/rooms/location_behaviour.h"
#include "app/home/rooms/test_rooms.h"
#include "app/home/shell/wall_entity.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/hint_popup_controller.h"
#include "app/view/test_view.h"

namespace app::test {
namespace {

using engine::Vector3;
using testing::IsSupersetOf;
using testing::UnorderedElementsAre;

// Two rooms side by side with a common wall at x = 4, which both of them would measure.
struct PlanSignTest : testing::Test {
    TestServer server;
    TestView view;
    Location& left = Home::Rectangle(0, 0, 4, 3);
    Location& right = Home::Rectangle(4, 0, 5, 3);

    // What can be read, once it is sure that none of it covers another or leaves the screen.
    std::vector<std::string> Read(Vector3 above, float halfHeight) {
        view.camera.SetOrthographicSize(halfHeight);
        view.manager.Pose().SetPosition(above + Vector3::Up() * 10);
        // Signs are arranged after a frame, so the new camera counts only once frames have passed.
        view.application.Frames(2);
        const engine::Rect screen = FreeView::OnScreen();
        const auto labels = engine::Scene::FindAll<MeasureLabel>();
        std::vector<std::string> texts;
        for (size_t i = 0; i < labels.size(); ++i) {
            const Vector3 place = view.camera.WorldToScreen(labels[i]->Pose().Position());
            const engine::Vector2 half = labels[i]->Size() / 2;
            EXPECT_TRUE(screen.Contains({place.x - half.x, place.y - half.y})) << labels[i]->Text();
            EXPECT_TRUE(screen.Contains({place.x + half.x, place.y + half.y})) << labels[i]->Text();
            for (size_t other = 0; other < i; ++other) {
                const Vector3 there = view.camera.WorldToScreen(labels[other]->Pose().Position());
                const engine::Vector2 least = half + labels[other]->Size() / 2;
                // Being apart on one axis is enough; half sizes are added because places are the
                // labels' middles.
                EXPECT_TRUE(std::fabs(place.x - there.x) > least.x || std::fabs(place.y - there.y) > least.y)
                    << labels[i]->Text() << " covers " << labels[other]->Text();
            }
            texts.push_back(labels[i]->Text());
        }
        return texts;
    }
};

TEST_F(PlanSignTest, SaysAsMuchAsCanBeRead) {
    // Eight walls and two areas are asked for, but the common wall speaks once, which leaves nine.
    // The areas are 3.9 × 2.9 = 11.31 and 4.9 × 2.9 = 14.21.
    for (Location* room : {&left, &right}) room->GetLocationBehaviour()->ShowMeasurements();
    // The wall between them has one length.
    EXPECT_THAT(Read({4.5f, 0, 1.5f}, 4),
                UnorderedElementsAre("11,3 m²", "14,2 m²", "2,90 m", "2,90 m", "2,90 m", "3,90 m", "3,90 m",
                                     "4,90 m", "4,90 m"));
    // With 120 m from top to bottom the labels crowd each other: some must give way, but not all.
    const size_t fromAfar = Read({4.5f, 0, 1.5f}, 60).size();
    EXPECT_GE(fromAfar, 1u);
    EXPECT_LT(fromAfar, 9u);
    for (Location* room : {&left, &right}) room->GetLocationBehaviour()->HideMeasurements();
    EXPECT_TRUE(Read({4.5f, 0, 1.5f}, 4).empty());
}

TEST_F(PlanSignTest, SpeaksTheLanguageOfTheMoment) {
    // In the first turn the sign is written as it is enabled, in the second it is already in the
    // list when the event comes.
    for (const char decimalPoint : {'.', ','}) {  // chosen while none is shown, and while one is
        view.application.device.culture.decimalPoint = decimalPoint;
        UIEvents::Trigger_ResetUI();
        left.ShowLocationAreaText();
        const std::string area = std::string("11") + decimalPoint + "3 m²";
        EXPECT_THAT(Read({2, 0, 1.5f}, 4), UnorderedElementsAre(area));
    }
}

TEST_F(PlanSignTest, KeepsWhatIsInHandInView) {
    for (Location* room : {&left, &right}) room->GetLocationBehaviour()->ShowMeasurements();
    const WallEntity& wall = WallOf(right, 1);  // from x = 4 to x = 9
    wall.GetWallMeasuresAndLineRenderer().SetInHand(true);
    // The camera goes to both ends of the wall and in between, with only 3.2 m from top to bottom.
    // Others may give way, so the rest of what is read does not matter.
    for (const Vector3 above : {Vector3{4, 0, 1.5f}, {9, 0, 1.5f}, {6, 0, 4}, {6, 0, 1.2f}})
        EXPECT_THAT(Read(above, 1.6f), IsSupersetOf({std::string("4,90 m")})) << above.x << " " << above.z;
}

TEST_F(PlanSignTest, NoneHidesBehindAHint) {
    left.GetLocationBehaviour()->ShowMeasurements();
    auto& hints = *HintPopupController::Instance();
    hints.ShowHintPopupLocation("HINT_01");
    view.application.Seconds(0.5);
    // Moving the camera in steps slides the labels to different places relative to the hint, which
    // stays on the screen.
    for (const float z : {0.5f, 1.0f, 1.5f, 2.0f}) {
        Read({4, 0, z}, 3);
        for (const MeasureLabel* label : engine::Scene::FindAll<MeasureLabel>()) {
            const Vector3 place = view.camera.WorldToScreen(label->Pose().Position());
            const engine::Vector2 size = label->Size();
            // Places are middles, so half the size leads back to the corner the rectangle starts
            // from.
            EXPECT_FALSE(
                hints.OnScreen().Overlaps({place.x - size.x / 2, place.y - size.y / 2, size.x, size.y}))
                << label->Text();
        }
    }
}

TEST_F(PlanSignTest, LengthsStandBesideTheirWallHoweverNearItIs) {
    const WallEntity& wall = WallOf(left, 0);  // along x = 0
    wall.GetWallMeasuresAndLineRenderer().ShowMeasurements();
    // From near by the wall is wider on the screen than the usual gap. In a view 1000 units high,
    // half a wall of 0.05 m takes about 6 units at first and 25 at the second height.
    for (const float halfHeight : {4.0f, 1.0f}) {
        EXPECT_THAT(Read({0, 0, 1.5f}, halfHeight), UnorderedElementsAre("2,90 m"));
        const auto* label = engine::Scene::FindAll<MeasureLabel>().front();
        const float metresPerUnit = 2 * halfHeight / view.camera.PixelSize().y;
        // Either side of the wall will do, hence the absolute value; the label's near edge must be
        // clear of the wall's face.
        EXPECT_GT(std::fabs(label->Pose().Position().x),
                  wall.halfWidth + label->Size().x / 2 * metresPerUnit);
    }
}

TEST_F(PlanSignTest, AreasStandOnTheFloorWhateverItsShape) {
    const std::vector<Vector3> angled{{20, 0, 0}, {20, 0, 5}, {23, 0, 5}, {23, 0, 2}, {25, 0, 2}, {25, 0, 0}};
    // The middle of this one lies in its notch, from x = 32 to 34, so the place has to come from
    // the search.
    const std::vector<Vector3> bent{{30, 0, 0}, {30, 0, 6}, {36, 0, 6}, {36, 0, 0},
                                    {34, 0, 0}, {34, 0, 4}, {32, 0, 4}, {32, 0, 0}};
    constexpr float HALF_HEIGHT = 5;
    for (const auto& corners : {angled, bent}) {
        Location& room = Home::Build(corners);
        room.ShowLocationAreaText();
        ASSERT_EQ(Read(corners.front() + Vector3{3, 0, 3}, HALF_HEIGHT).size(), 1u);
        const auto* label = engine::Scene::FindAll<MeasureLabel>().front();
        // Half the label in metres: half its size times twice HALF_HEIGHT per pixel of height,
        // with the two factors cancelled.
        const engine::Vector2 half = label->Size() * (HALF_HEIGHT / view.camera.PixelSize().y);
        // All four corners of the label are tried, since its middle alone could be inside while an
        // edge crosses a wall.
        for (const Vector3 way : {Vector3{-1, 0, -1}, {-1, 0, 1}, {1, 0, -1}, {1, 0, 1}}) {
            const Vector3 edge = label->Pose().Position() + Vector3{way.x * half.x, 0, way.z * half.y};
            EXPECT_TRUE(Utils::InsidePolygon(corners, edge)) << edge.x << " " << edge.z;
        }
        // Otherwise the next room would find two labels, and the first might be the wrong one.
        room.HideLocationAreaText();
    }
}

// The middle of the outer room, at 23.5 and 3.5, is also the middle of the inner one, so the area
// has to move into the ring of 2 m around it.
TEST_F(PlanSignTest, AreasStandBesideTheRoomsWithin) {
    Location& outer = Home::Build({{20, 0, 0}, {20, 0, 7}, {27, 0, 7}, {27, 0, 0}});
    const std::vector<Vector3> within{{22, 0, 2}, {22, 0, 5}, {25, 0, 5}, {25, 0, 2}};
    Home::Build(within);
    outer.ShowLocationAreaText();
    ASSERT_EQ(Read({23.5f, 0, 3.5f}, 5).size(), 1u);
    const Vector3 place = engine::Scene::FindAll<MeasureLabel>().front()->Pose().Position();
    EXPECT_FALSE(Utils::InsidePolygon(within, place)) << place.x << " " << place.z;
}

}  // namespace
}  // namespace app::test
