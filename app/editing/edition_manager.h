// Decides what a press in the scene means: owns the modes and changes between them.
#pragma once

#include <memory>

#include "engine/object/singleton.h"

namespace app {

class EditionBaseState;
class IInstantiableData;
class JobManager;
class PickerMode;
class PlaceInstanceMode;
class PlaceObjectMode;
class PlaceWallObjectMode;
class WallBuildMode;
struct ObjectJson;
struct ObjectVexa;

class EditionManager final : public engine::Singleton<EditionManager> {
public:
    EditionManager();
    ~EditionManager() override;

    EditionBaseState* m_currentMode = nullptr;             // nobody: presses mean nothing
    const std::unique_ptr<WallBuildMode> m_wallBuildMode;  // building rooms
    const std::unique_ptr<PickerMode> m_pickerMode;        // selecting; the idle mode
    const std::unique_ptr<PlaceObjectMode> placeObjectMode;
    const std::unique_ptr<PlaceWallObjectMode> placeWallObjectMode;
    const std::unique_ptr<PlaceInstanceMode> placeInstanceMode;  // rooms

    // Each ends the mode before it; the one that is current already goes on.
    void SetMode(EditionBaseState& mode);
    void SetIdleState();
    void SetNullState();
    // The thing to be placed follows the pointer until it is released. A press on a tile goes on in the
    // scene: a mode that is a PointerUser has it at once.
    void SetPlaceObjectMode(const std::shared_ptr<ObjectJson>& objectJson);
    void SetPlaceObjectMode(const std::shared_ptr<ObjectVexa>& objectVexa);
    void SetPlaceWallAssetMode(const std::shared_ptr<ObjectJson>& objectJson);
    void SetPlaceWallAssetMode(const std::shared_ptr<ObjectVexa>& objectVexa);
    void SetPlaceInstanceMode(const std::shared_ptr<IInstantiableData>& instantiableData);
    EditionBaseState* GetCurrentMode() const { return m_currentMode; }
    // Whoever has no pointer can't carry what is in the hand: it goes to the middle of what is seen and is
    // selected, and a hint says so, or why it can't stand there.
    void PlaceInView();
    void TellHowToPlace();  // what is in the hand, for as long as it is there

    // As the buttons and keys do it. What is being dragged goes back, and nothing else.
    void Undo();
    void Redo();

    // Both only while selecting.
    void CleanPlaneElementsSelected();  // what the plan alone shows of the selection
    void DeselectSelectedObject();

    void OnCreated() override;
    void OnFrame() override;

private:
    void CarryOn();
    bool Escape();  // false: there is nothing to leave
    void GoThroughHistory(void (JobManager::*step)());
};

}  // namespace app
