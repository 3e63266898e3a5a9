// Serves HTTP/1.1: one thread reads and writes for all connections, a few workers deal with the requests. An
// idle or slow client costs a little memory and keeps nobody waiting.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "cloud/http.h"

namespace cloud {

class HttpServer {
public:
    using Receptionist = std::function<std::unique_ptr<Exchange>(HttpRequest)>;
    explicit HttpServer(Receptionist receptionist);
    ~HttpServer();

    int Start(const std::string& host,
              int port);  // 0 takes any free one; returns the port, or 0 when it is taken
    void Stop();          // lets running requests end

private:
    struct Network;
    std::unique_ptr<Network> network;
};

}  // namespace cloud
