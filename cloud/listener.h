// httplib's server on connections of our own. Two things it cannot do by itself: end idle connections at once
// when the service stops, and close a connection whose request body was refused, instead of reading gigabytes
// to the end.
#pragma once

#include <httplib.h>

#include <mutex>
#include <optional>
#include <set>

namespace cloud {

class Listener : public httplib::Server {
public:
    Listener();
    void Stop();  // lets running requests end

private:
    bool process_and_close_socket(socket_t socket) override;
    bool Enter(socket_t socket);
    bool Answer(httplib::Stream& connection, bool isLast);

    std::mutex mutex;
    std::set<socket_t> connections;
    bool stopping = false;
};

// A refused body up to this size is read and dropped, so that the connection lives on. After a larger one it
// closes.
constexpr uint64_t SMALL_BODY = 65536;

// The announced length of a request's body; nothing when the header is no number.
std::optional<uint64_t> BodyLength(const httplib::Request& request);

}  // namespace cloud
