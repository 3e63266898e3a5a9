// What the endpoint groups share, and the list of the groups. Each group is one file that adds its endpoints
// to Routes.
#pragma once

#include <ctime>
#include <functional>
#include <string>

#include "cloud/call.h"
#include "cloud/database.h"
#include "cloud/demo_catalogue.h"
#include "cloud/file_store.h"
#include "cloud/folder_lock.h"
#include "cloud/server.h"

namespace cloud {

struct Service {
    explicit Service(Options options);

    Options options;
    std::string address;  // for links in mails: the address that a request names could lead anywhere
    FolderLock lock;
    Database database;
    FileStore files;
    DemoCatalogue demo;
    int64_t owner = 0;  // the account that may change the catalogue and publish demos
};

enum class Access { Anyone, SignedIn };

// Patterns are regular expressions for the whole path; their groups are Call::Part(1), (2)…
class Routes {
public:
    using Handler = std::function<void(Call&, Service&)>;
    Routes(httplib::Server& server, Service& service) : server(server), service(service) {}

    void Get(const std::string& pattern, Access access, Handler handler);
    void Post(const std::string& pattern, Access access, Handler handler);
    void Patch(const std::string& pattern, Access access, Handler handler);
    void Delete(const std::string& pattern, Access access, Handler handler);

private:
    httplib::Server::HandlerWithContentReader WithBody(Access access, Handler handler);
    httplib::Server::Handler WithoutBody(Access access, Handler handler);

    httplib::Server& server;
    Service& service;
};

void AddAccounts(Routes& routes);
void AddAssets(Routes& routes);
void AddCatalogue(Routes& routes);
void AddMetrics(Routes& routes);
void AddSettings(Routes& routes);
void AddSite(Routes& routes);
void AddUploads(Routes& routes);
void AddWebFiles(Routes& routes);  // last: it answers every address that no other group knows

// Answers 401 itself when the call's token is unknown or expired.
bool SignIn(Call& call, Service& service);
// Answers the account's id. A password that its owner has chosen stays until another one is given here than
// the last time.
int64_t EnsureAccount(Service& service, const std::string& email, const std::string& password);

inline int64_t Now() {
    return std::time(nullptr);
}

}  // namespace cloud
