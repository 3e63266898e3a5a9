// A service for one test, with a folder of its own that is deleted with it.
#pragma once

#include <string>

#include "cloud/server.h"
#include "headless/test_folder.h"

namespace cloud {

class TestCloud {
    headless::TestFolder folder;
    Server server{[this] {
        Options options;
        options.data = folder.path;
        options.passwordPasses = 1;  // tests don't wait for what slows down guessing
        return options;
    }()};

public:
    const std::string address = "http://localhost:" + std::to_string(server.Start());
};

}  // namespace cloud
