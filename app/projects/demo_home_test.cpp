// The demo home, from the cloud's shelf into the scene and back into a file.
#include <fmt/format.h>
#include <gmock/gmock.h>
#include <gtest/gtest.h>

#include <set>

#include "app/catalogue/data_provider.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/rooms/location.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/projects/test_demo_home.h"

namespace app {
namespace {

using engine::Bounds;
using engine::Vector3;
using testing::IsEmpty;

// --- What is in it ---

TEST_F(DemoHomeTest, ShowsWhatTheEditorCanDo) {
    int nested = 0, low = 0, boxes = 0, lamps = 0;
    for (Location& room : Scene().GetLocations()) {
        nested += room.GetContainer() != nullptr;
        low += room.GetLocationType() == LocationType::Exterior;
    }
    EXPECT_GE(Scene().GetLocationCount(), 6);
    EXPECT_EQ(nested, 1);
    EXPECT_EQ(low, 1);
    for (ObjectEntity& object : Scene().GetAllFloorAssets()) {
        // An object without a catalogue record counts as a box, as in NameOf.
        boxes += !object.m_objectJson;
        lamps += object.GetLightData() != nullptr;
    }
    EXPECT_GE(boxes, 3);
    EXPECT_GE(lamps, 8);
    // A set counts each kind once, however many objects of it there are.
    std::set<WallAssetTypes> kinds;
    for (WallObject3dEntity& object : Scene().GetWallObject3dAssets())
        kinds.insert(object.m_wallAssetTypeSelected);
    EXPECT_EQ(kinds.size(), 9u) << "all kinds that hang on walls or open them";
    EXPECT_GE(Scene().GetAllFloorAssets().Count() + Scene().GetAllWallAssets().Count(), 85);
}

TEST_F(DemoHomeTest, ItsPaintsHaveTheColoursOfItsWalls) {
    int painted = 0;
    for (WallEntity& wall : Scene().GetWalls()) {
        for (const auto& side : {wall.GetWallData()->frontMaterial, wall.GetWallData()->backMaterial}) {
            const auto paint = DataProvider::Instance().allPaintMaterialsData->Find(side->materialId);
            // Materials that are not paints are skipped. The count of compared sides, checked at
            // the end, keeps the test from passing when it has compared nothing.
            if (!paint) continue;
            ++painted;
            const auto& colors = paint->low->colors;
            EXPECT_TRUE(std::any_of(colors.begin(), colors.end(), [&](const ColorsJson& one) {
                return engine::Color::FromHex(one.color) == engine::Color::FromHex(side->mainColor);
            })) << side->mainColor;
        }
    }
    EXPECT_GE(painted, 3);
}

// --- How it stands ---

std::string NameOf(ObjectEntity& object) {
    // The product's id has to come first, since NothingStandsInTheWay goes by how the name starts.
    const Vector3 place = object.Pose().Position();
    return fmt::format("{} at {:.2f} {:.2f}",
                       object.m_objectJson ? std::string(object.m_objectJson->_id) : "box", place.x, place.z);
}

// Where a door opens, or the object itself.
Bounds Room(ObjectEntity& object) {
    const Bounds bounds = object.GetRendererBounds();
    const auto* onWall = dynamic_cast<const WallObject3dEntity*>(&object);
    if (!onWall || onWall->m_wallAssetTypeSelected != WallAssetTypes::puerta) return bounds;
    // The longer horizontal side is the door's width, whichever way its wall runs.
    const float side = std::max(bounds.Size().x, bounds.Size().z);
    // The area is as deep as the door is wide and lies against its forward direction: a door 0.9
    // wide gets 0.9 by 0.9, with the centre moved by 0.45.
    return Bounds::Around(bounds.Center() - object.Pose().Forward() * (side / 2),
                          {side, bounds.Size().y, side});
}

bool Overlap(const Bounds& a, const Bounds& b) {
    // Things may touch, or overlap by as much as this. If one ends at x = 1, another that begins
    // at 0.99 passes, as 0.99 + 0.011 is not below 1; one that begins at 0.98 overlaps it, if the
    // other axes do too.
    constexpr float TOUCH = 0.011f;
    return a.min.x + TOUCH < b.max.x && b.min.x + TOUCH < a.max.x && a.min.y + TOUCH < b.max.y &&
           b.min.y + TOUCH < a.max.y && a.min.z + TOUCH < b.max.z && b.min.z + TOUCH < a.max.z;
}

TEST_F(DemoHomeTest, NothingStandsInTheWay) {
    std::vector<std::pair<std::string, Bounds>> things, walls;
    for (WallEntity& wall : Scene().GetWalls()) {
        const Vector3 start = wall.m_startVertex->GetPosition(), end = wall.m_endVertex->GetPosition();
        // The box takes in half the wall's width beyond both ends: from x = 0 to 4 with a width of
        // 0.1 it is 4.1 long and 0.1 thick. It is 2 high and its centre is raised by 1, so it
        // stands on the floor. A slanted wall would fill its whole rectangle.
        const Vector3 size{std::fabs(end.x - start.x) + wall.width, 2,
                           std::fabs(end.z - start.z) + wall.width};
        walls.emplace_back("a wall", Bounds::Around((start + end) / 2 + Vector3::Up(), size));
    }
    // Collects every clash before failing, so one run names them all.
    std::vector<std::string> wrong;
    const auto check = [&](ObjectEntity& object, const auto& others) {
        for (const auto& [name, bounds] : others) {
            if (Overlap(Room(object), bounds)) wrong.push_back(NameOf(object) + " in " + name);
        }
    };
    const auto belongsThere = [](const std::string& name) {  // on rugs, at tables, before doors
        return name.starts_with("alfombra") || name.starts_with("silla") || name.starts_with("cortina");
    };
    // Each object is compared with those added before it, so a pair is tested once. What belongs
    // at other things must still keep clear of the walls, but is neither compared with the other
    // things nor added to them.
    for (ObjectEntity& object : Scene().GetAllFloorAssets()) {
        check(object, walls);
        if (belongsThere(NameOf(object))) continue;
        check(object, things);
        things.emplace_back(NameOf(object), Room(object));
    }
    // These are compared with the furniture and with each other, but not with the walls, which
    // they hang on or open.
    for (WallObject3dEntity& object : Scene().GetWallObject3dAssets()) {
        if (belongsThere(NameOf(object))) continue;
        check(object, things);
        things.emplace_back(NameOf(object), Room(object));
    }
    EXPECT_THAT(wrong, IsEmpty());
}

// --- Saving ---

TEST_F(DemoHomeTest, ReopensAsItWasSaved) {
    // The records come from the scene and not from the project that was opened, so both sides of
    // the comparison have gone through it.
    const auto saved = Collect();
    const Values before = Describe(*saved);
    project = *ReadProjectFile(WriteProjectFile(saved));
    EXPECT_EQ(project->damagedObjects, 0);
    WorldManager::Instance()->hierarchyIterator->CleanSceneHierarchy();
    application.Frames(2);
    Open();
    ExpectSame(Describe(*Collect()), before);
}

// Every value that people can choose, as few would choose it.
void Alter(Json& value) {
    // Alter looks for these keys at every depth of the project, so a new record that uses one of
    // the names is covered without a change here.
    static const std::map<std::string, Json> UNUSUAL{
        {"mainColor", "12AB34"},    {"normal", 0.37},        {"roughness", 0.61},
        {"hasAlbedo", false},       {"moldingId", 1},        {"mode", 0},
        {"lightTemp", 2},           {"intensity", 0.42},     {"turnStatus", false},
        {"isHideWall", true},       {"lightMode", 3},        {"semiRadialSliderValue", 77},
        {"radialSliderValue", 201}, {"hdrToggleId", "dusk"}, {"automaticMaterial", false}};
    // Plain values end the recursion. Arrays go on like objects, with their indices as keys.
    if (!value.is_structured()) return;
    for (auto& [key, item] : value.items()) {
        const auto unusual = UNUSUAL.find(key);
        // A field that is null stays so; only those that have a value get another.
        if (unusual != UNUSUAL.end() && !item.is_null()) {
            item = unusual->second;
        } else if (item == "suelo-roble-natural") {  // the default one, which is stored as none
            item = "suelo-haya";
        } else {
            Alter(item);
        }
    }
}

// How high a wall is follows from its room and its neighbours, and a box on it says the same three times.
bool IsDerived(const std::string& path) {
    // Takes what follows the last slash, so "walls/0/height" gives "height". Without a slash rfind
    // gives npos, and adding 1 starts at 0: the whole path.
    const std::string name = path.substr(path.rfind('/') + 1);
    return name == "height" || name == "wallHeight" || name == "wallType";
}

TEST_F(DemoHomeTest, EveryFieldSurvivesTheFirstSave) {
    Json altered = Json::parse(engine::WriteJson(project));
    Alter(altered);
    project = *engine::ReadJson<std::shared_ptr<SceneEntityData>>(engine::ToText(altered));
    // Described before the project is written, so a value that is lost in the file, in the scene
    // or in collecting shows up alike.
    const Values before = Describe(*project);
    project = *ReadProjectFile(WriteProjectFile(project));
    WorldManager::Instance()->hierarchyIterator->CleanSceneHierarchy();
    application.Frames(2);
    Open();
    std::map<std::string, Json> after;
    for (const auto& [path, value] : Describe(*Collect())) after[path] = value;
    std::set<std::string> lost;
    for (const auto& [path, value] : before) {
        // Fields without a value are not compared, as the scene may have filled them in.
        if (value.is_null() || value == "" || IsDerived(path)) continue;
        // A path that has gone gives null here, so it is reported as "became null".
        const Json& now = after[path];
        // Numbers may differ by less than 0.001, which leaves room for rounding: 0.37 may come
        // back as 0.3700001.
        const bool isSame = value.is_number() && now.is_number()
                                ? std::fabs(value.get<double>() - now.get<double>()) < 1e-3
                                : value == now;
        if (!isSame) lost.insert(path + ": " + value.dump() + " became " + now.dump());
    }
    EXPECT_THAT(lost, IsEmpty());
}

}  // namespace
}  // namespace app
