#include "cloud/rendering/home.h"

#include <algorithm>
#include <cmath>
#include <optional>
#include <tuple>
#include <unordered_map>

#include "app/catalogue/assets/model_reader.h"
#include "app/home/objects/light_temp.h"
#include "cloud/rendering/description.h"
#include "cloud/rendering/dice.h"
#include "cloud/rendering/directions.h"
#include "cloud/rendering/light.h"
#include "engine/graphics/light.h"

namespace cloud::rendering {
namespace {

using engine::Bounds;
using engine::Matrix4;
using engine::Quaternion;

constexpr size_t MOST_TRIANGLES = 10'000'000;
constexpr size_t MOST_PANES = 10'000, MOST_OPENINGS = 500, MOST_LAMPS = 2000, MOST_PLANE_PARTS = 20'000;
constexpr float BY_DAY = 0.7f, AT_NIGHT = 1.4f;  // the usual exposures of film
constexpr float THROUGH_SHADES = 0.18f;          // the share of it that a shade lets through to the sides
constexpr float SOFT = 0.5f;                     // metres: the spread of light that comes from large things

const Json& PartOf(const Json& record, const char* name) {
    static const Json NOTHING = Json::object();
    const auto found = record.find(name);
    return found == record.end() ? NOTHING : *found;
}

// A node's, within the one above it.
Matrix4 PoseOf(const Json& node) {
    const Json& place = node.at("transform");
    return Matrix4::Pose(SoundVector(place.at("position")),
                         Quaternion::Euler(SoundVector(place.at("rotationAngles"))),
                         SoundVector(place.at("scale")));
}

// One of a mesh's lists; empty when there is none.
std::vector<float> NumbersIn(const Json& geometry, const char* name) {
    std::vector<float> numbers;
    if (!geometry.contains(name)) return numbers;
    const Json& list = geometry.at(name).at("valuesArray");
    numbers.reserve(list.size());
    for (const Json& one : list) numbers.push_back(Sound(one));
    return numbers;
}

// Corners, and the triangles between them for each of its surfaces.
struct Model {
    struct Part {
        std::vector<uint32_t> triangles;
        Bounds size;
    };

    std::vector<Corner> corners;
    std::vector<Part> parts;

    void AddPart(std::vector<uint32_t> triangles) {
        Bounds size;
        for (const uint32_t corner : triangles) size.Include(corners[corner].position);
        parts.push_back({std::move(triangles), size});
    }

    // The sum of the areas of the part's triangles up to each.
    std::vector<float> AreasOf(const Part& part) const {
        std::vector<float> areas;
        double sum = 0;
        for (size_t i = 0; i < part.triangles.size(); i += 3) {
            const auto [a, b, c] = CornersOf(part, i);
            areas.push_back(static_cast<float>(sum += Vector3::Cross(b - a, c - a).Length() / 2));
        }
        return areas;
    }

