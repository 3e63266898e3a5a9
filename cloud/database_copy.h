// A recent copy of the database beside it, for the day on which the database is lost or damaged.
#pragma once

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <set>
#include <string>
#include <thread>
#include <vector>

#include "cloud/database.h"

namespace cloud {

std::filesystem::path CopyOf(const std::filesystem::path& database);  // where it lies
std::string DateOf(const std::filesystem::path& file);

// Puts the copy in the place of a database that is missing or empty. Answers the database.
std::filesystem::path Recover(const std::filesystem::path& database);

// Makes a new copy every hour, if something has changed. A stored file, and the folder of a render, lives as
// long as the database or the copy names it: whoever goes back to the copy finds every home and every picture
// that it lists.
class DatabaseCopies {
public:
    DatabaseCopies(Database& database, std::filesystem::path copy);
    ~DatabaseCopies();
    void Start();
    void Renew();

    bool IsNamed(const std::filesystem::path& file);  // by the copy
    // After the database has forgotten a file. It is deleted as soon as the copy doesn't name it either.
    void Release(const std::filesystem::path& file);
    // The same for what people have deleted, which makes room at once when the disk is nearly full.
    void Delete(const std::vector<std::filesystem::path>& deleted);

private:
    using Files = std::set<std::filesystem::path>;

    void Run();
    Files FilesNamedByCopy() const;

    Database& database;
    const std::filesystem::path copy;
    std::thread thread;
    std::condition_variable ending;
    std::mutex mutex;  // of all that follows
    bool isEnding = false, isRenewing = false;
    Files named;     // by the copy
    Files released;  // what the database has forgotten, and the copy may name
};

}  // namespace cloud
