// The program itself: how it starts, how it ends, and what is left when it is killed.
#include <gmock/gmock.h>
#include <gtest/gtest.h>
#include <httplib.h>
#include <signal.h>
#include <sys/resource.h>
#include <sys/wait.h>

#include <atomic>
#include <cstring>
#include <filesystem>
#include <fstream>
#include <nlohmann/json.hpp>
#include <optional>
#include <thread>
#include <vector>

#include "headless/test_folder.h"

namespace {

using Json = nlohmann::json;
using testing::HasSubstr;

// Owns one child process. The constructor returns once the child has printed a line that starts
// with "Ready" or has closed its output, so a test can ask for the port at once. Reaping sets
// process to 0, and the destructor kills what still runs.
class Program {
public:
    // No file may grow beyond the limit; none when it is 0. With a size, its data lie on a disk of their own,
    // which goes with the program.
    Program(const std::filesystem::path& data, int port, rlim_t fileLimit = 0,
            const std::filesystem::path& renderer = "none", const std::string& diskSize = "")
        : data(data) {
        std::vector<std::string> command{CLOUD_PROGRAM,        "--data",     data,    "--port",
                                         std::to_string(port), "--renderer", renderer};
        if (!diskSize.empty()) {
            // For sh -c, $0 is the size and $1 the data folder. After the shift, "$@" is the plain
            // command again. The exec keeps the process id that fork gave, so signals and limits
            // reach the program itself and not a shell around it.
            const char* const mount = "mount -t tmpfs -o size=$0 none \"$1\" && shift && exec \"$@\"";
            command.insert(command.begin(), {"unshare", "-Urm", "sh", "-c", mount, diskSize, data});
        }
        // execvp wants a list that ends with a null pointer. The pointers lead into the strings of
        // command, which must not change from here on.
        std::vector<char*> arguments;
        for (std::string& argument : command) arguments.push_back(argument.data());
        arguments.push_back(nullptr);
        int pipe[2];
        if (::pipe(pipe) != 0) throw std::runtime_error("no pipe");
        process = fork();
        if (process == 0) {
            // Both streams go into the pipe, so that lastLine can also hold the reason why the
            // program has ended.
            dup2(pipe[1], STDOUT_FILENO);
            dup2(pipe[1], STDERR_FILENO);
            close(pipe[0]);
            // Set between fork and exec, the limit binds the program but not the test, which
            // writes files of its own.
            const rlimit limit{fileLimit, fileLimit};
            if (fileLimit > 0) setrlimit(RLIMIT_FSIZE, &limit);
            execvp(arguments[0], arguments.data());
            // Reached only when execvp fails. Unlike exit, _exit leaves alone the buffers and exit
            // handlers that the child has copied from the test.
            _exit(127);
        }
        // With this copy of the writing end still open, the loop below would never see the end of
        // the output of a program that has died.
        close(pipe[1]);
        std::FILE* output = fdopen(pipe[0], "r");
        for (char line[500]; std::fgets(line, sizeof line, output);) {
            lastLine = std::string(line, std::strcspn(line, "\n"));
            if (lastLine.starts_with("Ready")) break;
        }
        std::fclose(output);
    }
    ~Program() { End(SIGKILL); }

