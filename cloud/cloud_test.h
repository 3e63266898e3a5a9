// A service of its own for each test, and a client that has signed in to it.
#pragma once

#include <arpa/inet.h>
#include <gtest/gtest.h>
#include <httplib.h>

#include <fstream>
#include <memory>
#include <nlohmann/json.hpp>
#include <string>

#include "cloud/server.h"
#include "headless/test_folder.h"

namespace cloud {

using Json = nlohmann::json;

// A connection on which a test says what no client library would.
class RawClient {
public:
    // A constructor can't use ASSERT, so a failed connection is reported and the test goes on.
    explicit RawClient(int port) : handle(::socket(AF_INET, SOCK_STREAM, 0)) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_port = htons(static_cast<uint16_t>(port));
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        EXPECT_EQ(connect(handle, reinterpret_cast<sockaddr*>(&address), sizeof address), 0);
    }
    // The other one gets -1, so that only one of the two closes the handle.
    RawClient(RawClient&& other) noexcept : handle(std::exchange(other.handle, -1)) {}
    ~RawClient() {
        if (handle >= 0) close(handle);
    }

    void Say(const std::string& text) const {
        // Without MSG_NOSIGNAL, writing to a connection that the server has closed could end the
        // whole test program.
        EXPECT_EQ(send(handle, text.data(), text.size(), MSG_NOSIGNAL), static_cast<ssize_t>(text.size()));
    }
    // Looks without waiting and leaves the byte for Hear. False may just mean that nothing has
    // come yet.
    bool HasAnswer() const {
        char first;
        return recv(handle, &first, 1, MSG_PEEK | MSG_DONTWAIT) > 0;
    }
    bool HasHungUp() const {
        char first;
        const ssize_t count = recv(handle, &first, 1, MSG_PEEK | MSG_DONTWAIT);
        // Zero means that the server has closed and nothing is left to read; EAGAIN means that the
        // connection is open but quiet. While unread bytes remain, this is false even after the
        // server has closed.
        return count == 0 || (count < 0 && errno != EAGAIN);
    }
    // Waits for the next bytes and returns at most 4096 of them, which may be only part of an
    // answer. It is empty when the connection has closed or failed; the max keeps the -1 of a
    // failure from becoming a huge size.
    std::string Hear() const {
        std::string answer(4096, '\0');
        answer.resize(std::max<ssize_t>(0, recv(handle, answer.data(), answer.size(), 0)));
        return answer;
    }

private:
    int handle;
};

// Each header must bring its own \r\n, because the last one here makes the empty line that ends
// the head. A body is said separately.
inline std::string Post(const std::string& path, const std::string& headers) {
    return "POST " + path + " HTTP/1.1\r\nHost: localhost\r\n" + headers + "\r\n";
}

class CloudTest : public testing::Test {
protected:
    CloudTest() {
        options.data = folder.path / "data";
        options.web = folder.path / "web";
        options.passwordPasses = 1;
        // WriteWebFile creates no folders, so this one must exist.
        std::filesystem::create_directories(options.web);
        Restart();
        SignIn(options.demoEmail, options.demoPassword);
    }

    // Starts a server anew on the same data. The new client has no token, so a test that calls
    // this signs in again before it needs one.
    void Restart() {
        // The old server has to be gone before the new one is built; the assignment alone would
        // have both on the same data for a while.
        server.reset();
        server = std::make_unique<Server>(options);
        port = server->Start();
        client = std::make_unique<httplib::Client>("127.0.0.1", port);
        client->set_keep_alive(true);
        client->set_read_timeout(60);  // a busy machine takes long to check a password
    }

    // Leaves the client's own token as it is, so a test can get a second user's. A refused sign-in
    // makes at() throw.
    std::string TokenOf(const std::string& email, const std::string& password) {
        const auto answer = client->Post(
            "/api/auth/signin",
            httplib::Params{{"email", email}, {"password", password}, {"sessionDuration", "60"}});
        return Json::parse(answer->body).at("signinBody").at("token");
    }
    void SignIn(const std::string& email, const std::string& password) {
        client->set_default_headers({{"token", TokenOf(email, password)}});
    }
    void Register(const std::string& email, const std::string& password) {
        const httplib::Params form{{"email", email},
                                   {"name", "Ana"},
                                   {"lastname", "Ríos"},
                                   {"password", password},
                                   {"client", options.registrationKey}};
        // A failed ASSERT leaves only this method; the calling test runs on.
        ASSERT_EQ(client->Post("/site/v_registerpre.php", form)->status, 200);
    }

    static std::string AddressOf(const Json& asset) {
        return "/api/assets/" + asset.at("_id").get<std::string>();
    }
    // An update that names the version which the client has seen.
    httplib::Result Save(const Json& seen, const std::string& name) {
        // The name goes into the form unencoded, so it can't contain signs such as & or +. Passing
        // an older copy of the asset sends an outdated version.
        return client->Patch(AddressOf(seen),
                             "name=" + name + "&version=" + seen.at("version").get<std::string>(),
                             "application/x-www-form-urlencoded");
    }
    Json CreateAsset(const std::string& type, const std::string& shared = "0") {
        const httplib::Params form{
            {"name", "Salón"}, {"file", "scenefile"}, {"type", type}, {"shared", shared}};
        // The status isn't checked: a refusal in JSON is returned like an asset.
        return Json::parse(client->Post("/api/assets", form)->body);
    }
    int Upload(const Json& record, const std::string& bytes) {
        return client->Post(PathOf(record.at("fileUrl")), bytes, "")->status;
    }
    // Drops the scheme and host, as the client already has its own. An address without /api/
    // throws.
    static std::string PathOf(const std::string& address) { return address.substr(address.find("/api/")); }

    Json Search(const std::string& collection, const std::string& clauses) {
        const auto answer = client->Post("/api/" + collection + "/search", clauses, "application/json");
        // A refusal comes back as its bare status, so a test can compare the result with a number.
        return answer->status == 200 ? Json::parse(answer->body) : Json(answer->status);
    }
    void WriteWebFile(const std::string& name, const std::string& content) {
        std::ofstream(options.web / name) << content;
    }

    // Declared before the server, so it is destroyed after it.
    headless::TestFolder folder;
    Options options;
    std::unique_ptr<Server> server;
    int port = 0;
    std::unique_ptr<httplib::Client> client;
};

}  // namespace cloud
