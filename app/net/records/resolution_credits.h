// What pictures cost where they cost credits, as the settings of the render service say. The service takes
// what this asks for, and the editor shows it.
#pragma once

#include "engine/io/record.h"

namespace app {

struct ResolutionCredits {
    int32_t instagramPostCost = 0, midResolutionCost = 0, highResolutionCost = 0;
    engine::OptionalText buyCreditsURL;  // the id of the user's account follows

    // Also of panoramas: it is the number of pixels that counts.
    int32_t CostOf(int width, int height) const {
        constexpr int INSTAGRAM_POST = 720 * 720, MID_RESOLUTION = 1280 * 720;
        const int pixels = width * height;
        if (pixels <= INSTAGRAM_POST) return instagramPostCost;
        return pixels <= MID_RESOLUTION ? midResolutionCost : highResolutionCost;
    }

    ZELMORA_RECORD(ResolutionCredits, instagramPostCost, midResolutionCost, highResolutionCost, buyCreditsURL)
};

}  // namespace app