    // Evenly spread over the part's surface, whatever its shape and however many pieces it has.
    std::vector<Vector3> PlacesOn(const Part& part) const {
        constexpr uint32_t COUNT = 64;
        std::vector<Vector3> places(COUNT, part.size.Center());
        const std::vector<float> areas = AreasOf(part);
        for (uint32_t i = 0; i < COUNT && areas.back() > 0; ++i) {
            const float wanted = areas.back() * (static_cast<float>(i) + 0.5f) / COUNT;
            const auto triangle = std::lower_bound(areas.begin(), areas.end(), wanted) - areas.begin();
            const auto [a, b, c] = CornersOf(part, 3 * static_cast<size_t>(triangle));
            const Vector2 along = InTriangle(Dice(0, i).Pair());
            places[i] = a + (b - a) * along.x + (c - a) * along.y;
        }
        return places;
    }

private:
    std::array<Vector3, 3> CornersOf(const Part& part, size_t first) const {
        const auto corner = [&](size_t i) { return corners[part.triangles[i]].position; };
        return {corner(first), corner(first + 1), corner(first + 2)};
    }
};

// What the shop tells of a product.
struct Product {
    const Model* model = nullptr;
    std::vector<std::string> finishes;  // of the model's parts
    bool isCurtain = false, isInWall = false;
};

// Model files are right-handed: x changes its sign.
Model ReadModelFile(const engine::Bytes& file) {
    constexpr float LARGEST = 1000;  // metres: nobody sells such a thing
    Model model;
    const auto mesh = app::ReadModel(file);
    if (!mesh) return model;
    for (size_t i = 0; i < mesh->Vertices().size(); ++i) {
        const Vector3 position = mesh->Vertices()[i], normal = mesh->Normals()[i];
        if (!(position.LengthSquared() < LARGEST * LARGEST)) return {};
        model.corners.push_back({{-position.x, position.y, position.z},
                                 {-normal.x, normal.y, normal.z},
                                 mesh->Uv().empty() ? Vector2() : mesh->Uv()[i]});
    }
    for (int part = 0; part < mesh->PartCount(); ++part) model.AddPart(mesh->Triangles(part));
    return model;
}

Model ReadMesh(const Json& geometry) {
    const auto positions = NumbersIn(geometry, "positions"), normals = NumbersIn(geometry, "normals"),
               places = NumbersIn(geometry, "uvs"), indices = NumbersIn(geometry, "triangleIndices");
    Model model;
    model.corners.resize(positions.size() / 3);
    for (size_t i = 0; i < model.corners.size(); ++i) {
        Corner& corner = model.corners[i];
        corner.position = {positions[3 * i], positions[3 * i + 1], positions[3 * i + 2]};
        if (3 * i + 2 < normals.size())
            corner.normal = {normals[3 * i], normals[3 * i + 1], normals[3 * i + 2]};
        if (2 * i + 1 < places.size()) corner.texture = {places[2 * i], places[2 * i + 1]};
    }
    std::vector<uint32_t> triangles;
    for (size_t i = 0; i + 2 < indices.size(); i += 3) {
        for (size_t corner = i; corner < i + 3; ++corner) {
            if (indices[corner] < 0 || indices[corner] >= static_cast<float>(model.corners.size()))
                throw Refusal("The description of the home has a triangle without corners");
            triangles.push_back(static_cast<uint32_t>(indices[corner]));
        }
    }
    model.AddPart(std::move(triangles));
    return model;
}

class Reader {
public:
    Reader(Home& home, Shop& shop, float aspect) : home(home), shop(shop), finisher(shop), aspect(aspect) {}

    // Groups hold others; whatever else there is may be repeated later.
    void Read(const Json& node, const Matrix4& above) {
        const std::string type = node.at("type");
        const Matrix4 pose = above * PoseOf(node);
        if (type == "Group") {
            for (const Json& child : node.at("children")) Read(child, pose);
        } else if (type == "Camera") {
            ReadCamera(node, pose);
        } else if (type == "Instance") {
            const auto original = originals.find(SoundId(node.at("originalNodeId")));
            if (original == originals.end())
                throw Refusal("The description of the home repeats what it lacks");
            Show(*original->second, node.contains("material") ? node : *original->second, pose);
        } else {
            originals.emplace(SoundId(node.at("nodeId")), &node);
            Show(node, node, pose);
        }
    }

    void Finish() {
        const Vector3 eye = home.view.pose.Position();
        for (const Corner& corner : home.corners) home.size.Include(corner.position);
        if (home.size.IsEmpty()) home.size.Include(eye);
        home.isSeenFromOutside = !home.size.Contains(eye);
        if (home.isSeenFromOutside) AddGround();
        for (Lamp& lamp : home.lamps) KeepInRoom(lamp);
        FindRooms();
        FindOutdoors();
        AddLeastLight();
        home.solidCount =
            PutFirst(0, [](const Surface& one) { return one.KeepsLightOff() && !one.isAroundLight; });
        home.lampsEnd = PutFirst(home.solidCount, [](const Surface& one) { return one.KeepsLightOff(); });
    }

private:
    using Plane = std::vector<std::array<Vector3, 3>>;  // a floor or a ceiling, in triangles

    // Triangles of such surfaces, of those that begin at `first`. Answers where they end.
    template <class Kind>
    size_t PutFirst(size_t first, const Kind& isWanted) {
        const auto end = std::stable_partition(
            home.triangles.begin() + static_cast<std::ptrdiff_t>(first), home.triangles.end(),
            [&](const Triangle& one) { return isWanted(home.surfaces[one.surface]); });
        return static_cast<size_t>(end - home.triangles.begin());
    }

