/*
 * Takes files from clients in two steps and keeps one file for each slot. OpenUpload writes a row
 * with the slot and the asset's pending change and answers an address with a random token.
 * MayUpload looks that row up and sets the call's arrival, which TakePart needs for each part.
 * ReceiveFile then keeps the bytes, and Place carries out everything the row asks for in one
 * transaction. The used row stays, so that the same file posted again can be told from a
 * stranger's.
 */
#include "cloud/uploads.h"

#include <fmt/chrono.h>

#include "cloud/render_records.h"
#include "cloud/secrets.h"

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;

constexpr int64_t UPLOAD_TIME = 3600;
constexpr int64_t MOST_OPEN = 200;           // for an account
constexpr int64_t MOST_CHANGES = 1 << 20;    // bytes that wait there for their files
constexpr uint64_t LARGEST_HOME = 64 << 20;  // as the renderer reads it, packed

constexpr const char* UNKNOWN_ADDRESS = "This upload address was used already or has expired";

// A client that didn't get its answer sends the same file again.
bool IsRepetition(Service& service, const std::string& stored, const StoredFile& file) {
    // The name is that of the file that came first, checksum and size are those of the new one.
    // Once the first file has been replaced, its row is gone and nothing matches any more.
    return service.database
        .First("SELECT 1 FROM files WHERE stored = ? AND md5 = ? AND size = ?", {stored, file.md5, file.size})
        .has_value();
}

// Answers the call, and whether the file is in use from now on; otherwise nothing has changed.
bool Place(Call& call, Service& service, const std::string& token, const StoredFile& file) {
    // Leaves before Commit, so that a record taken in by an earlier step doesn't stay when a later
    // one refuses.
    const auto refuse = [&](int status, const std::string& reason) {
        call.Refuse(status, reason);
        return false;
    };
    Database::Transaction transaction(service.database);
    // Unlike MayUpload, this doesn't ask about the expiry: an upload let in on time may finish
    // later.
    const auto target = service.database.First(
        "SELECT collection, owner, name, stored, replaces, version, changes FROM uploads WHERE token_hash = "
        "?",
        {token});
    if (!target) return refuse(404, UNKNOWN_ADDRESS);
    // A name in this column means that the address has done its work. A repetition hears of
    // success, but the answer is false, so that ReceiveFile deletes the second copy.
    if (!target->Text(3).empty()) {
        if (!IsRepetition(service, target->Text(3), file)) return refuse(404, UNKNOWN_ADDRESS);
        call.Reply(Json::object());
        return false;
    }

    const FileSlot slot{target->Text(0), target->Text(1), target->Text(2)};
    if (slot.name.ends_with(".json") && !TakeUploadedRecord(service, slot, service.files.PathOf(file.name))) {
        return refuse(400, "This is no record of the catalogue");
    }
    // This has to follow the test for a used address: such a row has its changes emptied, and
    // empty text can't be parsed. Without a version the file belongs to no change of an asset, and
    // ChangeAsset is left out.
    const AssetChange change{target->Text(4), target->Text(5), Json::parse(target->Text(6))};
    if (!change.version.empty() && !ChangeAsset(service, slot.owner, change)) {
        return refuse(409, "Someone else has saved this meanwhile");
    }
    // Removing the old row before the insertion keeps one file for a slot, and its stored name is
    // needed further down.
    const auto previous = service.database.First(
        "DELETE FROM files WHERE collection = ? AND owner = ? AND name = ? RETURNING stored",
        {slot.collection, slot.owner, slot.name});
    service.database.Change("INSERT INTO files VALUES (?, ?, ?, ?, ?, ?, ?)",
                            {slot.collection, slot.owner, slot.name, file.name, file.size, file.md5, Now()});
    // The address that brought the previous file can't recognise a repetition any longer, so its
    // row goes too.
    if (previous) service.database.Change("DELETE FROM uploads WHERE stored = ?", {previous->Text(0)});
    // Only now is the address used up. The name written here is what IsRepetition compares with
    // later.
    service.database.Change("UPDATE uploads SET stored = ?, changes = '' WHERE token_hash = ?",
                            {file.name, token});
    transaction.Commit();
    // Waits for Commit: until then the previous file is the valid one, and a failure has to leave
    // it in place.
    if (previous) service.copies.Release(service.files.PathOf(previous->Text(0)));
    call.Reply(Json::object());
    return true;
}

