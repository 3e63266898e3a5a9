// Renders over real HTTP. What a test uploads as the description of a home is what its renderer does.
#include <gmock/gmock.h>

#include <future>
#include <thread>

#include "cloud/cloud_test.h"
#include "cloud/database.h"
#include "engine/io/http.h"

namespace cloud {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

class RendersTest : public CloudTest {
protected:
    RendersTest() {
        options.renderer = folder.path / "renderer";
        std::ofstream(options.renderer) << "#!/bin/bash\ncd \"$5\" && . ./scene.json.gz\n";
        std::filesystem::permissions(options.renderer, std::filesystem::perms::owner_all);
        RestartAndSignIn();
    }
    void RestartAndSignIn() {
        Restart();
        SignIn(options.demoEmail, options.demoPassword);
    }

    static Json Order(const std::string& name, const std::string& size = "64x36",
                      const std::string& ending = ".jpg") {
        const Json arguments{"-vls:" + name + ".vls",
                             "-log:vorlane_log_" + name + ".txt",
                             "-res:" + size,
                             "-time:200",
                             "-sl:50",
                             "-ml:0",
                             "-novli:on",
                             "-o:" + name + ".jpg",
                             "-noimage:off",
                             "-p:normal",
                             "-rs:1",
                             "-channel:denoiser,on,16,exr"};
        return {{"name", name},
                {"renders",
                 {{{"commandArguments", arguments},
                   {"scene", nullptr},
                   {"platform", "home"},
                   {"outputImage", name + ending},
                   {"command", "vorlane"},
                   {"sl", 50}}}}};
    }
    httplib::Result Send(const Json& order) {
        return client->Post("/api/jobs", order.dump(), "application/json");
    }
    int Launch(const std::string& job) {
        return client->Post("/api/jobs/" + job + "/render", "\"\"", "")->status;
    }
    // Answers the job's id.
    std::string Make(const Json& order, const std::string& deed) {
        const Json job = Json::parse(Send(order)->body);
        EXPECT_EQ(Upload(job, deed), 200);
        EXPECT_EQ(Launch(job.at("_id")), 200);
        return job.at("_id");
    }

    Json Read(const std::string& job) {
        return Json::parse(client->Get("/api/jobs/" + job)->body).at("renders").at("1");
    }
    Json WaitFor(const std::string& job, const std::function<bool(const Json&)>& condition) {
        const auto start = std::chrono::steady_clock::now();
        while (std::chrono::steady_clock::now() - start < std::chrono::minutes(1)) {
            const Json render = Read(job);
            if (condition(render)) return render;
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
        }
        ADD_FAILURE() << "never came: " << Read(job);
        return Read(job);
    }
    static bool HasEnded(const Json& render) { return render.at("endTime").at("_seconds") > 0; }
    static bool HasBegun(const Json& render) { return render.at("progress") != "0.0000"; }

