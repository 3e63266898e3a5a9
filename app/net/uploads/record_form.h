// What the records have to say that designers upload beside a product's files.
#pragma once

#include <functional>
#include <set>
#include <string>
#include <vector>

#include "engine/io/json.h"

namespace app {

struct RecordForm {
    std::vector<std::string> types;   // one of them is the record's `type`
    std::vector<std::string> needed;  // JSON pointers
    std::string example;

    static const RecordForm& Of(const std::string& collection);

    // The fields of the record of that id that are missing or can't be right: "name, low (mesa.obj →
    // nube.obj)".
    std::string WrongFieldsOf(const engine::Json& record, const std::string& id) const;
};

// Whether a file of that name is a record; all others belong to one.
bool IsRecord(const std::string& fileName);

// Files belong to the record of the id before their name's first point.
bool IsOwnFile(const std::string& name, const std::string& id);

// How a file has to be called that isn't: "nube_normal.pvr" as "nube.normal.pvr".
std::string AsOwnFile(const std::string& name, const std::string& id);

// The files that the record of that id names as its own: "nube.obj".
std::set<std::string> OwnFilesOf(const engine::Json& record, const std::string& id);

// The record with other names for these.
engine::Json WithOwnFiles(engine::Json record, const std::string& id,
                          const std::function<std::string(const std::string& name)>& rename);

}  // namespace app
