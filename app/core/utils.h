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

class VertexEntity;
class WallEntity;
class WallObjectEntity;

class Utils {
public:
    // --- Points and segments, in space ---
    // C lies strictly between the two planes through A and B that AB is normal to.
    static bool IsCBetweenAB(engine::Vector3 A, engine::Vector3 B, engine::Vector3 C);
    // C lies on AB, or so close that each end sees it at most 8 degrees beside the other.
    static bool IsCBetweenABParalel(engine::Vector3 A, engine::Vector3 B, engine::Vector3 C);
    // B lies on the line through A and C.
    static bool AreABCOneTheSameLine(engine::Vector3 A, engine::Vector3 B, engine::Vector3 C);
    // At most 5 cm apart: such corners count as one.
    static bool IsSameVertexPosition(engine::Vector3 firstVertex, engine::Vector3 secondVertex);

    // --- In the floor plane; heights don't matter ---
    // Where two segments cross, at the height of the first one's start; infinite when they don't. Their ends
    // belong to them, their starts don't.
    static engine::Vector3 VectorIntersectionPoint2D(engine::Vector3 startPointInVector1,
                                                     engine::Vector3 endPointInVector1,
                                                     engine::Vector3 startPointInVector2,
                                                     engine::Vector3 endPointInVector2);
    // Of an outline that ends where it began; never negative.
    static float GetPolygonArea(std::span<const engine::Vector2> vertex);
    // Of an outline without its first point again; negative when it runs counter-clockwise seen from above.
    static float GetPolygonArea(std::span<const engine::Vector3> vertex);
    // Of the edges, the right and the upper ones (towards +x and +z) belong to the inside.
    static bool InsidePolygon(std::span<const engine::Vector3> polygon, engine::Vector3 p);
    static bool GroupVerticesInsidePolygon(std::span<const engine::Vector3> polygon,
                                           std::span<const engine::Vector3> verticesGroup);  // all of them
    static bool IsAnyVertexInsidePolygon(std::span<const engine::Vector3> polygon,
                                         std::span<const engine::Vector3> verticesGroup);

    // --- Walls and corners ---
    static bool IsSameVertexPosition(const VertexEntity& firstVertex, const VertexEntity& secondVertex);
    static bool IsVertexPositionInDistance(const VertexEntity& firstVertex, const VertexEntity& secondVertex,
                                           float distance);
    // The corner lies beside the wall, between its ends, at most 10 cm from its middle line and closer still
    // for walls longer than a metre.
    static bool IsVertexCollidingWithWall(const VertexEntity& vertex, const WallEntity& wallEntity);
    // The point lies on the wall's middle line, between its ends, whatever their heights.
    static bool IsPointCollidingWithWall(engine::Vector3 point, const WallEntity& wallEntity);
    // Something that hangs on a wall is less than 10 cm from the point, at the height of one of these.
    static bool CheckPointCollisionWithFurniture(engine::Vector3 point,
                                                 std::span<const engine::Ref<WallObjectEntity>> wallObjects);
    // Or the opposite one. The threshold is the least cosine of the angle between them.
    static bool AreWallsInSameDirection(const WallEntity& firstWall, const WallEntity& secondWall,
                                        float threshold);
    // The cosine of the angle between them lies below the threshold, which is near -1.
    static bool AreWallsInOppositeDirection(const WallEntity& firstWall, const WallEntity& secondWall,
                                            float threshold);

    // --- Pictures ---
    // What the main camera sees, as a file.
    static engine::Bytes TakeScreenShot(int resWidth, int resHeight, bool isJpg);
    static engine::Shared<engine::Sprite> ConvertTextureToSprite(engine::Shared<engine::Texture> texture2D);
    // Its lower left part, of at most that size.
    static engine::Shared<engine::Sprite> ConvertTextureToSprite(engine::Shared<engine::Texture> texture2D,
                                                                 int width, int height);
    // As a PNG or JPEG file; empty when the texture can't be read.
    static engine::Bytes GetTextureBytes(const engine::Shared<engine::Texture>& texture, bool isJpeg);
    // From a PNG or JPEG file; a single pixel when it is neither.
    static engine::Shared<engine::Texture> LoadImagesAndCompress(engine::Bytes imageBytes);
    static std::vector<float> Vector2ArrayToFloatArray(std::span<const engine::Vector2> vectorArray);
    static std::vector<float> Vector3ArrayToFloatArray(std::span<const engine::Vector3> vectorArray);

    // --- Materials and meshes ---
    // The catalogue id that a material is named by, without the suffix of a private copy.
    static std::string GetMaterialNameId(const engine::Material& material);
    // Whether the target looks like the original and is it or a private copy of it.
    static bool CompareMaterials(const engine::Shared<engine::Material>& originalMaterial,
                                 const engine::Shared<engine::Material>& targetMaterial);

    static void UpdateMeshColliderFromMesh(const engine::Shared<engine::Mesh>& mesh,
                                           engine::MeshCollider& collider);

    // --- Texts ---
    static engine::Bytes ConvertStringToBytes(const std::string& param);
    // Leaves ASCII letters, digits, colons, parentheses and white space; accented letters lose their accents.
    static void ValidateFileNameChars(std::string& renderName);
    static std::string RandomString(int length);  // of capitals and digits
    static void OpenURL(const std::string& url);
    // Says so in a hint, and offers to share the text on a phone or tablet.
    static void CopyToClipboard(const std::string& textToCopy);
};

}  // namespace app
