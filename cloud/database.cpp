/*
 * Keeps records in one SQLite file and hands them out as rows of text. Opening with
 * Use::Everything checks the file, sets it up and brings its tables to the newest version before
 * the constructor returns; a reader skips all that. First, Change and Transaction build on Rows,
 * and a recursive mutex lets one thread at a time use the connection. A Transaction holds that
 * mutex until Commit or its own end, so no other thread's statement falls in between. CopyTo takes
 * the mutex in short turns, so that work goes on meanwhile.
 */
#include "cloud/database.h"

#include <fcntl.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>

#include <chrono>
#include <iostream>
#include <memory>
#include <stdexcept>
#include <thread>

#include "cloud/database_copy.h"
#include "cloud/disk_reserve.h"

namespace cloud {

namespace {

// One entry a version; a folder of an older version gets the missing ones at start. Never edit one that was
// released.
const char* const VERSIONS[] = {
    R"(
    CREATE TABLE accounts (
        id INTEGER PRIMARY KEY,
        email TEXT NOT NULL UNIQUE COLLATE NOCASE,
        name TEXT NOT NULL,
        last_name TEXT NOT NULL,
        team TEXT NOT NULL,
        password TEXT NOT NULL
    );
    CREATE TABLE sessions (
        token_hash TEXT PRIMARY KEY,
        account INTEGER NOT NULL REFERENCES accounts(id),
        expires INTEGER NOT NULL
    );
    CREATE TABLE password_links (
        token_hash TEXT PRIMARY KEY,
        account INTEGER NOT NULL REFERENCES accounts(id),
        expires INTEGER NOT NULL
    );
    CREATE TABLE assets (
        number INTEGER PRIMARY KEY AUTOINCREMENT,
        id TEXT NOT NULL UNIQUE,
        author INTEGER NOT NULL REFERENCES accounts(id),
        -- Stays set when the project is saved unshared later: a code that was given out keeps working.
        was_shared INTEGER NOT NULL DEFAULT 0,
        record TEXT NOT NULL
    );
    CREATE INDEX assets_by_type ON assets(json_extract(record, '$."type"'));
    CREATE INDEX assets_by_thumbnail ON assets(json_extract(record, '$."thumbnailId"'));
    CREATE TABLE catalogue (
        number INTEGER PRIMARY KEY AUTOINCREMENT,
        collection TEXT NOT NULL,
        id TEXT NOT NULL,
        is_demo INTEGER NOT NULL,
        record TEXT NOT NULL,
        UNIQUE (collection, id)
    );
    CREATE INDEX catalogue_by_type ON catalogue(collection, json_extract(record, '$."type"'));
    CREATE TABLE files (
        collection TEXT NOT NULL,
        owner TEXT NOT NULL,
        name TEXT NOT NULL,
        stored TEXT NOT NULL UNIQUE,
        size INTEGER NOT NULL,
        md5 TEXT NOT NULL,
        created INTEGER NOT NULL,
        PRIMARY KEY (collection, owner, name)
    );
    CREATE TABLE uploads (
        token_hash TEXT PRIMARY KEY,
        collection TEXT NOT NULL,
        owner TEXT NOT NULL,
        name TEXT NOT NULL,
        expires INTEGER NOT NULL
    );
    CREATE TABLE metrics (
        number INTEGER PRIMARY KEY AUTOINCREMENT,
        account INTEGER NOT NULL,
        received INTEGER NOT NULL,
        record TEXT NOT NULL
    );
    CREATE TABLE notes (name TEXT PRIMARY KEY, value TEXT NOT NULL);
    )",
    R"(
    -- What becomes of an asset with the file, see AssetChange.
    ALTER TABLE uploads ADD COLUMN replaces TEXT NOT NULL DEFAULT '';
    ALTER TABLE uploads ADD COLUMN version TEXT NOT NULL DEFAULT '';
    ALTER TABLE uploads ADD COLUMN changes TEXT NOT NULL DEFAULT '{}';
    -- The file that came, for a client that didn't get the answer and sends it again.
    ALTER TABLE uploads ADD COLUMN stored TEXT NOT NULL DEFAULT '';
    UPDATE assets SET record = json_set(record, '$."version"', lower(hex(randomblob(6))));
    )",
    R"(
    -- Times are 0 until it has come to that.
    CREATE TABLE jobs (
        number INTEGER PRIMARY KEY AUTOINCREMENT,
        id TEXT NOT NULL UNIQUE,
        account INTEGER NOT NULL REFERENCES accounts(id),
        name TEXT NOT NULL,
        render TEXT NOT NULL,
        created INTEGER NOT NULL,
        launched INTEGER NOT NULL DEFAULT 0,
        started INTEGER NOT NULL DEFAULT 0,
        ended INTEGER NOT NULL DEFAULT 0,
        stopped INTEGER NOT NULL DEFAULT 0,
        error TEXT NOT NULL DEFAULT '',
        notes TEXT NOT NULL DEFAULT '[]',
        picture_key TEXT NOT NULL UNIQUE
    );
    CREATE INDEX jobs_by_account ON jobs(account);
    ALTER TABLE accounts ADD COLUMN last_turn INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN credits_spent INTEGER NOT NULL DEFAULT 0;
    )",
    R"(
    ALTER TABLE uploads ADD COLUMN account INTEGER NOT NULL DEFAULT 0;
    )",
    R"(
    -- What lists look at stands in their indexes, so that nobody waits while the records of others are read.
    ALTER TABLE assets ADD COLUMN type TEXT AS (json_extract(record, '$."type"'));
    ALTER TABLE assets ADD COLUMN size INTEGER AS (length(CAST(record AS BLOB)));
    ALTER TABLE catalogue ADD COLUMN type TEXT AS (json_extract(record, '$."type"'));
    DROP INDEX assets_by_type;
    DROP INDEX catalogue_by_type;
    CREATE INDEX assets_by_type ON assets(type, author, id);
    CREATE INDEX assets_by_author ON assets(author, type, id, size);
    CREATE INDEX catalogue_by_type ON catalogue(collection, type);
    CREATE INDEX uploads_by_account ON uploads(account);
    CREATE INDEX accounts_by_team ON accounts(team);
    -- From where which accounts have signed in, as fingerprints.
    CREATE TABLE sign_in_places (place TEXT PRIMARY KEY, expires INTEGER NOT NULL);
    )",
    R"(
    ALTER TABLE metrics ADD COLUMN size INTEGER AS (length(CAST(record AS BLOB)));
    CREATE INDEX metrics_by_account ON metrics(account, number, size);
    )",
    R"(
    CREATE INDEX assets_by_job ON assets(json_extract(record, '$."jobId"')) WHERE type = 'renderButtonsJson';
    CREATE INDEX jobs_not_launched ON jobs(created) WHERE launched = 0 AND ended = 0;
    CREATE INDEX sessions_by_account ON sessions(account);
    CREATE INDEX password_links_by_account ON password_links(account, expires);
    )",
    R"(
    ALTER TABLE uploads ADD COLUMN size INTEGER AS (length(CAST(changes AS BLOB)));
    DROP INDEX uploads_by_account;
    CREATE INDEX uploads_by_account ON uploads(account, size);
    CREATE INDEX uploads_by_owner ON uploads(collection, owner);
    CREATE INDEX uploads_by_stored ON uploads(stored);
    )",
    R"(
    -- What an account stores, in bytes: whoever has much of it costs others no time. What everybody finds in
    -- their lists belongs to nobody.
    ALTER TABLE accounts ADD COLUMN record_bytes INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE accounts ADD COLUMN file_bytes INTEGER NOT NULL DEFAULT 0;
    ALTER TABLE assets ADD COLUMN own_size INTEGER AS (iif(type IN ('demoScene', 'fileFormData'), 0, size));
    CREATE VIEW file_owners AS SELECT 'assets' AS collection, id AS owner, author AS account FROM assets
        UNION ALL SELECT 'jobs', id, account FROM jobs;
    UPDATE accounts SET record_bytes = bytes
        FROM (SELECT author, sum(own_size) AS bytes FROM assets GROUP BY author) WHERE author = id;
    UPDATE accounts SET file_bytes = bytes
        FROM (SELECT account, sum(size) AS bytes FROM files JOIN file_owners USING (collection, owner)
        GROUP BY account) WHERE account = id;
    CREATE TRIGGER asset_added AFTER INSERT ON assets BEGIN
        UPDATE accounts SET record_bytes = record_bytes + NEW.own_size WHERE id = NEW.author;
    END;
    CREATE TRIGGER asset_changed AFTER UPDATE OF record ON assets BEGIN
        UPDATE accounts SET record_bytes = record_bytes + NEW.own_size - OLD.own_size WHERE id = NEW.author;
    END;
    CREATE TRIGGER asset_deleted AFTER DELETE ON assets BEGIN
        UPDATE accounts SET record_bytes = record_bytes - OLD.own_size WHERE id = OLD.author;
    END;
    CREATE TRIGGER file_added AFTER INSERT ON files BEGIN
        UPDATE accounts SET file_bytes = file_bytes + NEW.size WHERE id =
            (SELECT account FROM file_owners WHERE collection = NEW.collection AND owner = NEW.owner);
    END;
    CREATE TRIGGER file_deleted AFTER DELETE ON files BEGIN
        UPDATE accounts SET file_bytes = file_bytes - OLD.size WHERE id =
            (SELECT account FROM file_owners WHERE collection = OLD.collection AND owner = OLD.owner);
    END;
    -- Only of those that open their thumbnail to others.
    DROP INDEX assets_by_thumbnail;
    CREATE INDEX assets_by_thumbnail ON assets(json_extract(record, '$."thumbnailId"'), author)
        WHERE was_shared OR type = 'demoScene';
    )",
    R"(
    -- A picture's record is called as its files are, by which clients ask for them. People's own words are its
    -- title.
    UPDATE assets SET record = json_set(record, '$.title', json_extract(record, '$.name'), '$.name', files)
        FROM (SELECT id AS picture, substr(json_extract(record, '$.fileId'), 1,
            length(json_extract(record, '$.fileId')) - 4) AS files FROM assets WHERE type = 'renderButtonsJson')
        WHERE id = picture AND files <> '' AND json_extract(record, '$.name') <> files;
    )",
    R"(
    -- What a record names as its picture is seen and deleted with it. It was made for that by its author, or by
    -- a colleague for this record alone.
    CREATE INDEX assets_by_picture ON assets(json_extract(record, '$.thumbnailId'));  -- for the next lines only
    UPDATE assets SET record = json_set(record, '$.thumbnailId', '') WHERE id IN (
        SELECT project.id FROM assets AS project
        JOIN assets AS picture ON picture.id = json_extract(project.record, '$.thumbnailId')
        WHERE picture.type <> 'sceneThumbnail' OR (picture.author <> project.author AND (
            (SELECT count(DISTINCT team) FROM accounts WHERE id IN (picture.author, project.author)) > 1
            OR EXISTS (SELECT 1 FROM assets AS other WHERE other.id NOT IN (picture.id, project.id)
                AND json_extract(other.record, '$.thumbnailId') = +picture.id))));
    DROP INDEX assets_by_picture;
    )",
    R"(
    CREATE INDEX projects_by_thumbnail ON assets(author, json_extract(record, '$."thumbnailId"'))
        WHERE type IN ('scenelow', 'demoScene');
    -- Saves that were opened by an earlier version may name any record as their picture, too. Of those that are
    -- done there is only an empty text, which is no JSON.
    UPDATE uploads SET changes = json_remove(changes, '$.thumbnailId') WHERE changes <> '' AND NOT EXISTS (
        SELECT 1 FROM assets WHERE id = json_extract(nullif(changes, ''), '$.thumbnailId') AND author = account
        AND type = 'sceneThumbnail');
    )",
    R"(
    -- Whoever uploads or sells many products looks for each one's.
    CREATE INDEX catalogue_by_model ON catalogue(collection, json_extract(record, '$.low.model3D_id'));
    CREATE INDEX assets_by_product ON assets(json_extract(record, '$.productID'));
    )",
    R"(
    -- Credits for the picture, as it was ordered: prices may change before it is made. What waits by now is free.
    ALTER TABLE jobs ADD COLUMN cost INTEGER NOT NULL DEFAULT 0;
    )",
};

