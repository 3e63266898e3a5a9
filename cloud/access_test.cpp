// Who may do what, for every address of the service.
#include <gmock/gmock.h>

#include <array>
#include <ctime>

#include "cloud/cloud_test.h"
#include "cloud/database.h"
#include "cloud/secrets.h"
#include "cloud/service.h"

namespace cloud {
namespace {

// Later ones come first: what the owner does may change something.
const std::array ROLES{"owner", "colleague", "stranger", "nobody", "expired sign-in"};

struct Case {
    std::string method, path;
    std::array<int, ROLES.size()> statuses;
    std::string body = "";
};

constexpr std::array EVERYBODY{200, 200, 200, 200, 200}, SIGNED_IN{200, 200, 200, 401, 401},
    TEAM{200, 200, 404, 401, 401}, OWNER{200, 403, 404, 401, 401}, OWNER_OF_SHARED{200, 403, 403, 401, 401},
    PERSONAL{200, 404, 404, 401, 401}, UNKNOWN{404, 404, 404, 404, 404}, KEY_NEEDED{401, 401, 401, 401, 401};

class AccessTest : public CloudTest {
protected:
    AccessTest() {
        WriteWebFile("index.html", "start");
        Register("colega@zelmora.local", "correcthorse");
        Register("ajena@zelmora.local", "correcthorse");
        Database database(options.data / "cloud.db");
        database.Change(
            "UPDATE accounts SET team = (SELECT team FROM accounts WHERE email = ?) WHERE email = ?",
            {options.demoEmail, "colega@zelmora.local"});
        const std::string expired = TokenOf(options.demoEmail, options.demoPassword);
        database.Change("UPDATE sessions SET expires = 1 WHERE token_hash = ?", {Fingerprint(expired)});
        tokens = {TokenOf(options.demoEmail, options.demoPassword),
                  TokenOf("colega@zelmora.local", "correcthorse"),
                  TokenOf("ajena@zelmora.local", "correcthorse"), "", expired};
    }

    int StatusOf(const Case& asked, const std::string& token) {
        httplib::Request request;
        request.method = asked.method;
        request.path = asked.path;
        request.body = asked.body;
        if (!token.empty()) request.set_header("token", token);
        if (asked.method != "GET") {
            request.set_header("Content-Length", std::to_string(asked.body.size()));
        }
        httplib::Client visitor("127.0.0.1", port);
        visitor.set_read_timeout(60);
        return visitor.send(request)->status;
    }

    std::string CreateWithFile(const std::string& type, const std::string& shared) {
        const Json asset = CreateAsset(type, shared);
        EXPECT_EQ(Upload(asset, "home"), 200);
        return asset.at("_id");
    }

    // Of a database as an earlier version has left it.
    void UpgradeAgain(Database& database) {
        for (const char* index : {"projects_by_thumbnail", "catalogue_by_model", "assets_by_product"})
            database.Rows(std::string("DROP INDEX ") + index);
        database.Rows("ALTER TABLE jobs DROP COLUMN cost");
        database.Rows("PRAGMA user_version = 10");
        Restart();
    }

