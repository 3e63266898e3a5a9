#include "cloud/database_copy.h"

#include <fmt/chrono.h>
#include <sys/stat.h>

#include <iostream>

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
    if ((!absent && size > 0) || !fs::exists(copy)) return database;
    std::cerr << "The database " << database.string() << " is missing. Going back to its copy from "
              << DateOf(copy) << std::endl;
    fs::remove(database.string() + "-journal");  // of the lost one; it would damage this one
    const fs::path partial = database.string() + ".part";
    fs::copy_file(copy, partial, fs::copy_options::overwrite_existing);
    fs::rename(partial, database);
    return database;
}

DatabaseCopies::~DatabaseCopies() {
    {
        const std::lock_guard lock(mutex);
        isEnding = true;
    }
    ending.notify_all();
    if (thread.joinable()) thread.join();
}

void DatabaseCopies::Start() {
    thread = std::thread([this] { Run(); });
}

void DatabaseCopies::Run() {
    auto pause = FIRST;
    int64_t copied = -1;
    std::unique_lock lock(mutex);
    while (!ending.wait_for(lock, pause, [this] { return isEnding; })) {
        pause = NEXT;
        const int64_t changes = database.CountChanges();
        if (changes == copied) continue;
        try {
            database.CopyTo(copy);
            copied = changes;
        } catch (const std::exception& error) {
            std::cerr << "The database couldn't be copied: " << error.what() << std::endl;
        }
    }
}

}  // namespace cloud
