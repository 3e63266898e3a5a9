#include "cloud/server.h"

#include <algorithm>
#include <iostream>

#include "cloud/demo_home.h"
#include "cloud/listener.h"
#include "cloud/service.h"

namespace cloud {

namespace {

constexpr size_t LONGEST_ADDRESS = 2000;  // also keeps the matching of patterns within the stack

void ClearLeftovers(Service& service) {
    for (const std::string table : {"uploads", "sessions", "password_links"}) {
        service.database.Change("DELETE FROM " + table + " WHERE expires < ?", {Now()});
    }
    std::set<std::string> known;
    for (const Row& row : service.database.Rows("SELECT stored FROM files")) known.insert(row.Text(0));
    service.files.DeleteAllBut(known);
}

// Pages of other addresses may call only when an option names them.
void AllowOrigin(const Options& options, const httplib::Request& request, httplib::Response& response) {
    const std::string origin = request.get_header_value("Origin");
    if (std::find(options.origins.begin(), options.origins.end(), origin) == options.origins.end()) return;
    response.set_header("Access-Control-Allow-Origin", origin);
    response.set_header("Access-Control-Allow-Methods", "GET, POST, PATCH, DELETE");
    response.set_header("Access-Control-Allow-Headers", "token, userId, crmAccountId, Content-Type");
    response.set_header("Vary", "Origin");
}

httplib::Server::HandlerResponse CheckRequest(const Options& options, const httplib::Request& request,
                                              httplib::Response& response) {
    AllowOrigin(options, request, response);
    Call call(request, response, nullptr);
    const auto length = BodyLength(request);
    const bool hasBody = length != 0 || request.has_header("Transfer-Encoding");
    const bool mayHaveBody = request.method == "POST" || request.method == "PATCH";
    if (request.path.size() > LONGEST_ADDRESS) {
        call.Refuse(414, "The address is too long");
    } else if (!length) {
        call.Refuse(400, "Content-Length is no number");
    } else if (hasBody && !mayHaveBody) {
        call.Refuse(400, "A " + request.method + " request has no body");
    } else if (request.method == "OPTIONS") {
        response.status = 204;
    } else {
        return httplib::Server::HandlerResponse::Unhandled;
    }
    return httplib::Server::HandlerResponse::Handled;
}

void ReportFailure(const httplib::Request& request, httplib::Response& response, std::exception_ptr failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const std::exception& error) {
        std::cerr << request.method << ' ' << request.path << ": " << error.what() << std::endl;
    }
    Call(request, response, nullptr).Refuse(500, "Something went wrong in the service");
}

}  // namespace

Server::Server(Options options) : service(std::make_unique<Service>(std::move(options))) {
    ClearLeftovers(*service);
    service->owner = EnsureAccount(*service, service->options.demoEmail, service->options.demoPassword);
    service->demo.Fill(service->database, service->options.catalogueSize);
    FillDemoHome(*service);
}

Server::~Server() {
    Stop();
}

int Server::Start(int port) {
    listener = std::make_unique<Listener>();
    listener->set_pre_routing_handler([this](const httplib::Request& request, httplib::Response& response) {
        return CheckRequest(service->options, request, response);
    });
    listener->set_exception_handler(ReportFailure);

    routes = std::make_unique<Routes>(*listener, *service);
    AddAccounts(*routes);
    AddAssets(*routes);
    AddCatalogue(*routes);
    AddMetrics(*routes);
    AddSettings(*routes);
    AddSite(*routes);
    AddUploads(*routes);
    AddWebFiles(*routes);

    const std::string& host = service->options.host;
    if (port == 0) {
        port = std::max(0, listener->bind_to_any_port(host));
    } else if (!listener->bind_to_port(host, port)) {
        port = 0;
    }
    if (port == 0) return 0;
    service->address = "http://localhost:" + std::to_string(port);
    thread = std::thread([this] { listener->listen_after_bind(); });
    while (!listener->is_running()) std::this_thread::yield();
    return port;
}

void Server::Stop() {
    if (!thread.joinable()) return;
    listener->Stop();
    thread.join();
}

}  // namespace cloud
