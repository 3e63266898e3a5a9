/*
 * Keeps one line per product by counting the home's objects anew whenever something may have
 * changed. Any number of changes within a frame lead to one Count in the next, which updates
 * quantities, gathers products without a line and starts a question about their prices. Answers
 * come back through ShowStock, by product id. Whatever changes the lines ends in TellChange, which
 * updates the icon's number and then tells the listeners.
 */
#include "app/commerce/buy_cart.h"

#include <algorithm>

#include "app/catalogue/records/object_json.h"
#include "app/commands/job_manager.h"
#include "app/commerce/budget_manager.h"
#include "app/commerce/chosen_quantities.h"
#include "app/commerce/stock_control_factory.h"
#include "app/home/objects/object_entity.h"
#include "app/projects/project_events.h"
#include "app/ui/events/bar_events.h"
#include "engine/io/record_description.h"

namespace app {

using Status = ProductStockStatus::Status;

BuyCart::BuyCart() {
    UIEvents::OnUpdateBuyCartIconNumber.Add(this, &BuyCart::FollowHome);
    JobManager::Instance()->onEdited.Add(this, [this] {
        wasEdited = true;
        FollowHome();
    });
    UIEvents::OnProjectClosed.Add(this, &BuyCart::Empty);
    StockControlFactory::Instance().onStock.Add(this, &BuyCart::ShowStock);
}

std::vector<BuyCart_UIElement> BuyCart::Lines() const {
    std::vector<BuyCart_UIElement> present;
    // Lines of products that have left the home stay in the list with a quantity of 0, so they are
    // dropped here. The number that people chose replaces the home's only afterwards.
    std::copy_if(lines.begin(), lines.end(), std::back_inserter(present),
                 [](const auto& line) { return line.quantity > 0; });
    for (BuyCart_UIElement& line : present) line.quantity = ChosenQuantities::Instance().Of(line);
    return present;
}

void BuyCart::SetWanted(const std::string& productId, bool isWanted) {
    BuyCart_UIElement* line = Find(productId);
    if (!line || line->isWanted == isWanted) return;
    line->isWanted = isWanted;
    TellChange();
}

void BuyCart::SetQuantity(const std::string& productId, int quantity) {
    // This line has the count of the home, not the chosen number that Lines gives out.
    const BuyCart_UIElement* line = Find(productId);
    if (!line) return;
    ChosenQuantities::Instance().Keep(*line, quantity);
    TellChange();
}

void BuyCart::Empty() {
    lines.clear();
    counted.clear();
    FollowHome();
}

// --- The home ---

// A project that opens changes it hundreds of times in a frame.
void BuyCart::FollowHome() {
    // The first call of a frame finds false and starts the routine; the others find true and do
    // nothing.
    if (!std::exchange(willCount, true)) engine::Routines::Start(CountInNextFrame(), Id());
}

engine::Routine BuyCart::CountInNextFrame() {
    co_await engine::NextFrame();
    // Cleared before counting, so that a change made by a listener during Count gets a count of
    // its own.
    willCount = false;
    Count();
}

void BuyCart::Count() {
    std::set<std::string> absent;
    for (auto& line : lines) {
        // Sets each line to 0 for the recount, and notes those that were at 0 already, whose
        // product wasn't in the home at the last count.
        if (std::exchange(line.quantity, 0) == 0) absent.insert(line.product->_id);
    }
    // Newcomers left from an earlier count mean that a question is already waiting, and it will
    // take the new ones along.
    const bool willAsk = !newcomers.empty();
    for (const auto& object : BudgetManager::GETObjects()) {
        const auto& product = object->m_objectJson;
        // A removed sofa that an undo brings back has a known identity, so its line stays unwanted
        // if it was. A new sofa is wanted again if none was left, but not if another still stands
        // there.
        const bool isNew = counted.insert(object->Id().Key()).second;
        if (BuyCart_UIElement* line = Find(product->_id)) {
            ++line->quantity;
            // Whoever places it once more wants it; what an undo brings back is as it was.
            if (isNew && absent.contains(product->_id)) line->isWanted = true;
        } else {
            lines.push_back({.product = product});
            newcomers.push_back(product);
        }
    }
    if (!willAsk && !newcomers.empty()) engine::Routines::Start(AskForNewcomers(), Id());
    const int leftOutBefore = std::exchange(leftOut, BudgetManager::CountOutsideRooms());
    TellChange();
    // Closing or opening a project can change the number too, so only a count that follows an edit
    // may raise this. The exchange comes first, so the edit is used up even when nothing more was
    // left out.
    if (std::exchange(wasEdited, false) && leftOut > leftOutBefore) onLeftOut.Raise();
}

// --- Prices ---

// A project's furniture comes over many frames: one question will do for most of it.
engine::Routine BuyCart::AskForNewcomers() {
    co_await engine::RealSeconds(0.3);
    StockControlFactory::Instance().GetStockDataOfEach(std::exchange(newcomers, {}));
}

void BuyCart::AskForPrices() {
    for (auto& line : lines) {
        // Lines with a known status keep showing it while they are asked about again.
        const bool isUnknown = line.m_itemStatus == Status::NONE && !line.isLocked;
        if (line.quantity > 0 && isUnknown) line.m_itemStatus = Status::CHECKING_STATUS;
    }
    TellChange();
    RefreshPrices();
}

engine::Promise<> BuyCart::RefreshPrices() {
    ObjectJsonList products;
    for (const auto& line : Lines()) products.push_back(line.product);
    return StockControlFactory::Instance().GetStockDataOfEach(products);
}

void BuyCart::ShowStock(const std::string& productId) {
    // An answer may come after the project was closed, when the line is gone.
    BuyCart_UIElement* line = Find(productId);
    if (!line) return;
    const auto& stock = StockControlFactory::Instance().StockOf(productId);
    // With a price alone it would pass for a product that can't be had.
    line->GetPricesCompleted(stock.status.WasTold() ? stock.products : std::nullopt, stock.status);
    TellChange();
}

void BuyCart::TellChange() {
    UIEvents::Trigger_UpdateBuyCartIconToNumber(CartTotals(Lines()).selectedObjectsQuantity);
    onChanged.Raise();
}

// Also finds lines at 0, which is how a returning product gets its old line back. The pointer
// holds only until a line is added, since the vector may then move.
BuyCart_UIElement* BuyCart::Find(const std::string& productId) {
    const auto found = std::find_if(lines.begin(), lines.end(),
                                    [&](const auto& line) { return line.product->_id == productId; });
    return found == lines.end() ? nullptr : &*found;
}

}  // namespace app