// Milliseconds until a renderer has read, or the service has written.
constexpr int LONGEST_WAIT = 10'000;

// Whatever SQLite writes beside the file gets the same rights.
void KeepPrivate(const std::filesystem::path& file) {
    // The mode given to open counts only for a file that it creates; fchmod narrows one that was
    // there already. This must come before SQLite opens the file: closing any descriptor of a file
    // drops the POSIX locks that the process holds on it.
    const int handle = open(file.c_str(), O_RDWR | O_CREAT | O_CLOEXEC, 0600);
    if (handle < 0) return;
    fchmod(handle, 0600);
    close(handle);
}

// True only when the check ran and answered the one word ok. A file that SQLite can't read fails
// by the status, one with broken pages by the answer. The argument 1 ends the check at the first
// problem.
bool IsSound(sqlite3* database) {
    std::string answer;
    const auto hear = [](void* heard, int, char** values, char**) {
        *static_cast<std::string*>(heard) = values[0];
        // Anything but 0 makes sqlite3_exec stop with SQLITE_ABORT, and a sound file would count
        // as damaged.
        return 0;
    };
    return sqlite3_exec(database, "PRAGMA quick_check(1)", hear, &answer, nullptr) == SQLITE_OK &&
           answer == "ok";
}

// With a copy at hand, moving the damaged file away is enough, because Recover puts the copy in
// the place of a missing database.
std::string AdviceFor(const std::filesystem::path& damaged) {
    const auto copy = CopyOf(damaged);
    const std::string advice =
        std::filesystem::exists(copy)
            ? "There is a copy from " + DateOf(copy) + ": to go back to it, move " + damaged.string() +
                  " to another folder and start again."
            : "Copy the whole folder before you try to mend it, for example with: sqlite3 " +
                  damaged.string() + " .recover";
    return "The database " + damaged.string() + " is damaged. Nothing was changed. " + advice;
}

}  // namespace

