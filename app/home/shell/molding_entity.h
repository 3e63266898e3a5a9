// A baseboard or a ceiling cornice along one face of a wall: pieces between the doors and wardrobes there.
#pragma once

#include "app/home/entity.h"
#include "app/home/moldings/molding_section.h"
#include "app/home/moldings/moldings_id.h"
#include "engine/graphics/material.h"

namespace app {

class WallEntity;
class WallObject3dEntity;
enum class WallAssetTypes;

class MoldingEntity final : public Entity {
public:
    // How it runs along its wall.
    struct Layout {
        engine::Vector3 startPositionOffset, endPositionOffset;  // of its ends, in metres
        engine::Quaternion rotationOffset;                       // of every piece
        // From the wall's start, along its front face; else from its end, along the back.
        bool startVertex = true;
        bool inverseScale = false;   // pieces are mirrored along their length
        bool createSections = true;  // leave out what stands in the way
    };

    static constexpr float MATERIAL_CORRECT_TILING_SCALE = 39.37f;

    // Below the wall's object; without pieces yet.
    static MoldingEntity& InstantiateMoldingEntity(WallEntity& containingWall);

    // Lays the pieces. To regenerate makes them anew, as a change of the profile needs.
    void CreateMoldingEntity(const Layout& layout, bool regenerate);
    void SetName(const std::string& text);
    void RemoveMoldingEntity();  // hides the pieces
    void ShowMoldingEntity();
    const std::vector<MoldingSection>& GetSections() const { return m_sections; }

    static bool IsInWallAssetObstacle(WallAssetTypes wallAssetType);  // in either face: doors
    static bool IsWallAssetObstacle(WallAssetTypes wallAssetType);    // on the moulding's face: wardrobes

    MoldingsId GetMoldingId() const;                                     // its profile
    void SetMaterial(const engine::Shared<engine::Material>& material);  // none changes nothing
    engine::Shared<engine::Material> GetMaterial() const;

    std::shared_ptr<Data> GetData(bool regenerate) override;  // regenerate: only the profile is kept
    void SetData(const std::shared_ptr<Data>& data) override;
    engine::Bounds GetBounds() override { return {}; }
    void HideMe() override { DestroyMe(); }
    void ShowMe() override {}
    void OnDestroyNodeEntity() override;
    void OnCreated() override { SetupEntity(); }

protected:
    void SetupEntity() override;

private:
    void Lay();
    void LaySection(engine::Vector3 start, engine::Vector3 end);
    std::vector<WallObject3dEntity*> ObstaclesFrom(engine::Vector3 start) const;  // the nearest first
    void TileMaterial(MoldingSection& section, engine::Shared<engine::Material> material);

    engine::Ref<WallEntity> m_wallAttached;
    Layout layout;
    engine::Shared<engine::Material> m_moldingMaterial;
    std::vector<MoldingSection> m_sections;
    size_t inUse = 0;  // of the sections; the others are left from a layout with more
};

}  // namespace app
