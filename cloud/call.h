// One request and its answer, as the endpoints see them. What reads the request answers nothing and has
// already refused it when it isn't sound; the endpoint then simply returns.
#pragma once

#include <httplib.h>

#include <cstdint>
#include <filesystem>
#include <functional>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <utility>
#include <vector>

namespace cloud {

struct Account {
    int64_t id = 0;
    std::string email;
    std::string team;  // people with the same team see each other's projects
};

// The fields of a form in the order in which they were sent.
class Form {
public:
    using Fields = std::vector<std::pair<std::string, std::string>>;
    explicit Form(Fields fields) : fields(std::move(fields)) {}
    std::string Get(const std::string& name) const;  // empty when it wasn't sent
    const Fields& All() const { return fields; }

private:
    Fields fields;
};

// Nothing when the text is no sound JSON, or nested so deep that it would exhaust the stack of whoever walks
// it.
std::optional<nlohmann::ordered_json> ParseJson(const std::string& text);

class Call {
public:
    Call(const httplib::Request& request, httplib::Response& response, const httplib::ContentReader* body)
        : request(request), response(response), body(body) {}

    Account user;  // who signed in; empty where anyone may call

    std::string Part(size_t group) const { return request.matches[group].str(); }  // of the address's pattern
    std::string Query(const std::string& name) const { return request.get_param_value(name); }
    std::string Header(const std::string& name) const { return request.get_header_value(name); }
    std::string Origin() const;  // this service's address as the client knows it

    std::optional<Form> ReadForm();
    std::optional<nlohmann::ordered_json> ReadJson();
    bool ReadBytes(uint64_t limit, const std::function<bool(const char*, size_t)>& receive);

    void Reply(const nlohmann::ordered_json& json);
    void Reply(std::string text, const std::string& type);
    void ReplyFile(const std::filesystem::path& path, const std::string& type);
    void Refuse(int status, const std::string& reason);
    void SetStatus(int status) { response.status = status; }
    void SetHeader(const std::string& name, const std::string& value) { response.set_header(name, value); }

private:
    std::optional<std::string> ReadText(uint64_t limit);

    const httplib::Request& request;
    httplib::Response& response;
    const httplib::ContentReader* body;
};

}  // namespace cloud
