// The lists of the catalogue: for each kind all that this product shows, and what the browser shows at
// present.
#pragma once

#include "app/catalogue/records/hdri_material_json.h"
#include "app/catalogue/records/object_vexa.h"
#include "app/catalogue/records/objects_from_json.h"

namespace app {

// A new list of the records that the condition holds for.
template <class List, class Record, class Condition>
std::shared_ptr<List> SelectRecords(const std::shared_ptr<List>& all,
                                    std::vector<std::shared_ptr<Record>> List::*records,
                                    Condition condition) {
    auto selected = std::make_shared<List>();
    for (const auto& one : (*all).*records) {
        if (condition(*one)) ((*selected).*records).push_back(one);
    }
    return selected;
}

// Both may be the same list. Filtering gives the current one a new list and never changes the other.
struct CatalogueLists {
    using Objects = std::shared_ptr<ObjectsFromJSon>;
    using Materials = std::shared_ptr<MaterialsFromJSon>;
    using Skies = std::shared_ptr<HdriMaterialsFromJSon>;
    using Boxes = std::shared_ptr<VexaAssetList>;

    Objects allObjectsData = std::make_shared<ObjectsFromJSon>(),
            currentObjectData = allObjectsData;  // furniture
    Objects allConstructiveElementsData = std::make_shared<ObjectsFromJSon>(),
            currentConstructiveElementsData = allConstructiveElementsData;
    Boxes allVexaObjectsList = std::make_shared<VexaAssetList>(), currentVexaObjectsList = allVexaObjectsList;

    // All materials of rooms, then the same by what they are for; some are for more than one thing.
    Materials allConstructiveMaterialsData = std::make_shared<MaterialsFromJSon>();
    Materials allFloorData = std::make_shared<MaterialsFromJSon>(), currentFloorData = allFloorData;
    Materials allWallData = std::make_shared<MaterialsFromJSon>(), currentWallData = allWallData;
    Materials allWallBaseboardData = std::make_shared<MaterialsFromJSon>(),
              currentWallBaseboardData = allWallBaseboardData;
    Materials allPaintMaterialsData = std::make_shared<MaterialsFromJSon>();

    Skies allHdriMaterialsData = std::make_shared<HdriMaterialsFromJSon>(),
          currentHdriMaterialsData = allHdriMaterialsData;
};

}  // namespace app
