// Questions whose answers take their time. An answer that comes after the next question, or when its asker is
// gone, is heard by nobody:
//     AssetResourceHandler::GetThumbnail(product, picture.Ask(*this, [this](const auto& sprite) { … }));
#pragma once

#include <cstdint>
#include <functional>
#include <utility>

#include "engine/object/object.h"

namespace app {

// A member of whoever asks: one for each thing that it shows and that may come late.
class LatestRequest {
    template <class Asker, class Answer>
    struct Question {
        const LatestRequest* request;  // there for as long as the asker
        engine::Ref<Asker> asker;
        uint32_t number;
        Answer answer;

        bool IsAwaited() const { return asker && number == request->newest; }
        void operator()(const auto&... answers) const {
            if (IsAwaited()) answer(answers...);
        }
    };

public:
    // The answer to pass on; earlier ones don't count any more.
    template <class Asker, class Answer>
    auto Ask(Asker& asker, Answer answer) {
        return Question<Asker, Answer>{this, asker, ++newest, std::move(answer)};
    }
    void Forget() { ++newest; }

private:
    uint32_t newest = 0;
};

// An answer that is on its way to somebody. Whoever works on it can leave off once nobody waits for it.
template <class... Answers>
class Awaited {
public:
    template <class Hearer>
    Awaited(Hearer hearer) {
        if constexpr (requires { hearer.IsAwaited(); }) isAwaited = [hearer] { return hearer.IsAwaited(); };
        hear = std::move(hearer);
    }
    bool IsAwaited() const { return !isAwaited || isAwaited(); }
    void operator()(Answers... answers) const { hear(answers...); }

private:
    std::function<bool()> isAwaited;
    std::function<void(Answers...)> hear;
};

}  // namespace app
