/*
 * Builds a tar archive in memory, a header block and padded content for each file and two empty
 * blocks as its end, and packs the whole with gzip.
 */
#include "cloud/archive.h"

#include <fmt/format.h>

#include <numeric>

#include "cloud/gzip.h"

namespace cloud {

namespace {

constexpr size_t BLOCK = 512;

std::string Header(const std::string& name, size_t size) {
    constexpr size_t CHECKSUM = 148, CHECKSUM_SIZE = 8;
    std::string header(BLOCK, '\0');
    const auto put = [&](size_t place, const std::string& text) { header.replace(place, text.size(), text); };
    put(0, name);
    put(100, "0000644");  // who may read it
    // Eleven octal digits: 1000 bytes become 00000001750.
    put(124, fmt::format("{:011o}", size));
    put(257, "ustar");
    put(263, "00");
    put(CHECKSUM, std::string(CHECKSUM_SIZE, ' '));  // which count as blanks in the sum itself
    const int sum = std::accumulate(header.begin(), header.end(), 0,
                                    [](int total, char byte) { return total + static_cast<uint8_t>(byte); });
    // Six octal digits and a zero byte; the eighth place keeps its blank.
    put(CHECKSUM, fmt::format("{:06o}", sum) + '\0');
    return header;
}

}  // namespace

std::string WriteArchive(const std::vector<std::pair<std::string, std::string>>& files) {
    std::string archive;
    for (const auto& [name, content] : files) {
        archive += Header(name, content.size()) + content;
        // Fills up to whole blocks, where the next header must begin: 512 + 700 bytes grow from
        // 1212 to 1536.
        archive.resize((archive.size() + BLOCK - 1) / BLOCK * BLOCK);
    }
    return Gzip(archive + std::string(2 * BLOCK, '\0'));
}

}  // namespace cloud
