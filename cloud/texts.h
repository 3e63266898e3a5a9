// What the service's pages say: texts of the table that the application has its own from.
#pragma once

#include <map>
#include <string>

#include "cloud/service.h"

namespace cloud {

using Texts = std::map<std::string, std::string>;  // by key

// In the language that the application speaks to this visitor.
Texts TextsFor(const Call& call, const Service& service);

// Title and content are HTML.
void ReplyPage(Call& call, const Texts& texts, const std::string& title, const std::string& content);
std::string EscapeHtml(const std::string& text);

}  // namespace cloud
