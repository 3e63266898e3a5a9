/*
 * Tests the network, storage and device that an application gets without a screen, against real
 * things: a local HTTP server, files in a test folder and a child process that is killed. Answers
 * of the network and the device arrive through callbacks that run in a later frame, so the tests
 * send first, then run frames, then check. The storage tests open the same folder a second time,
 * so that only what is on disk can pass.
 */
#include <gtest/gtest.h>
#include <httplib.h>
#include <sys/stat.h>
#include <sys/wait.h>

#include <csignal>
#include <fstream>
#include <thread>

#include "engine/io/files.h"
#include "engine/io/http.h"
#include "headless/application.h"

namespace headless {

using engine::Bytes;
using engine::Files;
using engine::Folder;
using engine::Http;
using engine::HttpAnswer;
using engine::HttpRequest;
using Outcome = engine::HttpAnswer::Outcome;

// Copies the bytes as they are, so an "ñ" in UTF-8 becomes two.
static Bytes ToBytes(std::string_view text) {
    return {text.begin(), text.end()};
}
static std::string ToText(const Bytes& bytes) {
    return {bytes.begin(), bytes.end()};
}

// Runs a server on a thread and a free port of its own for each test, and makes it the
// application's home, so that addresses such as "/echo" lead there.
class NetworkTest : public testing::Test {
protected:
    NetworkTest() {
        server.Get("/missing",
                   [](const httplib::Request&, httplib::Response& response) { response.status = 404; });
        // Sends back what arrived: the token as a header, then the content type and the body with
        // a bar between. A request without a type gives a body that starts with the bar.
        server.Patch("/echo", [](const httplib::Request& request, httplib::Response& response) {
            response.set_header("Token", request.get_header_value("token"));
            response.set_content(request.get_header_value("Content-Type") + "|" + request.body, "text/plain");
        });
        // Keeps the request open without sending anything until the fixture is torn down.
        server.Get("/silent", [this](const httplib::Request&, httplib::Response&) {
            while (!ended) std::this_thread::sleep_for(std::chrono::milliseconds(10));
        });
        // Longer than the time-out as a whole, but never silent for so long.
        Stream("/slow", 50, 50, std::chrono::milliseconds(25));
        // A million bytes at 10 ms each take almost three hours, so in practice only a cancel ends
        // this one.
        Stream("/lasting", 1'000'000, 1'000'000, std::chrono::milliseconds(10));
        // Breaks off after 10 of the 1000 bytes it has announced.
        Stream("/truncated", 1000, 10, {});
        // Announces 2 GiB. The size_t matters, as 2 << 30 doesn't fit into an int of 32 bits.
        Stream("/endless", size_t(2) << 30, 10, {});
        // Bound before the thread starts, so that the port is known when the home address is put
        // together.
        port = server.bind_to_any_port("127.0.0.1");
        thread = std::thread([this] { server.listen_after_bind(); });
        application.network.home = "http://127.0.0.1:" + std::to_string(port);
    }
    ~NetworkTest() override {
        // Comes first: the handler of "/silent" leaves its loop only when this is set, and the
        // join below would wait for it.
        ended = true;
        server.stop();
        thread.join();
    }

    // Announces more bytes than it sends, or sends them one by one.
    void Stream(const char* path, size_t announced, size_t sent, std::chrono::milliseconds pause) {
        // The server calls the provider again for each further byte. Returning false, once the
        // offset has reached the number to send, breaks the connection off. The values are
        // captured as copies, since the handlers run after this method has returned.
        server.Get(path, [=](const httplib::Request&, httplib::Response& response) {
            response.set_content_provider(announced, "application/octet-stream",
                                          [=](size_t offset, size_t, httplib::DataSink& sink) {
                                              std::this_thread::sleep_for(pause);
                                              return offset < sent && sink.write("x", 1);
                                          });
        });
    }

    // Sends a request and runs frames until its answer is there. The callback writes into a local
    // variable, so this mustn't return before it has been called.
    HttpAnswer Ask(HttpRequest request) {
        std::optional<HttpAnswer> answer;
        Http::Send(std::move(request), [&](const HttpAnswer& given) { answer = given; });
        EXPECT_FALSE(answer) << "answers belong into a later frame";
        while (!answer) application.Frames();
        return *answer;
    }

