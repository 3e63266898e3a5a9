// The last step of a designer's upload: which product the files belong to, and what it costs.
#pragma once

#include <memory>

#include "app/net/records/asset_data.h"
#include "app/ui/widgets/data_block.h"

namespace app {

class FileUploadDataViewLogic final : public engine::Component {
public:
    static constexpr const char* FileFormDataType = "fileFormData";

    static FileUploadDataViewLogic& Make(engine::SceneObject& column);

private:
    void OnSubmit();
    using Record = std::shared_ptr<const FileFormAssetData>;

    void CheckCatalogue(const Record& record);  // after no other record has the product's id
    void Store(const Record& record);
    void OnCreatedAsset(const AssetDataResponse& assetResponse);
    static void Refuse(const std::string& message);  // what was typed stays

    engine::Ref<InputFieldDataBlock> productIDField, productPriceField, productPromotionPriceField;
    Record _FileFormAssetData;  // of the last submit; the answers to earlier ones don't count
    bool isStoring = false;
    // What was sent last may be on sale although its answer got lost: whoever publishes it again changes it,
    // also after the form was closed.
    static inline Record unanswered;
};

}  // namespace app
