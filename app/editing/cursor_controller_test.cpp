#include "app/editing/cursor_controller.h"

#include <gtest/gtest.h>

#include "app/editing/edition_manager.h"
#include "app/editing/wall_build_mode.h"
#include "app/view/test_view.h"
#include "engine/ui/build.h"

namespace app {
namespace {

using engine::PointerEvent;

TEST(CursorControllerTest, AMouseCarriesTheModesSymbolThroughTheScene) {
    TestView view;
    engine::build::Element(engine::Canvas::Make("Bars", 10), "Bar")
        .Dock(engine::Align::Left, 200)
        .Box(engine::Color::White());
    auto& editing = *EditionManager::Instance();
    const auto shownAt = [&](engine::Vector2 place, PointerEvent::Tool tool) {
        const auto kind =
            tool == PointerEvent::Tool::Mouse ? PointerEvent::Kind::Move : PointerEvent::Kind::Down;
        view.application.engine.Receive(PointerEvent{kind, tool, 1, 0, place});
        view.application.Frames(2);
        EXPECT_NE(view.application.device.isPointerShown, CursorController::Instance()->IsShown());
        return CursorController::Instance()->IsShown();
    };
    EXPECT_FALSE(shownAt({400, 300}, PointerEvent::Tool::Mouse));
    editing.SetMode(*editing.m_wallBuildMode);
    EXPECT_TRUE(shownAt({400, 300}, PointerEvent::Tool::Mouse));
    EXPECT_FALSE(shownAt({100, 300}, PointerEvent::Tool::Mouse)) << "over a bar";
    EXPECT_FALSE(shownAt({400, 300}, PointerEvent::Tool::Touch)) << "a finger would hide it";
    editing.SetIdleState();
    EXPECT_FALSE(shownAt({410, 300}, PointerEvent::Tool::Mouse));
}

}  // namespace
}  // namespace app