    httplib::Result Picture(const std::string& job, const std::string& name) {
        const auto file = client->Get("/api/jobs/" + job + "/render/1/files/" + engine::Http::Escape(name));
        if (file->status != 200) return client->Get("/nothing");
        const std::string address = Json::parse(file->body).at("fileUrl");
        return httplib::Client("127.0.0.1", port).Get(address.substr(address.find("/files/")));
    }
};

const std::string QUICK = "echo made > picture.jpg";

TEST_F(RendersTest, AnOrderBecomesAPicture) {
    const Json job = Json::parse(Send(Order("Salón de día", "1280x720"))->body);
    const std::string id = job.at("_id");
    EXPECT_EQ(job.at("renders").at("1").at("progress"), "0.0000");
    EXPECT_EQ(Launch(id), 409) << "before the home was described";
    EXPECT_EQ(Upload(job, R"(cp order.json picture_preview.jpg
        echo progress 0.25 150
        echo note The sofa is in no catalogue
        while [[ ! -e ../../go ]]; do sleep 0.01; done
        echo fine > picture.jpg)"),
              200);
    EXPECT_FALSE(HasEnded(Read(id)));
    const auto isAsCreated = [&] {
        const Json now = Json::parse(client->Get("/api/jobs/" + id)->body);
        return now.at("updateTime") == now.at("createtime");
    };
    EXPECT_TRUE(isAsCreated()) << "its client may still take it back";
    EXPECT_EQ(Launch(id), 200);
    EXPECT_FALSE(isAsCreated()) << "also within the same second";

    const Json render = WaitFor(id, HasBegun);
    EXPECT_EQ(render.at("progress"), "0.2500");
    EXPECT_EQ(render.at("secondsLeft"), "150");
    EXPECT_GT(render.at("startTime").at("_seconds"), 0);
    EXPECT_EQ(render.at("previewReady"), true);
    const Json order = Json::parse(Picture(id, "Salón de día_preview.jpg")->body);
    EXPECT_EQ(order.at("width"), 1280);
    EXPECT_EQ(order.at("height"), 720);
    EXPECT_EQ(order.at("samplingLevel"), 50);
    EXPECT_EQ(order.at("seconds"), 200);
    EXPECT_EQ(Picture(id, "Salón de día.jpg")->status, 404);
    EXPECT_EQ(Launch(id), 200) << "a client that didn't get its answer";

    std::ofstream(options.data / "go");
    const Json ended = WaitFor(id, HasEnded);
    EXPECT_EQ(ended.at("progress"), "1.0000");
    EXPECT_FALSE(ended.contains("error"));
    EXPECT_EQ(ended.at("notes"), Json({"The sofa is in no catalogue"}));
    EXPECT_EQ(Picture(id, "Salón de día.jpg")->body, "fine\n");

    EXPECT_EQ(client->Delete("/api/jobs/" + id)->status, 200);
    EXPECT_EQ(client->Get("/api/jobs/" + id)->status, 404);
    EXPECT_FALSE(std::filesystem::exists(options.data / "renders" / id));
}

TEST_F(RendersTest, OnlySoundOrdersAreTaken) {
    const auto status = [&](const std::string& pointer, const Json& value) {
        Json order = Order("Salón");
        order[Json::json_pointer(pointer)] = value;
        return Send(order)->status;
    };
    EXPECT_EQ(status("/name", "Salón"), 200);
    EXPECT_EQ(status("/name", "Other"), 400);
    EXPECT_EQ(status("/renders", Json::array()), 400);
    EXPECT_EQ(status("/renders/0/outputImage", "../Salón.jpg"), 400);
    EXPECT_EQ(status("/renders/0/outputImage", "Salón.png"), 400);
    EXPECT_EQ(status("/renders/0/sl", 51), 400);
    EXPECT_EQ(status("/renders/0/sl", "50"), 400);
    EXPECT_EQ(status("/renders/0/sl", 1e300), 400);
    EXPECT_EQ(status("/renders/0/command", std::string(5000, 'x')), 400) << "it is in every list of renders";
    EXPECT_EQ(status("/renders/0/commandArguments/2", "-res:9999x9999"), 400);
    EXPECT_EQ(status("/renders/0/commandArguments/2", "-res:0x10"), 400);
    EXPECT_EQ(status("/renders/0/commandArguments/2", "-res:9000x10"), 400) << "no renderer makes it";
    EXPECT_EQ(status("/renders/0/commandArguments/11", 1), 400);
    EXPECT_EQ(status("/renders/0/commandArguments/12", "-more"), 400);
    EXPECT_EQ(status("/renders/0/commandArguments", Json::array()), 400);
    EXPECT_EQ(Send("no job")->status, 400);
}

TEST_F(RendersTest, AnOrderThatIsSentAgainCostsNothingMore) {
    options.renderCredits = 1;
    RestartAndSignIn();
    const auto order = [&](const std::string& creation) {
        return client->Post("/api/jobs?creation=" + creation, Order("Salón").dump(), "application/json");
    };
    const Json first = Json::parse(order("a")->body), again = Json::parse(order("a")->body);
    EXPECT_EQ(again.at("_id"), first.at("_id"));
    EXPECT_EQ(order("b")->status, 402) << "another order, for which nothing is left";
    EXPECT_EQ(Upload(again, QUICK), 200);
    EXPECT_EQ(Launch(again.at("_id")), 200);
    EXPECT_FALSE(WaitFor(again.at("_id"), HasEnded).contains("error"));
}

TEST_F(RendersTest, ARestartBeginsTheInterruptedPictureAnew) {
    const std::string begun = Make(Order("Uno"), R"(echo x >> ../../attempts
        if [[ $(wc -l < ../../attempts) == 1 ]]; then echo progress 0.5 9; sleep 1000; fi; )" +
                                                     QUICK);
    const std::string waiting = Make(Order("Dos"), QUICK);
    WaitFor(begun, HasBegun);
    RestartAndSignIn();
    EXPECT_FALSE(WaitFor(begun, HasEnded).contains("error"));
    EXPECT_EQ(Picture(begun, "Uno.jpg")->body, "made\n");
    EXPECT_FALSE(WaitFor(waiting, HasEnded).contains("error"));
}

