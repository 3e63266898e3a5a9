/*
 * Turns the text of an OBJ file into a mesh in one pass. The parser hands each line to a
 * MeshBuilder, which collects positions, normals and texture coordinates in the file's own
 * numbering; each face then looks its corners up there, makes vertices of new combinations and
 * adds triangles to the part of the current material. Build comes last and checks the result
 * before it makes a mesh.
 */
#include "app/catalogue/assets/model_reader.h"

#include <algorithm>
#include <cmath>
#include <map>
#include <tuple>

#include "app/catalogue/assets/bytes_stream.h"

#define TINYOBJLOADER_IMPLEMENTATION
#include <tiny_obj_loader.h>

namespace app {
namespace {

// Gathers what the file says, line by line. Corners that agree in everything become one vertex.
class MeshBuilder {
public:
    // The callbacks are plain functions that can't capture anything, so the builder travels as the
    // user pointer, the last argument of the load call, and comes back as self.
    void Read(std::istream& file) {
        tinyobj::callback_t lines;
        lines.vertex_cb = [](void* self, float x, float y, float z, float) {
            static_cast<MeshBuilder*>(self)->positions.push_back({x, y, z});
        };
        lines.normal_cb = [](void* self, float x, float y, float z) {
            static_cast<MeshBuilder*>(self)->normals.push_back({x, y, z});
        };
        lines.texcoord_cb = [](void* self, float x, float y, float) {
            static_cast<MeshBuilder*>(self)->coordinates.push_back({x, y});
        };
        lines.index_cb = [](void* self, tinyobj::index_t* corners, int count) {
            static_cast<MeshBuilder*>(self)->AddFace(corners, count);
        };
        lines.usemtl_cb = [](void* self, const char* name, int) {
            static_cast<MeshBuilder*>(self)->material = name;
        };
        tinyobj::LoadObjWithCallback(file, lines, this);
    }

    engine::Shared<engine::Mesh> Build() const {
        const auto isSomewhere = [](const engine::Vector3& one) {
            // One sum tests all three: an infinite or undefined coordinate leaves it infinite or
            // undefined too.
            return std::isfinite(one.x + one.y + one.z);
        };
        if (parts.empty() || !std::all_of(vertices.begin(), vertices.end(), isSomewhere)) return nullptr;
        auto mesh = engine::Shared<engine::Mesh>::Make();
        mesh->SetVertices(vertices);
        if (!coordinates.empty()) mesh->SetUv(uv);
        for (size_t i = 0; i < parts.size(); ++i) mesh->SetTriangles(parts[i], static_cast<int>(i));
        // A single vertex without a normal discards the file's normals, and all are calculated
        // from the triangles instead.
        if (hasAllNormals) {
            mesh->SetNormals(vertexNormals);
        } else {
            mesh->RecalculateNormals();
        }
        return mesh;
    }

private:
    using Corner = std::tuple<size_t, size_t, size_t>;
    static constexpr size_t NONE = SIZE_MAX;

    // Files count from 1, or backwards from the latest with -1.
    template <class List>
    static size_t PlaceIn(const List& list, int number) {
        // With 8 entries, 3 gives place 2 and -1 gives 7. A number left out arrives as 0 and gives
        // NONE, as does 9. The size is the one reached so far, so faces find only what stands
        // above them in the file.
        const auto size = static_cast<int64_t>(list.size());
        const int64_t place = number < 0 ? size + number : int64_t{number} - 1;
        return place >= 0 && place < size ? static_cast<size_t>(place) : NONE;
    }

    void AddFace(const tinyobj::index_t* corners, int count) {
        std::vector<uint32_t> face;
        for (int i = 0; i < count; ++i) {
            const Corner corner{PlaceIn(positions, corners[i].vertex_index),
                                PlaceIn(coordinates, corners[i].texcoord_index),
                                PlaceIn(normals, corners[i].normal_index)};
            if (std::get<0>(corner) == NONE) return;
            face.push_back(VertexOf(corner));
        }
        if (face.size() < 3) return;
        // Looked up only for a face that has triangles, so no part stays empty. Materials used in
        // the order A, B, A give parts 0, 1, 0.
        const size_t part = partOf.emplace(material, parts.size()).first->second;
        if (part == parts.size()) parts.emplace_back();
        // A fan around the first corner: a face 0 1 2 3 becomes 0 1 2 and 0 2 3.
        for (size_t i = 2; i < face.size(); ++i) {
            parts[part].insert(parts[part].end(), {face[0], face[i - 1], face[i]});
        }
    }

    // A cube with 8 positions and a normal per side gets 24 vertices, as each position meets three
    // normals. The vertices, uv and vertexNormals lists grow together, so one index serves all
    // three.
    uint32_t VertexOf(const Corner& corner) {
        const auto [known, isNew] = vertexOf.emplace(corner, static_cast<uint32_t>(vertices.size()));
        if (isNew) {
            const auto [position, coordinate, normal] = corner;
            vertices.push_back(positions[position]);
            uv.push_back(coordinate == NONE ? engine::Vector2() : coordinates[coordinate]);
            vertexNormals.push_back(normal == NONE ? engine::Vector3() : normals[normal]);
            hasAllNormals = hasAllNormals && normal != NONE;
        }
        return known->second;
    }

    std::vector<engine::Vector3> positions, normals;
    std::vector<engine::Vector2> coordinates;
    std::string material;

    std::map<Corner, uint32_t> vertexOf;
    std::vector<engine::Vector3> vertices, vertexNormals;
    std::vector<engine::Vector2> uv;
    bool hasAllNormals = true;
    std::map<std::string, size_t> partOf;
    std::vector<std::vector<uint32_t>> parts;
};

}  // namespace

engine::Shared<engine::Mesh> ReadModel(const engine::Bytes& objFile) {
    BytesStream file(objFile);
    MeshBuilder builder;
    builder.Read(file);
    return builder.Build();
}

}  // namespace app
