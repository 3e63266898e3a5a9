/*
 * Checks placed products and boxes from loading to storing and opening again. Answers named in
 * server.held wait until a test releases them, which lets it choose the order of arrival and look
 * at the object in between. Records are taken from a living entity and given to the builders, and
 * the new entity is compared with the first.
 */
#include "app/home/objects/light_controller.h"
#include "app/home/objects/object_vexa_3d_entity_builder.h"
#include "app/home/records/object_data.h"
#include "app/home/render_nodes/render_object_node.h"
#include "app/home/scene_events.h"
#include "app/home/test_products.h"
#include "engine/graphics/light.h"
#include "engine/object/scene.h"

namespace app::test {
namespace {

using engine::Quaternion;
using engine::Vector3;
using testing::ElementsAre;

class ObjectEntityTest : public ProductsTest {
protected:
    // Null if the entity's record is of another type than the one asked for.
    template <class Record>
    static std::shared_ptr<Record> Stored(Entity& entity) {
        return std::dynamic_pointer_cast<Record>(entity.GetData(true));
    }
};

TEST_F(ObjectEntityTest, ShowsTheModelWhenEverythingIsThere) {
    // The model comes last, first and in the middle.
    const std::vector<std::string> orders[] = {
        {"steel", "wood", "shape"}, {"shape", "steel", "wood"}, {"wood", "shape", "steel"}};
    std::string number = "1";
    for (auto order : orders) {
        // The number is added to the name in the round's own copy of the order, and that name is
        // held. New names in each round keep it from leaning on what an earlier one loaded.
        for (std::string& one : order) server.held.insert(one += number);
        server.files["shape" + number] = model;
        AddMaterial("wood" + number);
        AddMaterial("steel" + number);
        const auto product = AddProduct(number, {"objeto"}, {"wood" + number, "steel" + number});
        product->low.model3D_id = "shape" + number;

        Object3dEntity& object = Place(product);
        int told = 0;
        object.ObjectIsReady.Add(&object, [&](ObjectEntity&) { ++told; });
        // The product is 1 by 2 by 0.5 m. Until the model comes, GetBounds gives a cube of its
        // longest side, while the box in its place has the true measures.
        EXPECT_EQ(object.GetBounds().Size(), Vector3::One() * 2) << "as long as its longest side";
        EXPECT_EQ(object.GetRendererBounds().Size(), (Vector3{1, 2, 0.5f}));
        for (const std::string& one : order) {
            EXPECT_FALSE(IsShown(object)) << "before " << one;
            server.Release(one);
        }
        EXPECT_TRUE(IsShown(object));
        // With the model last, the event comes once for the complete materials and once more for
        // the model. In the other orders a material completes the set, and it comes once.
        EXPECT_EQ(told, order.back() == "shape" + number ? 2 : 1);
        // The slots follow the product's list: in the first round steel arrives before wood and
        // still belongs to part 1.
        EXPECT_EQ(object.m_meshRenderer->SharedMaterial(0)->name, "wood" + number);
        EXPECT_EQ(object.m_meshRenderer->SharedMaterial(1)->name, "steel" + number);
        EXPECT_EQ(object.GetBounds().Size(), (Vector3{1, 2, 0.5f}));
        ++number[0];
    }
}

TEST_F(ObjectEntityTest, IgnoresWhatWasAskedForAnotherVariant) {
    for (const std::string id : {"oak", "pine", "glass", "cloth", "steel"}) AddMaterial(id);
    server.held = {"oak", "pine", "glass", "cloth"};
    const auto first = AddProduct("first", {"objeto"}, {"oak", "pine", "glass"});
    Object3dEntity& chair = Place(first);
    chair.UpdateObject(AddProduct("second", {"objeto"}, {"cloth"}));
    // The second variant has one slot, so a late "glass" with index 2 would even write outside the
    // list. None of the three may count as the awaited cloth.
    for (const std::string late : {"glass", "oak", "pine"}) server.Release(late);
    EXPECT_FALSE(IsShown(chair));
    server.Release("cloth");
    EXPECT_TRUE(IsShown(chair));
    ASSERT_EQ(chair.m_meshRenderer->SharedMaterials().size(), 1u);
    EXPECT_EQ(chair.m_meshRenderer->SharedMaterial()->name, "cloth");
    EXPECT_EQ(chair.GetId(), "second");

    // No server answer is needed here: an empty list of materials is ready at once, and the mesh
    // is there from before.
    chair.UpdateObject(AddProduct("bare", {"objeto"}));
    EXPECT_TRUE(IsShown(chair)) << "needs no material";
}

TEST_F(ObjectEntityTest, WhatArrivesAfterItsRemovalLeavesNoTrace) {
    AddMaterial("oak");
    server.held = {"model", "oak"};
    const auto product = AddProduct("chair", {"objeto"}, {"oak"});
    // Removed with both requests under way, so its mesh callback has to find its reference empty.
    Place(product).DestroyMe();
    Object3dEntity& parked = Place(product);
    parked.HideMe();
    server.Release("oak");
    server.Release("model");
    home.application.Frames(2);
    // The parked chair has its model by now but is inactive, so a collider found here would come
    // from the removed one.
    EXPECT_EQ(engine::Scene::FindAll<engine::MeshCollider>().size(), 0u);
    parked.ShowMe();
    EXPECT_TRUE(IsShown(parked)) << "it went on loading";
    // Longer than the three seconds of the fade, after which the box is switched off and only the
    // model's renderer is left to count.
    home.application.Seconds(4);
    EXPECT_EQ(parked.Owner().GetAllBelow<engine::MeshRenderer>().size(), 1u)
        << "the box in its place is gone";
}

TEST_F(ObjectEntityTest, BelongsToTheRoomUnderIt) {
    Location& room = home.Rectangle(0, 0, 4, 3);
    const auto product = AddProduct("chair", {"objeto"});
    Object3dEntity &inside = Place(product, {2, 0, 1}), &outside = Place(product, {-5, 0, 1});
    const auto inRoom = [&] { return room._sceneLocationNode->Objects3D().ToList(); };
    EXPECT_THAT(inRoom(), ElementsAre(&inside));
    EXPECT_EQ(home.Scene().GetAllFloorAssetsWithoutLocation().Count(), 1);
    outside.Pose().SetPosition({1, 0, 1});
    // The floor is looked for again from the new position, which moves the node from the scene's
    // own list to the room.
    outside.RelocateNode();
    EXPECT_THAT(inRoom(), ElementsAre(&inside, &outside));
    // Changing rooms concerns the tree alone and must leave the object where it was put.
    EXPECT_EQ(outside.Pose().Position(), (Vector3{1, 0, 1}));
    EXPECT_EQ(home.Scene().GetAllFloorAssetsWithoutLocation().Count(), 0);
}

TEST_F(ObjectEntityTest, TellsTheCartWhatComesAndGoes) {
    std::string log;
    engine::Object listener;
    SceneEvents::OnAssetInstanced.Add(&listener,
                                      [&](const ObjectJsonList& one) { log += " +" + one[0]->_id; });
    SceneEvents::OnAssetDeleted.Add(&listener, [&](engine::Ref<Entity> one) { log += " -" + one->GetId(); });
    Object3dEntity& chair = Place(AddProduct("chair", {"objeto"}));
    chair.HideMe();
    chair.ShowMe();
    chair.DestroyMe();
    // Placing the chair through the test's helper logs nothing. Hiding counts as going and showing
    // as coming, so the cart follows an object that is only parked.
    EXPECT_EQ(log, " -chair +chair -chair");
}

TEST_F(ObjectEntityTest, StandsWhereItStoodWhenItIsOpenedAgain) {
    // Both have "techo" among their sub types, but only the first one counts, with or without a
    // capital. So "objeto" stays where it is put and "Techo" hangs.
    for (const std::string kind : {"objeto", "Techo"}) {
        const auto product = AddProduct(kind, {kind, "techo"});
        server.held = {"model"};
        Object3dEntity& object = Place(product, {1, 3, 2});
        EXPECT_EQ(Stored<Object3dData>(object)->position, (Vector3{1, 3, 2})) << "before the model is there";
        server.Release("model");
        const Vector3 place = object.Pose().Position();
        // The model is 2 m high, so the hanging one goes from 3 down to 1 when it arrives.
        EXPECT_EQ(place, (Vector3{1, kind == "Techo" ? 1.0f : 3.0f, 2}));
        object.Pose().SetRotation(Quaternion::Euler(0, 30, 0));

        const auto record = Stored<Object3dData>(object);
        // Storing twice must give the same id, or one object would look like two.
        EXPECT_EQ(record->id, Stored<Object3dData>(object)->id);
        const Object3dEntity* again = Object3dEntityBuilder().InstantiateObject3dFromData(record);
        ASSERT_TRUE(again);
        // The record holds height 3, from which the new object comes down to 1 again. Had 1 been
        // stored, it would end at -1.
        EXPECT_EQ(again->Pose().Position(), place);
        EXPECT_EQ(again->Pose().Rotation(), object.Pose().Rotation());
    }
    const auto unknown = Data::New<Object3dData>();
    unknown->assetId = "no longer sold";
    EXPECT_FALSE(Object3dEntityBuilder().InstantiateObject3dFromData(unknown));
}

TEST_F(ObjectEntityTest, ALampShinesFromItsBulbAsItWasStored) {
    AddMaterial("oak");
    AddMaterial("bulb", {"Luz Puntual"});
    server.held = {"model"};
    const auto product = AddProduct("lamp", {"objeto", "lamparas de iluminacion"}, {"oak", "bulb"});
    engine::Object lights;
    std::vector<Vector3> places;
    // Takes the part of the listener that makes the lights. The controller must be below the model
    // when this returns, because the lamp looks for it straight away.
    ObjectEntity::InstanceLights.Add(&lights,
                                     [&](engine::SceneObject& model, Vector3 place, const LightData* stored) {
                                         places.push_back(place);
                                         engine::SceneObject& lamp = engine::Scene::Create("Light", &model);
                                         lamp.Add<engine::Light>();
                                         auto& light = lamp.Add<LightController>();
                                         if (stored) light.SetLightData(*stored);
                                     });
    const auto record = Data::New<LightObject3dData>();
    record->assetId = "lamp";
    record->lightData = std::make_shared<LightData>(LightData{.type = 2, .range = 5, .intensity = 3});
    Object3dEntity& lamp = *Object3dEntityBuilder().InstantiateObject3dFromData(record);
    // There is no LightController yet, so this value comes from the stored data itself.
    EXPECT_EQ(Stored<LightObject3dData>(lamp)->lightData->intensity, 3) << "before the lamp has its light";
    server.Release("model");
    // Only the second material is a bulb, so the one request is for the middle of part 1, given
    // within the model.
    EXPECT_THAT(places, ElementsAre(Vector3{0, 2, 0}));
    EXPECT_EQ(Stored<LightObject3dData>(lamp)->lightData->intensity, 3);
    EXPECT_FALSE(Stored<LightObject3dData>(lamp)->lightData->turnStatus);

    // A lamp that has its light keeps it when the variant changes and asks for no other. The chair
    // has a bulb material too, but no sub type makes it a lamp. So the count stays at one.
    lamp.UpdateObject(AddProduct("other lamp", {"iluminacion"}, {"bulb"}));
    Place(AddProduct("chair", {"objeto"}, {"oak", "bulb"}));
    EXPECT_EQ(places.size(), 1u);

    Object3dEntity& two = Place(AddProduct("two bulbs", {"iluminacion"}, {"bulb", "bulb"}), {3, 0, 0});
    const auto both = two.Owner().GetAllBelow<engine::Light>();
    ASSERT_EQ(both.size(), 2u);
    // Only the first bulb raises the event, with the middle of part 0. The second joins the same
    // controller, and its light stands at x = 3 because the lamp does.
    EXPECT_EQ(places.back(), (Vector3{0, 1, 0}));
    EXPECT_EQ(both[1]->Pose().Position(), (Vector3{3, 2, 0}));
    // One controller drives both lights, so a change of strength or a switch must reach each of
    // them.
    two.Owner().GetBelow<LightController>()->SetLightIntensity(2);
    EXPECT_EQ(both[1]->Intensity(), both[0]->Intensity());
    two.Owner().GetBelow<LightController>()->TurnLight(false);
    EXPECT_FALSE(both[0]->IsEnabled() || both[1]->IsEnabled());
}

// --- Boxes of the user's own size ---

TEST_F(ObjectEntityTest, BoxesStandOnFloorsAndHangFromCeilings) {
    Location& room = home.Rectangle(0, 0, 4, 5);
    VexaCubeEntity& box =
        GenerateCubeAction{.dimensions = {1, 0.5f, 0.4f}, .startPosition = {2, 0, 3}}.GenerateShape();
    // The start position is the middle of the base: 1 m around x = 2 gives 1.5 to 2.5, and 0.4 m
    // around z = 3 gives 2.8 to 3.2.
    EXPECT_EQ(box.GetRendererBounds().min, (Vector3{1.5f, 0, 2.8f}));
    EXPECT_EQ(box.GetRendererBounds().max, (Vector3{2.5f, 0.5f, 3.2f}));
    EXPECT_FLOAT_EQ(box.GetLength(), 0.4f);
    VexaCubeEntity& shelf =
        GenerateCubeAction{.dimensions = {1, 0.4f, 1}, .startPosition = {1, 0, 1}, .isCeilingCube = true}
            .GenerateShape();
    // The origin is at the foot of the box, so with its 0.4 m the top is at 3.15.
    EXPECT_FLOAT_EQ(shelf.Pose().Position().y, 2.75f);
    EXPECT_EQ(room._sceneLocationNode->GetOnlyVexaFloorObjects().Count(), 2);
    const auto rendered = box.GetRenderAssetData();
    ASSERT_EQ(rendered->children.size(), 1u);
    EXPECT_EQ(dynamic_cast<RenderGeometryNode&>(*rendered->children[0]).material->materialId,
              "CM_WALL_DEFAULT");

    for (VexaCubeEntity* one : {&box, &shelf}) {
        one->Pose().SetRotation(Quaternion::Euler(0, 90, 0));
        const auto record = Stored<ObjectVexaData>(*one);
        EXPECT_THAT(record->id, testing::StartsWith("Scalable_Cube_v_"));
        // The measures are stored along the box's own axes, x, y and z, so the quarter turn must
        // not swap width and length.
        EXPECT_EQ(record->shapeData->dimensions,
                  (Vector3{one->GetWidth(), one->GetHeight(), one->GetLength()}));
        VexaCubeEntity* again = ObjectVexa3dEntityBuilder().InstantiateFromData(record);
        ASSERT_TRUE(again);
        EXPECT_EQ(again->Owner().name, record->id);
        EXPECT_EQ(again->GetRendererBounds().min, one->GetRendererBounds().min);
        EXPECT_EQ(again->GetRendererBounds().max, one->GetRendererBounds().max);
    }
    // The two new boxes join the first two in the room; those at the ceiling count as well.
    EXPECT_EQ(room._sceneLocationNode->GetOnlyVexaFloorObjects().Count(), 4);
}

}  // namespace
}  // namespace app::test