    // The exit code; nothing when the signal itself ended it.
    std::optional<int> End(int signal) {
        // Needed because kill with process 0 would send the signal to the test's own process
        // group.
        if (process == 0) return std::nullopt;
        kill(process, signal);
        return Wait();
    }
    // As on a disk that is full, until it is given room again.
    void LetFilesGrow(bool mayGrow) const {
        // The limits are read first because only the soft one changes. The hard one stays as it
        // was, so that the soft one can be raised to it again without special rights.
        rlimit limit{};
        prlimit(process, RLIMIT_FSIZE, nullptr, &limit);
        limit.rlim_cur = mayGrow ? limit.rlim_max : 0;
        prlimit(process, RLIMIT_FSIZE, &limit, nullptr);
    }
    // On the disk of its own.
    uintmax_t Room() const { return std::filesystem::space(Disk()).available; }
    // Appends to the same file at each call, so it can be called again when something has become
    // free. With 5,000,000 bytes free and 1,000,000 to be left it writes 4,000,000. With only
    // 300,000 free, min makes the difference 0 instead of letting the unsigned subtraction wrap
    // around.
    void FillDisk(uintmax_t left) const {
        std::ofstream file(Disk() / "others' files", std::ios::app);
        file << std::string(Room() - std::min(left, Room()), 'x');
    }
    // Blocks until the program has ended, then forgets its id, which the system may give to
    // another process. An exit with code 1 answers 1; a death by SIGKILL answers nothing.
    std::optional<int> Wait() {
        int status = 0;
        waitpid(process, &status, 0);
        process = 0;
        return WIFEXITED(status) ? std::optional(WEXITSTATUS(status)) : std::nullopt;
    }
    int Port() const { return std::stoi(lastLine.substr(lastLine.rfind(':') + 1)); }

    std::string lastLine;  // where it is, or why it has ended

private:
    // As the program sees it.
    std::filesystem::path Disk() const {
        // The separate disk is mounted only in the program's own mount namespace; under the plain
        // path the test would see the folder beneath it. This works only while the process exists,
        // and data must be an absolute path.
        return "/proc/" + std::to_string(process) + "/root" + data.string();
    }

    std::filesystem::path data;
    pid_t process = 0;
};

// The data lie in folder, which outlives each Program of a test, so a second Program on the same
// path acts as a restart.
class ProgramTest : public testing::Test {
protected:
    // Signs in to the demo account and sends the token with every later request of this client. An
    // answer without a token makes at() throw, so calling this is itself a test that people can
    // sign in.
    static httplib::Client Connect(const Program& program) {
        httplib::Client client("127.0.0.1", program.Port());
        client.set_read_timeout(60);  // a busy machine takes long to check a password
        const httplib::Params form{
            {"email", "demo@zelmora.local"}, {"password", "zelmora-demo"}, {"sessionDuration", "600"}};
        const std::string token =
            Json::parse(client.Post("/api/auth/signin", form)->body).at("signinBody").at("token");
        client.set_default_headers({{"token", token}});
        return client;
    }

    // Makes pictures in its own way: the text is a shell script, run in the picture's folder.
    std::filesystem::path MakeRenderer(const std::string& deed) {
        // RenderQueue::Make passes --data, a path, --content, a path and then the folder, which is
        // why the script goes to "$5". The stream is a temporary, closed before the file is run; a
        // script still open for writing could not be executed.
        const auto renderer = folder.path / "renderer";
        std::ofstream(renderer) << "#!/bin/bash\ncd \"$5\"\n" << deed;
        std::filesystem::permissions(renderer, std::filesystem::perms::owner_all);
        return renderer;
    }
    // Keeps to what RenderOrder demands: twelve arguments in their order, and the same level in sl
    // and -sl.
    static Json Order() {
        return Json::parse(
            R"({"name": "a", "renders": [{"outputImage": "a.jpg", "sl": 1, "commandArguments": ["-vls:", "-log:",
                "-res:8x8", "-time:", "-sl:1", "-ml:", "-novli:", "-o:", "-noimage:", "-p:", "-rs:", "-channel:"]}]})");
    }
    // Answers the picture's job.
    static std::string OrderPicture(httplib::Client& client) {
        const Json order = Order();
        const Json job = Json::parse(client.Post("/api/jobs", order.dump(), "application/json")->body);
        // A job is made in three steps: the order, the upload of its description to the address
        // answered, and the launch. Cutting that address at "/api/" leaves the path, which the
        // client sends to its own host and port.
        const std::string upload = job.at("fileUrl"), id = job.at("_id");
        EXPECT_EQ(client.Post(upload.substr(upload.find("/api/")), "home", "")->status, 200);
        EXPECT_EQ(client.Post("/api/jobs/" + id + "/render", "\"\"", "")->status, 200);
        return "/api/jobs/" + id;
    }

    headless::TestFolder folder;
};

