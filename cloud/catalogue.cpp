// The product catalogue: three collections of records with their files.
#include "cloud/search.h"
#include "cloud/service.h"
#include "cloud/uploads.h"

namespace cloud {

namespace {

const std::string COLLECTIONS = "/api/(objects|materials|models3d)";

void SearchRecords(Call& call, Service& service) {
    const auto clauses = call.ReadJson();
    if (!clauses) return;
    const auto parsed = ParseSearch(*clauses);
    if (!parsed.search) return call.Refuse(400, parsed.problem);

    std::vector<Value> values{call.Part(1)};
    values.insert(values.end(), parsed.search->values.begin(), parsed.search->values.end());
    values.emplace_back(parsed.search->limit);
    values.emplace_back(parsed.search->offset);
    std::string list = "[";
    for (const Row& row :
         service.database.Rows("SELECT record FROM catalogue WHERE collection = ?" +
                                   parsed.search->conditions + " ORDER BY number LIMIT ? OFFSET ?",
                               values)) {
        if (list.size() > 1) list += ',';
        list += row.Text(0);
    }
    call.Reply(list + ']', "application/json");
}

void ReadRecord(Call& call, Service& service) {
    const auto row = service.database.First("SELECT record FROM catalogue WHERE collection = ? AND id = ?",
                                            {call.Part(1), call.Part(2)});
    if (!row) return call.Refuse(404, "There is no such record");
    call.Reply(row->Text(0), "application/json");
}

}  // namespace

void AddCatalogue(Routes& routes, Service& service) {
    routes.Post(COLLECTIONS + "/search", Access::SignedIn, [&](Call& call) { SearchRecords(call, service); });
    routes.Get(COLLECTIONS + "/([^/]+)", Access::SignedIn, [&](Call& call) { ReadRecord(call, service); });
    routes.Get(COLLECTIONS + "/([^/]+)/file", Access::SignedIn, [&](Call& call) {
        const std::string collection = call.Part(1), id = call.Part(2), file = call.Query("file");
        const auto drawn = service.demo.Draw(collection, id, file);
        if (drawn) return call.Reply(drawn->bytes, drawn->type);
        ReplyStoredFile(call, service, {collection, id, file}, "application/octet-stream");
    });
}

}  // namespace cloud
