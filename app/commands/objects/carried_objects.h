// What stands on a thing, and on one another there: it goes where the thing goes, and comes down when that is
// taken away.
#pragma once

#include "app/commands/job_command.h"
#include "app/placement/object_pose.h"

namespace app {

class ObjectEntity;

// Who stands on whom, at one moment. Looks at the whole home: who asks about several things needs one of it.
class Stacks {
public:
    Stacks();

    std::vector<engine::Ref<ObjectEntity>> On(const ObjectEntity& carrier) const;  // the lowest first

private:
    struct Standing {
        engine::Ref<ObjectEntity> object;
        float height;
        std::vector<const ObjectEntity*> below;
    };

    std::vector<Standing> standing;  // the lowest first
};

class CarriedObjects {
public:
    explicit CarriedObjects(const ObjectEntity& carrier, const Stacks& stacks = {});

    void Follow() const;  // after the carrier has moved
    void ComeDown();      // after it has gone: onto what is below
    void GoBack() const;  // to where they stood
    // Their part of the edit that has moved the carrier.
    void AddCommands(std::vector<JobCommand>& commands) const;
    // Puts back onto the carrier, which is there again, what still lies where it came down.
    void AddReturns(std::vector<JobCommand>& commands) const;

    std::vector<engine::Ref<ObjectEntity>> All() const;

private:
    struct Carried {
        engine::Ref<ObjectEntity> object;
        ObjectPose before, below;  // on the carrier, and where it came down
    };

    ObjectPose AlongWithCarrier(const ObjectPose& pose) const;

    engine::Ref<const ObjectEntity> carrier;
    ObjectPose carrierBefore;
    std::vector<Carried> carried;  // the lowest first
};

}  // namespace app
