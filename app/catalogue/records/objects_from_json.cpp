/*
 * Groups products by model id and ties together those groups that have both a main variant and
 * others. Places are gathered in list order, which decides who becomes main when the server
 * flagged none.
 */
#include "app/catalogue/records/objects_from_json.h"

namespace app {

void ObjectsFromJSon::GenerateObjectJsonVariants() {
    // The keys are views into the records' own model ids, which must not change while the map is
    // in use.
    std::unordered_map<std::string_view, std::vector<size_t>> models;
    models.reserve(objects.size());
    for (size_t i = 0; i < objects.size(); ++i) {
        const std::string_view model = objects[i]->low.model3D_id;
        // Records without a model have nothing in common.
        if (model.empty()) {
            objects[i]->low.mainVariant = true;
        } else {
            models[model].push_back(i);
        }
    }
    for (const auto& [model, places] : models) LinkVariants(places);
}

void ObjectsFromJSon::LinkVariants(const std::vector<size_t>& places) {
    if (places.size() == 1) {
        objects[places.front()]->low.mainVariant = true;
        return;
    }
    std::vector<ObjectJson*> mains, others;
    mains.reserve(places.size());
    others.reserve(places.size());
    for (const size_t place : places) {
        ObjectJson* one = objects[place].get();
        (one->low.mainVariant ? mains : others).push_back(one);
    }
    if (mains.empty()) {
        mains.push_back(others.front());
        others.erase(others.begin());
        mains.front()->low.mainVariant = true;
    }
    // Where every record of the model is flagged as main, none is linked to another.
    if (others.empty()) return;

    const auto model = std::make_shared<ObjectJsonList>();
    model->reserve(places.size());
    // The list must take the original pointers before the loop below replaces them; holding the
    // new ones, it would own itself and never be freed.
    for (const size_t place : places) model->push_back(objects[place]);
    for (const size_t place : places) {
        objects[place] = std::shared_ptr<ObjectJson>(model, objects[place].get());
        objects[place]->model = model;
        objects[place]->variants = mains;
    }
    // The loop gave a single main a list with only itself in it, which the others now replace.
    if (mains.size() == 1) mains.front()->variants = others;
}

}  // namespace app
