// Writing and reading a project file of 1,000 objects, against the same records as JSON.
#include "app/projects/project_file.h"
#include "bench/demo_homes.h"
#include "bench/ratios.h"

namespace {

constexpr int HOMES = 12, ROUNDS = 15;
constexpr double BUDGET = 4;  // a quarter of the speed

using Project = std::shared_ptr<app::SceneEntityData>;

}  // namespace

int main() {
    const DemoHomes homes(HOMES);
    const engine::Bytes file = app::WriteProjectFile(homes.project);
    const std::string json = engine::WriteJson(homes.project);
    std::fprintf(stderr, "%d objects: a file of %zu KB, %zu KB as JSON\n", homes.objects, file.size() / 1000,
                 json.size() / 1000);

    const auto [write, writeJson, read, readJson] = BestSeconds(
        ROUNDS, [&] { benchmark::DoNotOptimize(app::WriteProjectFile(homes.project)); },
        [&] { benchmark::DoNotOptimize(engine::WriteJson(homes.project)); },
        [&] { benchmark::DoNotOptimize(app::ReadProjectFile(file)); },
        [&] { benchmark::DoNotOptimize(engine::ReadJson<Project>(json)); });
    std::fprintf(stderr, "Written in %.1f ms, as JSON in %.1f; read in %.1f ms, from JSON in %.1f\n",
                 write * 1e3, writeJson * 1e3, read * 1e3, readJson * 1e3);
    PrintRatio("Project file of 1,000 objects, writing against JSON", write / writeJson, BUDGET);
    PrintRatio("Project file of 1,000 objects, reading against JSON", read / readJson, BUDGET);
}
