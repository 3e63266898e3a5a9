/*
 * Takes rows of linear light and stores them as a JPEG or an EXR, chosen in WritePicture by the
 * ending of the name. The JPEG path bends light into screen values and rounds it with a little
 * chance, while the EXR path hands over the floats as they are. Both report success as a bool, and
 * a failure ends in a Refusal before the rename, so a picture already under that name stays.
 */
#include "cloud/rendering/picture_writer.h"

#include <tinyexr.h>

#include <algorithm>
#include <cmath>
#include <fstream>

#include "cloud/rendering/dice.h"
#include "cloud/rendering/order.h"
#include "engine/graphics/picture_file.h"

namespace cloud::rendering {

using engine::Vector3;

namespace {

constexpr int JPEG_QUALITY = 92;  // from 91 on, colours are as sharp as light

// Applies the sRGB curve, then adds the grain in steps of the byte, before rounding. A light of
// 0.5 gives about 187.5, so a grain between -0.5 and 0.5 makes it 187 or 188 about equally often.
uint8_t Byte(float light, float grain) {
    light = std::clamp(light, 0.f, 1.f);
    const float channel = light <= 0.0031308f ? light * 12.92f : 1.055f * std::pow(light, 1 / 2.4f) - 0.055f;
    return static_cast<uint8_t>(std::lround(std::clamp(channel * 255 + grain, 0.f, 255.f)));
}

bool WriteJpeg(const std::filesystem::path& file, int width, int height, const std::vector<Vector3>& colors) {
    engine::Bytes pixels;  // from the lower left
    pixels.reserve(colors.size() * 4);
    for (int y = height; y-- > 0;) {
        for (int x = 0; x < width; ++x) {
            // The size_t comes first so that the product is not computed in int, which could
            // overflow.
            const size_t place = size_t{1} * y * width + x;
            const Vector3 color = colors[place];
            // Rounded by chance, soft gradients have no steps. It costs the file nothing.
            const float grain = Dice(static_cast<uint32_t>(place), 0).One() - 0.5f;
            // One grain serves all three channels: a grey pixel has equal channels, and they must
            // round alike to stay grey.
            pixels.insert(pixels.end(),
                          {Byte(color.x, grain), Byte(color.y, grain), Byte(color.z, grain), 255});
        }
    }
    const engine::Bytes jpeg = engine::EncodeJpeg(width, height, pixels, JPEG_QUALITY);
    std::ofstream stream(file, std::ios::binary);
    stream.write(reinterpret_cast<const char*>(jpeg.data()), static_cast<std::streamsize>(jpeg.size()));
    // Closing flushes what is still buffered, so a full disk may show only here. The state has to
    // be read afterwards.
    stream.close();
    return stream.good();
}

// Needs at least one colour, as it takes the address of the first.
bool WriteExr(const std::filesystem::path& file, int width, int height, const std::vector<Vector3>& colors) {
    constexpr int HALF_FLOATS = 1;
    const char* problem = nullptr;
    const int result = SaveEXR(&colors[0].x, width, height, 3, HALF_FLOATS, file.c_str(), &problem);
    FreeEXRErrorMessage(problem);
    return result == TINYEXR_SUCCESS;
}

}  // namespace

void WritePicture(const std::filesystem::path& file, int width, int height,
                  const std::vector<Vector3>& colors) {
    // WriteExr passes the colours as one run of floats, and padding would shift the channels.
    static_assert(sizeof(Vector3) == 3 * sizeof(float));
    const std::filesystem::path aside = file.string() + ".part";
    const bool isWritten = file.extension() == ".exr" ? WriteExr(aside, width, height, colors)
                                                      : WriteJpeg(aside, width, height, colors);
    if (!isWritten) throw Refusal("The picture can't be written: the disk may be full");
    std::filesystem::rename(aside, file);
}

}  // namespace cloud::rendering
