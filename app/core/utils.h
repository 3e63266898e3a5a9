// Geometry of floor plans, and conversions of pictures and texts, that the whole application shares.
#pragma once

#include <span>
#include <string>
#include <vector>

#include "engine/host.h"

namespace engine {
class Material;
class Mesh;
class MeshCollider;
class Sprite;
class Texture;
template <class T>
class Ref;
template <class T>
class Shared;
}  // namespace engine

namespace app {

namespace Utils {

// --- Points and segments, in space ---
// C lies strictly between the two planes through A and B that AB is normal to.
bool IsCBetweenAB(engine::Vector3 A, engine::Vector3 B, engine::Vector3 C);
// C lies on AB, or so close that each end sees it at most 8 degrees beside the other.
bool IsCBetweenABParalel(engine::Vector3 A, engine::Vector3 B, engine::Vector3 C);
// B lies on the line through A and C.
bool AreABCOneTheSameLine(engine::Vector3 A, engine::Vector3 B, engine::Vector3 C);
// At most 5 cm apart: such corners count as one.
bool IsSameVertexPosition(engine::Vector3 firstVertex, engine::Vector3 secondVertex);

// --- In the floor plane; heights don't matter ---
// Where two segments cross, at the height of the first one's start; infinite when they don't. Their ends
// belong to them, their starts don't.
engine::Vector3 VectorIntersectionPoint2D(engine::Vector3 startPointInVector1,
                                          engine::Vector3 endPointInVector1,
                                          engine::Vector3 startPointInVector2,
                                          engine::Vector3 endPointInVector2);
// Of an outline that ends where it began; never negative.
float GetPolygonArea(std::span<const engine::Vector2> vertex);
// Of an outline without its first point again; negative when it runs counter-clockwise seen from above.
float GetPolygonArea(std::span<const engine::Vector3> vertex);
// Of the edges, the right and the upper ones (towards +x and +z) belong to the inside.
bool InsidePolygon(std::span<const engine::Vector3> polygon, engine::Vector3 p);
bool GroupVerticesInsidePolygon(std::span<const engine::Vector3> polygon,
                                std::span<const engine::Vector3> verticesGroup);  // all of them
bool IsAnyVertexInsidePolygon(std::span<const engine::Vector3> polygon,
                              std::span<const engine::Vector3> verticesGroup);

// --- Pictures ---
// What the main camera sees, as a file.
engine::Bytes TakeScreenShot(int resWidth, int resHeight, bool isJpg);
engine::Shared<engine::Sprite> ConvertTextureToSprite(engine::Shared<engine::Texture> texture2D);
// Its lower left part, of at most that size.
engine::Shared<engine::Sprite> ConvertTextureToSprite(engine::Shared<engine::Texture> texture2D, int width,
                                                      int height);
// As a PNG or JPEG file; empty when the texture can't be read.
engine::Bytes GetTextureBytes(const engine::Shared<engine::Texture>& texture, bool isJpeg);
// From a PNG or JPEG file; a single pixel when it is neither.
engine::Shared<engine::Texture> LoadImagesAndCompress(engine::Bytes imageBytes);
std::vector<float> Vector2ArrayToFloatArray(std::span<const engine::Vector2> vectorArray);
std::vector<float> Vector3ArrayToFloatArray(std::span<const engine::Vector3> vectorArray);

// --- Materials and meshes ---
// The catalogue id that a material is named by, without the suffix of a private copy.
std::string GetMaterialNameId(const engine::Material& material);
// Whether the target looks like the original and is it or a private copy of it.
bool CompareMaterials(const engine::Shared<engine::Material>& originalMaterial,
                      const engine::Shared<engine::Material>& targetMaterial);

void UpdateMeshColliderFromMesh(const engine::Shared<engine::Mesh>& mesh, engine::MeshCollider& collider);

// --- Texts ---
std::string GetAnUID();  // ten letters and digits
engine::Bytes ConvertStringToBytes(const std::string& param);
// Leaves ASCII letters, digits, colons, parentheses and white space; accented letters lose their accents.
void ValidateFileNameChars(std::string& renderName);
std::string RandomString(int length);  // of capitals and digits
void OpenURL(const std::string& url);

}  // namespace Utils

}  // namespace app