    // Homes that are seen from outside stand on paper without an end, at night on dark one, as on the screen.
    void AddGround() {
        constexpr float REACH = 300, BELOW = 0.02f;
        Model ground;
        for (const Vector2 corner : {Vector2{-1, -1}, {-1, 1}, {1, 1}, {1, -1}})
            ground.corners.push_back(
                {{corner.x * REACH, home.size.min.y - BELOW, corner.y * REACH}, Vector3::Up(), {}});
        ground.AddPart({0, 1, 2, 0, 2, 3});
        const uint32_t paper = SurfaceOf("", true);
        Add(ground, ground.parts[0], Matrix4(), home.IsDay() ? paper : Variant(paper, [](Surface& dark) {
                dark.color = {0.16f, 0.2f, 0.28f};
            }));
    }

    // On the walk a lamp shines from its middle, so the next room stays dark where a wide one reaches through
    // the wall. What is there leaves its light to the rest.
    void KeepInRoom(Lamp& lamp) const {
        Vector3 middle;
        for (const Vector3 place : lamp.places) middle += place / static_cast<float>(lamp.places.size());
        const auto room = Covering(floors, middle);
        if (!room) return;
        const auto end = std::remove_if(lamp.places.begin(), lamp.places.end(),
                                        [&](Vector3 place) { return !Covers(floors[*room], place); });
        if (end != lamp.places.begin()) lamp.places.erase(end, lamp.places.end());
    }

    // A room is a floor below a ceiling. Those within another room have no panel of their own, but leave a
    // hole in its floor.
    void FindRooms() {
        for (Plane& floor : floors) {
            const auto& [a, b, c] = floor.front();
            const auto panel = Covering(panels, (a + b + c) / 3);
            if (!panel) continue;
            const float height = panels[*panel].front()[0].y;
            for (auto& triangle : floor) {
                for (Vector3& corner : triangle) corner.y = height;
            }
            ceilings.push_back(std::move(floor));
        }
    }

    // Glass within a room or between two leads nowhere else.
    void FindOutdoors() {
        constexpr float BESIDE = 0.3f;  // metres from the glass, on either side of its wall
        for (const Opening& one : home.openings) {
            const Vector3 way = Vector3::Cross(one.across, one.up).Normalized();
            const auto isRoom = [&](float side) {
                return Covering(ceilings, one.Middle() + way * (side * BESIDE)).has_value();
            };
            if (isRoom(1) != isRoom(-1)) home.surfaces[one.surface].outwards = isRoom(1) ? -way : way;
        }
        // No more than these are looked at for their light.
        if (home.openings.size() > MOST_OPENINGS) home.openings.resize(MOST_OPENINGS);
    }

    // Ceilings keep off the sky's, so it comes from below them. By day each part gets as much as it lacks.
    void AddLeastLight() {
        constexpr float BELOW_CEILING = 0.8f, LONGEST = 2.5f, OF_LARGE_HOMES = 0.13f;
        float area = 0;
        for (const Plane& ceiling : ceilings) {
            for (const auto& [a, b, c] : ceiling) area += Vector3::Cross(b - a, c - a).Length() / 2;
        }
        const float longest =
            home.IsDay() ? std::max(LONGEST, OF_LARGE_HOMES * std::sqrt(area)) : engine::INFINITE;
        for (const Plane& ceiling : ceilings) {
            for (const auto& [a, b, c] : CutUp(ceiling, longest)) {
                if (home.lamps.size() == MOST_LAMPS) return;
                const Vector3 middle = (a + b + c) / 3 + Vector3::Down() * BELOW_CEILING;
                const float light = home.sky.LeastLight() * Vector3::Cross(b - a, c - a).Length() / 2;
                home.lamps.push_back({.places = {middle},
                                      .intensity = Vector3::One() * light,
                                      .spread = SOFT,
                                      .edges = {b - a, c - a},
                                      .isLeastLight = true});
            }
        }
    }

    // Into triangles whose sides are no longer than this.
    static Plane CutUp(Plane plane, float longest) {
        for (size_t i = 0; i < plane.size() && plane.size() < MOST_LAMPS;) {
            auto& [a, b, c] = plane[i];
            const float ab = (b - a).Length(), bc = (c - b).Length(), ca = (a - c).Length();
            if (std::max({ab, bc, ca}) <= longest) {
                ++i;
                continue;
            }
            // The longest is to be the first.
            if (bc >= std::max(ab, ca))
                std::tie(a, b, c) = std::tuple(b, c, a);
            else if (ca >= ab)
                std::tie(a, b, c) = std::tuple(c, a, b);
            const Vector3 middle = (a + b) / 2, last = c, end = b;
            b = middle;
            plane.push_back({middle, end, last});
        }
        return plane;
    }