TEST_F(RendersTest, StoppingEndsTheProcessAtOnce) {
    const std::string endless = "echo $$ > ../../process; echo progress 0.5 9; sleep 1000";
    const auto isRunning = [&] {
        pid_t process = 0;
        std::ifstream(options.data / "process") >> process;
        return process > 0 && kill(process, 0) == 0;
    };
    const std::string deleted = Make(Order("Uno"), endless);
    WaitFor(deleted, HasBegun);
    EXPECT_TRUE(isRunning());
    EXPECT_EQ(client->Delete("/api/jobs/" + deleted)->status, 200);
    EXPECT_FALSE(isRunning());
    EXPECT_FALSE(std::filesystem::exists(options.data / "renders" / deleted));

    const std::string stopped = Make(Order("Dos"), endless);
    WaitFor(stopped, HasBegun);
    EXPECT_EQ(client->Post("/api/jobs/" + stopped + "/render/1/forceStop", "\"\"", "")->status, 200);
    EXPECT_FALSE(isRunning());
    EXPECT_EQ(Read(stopped).at("stopRender"), true);

    EXPECT_FALSE(WaitFor(Make(Order("Tres"), QUICK), HasEnded).contains("error"));
}

TEST_F(RendersTest, ARendererThatFailsSaysWhyAndHoldsUpNobody) {
    const auto errorOf = [&](const std::string& deed) {
        return WaitFor(Make(Order("Salón"), deed), HasEnded).value("error", Json());
    };
    testing::internal::CaptureStderr();
    EXPECT_EQ(errorOf("echo no file >&2; echo The home is damaged >&2; exit 1"),
              Json({"The home is damaged"}));
    EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr("no file")) << "for the operator";
    EXPECT_NE(errorOf("kill -SEGV $$"), Json());
    EXPECT_EQ(errorOf("echo \"Assertion 'size > 0' failed\" >&2; kill -ABRT $$"), errorOf("kill -KILL $$"))
        << "a library's last words";
    EXPECT_NE(errorOf("exit 0"), Json()) << "without a picture";
    EXPECT_NE(
        errorOf(
            "printf 'progress nan x\\nnote \\xff\\n'; head -c 100000 /dev/zero; printf '\\xff' >&2; exit 1"),
        Json());
    EXPECT_EQ(errorOf(QUICK), Json());
}

TEST_F(RendersTest, ARawPictureIsServedAsItIs) {
    const std::string id = Make(Order("Salón", "64x36", ".exr"), "echo light > picture.exr");
    WaitFor(id, HasEnded);
    EXPECT_EQ(Picture(id, "Salón.exr")->body, "light\n");
}