TEST_F(ProgramTest, SaysWhereItIsAndEndsAtOnce) {
    Program program(folder.path, 0);
    EXPECT_EQ(program.lastLine, "Ready: http://localhost:" + std::to_string(program.Port()));

    // It has a folder of its own, so that the port is all the two programs compete for.
    Program second(folder.path / "other", program.Port());
    EXPECT_THAT(second.lastLine, HasSubstr("Port " + std::to_string(program.Port()) + " is taken"));
    EXPECT_EQ(second.Wait(), 1);

    httplib::Client idle("127.0.0.1", program.Port());
    idle.set_keep_alive(true);
    ASSERT_TRUE(idle.Get("/api/appConfig/appSetting"));
    const auto start = std::chrono::steady_clock::now();
    EXPECT_EQ(program.End(SIGINT), 0);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(5))
        << "waited for an idle connection";
}

// Whether the service answered that it has stored this version.
bool Save(httplib::Client& client, const std::string& address, char version) {
    const auto record = client.Patch(address, "shared=0", "application/x-www-form-urlencoded");
    // No answer at all means that the kill has cut the connection.
    if (!record) return false;
    const std::string upload = Json::parse(record->body).at("fileUrl");
    // The whole file is one letter repeated, so a mixture of two versions shows.
    const auto stored = client.Post(upload.substr(upload.find("/api/")), std::string(2'000'000, version), "");
    return stored && stored->status == 200;
}

// Somebody saves one version after the other while the service is killed. Whatever was answered must be there
// afterwards, as a whole, and nothing else on the disk.
TEST_F(ProgramTest, AKillDuringUploadsLosesNothingThatWasAnswered) {
    std::string address;
    char saved = 'a';
    // The delays let the kill fall at different moments of the saving. All rounds use the same
    // data and go on from the last letter that was answered.
    for (const int delay : {15, 60, 140}) {
        Program program(folder.path, 0);
        httplib::Client client = Connect(program);
        if (address.empty()) {
            const auto created =
                client.Post("/api/assets", httplib::Params{{"name", "a"}, {"type", "scenelow"}});
            address = "/api/assets/" + Json::parse(created->body).at("_id").get<std::string>();
            ASSERT_TRUE(Save(client, address, saved));
        }
        std::thread killer([&] {
            std::this_thread::sleep_for(std::chrono::milliseconds(delay));
            program.End(SIGKILL);
        });
        while (Save(client, address, static_cast<char>(saved + 1))) ++saved;
        // The killer also reaps the program and changes its process field, so it must be done
        // before the restart and before the destructor looks at that field.
        killer.join();

        Program again(folder.path, 0);
        const auto file = Connect(again).Get(address + "/file");
        ASSERT_EQ(file->status, 200);
        ASSERT_EQ(file->body.size(), 2'000'000u);
        // One letter further is right too: the version may have been stored while its answer was
        // lost.
        EXPECT_GE(file->body[0], saved);
        EXPECT_EQ(file->body.find_first_not_of(file->body[0]), std::string::npos) << "two versions mixed";
        const std::filesystem::directory_iterator files(folder.path / "files");
        EXPECT_EQ(std::distance(begin(files), end(files)), 3) << "leftovers, besides the demo home";
    }
}

