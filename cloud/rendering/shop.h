// Where products and materials come from. Nothing here changes what the shop holds.
#pragma once

#include <filesystem>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>

#include "cloud/database.h"
#include "cloud/demo_catalogue.h"
#include "engine/host.h"

namespace cloud::rendering {

class Shop {
public:
    using Json = nlohmann::ordered_json;

    virtual ~Shop() = default;
    // A record of the catalogue: "objects", "models3d" or "materials".
    virtual std::optional<Json> Record(const std::string& collection, const std::string& id) = 0;
    virtual std::optional<engine::Bytes> File(const std::string& collection, const std::string& id,
                                              const std::string& name) = 0;
    // Paints have many colours, each with an id of its own.
    virtual std::optional<Json> PaintWith(const std::string& colorId) = 0;
};

// The cloud's own, beside which a service may be running.
class CloudShop final : public Shop {
public:
    CloudShop(const std::filesystem::path& data, const std::filesystem::path& content);

    std::optional<Json> Record(const std::string& collection, const std::string& id) override;
    std::optional<engine::Bytes> File(const std::string& collection, const std::string& id,
                                      const std::string& name) override;
    std::optional<Json> PaintWith(const std::string& colorId) override;

private:
    std::filesystem::path files;
    Database database;
    DemoCatalogue demo;
};

}  // namespace cloud::rendering
