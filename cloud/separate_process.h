// A program that runs beside the service without being able to harm it: it gets what computing time is left,
// a part of the memory, and ends with the service however that ends.
#pragma once

#include <sys/types.h>

#include <chrono>
#include <filesystem>
#include <mutex>
#include <optional>
#include <string>
#include <vector>

namespace cloud {

class SeparateProcess {
public:
    // What it writes to its standard error goes to a file. Throws when the system starts no more processes.
    SeparateProcess(std::vector<std::string> command, const std::filesystem::path& errors);
    ~SeparateProcess();
    SeparateProcess(const SeparateProcess&) = delete;
    SeparateProcess& operator=(const SeparateProcess&) = delete;

    using Time = std::chrono::steady_clock::time_point;

    // The next line of its standard output; nothing after the last one. When its time is up it is ended,
    // however much it says.
    std::optional<std::string> ReadLine(Time end);
    std::optional<int> Wait();  // for its end: its exit code, or nothing when a signal has ended it
    void End();                 // at once, from any thread

private:
    std::mutex mutex;
    pid_t process = 0;  // 0 once its number may stand for another one
    int output = -1;
    std::string received;
};

}  // namespace cloud
