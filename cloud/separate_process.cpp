/*
 * Starts a program in a process group of its own and reads its standard output line by line
 * through a pipe. The constructor prepares what needs memory and forks; Become sets the limits in
 * the child and turns it into the program. ReadLine gathers the output in `received` until a line
 * is whole or the time is up. End kills the group and Wait collects the exit status; both use
 * `process` under the mutex, so that no signal goes to a number that the system has given to
 * somebody else.
 */
#include "cloud/separate_process.h"

#include <fcntl.h>
#include <poll.h>
#include <sys/prctl.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <array>
#include <csignal>
#include <stdexcept>

namespace cloud {

namespace {

constexpr rlim_t LARGEST_FILE = 1 << 30;
constexpr size_t LONGEST_LINE = 10'000;

rlim_t HalfOfTheMemory() {
    return static_cast<rlim_t>(sysconf(_SC_PHYS_PAGES)) / 2 * static_cast<rlim_t>(sysconf(_SC_PAGESIZE));
}

void Limit(__rlimit_resource resource, rlim_t most) {
    const rlimit limit{most, most};
    setrlimit(resource, &limit);
}

// Between fork() and exec(): only what needs no memory and no lock of the service.
[[noreturn]] void Become(char* const* command, int output, int errors, rlim_t memory, pid_t service) {
    setpgid(0, 0);
    // This only covers an end of the service from here on; the comparison of the parent's number
    // catches one between fork() and this call.
    prctl(PR_SET_PDEATHSIG, SIGKILL);
    if (getppid() != service) _exit(1);  // it has ended meanwhile

    setpriority(PRIO_PROCESS, 0, 19);
    Limit(RLIMIT_DATA, memory);
    Limit(RLIMIT_FSIZE, LARGEST_FILE);
    Limit(RLIMIT_CORE, 0);
    const int sacrifice = open("/proc/self/oom_score_adj", O_WRONLY | O_CLOEXEC);
    if (write(sacrifice, "1000", 4) != 4) {
        // Then the system chooses by itself whom it ends when memory runs out.
    }

    // Blocked and ignored signals outlive execv(), so the program would inherit the service's
    // unless they are reset here.
    sigset_t none;
    sigemptyset(&none);
    sigprocmask(SIG_SETMASK, &none, nullptr);
    for (const int ignored : {SIGPIPE, SIGXFSZ}) signal(ignored, SIG_DFL);
    // The copies that dup2() makes lack O_CLOEXEC, so these two stay open in the program.
    dup2(output, STDOUT_FILENO);
    dup2(errors, STDERR_FILENO);
    closefrom(STDERR_FILENO + 1);  // the connections of the service's clients among them
    execv(command[0], command);
    _exit(127);
}

}  // namespace

SeparateProcess::SeparateProcess(std::vector<std::string> command, const std::filesystem::path& errors) {
    std::vector<char*> arguments;
    for (std::string& argument : command) arguments.push_back(argument.data());
    arguments.push_back(nullptr);

    int ends[2];
    if (pipe2(ends, O_CLOEXEC) != 0) throw std::runtime_error("No process can be started");
    const int log = open(errors.c_str(), O_WRONLY | O_CREAT | O_TRUNC | O_CLOEXEC, 0600);
    const rlim_t memory = HalfOfTheMemory();
    const pid_t service = getpid();
    process = fork();
    if (process == 0) Become(arguments.data(), ends[1], log, memory, service);
    // While the service held this end open, reading would never meet the end of the output.
    close(ends[1]);
    close(log);
    output = ends[0];
    if (process < 0) {
        close(output);
        throw std::runtime_error("No process can be started");
    }
    setpgid(process, process);  // whoever comes first: End() may be called at once
}

SeparateProcess::~SeparateProcess() {
    End();
    Wait();
    close(output);
}

std::optional<std::string> SeparateProcess::ReadLine(Time end) {
    using std::chrono::milliseconds;
    size_t length;
    // A line that grows to LONGEST_LINE without a newline is handed out as it is: `length` is npos
    // then, and `received` is emptied.
    while ((length = received.find('\n')) == std::string::npos && received.size() < LONGEST_LINE) {
        pollfd waiting{output, POLLIN, 0};
        std::array<char, 4096> part;
        const auto left = std::chrono::duration_cast<milliseconds>(end - std::chrono::steady_clock::now());
        const bool speaks = left.count() > 0 && poll(&waiting, 1, static_cast<int>(left.count())) > 0;
        const ssize_t count = speaks ? read(output, part.data(), part.size()) : 0;
        if (!speaks) End();
        if (count <= 0) return std::nullopt;
        received.append(part.data(), static_cast<size_t>(count));
    }
    const std::string line = received.substr(0, length);
    received.erase(0, length == std::string::npos ? length : length + 1);
    return line;
}

std::optional<int> SeparateProcess::Wait() {
    if (process == 0) return std::nullopt;
    siginfo_t about{};
    // WNOWAIT leaves the ended process uncollected, so its number stays taken. That allows the
    // long wait without the mutex, and End() can still kill from another thread; only the
    // collecting below needs the lock.
    while (waitid(P_PID, static_cast<id_t>(process), &about, WEXITED | WNOWAIT) != 0 && errno == EINTR) {
    }
    const std::lock_guard lock(mutex);
    int status = 0;
    waitpid(process, &status, 0);
    process = 0;
    return WIFEXITED(status) ? std::optional(WEXITSTATUS(status)) : std::nullopt;
}

void SeparateProcess::End() {
    const std::lock_guard lock(mutex);
    if (process > 0) kill(-process, SIGKILL);  // whatever it has started too
}

}  // namespace cloud
