// What the lists of projects and of renders can be sorted by.
#pragma once

namespace app {

enum class OrderType { name, date };

}  // namespace app
