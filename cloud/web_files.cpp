// The built web application's files, and the answer for every address that nobody knows.
#include <fmt/format.h>

#include <map>

#include "cloud/service.h"

namespace cloud {

namespace {

namespace fs = std::filesystem;

std::string TypeOf(const fs::path& file) {
    static const std::map<std::string, std::string> TYPES{{".html", "text/html; charset=utf-8"},
                                                          {".js", "text/javascript; charset=utf-8"},
                                                          {".mjs", "text/javascript; charset=utf-8"},
                                                          {".css", "text/css; charset=utf-8"},
                                                          {".json", "application/json"},
                                                          {".map", "application/json"},
                                                          {".webmanifest", "application/manifest+json"},
                                                          {".wasm", "application/wasm"},
                                                          {".txt", "text/plain; charset=utf-8"},
                                                          {".csv", "text/csv; charset=utf-8"},
                                                          {".svg", "image/svg+xml"},
                                                          {".png", "image/png"},
                                                          {".jpg", "image/jpeg"},
                                                          {".webp", "image/webp"},
                                                          {".ico", "image/x-icon"},
                                                          {".woff2", "font/woff2"},
                                                          {".woff", "font/woff"},
                                                          {".ttf", "font/ttf"}};
    const auto type = TYPES.find(file.extension().string());
    return type == TYPES.end() ? "application/octet-stream" : type->second;
}

// The file for an address: itself, a folder's index.html or a page without its ending. Links that lead out of
// the folder count as missing.
fs::path Resolve(const fs::path& web, const std::string& address) {
    if (address.find('\0') != std::string::npos) return {};
    const fs::path asked = web / fs::path(address).relative_path();
    for (const fs::path& candidate : {asked, asked / "index.html", fs::path(asked.string() + ".html")}) {
        std::error_code failed;
        const fs::path file = fs::canonical(candidate, failed);
        if (failed || !fs::is_regular_file(file, failed)) continue;
        const auto [end, ignored] = std::mismatch(web.begin(), web.end(), file.begin(), file.end());
        if (end == web.end()) return file;
    }
    return {};
}

constexpr uintmax_t ONE_ANSWER = 10'000;  // bytes that arrive as soon as word that nothing has changed

// Browsers ask again each time, and a file that hasn't changed costs them one short answer. Small ones come
// anew: the first page and the first script can't be asked for again by anybody if they lie damaged in the
// browser's cache.
void ReplyWebFile(Call& call, const fs::path& file) {
    const auto changed = fs::last_write_time(file);
    fs::path sent = file;
    std::string packing;
    for (const auto& [coding, ending] : {std::pair{"gzip", ".gz"}, std::pair{"br", ".br"}}) {
        const fs::path packed = file.string() + ending;
        std::error_code missing;
        const auto packedAt = fs::last_write_time(packed, missing);
        if (missing || packedAt < changed || !call.Reads(coding)) continue;
        sent = packed;  // the last one is the smallest
        packing = coding;
    }

    const uintmax_t size = fs::file_size(sent);
    call.SetHeader("Cache-Control", "no-cache");
    call.SetHeader("Vary", "Accept-Encoding");
    if (size > ONE_ANSWER) {
        const std::string tag =
            fmt::format("\"{:x}-{:x}-{}\"", size, changed.time_since_epoch().count(), packing);
        call.SetHeader("ETag", tag);
        if (call.Header("If-None-Match").find(tag) != std::string::npos) return call.SetStatus(304);
    }
    if (!packing.empty()) call.SetHeader("Content-Encoding", packing);
    call.ReplyFile(sent.string(), TypeOf(file));
}

void ReadWebFile(Call& call, Service& service) {
    std::error_code missing;
    const fs::path web = fs::canonical(service.options.web, missing);
    const fs::path file = missing ? fs::path() : Resolve(web, call.Part(0));
    if (file.empty()) return call.Refuse(404, "There is nothing at this address");
    ReplyWebFile(call, file);
}

}  // namespace

void AddWebFiles(Routes& routes) {
    routes.Get("/.*", Access::Anyone, ReadWebFile);
}

}  // namespace cloud
