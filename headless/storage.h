// Everything that stays, below one folder on disk. Each change is there as a whole or not at all.
#pragma once

#include <filesystem>
#include <map>

#include "engine/host.h"

namespace headless {

class Storage final : public engine::Storage {
public:
    explicit Storage(std::filesystem::path root);  // made when missing; what was temporary is deleted

    std::optional<engine::Bytes> Read(engine::Folder folder, const std::string& name) override;
    bool Write(engine::Folder folder, const std::string& name, const engine::Bytes& content) override;
    bool Delete(engine::Folder folder, const std::string& name) override;
    std::vector<std::string> List(engine::Folder folder, const std::string& below) override;

    std::optional<std::string> Preference(const std::string& key) override;
    bool SetPreference(const std::string& key, std::optional<std::string> value) override;
    std::optional<std::string> Secret(const std::string& key) override;
    bool SetSecret(const std::string& key, std::optional<std::string> value) override;

private:
    using Texts = std::map<std::string, std::string>;

    std::filesystem::path Place(engine::Folder folder, const std::string& name) const;
    bool WriteWhole(const std::filesystem::path& file, const engine::Bytes& content);

    std::filesystem::path root;
    engine::Bytes key;
    Texts preferences, secrets;
};

}  // namespace headless
