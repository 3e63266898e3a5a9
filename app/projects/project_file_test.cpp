// Opening files: those of older versions, and damaged ones.
#include "app/projects/project_file.h"

#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <limits>

#include "app/home/records/scene_data.h"
#include "engine/io/object_graph.h"
#include "headless/application.h"

namespace app {
namespace {

using engine::Vector3;
using testing::ElementsAre;
using testing::IsEmpty;
using testing::SizeIs;

// Builds small projects by hand and sends them through a file, with Reopen, or straight through
// the cleaning of the walls, with Cleaned.
class ProjectFileTest : public testing::Test {
protected:
    // Lives as long as the test, since new ids need a current host for the date pattern.
    headless::Application application;

    // Writes and reads without a scene, so the tests see just what the file format and the checks
    // after reading do.
    static std::shared_ptr<SceneEntityData> Reopen(const std::shared_ptr<SceneEntityData>& project) {
        const auto read = ReadProjectFile(WriteProjectFile(project));
        EXPECT_TRUE(read) << read.error;
        return *read;
    }
    template <class Record>
    static std::vector<std::string> Ids(const std::vector<std::shared_ptr<Record>>& records) {
        std::vector<std::string> ids;
        for (const auto& record : records) ids.push_back(record->id);
        return ids;
    }
    static std::shared_ptr<WallData> Wall(Vector3 from, Vector3 to) {
        auto wall = WallData::Make();
        wall->SaveVerticesData(VertData::Make(from), VertData::Make(to));
        return wall;
    }
    // The project has one room, at index 0 of locationData, where the tests look for it.
    static std::shared_ptr<SceneEntityData> WithRoom(std::vector<std::shared_ptr<WallData>> walls) {
        auto project = SceneEntityData::Make();
        project->locationData = {
            LocationData::Make(std::move(walls), CeilingData::Make(), FloorData::Make())};
        return project;
    }
    using Corners = std::vector<std::pair<float, float>>;
    static std::vector<std::shared_ptr<WallData>> WallsAlong(const Corners& corners) {
        std::vector<std::shared_ptr<WallData>> walls;
        for (size_t i = 0; i < corners.size(); ++i) {
            const auto [x, z] = corners[i];
            // The remainder closes the outline: of four corners the last wall goes from corner 3
            // to corner (3 + 1) % 4 = 0.
            const auto [nextX, nextZ] = corners[(i + 1) % corners.size()];
            walls.push_back(Wall({x, 0, z}, {nextX, 0, nextZ}));
        }
        return walls;
    }
    static std::vector<std::shared_ptr<WallData>> Cleaned(const Corners& corners) {
        const auto project = WithRoom(WallsAlong(corners));
        project->CleanLocationData();
        return project->locationData[0]->WallData;
    }
};

TEST_F(ProjectFileTest, ShortWallsGoUnlessTheRoomNeedsThem) {
    const auto remaining = [](const Corners& corners) { return Cleaned(corners).size(); };
    // Six walls, of which the one from z = 2 to 2.1 is 0.1 long and goes.
    EXPECT_EQ(remaining({{0, 0}, {3, 0}, {3, 2}, {1, 2}, {1, 2.1f}, {0, 2.1f}}), 5u) << "a step in a wall";
    // Two corners are the same, so the wall between them has no length and goes. The two ends,
    // each 0.2 long, have to stay or the room would collapse.
    EXPECT_EQ(remaining({{0, 0}, {3, 0}, {3, 0.2f}, {3, 0.2f}, {0, 0.2f}}), 4u) << "a narrow room";
    // The end from z = 0 to 0.4 comes in two pieces of 0.2. One of them goes and the other takes
    // over its length.
    EXPECT_EQ(remaining({{0, 0}, {3, 0}, {3, 0.2f}, {3, 0.4f}, {0, 0.4f}}), 4u) << "halves of a wall";
    // The long side is divided at x = 1 into pieces of 1 and 2, which are not short. The ends of
    // 0.2 are needed, so all five stay.
    EXPECT_EQ(remaining({{0, 0}, {1, 0}, {3, 0}, {3, 0.2f}, {0, 0.2f}}), 5u) << "and one with a divided wall";
}

// A neighbour's corner has divided one of them 20 cm from its end.
TEST_F(ProjectFileTest, ARoomKeepsItsShapeWithoutAShortPieceOfAWall) {
    // Both are rooms of 4 by 3 with a fifth corner on the side x = 4. It leaves a piece of 0.2 at
    // one end in the first, and one of 0.15 at the other end in the second.
    for (Corners corners : {Corners{{0, 0}, {0, 3}, {4, 3}, {4, 0.2f}, {4, 0}},
                            Corners{{0, 0}, {0, 3}, {4, 3}, {4, 2.85f}, {4, 0}}}) {
        for (size_t i = 0; i < corners.size(); ++i) {
            // Turning the list by one each time brings the short piece to every position, also
            // first and last, where its neighbour is at the other end of the list.
            std::rotate(corners.begin(), corners.begin() + 1, corners.end());
            const auto walls = Cleaned(corners);
            ASSERT_EQ(walls.size(), 4u);
            for (size_t wall = 0; wall < walls.size(); ++wall) {
                const Vector3 end = walls[wall]->GetFinalVertex();
                // Each wall must end exactly where the next begins, and the last where the first
                // begins, or the outline would have a gap.
                EXPECT_EQ(end, walls[(wall + 1) % walls.size()]->GetInitialVertex());
                // The corner that goes must be the fifth one. If a real corner went instead, the
                // room would be slanted and an end would lie at z = 0.2 or 2.85.
                EXPECT_TRUE((end.x == 0 || end.x == 4) && (end.z == 0 || end.z == 3))
                    << end.x << " " << end.z;
            }
        }
    }
}

// Two rooms behind it end 15 cm apart, right behind the picture's middle.
TEST_F(ProjectFileTest, WhatHangsOnAShortPieceOfAWallStays) {
    // Wall 2 is the short one, from x = 2 to 2.15, and both objects hang at its middle.
    auto walls = WallsAlong({{0, 0}, {0, 3}, {2, 3}, {2.15f, 3}, {4, 3}, {4, 0}});
    const auto picture = Data::New<LightWallObject3dData>();
    const auto box = Data::New<VexaWallDataObject>();
    picture->position = box->position = {2.07f, 1.5f, 2.95f};
    walls[2]->inWallLightObjects = {picture};
    walls[2]->inWallObjects = {box};
    const auto project = WithRoom(std::move(walls));
    project->CleanLocationData();
    const auto& left = project->locationData[0]->WallData;
    ASSERT_THAT(left, SizeIs(5));
    // The wall before the short one has taken over what hung there. The matcher compares pointers,
    // so it must be the same record and not a copy.
    EXPECT_THAT(left[1]->inWallLightObjects, ElementsAre(picture));
    EXPECT_THAT(left[1]->inWallObjects, ElementsAre(box));
}

TEST_F(ProjectFileTest, ABoxStandsInItsPlaceOnce) {
    const auto onFloor = [](const char* id, Vector3 position, Vector3 size) {
        auto box = std::make_shared<ObjectVexaData>();
        box->id = id;
        box->position = position;
        box->rotation = {0, 0, 0, 1};
        box->shapeData = std::make_shared<CubeData>();
        box->shapeData->dimensions = size;
        return box;
    };
    const auto onWall = [](const char* id, Vector3 position, Vector3 size) {
        auto box = std::make_shared<VexaWallDataObject>();
        box->id = id;
        box->position = position;
        box->rotation = {0, 0, 0, 1};
        box->shapeData = std::make_shared<CubeWallData>();
        box->shapeData->dimensions = size;
        return box;
    };
    // Two doors with the same id, to show that the cleaning concerns boxes and leaves other wall
    // objects alone.
    auto door = std::make_shared<wallDataObject>(), sameDoor = std::make_shared<wallDataObject>();
    door->id = sameDoor->id = "door";

    const auto project = WithRoom({Wall({}, {4, 0, 0}), Wall({4, 0, 0}, {4, 0, 4}), Wall({4, 0, 4}, {})});
    LocationData& room = *project->locationData[0];
    // On the wall "b" has the place and size of the first "a" and goes. One "a" stays although the
    // other is at x = 3, so here the id alone is enough. "wider" has the same place but another
    // size and stays.
    room.WallData[0]->inWallObjects = {
        onWall("a", {1, 1, 0}, {1, 1, 1}), door,     onWall("b", {1, 1, 0}, {1, 1, 1}),
        onWall("a", {3, 1, 0}, {1, 1, 1}), sameDoor, onWall("wider", {1, 1, 0}, {2, 1, 1})};
    // On the floor "b" and "c" repeat the place and size of the first "a" and go. The second "a"
    // stands at x = 5 and stays in spite of its id, and "higher" differs in size.
    room.VexaObject3dData = {onFloor("a", {}, {1, 1, 1}), onFloor("b", {}, {1, 1, 1}),
                             onFloor("c", {}, {1, 1, 1}), onFloor("a", {5, 0, 0}, {1, 1, 1}),
                             onFloor("higher", {}, {1, 2, 1})};
    // Boxes outside the rooms are compared with each other as well, so one of the two stays.
    project->vexaCubeDataDetached = {onFloor("a", {}, {1, 1, 1}), onFloor("b", {}, {1, 1, 1})};

    const auto read = Reopen(project);
    EXPECT_THAT(Ids(read->locationData[0]->WallData[0]->inWallObjects),
                ElementsAre("a", "door", "door", "wider"));
    EXPECT_THAT(Ids(read->locationData[0]->VexaObject3dData), ElementsAre("a", "a", "higher"));
    EXPECT_THAT(Ids(read->vexaCubeDataDetached), ElementsAre("a"));
}

// --- Older versions ---

// Corners a, b, c, d around a room, its walls named by their corners and each listing the same lamp.
class OldProject {
public:
    std::shared_ptr<SceneData> data = std::make_shared<SceneData>();

