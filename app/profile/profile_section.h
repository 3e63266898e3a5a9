// A part of the profile whose content comes from the cloud: it is waited for, and may fail to come.
#pragma once

#include "engine/ui/build.h"

namespace app {

class ProfileSection : public engine::Component {
public:
    virtual void Load() = 0;

protected:
    using Piece = engine::build::Piece;

    // The help is followed by the shop's address. Answers the place for the content, hidden until it is
    // there.
    Piece Build(const std::string& help);
    void Wait();
    void Say(const std::string& text, bool mayRetry);
    void ShowContent();
    void ShowContentBelow(const std::string& problem);  // for whoever doesn't want to wait

private:
    engine::Ref<engine::SceneObject> message, content;
};

}  // namespace app
