// The base of what makes placed objects from their records.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "app/projects/records_fwd.h"

namespace app {

struct ObjectJson;

class Asset3dEntityBuilder {
public:
    virtual ~Asset3dEntityBuilder() = default;

    std::function<void(const std::shared_ptr<ObjectJson>&)> ObjectJsonFound;  // the object's catalogue record
    std::string Asset3dId;
    std::vector<std::string> MaterialsId{1};

    const std::shared_ptr<Data>& GetAsset3dData() const { return Asset3dData; }
    virtual void SetData(std::shared_ptr<Data> data) { Asset3dData = std::move(data); }
    virtual void CleanCallbacks() { ObjectJsonFound = nullptr; }
    virtual void InitiateLoadEntity() {}

protected:
    std::shared_ptr<Data> Asset3dData;
};

}  // namespace app
