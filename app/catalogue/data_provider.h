// The catalogue as it was downloaded, for the whole run: its lists, look-ups, filters and searches, and the
// files fetched for it.
#pragma once

#include <set>
#include <unordered_map>

#include "app/catalogue/assets/data_cache.h"
#include "app/catalogue/catalogue_lists.h"
#include "app/catalogue/records/brand_settings.h"
#include "app/catalogue/records/model3d_json.h"
#include "app/catalogue/records/record_reader.h"
#include "app/core/hub_event.h"
#include "app/core/service.h"
#include "app/ui/events/object_type.h"
#include "engine/time/promise.h"
#include "engine/time/routine.h"

namespace app {

class DataProvider : public Service<DataProvider>, public CatalogueLists {
public:
    using Words = std::vector<std::string>;

    DataProvider();  // knows the built-in boxes from the beginning

    DataCache dataCache;
    BrandSettings currentBrands;
    std::set<std::string> settedBrandsFilters;  // brand ids in lower case; none: all brands

    // --- Loading: a bounded number of records a frame; a short list is there when the call returns ---
    // Answers whether it could be read. A new list replaces the old one; a damaged one changes nothing.
    engine::Promise<bool> DeserializeObjectsJson(std::string json);
    // What has come of that list so far: the sooner it is read, the sooner people get to work.
    void ReadObjectsAhead(std::string begun);
    engine::Promise<bool> DeserializeConstructiveObjectsJson(std::string json);
    engine::Promise<bool> DeserializeConstructiveMaterialsJson(std::string json);
    engine::Promise<bool> DeserializeMaterialsJson(std::string json);
    engine::Promise<bool> DeserializeModel3dFilesFromJson(std::string json);  // only adds to the old ones
    engine::Promise<bool> DeserializeHdrMaterialsJson(std::string json);
    bool DeserializeBrandSettingsJson(const std::string& json);  // also fetches the brands' icons

    // Models, textures and pictures, also in memory: the next who asks gets them from the server.
    void ForgetFiles();

    // --- Look-ups by id; null when there is none ---
    std::shared_ptr<ObjectJson> FindObjectJson(const std::string& objectId) const;  // furniture
    std::shared_ptr<ObjectJson> FindConstructiveObjectJson(
        const std::string& objectId) const;  // construction elements
    std::shared_ptr<MaterialJson> FindMaterialConstructiveJson(const std::string& Id) const;
    // Among the materials of rooms, else among those of objects.
    std::shared_ptr<MaterialJson> FindObjectMaterialJson(const std::string& materialJsonId) const;
    std::shared_ptr<Model3dJSon> FindModel3dJSon(const std::string& modelId) const;
    void AddObjectMaterialJson(const std::shared_ptr<MaterialJson>& materialJson);  // one that came later
    std::string GetBrandCompleteName(const std::string& brandID) const;
    engine::Shared<engine::Sprite> GetBrandIcon(
        const std::string& brandID) const;  // null until it has arrived

    // --- Filters and searches: each fills the current list of a kind and tells so over NetworkEvents ---
    // Furniture of these category words: of all, or with mixedSearch of any but "objeto". Props only come
    // when "atrezo" is among the words. removeVariants leaves one record of each model.
    void FilterObjects(const Words& filterSubType, ObjectType type, bool mixedSearch, bool removeVariants);
    void FilterObjectsBySearch(const std::string& filterSubType, ObjectType type, bool removeVariants);
    void FilterConstructiveElements(const Words& filterSubType, ObjectType type, bool removeVariants);
    void FilterConstructiveElementsBySearch(const std::string& filterSubType, ObjectType type,
                                            bool removeVariants);
    // Materials whose second word is the filter's second word; all for a shorter filter.
    void FilterFloor(const Words& filterSubType, ObjectType type);
    void FilterWall(const Words& filterSubType, ObjectType type);
    void FilterWallBaseboard(const Words& filterSubType, ObjectType type);
    void FilterFloorBySearch(const std::string& filterSubType, ObjectType type);
    void FilterWallBySearch(const std::string& filterSubType, ObjectType type);
    void FilterWallBaseboardBySearch(const std::string& filterSubType, ObjectType type);
    // These two tell nobody.
    void FilterVexaObjectsElements(const Words& filterSubType, ObjectType type);
    void FilterVexaObjectsBySearch(const std::string& filterSubType, ObjectType type);

    // --- Whether a category has anything to show ---
    engine::Promise<bool> IsThereAnyElements(const Words& filterSubType, ObjectType type);

private:
    template <class Record>
    engine::Promise<bool> ReadList(std::string json, const char* name,
                                   std::function<void(std::vector<std::shared_ptr<Record>> records)> take,
                                   RecordReader<Record> reader = {});
    void ParseConstructiveMaterials();
    void SetBrandIcons();

    using Condition = std::function<bool(const ObjectJson&)>;
    Condition FurnitureOf(const Words& filterSubType, bool mixedSearch) const;
    bool IsOfChosenBrand(const ObjectJson& object) const;
    void ShowFurniture(const ObjectJsonList& found, ObjectType type, bool isSearch, bool wantsProps);
    struct FurnitureQuery;
    void TakeStockAnswer(FurnitureQuery& query, const std::shared_ptr<ObjectJson>& one);
    engine::Promise<bool> IsThereFurniture(const Words& wanted) const;
    engine::Routine FindFurniture(Condition fits, bool asksForStock, engine::Promise<bool> isThereAny) const;
    engine::Promise<bool> IsThereStock(const std::string& productId, const std::string& brand) const;

    ReadingAllowance allowance;
    RecordReader<ObjectJson> objectsAhead;  // those that have come already
    MaterialsFromJSon _objectsMaterialsInfo;
    std::unordered_map<std::string, std::shared_ptr<Model3dJSon>> _model3dJsonInfo;
    // By their addresses. Former ones are seen until the new ones have come.
    using Icons = std::unordered_map<std::string, engine::Shared<engine::Texture>>;
    std::shared_ptr<Icons> brandIconTextures = std::make_shared<Icons>();
};

}  // namespace app
