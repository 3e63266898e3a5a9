/*
 * Turns a JSON recipe into the record graph of a home and stores it, with its picture, as two
 * assets. HomeMaker goes from the rooms down to their walls, objects and materials, and numbers
 * the records it makes with one counter. FillDemoHome builds the graph on each call and compares
 * its fingerprint with the one noted in the database, so it can stop before it writes anything.
 * Otherwise the new files reach the disk first, one transaction then exchanges the rows and the
 * note, and the old files are released last.
 */
#include "cloud/demo_home.h"

#include <fstream>
#include <sstream>

#include "cloud/secrets.h"
#include "cloud/service.h"
#include "cloud/uploads.h"
#include "engine/io/object_graph.h"
#include "engine/io/record_description.h"
#include "engine/io/record_json.h"

namespace cloud {
namespace {

using Json = nlohmann::ordered_json;
using engine::Quaternion;
using engine::Vector3;

// ID is both the id of the stored asset and the beginning of the ids inside the graph.
// cloud/demo_renders.cpp writes the same id into its records as their project, so the two have to
// change together.
const std::string ID = "demo-home", PICTURE_ID = "demo-home-picture", OWNER = "demos@zelmora.local";
constexpr float CORNER_HEIGHT = 0.215f, HALF_WALL = 0.05f;
constexpr int NO_MOLDING = 5;

// The records are the application's own. Their ids only have to differ from each other.
class HomeMaker {
public:
    // Keeps a reference only, so the list must outlive the maker.
    explicit HomeMaker(const app::ObjectVexaList& boxes) : boxes(boxes) {}

    std::shared_ptr<app::SceneEntityData> Make(const Json& recipe) {
        auto home = New<app::SceneEntityData>();
        home->directionalLightData = New<app::DirectionalLightData>();
        const Json& sun = recipe.at("sun");
        home->directionalLightData->hdrToggleId = sun.at("sky").get<std::string>();
        home->directionalLightData->lightMode = sun.at("preset");
        home->directionalLightData->sliderRotation = {sun.at("elevation"), sun.at("azimuth")};
        // Rooms, like whatever is read with at(), must be in the recipe, or the JSON library
        // throws. What is read with value() may be left out.
        for (const Json& room : recipe.at("rooms")) home->locationData.push_back(MakeRoom(room));
        home->object3dDataDetached =
            Each(recipe.at("outside"), "objects", &HomeMaker::MakeObject<app::Object3dData>);
        home->vexaCubeDataDetached = Each(recipe.at("outside"), "boxes", &HomeMaker::MakeBox);
        return home;
    }

private:
    template <class Record>
    std::shared_ptr<Record> New() {
        // Counted ids, unlike random ones, come out the same for the same recipe: the home itself
        // is demo-home-1, its light demo-home-2. The fingerprint in FillDemoHome needs this, for
        // otherwise the home would be stored anew on each call.
        auto record = std::make_shared<Record>();
        record->id = ID + "-" + std::to_string(++count);
        return record;
    }
    // Makes one record for each entry of the named list, in the order of the recipe. A list that
    // is absent gives no records.
    template <class Record>
    std::vector<std::shared_ptr<Record>> Each(const Json& recipe, const char* list,
                                              std::shared_ptr<Record> (HomeMaker::*make)(const Json&)) {
        std::vector<std::shared_ptr<Record>> records;
        for (const Json& one : recipe.value(list, Json::array())) records.push_back((this->*make)(one));
        return records;
    }

    // --- Rooms ---

