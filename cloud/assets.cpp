// The generic asset store: projects, thumbnails, render records, purchases. A record is the form it was sent
// as, plus what the service knows of it. People see their own records and their team's, demos, and what was
// shared by its id; they change their own, and their team's projects.
#include <fmt/format.h>

#include <set>

#include "cloud/number.h"
#include "cloud/search.h"
#include "cloud/secrets.h"
#include "cloud/service.h"
#include "cloud/uploads.h"

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;

const std::string READABLE_COPY = "readable copy";
constexpr size_t MOST_FIELDS = 300, LARGEST_RECORD = 512 << 10, LONGEST_LIST = 32 << 20;
constexpr int64_t MOST_STORED = 8 << 20;  // bytes of records; an account usually has some thousands of them

// What everybody finds in their lists: demos and the prices of products.
const std::set<std::string> PUBLISHED{"demoScene", "fileFormData"};
// What people buy, and where it goes.
const std::set<std::string> PERSONAL{"deliveryData", "Purchase"};
const std::string IS_PERSONAL = fmt::format("a.type IN ('{}')", fmt::join(PERSONAL, "', '"));
// Over "assets AS a": what ?1 (account) and ?2 (team) may find in lists.
const std::string LISTED =
    R"(((a.author IN (SELECT id FROM accounts WHERE team = ?2)
        AND (a.author = ?1 OR NOT )" +
    IS_PERSONAL + R"())
    OR a.type IN ('demoScene', 'fileFormData')))";
// A project whose first save was cut has no file yet, and couldn't be opened.
const std::string COMPLETE = R"( AND (a.type NOT IN ('scenelow', 'demoScene')
    OR EXISTS (SELECT 1 FROM files WHERE collection = 'assets' AND owner = a.id AND name = '')))";
// By its id also what was shared, and the pictures of all that: their projects' records name them, so nobody
// has to share them.
const std::string READABLE = "(" + LISTED + R"( OR a.was_shared OR (a.type = 'sceneThumbnail' AND EXISTS (
    SELECT 1 FROM assets AS p WHERE json_extract(p.record, '$."thumbnailId"') = +a.id
    AND (p.was_shared OR p.type = 'demoScene')))))";

struct Asset {
    std::string id;
    int64_t author;
    bool isOfTeam;  // its author and who asks for it are colleagues
    size_t size;    // as it is stored
    Json record;
    std::string Type() const { return record.at("type"); }
    std::string Version() const { return record.at("version"); }
};

// A version changes with the file. A client is told its next one before the file is sent, followed by the
// present one: whether or not the file then arrives, it can save again with what it was told.
std::string Announce(const std::string& next, const std::string& current) {
    return next + "." + current;
}

bool HasSeen(const std::string& told, const std::string& current) {
    const size_t dot = told.find('.');
    return told.substr(0, dot) == current || (dot != std::string::npos && told.substr(dot + 1) == current);
}

// Answers 404 itself, also for what the caller may not know about.
std::optional<Asset> Find(Call& call, Service& service) {
    const auto row = service.database.First(
        "SELECT a.id, a.author, accounts.team = ?2, a.record FROM assets AS a JOIN accounts ON accounts.id = "
        "a.author WHERE a.id = ?3 AND " +
            READABLE,
        {call.user.id, call.user.team, call.Part(1)});
    if (row)
        return Asset{row->Text(0), row->Number(1), row->Number(2) != 0, row->Text(3).size(),
                     Json::parse(row->Text(3))};
    call.Refuse(404, "There is no such asset");
    return std::nullopt;
}

// Prices go with the catalogue, whoever has published them.
bool IsOwn(const Call& call, const Service& service, const Asset& asset) {
    return call.user.id == (asset.Type() == "fileFormData" ? service.owner : asset.author);
}

// As Find(), for what its author may do, and whoever else isLet() says.
std::optional<Asset> FindToChange(Call& call, Service& service,
                                  bool (*isLet)(const Call&, Service&, const Asset&)) {
    auto asset = Find(call, service);
    if (!asset || IsOwn(call, service, *asset) || isLet(call, service, *asset)) return asset;
    call.Refuse(403, "This belongs to someone else");
    return std::nullopt;
}

// A team works on its projects together. Each has a picture of its own, which is saved with it. Demos are
// their author's alone.
bool IsColleague(const Call&, Service& service, const Asset& asset) {
    if (!asset.isOfTeam) return false;
    if (asset.Type() != "sceneThumbnail") return asset.Type() == "scenelow";
    return !service.database.First(
        "SELECT 1 FROM assets WHERE type = 'demoScene' AND json_extract(record, '$.\"thumbnailId\"') = ?",
        {asset.id});
}

