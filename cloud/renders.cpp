// Renders: what is ordered, how far it is, and its pictures. A job has one render. People see what their team
// has ordered, and end only their own.
#include <fmt/format.h>

#include <algorithm>

#include "cloud/number.h"
#include "cloud/render_records.h"
#include "cloud/secrets.h"
#include "cloud/uploads.h"

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;

constexpr size_t LONGEST_ORDER = 4096;  // all of them are listed at once
// Job's constructor reads these columns by position, so both must change together. The text ends
// in a WHERE on the team, so callers append further conditions with AND and pass the team as the
// first parameter. The team comes from the account, not from the job, so a job is seen by the team
// its account belongs to now.
const std::string COLUMNS =
    "SELECT jobs.id, account, team, jobs.name, render, created, launched, started, ended, stopped, error, "
    "notes, "
    "picture_key FROM jobs JOIN accounts ON accounts.id = account WHERE team = ?";

struct Job {
    explicit Job(const Row& row)
        : id(row.Text(0)),
          account(row.Number(1)),
          team(row.Text(2)),
          name(row.Text(3)),
          render(Json::parse(row.Text(4))),
          created(row.Number(5)),
          launched(row.Number(6)),
          started(row.Number(7)),
          ended(row.Number(8)),
          isStopped(row.Number(9) != 0),
          error(row.Text(10)),
          notes(Json::parse(row.Text(11))),
          pictureKey(row.Text(12)) {}

    // A time in ended isn't enough, as stopped and failed renders have one too. ReadPicture
    // repeats this condition in SQL, so the two must stay in step.
    bool IsDone() const { return ended > 0 && error.empty() && !isStopped; }  // and paid

    std::string id;
    int64_t account;
    std::string team, name;
    Json render;  // as it was ordered
    // Zero means that it hasn't happened yet.
    int64_t created, launched, started, ended;
    bool isStopped;
    std::string error;
    Json notes;
    std::string pictureKey;  // opens the pictures to whoever was told it
};

// Refuses nothing itself, so CreateJob can use it to ask whether a job is already there. A job of
// another team looks just like a missing one.
std::optional<Job> Read(const Call& call, Service& service, const std::string& id) {
    const auto row = service.database.First(COLUMNS + " AND jobs.id = ?", {call.user.team, id});
    return row ? std::optional<Job>(*row) : std::nullopt;
}

// When this returns nothing, the refusal has already been given, so callers just return. FindOwn
// and FindRender keep to the same rule.
std::optional<Job> Find(Call& call, Service& service) {
    if (auto job = Read(call, service, call.Part(1))) return job;
    call.Refuse(404, "There is no such render");
    return std::nullopt;
}

std::optional<Job> FindOwn(Call& call, Service& service) {
    auto job = Find(call, service);
    // An empty job goes straight back, because Find has already answered the call and a second
    // refusal must not follow.
    if (!job || job->account == call.user.id) return job;
    call.Refuse(403, "Someone else has ordered this");
    return std::nullopt;
}

// --- How far it is ---

Json Time(int64_t seconds) {
    return {{"_seconds", seconds}, {"_nanoseconds", 0}};
}

