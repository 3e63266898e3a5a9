// One request and its answer, as the endpoints see them. What reads the request answers nothing and has
// already refused it when it isn't sound; the endpoint then simply returns.
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "cloud/arrivals.h"
#include "cloud/file_store.h"
#include "cloud/form.h"
#include "cloud/http.h"

namespace cloud {

struct Account {
    int64_t id = 0;
    std::string email;
    std::string team;  // people with the same team see each other's projects
};

// Nothing when the text is no sound JSON, nested so deep that it would exhaust the stack of whoever walks it,
// or has objects with so many members that finding one takes long.
std::optional<nlohmann::ordered_json> ParseJson(const std::string& text);

class Call {
public:
    Call(const HttpRequest& request, HttpAnswer& answer) : request(request), answer(answer) {}

    Account user;                    // who signed in, or whose upload it is; empty where anyone may call
    std::vector<std::string> parts;  // what the groups of the address's pattern stand for, from 1 on
    Form query;
    std::string body;
    std::unique_ptr<FileStore::Incoming> file;   // takes an upload's body
    std::shared_ptr<Arrivals::Arrival> arrival;  // the upload's, as others know of it

    std::string Part(size_t group) const { return parts.at(group); }
    std::string Query(const std::string& name) const { return query.Get(name); }
    std::string Header(const std::string& name) const { return request.Header(name); }
    std::string Sender() const { return request.sender; }      // the client's address
    std::string Receiver() const { return request.receiver; }  // this service's, as the connection found it
    uint64_t BodySize() const { return request.bodySize; }
    std::string Origin() const;                 // this service's address as the client knows it
    bool Reads(std::string_view coding) const;  // "gzip" or "br"
    // For what the request creates. A client that didn't get its answer asks again for the same creation, and
    // gets the same id.
    std::string NewId() const;

    std::optional<Form> ReadForm();
    std::optional<nlohmann::ordered_json> ReadJson();

    void Reply(const nlohmann::ordered_json& json);
    void Reply(std::string text, const std::string& type);
    void ReplyFile(const std::filesystem::path& path, const std::string& type);
    // Also names the address that was looked up. By that clients know who tells them that a record is gone.
    void Refuse(int status, const std::string& reason);
    void SetStatus(int status);
    void SetHeader(const std::string& name, const std::string& value);
    void Pack();  // what has been answered, where that saves time
    bool IsAnswered() const { return isAnswered; }

private:
    const HttpRequest& request;
    HttpAnswer& answer;
    bool isAnswered = false;
};

}  // namespace cloud
