// Uploaded files in one folder, under names made here: no name that a client sends ever reaches the disk.
#pragma once

#include <cstdint>
#include <cstdio>
#include <filesystem>
#include <memory>
#include <optional>
#include <string>

namespace cloud {

struct StoredFile {
    std::string name;
    int64_t size = 0;
    std::string md5;  // in Base64
};

class FileStore {
public:
    explicit FileStore(std::filesystem::path folder);

    // A file on its way in. It is written aside, forced to the disk and only then takes its name,
    // so that a stored name always stands for a complete file, whenever the process is killed.
    class Incoming {
    public:
        Incoming(const std::filesystem::path& folder, std::string name);
        ~Incoming();
        bool Write(const char* data, size_t size);
        bool IsEmpty() const { return size == 0; }
        std::optional<StoredFile> Keep();  // nothing when the disk refused

    private:
        struct Digest;
        std::filesystem::path folder, partial;
        std::string name;
        std::FILE* file;
        int64_t size = 0;
        std::unique_ptr<Digest> digest;
    };

    std::unique_ptr<Incoming> Receive() const;
    const std::filesystem::path& Folder() const { return folder; }
    std::filesystem::path PathOf(const std::string& name) const { return folder / name; }
    void Delete(const std::string& name) const;

private:
    std::filesystem::path folder;
};

}  // namespace cloud