    OldProject() {
        // In this order the corners go clockwise as seen from above, which is the direction that
        // the walls should have after opening.
        const std::pair<const char*, Vector3> corners[] = {
            {"a", {0, 0, 0}}, {"b", {0, 0, 3}}, {"c", {4, 0, 3}}, {"d", {4, 0, 0}}};
        for (const auto& [id, position] : corners) {
            data->m_vertexData.push_back(VertData::Make(position));
            data->m_vertexData.back()->id = id;
        }
        data->m_directionalLightData = std::make_shared<DirectionalLightData>();
        data->m_directionalLightData->lightMode = 3;
        data->m_asset3dData = {Data::New<Object3dData>()};
        data->m_light3dData = {Data::New<LightObject3dData>()};
    }
    void AddRoom(const std::vector<std::string>& walls) {
        auto room = Data::New<RoomData>();
        room->materialRefName = "oak";
        for (const std::string& ends : walls) {
            room->wallIdList.push_back(ends);
            // The name stays in the room's list but gets no wall, as if the wall had been lost
            // from the file.
            if (ends.size() != 2) continue;  // a wall that is missing
            auto wall = std::make_shared<WallData>();
            wall->id = ends;
            wall->idStartVertex = ends.substr(0, 1);
            wall->idEndVertex = ends.substr(1);
            // The front has just an id, as its entry in materials is null. The back has both, and
            // there "tiles" must win over "plaster".
            wall->idMaterials = {"brick", "plaster"};
            wall->materials = {nullptr, MaterialData::Make("")};
            wall->materials[1]->materialId = "tiles";
            wall->materials[1]->mainColor = "FF0000";
            wall->baseboard0 = MoldingData::Make(MoldingsId::baseboardCurve, false);
            // Every wall gets the same door, which after opening may hang in one of them only.
            wall->InWallObjects.emplace({door});
            data->m_WallsData.push_back(wall);
        }
        data->m_RoomsData.push_back(room);
    }
    std::shared_ptr<SceneEntityData> Open() const {
        // The root is a SceneData, so reading it as a current project fails first and
        // ReadProjectFile goes on to the older form.
        const auto read = ReadProjectFile(engine::WriteGraph(data));
        EXPECT_TRUE(read) << read.error;
        return *read;
    }

private:
    std::shared_ptr<wallDataObject> door = Data::New<wallDataObject>();
};

// Names each wall by the ids of its two ends, with a space after it; the expected texts therefore
// end with a space too.
std::string Outline(const LocationData& room) {
    std::string corners;
    for (const auto& wall : room.WallData) {
        corners += wall->verticesData->initialVertex->id + wall->verticesData->finalVertex->id + " ";
    }
    return corners;
}

TEST_F(ProjectFileTest, OldWallsBecomeAClockwiseChain) {
    // In the second case "cb" and "ad" are turned round and the walls sorted. In the last no wall
    // begins at b, so there is nothing to follow; three walls with sound ends still count as a
    // room.
    const std::pair<std::vector<std::string>, std::string> cases[] = {
        {{"ab", "bc", "cd", "da"}, "ab bc cd da "},
        {{"ab", "cd", "cb", "ad"}, "ab bc cd da "},  // some the other way round, and not in order
        {{"ad", "dc", "cb", "ba"}, "ab bc cd da "},  // counter-clockwise
        {{"ab", "cd", "da"}, "ab cd da "},           // no chain: they stay as they are
    };
    for (const auto& [walls, outline] : cases) {
        OldProject old;
        old.AddRoom(walls);
        EXPECT_EQ(Outline(*old.Open()->locationData.at(0)), outline) << testing::PrintToString(walls);
    }
}

TEST_F(ProjectFileTest, OldWallsKeepTheirLooksAndObjects) {
    OldProject old;
    old.AddRoom({"ab", "bc", "cd", "da"});
    const auto project = old.Open();
    const LocationData& room = *project->locationData.at(0);
    EXPECT_EQ(room.FloorData->GetMaterialId(), "oak");
    EXPECT_THAT(room.LightObjectData, SizeIs(1));
    EXPECT_THAT(project->object3dDataDetached, SizeIs(1));
    EXPECT_EQ(project->directionalLightData->lightMode, 3);

    const WallData &wall = *room.WallData[0], &next = *room.WallData[1];
    EXPECT_EQ(wall.frontMaterial->materialId, "brick");
    // Brick is passed as the default material here, and the wall must still name it afterwards.
    wall.frontMaterial->CheckIfDefaultMaterial("brick");
    EXPECT_EQ(wall.frontMaterial->materialId, "brick") << "also after it has been shown";
    EXPECT_EQ(wall.backMaterial->materialId, "tiles");
    EXPECT_EQ(wall.backMaterial->mainColor, "FF0000");
    EXPECT_EQ(wall.frameMaterial, nullptr);
    EXPECT_EQ(wall._moldingEntityData->frontFaceBaseboard->moldingId, MoldingsId::baseboardCurve);
    EXPECT_THAT(wall.inWallObjects, SizeIs(1));
    // The second wall listed the same door, but the first one has it already.
    EXPECT_THAT(next.inWallObjects, IsEmpty()) << "a door is in one wall";
}

TEST_F(ProjectFileTest, OneDamagedOldRoomCostsNothingElse) {
    OldProject old;
    // Two of the three walls exist, which is too few for an outline, so the room is put aside.
    old.AddRoom({"ab", "bc", "missing"});
    old.AddRoom({"ab", "bc", "cd", "da"});
    const auto project = old.Open();
    EXPECT_THAT(project->damagedRooms, SizeIs(1));
    ASSERT_THAT(project->locationData, SizeIs(1));
    EXPECT_THAT(project->locationData[0]->WallData, SizeIs(4));
    EXPECT_THAT(project->locationData[0]->LightObjectData, SizeIs(1)) << "in a room that can be built";
    // This is the asset that belongs to no room. Had the lamp gone to the damaged room, it would
    // have been moved out to here and made 2.
    EXPECT_THAT(project->object3dDataDetached, SizeIs(1));

    OldProject empty;
    EXPECT_THAT(empty.Open()->locationData, IsEmpty());
    EXPECT_THAT(empty.Open()->object3dDataDetached, SizeIs(1));
}

// --- Damage ---

TEST_F(ProjectFileTest, WhatHasNoPlaceIsLeftOut) {
    const float nowhere = std::numeric_limits<float>::quiet_NaN();
    // A triangle, the smallest outline that is accepted. {} is the corner at the origin.
    const auto project = WithRoom({Wall({}, {4, 0, 0}), Wall({4, 0, 0}, {4, 0, 4}), Wall({4, 0, 4}, {})});
    LocationData& room = *project->locationData[0];
    const auto chair = Data::New<Object3dData>(), lost = Data::New<Object3dData>();
    chair->rotation = {0, 0, 0, 1};
    // One coordinate that is not a number is enough to leave the chair out.
    lost->position.x = nowhere;
    room.Object3dData = {nullptr, chair, lost};
    room.VexaObject3dData = {Data::New<ObjectVexaData>()};  // without a shape
    room.WallData[0]->inWallObjects = {Data::New<VexaWallDataObject>(), nullptr};
    // The number 99 lies beyond the last value of the enum. The moulding itself is kept and set to
    // none, unlike the objects, which are removed.
    room.WallData[0]->moldingEntityData()->frontFaceBaseboard =
        MoldingData::Make(static_cast<MoldingsId>(99), true);
    // A null room and one with a corner that is nowhere make the two damaged rooms expected below.
    project->locationData.push_back(nullptr);
    project->locationData.push_back(
        WithRoom({Wall({}, {nowhere, 0, 0}), Wall({}, {1, 0, 0})})->locationData[0]);

    const auto read = Reopen(project);
    EXPECT_THAT(read->damagedRooms, SizeIs(2)) << "the user is told of each that can't be built";
    ASSERT_THAT(read->locationData, SizeIs(1));
    const LocationData& kept = *read->locationData[0];
    EXPECT_THAT(Ids(kept.Object3dData), ElementsAre(chair->id));
    EXPECT_THAT(kept.VexaObject3dData, IsEmpty());
    EXPECT_THAT(kept.WallData[0]->inWallObjects, IsEmpty());
    EXPECT_EQ(kept.WallData[0]->_moldingEntityData->frontFaceBaseboard->moldingId, MoldingsId::none);
}

TEST_F(ProjectFileTest, FilesOfOtherKindsAreRefused) {
    const auto refuses = [](const engine::Bytes& file) { return !ReadProjectFile(file).error.empty(); };
    EXPECT_TRUE(refuses({}));
    EXPECT_TRUE(refuses({'P', 'K', 3, 4}));
    // This is a sound graph, but its root is neither a current project nor an old one.
    EXPECT_TRUE(refuses(engine::WriteGraph(Data::New<Object3dData>())));
    // Uncut it would open, with its room of one wall put aside, so the refusal comes from the
    // missing half alone.
    engine::Bytes half = WriteProjectFile(WithRoom({Wall({}, {4, 0, 0})}));
    half.resize(half.size() / 2);
    EXPECT_TRUE(refuses(half));
}

}  // namespace
}  // namespace app
