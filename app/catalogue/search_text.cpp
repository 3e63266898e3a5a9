/*
 * Breaks typed text into words and grades how well catalogue texts match them. The constructor
 * fills the word list once; Fit and HasAnyIn put the texts they are given through the same
 * WithoutAccents, so that both sides compare alike, and let Find grade each word. Fit gives 0 as
 * soon as one word is missing, while HasAnyIn is content with a single one.
 */
#include "app/catalogue/search_text.h"

#include <algorithm>

#include "app/core/texts/lower_case.h"

namespace app {
namespace {

// Above Find's top grade of 3, so that a word found merely inside another in the name, 1 * 4,
// still outweighs a whole word in the other texts.
constexpr int NAME_COUNTS = 4;

// Letters beyond ASCII have bytes of their own.
bool IsPartOfWord(char byte) {
    return (byte & 0x80) || (byte >= 'a' && byte <= 'z') || (byte >= '0' && byte <= '9');
}

// 3: the whole word stands there, 2: one begins like this, 1: it is within another, 0: it isn't there.
int Find(const std::string& word, const std::string& text) {
    int best = 0;
    for (size_t at = text.find(word); at != std::string::npos; at = text.find(word, at + 1)) {
        const size_t end = at + word.size();
        const bool begins = at == 0 || !IsPartOfWord(text[at - 1]);
        const bool ends = end == text.size() || !IsPartOfWord(text[end]);
        best = std::max(best, !begins ? 1 : ends ? 3 : 2);
    }
    return best;
}

}  // namespace

SearchText::SearchText(std::string_view typed) {
    const std::string text = WithoutAccents(typed);
    for (auto start = text.begin();;) {
        start = std::find_if(start, text.end(), IsPartOfWord);
        if (start == text.end()) return;
        const auto end = std::find_if_not(start, text.end(), IsPartOfWord);
        words.emplace_back(start, end);
        start = end;
    }
}

int SearchText::Fit(std::string_view name, const std::vector<std::string_view>& others) const {
    const std::string plainName = WithoutAccents(name);
    std::string plainOthers;
    // The line break is no part of a word, so nothing typed can match across two texts.
    for (const std::string_view text : others) plainOthers += WithoutAccents(text) + "\n";
    int fit = 0;
    for (const std::string& word : words) {
        const int best = std::max(Find(word, plainName) * NAME_COUNTS, Find(word, plainOthers));
        if (best == 0) return 0;
        fit += best;
    }
    return fit;
}

bool SearchText::HasAnyIn(std::string_view text) const {
    const std::string plain = WithoutAccents(text);
    return std::any_of(words.begin(), words.end(), [&](const auto& word) { return Find(word, plain) > 0; });
}

}  // namespace app
