// The demo home's living room: how clean its picture is after a number of rays through each pixel, against
// plain path tracing; how much of that noise the network leaves; and what four times the pixels cost.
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

using Light = std::vector<Vector3>;  // of each pixel

// How far two pictures of the same differ: the middle one of all pixels.
double Difference(const Light& one, const Light& other) {
    std::vector<double> differences;
    for (size_t i = 0; i < one.size(); ++i) {
        const float first = Grey(one[i]), second = Grey(other[i]);
        differences.push_back(std::fabs(first - second) / std::max(first + second, 1e-9f));
    }
    std::nth_element(differences.begin(), differences.begin() + std::ssize(differences) / 2,
                     differences.end());
    return differences[differences.size() / 2];
}

using Halves = std::array<Light, 2>;  // of every other ray

Halves TakePlainly(const Home& home) {
    const PlainTracer tracer(home);
    Halves halves{Light(WIDTH * HEIGHT), Light(WIDTH * HEIGHT)};
    for (uint32_t i = 0; i < WIDTH * HEIGHT; ++i) {
        for (uint32_t ray = 0; ray < RAYS; ++ray) {
            Dice dice(i, ray);
            const Vector2 spot = dice.Pair();
            const float x = (static_cast<float>(i % WIDTH) + spot.x) / WIDTH,
                        y = (static_cast<float>(i / WIDTH) + spot.y) / HEIGHT;
            halves[ray % 2][i] += tracer.Follow(home.view.RayThrough(x, y, WIDTH / float{HEIGHT}), dice);
        }
    }
    return halves;
}

Halves TakeHalves(Exposure& exposure) {
    Halves halves{Light(WIDTH * HEIGHT), Light(WIDTH * HEIGHT)};
    Light before(WIDTH * HEIGHT);
    for (size_t ray = 0; ray < RAYS; ++ray) {
        exposure.Continue(Exposure::Time::max());
        for (size_t i = 0; i < before.size(); ++i) {
            const Vector3 light = exposure.Picture().pixels[i].light;
            halves[ray % 2][i] += light - before[i];
            before[i] = light;
        }
    }
    return halves;
}

Photograph Take(Exposure& exposure, int rounds) {
    while (rounds-- > 0) exposure.Continue(Exposure::Time::max());
    return exposure.Picture();
}

// What has been added to a picture since.
Photograph Since(const Photograph& before, Photograph picture) {
    for (size_t i = 0; i < picture.pixels.size(); ++i) {
        Pixel& pixel = picture.pixels[i];
        const Pixel& old = before.pixels[i];
        pixel.light -= old.light;
        pixel.color -= old.color;
        pixel.normal -= old.normal;
        pixel.behindGlass -= old.behindGlass;
        pixel.rays -= old.rays;
    }
    return picture;
}

Light LightOf(const Photograph& picture) {
    Light light;
    for (const Pixel& pixel : picture.pixels) light.push_back(pixel.light / static_cast<float>(pixel.rays));
    return light;
}

void TakeWhole(const Home& home, int times) {
    Exposure exposure(home, WIDTH * times, HEIGHT * times, RAYS, 1);
    Denoise(Take(exposure, RAYS), 1);
}

}  // namespace

int main() {
    DemoHome demo;
    const auto render = nlohmann::ordered_json::parse(
        R"({"name": "", "renderImageTypeName": "imageView",
            "look": {"from": [0.9, 1.5, -3.9], "azimuth": -50, "down": 8, "angle": 58, "light": 1}})");
    CloudShop shop(demo.data.path, ZELMORA_CONTENT);
    const Home home = ReadHome(Json::parse(demo.Describe(render)), shop, WIDTH / float{HEIGHT});

    Exposure exposure(home, WIDTH, HEIGHT, 10 * RAYS, 1);
    const auto [one, other] = TakeHalves(exposure);
    const auto [plainOne, plainOther] = TakePlainly(home);
    const double ours = Difference(one, other), plain = Difference(plainOne, plainOther);
    std::fprintf(stderr, "Half the pixels' noise is below %.1f %%; plainly %.1f %%\n", ours * 100,
                 plain * 100);
    PrintRatio("Photograph, noise against plain path tracing", ours / plain, 0.25);

    const Photograph whole = exposure.Picture();
    const Light clean = Denoise(Since(whole, Take(exposure, 9 * RAYS)), 1);
    PrintRatio("Photograph, noise that is left once it is taken out",
               Difference(Denoise(whole, 1), clean) / Difference(LightOf(whole), clean), 0.3);
    const auto [small, large] = BestSeconds(
        2, [&] { TakeWhole(home, 1); }, [&] { TakeWhole(home, 2); });
    PrintRatio("Photograph of four times the pixels, time", large / small, 4);
}
