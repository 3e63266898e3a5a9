// Pictures that were ordered, but that the service hasn't taken yet. On a slow connection that lasts: the
// queue shows them meanwhile, and nobody orders the same one twice.
#pragma once

#include <memory>
#include <string>
#include <vector>

#include "app/core/service.h"
#include "app/net/records/render_button_json.h"
#include "engine/time/event.h"

namespace app {

struct RenderOrder;

class OrdersOnTheirWay : public Service<OrdersOnTheirWay> {
public:
    using Record = std::shared_ptr<RenderButtonJson>;  // without a job yet

    void Add(const RenderOrder& order, const Record& record);
    void Remove(const Record& record);
    // Whether one of them shows the same, whatever its name: from the same place, of the home as it is now.
    bool Include(const RenderOrder& order) const;
    std::vector<Record> GetRecords() const;  // the latest last

    engine::Event<> onChanged;

private:
    struct Order {
        std::string view;
        Record record;
    };
    std::vector<Order> orders;
};

}  // namespace app
