// Makes the ordered pictures, one at a time, each by a process of its own (see README.md). What is ordered
// and how it ended stands in the database, so that a restart of the service loses nothing: the picture in
// hand is begun anew.
#pragma once

#include <condition_variable>
#include <cstdint>
#include <filesystem>
#include <memory>
#include <mutex>
#include <optional>
#include <string>
#include <thread>
#include <vector>

#include "cloud/render_order.h"
#include "cloud/separate_process.h"

namespace cloud {

struct Service;

class RenderQueue {
public:
    explicit RenderQueue(Service& service) : service(service) {}
    ~RenderQueue() { Stop(); }

    void Start();
    void Stop();
    // Before something of that account is launched, within the same transaction.
    void Join(int64_t account);
    void Wake();  // something was launched
    // After its record has gone or ended: ends its process. Nobody writes into its folder any more.
    void Drop(const std::string& job);

    struct Progress {
        double share = 0, secondsLeft = 0;
    };
    Progress ProgressOf(const std::string& job);  // not within a transaction

    std::filesystem::path FolderOf(const std::string& job) const;

private:
    void Run();
    bool MakeNext();                    // false when there is nothing to do
    bool Turn(const std::string& job);  // to the next one, or to none; false when the service ends
    bool Begin(const std::string& job);
    // Answers why there is no picture.
    std::string Make(const std::string& job, const std::optional<RenderOrder>& order);
    void Prepare(const std::string& job, const RenderOrder& order);
    void Hear(const std::string& line);
    void Finish(const std::string& job, const std::string& error);

    Service& service;
    std::thread thread;
    std::mutex mutex;  // never held while the database is asked: it has a lock of its own
    std::condition_variable changed;
    bool isStopping = false, isAwake = false;

    // What is being made.
    std::string current;
    bool isDropped = false;
    std::unique_ptr<SeparateProcess> process;
    Progress progress;
    std::vector<std::string> notes;  // used by the thread alone
};

}  // namespace cloud
