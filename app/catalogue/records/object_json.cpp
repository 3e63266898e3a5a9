/*
 * Works out what a product shows: its texts, its sizes and the other records of its model. Sizes
 * are settled side by side, the user's own first for scalable pieces, then the bounding box, then
 * the plain dimensions. Variants are kept as bare pointers and leave only as shared ones that own
 * the whole model.
 */
#include "app/catalogue/records/object_json.h"

#include <algorithm>

#include "app/catalogue/category_words.h"

namespace app {

// An empty translation counts as missing here, unlike in the description, where only an absent one
// gives way to Spanish.
std::string ObjectJson::GetNameLanguage() const {
    const engine::OptionalText translated = InUserLanguage(nameLanguage);
    return translated.empty() ? name : translated;
}

std::string ObjectJson::GetDescriptionLanguage() const {
    return InUserLanguage(info.descriptionLanguage, info.description);
}

float ObjectJson::Size(float Dimensions::*side) const {
    return info.BBdimensions.*side != 0 ? info.BBdimensions.*side : info.dimensions.*side;
}

bool ObjectJson::IsScalable() const {
    return std::any_of(filters.subType.begin(), filters.subType.end(), [](const std::string& word) {
        return word.find("Ventana escalable") != std::string::npos ||
               word.find("Puerta escalable") != std::string::npos;
    });
}

bool ObjectJson::IsForSale() const {
    return !AnyContainsText(filters.subType, PROPS) && !IsConstructive();
}

// Each side falls back by itself: with only a new width set, height and length still come from
// Size.
float ObjectJson::NewSize(float Dimensions::*side) const {
    return IsScalable() && info.newDimensions.*side != 0 ? info.newDimensions.*side : Size(side);
}

float ObjectJson::GetHeight() const {
    return Size(&Dimensions::height);
}
float ObjectJson::GetLength() const {
    return Size(&Dimensions::length);
}
float ObjectJson::GetWidth() const {
    return Size(&Dimensions::width);
}
float ObjectJson::GetNewHeight() const {
    return NewSize(&Dimensions::height);
}
float ObjectJson::GetNewLength() const {
    return NewSize(&Dimensions::length);
}
float ObjectJson::GetNewWidth() const {
    return NewSize(&Dimensions::width);
}

std::vector<engine::Vector3> ObjectJson::GetSnapPoints() const {
    std::vector<engine::Vector3> points;
    for (const SnapPoint& point : snapPoints) points.push_back({point.x, point.y, point.z});
    return points;
}

// Only the first material enters the name; without materials it ends in "_v".
std::string ObjectJson::GetSceneName() const {
    return "Object3DEntity_" + low.model3D_id + "_v" +
           (low.materials_ids.empty() ? "" : low.materials_ids.front());
}

int ObjectJson::GetNumberOfAssetVariants() const {
    if (low.mainVariant || variants.empty()) return static_cast<int>(variants.size());
    // The main variant's list has this record in it but not the main itself, so its length is also
    // the number of others.
    return static_cast<int>(variants.front()->variants.size());
}

ObjectJsonList ObjectJson::GetAssetVariants() const {
    if (low.mainVariant || variants.empty()) return Share(variants);
    ObjectJson* main = variants.front();
    std::vector<ObjectJson*> others = main->variants;
    // Compares ids, not addresses, because a copy made by InSize must also leave out the record it
    // came from. For c among a, b, c with main a, the list b, c becomes b, then b, a.
    std::erase_if(others, [this](const ObjectJson* one) { return one->_id == _id; });
    others.push_back(main);
    return Share(others);
}

std::shared_ptr<ObjectJson> ObjectJson::InSize(const Dimensions& size) const {
    struct Own {
        ObjectJson record;
        std::shared_ptr<const ObjectJsonList> model;
    };
    // The copy's variants still point into the model, so it is kept together with a share in that
    // model, and the returned pointer holds both.
    const auto own = std::make_shared<Own>(Own{*this, model.lock()});
    own->record.info.newDimensions = size;
    return {own, &own->record};
}

ObjectJsonList ObjectJson::Share(const std::vector<ObjectJson*>& some) const {
    ObjectJsonList shared;
    for (ObjectJson* one : some) shared.emplace_back(model.lock(), one);
    // Each pointer leads to one record but owns the whole model list, so a single one keeps all
    // its siblings.
    return shared;
}

}  // namespace app
