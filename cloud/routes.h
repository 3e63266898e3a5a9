// Which endpoint deals with which address, and what it takes to get there.
#pragma once

#include <functional>
#include <memory>
#include <regex>
#include <string>
#include <vector>

#include "cloud/call.h"

namespace cloud {

struct Service;

// What is checked before a request's body is taken in, and how much may come then.
enum class Access {
    Anyone,    // a short text
    SignedIn,  // a document
    Upload     // a file, at an address that another endpoint gave
};

// Patterns are regular expressions for the whole path; their groups are Call::Part(1), (2)…
class Routes {
public:
    using Handler = std::function<void(Call&, Service&)>;
    explicit Routes(Service& service) : service(service) {}

    void Get(const std::string& pattern, Access access, Handler handler, Pace pace = Pace::Quick);
    void Post(const std::string& pattern, Access access, Handler handler, Pace pace = Pace::Quick);
    void Patch(const std::string& pattern, Access access, Handler handler);
    void Delete(const std::string& pattern, Access access, Handler handler);

    std::unique_ptr<Exchange> Receive(HttpRequest request) const;

    struct Route {
        std::string method;
        std::regex pattern;
        Access access;
        Handler handler;
        Pace pace;
    };
    const std::vector<Route>& All() const { return routes; }

private:
    class Visit;

    std::vector<Route> routes;
    Service& service;
};

}  // namespace cloud