    std::shared_ptr<app::LocationData> MakeRoom(const Json& recipe) {
        auto room = New<app::LocationData>();
        room->LocationType =
            recipe.value("isOpen", false) ? app::LocationType::Exterior : app::LocationType::Interior;
        room->CeilingData = New<app::CeilingData>();
        room->CeilingData->_ceilingMaterialData = MakeMaterial("", "");
        room->FloorData = New<app::FloorData>();
        room->FloorData->_floorMaterial = MakeMaterial(recipe.at("floor"), "");

        const Json& corners = recipe.at("corners");
        // Wall i runs from corner i to the next one, and the remainder closes the outline: with
        // four corners, wall 3 runs from corner 3 back to corner 0. Accents and things on walls
        // name their wall by this index, so reordering the corners moves them too.
        for (size_t i = 0; i < corners.size(); ++i) {
            room->WallData.push_back(MakeWall(recipe, corners[i], corners[(i + 1) % corners.size()]));
        }
        // Accents come after the walls because they replace the front material that MakeWall has
        // set. An index beyond the last wall throws.
        for (const Json& accent : recipe.value("accents", Json::array())) {
            const std::string paint = accent.value("paint", "");
            room->WallData.at(accent.at("wall"))->frontMaterial =
                MakeMaterial(accent.value("material", "pintura-mate"), paint);
        }
        for (const Json& one : recipe.value("inWalls", Json::array())) {
            auto& wall = *room->WallData.at(one.at("wall"));
            // Without an offset the object sits on the line between the corners, inside the wall;
            // lamps and boxes are moved from it towards the room.
            wall.inWallObjects.push_back(Hang<app::wallDataObject>(wall, one, 0));
        }
        for (const Json& one : recipe.value("onWalls", Json::array())) {
            auto& wall = *room->WallData.at(one.at("wall"));
            wall.inWallLightObjects.push_back(Hang<app::LightWallObject3dData>(wall, one, HALF_WALL));
        }
        for (const Json& one : recipe.value("wallBoxes", Json::array())) {
            auto& wall = *room->WallData.at(one.at("wall"));
            wall.inWallObjects.push_back(MakeWallBox(wall, one));
        }
        room->Object3dData = Each(recipe, "objects", &HomeMaker::MakeObject<app::Object3dData>);
        room->LightObjectData = Each(recipe, "lamps", &HomeMaker::MakeLamp);
        room->VexaObject3dData = Each(recipe, "boxes", &HomeMaker::MakeBox);
        return room;
    }

    // An empty paint leaves the normal unset and the albedo on. With a paint, the normal becomes 0
    // and the albedo is off, so the colour stands alone. Both strings may be empty, as for
    // ceilings and fresh walls.
    std::shared_ptr<app::MaterialData> MakeMaterial(const std::string& id, const std::string& paint) {
        auto material = New<app::MaterialData>();
        material->materialId = id;
        material->mainColor = paint;
        material->normal = paint.empty() ? app::MaterialData::NOT_SET : 0;
        material->roughness = app::MaterialData::NOT_SET;
        material->hasAlbedo = paint.empty();  // paint is smooth
        return material;
    }

    // A place in the recipe is a pair of x and z; the height is the same for all corners, which
    // keeps the direction of a wall level in Hang.
    std::shared_ptr<app::VertData> MakeCorner(const Json& place) {
        auto corner = New<app::VertData>();
        corner->position = {place.at(0), CORNER_HEIGHT, place.at(1)};
        return corner;
    }

    std::shared_ptr<app::MoldingData> MakeMolding(int profile) {
        auto molding = New<app::MoldingData>();
        molding->moldingId = static_cast<app::MoldingsId>(profile);
        molding->automaticMaterial = true;
        molding->material = MakeMaterial("", "");
        return molding;
    }

    // Each wall gets corner records of its own, so neighbours agree in position but share no
    // record.
    std::shared_ptr<app::WallData> MakeWall(const Json& room, const Json& from, const Json& to) {
        auto wall = New<app::WallData>();
        wall->wallType = room.value("isOpen", false) ? app::WallType::Exterior : app::WallType::Default;
        wall->verticesData = std::make_shared<app::VerticesData>();
        wall->verticesData->initialVertex = MakeCorner(from);
        wall->verticesData->finalVertex = MakeCorner(to);
        // Three separate materials, so that an accent on one face changes neither the other faces
        // nor another wall.
        for (auto* face : {&wall->frontMaterial, &wall->backMaterial, &wall->frameMaterial})
            *face = MakeMaterial("", "");
        wall->_moldingEntityData = std::make_shared<app::MoldingEntityData>();
        wall->_moldingEntityData->frontFaceBaseboard = MakeMolding(room.at("baseboard"));
        wall->_moldingEntityData->frontCeilingCornice = MakeMolding(room.at("cornice"));
        // Only the front gets the profiles of the room; the back gets none.
        wall->_moldingEntityData->backFaceBaseboard = MakeMolding(NO_MOLDING);
        wall->_moldingEntityData->backCeilingCornice = MakeMolding(NO_MOLDING);
        return wall;
    }