TEST_F(RendersTest, AnOrderWhoseHomeNoLongerComesFailsAndCostsNothing) {
    options.renderCredits = 3;
    RestartAndSignIn();
    const auto make = [&](const char* name) { return Json::parse(Send(Order(name))->body); };
    const Json lost = make("Uno"), slow = make("Dos"), recent = make("Tres");
    const std::string lostId = lost.at("_id"), slowId = slow.at("_id"), recentId = recent.at("_id");
    EXPECT_EQ(Send(Order("Cuatro"))->status, 402);
    const RawClient sender(port);
    sender.Say(Post(PathOf(slow.at("fileUrl")),
                    "Expect: 100-continue\r\nContent-Length: " + std::to_string(QUICK.size()) + "\r\n"));
    EXPECT_THAT(sender.Hear(), StartsWith("HTTP/1.1 100"));
    Database(options.data / "cloud.db")
        .Change("UPDATE jobs SET created = created - 900 WHERE id IN (?, ?)", {lostId, slowId});

    const Json ended = Read(lostId);
    EXPECT_TRUE(HasEnded(ended));
    EXPECT_EQ(ended.at("error"), Json({"The home hasn't arrived"}));
    EXPECT_FALSE(HasEnded(Read(recentId)));
    EXPECT_FALSE(HasEnded(Read(slowId))) << "its home still comes";
    EXPECT_EQ(Send(Order("Cuatro"))->status, 200);
    EXPECT_EQ(Upload(lost, QUICK), 404);
    EXPECT_EQ(Launch(lostId), 409);

    sender.Say(QUICK);
    EXPECT_THAT(sender.Hear(), StartsWith("HTTP/1.1 200"));
    EXPECT_EQ(Launch(slowId), 200);
    EXPECT_FALSE(WaitFor(slowId, HasEnded).contains("error"));
}

// Whoever was without a connection for long sends the order that seemed to fail under its name.
TEST_F(RendersTest, AnOrderThatWasGivenUpIsMadeWhenItIsSentAgain) {
    const auto order = [&] {
        return Json::parse(
            client->Post("/api/jobs?creation=a", Order("Salón").dump(), "application/json")->body);
    };
    const std::string id = order().at("_id");
    Database(options.data / "cloud.db").Change("UPDATE jobs SET created = created - 900");
    EXPECT_TRUE(HasEnded(Read(id)));
    const Json again = order();
    EXPECT_EQ(Upload(again, QUICK), 200);
    EXPECT_EQ(Launch(again.at("_id")), 200);
    EXPECT_FALSE(WaitFor(again.at("_id"), HasEnded).contains("error"));
}

TEST_F(RendersTest, AWaitingPictureThatIsNoLongerMadeFailsByItself) {
    options.renderCredits = 2;
    RestartAndSignIn();
    const Json old = Json::parse(Send(Order("Uno"))->body);
    const std::string id = old.at("_id");
    EXPECT_EQ(Upload(old, QUICK), 200);
    Database(options.data / "cloud.db")
        .Change("UPDATE jobs SET render = replace(render, '64x36', '9999x36') WHERE id = ?", {id});
    EXPECT_EQ(client->Get("/api/jobs")->status, 200);
    EXPECT_EQ(Launch(id), 200);
    EXPECT_TRUE(WaitFor(id, HasEnded).contains("error"));
    for (const char* next : {"Dos", "Tres"})
        EXPECT_FALSE(WaitFor(Make(Order(next), QUICK), HasEnded).contains("error")) << "its credits are back";
}

// The picture is finished while its preview for lists is still being made.
TEST_F(RendersTest, APictureCanBeHadOnceItIsPaid) {
    options.renderCredits = 2;
    RestartAndSignIn();
    const std::string deed =
        R"(echo fine > picture.jpg; echo rough > picture_preview.jpg; echo progress 0.99 1
        while [[ ! -e ../../go ]]; do sleep 0.01; done)";
    const std::string stopped = Make(Order("Uno"), deed);
    WaitFor(stopped, HasBegun);
    const std::string preview =
        Json::parse(client->Get("/api/jobs/" + stopped + "/render/1/files/Uno_preview.jpg")->body)
            .at("fileUrl");
    const std::string secret =
        preview.substr(preview.find("/files/"), preview.rfind('/') - preview.find("/files/"));
    const auto isThere = [&] {
        return Picture(stopped, "Uno.jpg")->status == 200 ||
               client->Get(secret + "/picture.jpg")->status == 200;
    };
    EXPECT_EQ(client->Get(secret + "/picture_preview.jpg")->status, 200);
    EXPECT_FALSE(isThere());
    EXPECT_EQ(client->Post("/api/jobs/" + stopped + "/render/1/forceStop", "\"\"", "")->status, 200);
    EXPECT_FALSE(isThere());

    std::ofstream(options.data / "go");
    const std::string paid = Make(Order("Dos"), deed);
    WaitFor(paid, HasEnded);
    EXPECT_EQ(Picture(paid, "Dos.jpg")->body, "fine\n");
}

