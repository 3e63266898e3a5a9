// Moves the selected object along its wall and onto others.
#pragma once

#include <memory>
#include <optional>

#include "app/commands/objects/carried_objects.h"
#include "app/commands/objects/wall_object_3d_transformation_job_command.h"
#include "app/ui/pointer/scene_pointer.h"
#include "engine/math/shapes.h"
#include "engine/object/singleton.h"

namespace app {

class WallFinder;
struct WallObjectShape;
struct WallSpot;

// The object stays under the finger where that has gripped it. Where it can't stand it turns red, and goes back when
// it is let go there.
class WallObjectTransformController final : public engine::Singleton<WallObjectTransformController>,
                                            PointerUser {
public:
    WallObjectTransformController();
    ~WallObjectTransformController() override;

    engine::Ref<WallObjectEntity> selectedAsset;

    void SetSelectedObject(WallObjectEntity& newAsset) { selectedAsset = newAsset; }
    void ClearElementSelected();  // what is being dragged is let go
    void FlipWallObject();        // a door opens to the other side then

    void OnCreated() override;

private:
    bool TakesPress() override;
    void StartDrag() override;
    void Drag() override;
    void EndDrag() override;
    void CancelDrag() override;

    bool IsUnder(const engine::Ray& pointer, engine::Vector3* where = nullptr) const;
    // Which wall the pointer means, and where it holds the object before it.
    WallSpot TranslateWallAsset2D(const engine::Ray& pointer) const;
    std::optional<WallSpot> TranslateWallAsset3D(const engine::Ray& pointer) const;
    // None when the wall is too short.
    std::optional<WallPlace> PlaceAt(const WallSpot& spot, const WallObjectShape& shape) const;
    float HeightAt(const WallSpot& spot, const WallObjectShape& shape) const;
    void CheckSelectedAsset(const WallObjectShape& shape);
    void FinishWallAssetTranslation(bool mayStay);
    void UpdateUI();  // it has moved
    void SetHighlightColor();

    engine::Vector3 gripped;  // the point of the object that was pressed
    // --- While it is dragged ---
    std::unique_ptr<WallFinder> walls;
    WallPlace start;
    std::optional<CarriedObjects> carried;  // by a shelf
    std::string problem;                    // the key of the hint that says why it can't stay; empty: it can
};

}  // namespace app
