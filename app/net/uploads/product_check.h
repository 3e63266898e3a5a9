// What would keep people from seeing a designer's product as it is.
#pragma once

#include <string>
#include <vector>

#include "app/ui/files/file_browser.h"
#include "engine/io/optional_text.h"
#include "engine/time/promise.h"

namespace app {

bool IsPicture(const engine::Bytes& file);

// Each resolves with a text for the user, which is empty when nothing is wrong.

// Whether all that the product's record names has been uploaded, and fits it.
engine::Promise<std::string> FindFault(const std::string& productId, const engine::OptionalText& record);

// Whether the catalogue will have all that these records name once the files are in the collection, and
// whether models have about the size that their products' records say. A fault that the present record has,
// too, doesn't count.
engine::Promise<std::string> FindFault(const std::vector<FileData>& files, const std::string& collection);

}  // namespace app
