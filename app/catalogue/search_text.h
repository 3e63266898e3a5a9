// What people look for in the catalogue: words in any order, whatever their accents and capital letters.
#pragma once

#include <string>
#include <string_view>
#include <vector>

namespace app {

class SearchText {
public:
    explicit SearchText(std::string_view typed);

    // The better something fits, the higher: words in its name count most, then those in its other texts.
    // 0 unless it has every word.
    int Fit(std::string_view name, const std::vector<std::string_view>& others) const;
    bool HasAnyIn(std::string_view text) const;

private:
    std::vector<std::string> words;
};

}  // namespace app
