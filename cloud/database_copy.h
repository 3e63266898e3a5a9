// A recent copy of the database beside it, for the day on which the database is lost or damaged.
#pragma once

#include <condition_variable>
#include <filesystem>
#include <mutex>
#include <string>
#include <thread>

#include "cloud/database.h"

namespace cloud {

std::filesystem::path CopyOf(const std::filesystem::path& database);  // where it lies
std::string DateOf(const std::filesystem::path& file);

// Puts the copy in the place of a database that is missing or empty. Answers the database.
std::filesystem::path Recover(const std::filesystem::path& database);

// Makes a new copy every hour, if something has changed.
class DatabaseCopies {
public:
    DatabaseCopies(Database& database, std::filesystem::path copy)
        : database(database), copy(std::move(copy)) {}
    ~DatabaseCopies();
    void Start();

private:
    void Run();

    Database& database;
    const std::filesystem::path copy;
    std::thread thread;
    std::mutex mutex;
    std::condition_variable ending;
    bool isEnding = false;
};

}  // namespace cloud
