// Records as a binary object graph in the open MS-NRBF format: what is shared stays shared, and cycles may
// occur.
#pragma once

#include <memory>
#include <span>

#include "engine/host.h"
#include "engine/io/record.h"
#include "engine/io/result.h"

namespace engine {

// The root and everything it leads to. `library` is the name under which the stream lists the classes.
template <class T>
Bytes WriteGraph(const std::shared_ptr<T>& root, std::string_view library = "Zelmora");

// Fails when the stream is damaged or its root is neither a T nor derived from it. Members that the stream
// lacks are empty (absent, zero or false, whatever the class makes them), and members that the class lacks
// are ignored.
template <class T>
Result<std::shared_ptr<T>> ReadGraph(std::span<const uint8_t> stream);

// --- How it's done ---

Bytes WriteGraphOf(const ValueType& reference, const void* root, std::string_view library);
std::string ReadGraphInto(const ValueType& reference, void* root, std::span<const uint8_t> stream);

template <class T>
Bytes WriteGraph(const std::shared_ptr<T>& root, std::string_view library) {
    return WriteGraphOf(TypeOf<std::shared_ptr<T>>(), &root, library);
}

template <class T>
Result<std::shared_ptr<T>> ReadGraph(std::span<const uint8_t> stream) {
    Result<std::shared_ptr<T>> result;
    result.error = ReadGraphInto(TypeOf<std::shared_ptr<T>>(), &result.value, stream);
    return result;
}

}  // namespace engine
