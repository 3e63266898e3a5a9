/*
 * Serves HTTP/1.1 with coroutines on one network thread and hands slower work to thread pools.
 * Accept starts a Serve for each socket; Serve reads one head after the other and gives each sound
 * one to Attend, which passes the body to the Exchange, has it finished and sends the answer.
 * Connections and turns are handled on the network thread. While a worker uses a request's data,
 * its coroutine is suspended, which is why they need no locks. Stop has the connections end and
 * waits for the thread.
 */
#include "cloud/http_server.h"

#include <poll.h>
#include <sys/resource.h>

#include <algorithm>
#include <boost/asio/post.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/asio/thread_pool.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/core/tcp_stream.hpp>
#include <boost/beast/http/empty_body.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/read.hpp>
#include <chrono>
#include <functional>
#include <set>
#include <sstream>
#include <thread>

#include "cloud/crowd.h"
#include "cloud/turns.h"
#include "engine/time/coroutine.h"

namespace cloud {

namespace {

namespace asio = boost::asio;
namespace beast = boost::beast;
namespace http = beast::http;
using asio::ip::tcp;
using boost::system::error_code;
using std::chrono::seconds;
using std::chrono::steady_clock;

// Whoever sends or takes less than a part within PART_TIME is gone, or wants to keep others waiting.
constexpr size_t PART = 65536;
// HEAD_TIME is for a head as a whole, however slowly its bytes drip in. IDLE_TIME is for the wait
// before its first bytes.
constexpr auto PART_TIME = seconds(30), HEAD_TIME = seconds(15), IDLE_TIME = seconds(60);
// FAREWELL limits how long a closing connection still reads, LAST_ANSWERS how long the end of the
// service waits for answers on their way.
constexpr auto FAREWELL = seconds(2), LAST_ANSWERS = seconds(5);
constexpr uint32_t LONGEST_HEAD = 16384;
constexpr size_t FIRST_READ = 4096, MOST_CONNECTIONS = 5000;
constexpr size_t MOST_MEMORY = 512 << 20;  // for requests and answers on their way
constexpr ptrdiff_t MOST_HEADERS = 100;
// A refused body up to this size is read and dropped, so that the connection lives on. After a larger one it
// closes.
constexpr uint64_t SMALL_BODY = 65536;

// --- Coroutines over Asio ---

// Runs by itself until it returns.
struct Detached {
    // Runs at once within the call that starts it and frees its own frame at the end, so nobody
    // can wait for it directly. Those that others wait for take a Done instead. Calling it goes on
    // with the waiting coroutine, which may even end the connection, so it has to be the last
    // step. What is passed by reference must live until then.
    struct promise_type {
        struct Never {
            bool await_ready() const noexcept { return true; }
            void await_suspend(engine::coroutine_handle<>) const noexcept {}
            void await_resume() const noexcept {}
        };
        Detached get_return_object() { return {}; }
        Never initial_suspend() noexcept { return {}; }
        Never final_suspend() noexcept { return {}; }
        void return_void() {}
        // Nobody is there to catch it, so an exception that leaves a coroutine ends the process.
        void unhandled_exception() { std::terminate(); }
    };
};

using Done = std::function<void(error_code)>;

// Waits for something that start(callback) begins. Answers what went wrong.
class Operation {
public:
    explicit Operation(std::function<void(Done)> start) : start(std::move(start)) {}
    bool await_ready() const { return false; }
    // If the callback comes within start(), isSuspended is still false: nothing is resumed, and
    // returning false lets the coroutine go on. If it comes later, it resumes. The flags have no
    // lock, so it has to come on the same thread; Work() posts back to the network's thread for
    // this.
    bool await_suspend(engine::coroutine_handle<> waiting) {
        start([this, waiting](error_code error) {
            failure = error;
            isDone = true;
            if (isSuspended) waiting.resume();
        });
        return isSuspended = !isDone;  // it may have ended within the call
    }
    error_code await_resume() const { return failure; }

private:
    std::function<void(Done)> start;
    error_code failure;
    bool isDone = false, isSuspended = false;
};

// --- Requests and answers as text ---

using Parser = http::request_parser<http::empty_body>;

std::string AddressOf(const tcp::socket& socket) {
    error_code unknown;
    return socket.remote_endpoint(unknown).address().to_string();
}

std::string ReceiverOf(const tcp::socket& socket) {
    error_code unknown;
    tcp::endpoint own = socket.local_endpoint(unknown);
    if (own.address().is_v6() && own.address().to_v6().is_v4_mapped())
        own.address(asio::ip::make_address_v4(asio::ip::v4_mapped, own.address().to_v6()));
    std::ostringstream text;
    own.address().is_loopback() ? text << "localhost:" << own.port() : text << own;
    return text.str();
}

HttpRequest RequestOf(const Parser& parser, const tcp::socket& socket) {
    HttpRequest request;
    request.method = std::string(parser.get().method_string());
    request.target = std::string(parser.get().target());
    for (const auto& header : parser.get()) {
        request.headers.emplace_back(std::string(header.name_string()), std::string(header.value()));
    }
    request.sender = AddressOf(socket);
    request.receiver = ReceiverOf(socket);
    // Without a length there is no body. ProblemOf has refused the other way to announce one.
    request.bodySize = parser.content_length().value_or(0);
    return request;
}

// Tells what a client wrote wrongly, which gets an answer, from a connection that failed, which
// gets none. Two errors of the parser's category only mean that the client went away, between
// requests or within a head.
bool IsUnsound(error_code failure) {
    static const auto& about = http::make_error_code(http::error::bad_method).category();
    return failure.category() == about && failure != http::error::end_of_stream &&
           failure != http::error::partial_message;
}

// The status of the refusal; 0 when the head is sound.
int ProblemOf(const Parser& parser, error_code failure) {
    // Has to come before the next line, which would make it a plain 400.
    if (failure == http::error::header_limit) return 431;
    if (failure) return 400;
    const auto& headers = parser.get();
    if (std::distance(headers.begin(), headers.end()) > MOST_HEADERS) return 431;
    // Only an announced length tells whether a body arrived as a whole.
    return headers.count(http::field::transfer_encoding) > 0 ? 411 : 0;
}

std::string HeadOf(const HttpAnswer& answer, bool ends) {
    const auto reason = http::obsolete_reason(http::int_to_status(answer.status));
    std::string head = "HTTP/1.1 " + std::to_string(answer.status) + ' ' + std::string(reason) + "\r\n";
    for (const auto& [name, value] : answer.headers) head += name + ": " + value + "\r\n";
    // An answer to HEAD gives the length too, though Send leaves out the body. A 204 may not have
    // the header.
    if (answer.status != 204) head += "Content-Length: " + std::to_string(answer.BodySize()) + "\r\n";
    if (ends) head += "Connection: close\r\n";
    return head + "\r\n";
}

// Every connection takes one of the process's file handles, and a file that is sent another.
size_t ConnectionLimit() {
    rlimit handles{};
    getrlimit(RLIMIT_NOFILE, &handles);
    handles.rlim_cur = handles.rlim_max;
    setrlimit(RLIMIT_NOFILE, &handles);
    // A limit of 1024 handles allows 512 connections; one of 65536 would allow 32768, so
    // MOST_CONNECTIONS applies.
    return std::min<rlim_t>(MOST_CONNECTIONS, handles.rlim_cur / 2);
}

// Also when something is left to read, which would hide the end behind it.
bool HasHungUp(tcp::socket& socket) {
    // Asks without waiting. A client that has merely closed its sending side counts as gone too.
    pollfd end{socket.native_handle(), POLLRDHUP, 0};
    return !socket.is_open() || poll(&end, 1, 0) > 0;
}

// Lives in the frame of Serve. The stream has to be declared before the guest, which takes the
// address from it and gives the crowd a way to close it. After that, the pending read or write
// fails and Serve comes to its end.
struct Connection {
    Connection(tcp::socket socket, Crowd& crowd)
        : stream(std::move(socket)), guest(crowd, AddressOf(stream.socket()), [this] { stream.close(); }) {}

