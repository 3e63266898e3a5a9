// Carries a door, a window or another thing for walls onto a wall.
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "app/editing/edition_base_state.h"
#include "app/ui/pointer/scene_pointer.h"
#include "engine/time/event.h"

namespace app {

class PlacementGhost;
class WallEntity;
class WallFinder;
class WallObjectPlaceHolderController;
struct MountingHeight;
struct ObjectJson;
struct ObjectVexa;
struct WallObjectShape;
struct WallPlace;
struct WallSpot;

// A translucent box shows where it would come to stand: in red where it can't. A finger that lets go there
// has dropped it; a mouse keeps it until it is clicked into a place, or Escape or the right button end it.
class PlaceWallObjectMode final : public EditionBaseState, public engine::Object, public PointerUser {
public:
    PlaceWallObjectMode();
    ~PlaceWallObjectMode() override;

    static inline engine::Event<> objectPlaced;  // or not, after all

    void SetSelectedAsset(const std::shared_ptr<ObjectJson>& product);
    void SetSelectedAsset(const std::shared_ptr<ObjectVexa>& box);
    // Without a pointer, on the nearest wall to that point where there is room. The key of the hint that says
    // why it can't; empty: done.
    std::string PlaceAt(engine::Vector3 floor);

    CursorSymbol Cursor() const override;
    void Start() override;
    void Update() override;
    bool Escape() override;
    void End() override;

    bool TakesPress() override { return IsCarrying(); }  // also to keep the camera where it is
    void EndDrag() override { Drop(); }
    void CancelDrag() override { CancelPlace(); }

private:
    bool IsCarrying() const { return m_selectedObject || m_vexaSelectedObject; }
    void Carry(const WallObjectShape& newShape);
    void Drop();
    void CancelPlace();
    void LookAtWalls();
    std::optional<WallSpot> SpotAt(engine::Vector2 pointer) const;
    std::optional<WallSpot> SpotAtPointer() const;
    void ShowInHand();
    WallPlace PlaceOn(const WallSpot& spot) const;
    std::vector<WallPlace> PlacesBeside(const WallSpot& spot) const;  // itself first
    MountingHeight HeightOn(const WallEntity& wall) const;
    // The key of the hint that says why it can't be there; empty: it can.
    std::string ProblemOf(const WallPlace& place) const;
    void ShowGhost(const WallPlace& place, bool isValid);
    void PlaceAsset(WallPlace place);

    std::shared_ptr<ObjectJson> m_selectedObject;
    std::shared_ptr<ObjectVexa> m_vexaSelectedObject;  // one of the two
    std::unique_ptr<WallObjectShape> shape;
    std::unique_ptr<WallFinder> walls;
    engine::Ref<PlacementGhost> ghost;
    engine::Ref<WallObjectPlaceHolderController> symbol;  // in the plan, where a door shows how it opens
};

}  // namespace app