// A colleague may have made the project's picture, which goes with it.
bool IsAuthorOfItsProject(const Call& call, Service& service, const Asset& asset) {
    return asset.Type() == "sceneThumbnail" &&
           service.database.First(
               "SELECT 1 FROM assets WHERE author = ? AND type IN ('scenelow', 'demoScene') AND "
               "json_extract(record, '$.\"thumbnailId\"') = ?",
               {call.user.id, asset.id});
}

// A project's picture is seen, replaced and deleted with it. So it stays the one that it has, unless whoever
// saves the project has made another one: everything else would be theirs to show and to delete.
void KeepToOwnPicture(const Call& call, Service& service, Json& changes, const Json& present) {
    const auto named = changes.find("thumbnailId");
    if (named == changes.end() || *named == "") return;
    const bool isOwn =
        service.database
            .First("SELECT 1 FROM assets WHERE id = ? AND author = ? AND type = 'sceneThumbnail'",
                   {named->get<std::string>(), call.user.id})
            .has_value();
    if (!isOwn) *named = present.value("thumbnailId", "");
}

// Clients read these two as numbers, everything else as the text that was sent. False when a field can't be
// set.
bool FillIn(Json& record, const Form& form) {
    static const std::set<std::string> OWN_FIELDS{"_id",       "fileUrl",         "author",
                                                  "accountID", "createTimestamp", "updateTimestamp"};
    for (const auto& [name, value] : form.All()) {
        if (name == "version") continue;  // says what the client has seen
        if (name.empty() || OWN_FIELDS.contains(name)) return false;
        if (name == "shared" || name == "consentDataSave") {
            if (value != "0" && value != "1") return false;
            record[name] = value == "1" ? 1 : 0;
        } else {
            record[name] = value;
        }
    }
    return true;
}

bool IsShared(const Json& record) {
    return record.value("shared", 0) == 1;
}

void Write(Service& service, const std::string& id, const Json& record) {
    service.database.Change("UPDATE assets SET record = ?, was_shared = was_shared OR ? WHERE id = ?",
                            {record.dump(), int64_t{IsShared(record)}, id});
}

// The record's text with one field more.
std::string ForClient(const Call& call, const std::string& record, const std::string& id) {
    const Json address = call.Origin() + "/api/assets/" + id + "/file";
    return record.substr(0, record.size() - 1) + ",\"fileUrl\":" + address.dump() + "}";
}

// One account can neither make the lists of all others slow nor take the last room. False with an answer when
// there is none. A purchase is refused last: nothing else that they store counts, and it may use the reserve.
bool HasRoom(Call& call, Service& service, int64_t author, const std::string& type, size_t newSize,
             size_t oldSize = 0) {
    if (newSize <= oldSize) return true;
    const auto growth = static_cast<int64_t>(newSize - oldSize);
    const bool isPurchase = PERSONAL.contains(type);
    const auto stored = service.database.First(
        isPurchase ? "SELECT coalesce(sum(size), 0) FROM assets AS a WHERE author = ? AND " + IS_PERSONAL
                   : "SELECT record_bytes FROM accounts WHERE id = ?",
        {author});
    const int64_t together = stored->Number(0) + growth;
    if (together <= MOST_STORED && LeavesRoomToOthers(service.options.data, growth, together)) return true;
    if (isPurchase) throw NoRoom("a purchase");
    call.Refuse(507, "Too much is stored. Delete some of it");
    return false;
}

bool MayPublish(Call& call, const Service& service, const Form& form) {
    if (!PUBLISHED.contains(form.Get("type")) || call.user.id == service.owner) return true;
    call.Refuse(403, "Only the catalogue's owner publishes demos and prices");
    return false;
}

enum class Order { OldestFirst, NewestFirst };

void ReplyList(Call& call, Service& service, const Search& search, Order order) {
    std::vector<Value> values{call.user.id, call.user.team};
    values.insert(values.end(), search.values.begin(), search.values.end());
    const std::string direction = order == Order::NewestFirst ? " DESC" : "";
    const auto candidates =
        service.database.Rows("SELECT a.number FROM assets AS a WHERE " + LISTED + COMPLETE +
                                  search.conditions + " ORDER BY a.number" + direction,
                              values);
    std::string list = "[";
    ShowFound(service.database, "assets", candidates, search, [&](const Row& row) {
        if (list.size() > 1) list += ',';
        list += ForClient(call, row.Text(1), row.Text(0));
        return list.size() <= LONGEST_LIST;
    });
    if (list.size() > LONGEST_LIST) {
        return call.Refuse(413, "These are too many for one answer. Ask for fewer with limit and offset");
    }
    call.Reply(list + ']', "application/json");
}

