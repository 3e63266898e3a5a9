// Scrolling a list of 10,000 rows against one of 100: the work is that of the rows in sight.
#include "bench/ratios.h"
#include "engine/object/scene.h"
#include "engine/ui/build.h"
#include "headless/application.h"

namespace {

constexpr int FEW = 100, MANY = 10000;
constexpr float ROW_HEIGHT = 40, STEP = 17;
constexpr int STEPS = 70, ROUNDS = 15;

struct Work {
    int rowsFilled = 0;
    size_t wordsTold = 0;  // to the display, of whatever has changed
    double seconds = 0;
};

Work Scroll(int count) {
    using namespace engine::build;
    Work work;
    headless::Application application([&] {
        engine::SceneObject& canvas = engine::Canvas::Make("List");
        Piece row = Row(canvas, "Product").FillWidth().Padding({8, 0}).Gap(10);
        Symbol(row, "couch");
        Text(row, "");
        Piece list = Rows(canvas, row, ROW_HEIGHT).Size(300, 600);
        auto& rows = list.Get<engine::RowList>();
        rows.onFill.Add(&rows, [&work](int index, engine::SceneObject& object) {
            ++work.rowsFilled;
            // Texts of one length, or the longer numbers of the longer list would count as work.
            object.GetBelow<engine::Label>()->SetText(std::to_string(100000 + index));
        });
        rows.Show(count);
    });
    auto& scroll = *engine::Scene::Find<engine::ScrollView>();
    const float middle = static_cast<float>(count) * ROW_HEIGHT / 2;
    scroll.SetOffset({0, middle});
    application.Frames(10);

    work = {};
    for (int i = 1; i <= STEPS; ++i) {
        const double begin = CpuSeconds();
        scroll.SetOffset({0, middle + static_cast<float>(i) * STEP});
        application.Frames();
        work.seconds += CpuSeconds() - begin;
        work.wordsTold += application.display.interface.size();
    }
    return work;
}

}  // namespace

int main() {
    Work few, many;
    const double time = RatioInTurns(
        ROUNDS, [&] { return (many = Scroll(MANY)).seconds; }, [&] { return (few = Scroll(FEW)).seconds; });
    std::fprintf(stderr, "A step fills %.2f rows, tells %.0f words and takes %.0f µs\n",
                 static_cast<double>(many.rowsFilled) / STEPS, static_cast<double>(many.wordsTold) / STEPS,
                 many.seconds / STEPS * 1e6);
    PrintRatio("10,000 rows against 100, rows filled a step",
               static_cast<double>(many.rowsFilled) / few.rowsFilled, 1);
    PrintRatio("10,000 rows against 100, changes shown a step",
               static_cast<double>(many.wordsTold) / static_cast<double>(few.wordsTold), 1);
    PrintRatio("10,000 rows against 100, time of a step", time, 1.1);
}
