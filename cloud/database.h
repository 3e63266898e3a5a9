// The service's records: one SQLite file, used by one caller at a time.
#pragma once

#include <cstdint>
#include <filesystem>
#include <mutex>
#include <optional>
#include <string>
#include <variant>
#include <vector>

struct sqlite3;

namespace cloud {

using Value = std::variant<std::nullptr_t, int64_t, double, std::string>;

class Row {
public:
    explicit Row(std::vector<std::string> columns) : columns(std::move(columns)) {}
    const std::string& Text(size_t column) const { return columns.at(column); }
    int64_t Number(size_t column) const { return std::stoll(columns.at(column)); }

private:
    std::vector<std::string> columns;
};

class Database {
public:
    // Whoever only reads changes nothing, not even an older version's tables.
    enum class Use { Everything, Read };

    explicit Database(const std::filesystem::path& file, Use use = Use::Everything);
    ~Database();
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;

    std::vector<Row> Rows(const std::string& sql, const std::vector<Value>& values = {});
    std::optional<Row> First(const std::string& sql, const std::vector<Value>& values = {});
    int64_t CountChanges();   // since it was opened
    uintmax_t RoomForCopy();  // that a disk must have before a copy takes some of it
    // Others can go on meanwhile. What was there stays until the new copy is complete and sound.
    void CopyTo(const std::filesystem::path& copy);
    // Answers how many rows it changed.
    int64_t Change(const std::string& sql, const std::vector<Value>& values = {});

    // Everything until Commit() holds together or not at all; other callers wait until then.
    class Transaction {
    public:
        explicit Transaction(Database& database);
        ~Transaction();
        void Commit();

    private:
        Database& database;
        std::unique_lock<std::recursive_mutex> lock;
        bool open = true;
    };

private:
    void GiveBackWhatIsDeleted();
    void Upgrade();
    [[noreturn]] void Throw(int status, const std::string& sql) const;

    sqlite3* handle = nullptr;
    std::recursive_mutex mutex;
};

}  // namespace cloud