std::optional<int64_t> QueryNumber(const Call& call, const std::string& name) {
    const std::string text = call.Query(name);
    return text.empty() ? 0 : ParseNumber(text);
}

void ListAssets(Call& call, Service& service) {
    const auto shared = QueryNumber(call, "shared"), limit = QueryNumber(call, "limit"),
               offset = QueryNumber(call, "offset");
    if (!shared || !limit || !offset) return call.Refuse(400, "shared, limit and offset are numbers from 0");

    Search search;
    search.limit = *limit;
    search.offset = *offset;
    const auto require = [&](const std::string& column, const std::string& value) {
        if (value.empty()) return;
        search.conditions += " AND " + column + " = ?";
        search.values.emplace_back(value);
    };
    require("type", call.Query("typeFilter"));
    require("author", call.Query("authorFilter"));
    if (*shared != 0) search.fields.push_back({{"shared"}, {1}});  // 0 asks for all of them
    ReplyList(call, service, search, Order::NewestFirst);          // as people look for their projects
}

void SearchAssets(Call& call, Service& service) {
    const auto clauses = call.ReadJson();
    if (!clauses) return;
    const auto parsed = ParseSearch(*clauses, "productID");
    if (!parsed.search) return call.Refuse(400, parsed.problem);
    ReplyList(call, service, *parsed.search, Order::OldestFirst);
}

// People have one address, and a product one price, however often a client sends them as new ones: two
// windows, for example.
std::string NewIdFor(const Call& call, Service& service, const Form& form) {
    std::optional<Row> present;
    if (form.Get("type") == "deliveryData") {
        present = service.database.First("SELECT id FROM assets WHERE author = ? AND type = 'deliveryData'",
                                         {call.user.id});
    } else if (form.Get("type") == "fileFormData") {
        present = service.database.First(
            "SELECT id FROM assets WHERE json_extract(record, '$.productID') = ? AND type = 'fileFormData' "
            "AND id NOT LIKE ?",
            {form.Get("productID"), PRICE_FILE + "%"});
    }
    return present ? present->Text(0) : call.NewId();
}

// A product is on sale already as somebody publishes it.
bool IsSameOffer(const Json& one, const Json& other) {
    const auto isSame = [&](const char* field) { return one.value(field, "") == other.value(field, ""); };
    return isSame("author") && isSame("price") && isSame("promotionPrice");
}

void Create(Call& call, Service& service, const Form& form) {
    Database::Transaction transaction(service.database);
    const std::string type = form.Get("type"), id = NewIdFor(call, service, form),
                      now = std::to_string(Now());
    Json record{{"_id", id}};
    if (form.Get("name").empty() || type.empty() || !FillIn(record, form)) {
        return call.Refuse(400,
                           "An asset needs a name and a type, and no field that the service sets itself");
    }
    KeepToOwnPicture(call, service, record, Json::object());
    record["author"] = std::to_string(call.user.id);
    record["accountID"] = call.user.team;
    record["createTimestamp"] = now;
    record["updateTimestamp"] = now;
    record["version"] = RandomId();

    const auto made = service.database.First("SELECT record FROM assets WHERE id = ?", {id});
    if (made && type != "deliveryData") {  // asked for again; it may have changed since
        Json present = Json::parse(made->Text(0));
        if (type == "fileFormData" && !IsSameOffer(present, record))
            return call.Refuse(409, "This product is on sale already");
        record = std::move(present);
    } else {
        if (!HasRoom(call, service, call.user.id, type, record.dump().size())) return;
        service.database.Change(
            "INSERT OR REPLACE INTO assets (id, author, was_shared, record) VALUES (?, ?, ?, ?)",
            {id, call.user.id, int64_t{IsShared(record)}, record.dump()});
    }
    const std::string version = record["version"];
    record["fileUrl"] = OpenUpload(call, service, {ASSETS, id, ""}, {version, version, Json::object()});
    transaction.Commit();
    call.Reply(record);
}

void CreateAsset(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form || !MayPublish(call, service, *form)) return;
    const auto create = [&] { Create(call, service, *form); };
    PERSONAL.contains(form->Get("type")) ? service.reserve.Use(create) : create();
}

