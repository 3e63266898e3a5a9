// Texts for the user: from the localisation table, or the ones built in at the place that shows them.
#pragma once

#include <string>

namespace app {

// The table's text, or the built-in one when the table has none.
std::string Localized(const std::string& textId, const std::string& builtIn);

class LocalizationHelper {
public:
    virtual ~LocalizationHelper() = default;
    // The table's text with its line breaks, or nothing. Tables write a line break as "\n", two characters.
    virtual std::string LocalizeTextId(const std::string& textId) const;
};

// The three texts of an alert. They change together or not at all, so that no alert mixes languages.
class AlertPopupLocalization : public LocalizationHelper {
public:
    AlertPopupLocalization(std::string defaultTitle, std::string defaultMessage,
                           std::string defaultButtonDescription);

    std::string LocalizedTitle, LocalizedMessage, LocalizedBtnDescription;
    void Localize(const std::string& titleId, const std::string& messageId,
                  const std::string& buttonDescriptionId);
};

}  // namespace app