// The address is good for one file. Whoever posts second, or after the record is gone, finds nothing here.
void ReceiveFile(Call& call, Service& service) {
    if (call.file->IsEmpty()) return call.Refuse(400, "The file is empty");
    const auto stored = call.file->Keep();
    if (!stored) throw NoRoom("an upload");
    bool isInUse = false;
    try {
        isInUse = Place(call, service, Fingerprint(call.Part(1)), *stored);
    } catch (...) {
        service.files.Delete(stored->name);
        throw;
    }
    // After a refusal as after a repetition, no row names the bytes just kept.
    if (!isInUse) service.files.Delete(stored->name);
    call.arrival = nullptr;  // whoever hears that it is stored may send more
}

// Callers read these columns by position: 0 is the stored name, 1 the size, 2 the checksum and 3
// the time.
std::optional<Row> Find(Service& service, const FileSlot& slot) {
    return service.database.First(
        "SELECT stored, size, md5, created FROM files WHERE collection = ? AND owner = ? AND name = ?",
        {slot.collection, slot.owner, slot.name});
}

// An owner without a row gets account 0, which HasRoomFor lets through without a limit. A slot
// that is still empty counts as replacing 0 bytes.
std::shared_ptr<Arrivals::Arrival> BeginArrival(Service& service, const FileSlot& slot, int64_t size) {
    const auto replaced = Find(service, slot);
    const auto account = service.database.First(
        "SELECT account FROM file_owners WHERE collection = ? AND owner = ?", {slot.collection, slot.owner});
    return service.arrivals.Begin(
        {account ? account->Number(0) : 0, slot.owner, slot.name, size, replaced ? replaced->Number(1) : 0});
}

// Anybody can announce much and send little: only what has arrived is taken, so this is asked again with each
// part. Saving what hasn't grown is always possible.
bool HasRoomFor(Service& service, const Arrivals::Arrival& arrival) {
    const int64_t growth = service.arrivals.GrowthWith(arrival);
    if (arrival.account == 0 || growth <= 0) return true;
    const auto stored =
        service.database.First("SELECT file_bytes FROM accounts WHERE id = ?", {arrival.account});
    // With a space of 100, 90 stored and a growth of 15, 105 is too much. An account that already
    // holds 120 can still save a file that shrinks, as it has returned above.
    const int64_t together = stored->Number(0) + growth;
    return together <= service.options.fileSpace &&
           LeavesRoomToOthers(service.options.data, arrival.Left(), together);
}

void RequireRoomFor(Call& call, Service& service) {
    if (!HasRoomFor(service, *call.arrival)) call.Refuse(507, "Too much is stored. Delete some projects");
}

// Saves that are left open take room as well.
void RequireRoomToWait(Service& service, int64_t account, size_t size) {
    // The sum over no rows is null in SQL, hence the coalesce for an account with nothing open.
    const auto waiting =
        service.database.First("SELECT coalesce(sum(size), 0) FROM uploads WHERE account = ?", {account});
    if (!LeavesRoomToOthers(service.options.data, size, waiting->Number(0) + size)) throw NoRoom("a save");
}

}  // namespace

bool MayUpload(Call& call, Service& service) {
    const auto open = service.database.First(
        "SELECT collection, owner, name, account FROM uploads WHERE token_hash = ? AND expires > ?",
        {Fingerprint(call.Part(1)), Now()});
    if (!open) {
        call.Refuse(404, UNKNOWN_ADDRESS);
        return false;
    }
    const FileSlot slot{open->Text(0), open->Text(1), open->Text(2)};
    const int64_t size = static_cast<int64_t>(call.BodySize());
    // The address stands for whoever opened it, so the call counts as that account's from here on.
    call.user.id = open->Number(3);
    // Exactly 67,108,864 bytes are still accepted.
    if (slot.collection == JOBS && call.BodySize() > LARGEST_HOME) {
        call.Refuse(413, "The home is too large for a picture");
        return false;
    }
    call.arrival = BeginArrival(service, slot, size);
    RequireRoomFor(call, service);
    // RequireRoomFor answers the call only to refuse it, so a call without an answer may go on.
    return !call.IsAnswered();
}

