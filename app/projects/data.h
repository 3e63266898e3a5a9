// The base of what a project file holds. Class and member names of all records are the format.
#pragma once

#include <memory>

#include "engine/io/record.h"

namespace app {

// Records are read into default-made ones, which are empty. The application makes new ones with Make(), which
// gives them an id and what else a new record has.
struct Data {
    engine::Text id;

    virtual ~Data() = default;

    static engine::Text NewId();  // the date, the time and a random number

    ZELMORA_RECORD(Data, id)
};

}  // namespace app
