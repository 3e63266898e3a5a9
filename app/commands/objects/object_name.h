// What objects are called when people are told of them.
#pragma once

#include <string>

namespace app {

class ObjectEntity;

std::string NameOf(const ObjectEntity& object);  // of its product; a box of the user's own size has none

}  // namespace app