    // --- Objects ---

    static Vector3 ReadSize(const Json& recipe) {
        // Without a size all three dimensions are 0.
        const Json size = recipe.value("size", Json{0, 0, 0});
        return {size.at(0), size.at(1), size.at(2)};
    }

    static Quaternion ReadTurn(const Json& recipe) {
        // Things turn about the vertical axis only.
        return Quaternion::Euler(0, recipe.value("turn", 0.0f), 0);
    }

    static Vector3 ReadPlace(const Json& recipe) {
        return {recipe.at("x"), recipe.value("y", 0.0f), recipe.at("z")};
    }

    template <class Record>
    std::shared_ptr<Record> MakeObject(const Json& recipe) {
        auto object = New<Record>();
        object->assetId = recipe.at("id").get<std::string>();
        object->position = ReadPlace(recipe);
        object->rotation = ReadTurn(recipe);
        return object;
    }

    std::shared_ptr<app::LightObject3dData> MakeLamp(const Json& recipe) {
        auto lamp = MakeObject<app::LightObject3dData>(recipe);
        // A lamp is on unless the recipe says "off": true, and both switches of the light data get
        // the same value.
        const bool isOn = !recipe.value("off", false);
        lamp->lightData = std::make_shared<app::LightData>(app::LightData{.type = 2,
                                                                          .range = 10,
                                                                          .lightTemp = recipe.at("light"),
                                                                          .mode = isOn,
                                                                          .intensity = 1,
                                                                          .turnStatus = isOn});
        return lamp;
    }

    // Objects on walls look away from the room, whose outline runs clockwise.
    template <class Record>
    std::shared_ptr<Record> Hang(const app::WallData& wall, const Json& recipe, float beforeWall) {
        const Vector3 start = wall.verticesData->initialVertex->position;
        const Vector3 way = (wall.verticesData->finalVertex->position - start).Normalized();
        // The direction of the wall, turned by a right angle on the floor. A wall from x 0, z 0 to
        // x 4, z 0 has the way (1, 0, 0) and so looks along (0, 0, 1), while the room lies at
        // negative z. An outline that runs the other way would turn everything on the walls
        // around.
        const Vector3 intoWall{-way.z, 0, way.x};
        auto object = New<Record>();
        object->objectId = recipe.value("id", "");
        // On that wall, "at" 1.5 with 0.05 before the wall gives x 1.5 and z -0.05, which is on
        // the room's side. The distance counts from the first corner of the wall.
        object->position = start + way * recipe.at("at").get<float>() - intoWall * beforeWall;
        // Replaces the height that came along from the corner, so heights in the recipe count from
        // 0.
        object->position.y = recipe.value("height", 0.0f);
        object->rotation = Quaternion::LookRotation(intoWall);
        object->newDimensions = ReadSize(recipe);
        return object;
    }

    // --- Boxes of a size of their own ---

    std::shared_ptr<app::ObjectVexa> FindBox(const std::string& type) const {
        for (const auto& box : boxes) {
            if (box->type == type) return box;
        }
        throw std::runtime_error("There is no box " + type);
    }

    std::shared_ptr<app::ObjectVexaData> MakeBox(const Json& recipe) {
        auto box = New<app::ObjectVexaData>();
        box->vexaType = "VexaCubeEntity";
        box->position = ReadPlace(recipe);
        box->rotation = ReadTurn(recipe);
        box->objectVexa = FindBox("cubo suelo");
        box->shapeData = std::make_shared<app::CubeData>();
        box->shapeData->dimensions = ReadSize(recipe);
        return box;
    }

    std::shared_ptr<app::VexaWallDataObject> MakeWallBox(const app::WallData& wall, const Json& recipe) {
        auto box = Hang<app::VexaWallDataObject>(wall, recipe, HALF_WALL);
        box->vexaType = "VexaWallCubeEntity";
        box->vexaData = FindBox("cubo pared");
        box->shapeData = std::make_shared<app::CubeWallData>();
        // Hang has read the size into newDimensions; a box carries it in its shape instead, so it
        // is moved there and the field is reset.
        box->shapeData->dimensions = std::exchange(box->newDimensions, {});
        box->shapeData->isFrontFace = box->isFrontFace = true;
        return box;
    }

