// The product catalogue: three collections of records with their files.
#include <fstream>
#include <iterator>

#include "cloud/search.h"
#include "cloud/service.h"
#include "cloud/uploads.h"

namespace cloud {

namespace {

// 1,048,576 bytes; a record of exactly that size is still taken.
constexpr size_t LARGEST_RECORD = 1 << 20;
// The brackets make the collection group 1 of each route that begins with this, so a record's id
// is group 2.
const std::string COLLECTIONS = "/api/(objects|materials|models3d)";

void SearchRecords(Call& call, Service& service) {
    const auto clauses = call.ReadJson();
    if (!clauses) return;
    const auto parsed = ParseSearch(*clauses, "low.model3D_id");
    if (!parsed.search) return call.Refuse(400, parsed.problem);

    // The collection goes first because its question mark stands before those of the search's
    // conditions; values are bound in that order.
    std::vector<Value> values{call.Part(1)};
    values.insert(values.end(), parsed.search->values.begin(), parsed.search->values.end());
    const auto candidates = service.database.Rows(
        "SELECT number FROM catalogue WHERE collection = ?" + parsed.search->conditions + " ORDER BY number",
        values);
    // The records are joined as text, without parsing them. Beyond the opening bracket, anything
    // in the list means that a comma is due: no record gives [], two give [a,b].
    std::string list = "[";
    ShowFound(service.database, "catalogue", candidates, *parsed.search, [&](const Row& row) {
        if (list.size() > 1) list += ',';
        list += row.Text(1);
        return true;
    });
    call.Reply(list + ']', "application/json");
}

void ReadRecord(Call& call, Service& service) {
    const auto row = service.database.First("SELECT record FROM catalogue WHERE collection = ? AND id = ?",
                                            {call.Part(1), call.Part(2)});
    if (!row) return call.Refuse(404, "There is no such record");
    // The stored text goes out as it is; TakeUploadedRecord has already put the id into what was
    // uploaded.
    call.Reply(row->Text(0), "application/json");
}

void ReadRecordFile(Call& call, Service& service) {
    const FileSlot slot{call.Part(1), call.Part(2), call.Query("file")};
    // A stored file goes before a drawn one. When there is neither, ReplyStoredFile has to answer.
    if (!HasStoredFile(service, slot)) {
        const auto drawn = service.demo.Draw(slot.collection, slot.owner, slot.name);
        if (drawn) return call.Reply(drawn->bytes, drawn->type);
    }
    ReplyStoredFile(call, service, slot, "application/octet-stream");
}

// Designers upload a product's files one by one, each under the path RECORD/FILE.
void OpenRecordUpload(Call& call, Service& service) {
    // Comes before the form is read, so others get 403 whatever they send.
    if (call.user.id != service.owner) {
        return call.Refuse(403, "Only the catalogue's owner adds to it");
    }
    const auto form = call.ReadForm();
    if (!form) return;
    const std::string path = form->Get("path");
    // Only the first slash divides: sofa/textures/wood.png is the file textures/wood.png of the
    // record sofa. An id therefore never contains a slash, which fits the [^/]+ in the routes that
    // read it. The check below turns down an empty id, a path without a slash and an empty file
    // name.
    const size_t slash = path.find('/');
    if (slash == 0 || slash == std::string::npos || slash + 1 == path.size()) {
        return call.Refuse(400, "The path is a record's id, a slash and the file's name");
    }
    call.Reply({{"fileUrl",
                 OpenUpload(call, service, {call.Part(1), path.substr(0, slash), path.substr(slash + 1)})}});
}

void ReadBrandIcon(Call& call, Service& service) {
    // This route doesn't begin with COLLECTIONS, so group 1 is the brand.
    const auto drawn = service.demo.DrawBrand(call.Part(1));
    if (!drawn) return call.Refuse(404, "There is no such brand");
    call.Reply(drawn->bytes, drawn->type);
}

}  // namespace

// Returns false, with the database unchanged, when the file is too large or isn't a JSON object
// with a type. The id comes from the slot and overwrites any _id in the file, so the record and
// its row agree.
bool TakeUploadedRecord(Service& service, const FileSlot& slot, const std::filesystem::path& file) {
    // The size is checked first, since the whole file is then read into memory.
    if (std::filesystem::file_size(file) > LARGEST_RECORD) return false;
    std::ifstream stream(file);
    auto record = ParseJson({std::istreambuf_iterator<char>(stream), {}});
    if (!record || !record->is_object() || !record->contains("type")) return false;
    (*record)["_id"] = slot.owner;
    // Uploading a record again replaces it. Where a demo record had the same collection and id,
    // its row is taken over and no longer counts as demo.
    service.database.Change(
        "INSERT INTO catalogue (collection, id, is_demo, record) VALUES (?, ?, 0, ?) ON CONFLICT "
        "(collection, id) DO UPDATE SET is_demo = 0, record = excluded.record",
        {slot.collection, slot.owner, record->dump()});
    return true;
}

void AddCatalogue(Routes& routes) {
    routes.Post(COLLECTIONS + "/search", Access::SignedIn, SearchRecords, Pace::List);
    routes.Post(COLLECTIONS + "/upload/", Access::SignedIn, OpenRecordUpload);
    routes.Get(COLLECTIONS + "/([^/]+)", Access::SignedIn, ReadRecord);
    routes.Get(COLLECTIONS + "/([^/]+)/file", Access::SignedIn, ReadRecordFile,
               Pace::Drawing);  // it may be drawn first
    routes.Get("/files/brands/([a-z]+)\\.png", Access::Anyone, ReadBrandIcon);
}

}  // namespace cloud
