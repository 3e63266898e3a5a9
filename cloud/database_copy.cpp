/*
 * Keeps a second copy of the database and puts it back when the database is gone. A thread renews
 * the copy after the first minute and then hourly, if rows have changed. Files that the database
 * gives up wait in released while the copy may still name them, and Renew deletes them once the
 * new copy's list is known. One mutex guards the lists and flags, and the slow copying runs
 * without it.
 */
#include "cloud/database_copy.h"

#include <fmt/chrono.h>
#include <sys/stat.h>

#include <algorithm>
#include <iostream>
#include <utility>

#include "cloud/disk_reserve.h"

namespace cloud {

namespace fs = std::filesystem;

static constexpr std::chrono::minutes FIRST{1}, NEXT{60};

fs::path CopyOf(const fs::path& database) {
    return database.parent_path() / "cloud-copy.db";
}

std::string DateOf(const fs::path& file) {
    struct stat about {};
    stat(file.c_str(), &about);
    return fmt::format("{:%Y-%m-%d %H:%M}", fmt::localtime(about.st_mtime));
}

fs::path Recover(const fs::path& database) {
    const fs::path copy = CopyOf(database);
    std::error_code absent;
    const auto size = fs::file_size(database, absent);
    // An empty file counts as missing. Without a copy the path is answered as it is, and a new
    // database can begin there.
    if ((!absent && size > 0) || !fs::exists(copy)) return database;
    std::cerr << "The database " << database.string() << " is missing. Going back to its copy from "
              << DateOf(copy) << std::endl;
    fs::remove(database.string() + "-journal");  // of the lost one; it would damage this one
    const fs::path partial = database.string() + ".part";
    fs::copy_file(copy, partial, fs::copy_options::overwrite_existing);
    fs::rename(partial, database);
    return database;
}

static void DeleteWhole(const fs::path& file) {
    std::error_code ignored;  // what stays behind is cleared at the next start
    fs::remove_all(file, ignored);
}

DatabaseCopies::DatabaseCopies(Database& database, fs::path path)
    : database(database), copy(std::move(path)) {
    try {
        if (fs::exists(copy)) named = FilesNamedByCopy();
    } catch (const std::exception& error) {
        std::cerr << "The database's copy can't be read: " << error.what() << std::endl;
    }
}

DatabaseCopies::~DatabaseCopies() {
    {
        const std::lock_guard lock(mutex);
        isEnding = true;
    }
    ending.notify_all();
    if (thread.joinable()) thread.join();
}

DatabaseCopies::Files DatabaseCopies::FilesNamedByCopy() const {
    Files files;
    Database names(copy, Database::Use::Read);
    for (const Row& row :
         names.Rows("SELECT 'files/' || stored FROM files UNION ALL SELECT 'renders/' || id FROM jobs"))
        files.insert(copy.parent_path() / row.Text(0));
    return files;
}

void DatabaseCopies::Start() {
    thread = std::thread([this] { Run(); });
}

bool DatabaseCopies::IsNamed(const fs::path& file) {
    const std::lock_guard lock(mutex);
    return named.contains(file);
}

void DatabaseCopies::Release(const fs::path& file) {
    const std::lock_guard lock(mutex);
    // During a renewal the new copy may already name the file while named is still the old list,
    // so the file has to wait.
    isRenewing || named.contains(file) ? void(released.insert(file)) : DeleteWhole(file);
}

void DatabaseCopies::Delete(const std::vector<fs::path>& deleted) {
    for (const fs::path& file : deleted) Release(file);
    if (HasRoom(copy.parent_path(), std::max(SCARCE_ROOM, database.RoomForCopy()))) return;
    const std::lock_guard lock(mutex);
    for (const fs::path& file : std::exchange(released, {})) DeleteWhole(file);
}

void DatabaseCopies::Renew() {
    const auto setRenewing = [this](bool isIt) {
        const std::lock_guard lock(mutex);
        isRenewing = isIt;
    };
    setRenewing(true);
    try {
        database.CopyTo(copy);
    } catch (...) {
        setRenewing(false);
        throw;
    }
    Files files = FilesNamedByCopy();
    const std::lock_guard lock(mutex);
    // After the swap, files holds the old copy's list. Say the old copy named a and b, the new one
    // names b and c, and a and d were released: a, b and d are looked at, and a and d are deleted.
    std::swap(named, files);
    files.merge(std::exchange(released, {}));
    for (const fs::path& file : files) {
        if (!named.contains(file)) DeleteWhole(file);
    }
    isRenewing = false;
}

void DatabaseCopies::Run() {
    auto pause = FIRST;
    int64_t copied = -1;
    std::unique_lock lock(mutex);
    while (!ending.wait_for(lock, pause, [this] { return isEnding; })) {
        pause = NEXT;
        lock.unlock();
        // Counted before copying, so a change that comes during the copy leads to another one next
        // time. No count equals the first -1, and after a failure the old number stays, so both
        // lead to a copy.
        const int64_t changes = database.CountChanges();
        try {
            if (changes != copied) Renew();
            copied = changes;
        } catch (const std::exception& error) {
            std::cerr << "The database couldn't be copied: " << error.what() << std::endl;
        }
        lock.lock();
    }
}

}  // namespace cloud
