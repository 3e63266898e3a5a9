/*
 * Serves HTTP connections with a request loop that counts the bytes it hands to httplib. Each
 * connection occupies one pool thread in process_and_close_socket(), which alternates between
 * waiting for a request and Answer(). Answer() compares the count with the announced end of the
 * body, and then goes on, skips the rest or says farewell. The open sockets and the stopping flag
 * are shared by these threads and Stop(), under one mutex.
 */
#include "cloud/listener.h"

#include <netinet/in.h>
#include <netinet/tcp.h>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include <chrono>

#include "cloud/number.h"

namespace cloud {

namespace {

constexpr int IDLE_TIMEOUT = 15;  // seconds
// Seconds that a single wait inside a request may take, not the whole transfer.
constexpr int TRANSFER_TIMEOUT = 10;
constexpr auto FAREWELL = std::chrono::seconds(2);
constexpr size_t REQUESTS_PER_CONNECTION = 1000;
constexpr size_t THREADS = 48;  // browsers keep six connections each

// Also true when the other side has hung up, because poll() reports that as an event; the recv()
// that follows then returns 0. A timeout and a failed poll() both give false.
bool WaitFor(socket_t socket, short what, int seconds) {
    pollfd waiting{socket, what, 0};
    return poll(&waiting, 1, seconds * 1000) > 0;
}

class Connection : public httplib::Stream {
public:
    explicit Connection(socket_t handle) : handle(handle) {}

    // The buffer is asked first: a client may send its next request together with the last one,
    // and poll() knows nothing of bytes already taken from the socket.
    bool WaitForRequest() const { return HasBuffered() || WaitFor(handle, POLLIN, IDLE_TIMEOUT); }
    uint64_t Consumed() const { return consumed; }

    // Never takes more than count, so a following request stays in the buffer. With 10000 bytes
    // buffered it reads 4096, 4096 and 1808.
    bool Skip(uint64_t count) {
        std::array<char, 4096> ignored;
        while (count > 0) {
            const ssize_t skipped = read(ignored.data(), std::min<uint64_t>(count, ignored.size()));
            if (skipped <= 0) return false;
            count -= static_cast<uint64_t>(skipped);
        }
        return true;
    }

    // The client is told that nothing more will be read, and gets the time to notice before the connection
    // goes.
    void SayFarewell() {
        // Closing with unread bytes can make TCP reset the connection and lose the response on its
        // way. So what still arrives is thrown away until the client closes, a second passes in
        // silence or FAREWELL is over. This overwrites the buffer, so nothing may be read
        // afterwards.
        shutdown(handle, SHUT_WR);
        const auto latest = std::chrono::steady_clock::now() + FAREWELL;
        while (std::chrono::steady_clock::now() < latest && WaitFor(handle, POLLIN, 1)) {
            if (recv(handle, buffer.data(), buffer.size(), 0) <= 0) return;
        }
    }

    bool is_readable() const override { return HasBuffered() || WaitFor(handle, POLLIN, TRANSFER_TIMEOUT); }
    bool is_writable() const override { return WaitFor(handle, POLLOUT, TRANSFER_TIMEOUT); }

    // Receives only when the buffer is empty, and may return less than size. 0 means that the
    // client has closed, -1 a timeout or an error. Only bytes handed out count as consumed, not
    // those still waiting in the buffer.
    ssize_t read(char* data, size_t size) override {
        if (!HasBuffered()) {
            if (!is_readable()) return -1;
            const ssize_t received = recv(handle, buffer.data(), buffer.size(), 0);
            if (received <= 0) return received;
            position = 0;
            end = static_cast<size_t>(received);
        }
        const size_t count = std::min(size, end - position);
        std::copy_n(buffer.data() + position, count, data);
        position += count;
        consumed += count;
        return static_cast<ssize_t>(count);
    }

    ssize_t write(const char* data, size_t size) override {
        // MSG_NOSIGNAL turns writing to a closed connection into an error instead of a signal.
        // Fewer bytes than size may be sent; the result tells how many.
        return is_writable() ? send(handle, data, size, MSG_NOSIGNAL) : -1;
    }

