// A raw picture that people can brighten, by two sliders from 0 to 1. In their middle it is neutral.
#pragma once

#include <memory>

#include "app/render/viewing/open_exr_native_library_loader.h"
#include "engine/time/routine.h"

namespace app {

class NativeImageAdjuster {
public:
    static constexpr float MIDDLE = 0.5f;
    static constexpr int reductionPercent = 8;

    // Reads the file within the next frames. Rejected when it can't be read.
    static engine::Promise<std::shared_ptr<NativeImageAdjuster>> InitializeImageLibrary(engine::Bytes file);

    int FinalImage8BITWidth() const { return loader.OriginalImageWidth; }
    int FinalImage8BITHeight() const { return loader.OriginalImageHeight; }

    // A small one, quickly, while a slider moves; the size is that of the whole picture as it is shown.
    engine::Shared<engine::Texture> AdjustImage(float brightness, float contrast, int width, int height);
    engine::Shared<engine::Texture> FinishImageAdjustment(float brightness, float contrast) const;
    engine::Shared<engine::Texture> CreateOriginalTexture() const {
        return FinishImageAdjustment(MIDDLE, MIDDLE);
    }

private:
    explicit NativeImageAdjuster(engine::Bytes file) : loader(std::move(file)) {}
    static engine::Routine Read(std::shared_ptr<NativeImageAdjuster> adjuster,
                                engine::Promise<std::shared_ptr<NativeImageAdjuster>> read);

    OpenExrNativeLibraryLoader loader;
};

}  // namespace app
