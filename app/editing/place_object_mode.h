// Carries a product, or a box of the user's own size, onto a floor, under a ceiling or onto furniture.
#pragma once

#include <array>
#include <memory>
#include <optional>
#include <string>

#include "app/editing/edition_base_state.h"
#include "app/placement/furniture_snap.h"
#include "app/ui/pointer/scene_pointer.h"
#include "engine/math/shapes.h"
#include "engine/time/event.h"

namespace app {

class PlacementGhost;
class WallFinder;
struct ObjectJson;
struct ObjectVexa;

// Released where it may be, it is placed. With a mouse it otherwise stays at the pointer until a click; a
// finger has nothing to hold then.
class PlaceObjectMode final : public EditionBaseState, public engine::Object, public PointerUser {
public:
    PlaceObjectMode();
    ~PlaceObjectMode() override;

    static inline engine::Event<> objectPlaced;  // or not, after all

    void SetSelectedAsset(const std::shared_ptr<ObjectJson>& objectJson);
    void SetSelectedAsset(const std::shared_ptr<ObjectVexa>& objectVexa);
    void CancelPlace();
    // Without a pointer, above that point or, where something stands, beside it. The key of the hint that
    // says why it can't; empty: done.
    std::string PlaceAt(engine::Vector3 floor);

    CursorSymbol Cursor() const override;
    void Awake() override;
    void Start() override {}
    void Update() override;
    bool Escape() override;
    void End() override;

    bool TakesPress() override { return IsCarrying(); }  // also to keep the camera where it is
    void EndDrag() override;
    void CancelDrag() override { CancelPlace(); }

private:
    enum class Ground { Floor, Ceiling, Furniture };

    void Carry(Ground newGround, engine::Vector3 newSize);
    void LookAtWalls();
    std::optional<engine::Vector3> FindPlace(const engine::Ray& ray) const;
    std::optional<engine::Vector3> FindPlaceAtPointer(engine::Vector2 pointer) const;
    std::optional<engine::Vector3> FindPlaceAbove(engine::Vector3 floor) const;
    std::optional<engine::Vector3> FindFreePlaceAround(engine::Vector3 floor) const;
    std::array<engine::Vector3, 4> Corners() const;  // around its place
    engine::Vector3 WayToWalls(engine::Vector3 place) const;
    engine::Vector3 BottomAt(engine::Vector3 place) const;
    bool IsInWall(engine::Vector3 place) const;
    void DropAt(engine::Vector2 pointer);
    void PlaceAsset(engine::Vector3 place);
    bool IsCarrying() const { return m_selectedObjectJson || m_selectedVexaObject; }

    std::shared_ptr<ObjectJson> m_selectedObjectJson;  // one of the two
    std::shared_ptr<ObjectVexa> m_selectedVexaObject;
    Ground ground = Ground::Floor;  // what it goes onto
    engine::Vector3 size;
    std::vector<SolidWall> walls;
    std::unique_ptr<WallFinder> wallFinder;
    engine::Ref<PlacementGhost> ghost;
};

}  // namespace app
