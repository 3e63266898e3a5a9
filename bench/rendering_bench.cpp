// The demo home's living room: how clean its picture is after a number of rays through each pixel, against
// plain path tracing; how long it takes to be finished, against as many rays everywhere; and what four times
// the pixels cost.
#include "bench/ratios.h"
#include "cloud/rendering/demo/demo_home.h"
#include "cloud/rendering/denoiser.h"
#include "cloud/rendering/directions.h"
#include "cloud/rendering/light.h"

namespace {

using namespace cloud::rendering;

constexpr int WIDTH = 240, HEIGHT = 135, RAYS = 32;

// Wherever a ray falls, it goes on by chance; only the sun is looked for, since nobody would hit it.
class PlainTracer {
public:
    explicit PlainTracer(const Home& home) : home(home), scene(home, 1) {}

    Vector3 Follow(Ray ray, Dice& dice) const {
        constexpr int BOUNCES = 8;
        Vector3 light, weight = Vector3::One();
        for (int bounce = 0; bounce < BOUNCES; ++bounce) {
            Hit hit;
            if (!scene.Meet(ray, Scene::Of::Everything, hit))
                return light + Vector3::Scale(weight, home.sky.Light(ray.way));
            if (hit.surface->isGlass) {
                ray.from = hit.place - hit.side * STEP_OFF;
                continue;
            }
            light += Vector3::Scale(weight, hit.surface->glow);
            weight = Vector3::Scale(weight, hit.surface->ColorAt(hit.texture));
            const Vector3 place = hit.place + hit.side * STEP_OFF;
            const float slant = Vector3::Dot(home.sky.toSun, hit.normal);
            if (slant > 0 && scene.IsFree(place, home.sky.toSun, engine::INFINITE))
                light += Vector3::Scale(weight, home.sky.sunlight) * (slant / engine::PI);
            ray = {place, AroundNormal(hit.normal, dice.Pair())};
        }
        return light;
    }

private:
    const Home& home;
    Scene scene;
};

// How far the halves of a pixel's rays differ: the middle one of all pixels.
double NoiseOf(const Photograph& picture) {
    std::vector<double> differences;
    for (const Pixel& pixel : picture.pixels) {
        const float one = Grey(pixel.light[0]), other = Grey(pixel.light[1]);
        differences.push_back(std::fabs(one - other) / std::max(one + other, 1e-9f));
    }
    std::nth_element(differences.begin(), differences.begin() + std::ssize(differences) / 2,
                     differences.end());
    return differences[differences.size() / 2];
}

Photograph TakePlainly(const Home& home) {
    const PlainTracer tracer(home);
    Photograph picture{WIDTH, HEIGHT, std::vector<Pixel>(WIDTH * HEIGHT)};
    for (uint32_t i = 0; i < picture.pixels.size(); ++i) {
        for (uint32_t ray = 0; ray < RAYS; ++ray) {
            Dice dice(i, ray);
            const Vector2 spot = dice.Pair();
            const float x = (static_cast<float>(i % WIDTH) + spot.x) / WIDTH,
                        y = (static_cast<float>(i / WIDTH) + spot.y) / HEIGHT;
            picture.pixels[i].light[ray % 2] +=
                tracer.Follow(home.view.RayThrough(x, y, WIDTH / float{HEIGHT}), dice);
        }
    }
    return picture;
}

// The time of a larger picture, as a share of what as many rays through each pixel take. Both go on by turns,
// ray by ray, so that whatever else the machine does disturbs them alike.
double ShareUntilClean(const Home& home) {
    constexpr int ORDERED = 100;
    Exposure clean(home, 2 * WIDTH, 2 * HEIGHT, ORDERED, 1);
    Exposure everywhere(home, 2 * WIDTH, 2 * HEIGHT, ORDERED * ORDERED, 1);  // parts are clean only later
    double ours = 0, theirs = 0;
    while (everywhere.Rounds() < ORDERED) {
        const auto [one, other] = BestSeconds(
            1,
            [&] {
                if (!clean.IsFinished()) clean.Continue(Exposure::Time::max());
            },
            [&] { everywhere.Continue(Exposure::Time::max()); });
        ours += one;
        theirs += other;
    }
    return ours / theirs;
}

Photograph Take(const Home& home, int times) {
    Exposure exposure(home, WIDTH * times, HEIGHT * times, RAYS, 1);
    while (!exposure.IsFinished()) exposure.Continue(Exposure::Time::max());
    Denoise(exposure.Picture(), 1);
    return exposure.Picture();
}

}  // namespace

int main() {
    DemoHome demo;
    const auto render = nlohmann::ordered_json::parse(
        R"({"name": "", "renderImageTypeName": "imageView",
            "look": {"from": [0.9, 1.5, -3.9], "azimuth": -50, "down": 8, "angle": 58, "light": 1}})");
    CloudShop shop(demo.data.path, ZELMORA_CONTENT);
    const Home home = ReadHome(Json::parse(demo.Describe(render)), shop, WIDTH / float{HEIGHT});

    const double ours = NoiseOf(Take(home, 1)), plain = NoiseOf(TakePlainly(home));
    std::fprintf(stderr, "Half the pixels' noise is below %.1f %%; plainly %.1f %%\n", ours * 100,
                 plain * 100);
    PrintRatio("Photograph, noise against plain path tracing", ours / plain, 0.25);
    PrintRatio("Photograph as clean as ordered, time against rays everywhere", ShareUntilClean(home), 0.7);
    const auto [small, large] = BestSeconds(
        2, [&] { Take(home, 1); }, [&] { Take(home, 2); });
    PrintRatio("Photograph of four times the pixels, time", large / small, 4);
}
