/*
 * Reads the two files of a folder, the order and the packed description of the home, and checks
 * them. What breaks a limit or can't be unpacked ends in a Refusal, while an order that doesn't
 * parse or lacks a key ends in the JSON library's own exception. The two reading functions share
 * no state, so neither needs the other to run first.
 */
#include "cloud/rendering/order.h"

#include <zlib.h>

#include <array>
#include <fstream>
#include <memory>

#include "cloud/call.h"
#include "cloud/render_order.h"

namespace cloud::rendering {
namespace {

constexpr int MOST_THREADS = 256;
constexpr double LONGEST_TIME = 24 * 3600;
constexpr size_t LONGEST_DESCRIPTION = 256 << 20;  // unpacked

std::string Unpack(const std::filesystem::path& path) {
    const std::unique_ptr<gzFile_s, int (*)(gzFile)> file(gzopen(path.c_str(), "rb"), gzclose);
    if (!file) throw Refusal("The description of the home is missing");
    std::string text;
    std::array<char, 1 << 16> part;
    int length;
    // The size is checked after each part, so a small file that unpacks into a huge one is stopped
    // at most 64 KiB past the limit.
    while ((length = gzread(file.get(), part.data(), part.size())) > 0) {
        text.append(part.data(), static_cast<size_t>(length));
        if (text.size() > LONGEST_DESCRIPTION) throw Refusal("The home is too large for a picture");
    }
    if (length < 0) throw Refusal("The description of the home is damaged");
    return text;
}

}  // namespace

Order ReadOrder(const std::filesystem::path& folder) {
    std::ifstream file(folder / "order.json");
    const Json json = Json::parse(file);
    const Order order{json.at("width"),   json.at("height"),  json.at("samplingLevel"),
                      json.at("seconds"), json.at("threads"), json.at("picture")};
    const auto isBetween = [](auto value, auto least, auto most) { return value >= least && value <= most; };
    if (!IsPictureSize(order.width, order.height)) throw Refusal("Pictures of this size can't be made");
    if (!isBetween(order.seconds, 0.0, LONGEST_TIME) || !isBetween(order.threads, 1, MOST_THREADS) ||
        order.samplingLevel < 1) {
        throw Refusal("The order names no sound time, quality or number of threads");
    }
    const std::filesystem::path picture = order.picture;
    // A name with a folder in it, such as a/b.jpg, differs from its last part, b.jpg, and is
    // refused. A bare .jpg is refused too, since it counts as a name without an extension.
    if (picture.filename() != picture || (picture.extension() != ".jpg" && picture.extension() != ".exr")) {
        throw Refusal("A picture is a file that ends in .jpg or .exr");
    }
    return order;
}

Json ReadDescription(const std::filesystem::path& folder) {
    auto description = ParseJson(Unpack(folder / "scene.json.gz"));
    if (!description || !description->is_object()) throw Refusal("The description of the home is damaged");
    return std::move(*description);
}

}  // namespace cloud::rendering
