/*
 * Lays a moulding along one face of a wall as a row of pieces that leaves gaps at doors and
 * wardrobes. CreateMoldingEntity stores the layout, and Lay walks from one end of the wall to the
 * other, handing each free stretch to LaySection. Pieces are reused from one layout to the next:
 * the first inUse sections are shown, and the rest stay hidden in reserve. Each piece wears its
 * own copy of m_moldingMaterial, tiled to its length. The wall must be attached and the profile
 * set through SetData before pieces are laid.
 */
#include "app/home/shell/molding_entity.h"

#include <algorithm>

#include "app/catalogue/category_words.h"
#include "app/catalogue/records/object_json.h"
#include "app/home/moldings/molding_prefabs.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/records/molding_data.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/wall_assets.h"
#include "app/home/shell/vertex_entity.h"
#include "app/home/shell/wall_entity.h"
#include "app/home/shell/wall_visibility.h"
#include "app/home/static_resources.h"
#include "engine/graphics/mesh_renderer.h"

namespace app {

using engine::Material;
using engine::Shared;
using engine::Vector3;

MoldingEntity& MoldingEntity::InstantiateMoldingEntity(WallEntity& containingWall) {
    const auto& prefab = *StaticResources::Instance()->m_moldingEntityPrefab;
    auto& molding = *StaticResources::Copy(prefab, containingWall.Owner()).Get<MoldingEntity>();
    molding.m_wallAttached = containingWall;
    return molding;
}

void MoldingEntity::SetupEntity() {
    Owner().name = "Molding_";
}

void MoldingEntity::SetName(const std::string& text) {
    Owner().name = "Molding_" + text;
    for (size_t i = 0; i < m_sections.size(); ++i) {
        if (const auto& object = m_sections[i].moldingObject) {
            object->name = "MoldingSection" + std::to_string(i) + "_" + text;
        }
    }
}

// --- Layout ---

void MoldingEntity::CreateMoldingEntity(const Layout& newLayout, bool regenerate) {
    layout = newLayout;
    if (regenerate) {
        for (MoldingSection& section : m_sections) {
            // The reference is copied first, because the section lets go of its object on the next
            // line. The section itself stays in the list, and LaySection gives it a new object.
            const auto object = section.moldingObject;
            section.UnassignObject();
            engine::Scene::DestroyNow(object.Get());
        }
    }
    Lay();
}

// In metres, along the wall.
static float LengthOf(const WallObject3dEntity& obstacle) {
    const ObjectJson& product = *obstacle.m_objectJson;
    // A scalable door can differ in size from its product, so its own dimensions count; other
    // obstacles have the catalogue's length.
    const bool isScalable = AnyContainsText(product.filters.subType, "puerta escalable");
    return (isScalable ? obstacle.ObjectDimensions.x : product.GetLength()) * WallEntity::FURNITURE_SCALE;
}

void MoldingEntity::Lay() {
    Vector3 start = m_wallAttached->m_startVertex->GetPosition();
    Vector3 end = m_wallAttached->m_endVertex->GetPosition();
    if (!layout.startVertex) std::swap(start, end);
    const Vector3 way = (end - start).Normalized();
    // Swapping the ends also changes the face. For a wall 0.2 wide along +x this is (0, 0, -0.1);
    // walked the other way, along -x, it is (0, 0, 0.1).
    const Vector3 toFace = Vector3::Cross(Vector3::Up(), way) * (BuildMeasures::GetWidth() / 2);

    inUse = 0;
    // Doors side by side and doors in a corner leave no way for a piece.
    const auto lay = [&](Vector3 begin, Vector3 to) {
        // A stretch of no length, or one that would run backwards, gets no piece.
        if (Vector3::Dot(to - begin, way) > 0) LaySection(begin, to);
    };
    Vector3 from = start + toFace + layout.startPositionOffset;
    if (layout.createSections) {
        for (const WallObject3dEntity* obstacle : ObstaclesFrom(start)) {
            const float length = LengthOf(*obstacle);
            // On a wall of 4 m without offsets, a door of 1 m centred at 2 m has its near edge at
            // 1.5, so pieces run from 0 to 1.5 and from 2.5 to 4. A second door of 0.8 m centred
            // at 2.9 starts at 2.5, just where the first ends, and no piece is laid between them.
            const Vector3 nearEdge = obstacle->Pose().Position() - way * (length / 2);
            // Only the part along the wall is used. An obstacle's height and its distance from the
            // face would otherwise tilt the piece.
            const Vector3 to = from + Vector3::Project(nearEdge - from, way);
            lay(from, to);
            // Moves past the obstacle even when no piece was laid before it.
            from = to + way * length;
        }
    }
    lay(from, end + toFace + layout.endPositionOffset);
    // Pieces left from a longer layout are hidden, not destroyed, so that a later layout can use
    // them again.
    for (size_t i = inUse; i < m_sections.size(); ++i) {
        if (m_sections[i].moldingObject) m_sections[i].moldingObject->SetActive(false);
    }
    // Done at the end, when the pieces and their materials are settled, so that new ones fade like
    // the rest of the wall.
    m_wallAttached->GetWallVisibility().FadeWhatHangsOnIt();
}

void MoldingEntity::LaySection(Vector3 start, Vector3 end) {
    if (inUse == m_sections.size()) m_sections.emplace_back();
    // The reference is taken after the list has grown, as growing may move the sections.
    MoldingSection& section = m_sections[inUse++];
    // Read before a new object is set up, so that a reused piece keeps its material and only its
    // tiling is renewed.
    const Shared<Material> known = section.GetMaterial();
    if (!section.moldingObject) {
        section.moldingObject = StaticResources::Copy(MoldingPrefabs::Get(GetMoldingId()), Owner());
    }
    section.SetupMoldingSection(*section.moldingObject, start, end, layout.rotationOffset,
                                layout.inverseScale);
    section.moldingObject->SetActive(true);
    // The first piece ever laid supplies the common material, unless SetMaterial has given one. It
    // must exist before TileMaterial, which reads the tiling from it.
    if (!m_moldingMaterial) m_moldingMaterial = section.GetMaterial()->Copy();
    TileMaterial(section, known ? known : m_moldingMaterial->Copy());
}

bool MoldingEntity::IsInWallAssetObstacle(WallAssetTypes wallAssetType) {
    return wallAssetType == WallAssetTypes::puerta;
}

bool MoldingEntity::IsWallAssetObstacle(WallAssetTypes wallAssetType) {
    return wallAssetType == WallAssetTypes::armario;
}

std::vector<WallObject3dEntity*> MoldingEntity::ObstaclesFrom(Vector3 start) const {
    std::vector<WallObject3dEntity*> obstacles;
    const WallAssets& assets = m_wallAttached->GetWallAssets();
    for (const auto& object : assets.m_InWallObjectsAttached) {
        if (object && IsInWallAssetObstacle(object->m_wallAssetTypeSelected))
            obstacles.push_back(object.Get());
    }
    for (const auto& object : assets.m_WallObjectsAttached) {
        auto* hung = dynamic_cast<WallObject3dEntity*>(object.Get());
        // Unlike doors, which interrupt both faces, a wardrobe counts only on the face this
        // moulding runs along; startVertex is true for the front.
        if (hung && IsWallAssetObstacle(hung->m_wallAssetTypeSelected) &&
            hung->isInFrontFaceOfWall == layout.startVertex) {
            obstacles.push_back(hung);
        }
    }
    const auto distance = [start](const WallObject3dEntity* object) {
        return Vector3::Distance(start, object->Pose().Position());
    };
    // Lay moves forward from one obstacle to the next, so they must come in order from the end
    // where it starts.
    std::stable_sort(obstacles.begin(), obstacles.end(),
                     [&](auto* first, auto* second) { return distance(first) < distance(second); });
    return obstacles;
}

void MoldingEntity::RemoveMoldingEntity() {
    for (const MoldingSection& section : m_sections) {
        if (section.moldingObject) section.moldingObject->SetActive(false);
    }
}

void MoldingEntity::ShowMoldingEntity() {
    // Only pieces of the present layout come back; the spare ones behind them stay hidden.
    for (size_t i = 0; i < inUse; ++i) {
        if (m_sections[i].moldingObject) m_sections[i].moldingObject->SetActive(true);
    }
}

// --- Materials ---

// Every piece has a material of its own, since its picture repeats by the piece's length.
void MoldingEntity::TileMaterial(MoldingSection& section, Shared<Material> material) {
    // Always taken from the common material, never from the piece's own, which is already scaled
    // and would shrink further with each layout.
    const engine::Vector2 tiling = m_moldingMaterial->Tiling();
    const float length = section.moldingObject ? section.moldingObject->pose.LocalScale().x : 1;
    // The object's x scale is the piece's length. With a common tiling of (10, 10) and a length of
    // 2, the piece gets about (0.508, 0.254).
    material->SetTiling(
        {tiling.x * length / MATERIAL_CORRECT_TILING_SCALE, tiling.y / MATERIAL_CORRECT_TILING_SCALE});
    section.material = material;
    if (section.moldingObjectRenderer) section.moldingObjectRenderer->SetMaterial(std::move(material));
}

void MoldingEntity::SetMaterial(const Shared<Material>& material) {
    if (!material) return;
    m_moldingMaterial = material->Copy();
    // Hidden sections are included, so a spare piece has the right material when it is next used.
    for (MoldingSection& section : m_sections) TileMaterial(section, m_moldingMaterial->Copy());
    m_wallAttached->GetWallVisibility().FadeWhatHangsOnIt();
}

Shared<Material> MoldingEntity::GetMaterial() const {
    if (m_moldingMaterial || m_sections.empty()) return m_moldingMaterial;
    return m_sections[0].GetMaterial();
}

// --- Record and life ---

MoldingsId MoldingEntity::GetMoldingId() const {
    const auto* data = static_cast<const MoldingData*>(m_Data.get());
    // The cast needs no check, since GetData and SetData put only MoldingData or null here. Null
    // gives no profile.
    return data ? data->moldingId : MoldingsId::none;
}

std::shared_ptr<Data> MoldingEntity::GetData(bool regenerate) {
    const auto own = std::static_pointer_cast<MoldingData>(m_Data);
    if (own && !regenerate) return own;
    auto fresh = MoldingData::Make();
    if (own) {
        // The id goes over with the profile, so the new record still stands for the same moulding.
        fresh->id = own->id;
        fresh->moldingId = own->moldingId;
    }
    m_Data = fresh;
    return fresh;
}

void MoldingEntity::SetData(const std::shared_ptr<Data>& data) {
    // Data of another kind becomes null, which leaves the moulding without a profile.
    m_Data = std::dynamic_pointer_cast<MoldingData>(data);
}

void MoldingEntity::OnDestroyNodeEntity() {
    // The pieces are children of this object and go with it; the sections are dropped first, so
    // none is left referring to them.
    m_sections.clear();
    engine::Scene::DestroyNow(&Owner());
}

}  // namespace app
