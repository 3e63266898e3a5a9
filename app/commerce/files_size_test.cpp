/*
 * Runs the sums against a made-up network whose respond function answers by address. The tests
 * cover failed answers that count nothing, finished renders that are asked about once, and sums
 * that come to 0. Size starts a sum, lets time pass and reads its result, so respond has to be set
 * before it is called.
 */
#include "app/commerce/files_size.h"

#include "app/net/records/scene_low_json.h"
#include "app/net/test_client.h"

namespace app {
namespace {

class FilesSizeTest : public ClientTest {
protected:
    // The 10 seconds leave room for the pauses of a quarter second between renders. A promise that
    // wasn't resolved gives -1, which can't be mistaken for a sum of 0.
    int64_t Size() {
        SceneLowJSon project;
        project._id = "home";
        const auto size = FilesSize::CalculateFileSize(project);
        Seconds(10);
        EXPECT_FALSE(size.IsPending());
        return size.State() == engine::PromiseState::Resolved ? size.Get() : -1;
    }
};

TEST_F(FilesSizeTest, AddsUpWhatCanBeHadOfTheProjectsRenders) {
    // What isn't listed here gets a 404: "lost.jpg" has no size and the job "gone" has no files,
    // so both add 0. The first size doesn't fit into 32 bits. With 24 more the sum is 3000000024;
    // were the other project's render counted, it would end in 25.
    const std::map<std::string, std::string> answers{
        {"/api/assets?shared=0&typeFilter=renderButtonsJson&limit=0&offset=0",
         R"([{"projectId": "home", "jobId": "j", "renderId": "1"}, {"projectId": "home", "jobId": "gone"},
             {"projectId": "other", "jobId": "k", "renderId": "1"}])"},
        {"/api/jobs/j/render/1/files/", R"(["a.jpg", "b.jpg", "lost.jpg"])"},
        {"/api/jobs/j/render/1/files/a.jpg/fileInfo", R"({"size": "3000000000"})"},
        {"/api/jobs/j/render/1/files/b.jpg/fileInfo", R"({"size": "24"})"},
        {"/api/jobs/k/render/1/files/", R"(["c.jpg"])"},
        {"/api/jobs/k/render/1/files/c.jpg/fileInfo", R"({"size": "1"})"}};
    network.respond = [&](const engine::HttpRequest& request) {
        const auto answer = answers.find(request.url);
        return answer == answers.end() ? TestNetwork::Answer(404, "")
                                       : TestNetwork::Answer(200, answer->second);
    };
    EXPECT_EQ(Size(), 3000000024);
}

TEST_F(FilesSizeTest, AsksOnceAboutAFinishedRenderThoughTwoSumsNeedIt) {
    network.respond = [](const engine::HttpRequest& request) {
        const auto isFor = [&](const char* part) { return request.url.find(part) != std::string::npos; };
        // This has to be checked before "/files/", which the addresses of single files contain
        // too.
        if (isFor("fileInfo")) return TestNetwork::Answer(200, R"({"size": "5"})");
        if (isFor("/files/")) return TestNetwork::Answer(200, R"(["a.jpg"])");
        return TestNetwork::Answer(200, R"([
            {"projectId": "home", "jobId": "j", "renderId": "1", "endTimeString": "2026/12/01 10:00:00"},
            {"projectId": "home", "jobId": "running", "renderId": "1"}])");
    };
    SceneLowJSon project;
    project._id = "home";
    // Started but not waited for, so that the sum inside Size begins while this one is still in
    // its pauses. Each of them finds two renders with one file of 5 bytes.
    const auto opened = FilesSize::CalculateFileSize(project);
    EXPECT_EQ(Size(), 10);
    EXPECT_EQ(opened.Get(), 10);
    EXPECT_EQ(Size(), 10);
    const auto asked = [this](const char* job) {
        return std::count_if(network.sent.begin(), network.sent.end(), [&](const engine::HttpRequest& one) {
            return one.url.find(job) != std::string::npos;
        });
    };
    // Three sums have run by now. The render with an end time was asked about by the first only;
    // the one without is forgotten after each answer and asked about again.
    EXPECT_EQ(asked("jobs/j/"), 2) << "for its files, and for the size of one";
    EXPECT_GT(asked("jobs/running/"), 2) << "it may have grown";
}

TEST_F(FilesSizeTest, AnAccountWithoutRendersOrConnectionHasNone) {
    // An empty list and a failed question both have to end in a resolved 0, not in a sum that
    // stays pending.
    network.respond = [](auto&) { return TestNetwork::Answer(200, "[]"); };
    EXPECT_EQ(Size(), 0);
    network.respond = [](auto&) { return TestNetwork::NoConnection(); };
    EXPECT_EQ(Size(), 0);
}

}  // namespace
}  // namespace app