    // The one above or below the place.
    static std::optional<size_t> Covering(const std::vector<Plane>& planes, Vector3 place) {
        for (size_t i = 0; i < planes.size(); ++i) {
            if (Covers(planes[i], place)) return i;
        }
        return std::nullopt;
    }
    static bool Covers(const Plane& plane, Vector3 place) {
        return std::any_of(plane.begin(), plane.end(), [&](const Plane::value_type& triangle) {
            const auto side = [&](Vector3 from, Vector3 to) {
                return Vector3::Cross(to - from, place - from).y;
            };
            const auto& [a, b, c] = triangle;
            const auto [least, most] = std::minmax({side(a, b), side(b, c), side(c, a)});
            return least >= 0 || most <= 0;
        });
    }

    // The higher a picture is, the more upright people hold the sensor.
    void ReadCamera(const Json& node, const Matrix4& pose) {
        home.view.pose = pose;
        home.view.isPanorama = node.at("lens") == "Spherical";
        const float width = Sound(node.at("filmWidth")), height = Sound(node.at("filmHeight")),
                    lens = Sound(node.at("focalLength"));
        if (!(width > 0 && height > 0 && lens > 0))
            throw Refusal("The description's camera can't see anything");
        home.view.slope = std::clamp(height / aspect, height, std::max(width, height)) / 2 / lens;
    }

    // The wearer is the node whose material is seen.
    void Show(const Json& node, const Json& wearer, const Matrix4& pose) {
        const Json& material = PartOf(wearer, "material");
        if (node.at("type") == "Object") return ShowProduct(node.at("objectId"), material, pose);
        const Model& mesh = MeshOf(node);
        // The panel below a ceiling, which nobody sees.
        if (!node.value("rayVisibilityCamera", true)) return AddPlane(panels, mesh, pose);
        if (node.value("name", "").starts_with("Floor_")) AddPlane(floors, mesh, pose);
        // Only this is smooth on purpose: paint without a pattern.
        const bool isSmooth = SoundOr(material, "materialBumpFactor", 1) == 0;
        Add(mesh, mesh.parts[0], pose, SurfaceOf(material.value("materialId", ""), isSmooth));
    }

    void AddPlane(std::vector<Plane>& planes, const Model& mesh, const Matrix4& pose) {
        const std::vector<uint32_t>& corners = mesh.parts[0].triangles;
        const auto corner = [&](size_t i) { return pose.Point(mesh.corners[corners[i]].position); };
        Plane plane;
        for (size_t i = 0; i < corners.size() && planeParts < MOST_PLANE_PARTS; i += 3, ++planeParts)
            plane.push_back({corner(i), corner(i + 1), corner(i + 2)});
        if (!plane.empty()) planes.push_back(std::move(plane));
    }

    // A model may be repeated many times.
    const Model& MeshOf(const Json& node) {
        const auto known = meshes.find(&node);
        if (known != meshes.end()) return known->second;
        return meshes.emplace(&node, ReadMesh(node.at("geometry"))).first->second;
    }

    void ShowProduct(const std::string& id, const Json& material, const Matrix4& pose) {
        const Product& product = ProductOf(id);
        if (!product.model) return;
        const Json& light = PartOf(material, "lightSettings");
        const bool isOn = !light.empty() && light.value("status", "on") == "on";
        const Vector3 intensity = isOn ? IntensityOf(light) : Vector3();
        std::vector<const Model::Part*> bulbs;
        const Model::Part* shade = nullptr;
        for (size_t i = 0; i < product.model->parts.size() && i < product.finishes.size(); ++i) {
            const Model::Part& part = product.model->parts[i];
            uint32_t surface = SurfaceOf(product.finishes[i], false);
            if (product.isCurtain && home.surfaces[surface].metallic == 0)
                surface = Variant(surface, [](Surface& cloth) { cloth.isThin = true; });
            if (home.surfaces[surface].isBulb) bulbs.push_back(&part);
            if (home.surfaces[surface].isShade) shade = &part;
            if (isOn) surface = LightUp(surface, intensity, *product.model, part);
            if (product.isInWall && home.surfaces[surface].isGlass)
                surface = AddOpening(part.size, pose, surface);
            Add(*product.model, part, pose, surface);
        }
        if (Highest(intensity) > 0) AddLamps(*product.model, bulbs, shade, intensity, pose);
    }

