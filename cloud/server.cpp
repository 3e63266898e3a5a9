/*
 * Prepares the service's folder, then opens the service to clients. The constructor does what must
 * be finished before anybody connects: it clears leftovers, makes sure of the owner's account and
 * fills the demos. Start adds the routes, opens the port and only then starts the renders and
 * copies; Stop closes the HTTP server before it stops the renders.
 */
#include "cloud/server.h"

#include <iostream>

#include "cloud/demo_home.h"
#include "cloud/http_server.h"
#include "cloud/leftovers.h"
#include "cloud/service.h"

namespace cloud {

namespace {

// A full disk may lack the newest demos; nobody's own things depend on them.
void FillDemos(Service& service) {
    try {
        service.demo.Fill(service.database, service.options.catalogueSize);
        FillDemoHome(service);
        FillDemoPurchases(service);
        FillPriceFiles(service);
        FillDemoRenders(service);
        MakeRetailerKeys(service);
    } catch (const NoRoom& error) {
        std::cerr << "The demos weren't brought up to date: " << error.what() << std::endl;
    }
}

}  // namespace

void AddAll(Routes& routes) {
    AddAccounts(routes);
    AddAssets(routes);
    AddCatalogue(routes);
    AddMetrics(routes);
    AddRenders(routes);
    AddRetailers(routes);
    AddSettings(routes);
    AddSite(routes);
    AddUploads(routes);
    AddWebFiles(routes);
}

Server::Server(Options options) : service(std::make_unique<Service>(std::move(options))) {
    ClearLeftovers(*service);
    service->owner = EnsureAccount(*service, service->options.demoEmail, service->options.demoPassword);
    CloseToOthers(*service);
    FillDemos(*service);
    service->reserve.Keep();
}

Server::~Server() {
    Stop();
}

int Server::Start(int port) {
    routes = std::make_unique<Routes>(*service);
    AddAll(*routes);
    // Requests reach `routes` through this function, so all routes are added before the server
    // exists.
    http = std::make_unique<HttpServer>(
        [this](HttpRequest request) { return routes->Receive(std::move(request)); });
    port = http->Start(service->options.host, port);
    // A port that is taken leaves the background work unstarted.
    if (port == 0) return 0;
    service->renders.Start();
    service->copies.Start();
    return port;
}

void Server::Stop() {
    // There is no HTTP server before Start(), yet the destructor calls this in any case.
    if (http) http->Stop();
    service->renders.Stop();
}

}  // namespace cloud
