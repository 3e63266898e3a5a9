// How much room the renders of a project take in the cloud, for the usage metrics.
#pragma once

#include <cstdint>

#include "engine/time/promise.h"

namespace app {

struct SceneLowJSon;

class FilesSize {
public:
    // In bytes, once everything has been asked, one after the other. What can't be had counts nothing.
    static engine::Promise<int64_t> CalculateFileSize(const SceneLowJSon& project);
};

}  // namespace app
