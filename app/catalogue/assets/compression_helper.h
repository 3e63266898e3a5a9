// Packs with gzip, and unpacks the archives in which pictures of a turning product arrive.
#pragma once

#include <cstdint>
#include <functional>
#include <istream>
#include <stdexcept>
#include <string>

#include "engine/host.h"
#include "engine/time/promise.h"

namespace app {

// A damaged or cut archive.
class ArchiveError : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Entries that were handed over before an error stay handed over.
class CompressionHelper {
public:
    using ProcessElement = std::function<void(const std::string& name, engine::Bytes data)>;

    static void CompressGz(const engine::Bytes& bytes, const std::function<void(engine::Bytes)>& onComplete);
    // Beside the frames where the host can. Resolves after the last entry and rejects with an error.
    static engine::Promise<> ReadTarGz(const engine::Bytes& bytes, ProcessElement onProcessElement);
    // Has run to its end, callbacks included, before the call returns, or throws an error.
    static void ReadTarData(std::istream& stream,
                            const std::function<void(const std::string& name)>& onPreProcessElement,
                            const ProcessElement& onProcessElement, const std::function<void()>& onComplete);
    static void SeekForward(std::istream& stream, uint64_t count);
};

}  // namespace app