// The next start finds nobody writing into the picture that it begins anew.
TEST_F(ProgramTest, AKillEndsTheRendererToo) {
    const auto processes = folder.path / "processes",
               renderer = MakeRenderer("echo $$ >> " + processes.string() + "\nsleep 1000\n");
    // Waits up to a minute for the given line of the list, each line being the id of one started
    // renderer. Asked for the second while there is only one, the second read fails, process goes
    // back to 0 and the file is read anew.
    const auto waitForProcess = [&](int which) {
        pid_t process = 0;
        for (int tries = 0; tries < 6000 && process == 0; ++tries) {
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
            std::ifstream list(processes);
            for (int i = 0; i < which; ++i) {
                if (!(list >> process)) process = 0;
            }
        }
        return process;
    };
    pid_t first = 0;
    {
        Program program(folder.path / "data", 0, 0, renderer);
        httplib::Client client = Connect(program);
        OrderPicture(client);
        first = waitForProcess(1);
        ASSERT_GT(first, 0);
        program.End(SIGKILL);
    }
    // Signal 0 only asks whether the process exists. The renderer is no child of the test, which
    // therefore can't wait for it and looks again for about ten seconds.
    for (int tries = 0; tries < 1000 && kill(first, 0) == 0; ++tries) {
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    }
    EXPECT_NE(kill(first, 0), 0);
    Program again(folder.path / "data", 0, 0, renderer);
    EXPECT_GT(waitForProcess(2), 0);
}