TEST_F(RendersTest, WhoStopsAPictureKeepsAndPaysAFinishedOne) {
    options.renderCredits = 3;
    RestartAndSignIn();
    const auto isKept = [this](const std::string& deed, const auto& condition) {
        const std::string id = Make(Order("Salón"), deed), address = "/api/jobs/" + id;
        WaitFor(id, condition);
        const int status = client->Delete(address + "?if=unfinished")->status;
        const bool isThere = Picture(id, "Salón.jpg")->status == 200;
        EXPECT_EQ(status, isThere ? 409 : 200);
        EXPECT_EQ(client->Get(address)->status, isThere ? 200 : 404);
        return isThere;
    };
    EXPECT_FALSE(isKept("echo progress 0.5 9; sleep 1000", HasBegun));
    EXPECT_FALSE(isKept("exit 1", HasEnded));
    EXPECT_TRUE(isKept(QUICK, HasEnded));
    const Json credits = Json::parse(client->Get("/gateway/users/me/checkCloudCredits")->body);
    EXPECT_EQ(credits.at("Data").at("quantity"), 2);
}

TEST_F(RendersTest, APictureThatCantBeStoppedGoesOn) {
    const std::string id = Make(Order("Salón"), "while [[ ! -e ../../go ]]; do sleep 0.01; done; " + QUICK);
    Database(options.data / "cloud.db")
        .Rows("CREATE TRIGGER broken BEFORE DELETE ON jobs BEGIN SELECT RAISE(ABORT, 'broken'); END");
    EXPECT_EQ(client->Delete("/api/jobs/" + id + "?if=unfinished")->status, 500);
    std::ofstream(options.data / "go");
    WaitFor(id, HasEnded);
    EXPECT_EQ(Picture(id, "Salón.jpg")->status, 200);
}

TEST_F(RendersTest, AccountsTakeTurns) {
    const auto deed = [](const std::string& name) { return "echo " + name + " >> ../../order; " + QUICK; };
    const std::string first =
        Make(Order("Uno"), "while [[ ! -e ../../go ]]; do sleep 0.01; done; " + deed("demo1"));
    Make(Order("Dos"), deed("demo2"));
    Make(Order("Tres"), deed("demo3"));
    Register("ana@zelmora.local", "correcthorse");
    SignIn("ana@zelmora.local", "correcthorse");
    Make(Order("Uno"), deed("ana1"));
    const std::string last = Make(Order("Dos"), deed("ana2"));

    EXPECT_EQ(client->Get("/api/jobs/" + first)->status, 404) << "somebody else's";
    EXPECT_EQ(client->Delete("/api/jobs/" + first)->status, 404);
    EXPECT_EQ(Json::parse(client->Get("/api/jobs")->body).size(), 2u);

    std::ofstream(options.data / "go");
    WaitFor(last, HasEnded);
    SignIn(options.demoEmail, options.demoPassword);
    for (const Json& job : Json::parse(client->Get("/api/jobs")->body)) WaitFor(job.at("_id"), HasEnded);
    std::ostringstream order;
    order << std::ifstream(options.data / "order").rdbuf();
    EXPECT_EQ(order.str(), "demo1\nana1\ndemo2\nana2\ndemo3\n");
}

TEST_F(RendersTest, ANewAccountWaitsForThoseWhoWaitAlready) {
    const auto make = [this](const std::string& name) {
        SignIn(name + "@zelmora.local", "correcthorse");
        return Make(Order("Salón"), "echo " + name + " >> ../../order; " + QUICK);
    };
    Register("ana@zelmora.local", "correcthorse");
    Register("luz@zelmora.local", "correcthorse");
    WaitFor(make("ana"), HasEnded);
    SignIn(options.demoEmail, options.demoPassword);
    WaitFor(Make(Order("Salón"), "echo progress 0.5 9; while [[ ! -e ../../go ]]; do sleep 0.01; done"),
            HasBegun);
    make("ana");
    const std::string last = make("luz");
    std::ofstream(options.data / "go");
    WaitFor(last, HasEnded);
    std::ostringstream order;
    order << std::ifstream(options.data / "order").rdbuf();
    EXPECT_EQ(order.str(), "ana\nana\nluz\n");
}