    Application application;
    httplib::Server server;
    // Atomic, as the test's thread sets it while a thread of the server reads it.
    std::atomic<bool> ended = false;
    int port = 0;
    std::thread thread;
};

TEST_F(NetworkTest, SendsWhatItIsGivenAndNothingElse) {
    HttpRequest request = Http::Raw("PATCH", "/echo", ToBytes("ñ"));
    request.headers = {{"token", "abc"}};
    const HttpAnswer answer = Ask(request);
    EXPECT_EQ(answer.outcome, Outcome::Answered);
    EXPECT_EQ(answer.status, 200);
    // Nothing stands before the bar: a raw request must not be given a content type that nobody
    // asked for.
    EXPECT_EQ(ToText(answer.body), "|ñ");
    EXPECT_NE(std::find(answer.headers.begin(), answer.headers.end(),
                        std::pair<std::string, std::string>("Token", "abc")),
              answer.headers.end());
    EXPECT_EQ(ToText(Ask(Http::Form("PATCH", "/echo", {{"a", "b c"}})).body),
              "application/x-www-form-urlencoded|a=b%20c");
}

TEST_F(NetworkTest, TellsFailuresApart) {
    // With waiting frames only minutes of silence count as too late, and the time-out of one
    // second below would have no effect.
    application.network.frameWaits = false;
    const auto get = [&](const std::string& url) {
        HttpRequest request = Http::Get(url);
        request.timeout = 1;
        return Ask(request);
    };
    // An error status is still an answer, unlike the failures below.
    EXPECT_EQ(get("/missing").status, 404);
    EXPECT_EQ(get("/silent").outcome, Outcome::TimedOut);
    // A body that is cut short is not passed off as an answer.
    EXPECT_EQ(get("/truncated").outcome, Outcome::NoConnection);
    EXPECT_EQ(get("http://127.0.0.1:1/").outcome, Outcome::NoConnection);
    EXPECT_EQ(get("file:///etc/passwd").outcome, Outcome::NoConnection);
    // 50 bytes at 25 ms take at least 1.25 s, more than the time-out of 1 s. All of them arrive,
    // because the time-out is about silence and not about the whole length.
    EXPECT_EQ(get("/slow").body.size(), 50u);
}

TEST_F(NetworkTest, RefusesAnswersThatWouldFillTheMemory) {
    const HttpAnswer answer = Ask(Http::Get("/endless"));
    EXPECT_EQ(answer.outcome, Outcome::NoConnection);
    // Not even the few bytes that were sent may be handed on.
    EXPECT_TRUE(answer.body.empty());
}

TEST_F(NetworkTest, TellsProgressAndCanBeCancelled) {
    // A frame that waits for running requests would be stuck for as long as "/lasting" sends.
    application.network.frameWaits = false;
    std::vector<float> progress;
    std::optional<Outcome> outcome;
    const auto number = Http::Send(
        Http::Get("/lasting"), [&](const HttpAnswer& answer) { outcome = answer.outcome; },
        [&](float share, const engine::Bytes&) {
            progress.push_back(share);
            // The server sends a byte about every 10 ms, so more of them come in while this
            // callback is still busy.
            std::this_thread::sleep_for(std::chrono::milliseconds(20));
        });
    while (progress.size() < 3 && !outcome) application.Frames();
    // Cancelling doesn't drop the callback: it is still called, in a frame, with an outcome of its
    // own.
    application.network.Cancel(number);
    while (!outcome) application.Frames();
    EXPECT_EQ(outcome, Outcome::Cancelled);
    // Stops the test here if there are fewer, since the lines below read the first and the third.
    ASSERT_GE(progress.size(), 3u);
    EXPECT_TRUE(std::is_sorted(progress.begin(), progress.end()));
    EXPECT_TRUE(progress[0] > 0 && progress[2] < 1);
}

TEST_F(NetworkTest, CanBeCancelledAtAnyMoment) {
    // By default this signal ends the process, so writing to a connection that has just been
    // closed would show as a crash. The former handler is put back at the end.
    const auto ignored = std::signal(SIGPIPE, SIG_DFL);  // the test's own server ignores it
    application.network.frameWaits = false;
    for (int i = 0; i < 1000; ++i) {
        bool hasEnded = false;
        const auto number = Http::Send(Http::Raw("PATCH", "/echo", ToBytes("x")),
                                       [&](const HttpAnswer&) { hasEnded = true; });
        // The cancel comes 0 to 499 microseconds after the request, each wait twice in 1000
        // rounds, to hit the different stages of a transfer. The loop below ends only if the
        // callback comes in each case.
        std::this_thread::sleep_for(std::chrono::microseconds(i % 500));
        application.network.Cancel(number);
        while (!hasEnded) application.Frames();
    }
    std::signal(SIGPIPE, ignored);
}

TEST(StorageTest, KeepsWhatIsPersistent) {
    const TestFolder folder;
    {
        // Gone at the end of the block, so the second application can know only what the folder
        // has kept.
        const Application application({}, folder.path);
        EXPECT_TRUE(Files::WriteText(Folder::Persistent, "projects/a", "flat"));
        EXPECT_TRUE(Files::WriteText(Folder::Persistent, "b", "old"));
        EXPECT_TRUE(Files::WriteText(Folder::Persistent, "b", "new"));
        EXPECT_TRUE(Files::WriteText(Folder::Temporary, "c", "gone"));
        // Neither the name nor the value is valid UTF-8; both must come back byte for byte.
        EXPECT_TRUE(engine::Host::Current().storage.SetPreference("not\xFFutf-8", "\xFE"));
        EXPECT_TRUE(engine::Host::Current().storage.SetSecret("token", "very secret"));
    }
    const Application application({}, folder.path);
    // The list goes down into subfolders and gives names from the top folder on, also when only
    // one subfolder is asked for.
    EXPECT_EQ(Files::List(Folder::Persistent), (std::vector<std::string>{"b", "projects/a"}));
    EXPECT_EQ(Files::List(Folder::Persistent, "projects"), std::vector<std::string>{"projects/a"});
    EXPECT_EQ(Files::ReadText(Folder::Persistent, "b"), "new");
    EXPECT_EQ(Files::ReadText(Folder::Temporary, "c"), std::nullopt);
    // Takes the folder with everything in it. The second call has nothing left to delete and says
    // so.
    EXPECT_TRUE(Files::Delete(Folder::Persistent, "projects"));
    EXPECT_FALSE(Files::Delete(Folder::Persistent, "projects"));
    EXPECT_EQ(Files::ReadText(Folder::Persistent, "projects/a"), std::nullopt);
    EXPECT_EQ(engine::Host::Current().storage.Preference("not\xFFutf-8"), "\xFE");
    EXPECT_EQ(engine::Host::Current().storage.Secret("token"), "very secret");
}

TEST(StorageTest, SecretsAreNowhereInClear) {
    const TestFolder folder;
    Application application({}, folder.path);
    // Without a stored secret the search below would find nothing and prove nothing.
    ASSERT_TRUE(application.storage.SetSecret("token", "very secret"));
    for (const auto& entry : std::filesystem::recursive_directory_iterator(folder.path)) {
        if (!entry.is_regular_file()) continue;
        std::ifstream file(entry.path());
        const std::string content(std::istreambuf_iterator<char>(file), {});
        EXPECT_EQ(content.find("secret"), std::string::npos) << entry.path();
    }
    struct stat key {};
    ASSERT_EQ(stat((folder.path / "key").c_str(), &key), 0);
    // Only the owner may read or write the key. The mask removes the file type, which st_mode
    // holds as well.
    EXPECT_EQ(key.st_mode & 0777, 0600u);

    // Changed by somebody else: as good as forgotten.
    std::ofstream(folder.path / "secrets", std::ios::app) << "x";
    // The stream above is a temporary, so its byte is written by now. A new Storage reads the
    // folder afresh, without anything that the application still holds in memory.
    EXPECT_EQ(Storage(folder.path).Secret("token"), std::nullopt);
}

TEST(StorageTest, AKilledWriteLeavesTheOldContent) {
    const TestFolder folder;
    // 4 MiB of one letter, so that a write takes long enough to be interrupted and a mixture of
    // two writes can be recognised.
    const auto content = [](char letter) { return Bytes(4 << 20, static_cast<uint8_t>(letter)); };
    // Makes sure that there is something to read even if the child is killed before its first
    // write is done.
    ASSERT_TRUE(Storage(folder.path).Write(Folder::Persistent, "flat", content('a')));
    for (int delay = 0; delay < 10; ++delay) {
        const pid_t writer = fork();
        if (writer == 0) {
            Storage storage(folder.path);
            // The child never leaves this loop, going from "z" back to "a", and so never runs the
            // rest of the test; only the kill below ends it.
            for (char letter = 'a';; letter = letter == 'z' ? 'a' : static_cast<char>(letter + 1)) {
                storage.Write(Folder::Persistent, "flat", content(letter));
            }
        }
        // Waits 20 to 29 ms, so that the kills fall at different points of a write.
        std::this_thread::sleep_for(std::chrono::milliseconds(20 + delay));
        kill(writer, SIGKILL);
        // The child must be gone before the file is read.
        waitpid(writer, nullptr, 0);
        const auto kept = Storage(folder.path).Read(Folder::Persistent, "flat");
        ASSERT_TRUE(kept);
        // The first byte tells which write has survived, and all the others must come from the
        // same one.
        EXPECT_EQ(*kept, content(static_cast<char>(kept->at(0))));
    }
}

TEST(DeviceTest, GzipComesBackWholeOrNotAtAll) {
    Application application;
    const Bytes plain(100'000, 'x');
    const Bytes packed = application.device.Gzip(plain);
    EXPECT_LT(packed.size(), 1000u);
    EXPECT_EQ(application.device.Gunzip(packed, plain.size()), plain);
    // One byte too little room gives nothing at all, not the part that would fit.
    EXPECT_EQ(application.device.Gunzip(packed, plain.size() - 1), std::nullopt);
    // Gzip ends with 8 bytes, a checksum and the length; cutting 9 also takes the last byte of the
    // compressed data.
    EXPECT_EQ(application.device.Gunzip(Bytes(packed.begin(), packed.end() - 9), plain.size()), std::nullopt);
    Bytes damaged = packed;
    // The sixth byte from the end belongs to the checksum, so the content unpacks but no longer
    // matches it.
    damaged[damaged.size() - 6] ^= 1;
    EXPECT_EQ(application.device.Gunzip(damaged, plain.size()), std::nullopt);
    EXPECT_EQ(application.device.Gunzip({}, 10), std::nullopt);
}

TEST(DeviceTest, RemembersWhatItWasAskedFor) {
    Application application;
    application.device.OpenAddress("https://zelmora.local/a");
    application.device.OpenAddress("javascript:alert(1)");
    // The script address was refused, so only the web address is remembered.
    EXPECT_EQ(application.device.opened, std::vector<std::string>{"https://zelmora.local/a"});

    // Serves one pick only: the second one gets an empty list, as if nothing had been chosen.
    application.device.nextPick = {{"sofa.png", ToBytes("x")}};
    std::vector<std::string> picked;
    for (int i = 0; i < 2; ++i) {
        application.device.PickFiles("image/png", engine::PickCount::One, [&](const auto& files) {
            picked.push_back(files.empty() ? "none" : files[0].name);
        });
    }
    EXPECT_TRUE(picked.empty());
    application.Frames();
    EXPECT_EQ(picked, (std::vector<std::string>{"sofa.png", "none"}));

    std::string pdf;
    application.device.MakePdf(
        R"json({"content": ["Presupuesto", {"table": {"body": [["Sofá (2)", {"text": "450 €"}]]}}]})json",
        [&](const Bytes& made) { pdf = ToText(made); });
    application.Frames();
    EXPECT_TRUE(pdf.starts_with("%PDF-"));
    // The texts as they stand in the PDF, one byte a letter: "á" is E1, the euro sign is 80, and
    // parentheses within a text have a backslash before them.
    for (const char* text : {"(Presupuesto)", "(Sof\xE1 \\(2\\))", "(450 \x80)"}) {
        EXPECT_NE(pdf.find(text), std::string::npos) << text;
    }
}

}  // namespace headless