// Ends with a usable connection or throws with the handle closed. The order matters: rights before
// SQLite touches the file, the check before the statements that write, since the advice promises
// that nothing was changed, and the settings before Upgrade.
Database::Database(const std::filesystem::path& file, Use use) {
    const bool mayWrite = use == Use::Everything;
    if (mayWrite) KeepPrivate(file);
    // NOMUTEX leaves out SQLite's own locking of the connection, so the class's mutex has to guard
    // the handle. A reader doesn't get SQLITE_OPEN_CREATE: a missing file is an error for it, not
    // a new empty database.
    const int flags =
        (mayWrite ? SQLITE_OPEN_READWRITE | SQLITE_OPEN_CREATE : SQLITE_OPEN_READONLY) | SQLITE_OPEN_NOMUTEX;
    if (sqlite3_open_v2(file.c_str(), &handle, flags, nullptr) != SQLITE_OK) {
        // SQLite mostly hands out a handle even when opening fails, and it has to be closed. Its
        // message is copied first, because the text belongs to the handle.
        const std::string reason = handle ? sqlite3_errmsg(handle) : "out of memory";
        sqlite3_close(handle);
        throw std::runtime_error("Cannot open " + file.string() + ": " + reason);
    }
    // Another connection may hold the file's lock; SQLite then tries again for up to 10 seconds
    // before a statement fails. Callers of this object wait at the mutex instead, without a limit.
    sqlite3_busy_timeout(handle, LONGEST_WAIT);
    if (!mayWrite) return;
    try {
        if (!IsSound(handle)) throw std::runtime_error(AdviceFor(file));
        GiveBackWhatIsDeleted();
        Rows("PRAGMA journal_mode = TRUNCATE");  // unlike a log, it takes nothing that finds no place later
        Rows("PRAGMA synchronous = FULL");       // an answered save is on the disk
        // SQLite keeps this for the connection and not in the file, so it is set at each opening.
        // Inside a transaction it would have no effect, which is why it comes before Upgrade.
        Rows("PRAGMA foreign_keys = ON");
        // Otherwise INSERT OR REPLACE would remove rows without firing the delete triggers, and
        // record_bytes and file_bytes would go on counting them.
        Rows("PRAGMA recursive_triggers = ON");  // what takes another one's place deletes it
        Upgrade();
    } catch (...) {
        // The destructor doesn't run when a constructor throws.
        sqlite3_close(handle);
        throw;
    }
}

