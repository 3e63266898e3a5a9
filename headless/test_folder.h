// A folder for one test, deleted with all in it at the end.
#pragma once

#include <cstdlib>
#include <filesystem>
#include <stdexcept>
#include <string>

namespace headless {

class TestFolder {
public:
    TestFolder() : path(Make()) {}
    ~TestFolder() {
        std::error_code ignored;
        std::filesystem::remove_all(path, ignored);
    }
    TestFolder(const TestFolder&) = delete;
    TestFolder& operator=(const TestFolder&) = delete;

    const std::filesystem::path path;

private:
    static std::filesystem::path Make() {
        std::string name = (std::filesystem::temp_directory_path() / "zelmora-XXXXXX").string();
        if (!mkdtemp(name.data())) throw std::runtime_error("Cannot make a folder like " + name);
        return name;
    }
};

}  // namespace headless