    // The time holds for this read. The buffer takes at most LONGEST_HEAD + PART bytes and
    // prepare() throws beyond that, so callers read only when it is empty.
    Operation Read(size_t most, steady_clock::duration time) {
        stream.expires_after(time);
        return Operation([this, most](Done done) {
            stream.async_read_some(received.prepare(most), [this, done](error_code failure, size_t count) {
                received.commit(count);
                guest.IsHeard();
                done(failure);
            });
        });
    }
    // Stops behind the head, as the parser knows no body. What has come after it stays in the
    // buffer for Attend.
    Operation ReadHead(Parser& parser) {
        parser.header_limit(LONGEST_HEAD);
        parser.body_limit(UINT64_MAX);  // the endpoint decides
        stream.expires_after(HEAD_TIME);
        return Operation([this, &parser](Done done) {
            http::async_read_header(stream, received, parser,
                                    [done](error_code failure, size_t) { done(failure); });
        });
    }
    // Takes all that the system has ready, as far as the buffer has room, without waiting. An
    // error or the end counts as nothing here; the next Read meets it.
    void ReadWhatIsThere() {
        const auto room = received.prepare(received.max_size() - received.size());
        const ssize_t count = recv(stream.socket().native_handle(), room.data(), room.size(), MSG_DONTWAIT);
        received.commit(std::max<ssize_t>(count, 0));
    }
    // The bytes stay with the caller.
    Operation Write(const std::string& bytes) {
        stream.expires_after(PART_TIME);
        return Operation([this, &bytes](Done done) {
            asio::async_write(stream, asio::buffer(bytes), [this, done](error_code failure, size_t) {
                guest.IsHeard();
                done(failure);
            });
        });
    }