// Starts from the order as it was stored and lays the present state over it, so a key set here
// replaces one of the same name in the order.
Json Describe(Service& service, const Job& job) {
    const auto progress = service.renders.ProgressOf(job.id);
    Json render = job.render;
    render["outputVli"] = "";
    render["previewReady"] = std::filesystem::exists(service.renders.FolderOf(job.id) / PREVIEW);
    // A finished render says "1.0000" whatever progress is still known of it. One that is under
    // way, stopped or failed gives its share, so 0.25 goes out as "0.2500".
    render["progress"] = fmt::format("{:.4f}", job.IsDone() ? 1 : progress.share);
    render["secondsLeft"] = fmt::format("{:.0f}", progress.secondsLeft);
    render["stopRender"] = job.isStopped;
    // The limit is worked out from the untouched order, not from the copy being filled in, and
    // only while the render hasn't ended.
    const auto order = job.ended == 0 ? RenderOrder::Stored(job.render) : std::nullopt;
    if (order) render["timeLimit"] = std::to_string(order->SecondsAllowed());
    render["startTime"] = Time(job.started);
    render["endTime"] = Time(job.ended);
    render["notes"] = job.notes;  // what is missing in the picture, and why
    if (!job.error.empty()) render["error"] = Json::array({job.error});
    // The order came in an array of one, but goes out as an object with RENDER as its single key.
    // The update time is the latest of the four times. Those still at zero can't win: created 100,
    // launched 105 and nothing more gives 105.
    return {{"name", job.name},
            {"renders", {{RENDER, render}}},
            {"userId", job.account},
            {"accountID", job.team},
            {"_id", job.id},
            {"createtime", Time(job.created)},
            {"updateTime", Time(std::max({job.created, job.launched, job.started, job.ended}))}};
}

void ListJobs(Call& call, Service& service) {
    // Without a userId the number is 0, and "? IN (0, account)" then holds for every row of the
    // team. With 7 it holds only for the jobs of account 7. The team condition stays in force, so
    // the number of someone in another team gives an empty list.
    const auto user = ParseNumber(call.Query("userId").empty() ? "0" : call.Query("userId"));
    if (!user) return call.Refuse(400, "userId is a number");
    EndLostOrders(service);
    Json list = Json::array();
    for (const Row& row :
         service.database.Rows(COLUMNS + " AND ? IN (0, account) ORDER BY number", {call.user.team, *user})) {
        list.push_back(Describe(service, Job(row)));
    }
    call.Reply(list);
}

void ReadJob(Call& call, Service& service) {
    EndLostOrders(service);
    if (const auto job = Find(call, service)) call.Reply(Describe(service, *job));
}

// --- Ordering and ending ---

std::optional<RenderOrder> ReadOrder(Call& call, const Json& job) {
    // Answers the call and gives back the empty result, so that each check can do both in one
    // return.
    const auto refuse = [&](const std::string& reason) {
        call.Refuse(400, reason);
        return std::nullopt;
    };
    // The order of these checks matters: contains comes before the lookups, since reading a
    // missing key of a constant Json is undefined. The size alone doesn't prove an array, because
    // a plain number or an object with one key has size 1 too.
    if (!job.is_object() || !job.contains("renders") || job["renders"].size() != 1 ||
        !job["renders"].is_array()) {
        return refuse("A job has a name and one render");
    }
    // Measures the compact text that CreateJob stores, so spaces between the values in the request
    // don't count. Exactly 4096 bytes still pass.
    if (job["renders"][0].dump().size() > LONGEST_ORDER) return refuse("The render says too much");
    try {
        RenderOrder order(job["renders"][0]);
        // A missing name is read as null, which equals no text, so it is refused here as well.
        if (job.value("name", Json()) != order.Name()) return refuse("The job is called as its picture");
        return order;
    } catch (const std::invalid_argument& problem) {
        // The text of the exception goes to the client as the reason. Exceptions of other types
        // pass on to the caller.
        return refuse(problem.what());
    }
}

