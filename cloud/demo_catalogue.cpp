/*
 * Builds a catalogue of demo products from JSON recipes and draws their files on request. The
 * constructor turns the recipes into two things: records for clients, and the surfaces, shapes and
 * products from which pictures are made. Fill writes the records into the database and repeats
 * products until there are enough. Draw goes the other way, from a record's id back to its recipe,
 * and makes the thumbnail, texture, model or turntable anew at each call.
 */
#include "cloud/demo_catalogue.h"

#include <fmt/format.h>

#include <fstream>
#include <stdexcept>

#include "cloud/archive.h"
#include "cloud/secrets.h"
#include "cloud/texture_file.h"

namespace cloud {

namespace {

using Json = nlohmann::ordered_json;
using engine::Color;
using engine::Vector3;

const std::string THUMBNAIL = "thumbnail.png";
const std::string TURNTABLE = "turntable.tar.gz";
const std::string MODEL = "model.obj";
const std::string REPEATED = "~";  // "sofa-alba~7": the seventh round of the recipes

const std::string ROUGHNESS = "rough-";  // a file of the material's relief
// The keys are the names that TextureSets writes into the records, so both have to change
// together: for a name that isn't here Draw has no file.
const std::map<std::string, int> TEXTURE_SIZES{{"low.pvr", 128}, {"medium.pvr", 256}, {"high.pvr", 512}};
constexpr int THUMBNAIL_SIZE = 256;
constexpr int TURNTABLE_PICTURES = 24;

// Clients choose by device family and compression; one set serves all.
Json TextureSets(const std::string& kind = "") {
    const Json set{
        {"etc2", {{"low", kind + "low.pvr"}, {"medium", kind + "medium.pvr"}, {"high", kind + "high.pvr"}}}};
    return {{"android", set}, {"desktop", set}};
}

Color ParseColor(const std::string& text) {
    const auto color = Color::FromHex(text);
    if (!color) throw std::runtime_error("This is no colour: " + text);
    return *color;
}

// The 24 pictures become frames/00.png to frames/23.png; two digits keep them in the order of the
// turn when they are sorted by name.
std::string WriteTurntable(const std::vector<Picture>& pictures) {
    std::vector<std::pair<std::string, std::string>> files;
    for (size_t i = 0; i < pictures.size(); ++i) {
        files.emplace_back(fmt::format("frames/{:02}.png", i), WritePng(pictures[i]));
    }
    return WriteArchive(files);
}

// Both "sofa-alba~7" and "sofa-alba" give "sofa-alba": without the sign, find answers npos and
// substr takes everything. An id in the recipes therefore mustn't contain the sign.
std::string RecipeOf(const std::string& id) {
    return id.substr(0, id.find(REPEATED));
}

// Relies on ordered_json, which keeps keys as they stand in the file; a sorting type would make
// another version the main one. There must be at least one version.
std::string FirstVersion(const Json& recipe) {
    return recipe.at("versions").begin().key();
}

}  // namespace

// A sky goes before colour and pattern, and DrawSky gets twice the size: 512 for 256.
Picture DemoCatalogue::Surface::Paint(int size) const {
    if (sky) return DrawSky(*sky, 2 * size);
    return pattern.empty() ? DrawSwatch(color, size) : DrawPattern(pattern, color, size);
}

Picture DemoCatalogue::Surface::PaintTile() const {
    return pattern.empty() ? Paint(THUMBNAIL_SIZE) : DrawPatternTile(pattern, color, THUMBNAIL_SIZE);
}

// One look for each finish, in the product's order. AddProduct has checked that their number fits
// the shape and that each surface exists, so at() finds them.
std::vector<Look> DemoCatalogue::LooksOf(const Product& product) const {
    constexpr int FINE = 128;
    std::vector<Look> looks;
    for (const std::string& finish : product.finishes) {
        const Surface& surface = surfaces.at(finish);
        if (surface.pattern.empty())
            looks.push_back({DrawSwatch(surface.color, 1), 1});
        else
            looks.push_back({surface.Paint(FINE), PatternSize(surface.pattern)});
    }
    return looks;
}

// Products come after shapes, surfaces and versions, because AddProduct looks all of these up. A
// missing file, broken JSON or an unknown name throws, so a mistake in the recipes shows at the
// start and not at the first picture.
DemoCatalogue::DemoCatalogue(const std::filesystem::path& recipes) {
    const auto read = [&](const std::string& name) {
        std::ifstream file(recipes / name);
        if (!file) throw std::runtime_error("Cannot read " + (recipes / name).string());
        return Json::parse(file);
    };
    // Kept in a variable, because items() only refers to the JSON: a temporary in the loop's head
    // could be gone before the first round.
    const Json parts = read("shapes.json");
    for (const auto& [name, recipe] : parts.items()) shapes.emplace(name, Shape(recipe));
    for (const Json& recipe : read("finishes.json")) AddMaterial(recipe, "material");
    for (const Json& recipe : read("surfaces.json")) AddMaterial(recipe, "constructiveMaterial");
    for (const Json& recipe : read("skies.json")) AddSky(recipe);
    versions = read("versions.json");
    for (const Json& recipe : read("objects.json")) AddProduct(recipe);
    for (const Json& recipe : read("brands.json")) {
        brands[recipe.at("id")] = {ParseColor(recipe.at("color")), recipe.at("bars")};
    }
}

// Stores a material twice under its id: as a surface to paint with and as a record for clients.
// Finishes and constructive materials differ only in the type.
void DemoCatalogue::AddMaterial(const Json& recipe, const std::string& type) {
    const std::string id = recipe.at("id"), name = recipe.at("name"), color = recipe.at("color");
    // The record carries numbers as text, so a recipe without "metallic" gets "0.0".
    const auto number = [&](const char* key, float usual) { return Json(recipe.value(key, usual)).dump(); };
    Json palette = Json::array();
    for (const Json& shade : recipe.value("palette", Json::array())) {
        const std::string tone = shade.at(0);
        palette.push_back(
            {{"color", tone}, {"name", shade.at(1)}, {"reference_id", id + "-" + ParseColor(tone).ToHex()}});
    }
    const std::string pattern = recipe.value("pattern", "");
    if (!pattern.empty() && !IsPattern(pattern)) throw std::runtime_error("There is no pattern " + pattern);
    surfaces[id] = {ParseColor(color).WithAlpha(1), pattern, {}};  // pictures show glass in its colour
    // The tiling is the inverse of the pattern's size: a PatternSize of 0.5 gives 2. Without a
    // pattern it is 1.
    materialRecords.push_back(
        {"materials",
         {{"_id", id},
          {"name", name},
          {"nameLanguage", {{"en", recipe.at("english")}}},
          {"type", type},
          {"thumbnail", THUMBNAIL},
          {"platform", {"home"}},
          {"low",
           {{"renderingMode", recipe.value("mode", "opaque")},
            {"albedoColor", pattern.empty() ? color : "#FFFFFF"},  // a texture brings it along
            {"metallic_value", number("metallic", 0)},
            {"roughness_value", number("roughness", 0.8f)},
            {"normal_value", recipe.value("isRough", false) ? "0" : ""},  // smooth until people want it
            {"tiling_value", pattern.empty() ? "1" : Json(1 / PatternSize(pattern)).dump()},
            {"offset_value", Json::array()},
            {"alpha_cutout", ""},
            {"colors", palette}}},
          {"filters", {{"subType", recipe.at("words")}}},
          {"baseboard_id", recipe.value("baseboard", "")}}});
    // A reference into the last record, good only until the next one is added. Plain materials
    // name no albedo textures, since their colour says it all.
    Json& low = materialRecords.back().content["low"];
    if (!pattern.empty()) low["albedo"] = TextureSets();
    if (recipe.value("isRough", false)) low["normal"] = TextureSets(ROUGHNESS);
}

// Skies lie among the surfaces and their records among the materials, so Draw serves their files
// in the same way.
void DemoCatalogue::AddSky(const Json& recipe) {
    const std::string id = recipe.at("id"), name = recipe.at("name");
    surfaces[id].sky = Sky{ParseColor(recipe.at("top")), ParseColor(recipe.at("horizon")),
                           ParseColor(recipe.at("sun")), recipe.at("height"), recipe.at("turn")};
    materialRecords.push_back({"materials",
                               {{"_id", id},
                                {"name", name},
                                {"nameLanguage", {{"en", recipe.at("english")}}},
                                {"type", "hdr"},
                                {"thumbnail", THUMBNAIL},
                                {"platform", {"home"}},
                                {"low",
                                 {{"sunColor", recipe.at("sun")},
                                  {"sun_inclination", recipe.at("height").dump()},
                                  {"sun_rotation", recipe.at("turn").dump()}}},
                                {"filters", {{"subType", recipe.at("words")}}}}});
    // Merges the sets into what is there; an assignment would drop the sun's values.
    materialRecords.back().content["low"].update(TextureSets());
}

// The record of one version, with the id "sofa-alba-" and the version's key for the recipe
// "sofa-alba". Its model3D_id is the bare recipe id, so all versions share one model. The main
// version keeps the plain name, and the others get their version's name after a comma.
Json DemoCatalogue::ObjectRecord(const Json& recipe, const std::string& version) const {
    const bool isMain = version == FirstVersion(recipe);
    const auto nameIn = [&](const char* language) {
        const std::string name = recipe.at(language);
        return isMain ? name : name + ", " + versions.at(version).at(language).get<std::string>();
    };
    const std::string id = recipe.at("id"), name = nameIn("name"), about = recipe.at("about");
    const Json& size = recipe.at("size");
    // Narrower than what AddProduct counts as standing, which takes "decoracion" too: only an
    // "objeto" names a turntable.
    const bool standsFree = recipe.at("words").at(0) == "objeto";
    // Recipes give length, height and width in this order, so [2000, 800, 900] is 2000 long, 800
    // high and 900 wide.
    const Json dimensions{{"height", size.at(1)}, {"length", size.at(0)}, {"width", size.at(2)}};
    Json snapPoints = Json::array();
    for (const Json& point : recipe.value("snap", Json::array())) {
        snapPoints.push_back({{"x", point.at(0)}, {"y", point.at(1)}, {"z", point.at(2)}});
    }
    return {
        {"_id", id + "-" + version},
        {"name", name},
        {"nameLanguage", {{"en", nameIn("english")}}},
        {"type", recipe.value("type", "object")},
        {"thumbnail", THUMBNAIL},
        {"turntable", standsFree ? TURNTABLE : ""},
        {"platform", {"home"}},
        {"info",
         {{"description", about},
          {"descriptionLanguage", {{"en", recipe.at("aboutEnglish")}}},
          {"dimensions", dimensions},
          {"newDimensions", dimensions},
          {"BBdimensions", {{"height", 0}, {"length", 0}, {"width", 0}}},
          {"wallAssetHeight", 0}}},
        {"filters",
         {{"brandProvider_id", recipe.at("collection")},
          {"subType", recipe.at("words")},
          {"roomType", recipe.value("rooms", Json::array())}}},
        {"low",
         {{"model3D_id", id}, {"materials_ids", recipe.at("versions").at(version)}, {"mainVariant", isMain}}},
        {"snapPoints", snapPoints},
        {"brand", recipe.at("brand")}};
}

// Enters a product under the id of each version, for its pictures, and under the bare id, for the
// model. The bare entry has the finishes of the last version, which the model doesn't depend on.
void DemoCatalogue::AddProduct(const Json& recipe) {
    const std::string id = recipe.at("id");
    const auto size = recipe.at("size").get<std::array<float, 3>>();
    const std::string kind = recipe.at("words").at(0);
    // Points into shapes, so a shape has to stay where it is as long as there are products. Sizes
    // shrink to a thousandth: 2000 becomes 2.
    Product product{&shapes.at(recipe.at("shape")),
                    Vector3{size[0], size[1], size[2]} * 0.001f,
                    kind == "objeto" || kind == "decoracion",
                    {}};

    // The model and all its versions form one group, which Fill adds as a whole, so that no object
    // lacks its model.
    std::vector<Record> records{{"models3d", {{"_id", id}, {"type", "model3D"}, {"low", MODEL}}}};
    for (const auto& [version, finishes] : recipe.at("versions").items()) {
        if (finishes.size() != product.shape->FinishCount()) {
            throw std::runtime_error(id + " " + version + " needs one material for each finish of its shape");
        }
        product.finishes = finishes.get<std::vector<std::string>>();
        for (const std::string& finish : product.finishes) surfaces.at(finish);  // throws when there is none
        products[id + "-" + version] = product;
        records.push_back({"objects", ObjectRecord(recipe, version)});
    }
    products[id] = product;
    productRecords.push_back(std::move(records));
}

// The first round takes every product, even beyond the size asked for; later rounds stop as soon
// as there are enough. With 10 materials, two products of 3 records each and a size of 20, the
// first round reaches 16 and the second 19 and then 22, as groups aren't split.
void DemoCatalogue::Fill(Database& database, int size) const {
    std::vector<Record> records = materialRecords;
    for (int round = 1; round == 1 || std::ssize(records) < size; ++round) {
        const std::string suffix = round == 1 ? "" : REPEATED + std::to_string(round);
        for (const auto& product : productRecords) {
            if (round > 1 && std::ssize(records) >= size) break;
            for (Record record : product) {
                Json& id = record.content["_id"];
                id = id.get<std::string>() + suffix;
                if (record.collection == "objects") {
                    // A repeated object belongs to the model of its own round. Its materials keep
                    // their ids, because materials aren't repeated.
                    Json& model = record.content["low"]["model3D_id"];
                    model = model.get<std::string>() + suffix;
                }
                records.push_back(std::move(record));
            }
        }
    }

    std::string all;
    for (const Record& record : records) all += record.content.dump();
    // Covers the contents of all records in their order, so a changed recipe or another size leads
    // to new rows, while an ordinary start writes nothing.
    const std::string wanted = Fingerprint(all);
    const auto present = database.First("SELECT value FROM notes WHERE name = 'demo catalogue'");
    if (present && present->Text(0) == wanted) return;

    // Rows and fingerprint change together. If anything fails, the old ones stay, and the next
    // call finds the difference again.
    Database::Transaction transaction(database);
    database.Change("DELETE FROM catalogue WHERE is_demo");
    // Only demo rows were deleted, so an id may still be taken by another row of the collection.
    // OR IGNORE keeps that row and leaves the demo record out.
    for (const auto& [collection, content] : records) {
        database.Change(
            "INSERT OR IGNORE INTO catalogue (collection, id, is_demo, record) VALUES (?, ?, 1, ?)",
            {collection, content.at("_id").get<std::string>(), content.dump()});
    }
    database.Change("INSERT OR REPLACE INTO notes VALUES ('demo catalogue', ?)", {wanted});
    transaction.Commit();
}

// Cuts off the round without asking whether Fill went that far, and accepts the bare id as well as
// that of a version.
bool DemoCatalogue::HasProduct(const std::string& id) const {
    return products.contains(RecipeOf(id));
}

std::optional<DrawnFile> DemoCatalogue::Draw(const std::string& collection, const std::string& id,
                                             const std::string& file) const {
    const std::string recipe = RecipeOf(id);
    if (collection == "materials") {
        const auto surface = surfaces.find(recipe);
        if (surface == surfaces.end()) return std::nullopt;
        if (file == THUMBNAIL) return DrawnFile{WritePng(surface->second.PaintTile()), "image/png"};
        // "rough-low.pvr" loses its beginning and finds 128 in the same table. DrawRoughness gets
        // only the size, so the relief is the same for every material.
        const bool isRelief = file.starts_with(ROUGHNESS);
        const auto quality = TEXTURE_SIZES.find(isRelief ? file.substr(ROUGHNESS.size()) : file);
        if (quality == TEXTURE_SIZES.end()) return std::nullopt;
        if (isRelief)
            return DrawnFile{WriteTexture(DrawRoughness(quality->second)), "application/octet-stream"};
        return DrawnFile{WriteTexture(surface->second.Paint(quality->second)), "application/octet-stream"};
    }
    const auto found = products.find(recipe);
    if (found == products.end()) return std::nullopt;
    const Product& product = found->second;
    const Mesh mesh = product.shape->Build(product.size);
    if (collection == "models3d") {
        if (file != MODEL) return std::nullopt;
        return DrawnFile{WriteObj(mesh), "text/plain"};
    }
    // Whatever is neither a material nor a model is answered as an object, whatever the collection
    // is called.
    if (file == THUMBNAIL)
        return DrawnFile{WritePng(DrawProduct(mesh, LooksOf(product), product.stands)), "image/png"};
    if (file != TURNTABLE) return std::nullopt;
    return DrawnFile{WriteTurntable(DrawTurn(mesh, LooksOf(product), product.stands, TURNTABLE_PICTURES)),
                     "application/gzip"};
}

// Takes the id as it stands: Fill doesn't repeat brands, so there is no round to cut off.
std::optional<DrawnFile> DemoCatalogue::DrawBrand(const std::string& id) const {
    const auto mark = brands.find(id);
    if (mark == brands.end()) return std::nullopt;
    return DrawnFile{WritePng(DrawMark(mark->second)), "image/png"};
}

}  // namespace cloud
