/*
 * Tests the guide lines by the enabled renderers below the controller's owner, not by its private
 * map. The fixture's view supplies the camera whose size decides the width, and it is declared
 * first so that it exists before the controller is asked for.
 */
#include "app/placement/lines_renderer_controller.h"

#include <gtest/gtest.h>

#include "app/view/test_view.h"
#include "engine/graphics/line_renderer.h"

namespace app {
namespace {

using engine::LineRenderer;

struct GuideLinesTest : testing::Test {
    TestView view;
    LinesRendererController& controller = *LinesRendererController::Instance();

    std::vector<LineRenderer*> Shown() const {
        std::vector<LineRenderer*> shown;
        for (LineRenderer* line : controller.Owner().GetAllBelow<LineRenderer>()) {
            if (line->IsEnabled()) shown.push_back(line);
        }
        return shown;
    }
};

TEST_F(GuideLinesTest, ShowWhatEachPointIsInLineWith) {
    const struct {
        std::vector<SnapLines> points;
        std::vector<engine::Vector3> starts;  // of the lines
    } steps[] = {
        {{{2.0f, {}}}, {{2, 6.5f, 50}}},  // one direction alone shows its line
        {{{{}, 3.0f}}, {{50, 6.5f, 3}}},
        {{{}, {}, {2.0f, 3.0f}}, {{2, 6.5f, 50}, {50, 6.5f, 3}}},
        {{{1.0f, {}}}, {{1, 6.5f, 50}}},  // the third point's lines have gone with it
        {{{}}, {}},
    };
    // The steps share one controller, so each also proves that lines from the step before are
    // gone. Equal counts together with every expected start being found leave no room for an extra
    // line, in whatever order they come.
    for (const auto& [points, starts] : steps) {
        controller.ShowLines(points);
        const auto shown = Shown();
        ASSERT_EQ(shown.size(), starts.size());
        for (const engine::Vector3 start : starts) {
            EXPECT_TRUE(std::any_of(shown.begin(), shown.end(),
                                    [&](const LineRenderer* line) { return line->Points()[0] == start; }))
                << start.x << " " << start.z;
        }
    }
    // Two lines are shown first, as the last step left none and the check after hiding would pass
    // by itself.
    controller.ShowLines({{{1.0f, 1.0f}}});
    controller.HideLines();
    EXPECT_TRUE(Shown().empty());
}

TEST_F(GuideLinesTest, LookEquallyThickAtEveryZoom) {
    // The order matters: 5.005 lies within the tolerance of the width set at 5, so 0.025 stays
    // instead of 0.025025, while 6 gives 6 * 0.005 = 0.03.
    for (const auto& [size, width] : {std::pair(5.0f, 0.025f), {5.005f, 0.025f}, {6.0f, 0.03f}}) {
        view.camera.SetOrthographicSize(size);
        controller.ShowLines({{{1.0f, {}}}});
        EXPECT_FLOAT_EQ(Shown().at(0)->Width(), width) << size;
    }
}

}  // namespace
}  // namespace app
