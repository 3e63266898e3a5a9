/*
 * Looks up catalogue records and their files in the cloud's database, opened for reading. Records
 * come back as parsed JSON, and files are read from the folder under the name stored in their row,
 * or drawn by the demo catalogue if there is no row. What isn't found comes back as nullopt.
 */
#include "cloud/rendering/shop.h"

#include <fstream>

namespace cloud::rendering {
namespace {

// Text that isn't JSON throws instead of giving nullopt.
std::optional<nlohmann::ordered_json> RecordIn(const std::optional<Row>& row) {
    if (!row) return std::nullopt;
    return nlohmann::ordered_json::parse(row->Text(0));
}

}  // namespace

CloudShop::CloudShop(const std::filesystem::path& data, const std::filesystem::path& content)
    : files(data / "files"), database(data / "cloud.db", Database::Use::Read), demo(content / "catalogue") {}

std::optional<Shop::Json> CloudShop::Record(const std::string& collection, const std::string& id) {
    return RecordIn(
        database.First("SELECT record FROM catalogue WHERE collection = ? AND id = ?", {collection, id}));
}

std::optional<engine::Bytes> CloudShop::File(const std::string& collection, const std::string& id,
                                             const std::string& name) {
    const auto row = database.First(
        "SELECT stored FROM files WHERE collection = ? AND owner = ? AND name = ?", {collection, id, name});
    if (row) {
        std::ifstream file(files / row->Text(0), std::ios::binary);
        // A row whose file can't be opened ends here, without turning to the demo catalogue.
        if (!file) return std::nullopt;
        return engine::Bytes(std::istreambuf_iterator<char>(file), {});
    }
    const auto drawn = demo.Draw(collection, id, name);
    if (!drawn) return std::nullopt;
    return engine::Bytes(drawn->bytes.begin(), drawn->bytes.end());
}

std::optional<Shop::Json> CloudShop::PaintWith(const std::string& colorId) {
    // json_each makes a row of each colour, so the id can match any of them. The result is the
    // whole paint's record, not the colour alone.
    return RecordIn(database.First(
        "SELECT record FROM catalogue, json_each(record, '$.\"low\".\"colors\"') AS color "
        "WHERE collection = 'materials' AND json_extract(color.value, '$.\"reference_id\"') = ?",
        {colorId}));
}

}  // namespace cloud::rendering
