// Reads a list of records as the server sends it, a bounded number at a time: thousands of them would hold up
// a frame.
#pragma once

#include <memory>
#include <utility>
#include <vector>

#include "app/catalogue/records/json_list_cutter.h"
#include "engine/host.h"
#include "engine/io/record_json.h"
#include "engine/time/clock.h"
#include "engine/time/log.h"
#include "engine/time/routine.h"

namespace app {

// What reading may take of a frame, whatever lists the records belong to. People only wait for it then.
class ReadingAllowance {
public:
    static constexpr int RECORDS_A_FRAME = 6000, LEAST = 50, RECORDS_A_GLANCE = 20;  // at the clock
    static constexpr double SECONDS_A_FRAME = 0.035;

    bool Take() {
        if (std::exchange(frame, engine::Frame::Count()) != engine::Frame::Count()) taken = 0;
        if (taken % RECORDS_A_GLANCE == 0)
            isLate = engine::Host::Current().device.Now() - engine::Frame::Began() >= SECONDS_A_FRAME;
        return ++taken <= (isLate ? LEAST : RECORDS_A_FRAME);
    }

private:
    uint64_t frame = 0;
    int taken = 0;
    bool isLate = false;
};

//     RecordReader<ObjectJson> reader;
//     reader.Receive(answer, "objects");
//     co_await reader.Read(allowance);
//     if (reader.IsDamaged()) co_return;
template <class Record>
class RecordReader {
public:
    std::vector<std::shared_ptr<Record>> records;

    // What is known of a document already isn't read again.
    void Receive(std::string json, std::string_view listName) {
        if (list.GoOnIn(json)) return;
        list = JsonListCutter(std::move(json), listName);
        records.clear();
    }
    // While the rest of the document is still on its way: a record near the end may be cut off.
    void ReadAhead(ReadingAllowance& allowance) {
        constexpr size_t LONGEST_RECORD = 1 << 16;
        while (list.Rest() > LONGEST_RECORD && allowance.Take() && ReadNext()) {
        }
    }

    // Takes as many frames as the list needs.
    engine::Routine Read(ReadingAllowance& allowance) {
        while (ReadSome(allowance)) co_await engine::NextFrame();
        if (list.IsDamaged()) engine::Log::Error("The list \"" + list.Name() + "\" can't be read");
    }
    bool IsDamaged() const { return list.IsDamaged(); }

private:
    // Answers whether there is more to read.
    bool ReadSome(ReadingAllowance& allowance) {
        while (allowance.Take()) {
            if (!ReadNext()) return false;
        }
        return true;
    }

    // False after the last.
    bool ReadNext() {
        const std::vector<engine::JsonView> element = list.Next();
        if (element.empty()) return false;
        auto record = std::make_shared<Record>();
        const std::string error = engine::FillFromJson(*record, element.front());
        if (error.empty()) {
            records.push_back(std::move(record));
        } else {
            engine::Log::Warning("Left out a record of the catalogue: " + error);
        }
        return true;
    }

    JsonListCutter list;
};

}  // namespace app
