/*
 * Holds each order's record beside a text that describes its picture, worked out once as it is
 * added. Include works out the same text for a new order and looks for an equal one. Add and
 * Remove raise onChanged after the list has changed, so a listener can call GetRecords at once.
 */
#include "app/render/orders_on_their_way.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/home/current_project.h"
#include "app/render/scene_data_builder.h"
#include "engine/io/record_json.h"

namespace app {

// Equal for pictures that show the same.
static std::string ViewOf(const RenderOrder& order) {
    // The root's first child is the camera, so an order must have its scene before it gets here.
    const auto& camera = order.scene->sceneTree.root->children.front();
    const auto& project = CurrentProject::Instance();
    return fmt::format("{} {} {} {}x{} {} {}", project.GetProjectId(), project.projectHasChanges.State(),
                       static_cast<int>(order.imageType), order.resolution.width, order.resolution.height,
                       order.samplingLevel, engine::WriteJson(camera));
}

void OrdersOnTheirWay::Add(const RenderOrder& order, const Record& record) {
    orders.push_back({ViewOf(order), record});
    onChanged.Raise();
}

void OrdersOnTheirWay::Remove(const Record& record) {
    // Found by pointer: it takes the very record that was given to Add.
    std::erase_if(orders, [&](const Order& one) { return one.record == record; });
    onChanged.Raise();
}

bool OrdersOnTheirWay::Include(const RenderOrder& order) const {
    return std::any_of(orders.begin(), orders.end(),
                       [view = ViewOf(order)](const Order& one) { return one.view == view; });
}

std::vector<OrdersOnTheirWay::Record> OrdersOnTheirWay::GetRecords() const {
    std::vector<Record> records;
    for (const Order& order : orders) records.push_back(order.record);
    return records;
}

}  // namespace app
