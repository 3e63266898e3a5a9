// Questions whose answers take their time. An answer that comes after the next question, or when its asker is
// gone, is heard by nobody:
//     AssetResourceHandler::GetThumbnail(product, picture.Ask(*this, [this](const auto& sprite) { … }));
#pragma once

#include <cstdint>

#include "engine/object/object.h"

namespace app {

// A member of whoever asks: one for each thing that it shows and that may come late.
class LatestRequest {
public:
    // The answer to pass on; earlier ones don't count any more.
    template <class Asker, class Answer>
    auto Ask(Asker& asker, Answer answer) {
        return [this, owner = engine::Ref<Asker>(asker), token = ++newest,
                answer = std::move(answer)](const auto&... answers) {
            if (owner && token == newest) answer(answers...);
        };
    }
    void Forget() { ++newest; }

private:
    uint32_t newest = 0;
};

}  // namespace app
