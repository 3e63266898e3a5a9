#include "cloud/rendering/worker.h"

#include <fmt/format.h>

#include <algorithm>

#include "cloud/rendering/denoiser.h"
#include "cloud/rendering/film.h"
#include "cloud/rendering/picture_writer.h"

namespace cloud::rendering {
namespace {

using Clock = std::chrono::steady_clock;
using Seconds = std::chrono::duration<double>;

// Whoever gives up an order pays nothing, and may keep what they have seen of its picture.
constexpr int PREVIEW_WIDTH = 480, THUMBNAIL_WIDTH = 1024;

// The network makes a clean picture of 25 rays, which is level 150.
constexpr int LEVELS_A_RAY = 6;

class Worker {
public:
    Worker(const std::filesystem::path& folder, const Say& say)
        : folder(folder), say(say), order(ReadOrder(folder)) {}

    void Run(Shop& shop) {
        say(fmt::format("progress 0 {:.0f}", order.seconds));
        const Home home = ReadHome(ReadDescription(folder), shop,
                                   static_cast<float>(order.width) / static_cast<float>(order.height));
        for (const std::string& note : home.notes) say("note " + note);
        Exposure exposure(home, order.width, order.height, std::max(order.samplingLevel / LEVELS_A_RAY, 1),
                          order.threads);
        const double begin = Passed();
        double nextPreview = 0;
        do {
            exposure.Continue(start + std::chrono::duration_cast<Clock::duration>(Seconds(End())));
            SayProgress(exposure.Done(), begin);
            if (Passed() < nextPreview) continue;
            Preview(exposure.Picture(), home, PREVIEW_WIDTH);
            nextPreview = 2 * Passed();
        } while (!exposure.IsFinished() && Passed() < End());
        Finish(exposure.Picture(), home, order.picture);
        Preview(exposure.Picture(), home, THUMBNAIL_WIDTH);
    }

private:
    double Passed() const { return Seconds(Clock::now() - start).count(); }
    // When to stop collecting light, so that there is time left to finish the picture.
    double End() const { return order.seconds * 0.98 - finishingTime * 1.2; }

    void SayProgress(double done, double begin) const {
        const double time = std::min(End(), begin + (Passed() - begin) / done);
        say(fmt::format("progress {:.3f} {:.0f}", std::min(std::max(Passed() / End(), done), 0.99),
                        std::max(time - Passed(), 0.0) + finishingTime));
    }

    // At most so wide, and never more than half as wide as the picture.
    void Preview(const Photograph& picture, const Home& home, int width) {
        const int wanted = std::max((order.width + width - 1) / width, 2);
        const int times = std::min({wanted, order.width, order.height});
        const Clock::time_point before = Clock::now();
        Finish(picture.Smaller(times), home,
               std::filesystem::path(order.picture).stem().string() + "_preview.jpg");
        finishingTime = Seconds(Clock::now() - before).count() * times * times;
    }

    void Finish(const Photograph& picture, const Home& home, const std::string& name) const {
        const auto colors = Develop(picture, Denoise(picture, order.threads), home);
        WritePicture(folder / name, picture.width, picture.height, colors);
    }

    const Clock::time_point start = Clock::now();
    std::filesystem::path folder;
    const Say& say;
    Order order;
    double finishingTime = 0;  // seconds that the whole picture takes, once its light is collected
};

}  // namespace

void CarryOut(const std::filesystem::path& folder, Shop& shop, const Say& say) {
    Worker(folder, say).Run(shop);
}

}  // namespace cloud::rendering
