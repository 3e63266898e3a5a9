#include "app/commerce/orv_stock_api.h"

#include "app/net/api_calls.h"

namespace app {
namespace {

struct StatusAnswer {
    std::vector<ProductStockStatus> products;

    ZELMORA_RECORD(StatusAnswer, products)
};

// Nothing when there is no answer, or none that can be read.
template <class Record>
void Ask(const char* question, const std::string& productId,
         std::function<void(std::optional<Record>)> onAnswer) {
    engine::HttpRequest request = Signed(engine::Http::Get(
        ApiAddress(std::string("stock/") + question + "?references=" + engine::Http::Escape(productId))));
    request.timeout = 10;
    ServerEndpointCall::Start(
        std::move(request),
        [onAnswer](const engine::Bytes& body) {
            const auto record = engine::ReadJson<Record>(TextOf(body));
            onAnswer(record ? std::optional(*record) : std::nullopt);
        },
        [onAnswer](const std::string&) { onAnswer(std::nullopt); }, QUIET);
}

}  // namespace

void OrvStockApi::GetStockData(const std::string& productId, StockReady onProductStockDownloaded) {
    struct Answer {
        std::optional<ProductsStockPriceCollection> products;
        ProductStockStatus status;
        int missing = 2;
    };
    const auto answer = std::make_shared<Answer>();
    answer->status.SetStatus(ProductStockStatus::Status::NONE);
    const auto finish = [answer, onProductStockDownloaded] {
        if (--answer->missing == 0) onProductStockDownloaded(answer->products, answer->status);
    };
    Ask<ProductsStockPriceCollection>("prices", productId, [=](auto products) {
        answer->products = std::move(products);
        finish();
    });
    Ask<StatusAnswer>("status", productId, [=](const auto& statuses) {
        if (statuses && !statuses->products.empty() && statuses->products[0].error.empty())
            answer->status = statuses->products[0];
        finish();
    });
}

}  // namespace app
