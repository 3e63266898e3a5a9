// Requests as servers expect them, checked before they leave: addresses and headers often come from outside.
//     Http::Send(Http::Form("POST", url, {{"email", email}}), [](const HttpAnswer& answer) { … });
#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/host.h"

namespace engine {

class Http {
public:
    using Fields = std::vector<std::pair<std::string, std::string>>;

    static HttpRequest Get(std::string url);
    static HttpRequest Form(std::string verb, std::string url, const Fields& fields);  // in this order
    static HttpRequest Json(std::string verb, std::string url, std::string_view json);
    static HttpRequest Raw(std::string verb, std::string url, Bytes body);  // its type is the caller's affair

    // Answers in a later frame. A request that no server may get is answered as one without connection.
    static uint64_t Send(const HttpRequest& request, std::function<void(HttpAnswer)> onAnswer,
                         HttpProgress onProgress = {});

    // For one value within an address or a form.
    static std::string Escape(std::string_view text);
    // An http or https address, or one on the application's own server, which begins with a slash.
    static bool IsAddress(std::string_view text);
    // Why it must not be sent; empty when it may.
    static std::string Fault(const HttpRequest& request);
};

}  // namespace engine