Database::~Database() {
    sqlite3_close(handle);
}

// Counts rows inserted, updated and deleted through this connection, by triggers too; new tables
// or indexes add nothing. DatabaseCopies compares two answers to see whether a new copy is due.
int64_t Database::CountChanges() {
    const std::lock_guard lock(mutex);
    return sqlite3_total_changes64(handle);
}

// Four times the file's size: 25,600 pages of 4,096 bytes are 104,857,600 bytes, so the answer is
// 419,430,400.
uintmax_t Database::RoomForCopy() {
    constexpr int TIMES = 4;  // people come first
    const auto size = First("SELECT page_count * page_size FROM pragma_page_count, pragma_page_size");
    return TIMES * static_cast<uintmax_t>(size->Number(0));
}

// Writes a partial file beside the target, checks it and renames it at the end. Within one folder
// a rename replaces the old copy in one step, so an interruption leaves the old copy or the new
// one, never a mixture.
void Database::CopyTo(const std::filesystem::path& copy) {
    constexpr int PAGES = 500;  // a few milliseconds
    RequireRoom(std::filesystem::absolute(copy).parent_path(), RoomForCopy());
    const std::filesystem::path partial = copy.string() + ".part";
    std::filesystem::remove(partial);
    KeepPrivate(partial);
    sqlite3* opened = nullptr;
    sqlite3_open(partial.c_str(), &opened);
    const std::unique_ptr<sqlite3, int (*)(sqlite3*)> target(opened, sqlite3_close);
    int step = SQLITE_OK;
    {
        std::unique_lock lock(mutex);
        sqlite3_backup* backup = sqlite3_backup_init(opened, "main", handle, "main");
        // With 25,600 pages, 51 steps answer SQLITE_OK and the 52nd SQLITE_DONE, which ends the
        // loop. An error ends it as well. A transaction of another thread keeps the mutex to its
        // end, so no step sees half of one.
        while (backup && (step = sqlite3_backup_step(backup, PAGES)) == SQLITE_OK) {
            // What is written through the same handle between two steps is carried over into pages
            // already copied, so the backup needn't start again.
            lock.unlock();  // whoever waits comes first
            std::this_thread::sleep_for(std::chrono::milliseconds(5));
            lock.lock();
        }
        // This uses the source handle too, so it stays under the lock, and the target can't be
        // used before it is done.
        sqlite3_backup_finish(backup);
    }
    // The check runs on the copy's own connection, after the lock is gone, so others don't wait
    // for it.
    if (step != SQLITE_DONE || !IsSound(opened)) {
        std::filesystem::remove(partial);
        throw std::runtime_error(sqlite3_errstr(step));
    }
    std::filesystem::rename(partial, copy);
}

