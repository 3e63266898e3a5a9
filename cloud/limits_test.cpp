// What the service does with clients that are slow, greedy, cut off or guessing.
#include <gmock/gmock.h>

#include <algorithm>
#include <chrono>
#include <ctime>
#include <functional>
#include <future>
#include <optional>
#include <thread>
#include <tuple>

#include "cloud/cloud_test.h"
#include "cloud/database.h"
#include "cloud/disk_reserve.h"
#include "cloud/host_names.h"

namespace cloud {
namespace {

using testing::AllOf;
using testing::HasSubstr;
using testing::StartsWith;

constexpr const char* FORM = "application/x-www-form-urlencoded";

TEST_F(CloudTest, UnsoundHeadsAreRefusedAtOnce) {
    // The 200 headers come to just 1890 bytes, so this case is about their number. The single
    // header of 20,000 bytes is about size.
    std::string manyHeaders;
    for (int i = 0; i < 200; ++i) manyHeaders += "X-" + std::to_string(i) + ": 1\r\n";
    for (const auto& [headers, status] : std::vector<std::pair<std::string, std::string>>{
             {"Content-Length: 2147483648\r\n", "413"},
             {"Content-Length: -1\r\n", "400"},
             {"Content-Length: 99999999999999999999\r\n", "400"},
             {"Transfer-Encoding: chunked\r\n", "411"},
             {"Content-Length: 3\r\nContent-Type: multipart/form-data; boundary=x\r\n", "415"},
             {"X: " + std::string(20'000, 'x') + "\r\n", "431"},
             {manyHeaders, "431"}}) {
        const RawClient client(port);
        // Each case has a connection of its own, so what one refusal does to its connection can't
        // touch the next.
        client.Say(Post("/api/auth/signin", headers) + "abc");
        EXPECT_THAT(client.Hear(), StartsWith("HTTP/1.1 " + status)) << headers.substr(0, 60);
    }
}

TEST_F(CloudTest, IdleAndSlowClientsHoldUpNobody) {
    std::vector<RawClient> others;
    for (int i = 0; i < 200; ++i) {
        others.emplace_back(port);
        // The even ones say nothing at all. The odd ones announce 50 bytes and send 6, so their
        // requests stay unfinished. All of them remain connected until the test ends.
        if (i % 2) others.back().Say(Post("/api/auth/signin", "Content-Length: 50\r\n") + "email=");
    }
    const auto start = std::chrono::steady_clock::now();
    httplib::Client visitor("127.0.0.1", port);
    EXPECT_EQ(visitor.Get("/api/appConfig/appSetting")->status, 200);
    EXPECT_LT(std::chrono::steady_clock::now() - start, std::chrono::seconds(15)) << "waited for their heads";
}

TEST_F(CloudTest, AConnectionServesOneRequestAfterTheOther) {
    const RawClient client(port);
    // The body of the refused request has to be read off all the same, or "abc" would be taken for
    // the start of the next request.
    const std::string refused = Post("/nowhere", "Content-Length: 3\r\n") + "abc";
    const std::string next =
        "GET /api/appConfig/unknown HTTP/1.1\r\nHost: localhost\r\nConnection: close\r\n\r\n";
    // Both requests go out together, before the first is answered.
    client.Say(refused + next);
    std::string answers;
    // The second request asks for the connection to be closed, which ends this loop with an empty
    // part.
    for (std::string part = client.Hear(); !part.empty(); part = client.Hear()) answers += part;
    EXPECT_THAT(answers, HasSubstr("nothing at this address"));
    EXPECT_THAT(answers, HasSubstr("no such file"));
}

TEST_F(CloudTest, ACutUploadChangesNothing) {
    const Json asset = CreateAsset("scenelow");
    EXPECT_EQ(Upload(asset, "whole"), 200);
    const Json next = Json::parse(client->Patch(AddressOf(asset), "name=x", FORM)->body);
    const std::string path = PathOf(next.at("fileUrl"));
    // The client sends 4 of the 1000 bytes and hangs up at the end of the statement.
    RawClient(port).Say(Post(path, "Content-Length: 1000\r\n") + "half");
    EXPECT_EQ(client->Get(AddressOf(asset) + "/file")->body, "whole");
    // This is the same address that the cut upload went to, so a failed attempt must not use it
    // up.
    EXPECT_EQ(Upload(next, "again"), 200) << "the address is still good";
}

TEST_F(CloudTest, NothingGrowsWithoutLimit) {
    std::string form = "name=x&type=y", members = "{";
    // The form and the JSON object get the same 10,000 extra members, each with a name of its own
    // so that none replaces another.
    for (int i = 0; i < 10'000; ++i) {
        form += "&f" + std::to_string(i) + "=";
        members += "\"" + std::to_string(i) + "\":1,";
    }
    EXPECT_EQ(client->Post("/api/assets", form, FORM)->status, 400);
    EXPECT_EQ(client->Post("/api/loggings", members + "\"dataProject\":1}", "application/json")->status, 400);

    const std::string address = AddressOf(CreateAsset("scenelow"));
    int status = 200;
    for (int i = 0; i < 10 && status == 200; ++i) {
        std::string more = "a" + std::to_string(i) + "=";
        // The numbers go on from round to round, f0 to f99 and then f100 to f199, so each change
        // adds 101 new fields to the record. Ten rounds make 1010, far fewer in one request than
        // the 10,000 above: the refusal has to come from what the record already holds.
        for (int field = 0; field < 100; ++field) more += "&f" + std::to_string(i * 100 + field) + "=";
        status = client->Patch(address, more, FORM)->status;
    }
    EXPECT_EQ(status, 400) << "a record grows with each change";
}

TEST_F(CloudTest, AnAccountFillsOnlyItsOwnShareOfTheLists) {
    Register("ana@zelmora.local", "correcthorse");
    SignIn("ana@zelmora.local", "correcthorse");
    const auto create = [&](size_t size = 500'000, const std::string& type = "note") {
        return client->Post("/api/assets", "name=x&type=" + type + "&note=" + std::string(size, 'x'), FORM);
    };
    auto answer = create();
    const std::string first = AddressOf(Json::parse(answer->body));
    // The loop ends at the first refusal. Its bound of 50 more, 25 MB, keeps it from running on if
    // none comes.
    for (int i = 0; i < 50 && answer->status == 200; ++i) answer = create();
    EXPECT_EQ(answer->status, 507);
    // A refusal at 500,000 bytes may still leave nearly that much room. Ten notes of 50,000 fill
    // it to within about 50,000, and ten of 5,000 fill the rest, so that the next small one must
    // fail.
    for (const size_t size : {50'000, 5'000}) {
        for (int i = 0; i < 10 && create(size)->status == 200; ++i) continue;
    }
    EXPECT_EQ(create(5'000)->status, 507);
    EXPECT_EQ(create(5'000, "Purchase")->status, 200) << "it is paid";
    EXPECT_EQ(client->Get("/api/assets")->status, 200) << "what is stored can be listed as a whole";
    // A full account can still rename and delete. The deleted note of 500,000 bytes then makes
    // room for one of 400,000.
    EXPECT_EQ(client->Patch(first, "name=y", FORM)->status, 200);
    EXPECT_EQ(client->Delete(first)->status, 200);
    EXPECT_EQ(create(400'000)->status, 200);
    // Another account can still store a large note, so the room is counted for each account.
    SignIn(options.demoEmail, options.demoPassword);
    EXPECT_EQ(create()->status, 200);
}

TEST_F(CloudTest, AnAccountsOldestMetricsMakeRoomForNewOnes) {
    const auto tell = [&](const std::string& what) {
        const Json metric{{"dataProject", what}, {"dataAsset", std::string(400'000, 'x')}};
        EXPECT_EQ(client->Post("/api/loggings", metric.dump(), "application/json")->status, 200);
    };
    // This is told before the new account signs in, so it isn't among the metrics that make room
    // for hers.
    tell("first");
    Register("ana@zelmora.local", "correcthorse");
    SignIn("ana@zelmora.local", "correcthorse");
    for (int i = 1; i <= 20; ++i) tell(std::to_string(i));

    std::vector<std::string> stored;
    Database database(options.data / "cloud.db");
    for (const Row& row : database.Rows("SELECT json_extract(record, '$.dataProject') FROM metrics"))
        stored.push_back(row.Text(0));
    // Of her 20 metrics the newest five stay, about 2 MB together. The older "first" stays as
    // well, because it belongs to another account.
    EXPECT_THAT(stored, testing::ElementsAre("first", "16", "17", "18", "19", "20"));
}

TEST_F(CloudTest, SmallMetricsGrowIntoNoLongListEither) {
    Database database(options.data / "cloud.db");
    // The rows go straight into the table, past the service and its limits. Each record is just
    // two characters, 20,000 in all, so their size gives no reason to drop them and only their
    // number can.
    database.Change(
        "WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 10000) "
        "INSERT INTO metrics (account, received, record) SELECT id, 0, '{}' FROM accounts, numbers "
        "WHERE email = ?",
        {options.demoEmail});
    const std::string metric = R"({"dataProject": 1, "dataAsset": 1})";
    // One ordinary metric is enough to set off the clearing of the whole surplus.
    EXPECT_EQ(client->Post("/api/loggings", metric, "application/json")->status, 200);
    EXPECT_LT(database.First("SELECT count(*) FROM metrics")->Number(0), 3000);
}

TEST_F(CloudTest, NothingLargeIsStoredForWhoeverHasGone) {
    const std::string metric = Json{{"dataProject", 1}, {"dataAsset", std::string(66'000, 'x')}}.dump();
    const std::string token = TokenOf(options.demoEmail, options.demoPassword);
    // A raw client has no session of its own, so the token goes into the head by hand.
    const std::string head = Post(
        "/api/loggings", "token: " + token + "\r\nContent-Length: " + std::to_string(metric.size()) + "\r\n");
    for (int i = 0; i < 30; ++i) RawClient(port).Say(head + metric);
    EXPECT_EQ(client->Post("/api/loggings", metric, "application/json")->status, 200);
    Database database(options.data / "cloud.db");
    // Thirty abandoned posts and one whose sender waits would make 31 rows. Fewer means that at
    // least one abandoned post was dropped.
    EXPECT_LT(database.First("SELECT count(*) FROM metrics")->Number(0), 31);
}

TEST_F(CloudTest, AnAccountsOldestOpenSavesMakeRoomForNewOnes) {
    const Json home = CreateAsset("scenelow");
    EXPECT_EQ(Upload(home, "first"), 200);
    std::vector<Json> saves;
    // Twenty open saves with 500,000 characters each come to 10 MB. The oldest has to give way, so
    // its address is unknown afterwards while the newest still takes its file.
    for (int i = 0; i < 20; ++i) saves.push_back(Json::parse(Save(home, std::string(500'000, 'x'))->body));
    EXPECT_EQ(Upload(saves.front(), "second"), 404);
    EXPECT_EQ(Upload(saves.back(), "second"), 200);
}

TEST_F(CloudTest, OthersGoOnAsSoonAsAChangeIsStored) {
    Database database(options.data / "another.db");
    auto change = std::make_unique<Database::Transaction>(database);
    // The transaction is committed but its object lives on. Whatever keeps others out must be let
    // go here and not in the destructor.
    change->Commit();
    const auto other = std::async(std::launch::async, [&] { database.Rows("SELECT 1"); });
    EXPECT_EQ(other.wait_for(std::chrono::minutes(1)), std::future_status::ready);
    // The future of std::async waits for its thread when it is destroyed, which happens before the
    // transaction's own turn. If the commit had kept the lock, the test would hang without this
    // line instead of failing.
    change.reset();
}

TEST_F(CloudTest, AnAccountFillsOnlyItsOwnShareOfTheDisk) {
    // The new limit holds from the restart on. One file of 600,000 bytes fits into it and two
    // don't.
    options.fileSpace = 1'000'000;
    Restart();
    Register("ana@zelmora.local", "correcthorse");
    SignIn("ana@zelmora.local", "correcthorse");
    const std::string home(600'000, 'x');
    const Json first = CreateAsset("scenelow"), second = CreateAsset("scenelow");
    std::optional<RawClient> slow(port);
    // The head alone announces 600,000 bytes, and the client waits for the 100 before it sends any
    // of them.
    slow->Say(Post(PathOf(first.at("fileUrl")), "Content-Length: 600000\r\nExpect: 100-continue\r\n"));
    EXPECT_THAT(slow->Hear(), StartsWith("HTTP/1.1 100"));
    EXPECT_EQ(Upload(second, home), 200) << "what is only announced takes no room";
    // The room is looked at again when the body begins. By now the other file is stored, and
    // 1,200,000 bytes would be too many.
    slow->Say("x");
    EXPECT_THAT(slow->Hear(), StartsWith("HTTP/1.1 507"));
    slow.reset();

    EXPECT_EQ(Upload(first, home), 507);
    const Json again = Json::parse(client->Patch(AddressOf(second), "name=x", FORM)->body);
    // The new file takes the place of the old one of the same size. Counted on top of it, it would
    // be refused like the one above.
    EXPECT_EQ(Upload(again, std::string(600'000, 'y')), 200) << "what is there can be saved again";
    EXPECT_EQ(client->Delete(AddressOf(second))->status, 200);
    // This address has been refused twice for lack of room and still takes the file once there is
    // some.
    EXPECT_EQ(Upload(first, home), 200);
}

TEST_F(CloudTest, AnUploadHasToGetOn) {
    const RawClient slow(port);
    slow.Say(Post(PathOf(CreateAsset("scenelow").at("fileUrl")), "Content-Length: 1000000\r\n"));
    const auto start = std::chrono::steady_clock::now();
    // At a byte a second the upload would take more than 11 days, though the client is never
    // silent for long. The two minutes end the loop if the server doesn't hang up.
    while (!slow.HasHungUp() && std::chrono::steady_clock::now() < start + std::chrono::minutes(2)) {
        slow.Say("x");
        std::this_thread::sleep_for(std::chrono::seconds(1));
    }
    EXPECT_LT(std::chrono::steady_clock::now(), start + std::chrono::minutes(1));
}

TEST_F(CloudTest, WhatIsDeletedGivesItsRoomBack) {
    const auto size = [this] { return std::filesystem::file_size(options.data / "cloud.db"); };
    const auto before = size();
    const auto stored =
        client->Post("/api/assets", "name=x&type=note&note=" + std::string(500'000, 'x'), FORM);
    EXPECT_GT(size(), before + 400'000);
    client->Delete(AddressOf(Json::parse(stored->body)));
    // The file itself has to shrink. Space that is merely marked as free for reuse would leave its
    // size where it was.
    EXPECT_LT(size(), before + 100'000);
}

// Each of many new accounts takes all it can get.
TEST(DiskReserve, WhoeverStoresLittleCanSaveWhenOthersHaveFilledTheDisk) {
    constexpr uintmax_t MEGABYTE = 1 << 20;
    uintmax_t free = 10'000 * MEGABYTE;
    for (int account = 0; account < 30; ++account) {
        // Each account asks for all that is free and comes down by a hundredth at a time, from
        // 10,000 MB to 9,900 and then 9,801, until it is let in. It thus gets nearly the most that
        // the rule allows.
        uintmax_t taken = free;
        while (!LeavesRoomToOthers(free, taken, taken)) taken -= taken / 100;
        free -= taken;
    }
    // After 30 such accounts, somebody with little must still get a megabyte in.
    EXPECT_TRUE(LeavesRoomToOthers(free, MEGABYTE, 5 * MEGABYTE)) << free / MEGABYTE;
}

TEST_F(CloudTest, WhatAnAccountStoresIsKnownWithoutCounting) {
    const Json home = CreateAsset("scenelow"), other = CreateAsset("scenelow");
    EXPECT_EQ(Upload(home, "home"), 200);
    EXPECT_EQ(Upload(other, "another home"), 200);
    // The larger file replaces the first one, and the other asset goes with its file. Only 13
    // bytes should then be on the account: an old "home" left in the count would make 17.
    EXPECT_EQ(Upload(Json::parse(Save(home, "x")->body), "a larger home"), 200);
    EXPECT_EQ(client->Delete(AddressOf(other))->status, 200);
    for (const char* city : {"Madrid", "Burgos"})
        client->Post("/api/assets", httplib::Params{{"name", "x"}, {"type", "deliveryData"}, {"city", city}});
    Restart();  // brings the demos up to date

    Database database(options.data / "cloud.db");
    const auto known =
        database.First("SELECT record_bytes, file_bytes FROM accounts WHERE email = ?", {options.demoEmail});
    // The sum over the records is what the running total must agree with. The two types left out
    // here don't count towards an account.
    const auto counted = database.First(
        "SELECT sum(size) FROM assets JOIN accounts ON author = accounts.id WHERE email = ? "
        "AND type NOT IN ('demoScene', 'fileFormData')",
        {options.demoEmail});
    EXPECT_EQ(known->Text(0), counted->Text(0));
    EXPECT_EQ(known->Number(1), std::string("a larger home").size());
}

TEST_F(CloudTest, NobodyFillsTheMailboxWithLetters) {
    const auto send = [this] {
        const httplib::Params letter{{"email", "a@b.es"}, {"subject", "Hola"}};
        return client->Post("/site/soporteform/", letter)->status;
    };
    // Only letters that were accepted are counted. The bound of 1000 ends the loop if no refusal
    // comes.
    int sent = 0;
    while (sent < 1000 && send() == 200) ++sent;
    EXPECT_GE(sent, 50);
    EXPECT_LT(sent, 100);
    for (int i = 0; i < 20; ++i) {
        client->Post("/site/requestpassw/", httplib::Params{{"email", options.demoEmail}});
    }
    const std::filesystem::directory_iterator letters(options.data / "mail");
    // The answers to the 20 password requests aren't looked at. The folder shows how many letters
    // were really written: at most five more than those above.
    EXPECT_LE(std::distance(begin(letters), end(letters)), sent + 5);

    client = std::make_unique<httplib::Client>("127.0.0.1", port);
    // A new client with another loopback address looks like a different sender, so the limit has
    // to be counted by address.
    client->set_interface("127.0.0.2");  // somebody elsewhere
    EXPECT_EQ(send(), 200);
}

std::string SignInOf(const std::string& email) {
    const std::string form = "email=" + email + "&password=wrong&sessionDuration=60";
    return Post("/api/auth/signin", "Content-Length: " + std::to_string(form.size()) + "\r\n") + form;
}

TEST_F(CloudTest, NoPasswordIsCheckedForWhoeverHasHungUp) {
    // If these 30 were checked, they would be wrong guesses for this account from this address,
    // far more than the few that go through without delay. The right password would then be
    // refused as well.
    for (int i = 0; i < 30; ++i) RawClient(port).Say(SignInOf(options.demoEmail));
    EXPECT_NE(TokenOf(options.demoEmail, options.demoPassword), "") << "they counted as wrong guesses";
}

TEST_F(CloudTest, WhoeverHasSignedInFromHereDoesntWaitBehindStrangers) {
    std::vector<RawClient> strangers;
    for (int i = 0; i < 60; ++i) {
        strangers.emplace_back(port);
        // Each stranger uses a different email, so the delay for repeated guesses at one account
        // plays no part. They stay connected and wait for their answers.
        strangers.back().Say(SignInOf("nobody" + std::to_string(i)));
    }
    EXPECT_NE(TokenOf(options.demoEmail, options.demoPassword), "");
    // At least one stranger must still be waiting. If all had been answered by now, the sign-in
    // could simply have come after them.
    EXPECT_FALSE(std::all_of(strangers.begin(), strangers.end(), std::mem_fn(&RawClient::HasAnswer)));
}

TEST_F(CloudTest, NewcomersDontWaitBehindStrangersEither) {
    // She is registered but hasn't signed in from here before, which sets this case apart from the
    // one above.
    Register("ana@zelmora.local", "correcthorse");
    std::vector<RawClient> strangers;
    for (int i = 0; i < 60; ++i) {
        strangers.emplace_back(port);
        strangers.back().Say(SignInOf("nobody" + std::to_string(i)));
    }
    EXPECT_NE(TokenOf("ana@zelmora.local", "correcthorse"), "");
    EXPECT_FALSE(std::all_of(strangers.begin(), strangers.end(), std::mem_fn(&RawClient::HasAnswer)));
}

TEST_F(CloudTest, GuessingGetsSlowForTheGuesserAlone) {
    Register("ana@zelmora.local", "correcthorse");
    const auto attempt = [&](const std::string& email, const std::string& password) {
        const httplib::Params form{{"email", email}, {"password", password}, {"sessionDuration", "60"}};
        return client->Post("/api/auth/signin", form)->status;
    };
    // The sixth comes after a second at the earliest, each further one after twice as long: on a busy machine
    // that may have passed.
    int guesses = 0;
    const std::time_t begin = std::time(nullptr);
    // A wrong password is answered with 200 too, so the loop ends when an attempt isn't let
    // through. The two spellings take turns and have to count as one account.
    while (guesses < 12 && attempt(guesses % 2 ? "Ana@zelmora.local" : "ana@zelmora.local", "wrong") == 200)
        ++guesses;
    EXPECT_GE(guesses, 5);
    // Five guesses need no time, six need a second, and eight need 1 + 2 + 4 = 7 seconds. More
    // guesses than the clock allows would mean that the delay doesn't hold.
    EXPECT_LE((1 << std::max(guesses - 5, 0)) - 1, std::time(nullptr) - begin);
    // The delay covers neither another account from the same address nor, below, the same account
    // from another address.
    EXPECT_EQ(attempt(options.demoEmail, options.demoPassword), 200);

    client = std::make_unique<httplib::Client>("127.0.0.1", port);
    client->set_interface("127.0.0.2");  // somebody elsewhere
    EXPECT_EQ(attempt("ana@zelmora.local", "correcthorse"), 200);
}

// A foreign page can call this computer by a name of its own, and the browser then lets it read the answers.
TEST_F(CloudTest, ItAnswersOnlyToItsOwnNames) {
    // One name is set, yet localhost and plain IP addresses are accepted beside it. Case and port
    // don't matter.
    options.names = {"casa.example"};
    Restart();
    const auto statusFor = [&](const std::string& host) {
        return client->Get("/api/appConfig/appSetting", {{"Host", host}})->status;
    };
    for (const char* own :
         {"localhost", "LocalHost:8080", "127.0.0.1:1", "[::1]:8080", "192.168.1.20", "casa.example"}) {
        EXPECT_EQ(statusFor(own), 200) << own;
    }
    // Several of these begin with a name or address that is accepted, so comparing the beginning
    // isn't enough. The others have something unreadable in place of a host or a port.
    for (const char* foreign : {"evil.example", "localhost.evil.example", "127.0.0.1.evil.example", "\xFF",
                                "[", "127.0.0.1:\xFF", "127.0.0.1:80/elsewhere", "[::1]\xFF"}) {
        EXPECT_EQ(statusFor(foreign), 421) << foreign;
    }
}

// A mail goes to somebody else than who asks for it, and any name can stand in a request.
TEST(HostNames, LinksInMailsLeadToThisServiceOnly) {
    // Without set names, an IP address in the request is kept and any other host gives way to the
    // service's own address. With set names, a listed one is kept if its port is 8080 or left out.
    // Everything else, even localhost, gets the first name with the port of the service.
    const std::vector<std::string> none, two{"casa.example", "tienda.example"};
    for (const auto& [names, host, address] :
         std::vector<std::tuple<std::vector<std::string>, std::string, std::string>>{
             {none, "192.168.1.20:8080", "192.168.1.20:8080"},
             {none, "evil.example", "192.168.1.20:8080"},
             {two, "tienda.example:8080", "tienda.example:8080"},
             {two, "tienda.example", "tienda.example"},  // behind a proxy
             {two, "tienda.example:99", "casa.example:8080"},
             {two, "localhost:8080", "casa.example:8080"},
             {two, "evil.example", "casa.example:8080"}}) {
        Options options;
        options.names = names;
        EXPECT_EQ(AddressForMails(options, host, "192.168.1.20:8080"), "http://" + address) << host;
    }
}

TEST_F(CloudTest, ThePublishedPasswordOpensNothingToOthers) {
    const Options local = options;
    // This token is from the time when the published password still worked. It has to stop working
    // along with the password.
    const std::string early = TokenOf(local.demoEmail, local.demoPassword);
    const auto opens = [&](const std::string& password) {
        return !TokenOf(local.demoEmail, password).empty();
    };
    options.names = {"casa.example"};
    // The warning is written while the service starts, so the capture has to begin before the
    // restart.
    testing::internal::CaptureStderr();
    Restart();
    EXPECT_THAT(testing::internal::GetCapturedStderr(), HasSubstr("ZELMORA_DEMO_PASSWORD"));
    EXPECT_FALSE(opens(local.demoPassword));
    EXPECT_EQ(client->Get("/api/assets", {{"token", early}})->status, 401);

    options.demoPassword = "correcthorse";
    Restart();
    EXPECT_TRUE(opens("correcthorse"));
    // With the local options back, the published password works again, so neither change is for
    // good.
    options = local;
    Restart();
    EXPECT_TRUE(opens(local.demoPassword));

    for (const char* host : {"127.0.0.1", "127.0.1.1", "localhost", "::1"}) {
        options.host = host;
        EXPECT_FALSE(IsOpenToOthers(options)) << host;
    }
    // The first two listen on every interface. The last begins like a loopback address but is a
    // name, which may lead anywhere.
    for (const char* host : {"0.0.0.0", "::", "192.168.1.20", "127.example"}) {
        options.host = host;
        EXPECT_TRUE(IsOpenToOthers(options)) << host;
    }
}

TEST_F(CloudTest, AddressesThatAreNoTextReachNobody) {
    testing::internal::CaptureStderr();
    const std::string product = "/retailers/tolm/api/es/es/products/sofa-duna";
    // The plain address exists, so the two refusals after it are due to the added bytes alone.
    EXPECT_EQ(client->Get(product)->status, 200);
    EXPECT_EQ(client->Get(product + "-%FF%9B")->status, 404);
    EXPECT_EQ(client->Get(product + "%1B%5B2J")->status, 404);
    EXPECT_EQ(client->Get("/retailers/orvanta/hogar/search/?s=%FF")->status, 400);
    EXPECT_EQ(testing::internal::GetCapturedStderr(), "") << "the operator's console shows nothing of it";
}

TEST_F(CloudTest, PrivateAnswersStayInNoCache) {
    EXPECT_EQ(client->Get("/api/assets")->get_header_value("Cache-Control"), "no-store");
    // The header is also there when the address names no asset.
    EXPECT_EQ(client->Get("/api/assets/unknown")->get_header_value("Cache-Control"), "no-store");
}

TEST_F(CloudTest, NobodyWritesHeadersIntoAMail) {
    const auto send = [&](const std::string& email, const std::string& subject) {
        return client->Post("/site/soporteform/", httplib::Params{{"email", email}, {"subject", subject}})
            ->status;
    };
    EXPECT_EQ(send("a@b.es", "Hola"), 200);
    // A line break ends a mail header, so the rest would become a header of its own. A bare line
    // feed is refused as well as the full pair.
    EXPECT_EQ(send("a@b.es\nBcc: x@y.es", "Hola"), 400);
    EXPECT_EQ(send("a@b.es", "Hola\r\nBcc: x@y.es"), 400);
}

TEST_F(CloudTest, PagesSpeakTheVisitorsLanguage) {
    const auto read = [&](const httplib::Headers& headers) { return client->Get("/site/", headers)->body; };
    // The regional es-MX gets the Spanish page, and a language without pages, such as fr, gets the
    // English one. Below, the cookie wins over the header.
    EXPECT_THAT(read({{"Accept-Language", "es-MX,en;q=0.9"}}),
                AllOf(HasSubstr("lang=\"es\""), HasSubstr("Acerca de")));
    EXPECT_THAT(read({{"Accept-Language", "fr"}}), AllOf(HasSubstr("lang=\"en\""), HasSubstr("About")));
    EXPECT_THAT(read({{"Accept-Language", "es"}, {"Cookie", "a=b; language=en"}}), HasSubstr("About"))
        << "as was chosen in the application";
}

TEST_F(CloudTest, PagesRunOnlyWhatIsOurs) {
    const auto page = client->Get("/site/soporteform/");
    // No other page may show this one in a frame.
    EXPECT_THAT(page->get_header_value("Content-Security-Policy"), HasSubstr("frame-ancestors 'none'"));
    using std::filesystem::perms;
    // The permissions must be exactly these: other users of the computer can't even read the
    // database.
    EXPECT_EQ(std::filesystem::status(options.data / "cloud.db").permissions(),
              perms::owner_read | perms::owner_write);
}

}  // namespace
}  // namespace cloud
