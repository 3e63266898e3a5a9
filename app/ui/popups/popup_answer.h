// What comes back from a popup to the one who has opened it.
#pragma once

#include <functional>
#include <string>

namespace app {

enum class Answer {
    YES,
    NO,
    CLOSED,  // by its cross, or because everything was closed
};

// The last option of a popup whose answer is nobody else's business.
using AnswerTo = std::function<void(Answer answer, const std::string& text)>;

}  // namespace app
