/*
 * Keeps the account of ordered renders in three places: rows in the jobs table, uploaded
 * descriptions in the files table, and a folder on disk for each render. A job is unfinished while
 * its `ended` is 0, and for that time its cost is held against the account; EndRender then turns
 * it into spent credits or lets it go. DeleteRender removes row, files and folder, and
 * HasRoomForRender calls it to win space. Both change the database within a transaction and touch
 * the disk only after the commit.
 */
#include "cloud/render_records.h"

#include <algorithm>
#include <fstream>

#include "app/net/records/render_errors.h"
#include "app/net/records/resolution_credits.h"
#include "cloud/uploads.h"
#include "engine/io/record_description.h"
#include "engine/io/record_json.h"

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;

constexpr int64_t MOST_WAITING = 20, MOST_RENDERS = 5000;

// Of a job's id and the size of its order.
int64_t SizeOfRender(Service& service, const Row& job) {
    int64_t size = job.Number(1);
    std::error_code absent;
    // With an error code given, a folder that does not exist yields no entries instead of
    // throwing, so such a job counts with its order alone.
    for (const auto& file :
         std::filesystem::directory_iterator(service.renders.FolderOf(job.Text(0)), absent)) {
        if (file.is_regular_file(absent)) size += static_cast<int64_t>(file.file_size(absent));
    }
    return size;
}

int64_t SizeOfRenders(Service& service, int64_t account) {
    int64_t size = 0;
    for (const Row& job :
         service.database.Rows("SELECT id, length(render) FROM jobs WHERE account = ?", {account})) {
        size += SizeOfRender(service, job);
    }
    // Uploaded descriptions are counted apart from the folders. SQLite's total() gives 0 when no
    // row matches, where sum() would give null.
    const auto descriptions = service.database.First(
        "SELECT total(size) FROM files JOIN jobs ON owner = id WHERE collection = ? AND account = ?",
        {JOBS, account});
    return size + descriptions->Number(0);
}

// Finished ones whose record in the gallery was deleted, the oldest first.
std::vector<Row> FindForgotten(Service& service, int64_t account) {
    // A job that has not ended is left out even without a record in the gallery. INDEXED BY makes
    // the query fail rather than scan if the index can't serve it, and the unary plus strips the
    // column's type affinity from the comparison without changing the value.
    return service.database.Rows(
        R"(SELECT id, length(render) FROM jobs WHERE account = ? AND ended > 0 AND NOT EXISTS (SELECT 1
            FROM assets INDEXED BY assets_by_job WHERE type = 'renderButtonsJson'
            AND json_extract(record, '$."jobId"') = +jobs.id) ORDER BY number)",
        {account});
}

}  // namespace

std::filesystem::path DescriptionOf(Service& service, const std::string& job) {
    const auto file =
        service.database.First("SELECT stored FROM files WHERE collection = ? AND owner = ?", {JOBS, job});
    return file ? service.files.PathOf(file->Text(0)) : "";
}

void EndRender(Service& service, const std::string& job, const std::string& error,
               const std::vector<std::string>& notes) {
    std::vector<std::filesystem::path> used;
    {
        Database::Transaction transaction(service.database);
        // Only a job with `ended` still 0 is changed, so of several attempts to end it the first
        // one counts. A job already ended or deleted returns no row, and nothing is charged or
        // removed.
        const auto render = service.database.First(
            "UPDATE jobs SET ended = ?, error = ?, notes = ? WHERE id = ? AND ended = 0 RETURNING cost, "
            "account, stopped",
            {Now(), error, Json(notes).dump(), job});
        if (!render) return;
        // Only a picture that succeeded and was not stopped is paid for. As `ended` is set in the
        // same transaction, CreditsOf sees the cost either as held or as spent, not as both or
        // neither.
        if (error.empty() && render->Number(2) == 0) {
            service.database.Change("UPDATE accounts SET credits_spent = credits_spent + ? WHERE id = ?",
                                    {render->Number(0), render->Number(1)});
        }
        used = ForgetFiles(service, JOBS, job);
        transaction.Commit();
    }
    // Only after the commit: if the transaction failed, the records would still be there and need
    // their files.
    service.copies.Delete(used);
    std::error_code ignored;
    for (const auto& file : std::filesystem::directory_iterator(service.renders.FolderOf(job), ignored)) {
        const std::string name = file.path().filename();
        // The prefix keeps the picture under any extension and its preview too; whatever else the
        // making left in the folder goes.
        if (!name.starts_with(PICTURE)) std::filesystem::remove(file.path(), ignored);
    }
}