// The file gets shorter with what is deleted: on a full disk people delete to make room. A folder of an older
// version is written anew for that, when there is room.
void Database::GiveBackWhatIsDeleted() {
    if (First("PRAGMA auto_vacuum")->Number(0) != 0) return;
    // On a file with tables this takes effect only through the VACUUM, which can't run inside a
    // transaction. If there is no room for it, the file still says 0 and the next start tries
    // again.
    Rows("PRAGMA auto_vacuum = FULL");
    try {
        Rows("VACUUM");
    } catch (const NoRoom& error) {
        std::cerr << "The database stays as large as it is: " << error.what() << std::endl;
    }
}

// The file's user_version tells how many entries of VERSIONS it has been through; a new file has 0
// and gets them all. With 3, the loop starts at VERSIONS[3], the fourth entry, and then writes 4.
void Database::Upgrade() {
    const size_t current = First("PRAGMA user_version")->Number(0);
    if (current > std::size(VERSIONS)) {
        throw std::runtime_error("The data folder was written by a newer version of this service");
    }
    for (size_t version = current; version < std::size(VERSIONS); ++version) {
        // One transaction for each version: a failing one is rolled back as the exception leaves,
        // while those before it stay and aren't run again.
        Transaction transaction(*this);
        // An entry holds many statements. sqlite3_exec runs them all, whereas Rows would prepare
        // only the first.
        if (sqlite3_exec(handle, VERSIONS[version], nullptr, nullptr, nullptr) != SQLITE_OK) {
            throw std::runtime_error(sqlite3_errmsg(handle));
        }
        Rows("PRAGMA user_version = " + std::to_string(version + 1));
        transaction.Commit();
    }
}

