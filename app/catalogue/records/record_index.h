// Finds records by id in a list that may grow.
#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

namespace app {

template <class Record>
class RecordIndex {
public:
    // The first with that id, or null. The list may get more records between two calls, but lose none.
    std::shared_ptr<Record> Find(const std::vector<std::shared_ptr<Record>>& records,
                                 const std::string& id) const {
        for (; known < records.size(); ++known) places.emplace(records[known]->_id, known);
        const auto found = places.find(id);
        return found == places.end() ? nullptr : records[found->second];
    }

private:
    mutable std::unordered_map<std::string, size_t> places;
    mutable size_t known = 0;
};

}  // namespace app
