#include "cloud/routes.h"

#include <fmt/format.h>

#include <algorithm>
#include <iostream>

#include "cloud/host_names.h"
#include "cloud/service.h"
#include "cloud/uploads.h"

namespace cloud {

namespace {

constexpr size_t LONGEST_ADDRESS = 2000;  // also keeps the matching of patterns within the stack

constexpr size_t LARGE = 64 << 10;  // a body that isn't stored in no time

uint64_t LargestBody(Access access) {
    if (access == Access::Upload) return 512 << 20;
    return access == Access::SignedIn ? 512 << 10 : 64 << 10;
}

// A terminal would obey some signs.
std::string Printable(const std::string& text) {
    std::string safe;
    for (const unsigned char letter : text) {
        safe += letter >= ' ' && letter <= '~' ? std::string(1, static_cast<char>(letter))
                                               : fmt::format("%{:02X}", letter);
    }
    return safe;
}

// Pages of other addresses may call only when an option names them.
void AllowOrigin(const Options& options, Call& call) {
    const std::string origin = call.Header("Origin");
    if (std::find(options.origins.begin(), options.origins.end(), origin) == options.origins.end()) return;
    call.SetHeader("Access-Control-Allow-Origin", origin);
    call.SetHeader("Access-Control-Allow-Methods", "GET, POST, PATCH, DELETE");
    call.SetHeader("Access-Control-Allow-Headers", "token, userId, crmAccountId, Content-Type");
    call.SetHeader("Vary", "Origin");
}

}  // namespace

class Routes::Visit final : public Exchange {
public:
    Visit(HttpRequest received, const Routes& routes)
        : Exchange(std::move(received)), routes(routes), service(routes.service), call(request, answer) {}

    bool Accept() override {
        Guarded([this] {
            if (!IsServedUnder(service.options, request.Header("Host"))) {
                return call.Refuse(421,
                                   "This service isn't known under this name. --name gives it another one");
            }
            AllowOrigin(service.options, call);
            call.SetHeader("Cache-Control", "no-store");  // unless the endpoint knows better
            if (request.method == "OPTIONS") return call.SetStatus(204);
            if (!ReadAddress()) return;
            CheckBody();
            if (!call.IsAnswered()) CheckAccess();
        });
        return !call.IsAnswered();
    }

    bool Receive(std::string_view part) override {
        if (call.file) {
            Guarded([&] { TakePart(call, service, part); });
        } else {
            call.body.reserve(request.bodySize);  // growing would move it again and again
            call.body += part;
        }
        return !call.IsAnswered();
    }

    void Finish() override {
        Guarded([this] {
            // People can still sign in and delete, or a full disk would stay full.
            const auto work = [this] { route->handler(call, service); };
            route->method == "DELETE" ? service.reserve.Use(work) : work();
            call.Pack();
        });
    }

    Pace GetPace() const override {
        return route->pace == Pace::Quick && call.body.size() > LARGE ? Pace::Large : route->pace;
    }

    Asker GetSender() const override {
        return {request.sender, call.user.id == 0 ? "" : std::to_string(call.user.id)};
    }

    Asker GetAsker() override {
        Asker asker = GetSender();
        if (route->pace == Pace::Password) Guarded([&] { asker = WhoSignsIn(call, service); });
        return asker;
    }

    size_t Size() const override { return call.body.size() + answer.text.size(); }

private:
    static constexpr const char* NO_ROOM = "There is no room to store this";

    void Guarded(const std::function<void()>& work) {
        try {
            work();
        } catch (const NoRoom& error) {
            Report(error);
            call.Refuse(507, NO_ROOM);
        } catch (const std::exception& error) {
            Report(error);
            call.Refuse(500, "Something went wrong in the service");
        }
    }

    void Report(const std::exception& error) const {
        std::cerr << Printable(request.method + ' ' + path + ": " + error.what()) << std::endl;
    }

    // Finds the route. False when the request is answered already.
    bool ReadAddress() {
        const std::string_view target = request.target;
        const size_t mark = std::min(target.find('?'), target.size());
        const auto decoded = DecodePath(target.substr(0, mark));
        const auto query = Form::Parse(target.substr(std::min(mark + 1, target.size())));
        if (!decoded || !query) {
            call.Refuse(400, "The address isn't encoded soundly, or has a field twice");
        } else if (decoded->size() > LONGEST_ADDRESS) {
            call.Refuse(414, "The address is too long");
        } else if (!IsText(*decoded)) {
            call.Refuse(404, "There is nothing at this address");
        } else {
            path = *decoded;
            call.query = *query;
            FindRoute();
        }
        return !call.IsAnswered();
    }

    void FindRoute() {
        const std::string& method = request.method == "HEAD" ? "GET" : request.method;
        std::smatch parts;
        const auto found = std::find_if(routes.routes.begin(), routes.routes.end(), [&](const Route& each) {
            return each.method == method && std::regex_match(path, parts, each.pattern);
        });
        if (found == routes.routes.end()) return call.Refuse(404, "There is nothing at this address");
        route = &*found;
        for (const auto& part : parts) call.parts.push_back(part.str());
    }

    void CheckBody() {
        if (request.bodySize > 0 && route->method != "POST" && route->method != "PATCH") {
            call.Refuse(400, "A " + route->method + " request has no body");
        } else if (request.bodySize > LargestBody(route->access)) {
            call.Refuse(413, "The body is too large");
        } else if (request.Header("Content-Type").starts_with("multipart/form-data")) {
            call.Refuse(415, "Send the bytes themselves or an URL-encoded form");
        }
    }

    void CheckAccess() {
        if (route->access == Access::SignedIn) {
            SignIn(call, service);
        } else if (route->access == Access::Upload && MayUpload(call, service)) {
            call.file = service.files.Receive();
        }
    }

    const Routes& routes;
    Service& service;
    Call call;
    std::string path;
    const Route* route = nullptr;
};

void Routes::Get(const std::string& pattern, Access access, Handler handler, Pace pace) {
    routes.push_back({"GET", std::regex(pattern), access, std::move(handler), pace});
}

void Routes::Post(const std::string& pattern, Access access, Handler handler, Pace pace) {
    routes.push_back({"POST", std::regex(pattern), access, std::move(handler), pace});
}

void Routes::Patch(const std::string& pattern, Access access, Handler handler) {
    routes.push_back({"PATCH", std::regex(pattern), access, std::move(handler), Pace::Quick});
}

void Routes::Delete(const std::string& pattern, Access access, Handler handler) {
    routes.push_back({"DELETE", std::regex(pattern), access, std::move(handler), Pace::Quick});
}

std::unique_ptr<Exchange> Routes::Receive(HttpRequest request) const {
    return std::make_unique<Visit>(std::move(request), *this);
}

}  // namespace cloud
