// Texts as addresses and forms encode them.
#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace cloud {

// The fields of a form in the order in which they were sent.
class Form {
public:
    using Fields = std::vector<std::pair<std::string, std::string>>;
    // Nothing when the text isn't sound, has more fields than any form of ours, or one of them twice: then
    // two readers could take it for two things.
    static std::optional<Form> Parse(std::string_view text);

    bool Has(const std::string& name) const;
    std::string Get(const std::string& name) const;  // empty when it wasn't sent
    const Fields& All() const { return fields; }

private:
    Fields fields;
};

std::optional<std::string> DecodePath(std::string_view text);

// Whether people could have written it, in UTF-8.
bool IsText(const std::string& text);

}  // namespace cloud
