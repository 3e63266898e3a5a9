/*
 * Keeps one e-mail and password as flat JSON under a single key, so that remembering somebody
 * replaces whoever was remembered before.
 */
#include "app/net/accounts/credentials.h"

#include "app/core/texts/localization_helper.h"
#include "engine/host.h"
#include "engine/io/record_description.h"
#include "engine/io/record_json.h"

namespace app {

static constexpr const char* KEY = "credentials";

std::optional<CredentialsData> CredentialsData::Remembered() {
    const auto stored = engine::Host::Current().storage.Secret(KEY);
    if (!stored) return std::nullopt;
    // Text that can't be read as this record counts as nobody remembered, just like a missing
    // entry.
    const auto credentials = engine::ReadFlatJson<CredentialsData>(*stored);
    return credentials ? std::optional(*credentials) : std::nullopt;
}

void CredentialsData::Remember() const {
    engine::Host::Current().storage.SetSecret(KEY, engine::WriteJson(*this));
}

void CredentialsData::Forget() {
    engine::Host::Current().storage.SetSecret(KEY, std::nullopt);
}

std::string WrongCredentialsText() {
    return Localized("LOG_11", "El e-mail o la contraseña no son correctos");
}

}  // namespace app
