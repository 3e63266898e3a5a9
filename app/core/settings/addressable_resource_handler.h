// The edition's settings bundles, its style and its system data: two JSON documents beside each other.
#pragma once

#include <functional>
#include <memory>
#include <string>

#include "app/core/service.h"
#include "app/core/settings/configuration_settings.h"
#include "engine/io/record_json.h"

namespace app {

class AddressableResourceHandler : public Service<AddressableResourceHandler> {
public:
    static constexpr const char* applicationStyleLabel = "UIStyle";
    static constexpr const char* SYSTEM_DATA_LABEL = "SystemData";

    AddressableResourceHandler();
    const std::string BASE_URL;  // ends in "/"

    void GetUIStyleAsset(std::function<void(std::shared_ptr<ApplicationStyle>)> onStyle) {
        Load<ApplicationStyle>(applicationStyleLabel, "Style", std::move(onStyle));
    }
    // Nothing when there is no such bundle, or none of that kind.
    template <class T>
    void DownloadResource(std::function<void(std::shared_ptr<T>)> onResource,
                          const std::string& resourceName) {
        Load<T>(resourceName, "Asset", std::move(onResource));
    }

private:
    template <class T>
    void Load(const std::string& label, const char* kind, std::function<void(std::shared_ptr<T>)> onLoaded) {
        Fetch(label, [onLoaded, kind](const std::string& document) {
            auto read = engine::ReadFlatJson<T>(document);
            if (!read) LogFailure(kind, document.empty() ? "" : read.error);
            onLoaded(read ? std::make_shared<T>(std::move(read.value)) : nullptr);
        });
    }
    // The document, or an empty text.
    void Fetch(const std::string& label, std::function<void(const std::string&)> onAnswer);
    static void LogFailure(const char* kind, const std::string& mistake);  // none: there is no document
};

}  // namespace app
