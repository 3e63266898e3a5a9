// What the endpoint groups share, and the list of the groups. Each group is one file that adds its endpoints
// to the routes.
#pragma once

#include <ctime>
#include <string>

#include "cloud/arrivals.h"
#include "cloud/database.h"
#include "cloud/database_copy.h"
#include "cloud/demo_catalogue.h"
#include "cloud/disk_reserve.h"
#include "cloud/file_store.h"
#include "cloud/folder_lock.h"
#include "cloud/hourly_limit.h"
#include "cloud/render_queue.h"
#include "cloud/routes.h"
#include "cloud/server.h"
#include "cloud/sign_in_guard.h"

namespace cloud {

struct Service {
    explicit Service(Options options);

    Options options;
    FolderLock lock;
    DiskReserve reserve;
    Database database;
    FileStore files;
    DatabaseCopies copies;
    DemoCatalogue demo;
    SignInGuard signIns;
    // From one address, behind which a whole school may sit.
    HourlyLimit letters{60}, registrations{500};
    Arrivals arrivals;
    int64_t owner = 0;  // the account that may change the catalogue, its prices and the demos
    RenderQueue renders{*this};
};

void AddAccounts(Routes& routes);
void AddAssets(Routes& routes);
void AddCatalogue(Routes& routes);
void AddMetrics(Routes& routes);
void AddRenders(Routes& routes);
void AddRetailers(Routes& routes);
void AddSettings(Routes& routes);
void AddSite(Routes& routes);
void AddUploads(Routes& routes);
void AddWebFiles(Routes& routes);  // last: its pattern fits every address

void AddAll(Routes& routes);

void FillDemoPurchases(Service& service);
const std::string PRICE_FILE = "price-";  // begins the ids of what the next one stores
void FillPriceFiles(Service& service);
void FillDemoRenders(Service& service);

// Answers 401 itself when the call's token is unknown or expired.
bool SignIn(Call& call, Service& service);
// Whoever has signed in from there before comes before strangers.
Asker WhoSignsIn(const Call& call, Service& service);
// False when this e-mail has an account already.
bool AddAccount(Service& service, const std::string& email, const std::string& name,
                const std::string& lastName, const std::string& passwordHash);
// Answers the account's id. A password that its owner has chosen stays until another one is given here than
// the last time.
int64_t EnsureAccount(Service& service, const std::string& email, const std::string& password);
// Where others can connect, nobody owns the catalogue with a password that everybody knows.
void CloseToOthers(Service& service);
// Within the caller's transaction. Whatever the old one had opened closes.
void SetPassword(Service& service, int64_t account, const std::string& hash);

// With these the retailers' services know who asks.
void MakeRetailerKeys(Service& service);
nlohmann::ordered_json RetailerKeys(const Call& call, Service& service);

inline int64_t Now() {
    return std::time(nullptr);
}

}  // namespace cloud
