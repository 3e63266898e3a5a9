// Reads and stores where the signed-in user's purchases go.
#pragma once

#include <memory>

#include "app/core/service.h"
#include "engine/time/promise.h"

namespace app {

struct DeliveryAssetData;

// What people type is kept here until it is stored, whatever becomes of the form and of the connection.
class DeliveryUserDataController : public Service<DeliveryUserDataController> {
public:
    using Record = std::shared_ptr<const DeliveryAssetData>;

    // Resolves with whether there is a record. UserDataProvider has it then.
    engine::Promise<bool> DownloadDeliveryDataOfCurrentUser();
    bool IsRead() const;  // since this user came

    Record Unsaved() const;  // null when everything is stored
    // `isMeant`: the next purchase begins with it even if it isn't stored.
    void Keep(const DeliveryAssetData& typed, bool isMeant);
    bool IsUnsavedMeant() const { return isUnsavedMeant; }
    // Stores what is kept, or, where people don't agree to that, leaves nothing of it in the cloud.
    // UserDataProvider has it then. Resolves with whether nothing has been typed since.
    engine::Promise<bool> Save();

private:
    engine::Promise<bool> ReadOnce(int32_t user);
    void Store(const Record& sent, int32_t user, const engine::Promise<bool>& saved);

    Record unsaved;
    int32_t unsavedOf = 0, readOf = 0;  // the user
    bool isUnsavedMeant = false;
    engine::Promise<bool> latestSave = engine::Promise<bool>::Resolved(true);
};

}  // namespace app
