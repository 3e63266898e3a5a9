/*
 * Decodes PNG and JPEG files into pixels of four bytes, lowest row first, encodes such pixels
 * again, and resizes them. Before decoding, a walk over the file's structure finds the size and
 * refuses files that are cut short or too large. The image library puts the top row first, so rows
 * are turned over after decoding and before encoding.
 */
#include "engine/graphics/picture_file.h"

#include <algorithm>
#include <array>
#include <numeric>
#include <string_view>

#define STBI_ONLY_JPEG
#define STBI_ONLY_PNG
#define STBI_NO_STDIO
#define STBI_FAILURE_USERMSG
#define STB_IMAGE_IMPLEMENTATION
#include <stb/stb_image.h>
#define STBI_WRITE_NO_STDIO
#define STB_IMAGE_WRITE_IMPLEMENTATION
#include <stb/stb_image_write.h>
#define STB_IMAGE_RESIZE_IMPLEMENTATION
#include <stb/stb_image_resize.h>

namespace engine {
namespace {

// Limits the product and not each side: 16384 × 4096 is just allowed. At four bytes a pixel that
// is 256 MiB.
constexpr int64_t MOST_PIXELS = 8192 * 8192;
constexpr std::array<uint8_t, 8> PNG_SIGNATURE = {0x89, 'P', 'N', 'G', '\r', '\n', 0x1A, '\n'};

// Highest byte first, as both formats store their numbers: 0x01 0x02 gives 258. The result has
// room for four bytes.
uint32_t BigEndian(const uint8_t* at, int bytes) {
    uint32_t number = 0;
    for (int i = 0; i < bytes; ++i) number = number << 8 | at[i];
    return number;
}

// Walks over the chunks, since a file cut short has no last one.
std::optional<PictureSize> MeasurePng(const Bytes& file) {
    std::optional<PictureSize> size;
    size_t at = PNG_SIGNATURE.size();
    // Besides its content a chunk has 12 bytes: four each for length, kind and checksum. `at`
    // never passes the end of the file, so the subtraction can't wrap.
    while (file.size() - at >= 12) {
        const uint32_t length = BigEndian(&file[at], 4);
        const std::string_view kind(reinterpret_cast<const char*>(&file[at + 4]), 4);
        if (length > file.size() - at - 12) return {};
        if (kind == "IHDR" && length >= 8) {
            size = PictureSize{static_cast<int>(BigEndian(&file[at + 8], 4)),
                               static_cast<int>(BigEndian(&file[at + 12], 4))};
        }
        // Still empty if no header chunk came before, which the caller takes for damage.
        if (kind == "IEND") return size;
        at += 12 + length;
    }
    return {};
}

// A table of codes for at most 256 symbols. The decoder trusts the counts and would write beyond its own
// table.
bool AreCodeTablesSound(const uint8_t* tables, size_t length) {
    // A table is one byte, 16 counts and as many symbols as the counts add up to: with 12 symbols
    // it takes 29 bytes. One segment may hold several tables, and they must fill it exactly.
    while (length >= 17) {
        const size_t symbols = std::accumulate(tables + 1, tables + 17, size_t{0});
        if (symbols > 256 || 17 + symbols > length) return false;
        tables += 17 + symbols;
        length -= 17 + symbols;
    }
    return length == 0;
}

// Walks over all segments to the mark at the end, which a file cut short lacks.
std::optional<PictureSize> MeasureJpeg(const Bytes& file) {
    constexpr uint8_t END = 0xD9, SCAN = 0xDA, CODE_TABLES = 0xC4;
    std::optional<PictureSize> size;
    // Past the two bytes FF D8, which the caller has checked.
    size_t at = 2;
    while (at + 1 < file.size()) {
        const uint8_t marker = file[at + 1];
        if (file[at] != 0xFF) return {};
        if (marker == END) return size;
        if (marker == 0xFF) {  // filling
            ++at;
            continue;
        }
        if (file.size() - at < 4) return {};
        const uint32_t length = BigEndian(&file[at + 2], 2);
        // The length includes its own two bytes but not the two of the marker.
        if (length < 2 || length > file.size() - at - 2) return {};
        const uint8_t* content = &file[at + 2] + 2;
        if (marker == CODE_TABLES && !AreCodeTablesSound(content, length - 2)) return {};
        const bool isFrame =
            marker >= 0xC0 && marker <= 0xCF && marker != CODE_TABLES && marker != 0xC8 && marker != 0xCC;
        if (isFrame) {
            // Two bytes of length, one of sample depth, and two each for height and width make 7.
            // Height comes first, so width is read from content + 3.
            if (length < 7) return {};
            size = PictureSize{static_cast<int>(BigEndian(content + 3, 2)),
                               static_cast<int>(BigEndian(content + 1, 2))};
        }
        at += 2 + length;
        // Other segments end where their length says. The packed pixels after a scan header have
        // no length, so the next mark has to be searched for.
        if (marker != SCAN) continue;
        // Among packed pixels, FF is followed by 0 or by one of eight marks that mean nothing here.
        const auto isMark = [&](size_t place) {
            const uint8_t next = file[place + 1];
            return file[place] == 0xFF && next != 0 && (next < 0xD0 || next > 0xD7);
        };
        while (at + 1 < file.size() && !isMark(at)) ++at;
    }
    return {};
}

// Swaps rows in place from the outside in. Of five rows, 0 changes with 4 and 1 with 3, while 2
// stays.
void TurnOver(Bytes& pixels, int width, int height) {
    const size_t row = size_t{4} * width;
    for (int low = 0, high = height - 1; low < high; ++low, --high) {
        std::swap_ranges(&pixels[low * row], &pixels[low * row] + row, &pixels[high * row]);
    }
}

// The encoders call this with one piece of the file after another; `file` is the pointer they were
// given along with it.
void Append(void* file, void* data, int size) {
    const auto* bytes = static_cast<const uint8_t*>(data);
    static_cast<Bytes*>(file)->insert(static_cast<Bytes*>(file)->end(), bytes, bytes + size);
}

}  // namespace

std::optional<PictureSize> MeasurePicture(const Bytes& file, std::string& fault) {
    std::optional<PictureSize> size;
    if (file.size() > PNG_SIGNATURE.size() &&
        std::equal(PNG_SIGNATURE.begin(), PNG_SIGNATURE.end(), file.begin())) {
        size = MeasurePng(file);
    } else if (file.size() > 2 && file[0] == 0xFF && file[1] == 0xD8) {
        size = MeasureJpeg(file);
    } else {
        fault = "it is neither PNG nor JPEG";
        return {};
    }
    // A PNG side of 2^31 or more became negative in the conversion to int and is refused here too.
    if (!size || size->width <= 0 || size->height <= 0) {
        fault = "it is damaged or incomplete";
        return {};
    }
    // Multiplied in 64 bits, since 70000 × 70000 is more than an int holds.
    if (int64_t{size->width} * size->height > MOST_PIXELS) {
        fault = "it is too large";
        return {};
    }
    return size;
}

std::optional<Picture> DecodePicture(const Bytes& file) {
    std::string fault;
    if (!MeasurePicture(file, fault)) return {};
    Picture picture;
    int channels = 0;
    // The 4 asks for four channels whatever the file has; `channels` receives the file's own
    // count.
    stbi_uc* decoded = stbi_load_from_memory(file.data(), static_cast<int>(file.size()), &picture.width,
                                             &picture.height, &channels, 4);
    if (!decoded) return {};
    picture.pixels.assign(decoded, decoded + size_t{4} * picture.width * picture.height);
    stbi_image_free(decoded);
    TurnOver(picture.pixels, picture.width, picture.height);
    return picture;
}

Bytes EncodePng(int width, int height, const Bytes& pixels) {
    Bytes file, turned = pixels;
    TurnOver(turned, width, height);
    // The last argument is the length of a row in bytes.
    stbi_write_png_to_func(Append, &file, width, height, 4, turned.data(), width * 4);
    return file;
}

Bytes EncodeJpeg(int width, int height, const Bytes& pixels, int quality) {
    Bytes file, turned = pixels;
    TurnOver(turned, width, height);
    // JPEG has no opacity, so the fourth channel is lost.
    stbi_write_jpg_to_func(Append, &file, width, height, 4, turned.data(), quality);
    return file;
}

Bytes ResizePicture(int width, int height, const Bytes& pixels, PictureSize wanted, bool linear) {
    Bytes resized(size_t{4} * wanted.width * wanted.height);
    if (linear) {
        stbir_resize_uint8(pixels.data(), width, height, 0, resized.data(), wanted.width, wanted.height, 0,
                           4);
    } else {
        // Colours are blended as amounts of light and then converted back, or mixtures would come
        // out too dark. Channel 3, the opacity, is not converted. A row length of 0 means rows
        // without gaps.
        stbir_resize_uint8_srgb(pixels.data(), width, height, 0, resized.data(), wanted.width, wanted.height,
                                0, 4, 3, 0);
    }
    return resized;
}

}  // namespace engine