void CreateJob(Call& call, Service& service) {
    const auto job = call.ReadJson();
    if (!job) return;
    const auto order = ReadOrder(call, *job);
    if (!order) return;
    EndLostOrders(service);
    const std::string id = call.NewId(), render = job->at("renders")[0].dump();
    // Its home was given up, but its client has only been without a connection.
    service.database.Change("DELETE FROM jobs WHERE id = ? AND launched = 0 AND ended > 0", {id});
    // A job that is already there skips this check and the one for credits, so repeating an order
    // isn't refused for want of what the first one took up. The deletion above must come first, or
    // a job that was given up would count as being there.
    if (!Read(call, service, id) && !HasRoomForRender(service, call.user.id, render.size())) {
        return call.Refuse(507, "Too many renders are waiting or stored. Delete some of them");
    }
    const int cost = service.options.renderCredits == 0 ? 0 : CostOf(service, *order);
    std::string upload;
    {
        Database::Transaction transaction(service.database);
        // Another order of the same account may have spent them just now.
        if (!Read(call, service, id) && CreditsOf(service, call.user.id) < cost) {
            return call.Refuse(402, "There are not enough credits left for this render");
        }
        // On a repeated order the first row stays as it was, with its picture key and its cost.
        service.database.Change(
            "INSERT INTO jobs (id, account, name, render, created, picture_key, cost) "
            "VALUES (?, ?, ?, ?, ?, ?, ?) ON CONFLICT (id) DO NOTHING",
            {id, call.user.id, order->Name(), render, Now(), RandomId(), int64_t{cost}});
        // Opened before the commit, so that the job isn't committed when this throws.
        upload = OpenUpload(call, service, {JOBS, id, ""});
        transaction.Commit();
    }
    // Read back rather than built from the request, so a repeated order is answered with what is
    // really stored.
    Json answer = Describe(service, *Read(call, service, id));
    answer["fileUrl"] = upload;
    call.Reply(answer);
}

// Launching again changes nothing: the client may not have got its answer.
void LaunchJob(Call& call, Service& service) {
    const auto job = FindOwn(call, service);
    if (!job) return;
    if (job->launched == 0) {
        Database::Transaction transaction(service.database);
        if (!HasStoredFile(service, {JOBS, job->id, ""})) {
            return call.Refuse(409, "The description of the home hasn't arrived yet");
        }
        service.renders.Join(job->account);
        // Later than it was created: clients see by that whether they may still take it back.
        service.database.Change("UPDATE jobs SET launched = max(?, created + 1) WHERE id = ?",
                                {Now(), job->id});
        transaction.Commit();
        // Comes after the commit, so that whoever is woken finds the job launched.
        service.renders.Wake();
    }
    call.Reply(Describe(service, *job));
}

// What there is of the picture stays.
void StopRender(Call& call, Service& service) {
    const auto job = FindOwn(call, service);
    if (!job) return;
    // The mark is set before EndRender, since a job that had ended without it or an error would
    // pass for finished in IsDone. A render that has already ended keeps its state.
    service.database.Change("UPDATE jobs SET stopped = 1 WHERE id = ? AND ended = 0", {job->id});
    service.renders.Drop(job->id);
    EndRender(service, job->id, "", {});
    call.Reply(Json::object());
}

void DeleteJob(Call& call, Service& service) {
    const auto job = FindOwn(call, service);
    if (!job) return;
    // Only "unfinished" spares a finished picture; no value or any other deletes it too. The
    // choice is handed to DeleteRender instead of being tested on this job, which may have
    // finished since it was read.
    const bool evenFinished = call.Query("if") != "unfinished";
    if (!DeleteRender(service, job->id, evenFinished)) return call.Refuse(409, "The picture is finished");
    call.Reply(Json::object());
}

// --- Pictures ---

// As people call them, and as they lie in the render's folder. Until it is paid, there is only the preview.
std::vector<std::pair<std::string, std::string>> PicturesOf(const Service& service, const Job& job) {
    const std::string main = job.render.at("outputImage");
    // The stored file keeps only what follows the job's name: with the name "Hall" and the picture
    // "Hall.exr", ".exr" is put after PICTURE. This needs outputImage to begin with the name. The
    // main picture must stay first, because the next step removes it by position.
    std::vector<std::pair<std::string, std::string>> pictures{{main, PICTURE + main.substr(job.name.size())},
                                                              {job.name + "_preview.jpg", PREVIEW}};
    if (!job.IsDone()) pictures.erase(pictures.begin());
    // Files that haven't been written yet are left out, so a picture is listed only if it could be
    // found in the folder.
    std::erase_if(pictures, [&](const auto& picture) {
        return !std::filesystem::exists(service.renders.FolderOf(job.id) / picture.second);
    });
    return pictures;
}

