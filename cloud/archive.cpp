#include "cloud/archive.h"

#include <fmt/format.h>
#include <zlib.h>

#include <new>
#include <numeric>

namespace cloud {

namespace {

constexpr size_t BLOCK = 512;

std::string Header(const std::string& name, size_t size) {
    constexpr size_t CHECKSUM = 148, CHECKSUM_SIZE = 8;
    std::string header(BLOCK, '\0');
    const auto put = [&](size_t place, const std::string& text) { header.replace(place, text.size(), text); };
    put(0, name);
    put(100, "0000644");  // who may read it
    put(124, fmt::format("{:011o}", size));
    put(257, "ustar");
    put(263, "00");
    put(CHECKSUM, std::string(CHECKSUM_SIZE, ' '));  // which count as blanks in the sum itself
    const int sum = std::accumulate(header.begin(), header.end(), 0,
                                    [](int total, char byte) { return total + static_cast<uint8_t>(byte); });
    put(CHECKSUM, fmt::format("{:06o}", sum) + '\0');
    return header;
}

std::string Pack(std::string plain) {
    constexpr int GZIP_FORMAT = MAX_WBITS + 16;
    z_stream stream{};
    if (deflateInit2(&stream, Z_BEST_SPEED, Z_DEFLATED, GZIP_FORMAT, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    std::string packed(deflateBound(&stream, plain.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(plain.data());
    stream.avail_in = static_cast<uInt>(plain.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

}  // namespace

std::string WriteArchive(const std::vector<std::pair<std::string, std::string>>& files) {
    std::string archive;
    for (const auto& [name, content] : files) {
        archive += Header(name, content.size()) + content;
        archive.resize((archive.size() + BLOCK - 1) / BLOCK * BLOCK);
    }
    return Pack(archive + std::string(2 * BLOCK, '\0'));
}

}  // namespace cloud
