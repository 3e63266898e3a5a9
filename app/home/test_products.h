// A home, and a catalogue with products to put into it.
#pragma once

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "app/catalogue/test_catalogue.h"
#include "app/home/objects/object_3d_entity_builder.h"
#include "app/home/objects/wall_object_3d_entity_builder.h"
#include "app/home/rooms/test_rooms.h"

namespace app::test {

// Products and materials take different ways: a product goes straight into the catalogue's list, a
// material is left with the server under its id. Every product uses the one model file, so tests
// differ only in ids, types and materials.
class ProductsTest : public testing::Test {
protected:
    ProductsTest() {
        // A metre wide, two high and half a metre deep, standing on its origin; its second part is the top.
        const std::string file =
            "v -.5 0 -.25\nv .5 0 -.25\nv .5 0 .25\nv -.5 0 .25\nv -.5 2 -.25\nv .5 2 -.25\nv .5 2 .25\nv "
            "-.5 2 .25\n"
            "usemtl body\nf 1 2 3 4\nf 1 5 6 2\nf 2 6 7 3\nf 3 7 8 4\nf 4 8 5 1\nusemtl top\nf 8 7 6 5\n";
        model = {file.begin(), file.end()};
        server.files["model"] = model;
    }

    std::shared_ptr<ObjectJson> AddProduct(const std::string& id,
                                           const std::vector<engine::OptionalText>& subType,
                                           const std::vector<engine::OptionalText>& materials = {}) {
        auto product = std::make_shared<ObjectJson>();
        product->_id = id;
        product->filters.subType = subType;
        product->low.model3D_id = "model";
        product->low.materials_ids = materials;
        // In millimetres, and equal to the model's 2 by 1 by 0.5 m, so the stated size and the
        // mesh agree.
        product->info.dimensions = {.height = 2000, .length = 1000, .width = 500};
        // Ids aren't compared: adding one twice gives two entries, whereas a second material with
        // the same id replaces the first.
        DataProvider::Instance().allObjectsData->objects.push_back(product);
        return product;
    }
    std::shared_ptr<MaterialJson> AddMaterial(const std::string& id,
                                              const std::vector<engine::OptionalText>& subType = {}) {
        auto material = std::make_shared<MaterialJson>();
        material->_id = id;
        material->low = MaterialLow();
        material->filters.subType = subType;
        server.materials[id] = material;
        return material;
    }
    static Object3dEntity& Place(const std::shared_ptr<ObjectJson>& product, engine::Vector3 position = {}) {
        return Object3dEntityBuilder().InstantiateAsset3dEntity(product, position, {});
    }
    // False also while the object has no renderer yet.
    static bool IsShown(const ObjectEntity& object) {
        return object.m_meshRenderer && object.m_meshRenderer->IsEnabled();
    }

    // Must stay above `server`, which refers into it: members are initialised in the order of
    // their declaration.
    Home home;
    TestServer& server = home.server;
    engine::Bytes model;
};

}  // namespace app::test
