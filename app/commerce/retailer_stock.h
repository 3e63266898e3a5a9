// Knows which products of the catalogue the retailer no longer sells. It asks for all of them now and then,
// so that no list ever waits for an answer.
#pragma once

#include <set>

#include "app/catalogue/catalogue_stock.h"
#include "engine/object/component.h"

namespace app {

class RetailerStock final : public engine::Component, public CatalogueStock {
public:
    static constexpr double PERIOD = 600;  // seconds

    void OnStart() override;

    // --- Answered before the call returns; what nobody knows counts as available ---
    void ValidateObjectStatus(const Product& objectJson,
                              std::function<void(const Product&)> onCompleted) override;
    void GetStockStatus(const std::string& productId,
                        std::function<void(std::optional<ProductStockStatus>)> onProductStockStatusDownloaded,
                        const std::string& brand) override;

private:
    engine::Routine KeepUpToDate();

    std::set<std::string> discontinued;  // ids
};

}  // namespace app
