// The service over real HTTP, as its clients meet it.
#include <gmock/gmock.h>

#include <set>
#include <sstream>

#include "cloud/cloud_test.h"
#include "cloud/database_copy.h"
#include "cloud/file_store.h"
#include "engine/io/http.h"

namespace cloud {
namespace {

using testing::HasSubstr;
using testing::StartsWith;

TEST_F(CloudTest, AFileMakesTheWholeRound) {
    const Json created = CreateAsset("scenelow");
    const std::string address = "/api/assets/" + created.at("_id").get<std::string>();
    std::string bytes(300'000, '\0');
    // The remainder of i * 7 repeats every 256 bytes, and i / 256 shifts it by one each time: byte
    // 0 is 0, byte 256 is 1793, which is 1 in a char. Neighbouring blocks that were swapped or
    // sent twice would show.
    for (size_t i = 0; i < bytes.size(); ++i) bytes[i] = static_cast<char>(i * 7 + i / 256);

    EXPECT_EQ(client->Get(address + "/file")->status, 404);
    EXPECT_EQ(Upload(created, bytes), 200);
    EXPECT_EQ(Upload(created, "again"), 404) << "an upload address is good for one file";
    EXPECT_EQ(client->Get(address + "/file")->body, bytes);
    // The size is text in the answer, not a number.
    EXPECT_EQ(Json::parse(client->Get(address + "/fileInfo")->body).at("size"), "300000");

    const auto patched =
        client->Patch(address, "name=Cocina+%26+sal%C3%B3n&shared=1", "application/x-www-form-urlencoded");
    // The form's + is a space, %26 an ampersand and %C3%B3 an ó. The type wasn't sent and must
    // stay; `shared` was sent as text and comes back as a number.
    const Json record = Json::parse(patched->body);
    EXPECT_EQ(record.at("name"), "Cocina & salón");
    EXPECT_EQ(record.at("type"), "scenelow");
    EXPECT_EQ(record.at("shared"), 1);
    EXPECT_EQ(client->Get(address + "/file")->body, bytes)
        << "the old file stays until the new one is complete";
    // The first upload address is used up, but the answer to the PATCH can be uploaded to again.
    EXPECT_EQ(Upload(record, "second"), 200);
    EXPECT_EQ(client->Get(address + "/file")->body, "second");

    const std::string readable = "/api/scenes/" + created.at("_id").get<std::string>() + "/uploadURL";
    const Json copy = Json::parse(client->Get(readable)->body);
    EXPECT_EQ(client->Post(PathOf(copy.at("fileURL")), "{}", "application/json")->status, 200);
    EXPECT_EQ(client->Get(address + "/file")->body, "second") << "its readable copy lies beside it";

    EXPECT_EQ(client->Delete(address)->status, 200);
    EXPECT_EQ(client->Get(address)->status, 404);
    const std::filesystem::directory_iterator files(options.data / "files");
    // Deleting the asset must also take its second file and the readable copy along, and the first
    // file must have gone when it was replaced. Any of them left behind would raise this count.
    EXPECT_EQ(std::distance(begin(files), end(files)), 2) << "those of the demo home";
}

TEST_F(CloudTest, TheDemoAccountHasRendersWithTheirFilesUntilItDeletesThem) {
    const auto renders = [this] {
        return Json::parse(client->Get("/api/assets?typeFilter=renderButtonsJson")->body);
    };
    const Json before = renders();
    ASSERT_GE(before.size(), 3u);
    for (const Json& render : before) {
        const std::string files = "/api/jobs/" + render.at("jobId").get<std::string>() + "/render/1/files/";
        const Json names = Json::parse(client->Get(files)->body);
        const std::string file = files + engine::Http::Escape(names.at(0).get<std::string>());
        const std::string address = Json::parse(client->Get(file)->body).at("fileUrl");
        // The address is absolute, so it is cut down to its path. The new client sends no token:
        // the address alone must open the picture.
        const auto picture = httplib::Client("127.0.0.1", port).Get(address.substr(address.find("/files/")));
        const bool isRaw = names.at(0).get<std::string>().ends_with(".exr");
        // OpenEXR files begin with the bytes "v/1" and 1, JPEG files with FF D8.
        EXPECT_THAT(picture->body, StartsWith(isRaw ? "v/1\x01" : "\xFF\xD8")) << names;
        EXPECT_EQ(Json::parse(client->Get(file + "/fileInfo")->body).at("size"),
                  std::to_string(picture->body.size()));
        EXPECT_EQ(client->Get(files + "other.jpg")->status, 404);
    }
    EXPECT_EQ(client->Get("/api/jobs/other/render/1/files/")->status, 404);

    client->Delete(AddressOf(before[0]));
    // The next start fills the demo renders again, so the service has to remember which of them
    // was deleted, or it would come back.
    Restart();
    SignIn(options.demoEmail, options.demoPassword);
    EXPECT_EQ(renders().size(), before.size() - 1);
}

TEST_F(CloudTest, OnlyAKnownTokenOpensTheDoor) {
    const std::string asset = "/api/assets/" + CreateAsset("scenelow").at("_id").get<std::string>();
    // Each call uses a new client, so that nothing but the token given here can open the asset.
    const auto statusWith = [&](const std::string& token) {
        httplib::Client visitor("127.0.0.1", port);
        return visitor.Get(asset, {{"token", token}})->status;
    };
    EXPECT_EQ(statusWith(""), 401);
    EXPECT_EQ(statusWith("zzzz"), 401);
    EXPECT_EQ(TokenOf(options.demoEmail, "wrong"), "");
    // An unknown e-mail with the demo's password gets no token, just as a known one with a wrong
    // password gets none.
    EXPECT_EQ(TokenOf("nobody@zelmora.local", "zelmora-demo"), "");

    const std::string token = TokenOf(options.demoEmail, options.demoPassword);
    EXPECT_EQ(statusWith(token), 200);
    httplib::Client leaving("127.0.0.1", port);
    // The token is still the same text afterwards; signing out must make the service forget it,
    // not only the client.
    leaving.Post("/api/users/logout", {{"token", token}}, httplib::Params{{"email", options.demoEmail}});
    EXPECT_EQ(statusWith(token), 401);
}

TEST_F(CloudTest, PeopleSeeWhatIsTheirsSharedOrADemo) {
    const Json demoRecord = CreateAsset("demoScene");
    Upload(demoRecord, "home");
    const std::string own = AddressOf(CreateAsset("scenelow")),
                      shared = AddressOf(CreateAsset("scenelow", "1")), demo = AddressOf(demoRecord);
    // Saving again without sharing must not break the code that was given out.
    client->Patch(shared, "shared=0", "application/x-www-form-urlencoded");

    Register("ana@zelmora.local", "correcthorse");
    SignIn("ana@zelmora.local", "correcthorse");
    // What Ana may not see is answered with 404, as if it didn't exist. What she sees but doesn't
    // own gives 403 when she tries to change or delete it.
    EXPECT_EQ(client->Get(own)->status, 404);
    EXPECT_EQ(client->Get(shared)->status, 200);
    EXPECT_EQ(client->Get(demo)->status, 200);
    EXPECT_EQ(client->Delete(shared)->status, 403);
    EXPECT_EQ(client->Patch(demo, "name=x", "application/x-www-form-urlencoded")->status, 403);
    // The shared asset opens for whoever knows its address, but it doesn't appear in the list of
    // another account.
    EXPECT_EQ(client->Get("/api/assets?shared=0&typeFilter=scenelow&limit=0&offset=0")->body, "[]");
    EXPECT_EQ(Search("assets", R"([{"where": ["type","==","demoScene"]}])").size(), 2u)
        << "and the demo home";
    // Demos and the catalogue's files belong to the account that the server was started with, so
    // another account may add neither.
    EXPECT_EQ(client->Post("/api/assets", httplib::Params{{"name", "x"}, {"type", "demoScene"}})->status,
              403);
    EXPECT_EQ(
        client->Post("/api/objects/upload/", httplib::Params{{"path", "sofa-alba-azul/record.json"}})->status,
        403);

    // Naming somebody's asset as one's thumbnail doesn't open it.
    client->Post("/api/assets", httplib::Params{{"name", "x"},
                                                {"type", "scenelow"},
                                                {"shared", "1"},
                                                {"thumbnailId", own.substr(own.rfind('/') + 1)}});
    EXPECT_EQ(client->Get(own)->status, 404);
}

TEST_F(CloudTest, PeopleHaveOneAddressThatNobodyElseFinds) {
    const auto create = [&](const char* city) {
        const httplib::Params form{
            {"name", "deliveryData"}, {"type", "deliveryData"}, {"city", city}, {"consentDataSave", "1"}};
        return Json::parse(client->Post("/api/assets", form)->body).at("_id");
    };
    const auto list = [&] {
        return Json::parse(client->Get("/api/assets?shared=0&typeFilter=deliveryData")->body);
    };
    const Json first = create("Madrid");
    // An account has one record of this type: creating it again changes the one that exists and
    // answers the same id, with the later city in it.
    EXPECT_EQ(create("Toledo"), first) << "the answer to the first request got lost";
    ASSERT_EQ(list().size(), 1u);
    EXPECT_EQ(list()[0].at("city"), "Toledo");
    EXPECT_EQ(list()[0].at("consentDataSave"), 1);

    Register("ana@zelmora.local", "correcthorse");
    SignIn("ana@zelmora.local", "correcthorse");
    EXPECT_TRUE(list().empty());
    // The demo purchase belongs to the demo account, so even its known id gives Ana a 404.
    EXPECT_EQ(client->Get("/api/assets/compra-demo-1")->status, 404) << "nor what they have bought";
    // The single address is counted for each account: Ana's is a new record, not a change of the
    // demo account's.
    EXPECT_NE(create("Burgos"), first);
    EXPECT_EQ(list().size(), 1u);
}

TEST_F(CloudTest, ACreationThatIsAskedForAgainMakesNothingNew) {
    // The client chooses the `creation` text. Within one account the same text stands for the same
    // request, however often it arrives.
    const auto create = [&](const std::string& creation) {
        const httplib::Params form{{"name", "Salón"}, {"type", "scenelow"}};
        return Json::parse(client->Post("/api/assets?creation=" + creation, form)->body);
    };
    const Json first = create("a"), again = create("a");
    EXPECT_EQ(again.at("_id"), first.at("_id"));
    // The answer to the repeated request must be as useful as the first one, with an address that
    // takes the file.
    EXPECT_EQ(Upload(again, "home"), 200);
    const Json saved = Json::parse(Save(again, "Cocina")->body);
    EXPECT_EQ(Upload(saved, "changed"), 200);

    // The form still says "Salón", but the late repetition answers the present record and doesn't
    // put the old name back.
    EXPECT_EQ(create("a").at("name"), "Cocina") << "a request that was on its way for long";
    // If the repetition had counted as a change, the version in `saved` would be outdated and this
    // save refused.
    EXPECT_EQ(Save(saved, "Ático")->status, 200) << "nobody else has saved meanwhile";
    EXPECT_NE(create("b").at("_id"), first.at("_id"));
    Register("ana@zelmora.local", "correcthorse");
    SignIn("ana@zelmora.local", "correcthorse");
    // Another account may choose the same text without getting at the first one's project.
    EXPECT_NE(create("a").at("_id"), first.at("_id"));
}

TEST_F(CloudTest, PeopleFindTheirNewestProjectsFirst) {
    const Json older = CreateAsset("scenelow"), newer = CreateAsset("scenelow");
    // Projects without their file aren't listed, so both get one. They are made right after each
    // other, and the order must hold even within one second.
    for (const Json& one : {older, newer}) EXPECT_EQ(Upload(one, "home"), 200);
    const Json list = Json::parse(client->Get("/api/assets?typeFilter=scenelow")->body);
    EXPECT_EQ(list.at(0).at("_id"), newer.at("_id"));
    EXPECT_EQ(list.at(1).at("_id"), older.at("_id"));
}

TEST_F(CloudTest, ASaveHappensAsAWholeOrNotAtAll) {
    const Json created = CreateAsset("scenelow");
    const std::string address = AddressOf(created), list = "/api/assets?typeFilter=scenelow";
    const auto read = [&] { return Json::parse(client->Get(address)->body); };
    EXPECT_EQ(client->Get(list)->body, "[]") << "without its file it couldn't be opened";
    // The refused empty file doesn't use up the address, since the next upload goes to the same
    // one.
    EXPECT_EQ(Upload(created, ""), 400);
    EXPECT_EQ(Upload(created, "first"), 200);
    // The same bytes sent again are answered with 200, whereas different bytes to a used address
    // get 404 in AFileMakesTheWholeRound.
    EXPECT_EQ(Upload(created, "first"), 200) << "a client that didn't get the answer";
    EXPECT_EQ(Json::parse(client->Get(list)->body).size(), 1u);
    // The first file completes the project that was created; it isn't a new version of it.
    EXPECT_EQ(read().at("version"), created.at("version"));

    // The file never comes; the client tries again with what it was told.
    const Json cut = Json::parse(Save(created, "Cut")->body);
    // Save() alone only announces a change: the new name waits for its file, so readers still get
    // the old record with the old file.
    EXPECT_EQ(read().at("name"), "Salón");
    const Json saved = Json::parse(Save(cut, "Saved")->body);
    EXPECT_EQ(Upload(saved, "second"), 200);
    EXPECT_EQ(read().at("name"), "Saved");
    // `saved` was completed meanwhile, so the file of the earlier attempt comes too late and must
    // not replace the newer one.
    EXPECT_EQ(Upload(cut, "late"), 409);

    // Two windows read the same version.
    const Json one = read(), other = Json::parse(Save(one, "Other")->body);
    // Both windows may announce a save of the same version; the one whose file is complete first
    // wins. "third" makes the new version, and "fourth" then rests on one that is no longer
    // current.
    EXPECT_EQ(Upload(Json::parse(Save(one, "One")->body), "third"), 200);
    EXPECT_EQ(Upload(other, "fourth"), 409);
    // Announcing again doesn't help either: both `other` and the older `saved` rest on versions
    // that were replaced, so they are refused before any file is sent.
    EXPECT_EQ(Save(other, "Other")->status, 409);
    EXPECT_EQ(Save(saved, "Other")->status, 409);
    EXPECT_EQ(read().at("name"), "One");
    EXPECT_EQ(client->Get(address + "/file")->body, "third");
    // Renaming in a list is no new version of the project.
    client->Patch(address, "name=Renamed", "application/x-www-form-urlencoded");
    EXPECT_EQ(Save(read(), "Next")->status, 200);
    EXPECT_EQ(Save(one, "Next")->status, 409);
}

TEST_F(CloudTest, SearchesFollowTheirClauses) {
    const Json all =
        Search("objects", R"([{"where": ["type","==","object"]},{"limit": [0]},{"offset": [0]}])");
    // A limit of 0 means everything. The page below needs at least twelve records, and this makes
    // sure of them.
    ASSERT_GT(all.size(), 50u);
    const Json page =
        Search("objects", R"([{"where": ["type","==","object"]},{"limit": [4]},{"offset": [8]}])");
    // An offset of 8 and a limit of 4 give the records 8 to 11 of the whole list, which holds only
    // if every search keeps the same order.
    EXPECT_EQ(page, Json({all[8], all[9], all[10], all[11]}));

    for (const Json& sofa :
         Search("objects", R"([{"where": ["filters.subType","array-contains","sofas"]}])")) {
        // The dot in the clause's field leads into the nested object, and "array-contains" finds
        // the value at any place in the list, here the second.
        EXPECT_EQ(sofa.at("filters").at("subType").at(1), "sofas");
    }
    const std::string model = all[0].at("low").at("model3D_id");
    // Several objects use one model: four are expected for the model of the first. The two raw
    // strings close the quotes around its id.
    EXPECT_EQ(Search("objects", R"([{"where": ["low.model3D_id","==",")" + model + "\"]}]").size(), 4u);
    // "nothing" fits no record and is no error, so two of the three ids are found.
    EXPECT_EQ(Search("materials", R"([{"where":["_id","in",["vidrio","espejo","nothing"]]}])").size(), 2u);

    client->Post("/api/assets",
                 httplib::Params{{"name", "Salón \"A\"\n"}, {"type", "note"}, {"shared", "1"}});
    // Each clause must find the one note. Quotes, a newline and an escaped ó have to survive the
    // way into the search; "array-contains" also fits a plain value; and a shared value of 1 is
    // found by 1, true, "1" and 1.0.
    for (const char* found :
         {R"(["name","==","Salón \"A\"\n"])", R"(["name","array-contains","Sal\u00f3n \"A\"\n"])",
          R"(["shared","==",1])", R"(["shared","==",true])", R"(["shared","in",["1",1.0]])"}) {
        const std::string notes = R"([{"where":["type","==","note"]},{"where":)";
        EXPECT_EQ(Search("assets", notes + found + "}]").size(), 1u) << found;
    }