// A client that names the version it has seen saves: nothing changes until the file has arrived, then
// everything at once. Without a version the record changes now.
void UpdateAsset(Call& call, Service& service) {
    const auto form = call.ReadForm();
    if (!form || !MayPublish(call, service, *form)) return;
    Database::Transaction transaction(service.database);
    auto asset = FindToChange(call, service, IsColleague);
    if (!asset) return;
    AssetChange change;
    change.version = RandomId();
    if (!FillIn(change.fields, *form)) {
        return call.Refuse(400, "The service sets one of these fields itself");
    }
    const std::string type = change.fields.value("type", asset->Type());
    if (asset->author != call.user.id && type != asset->Type()) {
        return call.Refuse(403, "Only its author makes something else of this");
    }
    if (PERSONAL.contains(type) != PERSONAL.contains(asset->Type())) {  // they have room of their own
        return call.Refuse(400, "Purchases and addresses stay what they are, and nothing else becomes one");
    }
    KeepToOwnPicture(call, service, change.fields, asset->record);
    change.fields["updateTimestamp"] = std::to_string(Now());

    const std::string current = asset->Version(), seen = form->Get("version");
    if (!seen.empty() && !HasSeen(seen, current)) {
        return call.Refuse(409, "Someone else has saved this meanwhile");
    }
    asset->record.update(change.fields);
    const size_t size = asset->record.dump().size();
    if (asset->record.size() > MOST_FIELDS || size > LARGEST_RECORD) {
        return call.Refuse(400, "The asset has become too large");  // each change may add fields
    }
    if (!HasRoom(call, service, asset->author, asset->Type(), size, asset->size)) return;
    if (seen.empty()) {
        Write(service, asset->id, asset->record);
        change.fields = Json::object();
    } else {
        change.replaces = current;
    }
    asset->record["version"] = Announce(change.version, current);
    asset->record["fileUrl"] = OpenUpload(call, service, {ASSETS, asset->id, ""}, change);
    transaction.Commit();
    call.Reply(asset->record);
}

void DeleteAsset(Call& call, Service& service) {
    std::vector<std::filesystem::path> files;
    {
        Database::Transaction transaction(service.database);
        const auto asset = FindToChange(call, service, IsAuthorOfItsProject);
        if (!asset) return;
        files = ForgetFiles(service, ASSETS, asset->id);
        service.database.Change("DELETE FROM assets WHERE id = ?", {asset->id});
        transaction.Commit();
    }
    service.copies.Delete(files);
    call.Reply(Json::object());
}

void ReadAsset(Call& call, Service& service) {
    if (const auto asset = Find(call, service)) {
        call.Reply(ForClient(call, asset->record.dump(), asset->id), "application/json");
    }
}

void ReadFile(Call& call, Service& service) {
    const auto asset = Find(call, service);
    if (asset) ReplyStoredFile(call, service, {ASSETS, asset->id, ""}, "application/octet-stream");
}

void ReadFileInfo(Call& call, Service& service) {
    if (const auto asset = Find(call, service)) ReplyFileInfo(call, service, {ASSETS, asset->id, ""});
}

void OpenReadableCopy(Call& call, Service& service) {
    const auto asset = FindToChange(call, service, IsColleague);
    if (asset) call.Reply({{"fileURL", OpenUpload(call, service, {ASSETS, asset->id, READABLE_COPY})}});
}

}  // namespace

bool ChangeAsset(Service& service, const std::string& id, const AssetChange& change) {
    const auto row = service.database.First("SELECT record FROM assets WHERE id = ?", {id});
    Json record = Json::parse(row->Text(0));
    if (!change.replaces.empty() && record.at("version") != change.replaces) return false;
    record.update(change.fields);
    record["version"] = change.version;
    Write(service, id, record);
    return true;
}

void AddAssets(Routes& routes) {
    routes.Get("/api/assets", Access::SignedIn, ListAssets, Pace::List);
    routes.Post("/api/assets", Access::SignedIn, CreateAsset);
    routes.Post("/api/assets/search", Access::SignedIn, SearchAssets, Pace::List);
    routes.Get("/api/assets/([^/]+)", Access::SignedIn, ReadAsset);
    routes.Patch("/api/assets/([^/]+)", Access::SignedIn, UpdateAsset);
    routes.Delete("/api/assets/([^/]+)", Access::SignedIn, DeleteAsset);
    routes.Get("/api/assets/([^/]+)/file", Access::SignedIn, ReadFile);
    routes.Get("/api/assets/([^/]+)/fileInfo", Access::SignedIn, ReadFileInfo);
    routes.Get("/api/scenes/([^/]+)/uploadURL", Access::SignedIn, OpenReadableCopy);
}

}  // namespace cloud
