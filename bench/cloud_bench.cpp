// How long the local cloud keeps people waiting when 200 work at once and 500 more connections are idle,
// against 20 people alone.
#include <httplib.h>

#include <algorithm>
#include <chrono>
#include <nlohmann/json.hpp>
#include <random>
#include <thread>
#include <vector>

#include "bench/ratios.h"
#include "cloud/server.h"
#include "headless/test_folder.h"

namespace {

constexpr int FEW = 20, MANY = 200, IDLE = 500;
constexpr int REQUESTS = 20, ROUNDS = 3;
constexpr double BUDGET = 3;

using Clock = std::chrono::steady_clock;

std::string SignIn(int port, const cloud::Options& options) {
    httplib::Client client("127.0.0.1", port);
    const httplib::Params form{
        {"email", options.demoEmail}, {"password", options.demoPassword}, {"sessionDuration", "600"}};
    // An answer without the token makes `at` throw, so nothing is measured without a sign-in.
    return nlohmann::json::parse(client.Post("/api/auth/signin", form)->body).at("signinBody").at("token");
}

// Somebody who looks at a product about ten times a second. Answers the milliseconds of each request.
std::vector<double> Browse(int port, const std::string& token, int number) {
    httplib::Client client("127.0.0.1", port);
    client.set_keep_alive(true);
    // The number as seed gives each person different pauses, but the same ones in every round.
    std::mt19937 randomness(number);
    std::vector<double> times;
    for (int i = 0; i < REQUESTS; ++i) {
        // The pause of 0 to 199 ms ends before the clock starts, so only the request is timed.
        std::this_thread::sleep_for(std::chrono::milliseconds(randomness() % 200));
        const auto start = Clock::now();
        const auto answer = client.Get("/api/objects/sofa-alba-azul", {{"token", token}});
        // This runs in a thread of WaitingTime where nothing catches it, so a single failed
        // request ends the whole program.
        if (!answer || answer->status != 200) throw std::runtime_error("A request has failed");
        times.push_back(std::chrono::duration<double, std::milli>(Clock::now() - start).count());
    }
    return times;
}

// What all but one in a hundred requests stay below.
double WaitingTime(int port, const std::string& token, int people) {
    std::vector<std::vector<double>> times(people);
    std::vector<std::thread> threads;
    for (int i = 0; i < people; ++i) {
        // Each thread writes to its own place in a vector that already has its full size, so no
        // lock is needed. `i` is copied because the loop goes on changing it.
        threads.emplace_back([&, i] { times[i] = Browse(port, token, i); });
    }
    for (std::thread& thread : threads) thread.join();
    std::vector<double> all;
    for (const auto& each : times) all.insert(all.end(), each.begin(), each.end());
    // 20 people make 400 times, so this is index 396 and at most three lie above it. nth_element
    // puts the right value there without sorting the rest.
    const auto late = all.begin() + static_cast<ptrdiff_t>(all.size() * 99 / 100);
    std::nth_element(all.begin(), late, all.end());
    return *late;
}

std::vector<std::unique_ptr<httplib::Client>> IdleClients(int port) {
    std::vector<std::unique_ptr<httplib::Client>> clients;
    for (int i = 0; i < IDLE; ++i) {
        clients.push_back(std::make_unique<httplib::Client>("127.0.0.1", port));
        clients.back()->set_keep_alive(true);
        // One request opens the connection, which then idles for as long as the client lives. The
        // caller must therefore keep the vector.
        clients.back()->Get("/api/appConfig/appSetting");
    }
    return clients;
}

}  // namespace

int main() {
    // Declared before the server, so that the folder outlives it.
    const headless::TestFolder folder;
    cloud::Options options;
    options.data = folder.path;
    cloud::Server server(options);
    const int port = server.Start();
    const std::string token = SignIn(port, options);

    double few = 1e9, many = 1e9;
    for (int round = 0; round < ROUNDS; ++round) {
        few = std::min(few, WaitingTime(port, token, FEW));
        // Made after the few are measured and gone at the end of the round, so the next round's
        // few again have the server to themselves.
        const auto idle = IdleClients(port);
        many = std::min(many, WaitingTime(port, token, MANY));
    }
    std::fprintf(stderr, "99 of 100 requests take up to %.2f ms with %d people, %.2f ms with %d\n", few, FEW,
                 many, MANY);
    PrintRatio("Cloud, waiting time of 200 people beside 500 idle, against 20", many / few, BUDGET);
}
