// A shop's own service, for tests: the local cloud, which answers as plainly as the application has to cope
// with.
//     PlainService service(cloud.address);
//     application.network.intercept = [&](const auto& request) { return service.Answer(request); };
#pragma once

#include <regex>
#include <string>

#include "headless/network.h"

namespace app {

class PlainService {
public:
    explicit PlainService(const std::string& address) { cloud.home = address; }

    engine::HttpAnswer Answer(engine::HttpRequest request) {
        // Names of what is created, versions of what is changed and conditions are our own cloud's.
        request.url = std::regex_replace(request.url, std::regex("[?](creation|if)=.*"), "");
        if (IsForm(request)) {
            const std::string form(request.body.begin(), request.body.end());
            const std::string plain = std::regex_replace(form, std::regex("&version=[^&]*"), "");
            request.body.assign(plain.begin(), plain.end());
        }
        engine::HttpAnswer answer;
        cloud.Send(request, [&answer](const engine::HttpAnswer& full) { answer = full; }, {});
        cloud.Deliver();

        const bool knowsNothing = answer.status >= 400 || AsksForMany(request);
        if (knowsNothing || IsDoneWithoutAWord(request)) answer.body.clear();
        if (AsksForMany(request)) answer.status = 404;
        if (request.url.find("/api/assets") != std::string::npos && !request.url.ends_with("/file")) {
            const std::string record(answer.body.begin(), answer.body.end());
            const std::string plain = std::regex_replace(record, std::regex(R"(,"version":"[^"]*")"), "");
            answer.body.assign(plain.begin(), plain.end());
        }
        return answer;
    }

private:
    static bool IsForm(const engine::HttpRequest& request) {
        for (const auto& [name, value] : request.headers) {
            if (value == "application/x-www-form-urlencoded") return true;
        }
        return false;
    }
    // Of several products with commas between them.
    static bool AsksForMany(const engine::HttpRequest& request) {
        return std::regex_search(request.url, std::regex("references=[^&]*%2C"));
    }
    static bool IsDoneWithoutAWord(const engine::HttpRequest& request) {
        static const std::regex CHANGES("DELETE .*|POST .*/(uploads/.*|render|logout|loggings)");
        const std::string form(request.body.begin(), request.body.end());
        const bool isPicturesRecord = IsForm(request) && form.find("type=renderButtonsJson") != form.npos;
        return isPicturesRecord || std::regex_match(request.verb + " " + request.url, CHANGES);
    }

    headless::Network cloud;
};

}  // namespace app