// A job's one render always goes by the name RENDER, so any other name in the address is refused
// like a missing job.
std::optional<Job> FindRender(Call& call, Service& service) {
    auto job = Find(call, service);
    if (!job || call.Part(2) == RENDER) return job;
    call.Refuse(404, "There is no such render");
    return std::nullopt;
}

void ListPictures(Call& call, Service& service) {
    const auto job = FindRender(call, service);
    if (!job) return;
    Json names = Json::array();
    for (const auto& [name, file] : PicturesOf(service, *job)) names.push_back(name);
    call.Reply(names);
}

// Gives the asked picture's file to whoever answers with it.
void WithPicture(Call& call, Service& service,
                 const std::function<void(const Job&, const std::string&)>& answer) {
    const auto job = FindRender(call, service);
    if (!job) return;
    for (const auto& [name, file] : PicturesOf(service, *job)) {
        // The asked name is only compared. The path is made from the file name that PicturesOf
        // gives.
        if (name == call.Part(3)) return answer(*job, file);
    }
    call.Refuse(404, "The render has no such picture");
}

void TellPicture(Call& call, Service& service) {
    WithPicture(call, service, [&](const Job& job, const std::string& file) {
        // This address leads to ReadPicture, so the file must be one of the names its route lets
        // through.
        call.Reply({{"fileUrl", call.Origin() + "/files/renders/" + job.pictureKey + "/" + file}});
    });
}

void TellPictureInfo(Call& call, Service& service) {
    WithPicture(call, service, [&](const Job& job, const std::string& file) {
        // The size goes out as text. If the file has gone since PicturesOf looked, file_size
        // throws.
        const auto size = std::filesystem::file_size(service.renders.FolderOf(job.id) / file);
        call.Reply({{"name", call.Part(3)}, {"size", std::to_string(size)}});
    });
}

// Clients ask for pictures without saying who they are, so the address itself is the key.
void ReadPicture(Call& call, Service& service) {
    const std::string file = call.Part(2);
    // The second parameter is 1 for the preview, which lets it through in any state. Other files
    // need a render that is done. No team is checked, as the caller may be unknown.
    const auto job = service.database.First(
        "SELECT id FROM jobs WHERE picture_key = ? AND (? OR (ended > 0 AND stopped = 0 AND error = ''))",
        {call.Part(1), int64_t{file == PREVIEW}});
    if (!job) return call.Refuse(404, "There is no such picture");
    // Without a stored copy, each request comes back here and the state of the job is looked at
    // anew.
    call.SetHeader("Cache-Control", "no-store");
    call.ReplyFile(service.renders.FolderOf(job->Text(0)) / file,
                   file.ends_with(".exr") ? "image/x-exr" : "image/jpeg");
}

}  // namespace

// The groups in these patterns are what call.Part counts: 1 is the job, 2 the render and 3 the
// picture. A new group in front would shift them for the handlers.
void AddRenders(Routes& routes) {
    const std::string job = "/api/jobs/([^/]+)", render = job + "/render/([^/]+)", files = render + "/files/";
    routes.Get("/api/jobs", Access::SignedIn, ListJobs, Pace::List);
    routes.Post("/api/jobs", Access::SignedIn, CreateJob);
    routes.Get(job, Access::SignedIn, ReadJob);
    routes.Delete(job, Access::SignedIn, DeleteJob);
    routes.Post(job + "/render", Access::SignedIn, LaunchJob);
    routes.Post(render + "/forceStop", Access::SignedIn, StopRender);
    routes.Get(files, Access::SignedIn, ListPictures);
    routes.Get(files + "([^/]+)", Access::SignedIn, TellPicture);
    routes.Get(files + "([^/]+)/fileInfo", Access::SignedIn, TellPictureInfo);
    // Here the parts are the picture key and the file. The names are spelled out, so no other file
    // of the folder can be asked for, and they must match what PICTURE and PREVIEW give.
    routes.Get("/files/renders/([^/]+)/(picture\\.jpg|picture\\.exr|picture_preview\\.jpg)", Access::Anyone,
               ReadPicture);
}

}  // namespace cloud
