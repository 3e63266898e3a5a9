/*
 * Compares the names in requests with those that the service has. IsServedUnder checks the header
 * without its port against addresses, this computer's name and the options; AddressForMails lets
 * the header into a link only if it matches a given name.
 */
#include "cloud/host_names.h"

#include <arpa/inet.h>
#include <strings.h>
#include <unistd.h>

#include <algorithm>
#include <array>

namespace cloud {

namespace {

// Nothing when something else than a port follows the name: the header becomes part of the addresses that
// clients are told.
std::string WithoutPort(const std::string& host) {
    // Colons within brackets belong to an IPv6 address: "[::1]:8080" gives "::1", and "box:80"
    // gives "box".
    const size_t colon = std::min(host.find(':', host.starts_with('[') ? host.find(']') : 0), host.size());
    if (host.find_first_not_of("0123456789", colon + 1) != std::string::npos) return "";
    const std::string name = host.substr(0, colon);
    return name.starts_with('[') && name.ends_with(']') ? name.substr(1, name.size() - 2) : name;
}

// Nobody else can point one of these here.
bool IsAddress(const std::string& name) {
    // Large enough for either kind of address; only the result of the call matters.
    in6_addr address;
    return inet_pton(AF_INET, name.c_str(), &address) == 1 ||
           inet_pton(AF_INET6, name.c_str(), &address) == 1;
}

bool IsSame(const std::string& name, const std::string& other) {
    return strcasecmp(name.c_str(), other.c_str()) == 0;
}

std::string NameOfComputer() {
    std::array<char, 256> name{};
    // The last byte stays zero, so a name that is cut off still ends.
    gethostname(name.data(), name.size() - 1);
    return name.data();
}

}  // namespace

bool IsServedUnder(const Options& options, const std::string& host) {
    const std::string name = WithoutPort(host);
    static const std::string COMPUTER = NameOfComputer();
    const auto isAsked = [&](const std::string& own) { return IsSame(name, own); };
    return IsAddress(name) || isAsked("localhost") || isAsked(options.host) || isAsked(COMPUTER) ||
           isAsked(COMPUTER + ".local") || std::any_of(options.names.begin(), options.names.end(), isAsked);
}

bool IsOpenToOthers(const Options& options) {
    // The prefix alone doesn't do: "127.example" is a name that can lead anywhere.
    const bool isLocal = options.host == "localhost" || options.host == "::1" ||
                         (IsAddress(options.host) && options.host.starts_with("127."));
    return !isLocal || !options.names.empty();
}

std::string AddressForMails(const Options& options, const std::string& host, const std::string& receiver) {
    if (options.names.empty()) return "http://" + receiver;
    const std::string port = receiver.substr(receiver.rfind(':'));
    const bool isOwn = std::any_of(options.names.begin(), options.names.end(), [&](const std::string& name) {
        return IsSame(host, name) || IsSame(host, name + port);
    });
    return "http://" + (isOwn ? host : options.names.front() + port);
}

}  // namespace cloud
