// Moves an object along its wall, onto another one, or turns it.
#pragma once

#include "app/commands/job_command.h"
#include "app/home/objects/wall_object_entity.h"

namespace app {

struct WallPlace {
    engine::Ref<WallEntity> wall;
    engine::Vector3 position;
    engine::Quaternion rotation;  // looks into the wall, which tells the face

    static WallPlace Of(const WallObjectEntity& object);
    bool operator==(const WallPlace&) const = default;
    // The wall that it leaves closes its opening, and the new one opens.
    void Take(WallObjectEntity& object) const;
};

class WallObject3dTransformationJobCommand : public IJobCommand {
public:
    WallObject3dTransformationJobCommand(WallObjectEntity& object, WallPlace original, WallPlace place)
        : _wallObject3dEntity(object), _original(std::move(original)), _place(std::move(place)) {}

    void Execute() override { Put(_place); }
    void Undo() override { Put(_original); }
    void Redo() override { Put(_place); }
    void Destroy() override {}
    std::string Summary() const override;

private:
    void Put(const WallPlace& place);

    engine::Ref<WallObjectEntity> _wallObject3dEntity;
    WallPlace _original, _place;
};

}  // namespace app
