// A real PDF with a document definition's texts, for tests that read them.
#pragma once

#include <string>

#include "engine/host.h"

namespace headless {

engine::Bytes PlainPdf(const std::string& definition);  // empty when the definition isn't JSON

}  // namespace headless