    // Light comes from all over the bulbs, or from the cloth around them, which spreads it, and lets most of
    // it out above and below, unless it is a ball. Bulbs with the same finish are one part of the model, and
    // share the light of one.
    void AddLamps(const Model& model, const std::vector<const Model::Part*>& bulbs, const Model::Part* shade,
                  Vector3 intensity, const Matrix4& pose) {
        const std::vector<Vector3> around = shade ? model.PlacesOn(*shade) : std::vector<Vector3>();
        for (const Model::Part* bulb : bulbs) {
            if (home.lamps.size() == MOST_LAMPS) return;
            Lamp lamp{.places = model.PlacesOn(*bulb), .intensity = intensity};
            if (shade) {
                for (size_t i = 0; i < around.size(); ++i) {
                    if (shade->size.Contains(lamp.places[i])) lamp.places[i] = around[i];
                }
                lamp.toSides = ShareToSides(shade->size.Size());
                lamp.spread = SOFT;
            }
            for (Vector3& place : lamp.places) place = pose.Point(place);
            home.lamps.push_back(std::move(lamp));
        }
    }

    // One without a model is left out, and people are told.
    const Product& ProductOf(const std::string& id) {
        const auto [known, isNew] = products.emplace(id, Product());
        Product& product = known->second;
        if (!isNew) return product;
        try {
            const auto record = shop.Record("objects", id);
            if (record) product = ReadProduct(*record);
            if (!product.model)
                home.notes.push_back("The shop has no product " + id + ", so the picture shows none");
        } catch (const Json::exception&) {
            home.notes.push_back("The shop's data of product " + id +
                                 " is damaged, so the picture shows none");
        }
        return product;
    }

    Product ReadProduct(const Json& record) {
        const Json& low = record.at("low");
        const Model& model = ModelOf(low.at("model3D_id"));
        return {model.parts.empty() ? nullptr : &model, low.at("materials_ids"),
                HasWord(record, {"cortinas", "estores"}), HasWord(record, {"ventana", "puerta"})};
    }

    const Model& ModelOf(const std::string& id) {
        const auto known = models.find(id);
        if (known != models.end()) return known->second;
        const auto record = shop.Record("models3d", id);
        const auto file = record ? shop.File("models3d", id, record->at("low")) : std::nullopt;
        return models.emplace(id, file ? ReadModelFile(*file) : Model()).first->second;
    }

    static float ShareToSides(Vector3 shade) {
        const bool isBall = shade.y >= shade.x * 0.9f;
        return isBall ? 1 : THROUGH_SHADES;
    }

    static float KelvinOf(const std::string& warmth) {
        const auto known = std::find_if(app::WARMTHS.begin(), app::WARMTHS.end(),
                                        [&](const app::Warmth& one) { return one.name == warmth; });
        return known == app::WARMTHS.end() ? KelvinOf("neutral") : known->kelvin;
    }

    static Vector3 IntensityOf(const Json& light) {
        const float strength = std::clamp(SoundOr(light, "intensity", 1), 0.f, 100.f) * app::LAMPLIGHT;
        return Linear(engine::WhiteOf(KelvinOf(light.value("color", "")))) * strength;
    }

    // Bulbs are as bright as their surface is small. The shade around them is as bright as what it lets
    // through.
    uint32_t LightUp(uint32_t surface, Vector3 intensity, const Model& model, const Model::Part& part) {
        const bool isBulb = home.surfaces[surface].isBulb, isShade = home.surfaces[surface].isShade;
        if (!isBulb && !isShade) return Variant(surface, [](Surface& body) { body.isAroundLight = true; });
        constexpr float SMALLEST = 1e-3f;  // square metres
        const Vector3 size = part.size.Size();
        const float glow = isBulb ? 1 / std::max(model.AreasOf(part).back() / 4, SMALLEST)
                                  : ShareToSides(size) / std::max(size.x * size.y, SMALLEST);
        return Variant(surface, [&](Surface& shining) { shining.glow = intensity * glow; });
    }

