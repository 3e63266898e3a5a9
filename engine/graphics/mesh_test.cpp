/*
 * Checks the shapes and the derived data of a mesh by geometry instead of by lists of expected
 * vertices: volume and facing for the basic shapes, directions for normals and tangents, and
 * bounds and exceptions for parts.
 */
#include "engine/graphics/mesh.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(MeshTest, BasicShapesAreClosedAndFaceOutward) {
    struct Case {
        const char* name;
        Shared<Mesh> mesh;
        Vector3 size;
        float volume;  // of a body as round as the real one, or a little less
    };
    for (const Case& one : {Case{"box", Mesh::Box({1, 2, 3}), {1, 2, 3}, 6},
                            Case{"sphere", Mesh::Sphere(1, 64), {2, 2, 2}, 4.0f / 3 * PI},
                            Case{"cylinder", Mesh::Cylinder(1, 2, 64), {2, 2, 2}, 2 * PI}}) {
        const Mesh& mesh = *one.mesh;
        EXPECT_LT((mesh.LocalBounds().Size() - one.size).Length(), 0.01f) << one.name;
        float volume = 0;
        for (size_t i = 0; i < mesh.Triangles().size(); i += 3) {
            const uint32_t* corner = &mesh.Triangles()[i];
            const Vector3 a = mesh.Vertices()[corner[0]], b = mesh.Vertices()[corner[1]],
                          c = mesh.Vertices()[corner[2]];
            const Vector3 facing = Vector3::Cross(b - a, c - a);
            // The signed volume of the tetrahedron between the origin and the triangle. Over a
            // closed surface these add up to the body's volume, 6 for the box; a triangle turned
            // inward would subtract its share.
            volume += Vector3::Dot(a, facing) / 6;
            // At the sphere's poles some triangles have no area, and so no facing to compare.
            if (facing.Length() > 1e-5f) {
                EXPECT_GT(Vector3::Dot(facing, mesh.Normals()[corner[0]]), 0)
                    << one.name << ", triangle " << i / 3;
            }
        }
        // The cylinder with 64 sides lacks about 0.16 percent of the round one.
        EXPECT_NEAR(volume, one.volume, one.volume * 0.01f) << one.name;
    }
}

TEST(MeshTest, NormalsAndTangentsFollowTheTriangles) {
    // The cross products of its triangles are just 0.002 × 0.002 = 0.000004 long.
    const auto mesh = Mesh::Quad({0.002f, 0.002f});  // small ones too
    mesh->RecalculateNormals();
    mesh->RecalculateTangents();
    for (int i = 0; i < 4; ++i) {
        EXPECT_EQ(mesh->Normals()[i], Vector3::Back());
        // Texture coordinates grow to the right and upward: up = normal × tangent, turned by w.
        const Vector4 tangent = mesh->Tangents()[i];
        const Vector3 right{tangent.x, tangent.y, tangent.z};
        EXPECT_EQ(right, Vector3::Right());
        // Here (0, 0, -1) × (1, 0, 0) is (0, -1, 0), so w has to be -1.
        EXPECT_EQ(Vector3::Cross(mesh->Normals()[i], right) * tangent.w, Vector3::Up());
    }
}

TEST(MeshTest, PartsHaveTheirOwnBoundsAndWrongTrianglesAreRefused) {
    const auto mesh = Shared<Mesh>::Make();
    mesh->SetVertices({{0, 0, 0}, {0, 1, 0}, {1, 1, 0}, {5, 0, 0}, {5, 1, 0}, {6, 1, 0}});
    mesh->SetTriangles({0, 1, 2});
    // Skips part 1, which comes into being empty.
    mesh->SetTriangles({3, 4, 5}, 2);
    EXPECT_EQ(mesh->PartCount(), 3);
    EXPECT_EQ(mesh->PartBounds(2).min, (Vector3{5, 0, 0}));
    EXPECT_TRUE(mesh->PartBounds(1).IsEmpty());
    EXPECT_THROW(mesh->SetTriangles({0, 1, 6}), std::out_of_range);
    EXPECT_THROW(mesh->SetTriangles({0, 1}), std::invalid_argument);

    // The triangles stay as they were, which doesn't matter here: LocalBounds() looks at the
    // vertices alone.
    mesh->SetVertices({{0, 0, 0}, {0, 2, 0}, {2, 2, 0}});
    EXPECT_EQ(mesh->LocalBounds().max, (Vector3{2, 2, 0})) << "the bounds follow a refill";
}

}  // namespace
}  // namespace engine
