/*
 * Turns a few outlines given in millimetres into meshes one metre long, from which baseboards and
 * cornices are laid. Profiles holds each outline from the bottom to the top, with AddCurve
 * rounding its bends, and ProfileMesh draws an outline along the x axis and closes both ends.
 * OnCreated does this once for each outline and keeps the inactive pieces by their MoldingsId for
 * Get. An outline must have (0, 0) as its corner with the floor or ceiling, since the ends are
 * closed from there.
 */
#include "app/home/moldings/molding_prefabs.h"

#include "app/home/records/molding_data.h"
#include "app/home/shell/molding_entity.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Mesh;
using engine::SceneObject;
using engine::Shared;
using engine::Vector2;
using engine::Vector3;

// What is seen of a moulding cut across, from the bottom to the top: out from the wall and up, in
// millimetres.
using Profile = std::vector<Vector2>;

static constexpr float MILLIMETRES = 0.001f;
// This is the cosine of about 37 degrees. The 45 degree bevel of baseboardBisel (cosine 0.71)
// keeps its sharp edge, while the small turns within a curve are shaded as one surface.
static constexpr float SMOOTH = 0.8f;  // the least cosine between parts of one curve

// A quarter of an ellipse that begins upright, or else lying.
static void AddCurve(Profile& profile, Vector2 to, bool beginsUpright) {
    static constexpr int PARTS = 6;
    const Vector2 from = profile.back(), way = to - from;
    // The start is already in the profile, so the loop begins at 1; a doubled point would make a
    // part without a direction. At i = 6 both shares are 1 and the curve ends on `to`. From {14,
    // 60} to {0, 80}, beginning upright, i = 3 gives 45 degrees, shares of 0.29 and 0.71, and the
    // point {9.9, 74.1}.
    for (int i = 1; i <= PARTS; ++i) {
        const float angle = engine::PI / 2 * i / PARTS;
        const Vector2 share = beginsUpright ? Vector2{1 - std::cos(angle), std::sin(angle)}
                                            : Vector2{std::sin(angle), 1 - std::cos(angle)};
        profile.push_back(from + way * share);
    }
}

static const std::map<MoldingsId, Profile>& Profiles() {
    static const std::map<MoldingsId, Profile> PROFILES = [] {
        Profile curved = {{14, 0}, {14, 60}};
        AddCurve(curved, {0, 80}, true);
        Profile classic = {{16, 0}, {16, 70}, {13, 72}, {13, 80}};
        AddCurve(classic, {5, 96}, false);
        classic.insert(classic.end(), {{5, 100}, {0, 100}});
        Profile hollow = {{0, -60}, {6, -60}};
        AddCurve(hollow, {50, -6}, true);
        hollow.push_back({50, 0});
        Profile stepped = {{0, -90}, {10, -90}, {10, -78}};
        AddCurve(stepped, {40, -40}, true);
        stepped.insert(stepped.end(), {{40, -30}, {52, -30}});
        AddCurve(stepped, {70, -10}, false);
        stepped.push_back({70, 0});
        return std::map<MoldingsId, Profile>{
            {MoldingsId::baseboardBisel, {{12, 0}, {12, 62}, {4, 70}, {0, 70}}},
            {MoldingsId::baseboardCurve, curved},
            {MoldingsId::baseboardClassic, classic},
            {MoldingsId::ceilingCorniceCurve, hollow},
            {MoldingsId::ceilingCorniceClassic, stepped},
        };
    }();
    return PROFILES;
}

