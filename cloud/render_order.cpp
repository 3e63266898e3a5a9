/*
 * Turns the JSON of one render into checked values that the queue can use. The constructor reads
 * the name, then the size and the level, and stops at the first thing wrong. Missing fields and
 * wrong types end as std::invalid_argument like the rest, which Stored turns into nothing.
 */
#include "cloud/render_order.h"

#include <algorithm>
#include <array>
#include <regex>
#include <stdexcept>
#include <vector>

namespace cloud {

namespace {

constexpr int MOST_LEVEL = 10'000;
constexpr int USUAL_PIXELS = 1280 * 720, USUAL_TIME = 200, LONGEST_TIME = 600;
constexpr size_t LONGEST_NAME = 200;
constexpr std::array ARGUMENTS{"-vls:",   "-log:", "-res:",     "-time:", "-sl:", "-ml:",
                               "-novli:", "-o:",   "-noimage:", "-p:",    "-rs:", "-channel:"};
// Places in ARGUMENTS; they must move along with it.
constexpr size_t SIZE = 2, LEVEL = 4;

void Require(bool isSound, const char* problem) {
    if (!isSound) throw std::invalid_argument(problem);
}

// Something must stand before the ending. Letters are compared unsigned, or the bytes of UTF-8
// would count as negative and be refused.
bool IsPictureName(const std::string& name) {
    return name.size() > 4 && name.size() <= LONGEST_NAME &&
           (name.ends_with(".jpg") || name.ends_with(".exr")) &&
           std::none_of(name.begin(), name.end(),
                        [](unsigned char letter) { return letter < ' ' || letter == '/'; });
}

std::vector<std::string> ReadArguments(const nlohmann::ordered_json& render) {
    const std::vector<std::string> arguments = render.at("commandArguments");
    // With both ends given, equal also refuses a list that is too short or too long. Only the
    // beginnings are compared; the values stay free.
    Require(
        std::equal(arguments.begin(), arguments.end(), ARGUMENTS.begin(), ARGUMENTS.end(),
                   [](const std::string& argument, const char* name) { return argument.starts_with(name); }),
        "A render takes its twelve arguments, in their order");
    return arguments;
}

}  // namespace

RenderOrder::RenderOrder(const nlohmann::ordered_json& render) try {
    picture = render.at("outputImage");
    Require(IsPictureName(picture), "outputImage is a name that ends in .jpg or .exr");

    const std::vector<std::string> arguments = ReadArguments(render);
    std::smatch size;
    // Four digits at most keep stoi and the later product within an int: 9999 × 9999 is
    // 99,980,001.
    static const std::regex SIZES("-res:([0-9]{1,4})x([0-9]{1,4})");
    Require(std::regex_match(arguments[SIZE], size, SIZES), "-res is a width and a height");
    width = std::stoi(size[1]);
    height = std::stoi(size[2]);
    Require(IsPictureSize(width, height), "Pictures of this size can't be made");

    const double level = render.at("sl");
    Require(level >= 1 && level <= MOST_LEVEL, "sl is a number from 1 to 10000");
    // A level of 2.7 becomes 2, so the argument must say -sl:2.
    samplingLevel = static_cast<int>(level);
    Require(arguments[LEVEL] == "-sl:" + std::to_string(samplingLevel), "-sl and sl differ");
} catch (const nlohmann::json::exception&) {
    throw std::invalid_argument("A render has commandArguments, outputImage and sl");
}

std::optional<RenderOrder> RenderOrder::Stored(const nlohmann::ordered_json& render) try {
    return RenderOrder(render);
} catch (const std::invalid_argument&) {
    return std::nullopt;
}

int RenderOrder::SecondsAllowed() const {
    // 1280 × 720 pixels in 200 seconds are 4608 a second. So 1920 × 1080 gets 450 seconds, 8 × 8
    // is raised to 200 and 4096 × 2048 is cut from 1820 to 600.
    return std::clamp(width * height / (USUAL_PIXELS / USUAL_TIME), USUAL_TIME, LONGEST_TIME);
}

}  // namespace cloud
