// What developers read: the browser's console, a test's output.
#pragma once

#include <exception>
#include <functional>
#include <string>
#include <string_view>

namespace engine {

enum class LogLevel { Info, Warning, Error };

class Log {
public:
    static void Info(std::string_view text) { Write(LogLevel::Info, text); }
    static void Warning(std::string_view text) { Write(LogLevel::Warning, text); }
    static void Error(std::string_view text) { Write(LogLevel::Error, text); }
    static void Write(LogLevel level, std::string_view text) { sink(level, text); }

    // Where lines go; a host or a test replaces it.
    static std::function<void(LogLevel, std::string_view)> sink;
};

// Runs a callback that must not bring down whoever calls it: what it throws is logged.
template <class Callback>
bool Guarded(std::string_view what, Callback&& callback) {
    try {
        callback();
        return true;
    } catch (const std::exception& error) {
        Log::Error(std::string(what) + ": " + error.what());
    } catch (...) {
        Log::Error(std::string(what) + ": unknown error");
    }
    return false;
}

}  // namespace engine