    void get_remote_ip_and_port(std::string&, int&) const override {}
    void get_local_ip_and_port(std::string&, int&) const override {}
    socket_t socket() const override { return handle; }

private:
    bool HasBuffered() const { return position < end; }

    socket_t handle;
    std::array<char, 65536> buffer;
    size_t position = 0, end = 0;
    uint64_t consumed = 0;
};

}  // namespace

std::optional<uint64_t> BodyLength(const httplib::Request& request) {
    if (!request.has_header("Content-Length")) return 0;
    return ParseNumber(request.get_header_value("Content-Length"));
}

Listener::Listener() {
    // Our own loop uses the same two constants, so that httplib's idea of a connection's life
    // agrees with it.
    set_keep_alive_timeout(IDLE_TIMEOUT);
    set_keep_alive_max_count(REQUESTS_PER_CONNECTION);
    new_task_queue = [] { return new httplib::ThreadPool(THREADS); };
    // Without this a second service could share the port, and each would get half of the requests.
    set_socket_options([](socket_t socket) {
        // Lets a restarted service bind while old connections linger in TIME_WAIT.
        const int yes = 1;
        setsockopt(socket, SOL_SOCKET, SO_REUSEADDR, &yes, sizeof yes);
    });
}

void Listener::Stop() {
    {
        // Flag and shutdowns belong under one lock: a connection is either in the set and shut
        // down here, or comes later and is turned away by Enter(). Only reading ends, so waiting
        // threads wake up and responses can still be written.
        const std::lock_guard lock(mutex);
        stopping = true;
        for (const socket_t connection : connections) shutdown(connection, SHUT_RD);
    }
    stop();
}

bool Listener::Enter(socket_t socket) {
    const std::lock_guard lock(mutex);
    if (!stopping) connections.insert(socket);
    return !stopping;
}

// False when the connection can't serve another request.
bool Listener::Answer(httplib::Stream& stream, bool isLast) {
    auto& connection = static_cast<Connection&>(stream);
    bool ends = false;
    uint64_t bodyEnd = UINT64_MAX;  // unknown until the request's head was understood
    const bool answered = process_request(connection, isLast, ends, [&](httplib::Request& request) {
        request.ranges.clear();  // always the whole file
        if (request.has_header("Transfer-Encoding")) {
            request.set_header("Connection", "close");  // where such a body ends can't be told from here
            return;
        }
        // Without a length httplib would wait for the end of the connection.
        if (!request.has_header("Content-Length")) request.set_header("Content-Length", "0");
        // Runs after the head was read and before the body is. With 300 bytes consumed and a
        // length of 200000, the body ends at 200300; if it was refused unread, 200000 bytes
        // remain, more than SMALL_BODY, and the connection closes. An unknown end has the same
        // effect.
        if (const auto length = BodyLength(request)) bodyEnd = connection.Consumed() + *length;
    });
    if (!answered) return false;
    if (bodyEnd - connection.Consumed() > SMALL_BODY) {
        connection.SayFarewell();
        return false;
    }
    return connection.Skip(bodyEnd - connection.Consumed()) && !ends;
}

bool Listener::process_and_close_socket(socket_t socket) {
    if (!Enter(socket)) {
        close(socket);
        return false;
    }
    const int yes = 1;
    setsockopt(socket, IPPROTO_TCP, TCP_NODELAY, &yes, sizeof yes);

    Connection connection(socket);
    // The last request is announced as such, so that httplib can tell the client that the
    // connection ends.
    size_t left = REQUESTS_PER_CONNECTION;
    while (left > 0 && connection.WaitForRequest() && Answer(connection, left == 1)) --left;

    // Erased before it is closed, and both under the lock: the system may give the number to a new
    // connection at once, which Stop() and Enter() must not mix up with this one.
    const std::lock_guard lock(mutex);
    connections.erase(socket);
    close(socket);
    return true;
}

}  // namespace cloud
