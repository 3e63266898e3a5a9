/*
 * Deletes expired rows, then compares two folders with the database and moves files that no row
 * names into a folder for a limited time. The rows go first, then whatever has lain aside too
 * long, then each folder is gone through with a query for the names it may hold. The put-aside
 * folder in the data directory links the steps: one run fills it and a later one empties it.
 */
#include "cloud/leftovers.h"

#include <iostream>
#include <set>

#include "cloud/secrets.h"

namespace cloud {

namespace {

namespace fs = std::filesystem;

constexpr std::chrono::days KEPT_ASIDE{30};

// What a killed process has left half done goes. Anything else may be somebody's: the database could be new,
// or an older one that was brought back.
void PutAsideUnknown(Service& service, const fs::path& folder, const std::string& knownNames) {
    std::set<std::string> known;
    for (const Row& row : service.database.Rows(knownNames)) known.insert(row.Text(0));

    const auto aside = service.options.data / "put-aside";
    fs::create_directories(folder);
    fs::create_directories(aside);
    int count = 0;
    for (const auto& entry : fs::directory_iterator(folder)) {
        const std::string name = entry.path().filename();
        // This comes before the look at the ending, so a known name that ends in .part stays.
        if (known.contains(name) || service.copies.IsNamed(entry.path())) continue;
        if (name.ends_with(".part")) {
            fs::remove(entry.path());
            continue;
        }
        // The 30 days count from now. With its old date, a file last written 40 days ago would go
        // at the next clearing.
        fs::last_write_time(entry.path(), fs::file_time_type::clock::now());
        fs::rename(entry.path(), aside / (RandomId().substr(0, 6) + "-" + name));
        ++count;
    }
    if (count == 0) return;
    std::cerr << "The database knows nothing of " << count << " files in " << folder.string()
              << ". They lie in " << aside.string() << " for " << KEPT_ASIDE.count() << " days" << std::endl;
}

void ClearPutAside(const Service& service) {
    const auto oldest = fs::file_time_type::clock::now() - KEPT_ASIDE;
    // With an error code, a folder that isn't there yet gives an empty loop instead of an
    // exception.
    std::error_code absent;
    for (const auto& entry : fs::directory_iterator(service.options.data / "put-aside", absent)) {
        if (entry.last_write_time() < oldest) fs::remove_all(entry.path());
    }
}

}  // namespace

void ClearLeftovers(Service& service) {
    for (const std::string table : {"uploads", "sessions", "password_links", "sign_in_places"}) {
        service.database.Change("DELETE FROM " + table + " WHERE expires < ?", {Now()});
    }
    ClearPutAside(service);
    PutAsideUnknown(service, service.files.Folder(), "SELECT stored FROM files");
    PutAsideUnknown(service, service.renders.FolderOf(""), "SELECT id FROM jobs");
}

}  // namespace cloud
