/*
 * Stands in for a user's device in tests. Picked files, shares and PDFs are answered through the
 * network's DeliverLater, so their callbacks don't run inside the call that asked, while packing
 * and unpacking with zlib are done at once. Memory figures and picked files can be set beforehand.
 */
#include "headless/device.h"

#include <malloc.h>
#include <unistd.h>
#include <zlib.h>

#include <stdexcept>

#include "engine/io/http.h"
#include "headless/network.h"
#include "headless/pdf.h"

namespace headless {

using engine::Bytes;

engine::MemoryFigures Device::Memory() {
    if (memory) return *memory;
    constexpr size_t MEGABYTE = 1 << 20;
    const struct mallinfo2 heap = mallinfo2();
    const auto physical =
        static_cast<size_t>(sysconf(_SC_PHYS_PAGES)) * static_cast<size_t>(sysconf(_SC_PAGESIZE));
    // Each figure is cut to whole megabytes by itself: 3.5 in use and 2.5 free give 3 allocated, 2
    // unused and 6 reserved, so the parts needn't add up.
    return {.allocated = static_cast<int>(heap.uordblks / MEGABYTE),
            .reserved = static_cast<int>((heap.uordblks + heap.fordblks) / MEGABYTE),
            .reservedUnused = static_cast<int>(heap.fordblks / MEGABYTE),
            .physical = static_cast<int>(physical / MEGABYTE)};
}

void Device::PickFiles(const std::string&, engine::PickCount count,
                       std::function<void(std::vector<engine::PickedFile>)> onPicked) {
    // Taken out, so a pick serves once; the next one finds no files unless they are set again.
    std::vector<engine::PickedFile> files = std::exchange(nextPick, {});
    if (count == engine::PickCount::One && files.size() > 1) files.resize(1);
    network.DeliverLater([onPicked, files = std::move(files)] { onPicked(files); });
}

void Device::Share(const engine::ShareContent& content, std::function<void(bool)> onShared) {
    shared.push_back(content);
    network.DeliverLater([onShared] { onShared(true); });
}

void Device::OpenAddress(const std::string& httpAddress) {
    if (engine::Http::IsAddress(httpAddress)) opened.push_back(httpAddress);
}

// Adding 16 to the window bits makes zlib write and expect a gzip header and trailer instead of
// its own.
static constexpr int GZIP_FORMAT = MAX_WBITS + 16;

Bytes Device::Gzip(const Bytes& plain) {
    z_stream stream{};
    if (deflateInit2(&stream, Z_DEFAULT_COMPRESSION, Z_DEFLATED, GZIP_FORMAT, 8, Z_DEFAULT_STRATEGY) !=
        Z_OK) {
        throw std::bad_alloc();
    }
    // With room for the largest possible result, a single deflate with Z_FINISH is enough.
    Bytes packed(deflateBound(&stream, plain.size()));
    stream.next_in = const_cast<Bytef*>(plain.data());
    stream.avail_in = static_cast<uInt>(plain.size());
    stream.next_out = packed.data();
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

std::optional<Bytes> Device::Gunzip(const Bytes& packed, size_t limit) {
    z_stream stream{};
    if (inflateInit2(&stream, GZIP_FORMAT) != Z_OK) throw std::bad_alloc();
    stream.next_in = const_cast<Bytef*>(packed.data());
    stream.avail_in = static_cast<uInt>(packed.size());
    Bytes plain, piece(64 << 10);
    int state = Z_OK;
    // The limit is checked after each piece of 64 KiB, so plain exceeds it by one piece at most.
    // Input that breaks off makes inflate report Z_BUF_ERROR, which ends the loop and yields
    // nothing.
    while (state == Z_OK && plain.size() <= limit) {
        stream.next_out = piece.data();
        stream.avail_out = static_cast<uInt>(piece.size());
        state = inflate(&stream, Z_NO_FLUSH);
        plain.insert(plain.end(), piece.data(), stream.next_out);
    }
    inflateEnd(&stream);
    if (state != Z_STREAM_END || plain.size() > limit) return {};
    return plain;
}

void Device::MakePdf(const std::string& definition, std::function<void(Bytes)> onMade) {
    network.DeliverLater([onMade, pdf = PlainPdf(definition)] { onMade(pdf); });
}

}  // namespace headless