    // In order: no JSON, no list, an entry that is no object, a clause without its value, an
    // unknown operator, quotes in a field's name, a negative limit, two clauses in one entry and
    // an unknown clause.
    for (const char* wrong :
         {"", "{}", "[1]", R"([{"where": ["type","=="]}])", R"([{"where": ["type","<>","object"]}])",
          R"([{"where": ["type') OR ('1'='1","==","x"]}])", R"([{"limit": [-1]}])",
          R"([{"limit": [1], "offset": [1]}])", R"([{"order": ["name"]}])"}) {
        EXPECT_EQ(Search("objects", wrong), 400) << wrong;
    }
    // A parser that calls itself for every bracket could run out of stack here; the answer must be
    // the ordinary 400.
    EXPECT_EQ(Search("objects", std::string(100'000, '[')), 400);
}

// What the catalogue's readers rely on, for every demo record.
TEST_F(CloudTest, TheDemoCatalogueHoldsTogether) {
    client->set_read_timeout(60);  // files are drawn when they are asked for
    const auto idsOf = [&](const std::string& collection) {
        std::set<std::string> ids;
        for (const Json& record : Search(collection, "[]")) ids.insert(record.at("_id").get<std::string>());
        return ids;
    };
    const auto materials = idsOf("materials"), models = idsOf("models3d");
    std::set<std::string> drawn;
    for (const Json& object : Search("objects", "[]")) {
        const std::string id = object.at("_id"), model = object.at("low").at("model3D_id");
        const Json& finishes = object.at("low").at("materials_ids");
        EXPECT_TRUE(models.contains(model)) << id;
        for (const std::string finish : finishes)
            EXPECT_TRUE(materials.contains(finish)) << id << ' ' << finish;
        // Objects share models, so each model's file is fetched and measured only for the first
        // object that names it.
        if (!drawn.insert(model).second) continue;

        const std::string obj = client->Get("/api/models3d/" + model + "/file?file=model.obj")->body;
        std::istringstream lines(obj);
        size_t parts = 0;
        float lowest = 1e9, highest = -1e9;
        // This reads word by word. After "v" the height is the second number; the third is then
        // read as a word of its own and skipped, as are lines of other kinds.
        for (std::string word; lines >> word;) {
            if (word == "usemtl") ++parts;
            if (word != "v") continue;
            float x, y;
            lines >> x >> y;
            lowest = std::min(lowest, y);
            highest = std::max(highest, y);
        }
        // Every "usemtl" begins a part with its own material, so an object must name exactly as
        // many finishes as its model has parts.
        EXPECT_EQ(parts, finishes.size()) << model;
        EXPECT_NEAR(lowest, 0, 0.001) << model;
        // The model is in metres and the record in millimetres, and a fifth of difference is
        // allowed: a model 0.85 high for a height of 800 gives 1.0625 and passes.
        EXPECT_NEAR(highest * 1000 / object.at("info").at("dimensions").at("height").get<float>(), 1, 0.2)
            << model;
    }
    const auto picture = client->Get("/api/objects/sofa-alba-azul/file?file=thumbnail.png");
    // PNG files begin with the byte 89 and "PNG", gzip files with 1F 8B.
    EXPECT_THAT(picture->body, StartsWith("\x89PNG"));
    const auto turntable = client->Get("/api/objects/sofa-alba-azul/file?file=turntable.tar.gz");
    EXPECT_THAT(turntable->body, StartsWith("\x1F\x8B"));
}

TEST_F(CloudTest, ADesignersProductEntersTheCatalogue) {
    const auto upload = [&](const std::string& path, const std::string& bytes) {
        const auto answer = client->Post("/api/objects/upload/", httplib::Params{{"path", path}});
        // A refusal may come when the address is asked for or when the file arrives; either way
        // its status is the result.
        return answer->status == 200 ? Upload(Json::parse(answer->body), bytes) : answer->status;
    };
    EXPECT_EQ(upload("silla-nueva/record.json", "no JSON"), 400);
    // The refused file must leave no record behind, not even an empty one.
    EXPECT_EQ(client->Get("/api/objects/silla-nueva")->status, 404);
    EXPECT_EQ(upload("silla-nueva/record.json", R"({"name": "Silla", "type": "object"})"), 200);
    EXPECT_EQ(upload("silla-nueva/../../photo.png", "picture"), 200)
        << "a name is a key, never a place on the disk";
    EXPECT_EQ(client->Get("/api/objects/silla-nueva/file?file=../../photo.png")->body, "picture");
    // The part before the slash says which product a file belongs to, and here there is none.
    EXPECT_EQ(upload("photo.png", "picture"), 400);

    options.catalogueSize = 700;  // the demo records are made anew
    Restart();
    SignIn(options.demoEmail, options.demoPassword);
    EXPECT_EQ(Json::parse(client->Get("/api/objects/silla-nueva")->body).at("name"), "Silla");
    const size_t size =
        Search("objects", "[]").size() + Search("materials", "[]").size() + Search("models3d", "[]").size();
    // The size counts objects, materials and models together. The few records of tolerance leave
    // room for the new chair and for a number that the repeated demos don't meet exactly.
    EXPECT_NEAR(static_cast<double>(size), 700, 5);
}

TEST_F(CloudTest, TheNextStartKeepsEverything) {
    const Json asset = CreateAsset("scenelow");
    Upload(asset, "kept");
    // An upload that was cut off leaves such a file; the next start must remove it and keep the
    // finished ones.
    std::ofstream(options.data / "files" / "half.part") << "left behind";
    Restart();
    SignIn(options.demoEmail, options.demoPassword);
    EXPECT_EQ(client->Get("/api/assets/" + asset.at("_id").get<std::string>() + "/file")->body, "kept");
    EXPECT_FALSE(std::filesystem::exists(options.data / "files" / "half.part"));
    // The first server still runs and holds the folder's lock, so the second must fail in its
    // constructor, before it touches the database.
    EXPECT_THROW(Server{options}, std::runtime_error) << "two services on one folder";
}

// Whatever happens to the database, nobody's files are deleted, and there is a way back.
TEST_F(CloudTest, ALostOrDamagedDatabaseCostsNoProject) {
    const auto database = options.data / "cloud.db";
    const Json asset = CreateAsset("scenelow"), deleted = CreateAsset("scenelow");
    Upload(asset, "kept");
    Upload(deleted, "deleted since");
    // The copy is made while both assets still have their first files. What follows changes only
    // the database itself, so the copy names files that the service no longer needs.
    Database(database).CopyTo(CopyOf(database));
    Restart();
    SignIn(options.demoEmail, options.demoPassword);
    EXPECT_EQ(Upload(Json::parse(Save(asset, "Changed")->body), "saved again"), 200);
    EXPECT_EQ(client->Delete(AddressOf(deleted))->status, 200);
    EXPECT_EQ(client->Delete("/api/jobs/cocina")->status, 200);
    Restart();  // which clears what nobody needs
    SignIn(options.demoEmail, options.demoPassword);
    const Json later = CreateAsset("scenelow");
    Upload(later, "later than the copy");
    const auto fileOf = [&](const Json& record) {
        SignIn(options.demoEmail, options.demoPassword);
        return client->Get(AddressOf(record) + "/file")->body;
    };
    // Files put aside are looked for by what is in them, because the test doesn't know under which
    // names they were stored.
    const auto isAside = [&](const std::string& content) {
        for (const auto& entry : std::filesystem::directory_iterator(options.data / "put-aside")) {
            std::ostringstream text;
            if (entry.is_regular_file()) text << std::ifstream(entry.path()).rdbuf();
            if (text.str() == content) return true;
        }
        return false;
    };

    server.reset();
    // An empty file stands for a lost database: this start must take the copy instead.
    std::filesystem::resize_file(database, 0);
    Restart();
    EXPECT_EQ(fileOf(asset), "kept") << "it went back to the copy";
    EXPECT_EQ(fileOf(deleted), "deleted since");
    EXPECT_EQ(Json::parse(client->Get("/api/jobs/cocina/render/1/files/")->body).size(), 2u)
        << "a picture, too, and its preview";
    // The copy knows nothing of files that were stored after it. They are moved to put-aside, not
    // deleted, so that somebody can still fetch them from there.
    EXPECT_TRUE(isAside("saved again"));
    EXPECT_TRUE(isAside("later than the copy"));

    server.reset();
    // Opened for reading and writing, the file isn't emptied: the text replaces its first 11 bytes
    // and the rest stays. Such a file may still hold something, so the start must refuse it and
    // not quietly take the copy.
    std::fstream(database, std::ios::in | std::ios::out | std::ios::binary) << "no database";
    try {
        Server damaged(options);
        ADD_FAILURE() << "a damaged database was used";
    } catch (const std::runtime_error& error) {
        EXPECT_THAT(error.what(), HasSubstr("is damaged. Nothing was changed. There is a copy from"));
    }
    std::filesystem::remove(database);
    std::filesystem::remove(CopyOf(database));
    Restart();
    // With neither database nor copy the service starts anew, and even the files that the copy
    // used to name are put aside.
    EXPECT_TRUE(isAside("kept"));
}

// Under which browsers keep unsaved homes.
TEST_F(CloudTest, NobodyGetsTheNumberOfAnAccountThatWasLost) {
    const auto numberOf = [&](const std::string& email) {
        Register(email, "correcthorse");
        SignIn(email, "correcthorse");
        // The `author` of an asset is the number of the account that made it.
        return CreateAsset("scenelow").at("author").get<std::string>();
    };
    const std::string lost = numberOf("ana@zelmora.local");
    server.reset();
    std::filesystem::remove(options.data / "cloud.db");
    Restart();
    // Luis registers first in the new database, as Ana did in the old one, so numbers that simply
    // counted up from the start would give him hers.
    EXPECT_NE(numberOf("luis@zelmora.local"), lost);
}

TEST(DatabaseCopies, FilesLiveAsLongAsTheCopyNamesThem) {
    const headless::TestFolder folder;
    Database database(folder.path / "cloud.db");
    const FileStore files(folder.path / "files");
    const auto store = [&](const std::string& name) {
        std::ofstream(files.PathOf(name)) << name;
        database.Change("INSERT INTO files VALUES ('assets', ?, '', ?, 1, '', 0)", {name, name});
    };
    DatabaseCopies copies(database, CopyOf(folder.path / "cloud.db"));
    const auto release = [&](const std::string& name) {
        database.Change("DELETE FROM files WHERE stored = ?", {name});
        // The row goes before the file is released, so a file is never missing while the database
        // still names it.
        copies.Release(files.PathOf(name));
    };
    const auto isThere = [&](const std::string& name) { return std::filesystem::exists(files.PathOf(name)); };

    store("old");
    store("kept");
    copies.Renew();
    store("between");
    release("between");
    release("old");
    // "between" came after the copy and can go at once. "old" is named in the copy, which would
    // lack the file if it had to be used.
    EXPECT_FALSE(isThere("between")) << "no copy has seen it";
    EXPECT_TRUE(isThere("old"));
    copies.Renew();
    // The second copy was made without the row of "old", so nothing names the file any more and
    // renewing deletes it.
    EXPECT_FALSE(isThere("old"));
    EXPECT_TRUE(isThere("kept"));
}

TEST_F(CloudTest, UnsoundRequestsChangeNothing) {
    const std::string form = "application/x-www-form-urlencoded";
    const auto post = [&](const std::string& body, httplib::Headers headers = {}) {
        return client->Post("/api/assets", headers, body, form)->status;
    };
    // In turn: a missing type, an id chosen by the client, a value that `shared` can't have, and
    // an escape that isn't hexadecimal.
    EXPECT_EQ(post("name=x"), 400);
    EXPECT_EQ(post("name=x&type=y&_id=chosen"), 400);
    EXPECT_EQ(post("name=x&type=y&shared=maybe"), 400);
    EXPECT_EQ(post("name=%zz&type=y"), 400);
    EXPECT_EQ(post("name=%ff&type=y"), 400) << "not UTF-8";
    EXPECT_EQ(post("name=x&type=y&type=demoScene"), 400) << "the check and the record would read two types";
    EXPECT_EQ(post("name=x&type=y%00z"), 400) << "the record would end at the zero";
    EXPECT_EQ(client->Get("/api/assets?typeFilter=a&typeFilter=b")->status, 400);
    EXPECT_EQ(Search("assets", R"([{"where": ["type","==","y\u0000z"]}])"), 400);
    // The name alone has 9 << 20 = 9,437,184 bytes, too many for a form.
    EXPECT_EQ(post("name=" + std::string(9 << 20, 'x') + "&type=y"), 413);
    EXPECT_EQ(client->Post("/api/loggings", R"({"dataProject": {}})", "application/json")->status, 400);
    EXPECT_EQ(client->Get("/" + std::string(5000, 'a'))->status, 414);
    EXPECT_EQ(client->Get("/api/assets?limit=-1")->status, 400);
    // Most of the forms above had the type "y", so an empty list shows that no refused request
    // left a record.
    EXPECT_EQ(client->Get("/api/assets?typeFilter=y")->body, "[]");
}

TEST_F(CloudTest, WebFilesStayInTheirFolder) {
    WriteWebFile("index.html", "start");
    WriteWebFile("showroom.html", "showroom");
    // The two contents differ, so a test sees which file was sent. The packed one isn't real gzip,
    // which is why the client is told below not to unpack.
    const std::string plain(20'000, 'p'), packed(11'000, 'z');
    WriteWebFile("app.wasm", plain);
    WriteWebFile("app.wasm.gz", packed);
    std::ofstream(folder.path / "secret.txt") << "secret";
    // The link lies in the web folder but leads out of it, so a check of the address alone
    // wouldn't notice.
    std::filesystem::create_symlink(folder.path / "secret.txt", options.web / "link.txt");

    EXPECT_EQ(client->Get("/")->body, "start");
    EXPECT_EQ(client->Get("/showroom")->body, "showroom");
    // The ways out are tried plainly, with escaped dots or slashes, through the link, with a
    // second slash that makes the path absolute, with a zero byte, and below the addresses of
    // settings and texts.
    for (const char* outside :
         {"/../secret.txt", "/%2e%2e/secret.txt", "/..%2fsecret.txt", "/link.txt", "//etc/passwd",
          "/index.html%00.png", "/api/appConfig/..%2f..%2fsecret", "/texts/../secret.csv"}) {
        EXPECT_EQ(client->Get(outside)->status, 404) << outside;
    }

    const auto program = client->Get("/app.wasm", {{"Accept-Encoding", "identity"}});
    EXPECT_EQ(program->body, plain);
    EXPECT_EQ(program->get_header_value("Content-Type"), "application/wasm");
    const std::string tag = program->get_header_value("ETag");
    EXPECT_EQ(client->Get("/app.wasm", {{"Accept-Encoding", "identity"}, {"If-None-Match", tag}})->status,
              304);
    EXPECT_FALSE(client->Get("/")->has_header("ETag")) << "a damaged first page must not stay";

    client->set_decompress(false);
    // The tag of the plain file is sent on purpose. The packed file needs a tag of its own, or the
    // service would answer 304 and the client would keep bytes of another coding.
    const auto answer = client->Get("/app.wasm", {{"Accept-Encoding", "gzip, br"}, {"If-None-Match", tag}});
    EXPECT_EQ(answer->body, packed);
    EXPECT_EQ(answer->get_header_value("Content-Encoding"), "gzip");
    // The type is that of the file inside, not of the .gz file that was read.
    EXPECT_EQ(answer->get_header_value("Content-Type"), "application/wasm");

    const std::string smaller(10'500, 's');
    WriteWebFile("app.wasm.br", smaller);
    // Once there is a .br file, a client that takes both codings gets it; one that takes only gzip
    // must still get the .gz file.
    EXPECT_EQ(client->Get("/app.wasm", {{"Accept-Encoding", "gzip, br"}})->body, smaller);
    EXPECT_EQ(client->Get("/app.wasm", {{"Accept-Encoding", "gzip"}})->body, packed);
}

TEST_F(CloudTest, ListsOfTheCatalogueTravelPacked) {
    const std::string all = R"([{"where":["type","==","object"]}])";
    const auto sent = [&](const char* coding) {
        client->set_decompress(false);
        return client->Post("/api/objects/search", {{"Accept-Encoding", coding}}, all, "application/json");
    };
    const auto packed = sent("gzip, br"), plain = sent("identity");
    EXPECT_EQ(packed->get_header_value("Content-Encoding"), "gzip");
    // Packing must save more than three quarters; both answers are compared as they travelled, not
    // unpacked.
    EXPECT_LT(packed->body.size() * 4, plain->body.size());
    EXPECT_FALSE(plain->has_header("Content-Encoding"));
    client->set_decompress(true);
    EXPECT_EQ(client->Post("/api/objects/search", all, "application/json")->body, plain->body);
}

TEST_F(CloudTest, OnlyTheCataloguesOwnerIsOfferedToUploadProducts) {
    const auto isOffered = [this] {
        const Json settings = Json::parse(client->Get("/api/appConfig/appSetting")->body);
        // The switch lies in one of several sections. Where none has it, the panel counts as not
        // offered.
        for (const Json& section : settings.at("Sections"))
            if (section.contains("vendorsPanel")) return section.at("vendorsPanel").get<bool>();
        return false;
    };
    EXPECT_TRUE(isOffered());
    Register("ana@example.com", "secreto1");
    SignIn("ana@example.com", "secreto1");
    EXPECT_FALSE(isOffered());
}

TEST_F(CloudTest, SettingsAndTextsNeedNoSignIn) {
    httplib::Client visitor("127.0.0.1", port);
    EXPECT_TRUE(Json::parse(visitor.Get("/api/appConfig/appSetting")->body).at("Sections").is_array());
    EXPECT_EQ(visitor.Get("/api/appConfig/unknown")->status, 404);
    const Json style = Json::parse(visitor.Get("/bundles/Development/UIStyleOrv")->body);
    EXPECT_EQ(style.at("orvBudgetPDFText"), true) << "the edition's own";
    EXPECT_TRUE(style.contains("baseColor")) << "everybody's";
    const Json system = Json::parse(visitor.Get("/bundles/Production/SystemDataOrv")->body);
    // The larger bundle contains the same style as the one fetched alone, although one was asked
    // for under Production and the other under Development.
    EXPECT_EQ(system.at("style"), style);
    EXPECT_FALSE(system.at("categoryData").at("items").empty());
    EXPECT_EQ(visitor.Get("/bundles/Production/UIStyleNone")->status, 404);
    const Json brands = Json::parse(visitor.Get("/api/appConfig/brandSettings")->body);
    for (const Json& brand : brands.at("brands")) {
        // Every icon that the settings name must be there, and without a token too.
        EXPECT_EQ(visitor.Get("/files/" + brand.at("iconURL").get<std::string>())->status, 200);
    }
    const std::string texts = visitor.Get("/texts/zelmora.csv")->body;
    EXPECT_THAT(texts, StartsWith("id,spanish,english\n"));
    // The newline in front makes sure that the id begins a row and isn't merely the end of a
    // longer one.
    EXPECT_THAT(texts, HasSubstr("\nPOP_00,Aceptar,OK\n"));
}

TEST_F(CloudTest, OtherOriginsCallOnlyWhenNamed) {
    options.origins = {"http://localhost:5173"};
    // The options are handed over when a server is made, so a change needs a new one.
    Restart();
    const auto allowed = [&](const std::string& origin) {
        return client->Options("/api/assets", {{"Origin", origin}})
            ->get_header_value("Access-Control-Allow-Origin");
    };
    EXPECT_EQ(allowed("http://localhost:5173"), "http://localhost:5173");
    // Another port is another origin, even on the same computer.
    EXPECT_EQ(allowed("http://localhost:5174"), "");
}

TEST_F(CloudTest, WhoeverBuysCreditsAsksInTheirOwnLanguage) {
    const auto page = client->Get("/site/soporteform/?creditsFor=team", {{"Accept-Language", "en"}});
    // The account's name comes from the address and the sentence around it from the language that
    // the browser asks for.
    EXPECT_THAT(page->body, HasSubstr("value=\"Credits for images of the account team\""));
}

TEST_F(CloudTest, ANewPasswordClosesWhatTheOldOneHadOpened) {
    Register("ana@zelmora.local", "correcthorse");
    const auto ask = [&](const std::string& email) {
        return client->Post("/site/requestpassw/", httplib::Params{{"email", email}})->body;
    };
    // Both answers must be equal, or the page would tell who has an account.
    EXPECT_EQ(ask("ana@zelmora.local"), ask("nobody@zelmora.local"));
    ask("ana@zelmora.local");

    std::vector<std::string> links;
    for (const auto& entry : std::filesystem::directory_iterator(options.data / "mail")) {
        std::ostringstream mail;
        mail << std::ifstream(entry.path()).rdbuf();
        EXPECT_THAT(mail.str(), HasSubstr("\nhttp://localhost:" + std::to_string(port) + "/site/"));
        const size_t start = mail.str().find("/site/requestpassw/");
        // The link is cut from its path to the end of its line, so that the test's client can open
        // it.
        links.push_back(mail.str().substr(start, mail.str().find('\n', start) - start));
    }
    // Ana was asked for twice and gets two mails; the unknown address gets none.
    ASSERT_EQ(links.size(), 2u);

    SignIn("ana@zelmora.local", "correcthorse");
    const Json asset = CreateAsset("scenelow");
    // Opening the link doesn't use it up, and neither do the two refused passwords below, one with
    // letters outside ASCII and one of 17 characters. Only a password that is accepted does.
    EXPECT_EQ(client->Get(links[0])->status, 200);
    for (const char* wrong : {"ñandú1", "more than sixteen"})
        EXPECT_EQ(client->Post(links[0], httplib::Params{{"password", wrong}})->status, 400) << wrong;
    EXPECT_EQ(client->Post(links[0], httplib::Params{{"password", "batterystaple"}})->status, 200);
    EXPECT_EQ(client->Post(links[0], httplib::Params{{"password", "somethingelse"}})->status, 404);
    // The second link was never used, but it was sent for the old password and closes with it.
    EXPECT_EQ(client->Post(links[1], httplib::Params{{"password", "somethingelse"}})->status, 404);
    EXPECT_EQ(client->Get(links[1])->status, 404) << "nobody thinks of one in vain";
    EXPECT_EQ(client->Get("/api/assets")->status, 401) << "other devices are signed out";
    // The upload address was given out under the old password, so it closes as well, although it
    // needs no further sign-in.
    EXPECT_EQ(Upload(asset, "home"), 404);
    EXPECT_NE(TokenOf("ana@zelmora.local", "batterystaple"), "");
}

TEST_F(CloudTest, WhoeverRegistersTheOwnersAddressFirstIsntTheOwner) {
    Register("shop@zelmora.local", "correcthorse");
    const std::string early = TokenOf("shop@zelmora.local", "correcthorse");
    options.demoEmail = "shop@zelmora.local";
    // This start finds the owner's address already taken by an account that a stranger made. It
    // gives that account the password from the options, which must shut out both the stranger's
    // password and the token from before.
    Restart();
    EXPECT_EQ(TokenOf(options.demoEmail, "correcthorse"), "");
    EXPECT_NE(TokenOf(options.demoEmail, options.demoPassword), "");
    EXPECT_EQ(client->Get("/api/assets", {{"token", early}})->status, 401);
}

}  // namespace
}  // namespace cloud