void TakePart(Call& call, Service& service, std::string_view part) {
    if (!call.file->Write(part.data(), part.size())) throw NoRoom("an upload");
    // Counting the part comes before the question of room, which would otherwise be answered
    // without it.
    service.arrivals.Take(*call.arrival, part.size());
    RequireRoomFor(call, service);
}

std::string OpenUpload(const Call& call, Service& service, const FileSlot& slot, const AssetChange& change) {
    // Only the token's fingerprint goes into the table, the token itself only into the address.
    // MayUpload and Place must hash it in the same way to find the row.
    const std::string token = RandomId(), changes = change.fields.dump();
    if (!change.fields.empty()) RequireRoomToWait(service, call.user.id, changes.size());
    service.database.Change(
        "INSERT INTO uploads (token_hash, account, collection, owner, name, expires, replaces, version, "
        "changes) VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?)",
        {Fingerprint(token), call.user.id, slot.collection, slot.owner, slot.name, Now() + UPLOAD_TIME,
         change.replaces, change.version, changes});
    // Runs after the insertion, so the new row counts. Going from the newest to the oldest, it
    // adds up number and size: the 201st row goes, and with sizes of 600, 300 and 200 KiB the
    // third one does, as 1100 is above 1024. Sums never fall on the way, so whatever is older goes
    // as well. Used addresses count like open ones.
    service.database.Change(
        "DELETE FROM uploads WHERE rowid IN (SELECT number FROM (SELECT rowid AS number, "
        "count(*) OVER latest AS count, sum(size) OVER latest AS together FROM uploads WHERE account = ? "
        "WINDOW latest AS (ORDER BY rowid DESC)) WHERE count > ? OR together > ?)",
        {call.user.id, MOST_OPEN, MOST_CHANGES});
    return call.Origin() + "/api/uploads/" + token;
}

bool HasStoredFile(Service& service, const FileSlot& slot) {
    return Find(service, slot).has_value();
}

void ReplyStoredFile(Call& call, Service& service, const FileSlot& slot, const std::string& type) {
    const auto file = Find(service, slot);
    if (!file) return call.Refuse(404, "No file is stored here");
    call.ReplyFile(service.files.PathOf(file->Text(0)), type);
}

void ReplyFileInfo(Call& call, Service& service, const FileSlot& slot) {
    const auto file = Find(service, slot);
    if (!file) return call.Refuse(404, "No file is stored here");
    const std::string created = fmt::format("{:%Y-%m-%dT%H:%M:%SZ}", fmt::gmtime(file->Number(3)));
    // Replacing a file makes a new row with its own time, so the time of creation is also that of
    // the last change.
    call.Reply({{"kind", "file"},
                {"id", slot.owner},
                {"name", slot.name},
                {"bucket", slot.collection},
                {"size", file->Text(1)},
                {"md5Hash", file->Text(2)},
                {"etag", file->Text(0)},
                {"timeCreated", created},
                {"updated", created}});
}

std::vector<std::filesystem::path> ForgetFiles(Service& service, const std::string& collection,
                                               const std::string& owner) {
    // Open addresses go too, or a later post could store a file for a record that is gone.
    service.database.Change("DELETE FROM uploads WHERE collection = ? AND owner = ?", {collection, owner});
    std::vector<std::filesystem::path> stored;
    for (const Row& row : service.database.Rows(
             "DELETE FROM files WHERE collection = ? AND owner = ? RETURNING stored", {collection, owner})) {
        stored.push_back(service.files.PathOf(row.Text(0)));
    }
    return stored;
}

void AddUploads(Routes& routes) {
    // The captured piece is the token, which the handlers read as Part(1).
    routes.Post("/api/uploads/([^/]+)", Access::Upload, ReceiveFile);
}

}  // namespace cloud
