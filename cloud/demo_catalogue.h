// The demo catalogue: records made from the recipes in content/catalogue/, and their files, which are drawn
// when somebody asks for them instead of being stored.
#pragma once

#include <filesystem>
#include <map>
#include <nlohmann/json.hpp>
#include <optional>
#include <string>
#include <vector>

#include "cloud/database.h"
#include "cloud/patterns.h"
#include "cloud/picture.h"
#include "cloud/shapes.h"

namespace cloud {

struct DrawnFile {
    std::string bytes, type;
};

class DemoCatalogue {
public:
    explicit DemoCatalogue(const std::filesystem::path& recipes);  // throws when a recipe is unsound

    // Brings the database's demo records up to date with the recipes. Products are repeated until the whole
    // catalogue has `size` records; what people uploaded stays.
    void Fill(Database& database, int size) const;

    bool HasProduct(const std::string& id) const;
    // Nothing when it is no file of a demo record.
    std::optional<DrawnFile> Draw(const std::string& collection, const std::string& id,
                                  const std::string& file) const;
    std::optional<DrawnFile> DrawBrand(const std::string& id) const;

private:
    using Json = nlohmann::ordered_json;
    struct Record {
        std::string collection;
        Json content;
    };
    struct Surface {
        engine::Color color;
        std::string pattern;  // none when empty
        std::optional<Sky> sky;
        Picture Paint(int size) const;
        Picture PaintTile() const;  // for lists
    };
    struct Product {
        const Shape* shape = nullptr;
        engine::Vector3 size;               // metres
        bool stands = false;                // on the floor or on furniture
        std::vector<std::string> finishes;  // the materials of the shape's finishes
    };

    std::vector<Look> LooksOf(const Product& product) const;

    void AddMaterial(const Json& recipe, const std::string& type);
    void AddSky(const Json& recipe);
    void AddProduct(const Json& recipe);
    Json ObjectRecord(const Json& recipe, const std::string& version) const;

    std::vector<Record> materialRecords;
    std::vector<std::vector<Record>> productRecords;  // each model with its versions
    std::map<std::string, Shape> shapes;
    std::map<std::string, Surface> surfaces;  // by the ids of materials
    std::map<std::string, Product> products;  // by the ids of objects and of models
    std::map<std::string, BrandMark> brands;
    Json versions;  // what they are called
};

}  // namespace cloud
