// What can be carried into the plan and put down there.
#pragma once

namespace app {

class IInstantiableData {
public:
    virtual ~IInstantiableData() = default;
    virtual void StartInstantiation() = 0;  // it is in the user's hand
    virtual void EndInstantiation() = 0;    // put down
    virtual void CancelInstantiation() = 0;
    virtual void UpdateInstantiation() = 0;  // every frame in between
    virtual bool InstantiationCheck() = 0;   // may it be put down now?
};

}  // namespace app
