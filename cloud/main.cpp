// Starts the local cloud service and runs it until Ctrl+C.
#include <sys/stat.h>

#include <csignal>
#include <cstdlib>
#include <exception>
#include <functional>
#include <iostream>
#include <map>
#include <string>

#include "cloud/number.h"
#include "cloud/server.h"

namespace {

// Goes to standard output when asked for and to standard error after a mistake. The defaults are
// repeated here by hand, such as the port from Settings and the data folder from
// ReadEnvironment(), so they must be changed together.
constexpr const char* HELP = R"(Usage: cloud [options]
  --port N               address to listen on (8080; 0 takes a free one)
  --host NAME            127.0.0.1 unless others in the network may connect
  --name TEXT            another name under which it is reached; may be given again. Links in mails lead to it
  --data FOLDER          where everything is stored (data)
  --web FOLDER           the built web application, served at /
  --content FOLDER       settings, texts and catalogue recipes
  --demo-email TEXT      who may change products and prices; also ZELMORA_DEMO_EMAIL
  --demo-password TEXT   needed where others can connect; also ZELMORA_DEMO_PASSWORD
  --catalogue-size N     repeats the demo catalogue's records up to N
  --renderer PROGRAM     makes the pictures of homes (rendering/cloud-renderer, beside this program)
  --render-credits N     what each account may spend on them; without it they are free
  --allow-origin URL     lets pages of another address call this service; may be given again
)";

// Filled in layers: the defaults here, then the environment, then the arguments, where the later
// one wins.
struct Settings {
    cloud::Options options;
    int port = 8080;
};

// Throws for text that is no number as well as for one that is too large; ReadArguments() turns
// both into a message. The comparison comes before the cast, so a huge number can't be cut down to
// one that fits. For a port, "70000" and "80a" both throw.
int NumberUpTo(int largest, const std::string& text) {
    const auto number = cloud::ParseNumber(text);
    if (!number || *number > largest) throw std::out_of_range(text);
    return static_cast<int>(*number);
}

Settings ReadEnvironment() {
    Settings settings;
    settings.options.data = "data";
    // Found from the running program's own place, so that the folder in which it was started
    // doesn't matter.
    settings.options.renderer =
        std::filesystem::canonical("/proc/self/exe").parent_path() / "rendering/cloud-renderer";
    if (const char* email = std::getenv("ZELMORA_DEMO_EMAIL")) settings.options.demoEmail = email;
    if (const char* password = std::getenv("ZELMORA_DEMO_PASSWORD")) settings.options.demoPassword = password;
    return settings;
}

// False with a message when an option is unknown or has no sound value.
bool ReadArguments(int count, char** arguments, Settings& settings) {
    cloud::Options& options = settings.options;
    // The readers hold references to settings and options, so the map must not outlive this call.
    // Most options overwrite what was there, while --name and --allow-origin add to a list.
    const std::map<std::string, std::function<void(const std::string&)>> readers{
        {"--port", [&](const std::string& text) { settings.port = NumberUpTo(65535, text); }},
        {"--host", [&](const std::string& text) { options.host = text; }},
        {"--name", [&](const std::string& text) { options.names.push_back(text); }},
        {"--data", [&](const std::string& text) { options.data = text; }},
        {"--web", [&](const std::string& text) { options.web = text; }},
        {"--content", [&](const std::string& text) { options.content = text; }},
        {"--demo-email", [&](const std::string& text) { options.demoEmail = text; }},
        {"--demo-password", [&](const std::string& text) { options.demoPassword = text; }},
        {"--catalogue-size",
         [&](const std::string& text) { options.catalogueSize = NumberUpTo(1'000'000, text); }},
        {"--renderer", [&](const std::string& text) { options.renderer = text; }},
        {"--render-credits",
         [&](const std::string& text) { options.renderCredits = NumberUpTo(1'000'000, text); }},
        {"--allow-origin", [&](const std::string& text) { options.origins.push_back(text); }},
    };
    // Options and values come in pairs, and a value is taken as it is: after --name even "--port"
    // is a name. The last option without a value ends up in the same message as an unknown one. So
    // does --help beside other arguments, since main() handles it only when it stands alone.
    for (int i = 1; i < count; i += 2) {
        const auto reader = readers.find(arguments[i]);
        if (reader == readers.end() || i + 1 == count) {
            std::cerr << "Don't understand " << arguments[i] << "\n" << HELP;
            return false;
        }
        // Catches what NumberUpTo() throws, so that the message can name both the option and its
        // value.
        try {
            reader->second(arguments[i + 1]);
        } catch (const std::exception&) {
            std::cerr << arguments[i] << " can't be " << arguments[i + 1] << "\n";
            return false;
        }
    }
    return true;
}

}  // namespace

int main(int count, char** arguments) {
    // Blocked before any thread starts, so that the signal reaches sigwait() below and nobody else.
    sigset_t ends;
    sigemptyset(&ends);
    sigaddset(&ends, SIGINT);
    sigaddset(&ends, SIGTERM);
    pthread_sigmask(SIG_BLOCK, &ends, nullptr);

    // Takes all rights from group and others: a file created with 0666 gets 0600, a folder with
    // 0777 gets 0700. It must come before the server creates any.
    umask(0077);  // what people store is nobody else's business
    // Neither a file that may not grow nor a console that has closed is a reason to end.
    std::signal(SIGXFSZ, SIG_IGN);
    std::signal(SIGPIPE, SIG_IGN);

    if (count == 2 && std::string(arguments[1]) == "--help") {
        std::cout << HELP;
        return 0;
    }
    // The environment comes first, so that an argument replaces what it set.
    Settings settings = ReadEnvironment();
    if (!ReadArguments(count, arguments, settings)) return 1;
    try {
        cloud::Server server(settings.options);
        // The port in use, which is printed below because it differs from the wanted one when that
        // was 0. A result of 0 means failure.
        const int port = server.Start(settings.port);
        if (port == 0) {
            std::cerr << "Port " << settings.port << " is taken. Choose another with --port.\n";
            return 1;
        }
        // std::endl also flushes, so a program that reads this through a pipe learns at once that
        // the service is ready.
        std::cout << "Ready: http://localhost:" << port << std::endl;
        int signal = 0;
        // Holds the main thread until Ctrl+C or SIGTERM. Stop() then runs as ordinary code and not
        // in a signal handler, where it couldn't take a mutex.
        sigwait(&ends, &signal);
        server.Stop();
    } catch (const std::exception& error) {
        std::cerr << error.what() << "\n";
        return 1;
    }
    return 0;
}
