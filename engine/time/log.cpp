/*
 * Gives the log its first sink, which writes lines to the C standard streams.
 */
#include "engine/time/log.h"

#include <cstdio>

namespace engine {

std::function<void(LogLevel, std::string_view)> Log::sink = [](LogLevel level, std::string_view text) {
    std::FILE* stream = level == LogLevel::Info ? stdout : stderr;
    // The length is passed along because a string_view need not end in a null.
    std::fprintf(stream, "%.*s\n", static_cast<int>(text.size()), text.data());
};

}  // namespace engine
