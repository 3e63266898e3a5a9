/*
 * Builds HTTP requests and checks them before the host's network gets them. The builders share
 * Make and store what they are given unchecked. Send asks Fault for a reason to refuse: without
 * one the request goes to the network, with one the caller gets that reason as the answer's error
 * in a later frame. Fault goes from verb to address to headers and stops at the first fault; its
 * later address checks rely on the earlier ones.
 */
#include "engine/io/http.h"

#include <algorithm>

#include "engine/time/routine.h"

namespace engine {

static bool IsLetterOrDigit(char c) {
    return (c >= '0' && c <= '9') || (c >= 'a' && c <= 'z') || (c >= 'A' && c <= 'Z');
}

// The characters that may stand in a header's name or a verb.
static bool IsToken(std::string_view text) {
    const auto fits = [](char c) {
        return IsLetterOrDigit(c) || std::string_view("!#$%&'*+-.^_`|~").find(c) != std::string_view::npos;
    };
    return !text.empty() && std::all_of(text.begin(), text.end(), fits);
}

static bool HasControlCharacter(std::string_view text) {
    return std::any_of(text.begin(), text.end(),
                       [](char c) { return static_cast<unsigned char>(c) < ' ' || c == '\x7F'; });
}

bool Http::IsAddress(std::string_view url) {
    // A second slash would make the text after it the name of another server.
    if (url.starts_with('/')) return !url.starts_with("//");  // on the application's own server
    const size_t host = url.find("://");
    if (host == std::string_view::npos) return false;
    std::string scheme(url.substr(0, host));
    // Setting this bit turns capitals into small letters, so "HTTPS" compares like "https".
    std::transform(scheme.begin(), scheme.end(), scheme.begin(), [](char c) { return c | 0x20; });
    const std::string_view rest = url.substr(host + 3);
    return (scheme == "http" || scheme == "https") && !rest.empty() &&
           std::string_view("/?#:").find(rest[0]) == std::string_view::npos;
}

// What travels unencrypted can be read on the way, so it must not leave this computer.
static bool IsReadableOnTheWay(std::string_view url) {
    // Needs an address that IsAddress accepted: without a leading slash it begins with http or
    // https, so index 4 exists and holds either the colon or the s.
    if (url.starts_with('/') || (url[4] | 0x20) == 's') return false;
    const std::string_view rest = url.substr(std::string_view("http://").size());
    const std::string_view server = rest.substr(0, rest.find_first_of("/?#"));
    for (const std::string_view own : {"localhost", "127.0.0.1", "[::1]"}) {
        if (!server.starts_with(own)) continue;
        const std::string_view port = server.substr(own.size());
        // "localhost" and "localhost:8080" stay on this computer. "localhost.example" and
        // "localhost:x@example" only begin alike, so whatever is not a colon with digits counts as
        // another computer.
        return !port.empty() && (port[0] != ':' || port.find_first_not_of("0123456789", 1) != port.npos);
    }
    return true;
}

static HttpRequest Make(std::string verb, std::string url, const char* type, std::string_view body) {
    HttpRequest request;
    request.verb = std::move(verb);
    request.url = std::move(url);
    if (type) request.headers.emplace_back("Content-Type", type);
    request.body.assign(body.begin(), body.end());
    return request;
}

HttpRequest Http::Get(std::string url) {
    return Make("GET", std::move(url), nullptr, {});
}

HttpRequest Http::Form(std::string verb, std::string url, const Fields& fields) {
    std::string body;
    for (const auto& [name, value] : fields) {
        if (!body.empty()) body += '&';
        // The fields a = "1 2" and b = "x&y" become a=1%202&b=x%26y. Unescaped, the second value
        // would end at its own ampersand.
        body += Escape(name) + '=' + Escape(value);
    }
    return Make(std::move(verb), std::move(url), "application/x-www-form-urlencoded", body);
}

HttpRequest Http::Json(std::string verb, std::string url, std::string_view json) {
    return Make(std::move(verb), std::move(url), "application/json", json);
}

HttpRequest Http::Raw(std::string verb, std::string url, Bytes body) {
    HttpRequest request = Make(std::move(verb), std::move(url), nullptr, {});
    request.body = std::move(body);
    return request;
}

uint64_t Http::Send(const HttpRequest& request, std::function<void(HttpAnswer)> onAnswer,
                    HttpProgress onProgress) {
    HttpAnswer refusal;
    refusal.error = Fault(request);
    if (refusal.error.empty()) {
        return Host::Current().network.Send(request, std::move(onAnswer), std::move(onProgress));
    }
    // The refusal waits for a frame so that onAnswer doesn't run inside this call, before the
    // caller has the return value. That value is 0, as the network gave no number.
    Routines::Start([onAnswer, refusal]() -> Routine {
        co_await NextFrame();
        if (onAnswer) onAnswer(refusal);
    });
    return 0;
}

std::string Http::Escape(std::string_view text) {
    constexpr char DIGITS[] = "0123456789ABCDEF";
    std::string escaped;
    for (const char c : text) {
        if (IsLetterOrDigit(c) || std::string_view("-_.~").find(c) != std::string_view::npos) {
            escaped += c;
            continue;
        }
        // A plain char may be negative and would then index outside DIGITS. As a byte, 0xC3 gives
        // "%C3".
        const auto byte = static_cast<unsigned char>(c);
        escaped += {'%', DIGITS[byte >> 4], DIGITS[byte & 15]};
    }
    return escaped;
}

std::string Http::Fault(const HttpRequest& request) {
    if (!IsToken(request.verb)) return "No HTTP verb: " + request.verb;
    if (!IsAddress(request.url)) return "No web address: " + request.url;
    if (HasControlCharacter(request.url) || request.url.find(' ') != std::string::npos) {
        return "An address with blanks or control characters";
    }
    if (IsReadableOnTheWay(request.url)) return "Plain HTTP to another computer";
    for (const auto& [name, value] : request.headers) {
        // A line break in a value would end this header and begin another one.
        if (!IsToken(name) || HasControlCharacter(value))
            return "A header with forbidden characters: " + name;
    }
    return {};
}

}  // namespace engine
