#include "cloud/service.h"

namespace cloud {

httplib::Server::HandlerWithContentReader Routes::WithBody(Access access, Handler handler) {
    return [this, access, handler = std::move(handler)](const httplib::Request& request,
                                                        httplib::Response& response,
                                                        const httplib::ContentReader& body) {
        Call call(request, response, &body);
        if (access == Access::Anyone || SignIn(call, service)) handler(call, service);
    };
}

httplib::Server::Handler Routes::WithoutBody(Access access, Handler handler) {
    return [this, access, handler = std::move(handler)](const httplib::Request& request,
                                                        httplib::Response& response) {
        Call call(request, response, nullptr);
        if (access == Access::Anyone || SignIn(call, service)) handler(call, service);
    };
}

void Routes::Get(const std::string& pattern, Access access, Handler handler) {
    server.Get(pattern, WithoutBody(access, std::move(handler)));
}

void Routes::Post(const std::string& pattern, Access access, Handler handler) {
    server.Post(pattern, WithBody(access, std::move(handler)));
}

void Routes::Patch(const std::string& pattern, Access access, Handler handler) {
    server.Patch(pattern, WithBody(access, std::move(handler)));
}

void Routes::Delete(const std::string& pattern, Access access, Handler handler) {
    server.Delete(pattern, WithoutBody(access, std::move(handler)));
}

}  // namespace cloud
