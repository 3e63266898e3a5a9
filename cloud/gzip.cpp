/*
 * Packs a whole text with one call of zlib's deflate, in the gzip format.
 */
#include "cloud/gzip.h"

#include <zlib.h>

#include <new>

namespace cloud {

std::string Gzip(std::string_view plain) {
    constexpr int LEVEL = 4, GZIP_FORMAT = MAX_WBITS + 16;
    z_stream stream{};
    if (deflateInit2(&stream, LEVEL, Z_DEFLATED, GZIP_FORMAT, 8, Z_DEFAULT_STRATEGY) != Z_OK)
        throw std::bad_alloc();
    // Room for the worst case, so that the single call below can finish; what it didn't need is
    // cut off afterwards.
    std::string packed(deflateBound(&stream, plain.size()), '\0');
    stream.next_in = reinterpret_cast<Bytef*>(const_cast<char*>(plain.data()));
    stream.avail_in = static_cast<uInt>(plain.size());
    stream.next_out = reinterpret_cast<Bytef*>(packed.data());
    stream.avail_out = static_cast<uInt>(packed.size());
    deflate(&stream, Z_FINISH);
    packed.resize(stream.total_out);
    deflateEnd(&stream);
    return packed;
}

}  // namespace cloud
