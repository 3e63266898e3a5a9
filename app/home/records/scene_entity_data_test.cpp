/*
 * Checks that project records survive being stored, both as an object graph and as JSON, and that
 * material and moulding records give the right material id. The round trips start from MakeHome,
 * whose small home mixes derived classes, null members and a shared corner. Reopen writes and
 * reads a graph in memory. The JSON test sends its result through the graph as well, so a home
 * read from one format must also fit the other.
 */
#include "app/home/records/scene_entity_data.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include "engine/graphics/material.h"
#include "engine/io/object_graph.h"
#include "engine/io/record_json.h"
#include "headless/application.h"

namespace app {
namespace {

using engine::Color;
using engine::Shared;
using engine::Vector3;

class ProjectRecordsTest : public testing::Test {
protected:
    // Made anew for each test, since gtest builds a fresh fixture every time, and alive until that
    // test ends.
    headless::Application application;
};

template <class Record>
std::shared_ptr<Record> Reopen(const std::shared_ptr<Record>& record) {
    auto read = engine::ReadGraph<Record>(engine::WriteGraph(record));
    // Reports a failed read but doesn't stop the test, so a caller that needs the result should
    // assert on it before using it.
    EXPECT_TRUE(read) << read.error;
    return read.value;
}

// Two walls that meet in one corner, with every kind of object on and beside them.
std::shared_ptr<SceneEntityData> MakeHome() {
    // One record for both walls, so that a test can tell a shared corner from two equal ones.
    const auto corner = VertData::Make({4, 0.215f, 0});
    auto first = WallData::Make(), second = WallData::Make();
    first->SaveVerticesData(VertData::Make({0, 0.215f, 0}), corner);
    second->SaveVerticesData(corner, VertData::Make({4, 0.215f, -3}));
    first->moldingEntityData()->frontFaceBaseboard = MoldingData::Make(MoldingsId::baseboardCurve, false);
    second->wallType = WallType::Exterior;

    auto door = Data::New<wallDataObject>();
    door->newDimensions = {900, 2100, 100};
    auto shelf = Data::New<VexaWallDataObject>();
    shelf->vexaData = std::make_shared<ObjectVexa>();
    shelf->vexaData->info.dimensions = {1.2f, 0.8f, 0.5f};
    shelf->shapeData = std::make_shared<CubeWallData>();
    // The tests rely on this order: the plain door at 0, the box at 1. Both are held by pointers
    // to the base class.
    first->inWallObjects = {door, shelf};
    auto lamp = Data::New<LightWallObject3dData>();
    lamp->lightData = std::make_shared<LightData>();
    // None of the presets 0 to 2, so it also shows that the number is stored just as it is.
    lamp->lightData->lightTemp = 2700;
    // The second lamp keeps its lightData null, to check that a missing record is read back as
    // missing.
    first->inWallLightObjects = {lamp, Data::New<LightWallObject3dData>()};

    auto room = LocationData::Make({first, second}, CeilingData::Make(), FloorData::Make());
    auto sofa = Data::New<Object3dData>();
    sofa->rotation = {0, 1, 0, 0};
    room->SetObject3dData(sofa);
    // Goes through the same setter as the sofa but belongs in LightObjectData: the first test
    // expects one object in each list.
    room->SetObject3dData(Data::New<LightObject3dData>());
    // Null must add nothing, so VexaObject3dData is expected to be empty after reading.
    room->SetCubeObjectData(nullptr);
    room->LocationType = LocationType::Exterior;

    auto home = SceneEntityData::Make();
    home->locationData = {room};
    home->object3dDataDetached = {Data::New<LightObject3dData>()};
    home->directionalLightData->sliderRotation = {40, 200};
    return home;
}

TEST_F(ProjectRecordsTest, AFileGivesBackTheScene) {
    const auto home = MakeHome();
    const auto read = Reopen(home);
    ASSERT_TRUE(read);
    EXPECT_EQ(read->id, home->id);
    EXPECT_EQ(read->directionalLightData->sliderRotation.radialSliderValue, 200);
    // The list holds pointers to Object3dData, so this cast succeeds only if the object's own
    // class was stored with it.
    EXPECT_TRUE(std::dynamic_pointer_cast<LightObject3dData>(read->object3dDataDetached.at(0)));

    const LocationData& room = *read->locationData.at(0);
    EXPECT_EQ(room.LocationType, LocationType::Exterior);
    EXPECT_EQ(room.Object3dData.size(), 1u);
    EXPECT_EQ(room.LightObjectData.size(), 1u);
    EXPECT_TRUE(room.VexaObject3dData.empty());
    EXPECT_EQ(room.Object3dData[0]->rotation, (engine::Quaternion{0, 1, 0, 0}));

    const WallData &first = *room.WallData.at(0), &second = *room.WallData.at(1);
    // Compares pointers. Had the corner been stored twice, the positions would be equal and this
    // would still fail.
    EXPECT_EQ(first.verticesData->finalVertex, second.verticesData->initialVertex) << "the corner is shared";
    EXPECT_FLOAT_EQ(first.GetWallLenght(), 4);
    EXPECT_EQ(first._moldingEntityData->frontFaceBaseboard->moldingId, MoldingsId::baseboardCurve);
    EXPECT_EQ(first._moldingEntityData->backFaceBaseboard, nullptr);
    EXPECT_EQ(second.wallType, WallType::Exterior);
    EXPECT_EQ(first.inWallObjects.at(0)->newDimensions, (Vector3{900, 2100, 100}));
    const auto shelf = std::dynamic_pointer_cast<VexaWallDataObject>(first.inWallObjects.at(1));
    ASSERT_TRUE(shelf);
    EXPECT_EQ(shelf->vexaData->info.dimensions, (Vector3{1.2f, 0.8f, 0.5f}));
    // CubeWallData adds no fields to ShapeData, so nothing but the stored class can tell the two
    // apart.
    EXPECT_TRUE(std::dynamic_pointer_cast<CubeWallData>(shelf->shapeData));
    EXPECT_EQ(first.inWallLightObjects.at(0)->lightData->lightTemp, 2700);
    EXPECT_EQ(first.inWallLightObjects.at(1)->lightData, nullptr);
}

// As the copy that saves itself keeps it.
TEST_F(ProjectRecordsTest, JsonHoldsWhatIsPublicAndGivesBackBoxes) {
    const std::string json = engine::WriteJson(MakeHome());
    // WallData describes _moldingEntityData for the graph only and offers the same member to JSON
    // as moldingEntityData. That name has no underscore in front, so it doesn't match here.
    for (const char* hidden : {"_defaultMaterialId", "_moldingEntityData"}) {
        EXPECT_THAT(json, testing::Not(testing::HasSubstr(hidden)));
    }
    const auto home = engine::ReadJson<std::shared_ptr<SceneEntityData>>(json);
    ASSERT_TRUE(home) << home.error;
    const WallData& wall = *home.value->locationData.at(0)->WallData.at(0);
    const MoldingData& baseboard = *wall._moldingEntityData->frontFaceBaseboard;
    EXPECT_EQ(baseboard.moldingId, MoldingsId::baseboardCurve);
    EXPECT_EQ(baseboard._defaultMaterials, nullptr);
    // The door has no "vexaType" key and is read as the base class. The shelf below is recognised
    // although MakeHome never sets its vexaType, because the presence of the key is what counts.
    EXPECT_FALSE(std::dynamic_pointer_cast<VexaWallDataObject>(wall.inWallObjects.at(0)));
    const auto shelf = std::dynamic_pointer_cast<VexaWallDataObject>(wall.inWallObjects.at(1));
    ASSERT_TRUE(shelf);
    EXPECT_EQ(shelf->vexaData->info.dimensions, (Vector3{1.2f, 0.8f, 0.5f}));
    EXPECT_EQ(wall.inWallLightObjects.at(0)->lightData->lightTemp, 2700);
    // What was read can become a project file.
    EXPECT_EQ(engine::WriteJson(Reopen(home.value)), engine::WriteJson(home.value));
}

// The order and the names that other programs read.
TEST_F(ProjectRecordsTest, MembersAreStoredOwnOnesFirst) {
    const auto names = [](const engine::RecordClass& record) {
        std::vector<std::string> list;
        for (const auto& field : record.AllFields()) list.emplace_back(field.name);
        return list;
    };
    // Runs from the most derived class down to Data: the lamp's own field, the four of
    // Object3dData, then id. A field that is moved or renamed in the description changes this
    // list.
    EXPECT_THAT(names(engine::RecordClass::Of<LightObject3dData>()),
                testing::ElementsAre("lightData", "assetId", "position", "rotation", "newDimensions", "id"));
    EXPECT_THAT(names(engine::RecordClass::Of<LocationData>()),
                testing::ElementsAre("WallData", "CeilingData", "FloorData", "Object3dData",
                                     "LightObjectData", "VexaObject3dData", "LocationType", "id"));
    EXPECT_STREQ(engine::RecordClass::Of<DefaultMaterials>().Name(),
                 "Serialization.ZelmoraSettings.DefaultMaterials");
}

TEST_F(ProjectRecordsTest, ARecordKeepsTheMaterialAndItsPaint) {
    const auto data = MaterialData::Make("oak");
    auto oak = Shared<engine::Material>::Make();
    oak->name = "oak";
    oak->SetColor(Color{1, 0, 0, 1});
    oak->SetNumber(0.25f, "_Glossiness");
    data->SetData(*oak);
    EXPECT_EQ(data->materialId, "") << "the surface's default material has no id of its own";

    auto painted = Shared<engine::Material>::Make();
    // Has a picture beforehand, so the last check shows that applying paint without one takes it
    // away.
    painted->SetTexture(Shared<engine::Texture>::Make(2, 2));
    // Reopened first, so colour and number must also pass through the stored form before they
    // reach the other material.
    Reopen(data)->ApplyPaintOptionsToMaterial(*painted);
    EXPECT_EQ(painted->GetColor(), (Color{1, 0, 0, 1}));
    EXPECT_EQ(painted->GetNumber("_Glossiness"), 0.25f);
    EXPECT_FALSE(painted->GetTexture()) << "paint without a picture";

    // The suffix must not get into the id. Unlike "oak", the name that remains isn't the default
    // one, so this time an id is stored.
    oak->name = "pine (Instance)";
    data->SetData(*oak);
    EXPECT_EQ(data->materialId, "pine");

    // What a new record doesn't say stays as the material has it.
    MaterialData::Make()->ApplyPaintOptionsToMaterial(*oak);
    EXPECT_EQ(oak->GetColor(), (Color{1, 0, 0, 1}));
    EXPECT_EQ(oak->GetNumber("_Glossiness"), 0.25f);
}

TEST_F(ProjectRecordsTest, AMouldingOfTheDefaultMaterialNoLongerFollowsTheFloor) {
    auto white = Shared<engine::Material>::Make();
    white->name = "white";
    MoldingData baseboard;
    baseboard.material = MaterialData::Make("white");
    // Differs from the id in the material record, to show that the record is asked before this
    // older field.
    baseboard.idMaterial = "oak";  // the floor's
    EXPECT_EQ(baseboard.GetMaterialId(), "white");
    baseboard.SetMaterial(*white);
    // Neither "white" nor the older "oak" may come back once the default material has been set.
    EXPECT_EQ(baseboard.GetMaterialId(), "") << "which stands for the default one";
}

TEST_F(ProjectRecordsTest, AMouldingsCloneIsItsOwn) {
    const auto original = MoldingData::Make(MoldingsId::baseboardBisel, true);
    const auto clone = original->DeepClone();
    // Changes records nested inside the clone: a copy that shared these pointers would change the
    // original too.
    clone->material->materialId = "oak";
    clone->_defaultMaterials->wallMaterialId = "white";
    EXPECT_NE(original->material->materialId, "oak");
    EXPECT_NE(original->_defaultMaterials->wallMaterialId, "white");
    EXPECT_EQ(original->_defaultMaterials->sectionName, "Serialization.ZelmoraSettings.DefaultMaterials");

    // Has no material record, so the id has to come from idMaterial.
    MoldingData old;  // as files from before the material records give it
    old.idMaterial = "beech";
    EXPECT_EQ(old.GetMaterialId(), "beech");
}

}  // namespace
}  // namespace app
