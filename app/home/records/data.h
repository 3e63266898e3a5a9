// The base of what a project file holds. Class and member names of all records are the format.
#pragma once

#include <memory>

#include "engine/io/record.h"

namespace app {

// Files are read into default-made records, which are empty. A new record comes from its Make(), or from
// New() where it needs no more than an id.
struct Data {
    engine::OptionalText id;

    virtual ~Data() = default;

    static engine::OptionalText NewId();  // the date, the time and a random number
    template <class Record>
    static std::shared_ptr<Record> New() {
        auto record = std::make_shared<Record>();
        record->id = NewId();
        return record;
    }

    ZELMORA_RECORD(Data, id)
};

}  // namespace app
