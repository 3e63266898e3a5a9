/*
 * Looks texts up in the current LocationController and falls back where it has none. The lookups
 * go through LocalizeTextId, where an absent controller and an absent key both end as an empty
 * string. Localized then returns the built-in text, while an alert keeps the three it holds.
 */
#include "app/core/texts/localization_helper.h"

#include "app/core/texts/location_controller.h"

namespace app {

std::string LocalizationHelper::LocalizeTextId(const std::string& textId) const {
    const LocationController* table = LocationController::Current();
    std::string text = table ? table->GetLocation(textId) : std::string();
    // Two characters become one, so the search goes on at i + 1, just behind the new line break.
    for (size_t i = text.find("\\n"); i != std::string::npos; i = text.find("\\n", i + 1)) {
        text.replace(i, 2, "\n");
    }
    return text;
}

std::string Localized(const std::string& textId, const std::string& builtIn) {
    const std::string text = LocalizationHelper().LocalizeTextId(textId);
    return text.empty() ? builtIn : text;
}

AlertPopupLocalization::AlertPopupLocalization(std::string defaultTitle, std::string defaultMessage,
                                               std::string defaultButtonDescription)
    : LocalizedTitle(std::move(defaultTitle)),
      LocalizedMessage(std::move(defaultMessage)),
      LocalizedBtnDescription(std::move(defaultButtonDescription)) {}

void AlertPopupLocalization::Localize(const std::string& titleId, const std::string& messageId,
                                      const std::string& buttonDescriptionId) {
    const std::string title = LocalizeTextId(titleId);
    const std::string message = LocalizeTextId(messageId);
    const std::string button = LocalizeTextId(buttonDescriptionId);
    // All three are looked up before the first is assigned, so one empty text leaves the former
    // three in place, even those of an earlier Localize.
    if (title.empty() || message.empty() || button.empty()) return;
    LocalizedTitle = title;
    LocalizedMessage = message;
    LocalizedBtnDescription = button;
}

}  // namespace app