TEST_F(RendersTest, CreditsAreSpentOnceByOrdersThatComeTogether) {
    options.renderCredits = 1;
    RestartAndSignIn();
    const httplib::Headers identity{{"token", TokenOf(options.demoEmail, options.demoPassword)}};
    for (int round = 0; round < 10; ++round) {
        std::vector<std::string> taken;
        std::vector<std::future<httplib::Result>> answers;
        for (int i = 0; i < 4; ++i) {
            answers.push_back(std::async(std::launch::async, [&] {
                return httplib::Client("127.0.0.1", port)
                    .Post("/api/jobs", identity, Order("Salón").dump(), "application/json");
            }));
        }
        for (auto& answer : answers) {
            const auto order = answer.get();
            if (order->status == 200) taken.push_back(Json::parse(order->body).at("_id"));
        }
        ASSERT_EQ(taken.size(), 1u);
        client->Delete("/api/jobs/" + taken[0]);
    }
}

TEST_F(RendersTest, APictureCostsWhatItDidWhenItWasOrdered) {
    WaitFor(Make(Order("Cero"), QUICK), HasEnded);
    options.content = folder.path / "content";
    std::filesystem::copy(ZELMORA_CONTENT, options.content, std::filesystem::copy_options::recursive);
    options.renderCredits = 8;
    RestartAndSignIn();
    const std::string id = Make(Order("Uno"), "while [[ ! -e ../../go ]]; do sleep 0.01; done; " + QUICK);
    std::ofstream(options.content / "settings/resolutionCredits.json") << R"({"instagramPostCost": 7})";
    std::ofstream(options.data / "go");
    WaitFor(id, HasEnded);
    EXPECT_EQ(Send(Order("Dos"))->status, 200) << "none for the first, one and seven for the others";
    EXPECT_EQ(Send(Order("Tres"))->status, 402);
}

TEST_F(RendersTest, AnAccountHasItsShareOfTheDiskAndItsCredits) {
    options.renderSpace = 500'000;  // beside the pictures that the account has from the start
    for (const auto& picture : std::filesystem::directory_iterator(ZELMORA_CONTENT "/accounts/renders"))
        options.renderSpace += static_cast<int64_t>(picture.file_size());
    options.renderCredits = 3;
    RestartAndSignIn();
    const auto credits = [&] {
        return Json::parse(client->Get("/gateway/users/me/checkCloudCredits")->body)
            .at("Data")
            .at("quantity");
    };
    EXPECT_EQ(credits(), 3);
    const std::string forgotten = Make(Order("Uno"), "head -c 600000 /dev/zero > picture.jpg");
    EXPECT_EQ(credits(), 2);
    WaitFor(forgotten, HasEnded);
    EXPECT_EQ(credits(), 2);
    WaitFor(Make(Order("Dos"), "exit 1"), HasEnded);
    EXPECT_EQ(credits(), 2) << "what failed is free";
    EXPECT_EQ(client->Get("/api/jobs/" + forgotten)->status, 404) << "no record of the gallery names it";
    EXPECT_EQ(Send(Order("Tres", "1920x1080"))->status, 402);

    const std::string kept = Make(Order("Cuatro"), "head -c 600000 /dev/zero > picture.jpg");
    WaitFor(kept, HasEnded);
    client->Post("/api/assets",
                 httplib::Params{{"name", "x"}, {"type", "renderButtonsJson"}, {"jobId", kept}});
    EXPECT_EQ(Send(Order("Cinco"))->status, 507);
    EXPECT_EQ(client->Get("/api/jobs/" + kept)->status, 200);
}

}  // namespace
}  // namespace cloud
