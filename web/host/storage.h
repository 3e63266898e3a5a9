// Files, preferences and secrets, which the page holds in memory and writes to the browser's database.
#pragma once

#include "engine/host.h"

namespace web {

class Storage final : public engine::Storage {
public:
    std::optional<engine::Bytes> Read(engine::Folder folder, const std::string& name) override;
    bool Write(engine::Folder folder, const std::string& name, const engine::Bytes& content) override;
    bool Delete(engine::Folder folder, const std::string& name) override;
    std::vector<std::string> List(engine::Folder folder, const std::string& below) override;

    std::optional<std::string> Preference(const std::string& key) override;
    bool SetPreference(const std::string& key, std::optional<std::string> value) override;
    std::optional<std::string> Secret(const std::string& key) override;
    bool SetSecret(const std::string& key, std::optional<std::string> value) override;
};

}  // namespace web
