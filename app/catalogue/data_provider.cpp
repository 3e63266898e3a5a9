/*
 * Turns downloaded JSON into the catalogue's lists and looks records up in them. Most texts go
 * through ReadList, whose routine reads the records under an allowance shared by all loads and
 * hands them to a callback that puts them in place. Materials of rooms are then divided by use
 * into further lists that share the same records. Where listeners are told of new records, it
 * happens after the lists are set. Brands are read in one go instead, and their icons arrive
 * later.
 */
#include "app/catalogue/data_provider.h"

#include <algorithm>

#include "app/catalogue/assets/material_buffering.h"
#include "app/catalogue/assets/mesh_buffering.h"
#include "app/catalogue/assets/texture_buffering.h"
#include "app/catalogue/catalogue_server.h"
#include "app/catalogue/category_words.h"
#include "app/ui/events/network_events.h"
#include "embedded/BOXES.h"

namespace app {
namespace {

constexpr const char* PAINT_FILTER = "pintura";

// A record that names no platform at all is dropped too.
template <class Record>
void KeepThoseForHome(std::vector<std::shared_ptr<Record>>& records) {
    std::erase_if(records, [](const std::shared_ptr<Record>& one) {
        return std::find(one->platform.begin(), one->platform.end(), "home") == one->platform.end();
    });
}

std::shared_ptr<ObjectsFromJSon> ObjectsForHome(ObjectJsonList records) {
    auto list = std::make_shared<ObjectsFromJSon>();
    list->objects = std::move(records);
    // Variants are worked out while all records are still there. After the filter, this step would
    // no longer see those that aren't for home.
    list->GenerateObjectJsonVariants();
    KeepThoseForHome(list->objects);
    return list;
}

}  // namespace

// Fills the existing list in place, because currentVexaObjectsList points to the same one. A new
// list here would leave the current one empty.
DataProvider::DataProvider() {
    *allVexaObjectsList = engine::ReadFlatJson<VexaAssetList>(embedded::BOXES).value;
}

// --- Loading ---

template <class Record>
engine::Promise<bool> DataProvider::ReadList(
    std::string json, const char* name,
    std::function<void(std::vector<std::shared_ptr<Record>> records)> take, RecordReader<Record> reader) {
    const engine::Promise<bool> isRead;
    // Everything comes in as a parameter and nothing as a capture: the routine keeps its
    // parameters, but captures would go with this lambda when ReadList returns. The allowance is a
    // reference to the provider's own, so the provider has to outlive the reading.
    const auto read = [](RecordReader<Record> started, ReadingAllowance& allowance, auto taker,
                         engine::Promise<bool> done) -> engine::Routine {
        co_await started.Read(allowance);
        // The callback runs before the promise resolves, so whoever waits for a true answer finds
        // the new list in place. Damaged text never reaches the callback.
        if (!started.IsDamaged()) taker(std::move(started.records));
        done.Resolve(!started.IsDamaged());
    };
    reader.Receive(std::move(json), name);
    engine::Routines::Start(read(std::move(reader), allowance, std::move(take), isRead));
    return isRead;
}

engine::Promise<bool> DataProvider::DeserializeObjectsJson(std::string json) {
    return ReadList<ObjectJson>(
        std::move(json), "objects",
        [this](ObjectJsonList records) {
            // Both names get the same new list, which undoes any filter until the next one is
            // applied.
            allObjectsData = currentObjectData = ObjectsForHome(std::move(records));
            NetworkEvents::Trigger_RecordsRenewed(ObjectType::FURNITURE);
        },
        std::exchange(objectsAhead, {}));
}

void DataProvider::ReadObjectsAhead(std::string begun) {
    objectsAhead.Receive(std::move(begun), "objects");
    objectsAhead.ReadAhead(allowance);
}

engine::Promise<bool> DataProvider::DeserializeConstructiveObjectsJson(std::string json) {
    return ReadList<ObjectJson>(std::move(json), "objects", [this](ObjectJsonList records) {
        allConstructiveElementsData = currentConstructiveElementsData = ObjectsForHome(std::move(records));
        NetworkEvents::Trigger_RecordsRenewed(ObjectType::CONSTRUCTIVE_ELEMENT);
    });
}

engine::Promise<bool> DataProvider::DeserializeConstructiveMaterialsJson(std::string json) {
    return ReadList<MaterialJson>(std::move(json), "materialsInfo", [this](MaterialJsonList records) {
        KeepThoseForHome(records);
        allConstructiveMaterialsData = std::make_shared<MaterialsFromJSon>();
        allConstructiveMaterialsData->materialsInfo = std::move(records);
        ParseConstructiveMaterials();
    });
}

engine::Promise<bool> DataProvider::DeserializeMaterialsJson(std::string json) {
    return ReadList<MaterialJson>(std::move(json), "materialsInfo", [this](MaterialJsonList records) {
        KeepThoseForHome(records);
        // Also drops what AddObjectMaterialJson has added, unless the new list brings it again.
        _objectsMaterialsInfo = {};
        _objectsMaterialsInfo.materialsInfo = std::move(records);
    });
}

engine::Promise<bool> DataProvider::DeserializeModel3dFilesFromJson(std::string json) {
    return ReadList<Model3dJSon>(std::move(json), "model3dsInfo",
                                 [this](std::vector<std::shared_ptr<Model3dJSon>> records) {
                                     // An id that is known already keeps its old record, since
                                     // emplace doesn't overwrite. ForgetFiles has to come first
                                     // for a changed one to be taken.
                                     for (const auto& one : records) _model3dJsonInfo.emplace(one->_id, one);
                                 });
}

engine::Promise<bool> DataProvider::DeserializeHdrMaterialsJson(std::string json) {
    return ReadList<HdriMaterialJson>(std::move(json), "materialsInfo",
                                      [this](std::vector<std::shared_ptr<HdriMaterialJson>> records) {
                                          KeepThoseForHome(records);
                                          allHdriMaterialsData = std::make_shared<HdriMaterialsFromJSon>();
                                          allHdriMaterialsData->materialsInfo = std::move(records);
                                          currentHdriMaterialsData = allHdriMaterialsData;
                                      });
}

bool DataProvider::DeserializeBrandSettingsJson(const std::string& json) {
    auto brands = engine::ReadFlatJson<BrandSettings>(json);
    if (!brands) {
        engine::Log::Error("The list of brands can't be read: " + brands.error);
        return false;
    }
    // Comes before SetBrandIcons, which goes through currentBrands to know what to fetch.
    currentBrands = std::move(brands.value);
    SetBrandIcons();
    return true;
}

// The records of the models go as well, so FindModel3dJSon gives null until they are loaded again.
// The lists of objects and materials stay.
void DataProvider::ForgetFiles() {
    _model3dJsonInfo.clear();
    dataCache.FlushDataStorage();
    MeshBuffering::Instance().ForgetAll();
    MaterialBuffering::Instance().ForgetAll();
    TextureBuffering::Instance().ForgetAll();
}

// Sorts by parts of words, so "suelos" counts as "suelo". A material with both "suelo" and "pared"
// gets into the floor and the wall list, as the same shared record.
void DataProvider::ParseConstructiveMaterials() {
    using SubType = std::vector<engine::OptionalText>;
    const auto materialsFor = [this](auto&& fits) {
        return SelectRecords(allConstructiveMaterialsData, &MaterialsFromJSon::materialsInfo,
                             [&](const MaterialJson& one) { return fits(one.filters.subType); });
    };
    allFloorData = materialsFor([](const SubType& words) { return AnyContainsText(words, "suelo"); });
    allWallData = materialsFor([](const SubType& words) {
        return AnyContainsText(words, "pared") && !AnyContainsText(words, PAINT_FILTER);
    });
    allWallBaseboardData =
        materialsFor([](const SubType& words) { return AnyContainsText(words, "rodapie"); });
    // Paints are told by their first word alone, whereas the walls leave out a material with the
    // paint word anywhere. The check for an empty list must come first, as front() needs an
    // element.
    allPaintMaterialsData = materialsFor(
        [](const SubType& words) { return !words.empty() && ContainsText(words.front(), PAINT_FILTER); });

    // All current lists are replaced before the first event, so no listener meets new floors
    // beside old walls.
    currentFloorData = allFloorData;
    currentWallData = allWallData;
    currentWallBaseboardData = allWallBaseboardData;
    NetworkEvents::Trigger_RecordsRenewed(ObjectType::FLOOR);
    NetworkEvents::Trigger_RecordsRenewed(ObjectType::WALL);
}

std::shared_ptr<ObjectJson> DataProvider::FindObjectJson(const std::string& objectId) const {
    return allObjectsData->Find(objectId);
}

std::shared_ptr<ObjectJson> DataProvider::FindConstructiveObjectJson(const std::string& objectId) const {
    return allConstructiveElementsData->Find(objectId);
}

std::shared_ptr<MaterialJson> DataProvider::FindMaterialConstructiveJson(const std::string& Id) const {
    return allConstructiveMaterialsData->Find(Id);
}

// If both lists have the id, the material of rooms wins.
std::shared_ptr<MaterialJson> DataProvider::FindObjectMaterialJson(const std::string& materialJsonId) const {
    auto ofRooms = FindMaterialConstructiveJson(materialJsonId);
    return ofRooms ? ofRooms : _objectsMaterialsInfo.Find(materialJsonId);
}

std::shared_ptr<Model3dJSon> DataProvider::FindModel3dJSon(const std::string& modelId) const {
    const auto found = _model3dJsonInfo.find(modelId);
    return found == _model3dJsonInfo.end() ? nullptr : found->second;
}

// The first record with an id stays and a later one is ignored. The pointer must not be null.
void DataProvider::AddObjectMaterialJson(const std::shared_ptr<MaterialJson>& materialJson) {
    if (_objectsMaterialsInfo.Find(materialJson->_id)) return;
    _objectsMaterialsInfo.materialsInfo.push_back(materialJson);
}

std::string DataProvider::GetBrandCompleteName(const std::string& brandID) const {
    // Only this exact spelling is caught here. Any other is looked up whatever its case, and an
    // unknown id comes back as it was given.
    if (brandID.empty() || brandID == "ATREZO") return "Atrezo (Zelmora)";
    const std::string wanted = LowerCase(brandID);
    for (const BrandData& brand : currentBrands.brands) {
        if (LowerCase(brand.brandID) == wanted) return brand.brandName;
    }
    return brandID;
}

engine::Shared<engine::Sprite> DataProvider::GetBrandIcon(const std::string& brandID) const {
    const std::string wanted = brandID.empty() ? "atrezo" : LowerCase(brandID);
    // Goes from the last brand to the first, so the last of several with the same id counts, while
    // GetBrandCompleteName takes the first. The index is lowered after the test: three brands give
    // 2, 1, 0, and an empty list gives none.
    for (size_t i = currentBrands.brands.size(); i-- > 0;) {
        if (LowerCase(currentBrands.brands[i].brandID) != wanted) continue;
        // An address that hasn't arrived gets an empty entry here, which reads as null and is
        // filled in when the icon comes.
        const engine::Shared<engine::Texture>& icon = (*brandIconTextures)[currentBrands.brands[i].iconURL];
        if (!icon) return nullptr;
        const engine::Rect whole{0, 0, static_cast<float>(icon->Width()), static_cast<float>(icon->Height())};
        return engine::Shared<engine::Sprite>::Make(icon, whole, engine::Vector2{0, 0});
    }
    return nullptr;
}

void DataProvider::SetBrandIcons() {
    const std::string storage = ConfigurationInstaller::Instance().GetInstallSettings().FILE_STORAGE_URL;
    for (const BrandData& brand : currentBrands.brands) {
        CatalogueServer::Current().GetTextureByFileUrl(
            storage + brand.iconURL,
            [icons = brandIconTextures, url = brand.iconURL](const engine::Shared<engine::Texture>& icon) {
                if (icon) (*icons)[url] = icon;
            });
    }
}

}  // namespace app
