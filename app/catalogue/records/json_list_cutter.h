// Cuts a list out of a JSON document element by element, so that a long one need not be read in one go.
#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/io/json_view.h"

namespace app {

class JsonListCutter {
public:
    // The document is an object, the list its member of that name.
    explicit JsonListCutter(std::string json = {}, std::string_view listName = {});
    const std::string& Name() const { return name; }

    // More of the same document may have come: then nothing is read twice. Takes it unless it is another one.
    bool GoOnIn(std::string& longer);
    size_t Rest() const { return text.size() - position; }  // what hasn't been cut yet

    // The next element and all that it holds, or nothing after the last. Of one that can't be read only the
    // text.
    std::vector<engine::JsonView> Next();
    // The document ended in the middle, or isn't one.
    bool IsDamaged() const { return damaged; }

private:
    void FindList();
    char SkipBlanks();  // answers what follows them, 0 at the end
    std::string_view CutValue();
    void SkipNested();
    std::string_view CutString();
    bool SkipMark(char mark);

    std::string text, name;
    size_t position = 0;
    bool insideList = false;
    bool damaged = false;
};

}  // namespace app
