#include "cloud/render_queue.h"

#include <algorithm>
#include <cmath>
#include <fstream>
#include <iostream>
#include <sstream>

#include "cloud/render_records.h"
#include "cloud/service.h"

namespace cloud {

namespace {

using std::chrono::minutes;

constexpr minutes PAUSE{5};  // then somebody looks for what was never launched, and tries again what failed
constexpr std::chrono::seconds PAUSE_FOR_ROOM{5};  // until the disk is looked at again
// A renderer that isn't ready after so many times its seconds is ended; on a slow computer it may take
// longer.
constexpr int PATIENCE = 2;
constexpr uintmax_t PIXEL_BYTES = 6, ROOM_BESIDE = 1 << 20;  // at most, for the picture and its preview
constexpr size_t MOST_NOTES = 50, LONGEST_NOTE = 300;

// What a renderer says is shown to people, whatever it is.
std::string Readable(const std::string& text) {
    using Json = nlohmann::json;
    const Json cut = text.substr(0, LONGEST_NOTE);
    return Json::parse(cut.dump(-1, ' ', false, Json::error_handler_t::replace));
}

std::optional<RenderOrder> OrderOf(const std::string& render) {
    return RenderOrder::Stored(nlohmann::ordered_json::parse(render));
}

uintmax_t RoomFor(const RenderOrder& order) {
    return PIXEL_BYTES * order.width * order.height + ROOM_BESIDE;
}

std::string EndOf(const std::filesystem::path& path) {
    std::ifstream file(path);
    file.seekg(-std::min<std::streamoff>(std::filesystem::file_size(path), 5000), std::ios::end);
    return {std::istreambuf_iterator(file), {}};
}

std::string LastLine(const std::string& text) {
    std::istringstream lines(text);
    std::string last;
    for (std::string line; std::getline(lines, line);) {
        if (!line.empty()) last = line;
    }
    return Readable(last);
}

// For the operator, whose terminal would obey some signs.
void Report(const std::string& job, const std::string& words) {
    const nlohmann::json quoted = words;
    std::cerr << "Render " << job << ": "
              << quoted.dump(-1, ' ', true, nlohmann::json::error_handler_t::replace) << std::endl;
}

}  // namespace

void RenderQueue::Start() {
    thread = std::thread([this] { Run(); });
}

void RenderQueue::Stop() {
    if (!thread.joinable()) return;
    {
        const std::lock_guard lock(mutex);
        isStopping = true;
        if (process) process->End();
    }
    changed.notify_all();
    thread.join();
}

// Whoever has nothing waiting yet joins those who are about to have their turn: before the account that had
// the last one, but never before others that wait already. New accounts would always come first otherwise.
void RenderQueue::Join(int64_t account) {
    service.database.Change(
        "UPDATE accounts SET last_turn = max(last_turn, (SELECT max(last_turn) FROM accounts) - 1) "
        "WHERE id = ? AND NOT EXISTS "
        "(SELECT 1 FROM jobs WHERE account = accounts.id AND launched > 0 AND ended = 0)",
        {account});
}

void RenderQueue::Wake() {
    const std::lock_guard lock(mutex);
    isAwake = true;
    changed.notify_all();
}

void RenderQueue::Drop(const std::string& job) {
    std::unique_lock lock(mutex);
    if (current != job) return;
    isDropped = true;
    if (process) process->End();
    changed.wait(lock, [&] { return current != job; });
}

RenderQueue::Progress RenderQueue::ProgressOf(const std::string& job) {
    const std::lock_guard lock(mutex);
    return current == job ? progress : Progress();
}

std::filesystem::path RenderQueue::FolderOf(const std::string& job) const {
    return service.options.data / "renders" / job;
}

void RenderQueue::Run() {
    std::string problem;
    while (true) {
        std::chrono::seconds pause = PAUSE;
        try {
            EndLostOrders(service);
            while (MakeNext()) {
            }
            problem.clear();
        } catch (const std::exception& error) {
            if (problem != error.what()) std::cerr << "Renders: " << error.what() << std::endl;
            problem = error.what();
            if (dynamic_cast<const NoRoom*>(&error)) pause = PAUSE_FOR_ROOM;
        }
        std::unique_lock lock(mutex);
        changed.wait_for(lock, pause, [this] { return isStopping || isAwake; });
        isAwake = false;
        if (isStopping) return;
    }
}

// What a restart has interrupted comes first, then whoever has waited longest since their last turn. A
// picture for which the disk has no room holds up no other.
bool RenderQueue::MakeNext() {
    const auto waiting = service.database.Rows(
        "SELECT jobs.id, render FROM jobs JOIN accounts ON accounts.id = account "
        "WHERE launched > 0 AND ended = 0 AND stopped = 0 ORDER BY started = 0, last_turn, number");
    if (waiting.empty()) return false;
    const auto next = std::find_if(waiting.begin(), waiting.end(), [this](const Row& one) {
        const auto order = OrderOf(one.Text(1));
        return !order || HasRoom(service.options.data, RoomFor(*order));
    });
    if (next == waiting.end()) throw NoRoom("the disk is nearly full");
    const std::string job = next->Text(0);
    if (!Turn(job)) return false;
    try {
        // The job may have been deleted since it was found.
        if (Begin(job)) Finish(job, Make(job, OrderOf(next->Text(1))));
    } catch (...) {
        Turn("");
        throw;
    }
    return Turn("");
}

bool RenderQueue::Turn(const std::string& job) {
    const std::lock_guard lock(mutex);
    current = job;
    isDropped = false;
    process = nullptr;
    progress = {};
    changed.notify_all();
    return !isStopping;
}

bool RenderQueue::Begin(const std::string& job) {
    Database::Transaction transaction(service.database);
    const auto begun = service.database.Change(
        "UPDATE jobs SET started = ? WHERE id = ? AND ended = 0 AND stopped = 0", {Now(), job});
    service.database.Change(
        "UPDATE accounts SET last_turn = 1 + (SELECT max(last_turn) FROM accounts) "
        "WHERE id = (SELECT account FROM jobs WHERE id = ?)",
        {job});
    transaction.Commit();
    return begun > 0;
}

std::string RenderQueue::Make(const std::string& job, const std::optional<RenderOrder>& order) try {
    const auto folder = FolderOf(job), log = folder / "errors";
    const auto& options = service.options;
    notes.clear();
    if (!order) return "This service makes no such pictures any more";
    if (!std::filesystem::exists(options.renderer)) return "This service has no renderer";
    Prepare(job, *order);
    {
        const std::lock_guard lock(mutex);
        if (isStopping || isDropped) return "";
        process = std::make_unique<SeparateProcess>(
            std::vector<std::string>{options.renderer, "--data", options.data, "--content", options.content,
                                     folder},
            log);
    }
    const auto end =
        std::chrono::steady_clock::now() + PATIENCE * std::chrono::seconds(order->SecondsAllowed());
    while (const auto line = process->ReadLine(end)) Hear(*line);
    const auto exitCode = process->Wait();
    if (exitCode == 0) {
        const bool isThere = std::filesystem::exists(folder / (PICTURE + order->Ending()));
        return isThere ? "" : "The renderer has made no picture";
    }
    RequireRoom(folder, RoomFor(*order));  // else it is made again when there is room
    const std::string said = EndOf(log);
    if (!said.empty()) Report(job, said);
    // Of a program that was ended, the last words are a library's.
    const std::string reason = exitCode ? LastLine(said) : "";
    return reason.empty() ? "The picture needed more than this computer can give" : reason;
} catch (const NoRoom&) {
    throw;  // it waits for room
} catch (const std::exception& error) {
    std::cerr << "Render " << job << ": " << error.what() << std::endl;
    return "The picture couldn't be begun";
}

void RenderQueue::Prepare(const std::string& job, const RenderOrder& order) {
    const auto folder = FolderOf(job);
    std::filesystem::remove_all(folder);  // what a restart has interrupted
    RequireRoom(service.options.data, RoomFor(order));
    std::filesystem::create_directories(folder);
    std::filesystem::create_symlink(std::filesystem::absolute(DescriptionOf(service, job)),
                                    folder / "scene.json.gz");

    std::ofstream file(folder / "order.json");
    file << nlohmann::ordered_json{{"width", order.width},
                                   {"height", order.height},
                                   {"samplingLevel", order.samplingLevel},
                                   {"seconds", order.SecondsAllowed()},
                                   {"threads", std::max(1u, std::thread::hardware_concurrency())},
                                   {"picture", PICTURE + order.Ending()}};
    file.close();
    if (!file) throw NoRoom("a render");
}

// "progress 0.25 150": the share that is done, and the seconds left. "note …": something for people.
void RenderQueue::Hear(const std::string& line) {
    std::istringstream words(line);
    std::string kind;
    words >> kind;
    if (kind == "note" && notes.size() < MOST_NOTES) {
        notes.push_back(Readable(line.substr(std::min<size_t>(line.size(), 5))));
    }
    Progress heard;
    if (kind != "progress" || !(words >> heard.share >> heard.secondsLeft)) return;
    if (!std::isfinite(heard.share) || !std::isfinite(heard.secondsLeft)) return;
    const std::lock_guard lock(mutex);
    progress = {std::clamp(heard.share, 0.0, 1.0), std::max(heard.secondsLeft, 0.0)};
}

void RenderQueue::Finish(const std::string& job, const std::string& error) {
    {
        const std::lock_guard lock(mutex);
        if (isStopping || isDropped) return;
    }
    service.reserve.Use([&] { EndRender(service, job, error, notes); });
}

}  // namespace cloud
