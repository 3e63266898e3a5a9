// Reads a list of records as the server sends it, a bounded number at a time: thousands of them would hold up
// a frame.
#pragma once

#include <memory>
#include <vector>

#include "app/catalogue/json_list_cutter.h"
#include "engine/io/record_json.h"
#include "engine/time/log.h"

namespace app {

//     RecordReader<ObjectJson> reader(answer, "objects");
//     while (reader.ReadSome()) co_await engine::NextFrame();
template <class Record>
class RecordReader {
public:
    static constexpr int RECORDS_A_FRAME = 250;

    std::vector<std::shared_ptr<Record>> records;

    RecordReader(std::string json, std::string_view listName) : list(std::move(json), listName) {}

    // Answers whether there is more to read.
    bool ReadSome() {
        for (int i = 0; i < RECORDS_A_FRAME; ++i) {
            const auto element = list.Next();
            if (!element) return false;
            auto record = std::make_shared<Record>();
            const std::string error = engine::FillFromJson(*record, *element);
            if (error.empty()) {
                records.push_back(std::move(record));
            } else {
                engine::Log::Warning("Left out a record of the catalogue: " + error);
            }
        }
        return true;
    }
    bool IsDamaged() const { return list.IsDamaged(); }

private:
    JsonListCutter list;
};

}  // namespace app