bool DeleteRender(Service& service, const std::string& job, bool evenFinished) {
    std::vector<std::filesystem::path> used;
    {
        Database::Transaction transaction(service.database);
        // A picture that came out well has ended, was not stopped and has no error. Asking within
        // the transaction that deletes leaves no gap in which the job could finish unnoticed.
        const std::string finished =
            "SELECT 1 FROM jobs WHERE id = ? AND ended > 0 AND stopped = 0 AND error = ''";
        if (!evenFinished && service.database.First(finished, {job})) return false;
        used = ForgetFiles(service, JOBS, job);
        service.database.Change("DELETE FROM jobs WHERE id = ?", {job});
        transaction.Commit();
    }
    // The row is gone by now, as Drop requires, and the folder is deleted only after Drop, when
    // nobody writes into it any more.
    service.renders.Drop(job);
    used.push_back(service.renders.FolderOf(job));
    service.copies.Delete(used);
    return true;
}

void EndLostOrders(Service& service) {
    for (const Row& job :
         service.database.Rows("SELECT id FROM jobs WHERE launched = 0 AND ended = 0 AND created < ?",
                               {Now() - Arrivals::PATIENCE})) {
        const std::string id = job.Text(0);
        // An order whose upload is still coming in is spared, however old it is.
        if (service.arrivals.Include(id)) continue;
        service.reserve.Use([&] { EndRender(service, id, app::HOME_NOT_ARRIVED, {}); });
    }
}

bool HasRoomForRender(Service& service, int64_t account, size_t orderSize) {
    const auto count = [&](const std::string& condition) {
        return service.database.First("SELECT count(*) FROM jobs WHERE account = ?" + condition, {account})
            ->Number(0);
    };
    // Orders not yet launched count as well: with 19 unfinished ones another may come, with 20 it
    // may not, and deleting old renders does not help.
    if (count(" AND ended = 0") >= MOST_WAITING) return false;
    int64_t renders = count(""), size = SizeOfRenders(service, account) + static_cast<int64_t>(orderSize);
    const auto isEnough = [&] {
        return renders < MOST_RENDERS && size <= service.options.renderSpace &&
               LeavesRoomToOthers(service.options.data, orderSize, size);
    };
    if (isEnough()) return true;
    // Goes only as far as needed: with 5000 renders and enough space, one deletion suffices. If
    // even all of them are too few, they are gone all the same and the answer is no.
    for (const Row& forgotten : FindForgotten(service, account)) {
        // Takes off the same two parts that SizeOfRenders added for this job, and must come before
        // the deletion, while the folder can still be measured.
        size -= SizeOfRender(service, forgotten);
        --renders;
        DeleteRender(service, forgotten.Text(0));
        if (isEnough()) return true;
    }
    return false;
}

// The file is read anew at each call, so changed prices hold from the next call on. EndRender
// charges the cost stored with the job instead of asking here again.
int CostOf(const Service& service, const RenderOrder& order) {
    std::ifstream file(service.options.content / "settings/resolutionCredits.json");
    const std::string text{std::istreambuf_iterator(file), {}};
    const auto credits = engine::ReadJson<app::ResolutionCredits>(text);
    if (!credits) throw std::runtime_error("The prices of pictures can't be read: " + credits.error);
    return credits->CostOf(order.width, order.height);
}

int CreditsOf(Service& service, int64_t account) {
    // Costs of unfinished jobs count as taken, so that waiting orders can't exceed the credits
    // together: of 100 credits with 30 spent and jobs of 5 and 10 waiting, 55 are left. coalesce
    // is needed because a sum over no rows is null and would make the whole result null.
    const auto taken = service.database.First(
        "SELECT credits_spent + (SELECT coalesce(sum(cost), 0) FROM jobs WHERE account = ?1 AND ended = 0) "
        "FROM accounts WHERE id = ?1",
        {account});
    // Stays at 0 when more was taken than the options now grant.
    return static_cast<int>(std::max<int64_t>(service.options.renderCredits - taken->Number(0), 0));
}

}  // namespace cloud