    // Answers the pane's own surface: others may lead elsewhere.
    uint32_t AddOpening(const Bounds& pane, const Matrix4& pose, uint32_t glass) {
        if (home.openings.size() == MOST_PANES) return glass;
        const Vector3 size = pane.max - pane.min;
        Opening opening{pose.Point({pane.min.x, pane.min.y, (pane.min.z + pane.max.z) / 2}),
                        pose.Direction({size.x, 0, 0}), pose.Direction({0, size.y, 0}), glass};
        if (!(opening.Area() > 1e-4f)) return glass;
        opening.surface = Variant(glass, [](Surface&) {});
        home.openings.push_back(opening);
        return opening.surface;
    }

    uint32_t SurfaceOf(const std::string& id, bool isSmooth) {
        const auto [known, isNew] =
            surfaceOf.emplace(std::pair(id, isSmooth), static_cast<uint32_t>(home.surfaces.size()));
        if (isNew) home.surfaces.push_back(finisher.Make(id, isSmooth));
        return known->second;
    }
    template <class Change>
    uint32_t Variant(uint32_t surface, const Change& change) {
        home.surfaces.push_back(home.surfaces[surface]);
        change(home.surfaces.back());
        return static_cast<uint32_t>(home.surfaces.size() - 1);
    }

    void Add(const Model& model, const Model::Part& part, const Matrix4& pose, uint32_t surface) {
        const std::vector<uint32_t>& corners = part.triangles;
        if (home.triangles.size() + corners.size() / 3 > MOST_TRIANGLES)
            throw Refusal("The home has more details than a picture can show");
        std::unordered_map<uint32_t, uint32_t> placeOf;
        Triangle triangle{{}, surface};
        for (size_t i = 0; i < corners.size(); ++i) {
            const auto [known, isNew] =
                placeOf.emplace(corners[i], static_cast<uint32_t>(home.corners.size()));
            if (isNew) {
                const auto& [position, normal, texture] = model.corners[corners[i]];
                home.corners.push_back({pose.Point(position), pose.Normal(normal), texture});
                const Vector3 place = home.corners.back().position;
                if (!(place.LengthSquared() < 1e10f)) throw Refusal("A part of the home lies too far away");
            }
            triangle.corners[i % 3] = known->second;
            if (i % 3 == 2) home.triangles.push_back(triangle);
        }
    }

    Home& home;
    Shop& shop;
    Finisher finisher;
    float aspect;
    std::unordered_map<int, const Json*> originals;
    std::unordered_map<const Json*, Model> meshes;
    std::map<std::string, Model> models;
    std::map<std::string, Product> products;
    std::map<std::pair<std::string, bool>, uint32_t> surfaceOf;
    std::vector<Plane> floors, panels;
    std::vector<Plane> ceilings;  // one a room
    size_t planeParts = 0;
};

}  // namespace

Ray View::RayThrough(float x, float y, float aspect) const {
    const auto ray = [&](Vector3 way) { return Ray{pose.Position(), pose.Direction(way).Normalized()}; };
    if (!isPanorama) return ray({(2 * x - 1) * aspect * slope, (1 - 2 * y) * slope, 1});
    const float turn = (2 * x - 1) * engine::PI, height = (0.5f - y) * engine::PI;
    return ray({std::cos(height) * std::sin(turn), std::sin(height), std::cos(height) * std::cos(turn)});
}

bool Home::IsDay() const {
    constexpr float DUSK = 0.01f;  // the sky's light, from which on windows light up a room
    return sky.Daylight() > DUSK;
}

Home ReadHome(const Json& description, Shop& shop, float aspect) {
    Home home;
    const Json& environment = description.at("environment");
    // The application's figures suit a film that doesn't adapt by itself, so only what is unusual in them
    // counts.
    const float usual = environment.at("sun").at("sunType") == "disabled" ? AT_NIGHT : BY_DAY;
    home.exposure = std::sqrt(std::clamp(SoundOr(environment, "filmExposure", usual), 0.1f, 10.f) / usual);
    home.sky = Sky(environment, shop);
    Reader reader(home, shop, aspect);
    reader.Read(description.at("sceneTree").at("root"), Matrix4());
    reader.Finish();
    return home;
}

}  // namespace cloud::rendering
