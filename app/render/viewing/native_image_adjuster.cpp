/*
 * Reads a raw picture over several frames and turns slider positions into the exposure and gamma
 * that the loader wants. The promise hands out the adjuster only after the last line has been
 * read. From then on AdjustImage makes small previews, and FinishImageAdjustment the picture in
 * full size.
 */
#include "app/render/viewing/native_image_adjuster.h"

#include <algorithm>

namespace app {

using engine::Promise;
using engine::Shared;
using engine::Texture;
using Adjuster = std::shared_ptr<NativeImageAdjuster>;

Promise<Adjuster> NativeImageAdjuster::InitializeImageLibrary(engine::Bytes file) {
    Promise<Adjuster> read;
    try {
        // The head is read in the constructor, so a bad one throws here, before the routine
        // exists.
        engine::Routines::Start(Read(Adjuster(new NativeImageAdjuster(std::move(file))), read));
    } catch (const std::exception& error) {
        read.Reject(error.what());
    }
    return read;
}

engine::Routine NativeImageAdjuster::Read(Adjuster adjuster, Promise<Adjuster> read) {
    constexpr int PIXELS_IN_FRAME = 400'000;
    // A picture 4000 wide gets 101 lines a frame. The added 1 keeps the number above zero.
    const int lines = PIXELS_IN_FRAME / adjuster->FinalImage8BITWidth() + 1;
    try {
        while (adjuster->loader.ReadMore(lines)) co_await engine::NextFrame();
    } catch (const std::exception& error) {
        read.Reject(error.what());
    }
    read.Resolve(adjuster);
}

// --- From sliders to light ---

static double GetLerpValue(float slider, double initial, double min, double max) {
    // Runs from -1 to 1, and each half has its own slope, so the middle gives exactly the initial
    // value. A contrast of 0.25 gives 2.2 + (2.2 - 5) * -0.5 = 3.6.
    const double way = (slider - NativeImageAdjuster::MIDDLE) / NativeImageAdjuster::MIDDLE;
    return way < 0 ? initial + (initial - min) * way : initial + (max - initial) * way;
}
static double Exposure(float brightness) {
    return GetLerpValue(brightness, 1, 0, 2);
}
static double Gamma(float contrast) {
    // The minimum is the larger number, as gamma falls while the slider rises.
    return GetLerpValue(contrast, 2.2, 5, 1);
}

Shared<Texture> NativeImageAdjuster::AdjustImage(float brightness, float contrast, int width, int height) {
    const auto reduced = [](int length) { return std::max(length * reductionPercent / 100, 1); };
    return loader.CreateResizeTexture(reduced(width), reduced(height), Exposure(brightness), Gamma(contrast));
}

Shared<Texture> NativeImageAdjuster::FinishImageAdjustment(float brightness, float contrast) const {
    return loader.CreateOriginalTexture(Exposure(brightness), Gamma(contrast));
}

}  // namespace app
