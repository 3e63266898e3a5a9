// The local stand-in for the cloud service: accounts, stored assets, the catalogue, settings and the web
// pages, all from one address. Starts inside a test as well as from main.cpp.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <vector>

namespace cloud {

struct Options {
    std::string host = "127.0.0.1";  // only this computer
    std::filesystem::path data;      // made when missing; holds everything that must survive a restart
    std::filesystem::path content;   // the repository's content/ when empty
    std::filesystem::path web;       // the built web application; none when empty
    std::string demoEmail = "demo@zelmora.local";
    std::string demoPassword = "zelmora-demo";
    int passwordPasses = 5;  // how slow guessing is; tests that don't care take 1
    // What the application's registration form sends.
    std::string registrationKey = "zelmoralocalregistration01";
    int catalogueSize = 0;                // repeats the demo records up to this number; 0: each once
    std::vector<std::string> names;       // under which it is reached besides this computer's own
    std::vector<std::string> origins;     // other addresses whose pages may call this service
    std::filesystem::path renderer;       // the program that makes pictures; without it every render fails
    int64_t renderSpace = 2'000'000'000;  // bytes that an account's renders may take
    int64_t fileSpace = 10'000'000'000;   // and its projects
    int renderCredits = 0;                // what an account may spend on renders; they are free when 0
};

struct Service;
class HttpServer;
class Routes;

class Server {
public:
    explicit Server(Options options);  // throws when the data folder can't be used
    ~Server();

    int Start(int port = 0);  // 0 takes any free one; returns the port, or 0 when it is taken
    void Stop();

private:
    std::unique_ptr<Service> service;
    std::unique_ptr<Routes> routes;
    std::unique_ptr<HttpServer> http;
};

}  // namespace cloud
