// Finished renders and their files. Nothing renders here: those that there are come from content/accounts/
// and belong to the demo account.
#include <fstream>
#include <sstream>

#include "cloud/secrets.h"
#include "cloud/service.h"

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;

const std::string FILES = "/api/jobs/([^/]+)/render/([^/]+)/files/", RENDER = "1";

std::string ReadRenders(const Service& service) {
    std::ifstream file(service.options.content / "accounts/renders.json");
    std::ostringstream text;
    text << file.rdbuf();
    return text.str();
}

std::filesystem::path PictureOf(const Service& service, const std::string& job) {
    return service.options.content / "accounts/renders" / (job + ".jpg");
}

// What a job's file is called; answers 404 itself when there is no such job.
std::optional<std::string> NameOfFile(Call& call, const Service& service) {
    for (const Json& render : Json::parse(ReadRenders(service))) {
        if (render.at("_id") == call.Part(1) && call.Part(2) == RENDER)
            return render.at("name").get<std::string>() + ".jpg";
    }
    call.Refuse(404, "There is no such render");
    return std::nullopt;
}

bool FindFile(Call& call, const Service& service) {
    const auto name = NameOfFile(call, service);
    if (name && *name != call.Part(3)) call.Refuse(404, "The render has no such file");
    return name && *name == call.Part(3);
}

void ListFiles(Call& call, Service& service) {
    if (const auto name = NameOfFile(call, service)) call.Reply(Json{*name});
}

void ReadFile(Call& call, Service& service) {
    if (!FindFile(call, service)) return;
    call.Reply({{"fileUrl", call.Origin() + "/files/renders/" + call.Part(1) + ".jpg"}});
}

void ReadFileInfo(Call& call, Service& service) {
    if (!FindFile(call, service)) return;
    const auto size = std::filesystem::file_size(PictureOf(service, call.Part(1)));
    call.Reply({{"name", call.Part(3)}, {"size", std::to_string(size)}});
}

void ReadPicture(Call& call, Service& service) {
    call.ReplyFile(PictureOf(service, call.Part(1)), "image/jpeg");
}

}  // namespace

// What the account has deleted stays deleted until there are others.
void FillDemoRenders(Service& service) {
    const std::string renders = ReadRenders(service), wanted = Fingerprint(renders);
    const auto present = service.database.First("SELECT value FROM notes WHERE name = 'demo renders'");
    if (present && present->Text(0) == wanted) return;

    const auto team = service.database.First("SELECT team FROM accounts WHERE id = ?", {service.owner});
    Database::Transaction transaction(service.database);
    for (Json record : Json::parse(renders)) {
        const std::string id = record.at("_id"), owner = std::to_string(service.owner);
        record.erase("look");
        record.update({{"type", "renderButtonsJson"},
                       {"jobId", id},
                       {"renderId", RENDER},
                       {"fileId", record.at("name").get<std::string>() + ".jpg"},
                       {"projectId", "demo-home"},
                       {"userPerformedId", owner},
                       {"userCrmAccountId", team->Text(0)},
                       {"author", owner},
                       {"accountID", team->Text(0)},
                       {"version", RandomId()}});
        service.database.Change("INSERT OR REPLACE INTO assets (id, author, record) VALUES (?, ?, ?)",
                                {id, service.owner, record.dump()});
    }
    service.database.Change("INSERT OR REPLACE INTO notes VALUES ('demo renders', ?)", {wanted});
    transaction.Commit();
}

void AddRenders(Routes& routes) {
    routes.Get(FILES, Access::SignedIn, ListFiles);
    routes.Get(FILES + "([^/]+)", Access::SignedIn, ReadFile);
    routes.Get(FILES + "([^/]+)/fileInfo", Access::SignedIn, ReadFileInfo);
    routes.Get("/files/renders/([a-z0-9-]+)\\.jpg", Access::Anyone, ReadPicture);
}

}  // namespace cloud
