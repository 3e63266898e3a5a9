// What the edition's settings bundles deliver: its style, its category tree, its render options.
#pragma once

namespace app {

class IRemoteConfiguration {
public:
    virtual ~IRemoteConfiguration() = default;
};

}  // namespace app
