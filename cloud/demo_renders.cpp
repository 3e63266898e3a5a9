// The finished renders that the demo account finds in its gallery, from content/accounts/.
#include <fstream>
#include <iomanip>
#include <sstream>

#include "cloud/render_records.h"
#include "cloud/secrets.h"

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;

// A file that cannot be read gives an empty string and no exception.
std::string ReadWhole(const std::filesystem::path& path) {
    std::ifstream file(path, std::ios::binary);
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

// Raw ones end in ".exr".
std::filesystem::path PictureOf(const Service& service, const std::string& id) {
    // A raw picture wins when both kinds exist. The other path is returned without a look at the
    // disk, so a missing picture shows only when it is copied.
    const auto folder = service.options.content / "accounts/renders";
    const auto raw = folder / (id + ".exr");
    return std::filesystem::exists(raw) ? raw : folder / (id + ".jpg");
}

std::filesystem::path PreviewOf(const Service& service, const std::string& id) {
    return service.options.content / "accounts/renders" / (id + "_preview.jpg");
}

int64_t ReadTime(const std::string& text) {
    std::tm time{};
    // The text is local time, and -1 lets mktime find out whether summer time applied. With 0, a
    // time in summer would come out an hour late.
    time.tm_isdst = -1;
    std::istringstream(text) >> std::get_time(&time, "%Y/%m/%d %H:%M:%S");
    return std::mktime(&time);
}

// Takes the record by value, because it is changed below while the caller's list stays as it was.
void AddRender(Service& service, Json record, const std::string& team) {
    const std::string id = record.at("_id"), name = record.at("name"), owner = std::to_string(service.owner);
    const auto picture = PictureOf(service, id), folder = service.renders.FolderOf(id);
    // The id of the file is made from the render's name: "Salon" with a raw picture gives
    // "Salon.exr". On the disk the picture has a fixed name with the same ending.
    const std::string ending = picture.extension(), fileId = name + ending;
    constexpr auto REPLACE = std::filesystem::copy_options::overwrite_existing;
    try {
        std::filesystem::create_directories(folder);
        // Overwriting lets a repeated run succeed where an earlier one left files behind, as a
        // rollback of the database does not remove them.
        std::filesystem::copy_file(picture, folder / (PICTURE + ending), REPLACE);
        std::filesystem::copy_file(PreviewOf(service, id), folder / PREVIEW, REPLACE);
    } catch (const std::filesystem::filesystem_error& error) {
        throw NoRoom(error.what());
    }
    const int64_t ended = ReadTime(record.at("endTimeString"));
    // The end time serves as ?5 for all four times, so the job appears created and finished in the
    // same second.
    service.database.Change(
        "INSERT OR REPLACE INTO jobs (id, account, name, render, created, launched, started, ended, "
        "picture_key) "
        "VALUES (?1, ?2, ?3, ?4, ?5, ?5, ?5, ?5, ?6)",
        {id, service.owner, name, Json{{"outputImage", fileId}}.dump(), ended, RandomId()});

    record.erase("look");
    record.update({{"type", "renderButtonsJson"},
                   {"jobId", id},
                   {"renderId", RENDER},
                   {"fileId", fileId},
                   {"projectId", "demo-home"},
                   {"userPerformedId", owner},
                   {"userCrmAccountId", team},
                   {"author", owner},
                   {"accountID", team},
                   {"version", RandomId()}});
    service.database.Change("INSERT OR REPLACE INTO assets (id, author, record) VALUES (?, ?, ?)",
                            {id, service.owner, record.dump()});
}

}  // namespace

// What the account has deleted stays deleted until there are others.
void FillDemoRenders(Service& service) {
    const std::string text = ReadWhole(service.options.content / "accounts/renders.json");
    const Json renders = Json::parse(text);
    std::string pictures;
    for (const Json& render : renders) {
        // Pictures enter as fingerprints, so only one needs to be in memory at a time. A new
        // picture under an old name still changes the result.
        pictures += Fingerprint(ReadWhole(PictureOf(service, render.at("_id"))));
        pictures += Fingerprint(ReadWhole(PreviewOf(service, render.at("_id"))));
    }
    const std::string wanted = Fingerprint(text + pictures);
    const auto present = service.database.First("SELECT value FROM notes WHERE name = 'demo renders'");
    if (present && present->Text(0) == wanted) return;

    const auto team = service.database.First("SELECT team FROM accounts WHERE id = ?", {service.owner});
    // One transaction for all renders and the note: if one fails, no row stays and the next call
    // starts over.
    Database::Transaction transaction(service.database);
    for (const Json& render : renders) AddRender(service, render, team->Text(0));
    service.database.Change("INSERT OR REPLACE INTO notes VALUES ('demo renders', ?)", {wanted});
    transaction.Commit();
}

}  // namespace cloud
