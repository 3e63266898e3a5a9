// What the catalogue asks the edition's retailer. The stock front implements it; in an edition without a
// retailer nobody does, and everything counts as available.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>

#include "app/catalogue/catalogue_fwd.h"
#include "app/catalogue/product_stock_status.h"

namespace app {

// Answers may come before the call returns, in any later frame, and more than once.
class CatalogueStock {
public:
    using Product = std::shared_ptr<ObjectJson>;

    CatalogueStock() { current = this; }
    virtual ~CatalogueStock() {
        if (current == this) current = nullptr;
    }
    CatalogueStock(const CatalogueStock&) = delete;
    CatalogueStock& operator=(const CatalogueStock&) = delete;
    static CatalogueStock* Current() { return current; }  // null without a retailer

    // Brings the record's isAvailable up to date.
    virtual void ValidateObjectStatus(const Product& objectJson,
                                      std::function<void(const Product&)> onCompleted) = 0;
    virtual void GetStockStatus(
        const std::string& productId,
        std::function<void(std::optional<ProductStockStatus>)> onProductStockStatusDownloaded,
        const std::string& brand) = 0;

private:
    static inline CatalogueStock* current = nullptr;
};

}  // namespace app