// Whoever has filled the disk must be able to come back and make room.
TEST_F(ProgramTest, AFullDiskCanBeLeftAgain) {
    const auto create = [](httplib::Client& client, const std::string& note) {
        return client.Post("/api/assets", httplib::Params{{"name", "a"}, {"type", "note"}, {"note", note}});
    };
    { Program first(folder.path, 0); }
    // The first start has created the database, so the limit leaves 500,000 bytes beyond its size
    // at rest. Notes of 50,000 bytes use that up after about ten, well within the 50 tries below.
    const rlim_t limit = std::filesystem::file_size(folder.path / "cloud.db") + 500'000;
    std::vector<std::string> addresses;
    {
        Program full(folder.path, 0, limit);
        httplib::Client client = Connect(full);
        auto answer = create(client, std::string(50'000, 'x'));
        for (int i = 0; i < 50 && answer->status == 200; ++i) {
            addresses.push_back("/api/assets/" + Json::parse(answer->body).at("_id").get<std::string>());
            answer = create(client, std::string(50'000, 'x'));
        }
        EXPECT_EQ(answer->status, 507);
        const auto upload = client.Patch(addresses[0], "name=b", "application/x-www-form-urlencoded");
        // On a full disk the change itself may be refused. Only when it is taken is there an
        // address to try with a file one byte over the limit.
        if (upload->status == 200) {
            const std::string address = Json::parse(upload->body).at("fileUrl");
            const std::string file(limit + 1, 'x');
            EXPECT_EQ(client.Post(address.substr(address.find("/api/")), file, "")->status, 507);
        }
    }
    Program again(folder.path, 0, limit);
    ASSERT_THAT(again.lastLine, HasSubstr("Ready"));
    httplib::Client client = Connect(again);
    for (const std::string& address : addresses) {
        EXPECT_EQ(client.Get(address)->status, 200) << "was answered";
        EXPECT_EQ(client.Delete(address)->status, 200);
    }
    EXPECT_EQ(create(client, "there is room")->status, 200);
}

// As others fill the disk anew whenever something has become free.
TEST_F(ProgramTest, PeopleBuyAndSignInHoweverOftenTheDiskIsFull) {
    const Program program(folder.path, 0, 0, "none", "32M");
    // Where the system forbids such namespaces, the last line is the complaint of unshare itself,
    // and there is nothing to test.
    if (program.lastLine.starts_with("unshare")) GTEST_SKIP() << program.lastLine;
    httplib::Client client = Connect(program);
    const httplib::Params purchase{{"name", "a"}, {"type", "Purchase"}, {"note", std::string(20'000, 'x')}};
    for (int i = 0; i < 15; ++i) {
        // Takes whatever the last purchase has left free, so each one starts with a full disk.
        program.FillDisk(0);
        EXPECT_EQ(client.Post("/api/assets", purchase)->status, 200) << i;
    }
    program.FillDisk(0);
    Connect(program);
}

TEST_F(ProgramTest, StartsWhereTheDemosFindNoRoom) {
    const Program program(folder.path, 0, 0, "none", "1M");
    if (program.lastLine.starts_with("unshare")) GTEST_SKIP() << program.lastLine;
    EXPECT_THAT(program.lastLine, HasSubstr("http://"));
}

TEST_F(ProgramTest, WhatIsLeftOpenDoesntTakeTheLastRoom) {
    const Program program(folder.path, 0, 0, "none", "32M");
    if (program.lastLine.starts_with("unshare")) GTEST_SKIP() << program.lastLine;
    httplib::Client client = Connect(program);
    const std::string note(300'000, 'x');
    const Json home = Json::parse(
        client.Post("/api/assets", httplib::Params{{"name", "a"}, {"type", "scenelow"}, {"note", note}})
            ->body);
    const std::string address = "/api/assets/" + home.at("_id").get<std::string>(),
                      version = "&version=" + home.at("version").get<std::string>(),
                      formType = "application/x-www-form-urlencoded";
    constexpr uintmax_t ROOM = 1'000'000;
    program.FillDisk(ROOM);
    // The note's 300,000 bytes are fewer than the 1,000,000 left and still must be refused, while
    // the small change after it must pass. Both send the version from the creation.
    EXPECT_EQ(client.Patch(address, "note=" + note + version, formType)->status, 507);
    EXPECT_EQ(client.Patch(address, "name=b" + version, formType)->status, 200);

    Json order = Order();
    order["renders"][0]["note"] = std::string(3'000, 'x');
    // Two hundred notes of 3,000 bytes make 600,000, more than the half of ROOM that may be used
    // up. If all these jobs were kept, the last check would fail; a refusal ends the loop early.
    for (int i = 0; i < 200; ++i) {
        const auto job = client.Post("/api/jobs", order.dump(), "application/json");
        if (job->status != 200) break;
        client.Post(
            "/api/jobs/" + Json::parse(job->body).at("_id").get<std::string>() + "/render/1/forceStop",
            "\"\"", "");
    }
    EXPECT_GT(program.Room(), ROOM / 2);
}

TEST(Renderer, EndsWithItsOwnWordsWhateverALibrarySays) {
    const auto renderer = std::filesystem::path(CLOUD_PROGRAM).parent_path() / "rendering/cloud-renderer";
    // popen reads only the standard output, so the errors are sent there too.
    const std::string command = renderer.string() + " --data nowhere --content nowhere nowhere 2>&1";
    std::FILE* output = popen(command.c_str(), "r");
    std::vector<std::string> lines;
    for (char line[500]; std::fgets(line, sizeof line, output);) lines.emplace_back(line);
    EXPECT_NE(pclose(output), 0);
    // The last line matters most: RenderQueue::Make shows people the last line of what a failed
    // renderer has said.
    ASSERT_EQ(lines.size(), 2u);
    EXPECT_THAT(lines[0], HasSubstr("Cannot open nowhere/cloud.db"));
    EXPECT_EQ(lines[1], "The picture couldn't be made\n");
}

TEST_F(ProgramTest, PicturesWaitForRoomOnTheDisk) {
    const auto go = folder.path / "go";
    // The renderer waits for the file "go", so no picture can be finished before the limit is set.
    const Program program(
        folder.path / "data", 0, 0,
        MakeRenderer("while [[ ! -e " + go.string() + " ]]; do sleep 0.01; done\necho made > picture.jpg\n"));
    httplib::Client client = Connect(program);
    const std::vector<std::string> jobs{OrderPicture(client), OrderPicture(client)};
    program.LetFilesGrow(false);
    std::ofstream(go).put('!');
    // Time for the queue to meet the shortage. It looks again only after PAUSE_FOR_ROOM, five
    // seconds, so the loop below gives each job about thirty.
    std::this_thread::sleep_for(std::chrono::milliseconds(500));
    program.LetFilesGrow(true);
    for (const std::string& job : jobs) {
        Json render;
        for (int tries = 0; tries < 3000; ++tries) {
            render = Json::parse(client.Get(job)->body).at("renders").at("1");
            if (render.at("endTime").at("_seconds") > 0) break;
            std::this_thread::sleep_for(std::chrono::milliseconds(10));
        }
        EXPECT_EQ(render.at("progress"), "1.0000") << render;
    }
}

}  // namespace