    // What has arrived of a body that misses `left` bytes.
    std::string_view Arrived(uint64_t left) const {
        const auto bytes = received.data();
        return {static_cast<const char*>(bytes.data()), std::min<size_t>(bytes.size(), left)};
    }
    // Leaves alone what lies behind the body: with 10 bytes missing and 25 in the buffer, 15 stay
    // for the next request.
    void Drop(uint64_t& left) {
        const size_t count = Arrived(left).size();
        received.consume(count);
        left -= count;
    }

    beast::tcp_stream stream;
    beast::flat_buffer received{LONGEST_HEAD + PART};
    Crowd::Guest guest;
    bool isIdle = true;
    bool ends = false;  // with the present request
};

// Keeps references, so the asker has to live until the turn has come. Each turn has to be given
// back with EndTurn and the same asker.
Operation TurnOf(const Asker& asker, Turns& turns, Connection& connection) {
    return Operation([&](Done begin) {
        turns.Wait(
            asker, [begin] { begin({}); }, [&connection] { return HasHungUp(connection.stream.socket()); });
    });
}

// The turns and the threads are equal in number, so that the order is settled by Turns and not by
// the queue of the pool.
struct Workshop {
    explicit Workshop(unsigned places, Turns::Order order = Turns::Order::FirstCome)
        : turns(places, order), workers(places) {}
    Turns turns;
    asio::thread_pool workers;
};

}  // namespace

struct HttpServer::Network {
    explicit Network(Receptionist receptionist) : receptionist(std::move(receptionist)) {}

    int Listen(const std::string& host, int port);
    Detached Accept();
    Detached Serve(tcp::socket socket);
    Detached Attend(Connection& connection, const Parser& parser, Done done);
    Detached Send(Connection& connection, const HttpAnswer& answer, bool hasBody, Done done);
    Detached DropBody(Connection& connection, uint64_t left, Done done);
    Detached ReceiveInTurn(Connection& connection, Exchange& exchange, uint64_t& left, bool& isWanted,
                           Done done);
    Detached FinishInTurn(Connection& connection, Exchange& exchange, Done done);
    void EndTurn(const Asker& asker, Turns& turns);
    Operation Work(asio::thread_pool& pool, std::function<void()> task);
    Workshop& WorkshopFor(Pace pace);
    void EndAll();