    const app::ObjectVexaList& boxes;
    int count = 0;
};

std::string ReadFile(const std::filesystem::path& path) {
    std::ifstream file(path);
    std::ostringstream text;
    // Inserting a stream buffer fails when no character arrives, so an empty file throws just as
    // an absent one does.
    if (!(text << file.rdbuf())) throw std::runtime_error("Cannot read " + path.string());
    return text.str();
}

}  // namespace

// The maker lives for this call only, so its counter starts at 0 for each home.
std::shared_ptr<app::SceneEntityData> MakeHome(const Json& recipe, const app::ObjectVexaList& boxes) {
    return HomeMaker(boxes).Make(recipe);
}

// Throws when the disk refuses it.
static StoredFile Keep(Service& service, std::string_view content) {
    const auto incoming = service.files.Receive();
    incoming->Write(content.data(), content.size());
    const auto stored = incoming->Keep();
    if (!stored) throw NoRoom("the demo home");
    return *stored;
}

void FillDemoHome(Service& service) {
    const std::filesystem::path content = service.options.content;
    const Json recipe = Json::parse(ReadFile(content / "projects/demo_home.json"));
    const auto boxes = engine::ReadFlatJson<app::VexaAssetList>(ReadFile(content / "settings/boxes.json"));
    const engine::Bytes graph = engine::WriteGraph(MakeHome(recipe, boxes->objectVexa));
    const std::string home(graph.begin(), graph.end()),
        picture = ReadFile(content / "projects/demo_home.jpg");
    // Covers the finished graph, not the recipe's text: a changed box list or a change in
    // HomeMaker that alters the bytes also stores the home anew, while new spacing in the JSON
    // does not.
    const std::string wanted = Fingerprint(home + picture);
    const auto present = service.database.First("SELECT value FROM notes WHERE name = 'demo home'");
    if (present && present->Text(0) == wanted) return;

    // Must come before the query, whose row is used below without a check.
    EnsureAccount(service, OWNER, RandomId());
    const auto owner = service.database.First("SELECT id, team FROM accounts WHERE email = ?", {OWNER});
    const std::string now = std::to_string(Now());
    const Json homeRecord{{"_id", ID},
                          {"name", recipe.at("name")},
                          {"type", "demoScene"},
                          {"thumbnailId", PICTURE_ID},
                          {"shared", 0},
                          {"author", owner->Text(0)},
                          {"accountID", owner->Text(1)},
                          {"createTimestamp", now},
                          {"updateTimestamp", now},
                          {"version", RandomId()}};
    const Json pictureRecord{{"_id", PICTURE_ID}, {"name", "Thumbnail"}, {"type", "sceneThumbnail"}};

    // Both files are on the disk before the transaction starts, so a full disk throws while the
    // old rows are still untouched.
    const StoredFile homeFile = Keep(service, home), pictureFile = Keep(service, picture);
    std::vector<std::filesystem::path> previous;
    Database::Transaction transaction(service.database);
    const auto store = [&](const Json& record, const StoredFile& file) {
        const std::string id = record.at("_id");
        // Takes the old file rows away before the new one goes in, but only remembers the paths.
        // The files themselves have to stay until the commit, since the old rows count again if
        // anything throws before it.
        for (const auto& old : ForgetFiles(service, "assets", id)) previous.push_back(old);
        service.database.Change("INSERT OR REPLACE INTO assets (id, author, record) VALUES (?, ?, ?)",
                                {id, owner->Number(0), record.dump()});
        service.database.Change("INSERT INTO files VALUES ('assets', ?, '', ?, ?, ?, ?)",
                                {id, file.name, file.size, file.md5, Now()});
    };
    store(homeRecord, homeFile);
    store(pictureRecord, pictureFile);
    // The note changes together with the records. Were it written earlier, a failure in between
    // would make the next call believe that the home is up to date.
    service.database.Change("INSERT OR REPLACE INTO notes VALUES ('demo home', ?)", {wanted});
    transaction.Commit();
    for (const auto& file : previous) service.copies.Release(file);
}

}  // namespace cloud
