// Reads bytes as a stream, without copying them.
#pragma once

#include <istream>
#include <streambuf>

#include "engine/host.h"

namespace app {

// The bytes must outlive it.
class BytesStream : private std::streambuf, public std::istream {
public:
    explicit BytesStream(const engine::Bytes& bytes) : std::istream(this) {
        char* begin = const_cast<char*>(reinterpret_cast<const char*>(bytes.data()));  // which is only read
        setg(begin, begin, begin + bytes.size());
    }
};

}  // namespace app