// Sorts out what a full disk can cause, so that a caller can catch NoRoom alone, as
// GiveBackWhatIsDeleted does.
void Database::Throw(int status, const std::string& sql) const {
    const std::string reason = std::string(sqlite3_errmsg(handle)) + " in: " + sql;
    // The low byte is the main kind of an extended code: 778, a failed write, becomes 10,
    // SQLITE_IOERR.
    const int kind = status & 0xFF;
    if (kind == SQLITE_FULL || kind == SQLITE_IOERR || kind == SQLITE_CANTOPEN) throw NoRoom(reason);
    throw std::runtime_error(reason);
}

std::vector<Row> Database::Rows(const std::string& sql, const std::vector<Value>& values) {
    const std::lock_guard lock(mutex);
    sqlite3_stmt* prepared = nullptr;
    if (sqlite3_prepare_v2(handle, sql.c_str(), -1, &prepared, nullptr) != SQLITE_OK) {
        throw std::runtime_error(std::string(sqlite3_errmsg(handle)) + " in: " + sql);
    }
    // Declared after the lock, so the statement is finalized before the mutex is free again, also
    // when something throws.
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> statement(prepared, sqlite3_finalize);

    int index = 0;
    for (const Value& value : values) {
        // SQLite counts parameters from 1. A nullptr matches no branch below and stays unbound,
        // which means NULL, but it still uses up its number.
        ++index;
        if (const auto* number = std::get_if<int64_t>(&value)) {
            sqlite3_bind_int64(prepared, index, *number);
        } else if (const auto* real = std::get_if<double>(&value)) {
            sqlite3_bind_double(prepared, index, *real);
        } else if (const auto* text = std::get_if<std::string>(&value)) {
            // SQLITE_STATIC means that SQLite doesn't copy the bytes. The caller's values outlive
            // the statement, which ends with this method.
            sqlite3_bind_text64(prepared, index, text->data(), text->size(), SQLITE_STATIC, SQLITE_UTF8);
        }
    }

    std::vector<Row> rows;
    int step;
    while ((step = sqlite3_step(prepared)) == SQLITE_ROW) {
        std::vector<std::string> columns(sqlite3_column_count(prepared));
        for (size_t column = 0; column < columns.size(); ++column) {
            const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(prepared, column));
            // NULL becomes an empty string, so callers can't tell the two apart, and Row::Number
            // throws on it. The explicit length keeps zero bytes inside a text.
            if (text) columns[column].assign(text, sqlite3_column_bytes(prepared, column));
        }
        rows.emplace_back(std::move(columns));
    }
    if (step != SQLITE_DONE) Throw(step, sql);
    return rows;
}

// Without a row the optional is empty, so callers check it unless their query always answers one.
// The statement still runs to its end.
std::optional<Row> Database::First(const std::string& sql, const std::vector<Value>& values) {
    auto rows = Rows(sql, values);
    if (rows.empty()) return std::nullopt;
    return std::move(rows.front());
}

// The mutex is held across both calls, so that the count isn't another thread's; Rows locks it a
// second time, which needs a recursive mutex. Changes made by triggers aren't counted.
int64_t Database::Change(const std::string& sql, const std::vector<Value>& values) {
    const std::lock_guard lock(mutex);
    Rows(sql, values);
    return sqlite3_changes64(handle);
}

// The lock comes before BEGIN and is given back even if BEGIN throws. The same thread can go on
// using the database, but can't nest a second transaction: SQLite refuses it.
Database::Transaction::Transaction(Database& database) : database(database), lock(database.mutex) {
    // IMMEDIATE asks for the right to write now, so waiting for another connection happens here
    // and not halfway through.
    database.Rows("BEGIN IMMEDIATE");
}

// Undoes everything that wasn't committed, also when an exception passes. The lock is released
// only after this body. Rows isn't used, because an exception from it would end the program here.
Database::Transaction::~Transaction() {
    if (open) sqlite3_exec(database.handle, "ROLLBACK", nullptr, nullptr, nullptr);
}

void Database::Transaction::Commit() {
    database.Rows("COMMIT");
    // Reached only when COMMIT has worked; if it throws, open stays true and the destructor rolls
    // back.
    open = false;
    lock.unlock();
}

}  // namespace cloud
