/*
 * Turns the bytes of an OpenEXR file into textures. The constructor reads the head, refuses what
 * can't be handled and stops at the first block of lines. ReadMore then unpacks block after block
 * into original, as numbers of 16 bits, and drops the file after the last one. Develop makes the
 * textures by applying exposure and gamma, either to original or to a reduced copy that is kept
 * for the size last asked for. Faults found in the file end in Require, which throws.
 */
#include "app/render/viewing/open_exr_native_library_loader.h"

#include <stb/stb_image.h>

#include <algorithm>
#include <cmath>
#include <cstring>
#include <glm/gtc/packing.hpp>
#include <map>
#include <stdexcept>
#include <string>

namespace app {

using engine::Bytes;
using engine::Shared;
using engine::Texture;

// The product allows 33,554,432 pixels. At six bytes each, original takes about 200 MB at most.
static constexpr int64_t LONGEST_SIDE = 16384, MOST_PIXELS = 8192 * 4096;

static void Require(bool isTrue, const char* fault) {
    if (!isTrue) throw std::runtime_error(std::string("The raw picture can't be read: ") + fault);
}

// --- The head ---

namespace {

// Numbers with their lowest byte first.
struct Stream {
    // Only a reference, so a stream must not outlive the file. Copies are cheap and each has its
    // own position.
    const Bytes& file;
    size_t at;

    const uint8_t* Skip(size_t length) {
        // at never passes the end, so the subtraction can't wrap. Adding length to at instead
        // could overflow with a length taken from the file.
        Require(length <= file.size() - at, "it ends too early");
        at += length;
        return file.data() + at - length;
    }
    template <class Number>
    Number Read() {
        Number number;
        // Copied, because numbers in the file needn't be aligned. The bytes are taken as they lie,
        // which needs a machine that also puts the lowest first.
        std::memcpy(&number, Skip(sizeof number), sizeof number);
        return number;
    }
    std::string ReadText() {
        // Without a closing zero, Skip throws at the end of the file.
        std::string text;
        while (const char letter = Read<char>()) text += letter;
        return text;
    }
};

enum class Packing : uint8_t { None = 0, ZipByLine = 2, Zip = 3 };
// Read straight from the file, so a value may be none of these until ReadChannels has checked it.
enum class NumberType : int32_t { Whole = 0, Half = 1, Float = 2 };

struct Head {
    // The map sorts by name: B comes before G and R, whatever order the head lists them in.
    std::map<std::string, NumberType> channels;  // in the order in which they lie in a line
    Packing packing = Packing::None;
    // Without a data window the width is -1 - 0 + 1 = 0, which the constructor refuses.
    std::array<int32_t, 4> area{0, 0, -1, -1};  // the corners' x and y