// Each part of the outline has four vertices of its own, and each end has its own fan, so that
// normals can differ where faces meet. The four points of baseboardBisel give three parts: 12 + 2
// * 5 = 22 vertices and 6 + 6 = 12 triangles.
class ProfileMesh {
public:
    explicit ProfileMesh(const Profile& profile) {
        std::vector<Vector2> facing;  // of each part, out from the wall and up
        for (size_t i = 0; i + 1 < profile.size(); ++i) {
            const Vector2 way = (profile[i + 1] - profile[i]).Normalized();
            // The direction turned by a quarter: an upright part {0, 1} faces {1, 0}, out from the
            // wall. An outline listed from the top down would face into the wall.
            facing.push_back({way.y, -way.x});
        }
        float height = 0;  // along the profile, for the picture
        for (size_t i = 0; i < facing.size(); ++i) {
            const float next = height + Vector2::Distance(profile[i], profile[i + 1]);
            AddEdge(profile[i], i > 0 ? Blend(facing[i], facing[i - 1]) : facing[i], height);
            AddEdge(profile[i + 1], i + 1 < facing.size() ? Blend(facing[i], facing[i + 1]) : facing[i],
                    next);
            AddQuad(static_cast<uint32_t>(vertices.size()) - 4);
            height = next;
        }
        AddEnd(profile, 0);
        AddEnd(profile, 1);
    }

    Shared<Mesh> Make() && {
        auto mesh = Shared<Mesh>::Make();
        mesh->SetVertices(std::move(vertices));
        mesh->SetNormals(std::move(normals));
        mesh->SetUv(std::move(uv));
        mesh->SetTriangles(std::move(triangles));
        // Tangents are worked out from the normals and uv, so these must be set before.
        mesh->RecalculateTangents();
        return mesh;
    }

private:
    static Vector2 Blend(Vector2 own, Vector2 neighbour) {
        return Vector2::Dot(own, neighbour) > SMOOTH ? (own + neighbour).Normalized() : own;
    }

    void Add(float along, Vector2 point, Vector3 normal, Vector2 picture) {
        // Out from the wall is towards negative z, with the back at z = 0: the point {12, 62} at
        // along = 1 becomes (1, 0.062, -0.012).
        vertices.push_back({along, point.y * MILLIMETRES, -point.x * MILLIMETRES});
        normals.push_back(normal);
        uv.push_back(picture * MoldingEntity::MATERIAL_CORRECT_TILING_SCALE);
    }
    void AddEdge(Vector2 point, Vector2 facing, float height) {
        for (const float along : {0.0f, 1.0f}) {
            Add(along, point, {0, facing.y, -facing.x}, {along, height * MILLIMETRES});
        }
    }
    // Two edges, each from the start to the end.
    void AddQuad(uint32_t first) {
        for (const uint32_t corner : {0, 2, 1, 1, 2, 3}) triangles.push_back(first + corner);
    }
    // A fan around the corner at the wall.
    void AddEnd(const Profile& profile, float along) {
        const auto first = static_cast<uint32_t>(vertices.size());
        const Vector3 facing = along > 0 ? Vector3::Right() : Vector3::Left();
        Add(along, {}, facing, {});
        for (const Vector2 point : profile) Add(along, point, facing, point * MILLIMETRES);
        for (uint32_t i = 1; i < profile.size(); ++i) {
            const uint32_t next = first + i + 1;
            // The ends face opposite ways, so their triangles go round in opposite orders; with a
            // single order one end would face inwards.
            for (const uint32_t corner :
                 {first, along > 0 ? first + i : next, along > 0 ? next : first + i}) {
                triangles.push_back(corner);
            }
        }
    }

    std::vector<Vector3> vertices, normals;
    std::vector<Vector2> uv;
    std::vector<uint32_t> triangles;
};

void MoldingPrefabs::OnCreated() {
    auto material = Shared<engine::Material>::Make();
    material->name = InstalledDefaultMaterials()->baseboardMaterialId;
    // An id without an outline gets no piece here, and Get throws for it.
    for (const auto& [id, profile] : Profiles()) {
        SceneObject& piece = engine::Scene::Create(NameOf(id), &Owner());
        piece.SetActive(false);
        piece.Add<engine::MeshRenderer>(ProfileMesh(profile).Make(), material);
        moldings[id] = piece;
    }
}

}  // namespace app
