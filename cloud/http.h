// A request and its answer as they travel between the network (http_server.h) and the endpoints (call.h).
#pragma once

#include <cstdint>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "cloud/turns.h"

namespace cloud {

using Headers = std::vector<std::pair<std::string, std::string>>;

struct HttpRequest {
    std::string method;
    std::string target;  // path and query as they were sent
    Headers headers;
    std::string sender;    // the client's address
    std::string receiver;  // the one that the client has reached, with the port
    uint64_t bodySize = 0;

    std::string Header(std::string_view name) const;  // empty when it wasn't sent
};

class OpenFile {
public:
    static std::shared_ptr<OpenFile> Open(const std::filesystem::path& path);  // nothing unless it is a file
    ~OpenFile();
    uint64_t Size() const { return size; }
    // Appends the next part; false when the file has become shorter.
    bool Read(std::string& buffer, size_t most);

private:
    OpenFile(int handle, uint64_t size) : handle(handle), size(size) {}
    int handle;
    uint64_t size, position = 0;
};

struct HttpAnswer {
    int status = 200;
    Headers headers;
    std::string text;
    std::shared_ptr<OpenFile> file;  // sent instead of the text

    uint64_t BodySize() const { return file ? file->Size() : text.size(); }
};

// Each has workers of its own, so that nobody waits behind what is slower. Only what is quick is done for
// somebody who has gone meanwhile.
enum class Pace {
    Quick,    // a few milliseconds
    Large,    // much to store, for which all others wait: one after the other
    List,     // as many records as there are
    Drawing,  // what has to be drawn first
    Password  // made to take long
};

// How the service deals with one request. The operations are called by workers, one after the other.
class Exchange {
public:
    explicit Exchange(HttpRequest request) : request(std::move(request)) {}
    virtual ~Exchange() = default;

    // The first two answer whether to go on; otherwise the answer stands already.
    virtual bool Accept() = 0;                        // the head alone
    virtual bool Receive(std::string_view part) = 0;  // of the body
    virtual void Finish() = 0;                        // the whole request has arrived
    virtual Pace GetPace() const = 0;                 // of Finish()
    virtual Asker GetSender() const = 0;              // when it is the turn of Receive()
    virtual Asker GetAsker() = 0;                     // when it is the turn of Finish()
    virtual size_t Size() const = 0;                  // what it keeps in memory

    const HttpRequest request;
    HttpAnswer answer;
};

}  // namespace cloud
