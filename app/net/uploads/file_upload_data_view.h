// The last step of a designer's upload: which product the files belong to, and what it costs.
#pragma once

#include <memory>
#include <string>
#include <vector>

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

    void Compare(const std::shared_ptr<FileFormAssetData>& record, const FileFormAssetData& present);
    void CheckCatalogue(const Record& record);
    void Store(const Record& record);
    void OnCreatedAsset(const AssetDataResponse& assetResponse);
    static void ShowSuccess(std::string productId);  // in place of the form
    static void Refuse(const std::string& message);  // what was typed stays

    engine::Ref<InputFieldDataBlock> productIDField, productPriceField, productPromotionPriceField;
    Record _FileFormAssetData;  // of the last submit; the answers to earlier ones don't count
    bool isStoring = false;
    // People have read that these may not be published. Where one is on sale although its answer got lost,
    // they may still correct it, also after the form was closed.
    static inline std::vector<Record> unanswered;
};

}  // namespace app
