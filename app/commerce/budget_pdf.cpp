#include "app/commerce/budget_pdf.h"

#include "app/catalogue/data_provider.h"
#include "app/commerce/culture_utils.h"
#include "app/commerce/product_stock_price.h"
#include "engine/io/json.h"

namespace app {

using engine::Json;

static Json TableOf(const std::vector<BuyCartItemsToBudget>& lines) {
    Json rows = {{"UDS.", "PROVEEDOR  -  REFERENCIA", "DESCRIPCIÓN", "PVP UNITARIO", "PVP TOTAL"}};
    for (const auto& line : lines) {
        MoneySum total;
        total.Add(line.unitPrice, line.quantity);
        rows.push_back({std::to_string(line.quantity),
                        DataProvider::Instance().GetBrandCompleteName(line.brand) + "  -  " + line.reference,
                        line.description, WritePrice(line.unitPrice), WritePrice(total.Euros())});
    }
    return {{"table", {{"headerRows", 1}, {"body", rows}}}};
}

std::string DefinePdf(const PurchaseBudgetData& budget) {
    MoneySum total;
    for (const auto& line : budget.purchaseList) total.Add(line.unitPrice, line.quantity);
    return engine::ToText(
        {{"content",
          {budget.projectName, budget.numericCode, budget.currentDate, TableOf(budget.purchaseList),
           "IMPORTE TOTAL (IMPUESTOS INCLUIDOS) " + WritePrice(total.Euros())}}});
}

}  // namespace app