    // Both corners belong to the picture, so 0 to 49 makes 50. Extreme corners would overflow 32
    // bits.
    int64_t Width() const { return int64_t{area[2]} - area[0] + 1; }
    int64_t Height() const { return int64_t{area[3]} - area[1] + 1; }
};

// Works on its own copy of the stream, so the caller's position doesn't move. An empty name ends
// the list.
void ReadChannels(Stream stream, Head& head) {
    constexpr size_t MOST_CHANNELS = 64;
    for (std::string name; !(name = stream.ReadText()).empty();) {
        const auto type = stream.Read<NumberType>();
        stream.Read<uint32_t>();
        const auto spacing = stream.Read<std::array<int32_t, 2>>();
        Require(type >= NumberType::Whole && type <= NumberType::Float, "it has unknown numbers");
        // The constructor counts one number per pixel for each channel; with other spacings its
        // offsets would be wrong.
        Require(spacing == std::array<int32_t, 2>{1, 1}, "its channels have gaps");
        head.channels[name] = type;
        Require(head.channels.size() <= MOST_CHANNELS, "it has too many channels");
    }
}

Head ReadHead(Stream& stream) {
    constexpr uint32_t MAGIC = 20000630, TILES_DEPTHS_OR_PARTS = 0x1A00;
    Require(stream.Read<uint32_t>() == MAGIC, "it is no OpenEXR file");
    Require((stream.Read<uint32_t>() & TILES_DEPTHS_OR_PARTS) == 0, "it isn't one picture in lines");
    Head head;
    for (std::string name; !(name = stream.ReadText()).empty();) {
        stream.ReadText();  // the type
        const auto length = stream.Read<uint32_t>();
        // The value is read from a copy while the stream itself skips the stated length. So
        // unknown entries are passed over, and reading a value can't shift where the next name
        // begins.
        Stream value = stream;
        stream.Skip(length);
        if (name == "channels") ReadChannels(value, head);
        if (name == "compression") head.packing = value.Read<Packing>();
        if (name == "dataWindow") head.area = value.Read<std::array<int32_t, 4>>();
    }
    return head;
}

}  // namespace

OpenExrNativeLibraryLoader::OpenExrNativeLibraryLoader(Bytes content) : file(std::move(content)) {
    constexpr size_t BEST_PACKING = 1032;  // ZIP makes nothing smaller than that
    Stream stream{file, 0};
    const Head head = ReadHead(stream);
    const bool isZip = head.packing == Packing::Zip;
    Require(isZip || head.packing == Packing::ZipByLine || head.packing == Packing::None,
            "it is packed in another way");
    const int64_t width = head.Width(), height = head.Height();
    Require(width > 0 && height > 0 && width <= LONGEST_SIDE && height <= LONGEST_SIDE &&
                width * height <= MOST_PIXELS,
            "it has no size, or is too large");

    std::map<std::string, Channel> found;
    for (const auto& [name, type] : head.channels) {
        // Channels of whole numbers can't serve as colours, but still take up room in the line.
        // With B, G and R as halves and a width of 50, the offsets are 0, 100 and 200, and
        // lineSize ends at 300.
        if (type != NumberType::Whole) found[name] = {lineSize, type == NumberType::Half};
        lineSize += static_cast<size_t>(width) * (type == NumberType::Half ? 2 : 4);
    }
    const bool isGrey = found.count("Y") > 0;
    for (size_t i = 0; i < colors.size(); ++i) {
        // With a Y, all three colours read the same channel, even if the file has R, G and B as
        // well.
        const auto color = found.find(isGrey ? "Y" : std::string(1, "RGB"[i]));
        Require(color != found.end(), "it has no colours");
        colors[i] = color->second;
    }
    // Checked before memory is taken for the pixels, so a tiny file can't claim a huge picture.
    // 1000 by 1000 pixels of three halves are 6,000,000 bytes and need a file of at least 5813.
    Require(lineSize * static_cast<size_t>(height) / BEST_PACKING <= file.size(), "it is too short");

    OriginalImageWidth = original.width = static_cast<int>(width);
    OriginalImageHeight = original.height = linesLeft = static_cast<int>(height);
    original.pixels.resize(static_cast<size_t>(width * height));
    // The data window may begin at any line, and the blocks count from there.
    firstLine = head.area[1];
    linesAtOnce = isZip ? 16 : 1;
    // Rounded up: 37 lines in blocks of 16 make 3 parts.
    const int parts = (linesLeft + linesAtOnce - 1) / linesAtOnce;
    // The table isn't needed, because each block names its own first line.
    stream.Skip(static_cast<size_t>(parts) * sizeof(uint64_t));  // where they are: one after another
    at = stream.at;
}

// --- The lines ---

// What was packed are the differences between neighbours: first those of all even bytes, then of the odd
// ones.
static Bytes Unpack(const uint8_t* packed, size_t length, size_t plainSize) {
    Bytes sorted(plainSize), plain(plainSize);
    const int size = static_cast<int>(plainSize);
    const int unpacked =
        stbi_zlib_decode_buffer(reinterpret_cast<char*>(sorted.data()), size,
                                reinterpret_cast<const char*>(packed), static_cast<int>(length));
    // Less than the full size is refused too, or the rest of the lines would be made up of zeros.
    Require(unpacked == size, "its lines are damaged");
    // The sums run over the sorted bytes, so this must come before they are interleaved. 10
    // followed by 130 gives 10 + 130 - 128 = 12, and the cast wraps around at 256.
    for (size_t i = 1; i < plainSize; ++i) sorted[i] = static_cast<uint8_t>(sorted[i - 1] + sorted[i] - 128);
    const size_t odd = (plainSize + 1) / 2;
    // Of five bytes the first three are the even ones, so odd is 3 and plain[3] comes from
    // sorted[1 + 3].
    for (size_t i = 0; i < plainSize; ++i) plain[i] = sorted[i / 2 + (i % 2) * odd];
    return plain;
}

bool OpenExrNativeLibraryLoader::ReadMore(int lines) {
    // Whole blocks are read: with 37 lines left and 20 asked for, rest is 17, and two blocks of 16
    // leave 5. When more is asked for than is left, rest is negative and the first condition ends
    // the loop.
    for (const int rest = linesLeft - lines; linesLeft > 0 && linesLeft > rest;) ReadPart();
    // The packed bytes are no longer needed. Further calls read nothing and return false.
    if (linesLeft == 0) file = {};
    return linesLeft > 0;
}

void OpenExrNativeLibraryLoader::ReadPart() {
    Stream stream{file, at};
    // Both numbers come from the file, so the difference is taken in 64 bits.
    const int64_t line = int64_t{stream.Read<int32_t>()} - firstLine;
    const size_t length = stream.Read<uint32_t>();
    const uint8_t* data = stream.Skip(length);
    at = stream.at;
    // Together with count below, this keeps each line that is written inside original.
    Require(line >= 0 && line < original.height && line % linesAtOnce == 0, "its lines lie elsewhere");

    const int count = std::min(linesAtOnce, original.height - static_cast<int>(line));
    const size_t plainSize = lineSize * static_cast<size_t>(count);
    Require(length <= plainSize, "its lines are too long");
    // A block as long as its plain lines was stored unpacked, as happens when packing wouldn't
    // make it smaller. It is then read straight from the file, and otherwise data points into
    // unpacked, which has to live until the loop is done.
    const Bytes unpacked = length < plainSize ? Unpack(data, length, plainSize) : Bytes();
    if (!unpacked.empty()) data = unpacked.data();
    for (int i = 0; i < count; ++i) {
        const auto first = static_cast<size_t>(line + i) * static_cast<size_t>(original.width);
        ReadLine(data + lineSize * static_cast<size_t>(i), &original.pixels[first]);
    }
    // Blocks come in any order, so a full one may arrive when fewer lines are left. The count must
    // not fall below zero.
    linesLeft -= std::min(count, linesLeft);
}

void OpenExrNativeLibraryLoader::ReadLine(const uint8_t* line, std::array<Half, 3>* pixels) const {
    for (size_t color = 0; color < colors.size(); ++color) {
        const auto [offset, isHalf] = colors[color];
        // A line holds all numbers of one channel, then all of the next, so the pixels are filled
        // one colour at a time.
        for (size_t x = 0; x < static_cast<size_t>(original.width); ++x) {
            if (isHalf) {
                std::memcpy(&pixels[x][color], line + offset + x * sizeof(Half), sizeof(Half));
                continue;
            }
            float number;
            std::memcpy(&number, line + offset + x * sizeof number, sizeof number);
            pixels[x][color] = glm::packHalf1x16(number);
        }
    }
}

// --- Its pictures ---

Shared<Texture> OpenExrNativeLibraryLoader::CreateOriginalTexture(double exposure, double gamma) const {
    return Develop(original, exposure, gamma);
}

// A slider asks for one size again and again.
Shared<Texture> OpenExrNativeLibraryLoader::CreateResizeTexture(int width, int height, double exposure,
                                                                double gamma) {
    // The copy is known by its size alone. It must not be asked for before ReadMore has returned
    // false, or lines that were still black would stay in it.
    if (reduced.width != width || reduced.height != height) reduced = Reduce(original, width, height);
    return Develop(reduced, exposure, gamma);
}

// The mean of the light that comes together.
OpenExrNativeLibraryLoader::Light OpenExrNativeLibraryLoader::Reduce(const Light& light, int width,
                                                                     int height) {
    Light small{width, height, {}};
    small.pixels.reserve(static_cast<size_t>(width) * static_cast<size_t>(height));
    // The range of source pixels behind one target pixel. From 10 to 4, index 1 covers 2 up to 5.
    // When enlarging, begin + 1 still gives it one pixel, so count is never zero.
    const auto part = [](int index, int count, int all) {
        const int begin = static_cast<int>(int64_t{index} * all / count);
        return std::pair(begin, std::max(static_cast<int>(int64_t{index + 1} * all / count), begin + 1));
    };
    for (int y = 0; y < height; ++y) {
        const auto [top, bottom] = part(y, height, light.height);
        for (int x = 0; x < width; ++x) {
            const auto [left, right] = part(x, width, light.width);
            std::array<float, 3> sum{};
            for (int row = top; row < bottom; ++row) {
                for (int column = left; column < right; ++column) {
                    const auto& pixel =
                        light.pixels[static_cast<size_t>(row) * static_cast<size_t>(light.width) +
                                     static_cast<size_t>(column)];
                    for (size_t i = 0; i < 3; ++i) sum[i] += glm::unpackHalf1x16(pixel[i]);
                }
            }
            const auto count = static_cast<float>((bottom - top) * (right - left));
            small.pixels.push_back({glm::packHalf1x16(sum[0] / count), glm::packHalf1x16(sum[1] / count),
                                    glm::packHalf1x16(sum[2] / count)});
        }
    }
    return small;
}

// There are so few numbers that each is worked out only once.
Shared<Texture> OpenExrNativeLibraryLoader::Develop(const Light& picture, double exposure, double gamma) {
    // The largest finite number that 16 bits can hold in this format.
    constexpr double BRIGHTEST = 65504;
    // One entry for each of the 65,536 possible halves, so the costly power isn't taken for each
    // colour of each pixel.
    std::vector<uint8_t> shown(size_t{1} << 16);
    // The order of arguments matters: std::max(0.0, x) returns 0 when x is not a number. Infinity
    // is capped before it is multiplied, as infinity times an exposure of 0 would be no number
    // again.
    for (size_t half = 0; half < shown.size(); ++half) {
        // Files may hold infinite light, and what is no number at all.
        const double light =
            std::min(std::max(0.0, double{glm::unpackHalf1x16(static_cast<Half>(half))}), BRIGHTEST);
        // Light of 0.25 at exposure 2 and gamma 1 gives a share of 0.5, which is shown as 128.
        // What exceeds 1 turns white.
        const double share = std::pow(std::min(light * exposure, 1.0), 1 / gamma);
        shown[half] = static_cast<uint8_t>(std::lround(255 * share));
    }
    const auto width = static_cast<size_t>(picture.width), height = static_cast<size_t>(picture.height);
    // Filled with 255 because the loop writes only three of four bytes, which leaves the alpha
    // opaque.
    Bytes pixels(width * height * 4, 255);
    for (size_t y = 0; y < height; ++y) {
        const auto* line = &picture.pixels[(height - 1 - y) * width];  // textures begin with the lowest
        uint8_t* out = &pixels[y * width * 4];
        for (size_t x = 0; x < width; ++x, out += 4) {
            for (size_t i = 0; i < 3; ++i) out[i] = shown[line[x][i]];
        }
    }
    return Texture::FromPixels(picture.width, picture.height, std::move(pixels));
}

}  // namespace app