    std::array<std::string, ROLES.size()> tokens;
};

TEST_F(AccessTest, ATeamSavesItsProjectsTogether) {
    const Json home = CreateAsset("scenelow");
    EXPECT_EQ(Upload(home, "first"), 200);
    client->set_default_headers({{"token", tokens[1]}});
    const Json picture = CreateAsset("sceneThumbnail");
    const Json saved =
        Json::parse(Save(home, "Ours&thumbnailId=" + picture.at("_id").get<std::string>())->body);
    EXPECT_EQ(Upload(saved, "second"), 200);

    client->set_default_headers({{"token", tokens[0]}});
    EXPECT_EQ(client->Get(AddressOf(home) + "/file")->body, "second");
    EXPECT_EQ(Json::parse(client->Get(AddressOf(home))->body).at("author"), home.at("author"));
    EXPECT_EQ(Save(home, "Mine")->status, 409) << "nobody overwrites what a colleague has saved meanwhile";
    EXPECT_EQ(client->Delete(AddressOf(picture))->status, 200) << "it goes with the project";
    EXPECT_EQ(client->Delete(AddressOf(home))->status, 200);
}

TEST_F(AccessTest, OnlyItsOwnPictureFollowsAProject) {
    const std::string formType = "application/x-www-form-urlencoded";
    const auto signInAs = [&](size_t role) { client->set_default_headers({{"token", tokens[role]}}); };
    const auto naming = [](const Json& picture) {
        return "&thumbnailId=" + picture.at("_id").get<std::string>();
    };
    const auto create = [&](const std::string& form, const Json& picture) {
        return Json::parse(client->Post("/api/assets", "name=x&" + form + naming(picture), formType)->body);
    };
    const auto change = [&](const Json& asset, const std::string& form) {
        return client->Patch(AddressOf(asset), form, formType)->status;
    };
    enum { AUTHOR, COLLEAGUE, STRANGER };  // of ROLES
    const auto isOpen = [&](const Json& asset) {
        return StatusOf({"GET", AddressOf(asset), {}}, tokens[STRANGER]) == 200;
    };
    const Json picture = CreateAsset("sceneThumbnail"), secret = create("type=scenelow", picture),
               home = CreateAsset("scenelow", "1"), render = CreateAsset("renderButtonsJson"),
               published = CreateAsset("sceneThumbnail");
    create("type=demoScene", published);
    EXPECT_EQ(secret.at("thumbnailId"), picture.at("_id"));

    signInAs(COLLEAGUE);
    for (const Json& other : {secret, picture, render}) {
        EXPECT_EQ(change(home, "name=x" + naming(other)), 200);
        create("type=scenelow&shared=1", other);
        EXPECT_FALSE(isOpen(other)) << other;
        EXPECT_EQ(client->Delete(AddressOf(other))->status, 403) << other;
    }
    EXPECT_TRUE(isOpen(published));
    EXPECT_EQ(change(picture, "name=x"), 200);
    EXPECT_EQ(change(published, "name=x"), 403) << "only the author saves a demo";

    const Json colleagues = CreateAsset("sceneThumbnail");
    EXPECT_EQ(change(home, "name=x" + naming(colleagues)), 200);
    EXPECT_TRUE(isOpen(colleagues));
    signInAs(AUTHOR);
    EXPECT_EQ(change(home, "name=y" + naming(colleagues)), 200);
    EXPECT_TRUE(isOpen(colleagues)) << "the author goes on with it";
    EXPECT_EQ(client->Delete(AddressOf(colleagues))->status, 200);
}

TEST_F(AccessTest, OlderRecordsKeepOnlyTheirOwnPictures) {
    Database database(options.data / "cloud.db");
    const auto store = [&](const std::string& id, const std::string& type, const std::string& author,
                           const std::string& picture) {
        const Json record{{"_id", id}, {"name", id}, {"type", type}, {"thumbnailId", picture}};
        database.Change(
            "INSERT INTO assets (id, author, record) SELECT ?, id, ? FROM accounts WHERE email = ?",
            {id, record.dump(), author + "@zelmora.local"});
    };
    store("secret", "scenelow", "demo", "own");
    for (const char* picture : {"own", "colleague's"})
        store(picture, "sceneThumbnail", picture == std::string("own") ? "demo" : "colega", picture);
    store("saved by a colleague", "scenelow", "demo", "colleague's");
    store("opens a project", "scenelow", "demo", "secret");
    store("takes a picture", "scenelow", "colega", "own");
    store("takes a stranger's", "scenelow", "ajena", "own");
    const auto openSave = [&](const std::string& name, const std::string& picture) {
        const Json home = CreateAsset("scenelow");
        EXPECT_EQ(Upload(home, "first"), 200);
        const Json save = Json::parse(Save(home, name)->body);
        database.Change(
            "UPDATE uploads SET changes = json_set(changes, '$.thumbnailId', ?) "
            "WHERE owner = ? AND changes <> ''",
            {picture, home.at("_id").get<std::string>()});
        return save;
    };
    const std::vector<Json> saves{openSave("saves its own", "own"), openSave("saves another", "colleague's")};
    UpgradeAgain(database);
    for (const Json& save : saves) EXPECT_EQ(Upload(save, "second"), 200);
    std::map<std::string, std::string> pictures;
    for (const Row& row : database.Rows(
             "SELECT json_extract(record, '$.name'), json_extract(record, '$.thumbnailId') FROM assets "
             "WHERE type = 'scenelow'"))
        pictures[row.Text(0)] = row.Text(1);
    EXPECT_THAT(pictures,
                testing::UnorderedElementsAre(
                    testing::Pair("secret", "own"), testing::Pair("saved by a colleague", "colleague's"),
                    testing::Pair("opens a project", ""), testing::Pair("takes a picture", ""),
                    testing::Pair("takes a stranger's", ""), testing::Pair("saves its own", "own"),
                    testing::Pair("saves another", "")));
}

TEST_F(AccessTest, ATeamsManyPicturesKeepNobodyWaiting) {
    const std::string address = AddressOf(CreateAsset("sceneThumbnail"));
    Database database(options.data / "cloud.db");
    // One has made the pictures of the other's projects.
    database.Change(
        "WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 1200) "
        "INSERT INTO assets (id, author, record) SELECT n, accounts.id, iif(n % 2, "
        "json_object('type', 'sceneThumbnail'), "
        "json_object('type', 'scenelow', 'thumbnailId', CAST(n - 1 AS TEXT), 'note', ?)) "
        "FROM numbers JOIN accounts ON email = iif(n % 2, ?, 'colega@zelmora.local')",
        {std::string(40'000, 'x'), options.demoEmail});
    const auto secondsFor = [](const std::function<void()>& work) {
        const std::clock_t start = std::clock();  // of this process alone, however busy the machine is
        work();
        return static_cast<double>(std::clock() - start) / CLOCKS_PER_SEC;
    };
    const auto secondsToDelete = [&](const std::string& path, int status) {
        return secondsFor([&] {
            for (int i = 0; i < 100; ++i) EXPECT_EQ(StatusOf({"DELETE", path, {}}, tokens[1]), status);
        });
    };
    EXPECT_LT(secondsToDelete(address, 403) - secondsToDelete("/api/assets/unknown", 404), 1);
    EXPECT_LT(secondsFor([&] { UpgradeAgain(database); }), 5);
}

TEST_F(AccessTest, EveryAddressOpensToWhomItShould) {
    const std::string own = "/api/assets/" + CreateWithFile("scenelow", "0"),
                      shared = "/api/assets/" + CreateWithFile("scenelow", "1"),
                      address = "/api/assets/" + CreateWithFile("deliveryData", "0"),
                      copy = "/api/scenes/" + own.substr(own.rfind('/') + 1) + "/uploadURL",
                      job = "/api/jobs/cocina",
                      picture = job + "/render/1/files/Cocina,%20desde%20la%20mesa.jpg";
    const std::string pictureUrl = Json::parse(client->Get(picture)->body).at("fileUrl");
    const std::string retailer = "/retailers/orvanta", form = "name=x&type=y",
                      metric = R"({"dataProject": 1, "dataAsset": 1})";

    const std::vector<Case> cases{
        {"GET", "/api/assets", SIGNED_IN},
        {"POST", "/api/assets", SIGNED_IN, form},
        {"POST", "/api/assets", {200, 403, 403, 401, 401}, "name=x&type=demoScene"},
        {"POST", "/api/assets/search", SIGNED_IN, "[]"},
        {"GET", own, TEAM},
        {"GET", shared, SIGNED_IN},
        {"GET", address, PERSONAL},
        {"GET", "/api/assets/compra-demo-1", PERSONAL},
        {"GET", own + "/file", TEAM},
        {"GET", shared + "/file", SIGNED_IN},
        {"GET", address + "/file", PERSONAL},
        {"GET", own + "/fileInfo", TEAM},
        {"GET", shared + "/fileInfo", SIGNED_IN},
        {"GET", copy, TEAM},
        {"PATCH", own, TEAM, "name=x"},
        {"PATCH", own, {400, 403, 404, 401, 401}, "type=Purchase"},
        {"PATCH", own, OWNER, "type=note"},
        {"PATCH", shared, {200, 200, 403, 401, 401}, "name=x"},
        {"PATCH", address, PERSONAL, "name=x"},
        {"PATCH", address, {400, 404, 404, 401, 401}, "type=note"},
        {"DELETE", own, OWNER},
        {"DELETE", shared, OWNER_OF_SHARED},
        {"DELETE", address, PERSONAL},
        {"POST", "/api/uploads/unknown", UNKNOWN, "home"},

        {"GET", "/api/jobs", SIGNED_IN},
        {"POST", "/api/jobs", {400, 400, 400, 401, 401}, "{}"},
        {"GET", job, TEAM},
        {"GET", job + "/render/1/files/", TEAM},
        {"GET", picture, TEAM},
        {"GET", picture + "/fileInfo", TEAM},
        {"GET", pictureUrl.substr(pictureUrl.find("/files/")), EVERYBODY},
        {"GET", "/files/renders/cocina/picture.jpg", UNKNOWN},
        {"POST", job + "/render", OWNER, "\"\""},
        {"POST", job + "/render/1/forceStop", OWNER, "\"\""},
        {"DELETE", job, OWNER},

        {"POST", "/api/objects/search", SIGNED_IN, "[]"},
        {"POST", "/api/objects/upload/", {200, 403, 403, 401, 401}, "path=a/b.png"},
        {"GET", "/api/objects/sofa-alba-azul", SIGNED_IN},
        {"GET", "/api/objects/sofa-alba-azul/file?file=thumbnail.png", SIGNED_IN},
        {"GET", "/files/brands/orv.png", EVERYBODY},
        {"POST", "/api/loggings", SIGNED_IN, metric},

        {"GET", "/api/appConfig/appSetting", {200, 200, 200, 200, 401}},
        {"GET", "/api/appConfig/renderConfig", EVERYBODY},
        {"GET", "/bundles/Production/UIStyleOrv", EVERYBODY},
        {"GET", "/bundles/Production/SystemDataOrv", EVERYBODY},
        {"GET", "/texts/zelmora.csv", EVERYBODY},
        {"GET", "/", EVERYBODY},

        {"POST", retailer + "/oauth2/token", KEY_NEEDED, "client_id=x"},
        {"GET", retailer + ":443/services/pallistore-stock-price/v1/pallistore_stockprice_v1", KEY_NEEDED},
        {"GET", retailer + ":443/products/pallistore/statusflow/v1/1.0.0/statusflow", KEY_NEEDED},
        {"GET", retailer + "/hogar/search/?s=x", EVERYBODY},
        {"GET", "/retailers/tolm/api/es/es/products/x", EVERYBODY},

        {"POST", "/site/v_registerpre.php", {403, 403, 403, 403, 403}, "client=x"},
        {"GET", "/site/", EVERYBODY},
        {"GET", "/site/condiciones/", EVERYBODY},
        {"GET", "/site/requestpassw/", EVERYBODY},
        {"POST", "/site/requestpassw/", EVERYBODY, "email=nobody"},
        {"GET", "/site/requestpassw/unknown", UNKNOWN},
        {"POST", "/site/requestpassw/unknown", UNKNOWN, "password=correcthorse"},
        {"GET", "/site/soporteform/", EVERYBODY},
        {"POST", "/site/soporteform/", EVERYBODY, "email=a@b.es&subject=x"},

        {"GET", "/gateway/users/me/checkCloudCredits", SIGNED_IN},
        {"POST", "/api/auth/signin", {400, 400, 400, 400, 400}, "email=x"},
        {"POST", "/api/users/logout", SIGNED_IN, "email=x"},
    };
    for (const Case& asked : cases) {
        for (size_t role = ROLES.size(); role-- > 0;) {
            EXPECT_EQ(StatusOf(asked, tokens[role]), asked.statuses[role])
                << ROLES[role] << ' ' << asked.method << ' ' << asked.path;
        }
    }

    Options other = options;
    other.data = folder.path / "other";
    Service service(other);
    Routes routes(service);
    AddAll(routes);
    for (size_t i = 0; i < routes.All().size(); ++i) {
        const Routes::Route& route = routes.All()[i];
        EXPECT_TRUE(std::any_of(cases.begin(), cases.end(),
                                [&](const Case& asked) {
                                    const std::string path = asked.path.substr(0, asked.path.find('?'));
                                    return asked.method == route.method &&
                                           std::regex_match(*DecodePath(path), route.pattern);
                                }))
            << "this table lacks an address: number " << i + 1 << " of those that the service adds, a "
            << route.method;
    }
}

}  // namespace
}  // namespace cloud