    Receptionist receptionist;
    asio::io_context context{1};
    tcp::acceptor acceptor{context};
    asio::steady_timer timer{context};
    std::set<Connection*> connections;
    Crowd crowd{{ConnectionLimit(), MOST_MEMORY}};
    bool isStopping = false;
    // Has to be declared before the pools that use it. At least 2, as the system may answer 0 and
    // half of it must still be a worker. With 8 cores there are 8 general workers, 4 quick ones, 2
    // for lists, 4 for drawings and 2 for passwords.
    const unsigned cores = std::max(2u, std::thread::hardware_concurrency());
    asio::thread_pool workers{std::max(4u, cores)};  // for what takes no time to speak of
    Turns receiving{4};
    Workshop quick{std::max(4u, cores / 2)}, large{1}, lists{(cores + 3) / 4}, drawings{cores / 2},
        passwords{(cores + 3) / 4, Turns::Order::Chance};
    std::thread thread;
};

// Answers the port, or 0 when it cannot listen there. Asked for port 0, the system chooses one, so
// the answer is read from the socket. Only the first address that the host resolves to is used.
int HttpServer::Network::Listen(const std::string& host, int port) {
    error_code failure;
    const auto addresses = tcp::resolver(context).resolve(host, std::to_string(port), failure);
    if (failure) return 0;
    const tcp::endpoint address = *addresses.begin();
    acceptor.open(address.protocol(), failure);
    // Lets the service start again while old connections to the port are still winding up.
    acceptor.set_option(tcp::acceptor::reuse_address(true), failure);
    if (acceptor.bind(address, failure) == asio::error::access_denied) {
        throw std::runtime_error("Only root may use port " + std::to_string(port) +
                                 " here. Choose another with --port.");
    }
    if (failure) return 0;
    if (acceptor.listen(tcp::acceptor::max_listen_connections, failure)) return 0;
    return acceptor.local_endpoint().port();
}

Detached HttpServer::Network::Accept() {
    while (!isStopping) {
        tcp::socket socket(context);
        const error_code failure = co_await Operation(
            [&](Done done) { acceptor.async_accept(socket, [done](error_code error) { done(error); }); });
        if (!failure) {
            Serve(std::move(socket));
        } else if (!isStopping) {  // the process has no file handle left
            // Without the pause the loop would spin, as the next accept would fail at once for the
            // same reason.
            crowd.MakeRoom(&Share::connections);
            timer.expires_after(std::chrono::milliseconds(20));
            co_await Operation(
                [&](Done done) { timer.async_wait([done](error_code error) { done(error); }); });
        }
    }
}

// The life of a connection.
Detached HttpServer::Network::Serve(tcp::socket socket) {
    Connection connection(std::move(socket), crowd);
    connections.insert(&connection);
    error_code failure;
    connection.stream.socket().set_option(tcp::no_delay(true), failure);

    while (!failure && !connection.ends) {
        connection.guest.SetAsking(false);
        // Something may be there already if the client sent requests back to back; then there is
        // no wait. Otherwise the buffer gives its memory back, and isIdle tells EndAll that no
        // answer is lost by closing.
        if (connection.received.size() == 0) {
            connection.received.shrink_to_fit();
            connection.isIdle = true;
            failure = co_await connection.Read(FIRST_READ, IDLE_TIME);
            connection.isIdle = false;
            if (failure) break;
        }
        Parser parser;
        failure = co_await connection.ReadHead(parser);
        // A failed connection gives 0 without an answer, and the loop ends by the failure.
        // Anything else goes to ProblemOf, where a sound head gives 0 too.
        if (const int problem = failure && !IsUnsound(failure) ? 0 : ProblemOf(parser, failure)) {
            connection.ends = true;
            const HttpAnswer refusal{problem, {}, "", nullptr};
            co_await Operation([&](Done done) { Send(connection, refusal, true, done); });
            // After a refused head nobody knows where the body ends, so everything is dropped
            // until the client stops or FAREWELL is over.
            failure = co_await Operation([&](Done done) { DropBody(connection, UINT64_MAX, done); });
        } else if (!failure) {
            connection.ends = !parser.keep_alive();
            failure = co_await Operation([&](Done done) { Attend(connection, parser, done); });
        }
    }
    // Before the connection goes with this frame, as EndAll follows these pointers. The last one
    // to leave cancels the timer, or the network's thread would wait for the rest of LAST_ANSWERS.
    connections.erase(&connection);
    if (isStopping && connections.empty()) timer.cancel();
}

// Takes one request's body, has it dealt with and answers.
Detached HttpServer::Network::Attend(Connection& connection, const Parser& parser, Done done) {
    connection.guest.SetAsking(true);
    const std::unique_ptr<Exchange> exchange = receptionist(RequestOf(parser, connection.stream.socket()));
    const bool waitsForWord = !exchange->request.Header("Expect").empty();
    uint64_t left = exchange->request.bodySize;
    bool isWanted = false;
    error_code failure;
    co_await Work(workers, [&] { isWanted = exchange->Accept(); });
    if (isWanted && waitsForWord) {
        static const std::string GO_ON = "HTTP/1.1 100 Continue\r\n\r\n";
        failure = co_await connection.Write(GO_ON);
    }
    // The time is for a whole part, not for each read, so single bytes now and then don't keep a
    // request alive. Only the waiting for the client is taken off, not that for a turn. With
    // 150000 bytes to come, due is 84464: once no more than that is left, the time starts anew and
    // due becomes 18928, then 0.
    steady_clock::duration patience = PART_TIME;
    uint64_t due = left - std::min<uint64_t>(left, PART);  // what may be left when it has ended
    while (isWanted && left > 0 && !failure) {
        if (connection.received.size() == 0) {
            const auto begin = steady_clock::now();
            failure = co_await connection.Read(FIRST_READ, patience);
            patience -= steady_clock::now() - begin;
        }
        if (failure) break;
        co_await Operation(
            [&](Done received) { ReceiveInTurn(connection, *exchange, left, isWanted, received); });
        connection.guest.Hold(exchange->Size());
        if (left <= due) {
            patience = PART_TIME;
            due = left - std::min<uint64_t>(left, PART);
        }
    }
    if (failure) co_return done(failure);  // what arrived in part changes nothing

    if (isWanted) {
        failure = co_await Operation([&](Done finished) { FinishInTurn(connection, *exchange, finished); });
        if (failure) co_return done(failure);
        connection.guest.Hold(exchange->Size());
    }
    // Decided before Send, whose head announces the end. A refused body of 50000 bytes is dropped
    // and the connection goes on; with 70000 it closes. A client that waited for the word may send
    // the body or not, so what comes next couldn't be told apart.
    if (left > SMALL_BODY || (left > 0 && waitsForWord)) connection.ends = true;
    failure = co_await Operation(
        [&](Done sent) { Send(connection, exchange->answer, exchange->request.method != "HEAD", sent); });
    if (!failure && left > 0) {
        failure = co_await Operation([&](Done dropped) { DropBody(connection, left, dropped); });
    }
    connection.guest.Hold(0);
    done(failure);
}

// Takes in what has arrived of a body. Anybody may send as much at once as they like: others don't wait
// behind it.
Detached HttpServer::Network::ReceiveInTurn(Connection& connection, Exchange& exchange, uint64_t& left,
                                            bool& isWanted, Done done) {
    const Asker sender = exchange.GetSender();
    co_await TurnOf(sender, receiving, connection);
    // Only now, so that what came during the wait is taken in the same turn.
    connection.ReadWhatIsThere();
    co_await Work(workers, [&] { isWanted = exchange.Receive(connection.Arrived(left)); });
    // Not before the worker is done: it reads straight from this buffer.
    connection.Drop(left);
    EndTurn(sender, receiving);
    done({});
}

// The same for what is done with it.
Detached HttpServer::Network::FinishInTurn(Connection& connection, Exchange& exchange, Done done) {
    Workshop& workshop = WorkshopFor(exchange.GetPace());
    Asker asker;
    // By a worker, unlike GetSender() and GetPace(), which run on the network's thread and hold up
    // everybody while they do.
    co_await Work(workers, [&] { asker = exchange.GetAsker(); });
    co_await TurnOf(asker, workshop.turns, connection);
    error_code failure;
    // The client may have left during the wait. The failure makes Attend return without an answer.
    if (exchange.GetPace() != Pace::Quick && HasHungUp(connection.stream.socket())) {
        failure = make_error_code(asio::error::connection_aborted);
    } else {
        co_await Work(workshop.workers, [&] { exchange.Finish(); });
    }
    EndTurn(asker, workshop.turns);
    done(failure);
}

Workshop& HttpServer::Network::WorkshopFor(Pace pace) {
    switch (pace) {
        case Pace::Large:
            return large;
        case Pace::List:
            return lists;
        case Pace::Drawing:
            return drawings;
        case Pace::Password:
            return passwords;
        default:
            return quick;
    }
}

// Sends the head together with the first part, and alone when there is no body, hence the loop
// that runs at least once. A text of 100000 bytes goes as 65536 and 34464. The file keeps its own
// position, while `sent` counts for the text and for the end.
Detached HttpServer::Network::Send(Connection& connection, const HttpAnswer& answer, bool hasBody,
                                   Done done) {
    std::string part = HeadOf(answer, connection.ends || isStopping);
    const uint64_t size = hasBody ? answer.BodySize() : 0;
    error_code failure;
    uint64_t sent = 0;
    do {
        bool isWhole = true;
        if (answer.file && sent < size) {
            co_await Work(workers, [&] { isWhole = answer.file->Read(part, PART); });
        } else if (sent < size) {
            part.append(answer.text, sent, PART);
        }
        sent += PART;
        // The head has promised a length that a file grown shorter can't fill. Only a broken
        // connection tells the client so.
        failure =
            isWhole ? co_await connection.Write(part) : make_error_code(asio::error::connection_aborted);
        part.clear();
    } while (sent < size && !failure);
    done(failure);
}

// A connection that closed while the client still sends would take the answer with it.
Detached HttpServer::Network::DropBody(Connection& connection, uint64_t left, Done done) {
    error_code failure;
    if (connection.ends) connection.stream.socket().shutdown(tcp::socket::shutdown_send, failure);
    // For the whole of it, however often something arrives; each read has FAREWELL besides.
    const auto latest = steady_clock::now() + (connection.ends ? FAREWELL : PART_TIME);
    connection.Drop(left);
    while (left > 0 && !failure && steady_clock::now() < latest) {
        failure = co_await connection.Read(PART, FAREWELL);
        connection.Drop(left);
    }
    // The rest of the body would be taken for the next request.
    if (left > 0) connection.ends = true;
    done(failure);
}

// Whoever is next goes on by themselves, not within what ends here.
void HttpServer::Network::EndTurn(const Asker& asker, Turns& turns) {
    asio::post(context, [asker, &turns] { turns.End(asker); });
}

// Has a worker do something and comes back to the network's thread.
Operation HttpServer::Network::Work(asio::thread_pool& pool, std::function<void()> task) {
    return Operation([this, &pool, task = std::move(task)](Done done) {
        // The task stays in the Operation, which lives until the coroutine goes on, so a reference
        // will do. The guard keeps the context running while a worker is busy and the network has
        // nothing else to wait for.
        asio::post(pool, [this, &task, done, busy = asio::make_work_guard(context)] {
            task();
            asio::post(context, [done] { done({}); });
        });
    });
}

// Closing the acceptor ends Accept. Idle connections close at once; the others can receive no more
// but still send their answer, and are closed after LAST_ANSWERS. When nothing is left to wait
// for, the context's run() returns and Stop can join the thread.
void HttpServer::Network::EndAll() {
    isStopping = true;
    error_code ignored;
    acceptor.close(ignored);
    // Closing only queues the callbacks, so no Serve removes itself from the set during the loop.
    for (Connection* connection : connections) {
        connection->ends = true;
        if (connection->isIdle) {
            connection->stream.close();
        } else {
            connection->stream.socket().shutdown(tcp::socket::shutdown_receive, ignored);
        }
    }
    if (connections.empty()) return;
    timer.expires_after(LAST_ANSWERS);
    timer.async_wait([this](error_code cancelled) {
        if (cancelled) return;
        for (Connection* connection : connections) connection->stream.close();
    });
}

HttpServer::HttpServer(Receptionist receptionist)
    : network(std::make_unique<Network>(std::move(receptionist))) {}

HttpServer::~HttpServer() {
    Stop();
}

int HttpServer::Start(const std::string& host, int port) {
    port = network->Listen(host, port);
    if (port == 0) return 0;
    // Runs here up to its first wait, before the thread exists, so the two don't meet.
    network->Accept();
    network->thread = std::thread([this] { network->context.run(); });
    return port;
}

// Does nothing when the service never started or has stopped already, so the destructor may call
// it again. It waits for the network's thread and can't be called from there.
void HttpServer::Stop() {
    if (!network->thread.joinable()) return;
    asio::post(network->context, [this] { network->EndAll(); });
    network->thread.join();
}

}  // namespace cloud
