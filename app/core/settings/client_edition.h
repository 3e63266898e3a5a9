// What one build is made for: its edition, environment, layout and addresses.
#pragma once

#include "app/core/texts/system_language.h"
#include "engine/io/record.h"

namespace app {

enum class ClientIdType { None, Orv, Tolm, Trelm, Quenda, Murvale };
enum class ENVIRONMENT { Production, Development };
enum class BuildPlatform { Tablet, Mobile, Desktop };

const char* NameOf(ClientIdType client);
const char* NameOf(ENVIRONMENT environment);

// The edition's addresses. One that begins with "/" lies where the application itself comes from.
struct ClientLocalSetting {
    ClientIdType CLIENT_NAME = ClientIdType::None;
    engine::OptionalText DEV_BASE_API_URL, PROD_BASE_API_URL;  // each ends in "/api/"
    engine::OptionalText ADDRESSABLE_URL;                      // of the settings bundles
    engine::OptionalText LOCALIZATION_URL;                     // of the table of texts
    engine::OptionalText FILE_STORAGE_URL;                     // of the catalogue's files
    engine::OptionalText WEB_SITE_URL;                         // registration, forgotten passwords, support
    engine::OptionalText REGISTRATION_KEY;       // by which the web site knows who registers people
    engine::OptionalText EXCLUDED_CRMACCOUNTID;  // whose activity is never reported

    ZELMORA_RECORD(ClientLocalSetting, CLIENT_NAME, DEV_BASE_API_URL, PROD_BASE_API_URL, ADDRESSABLE_URL,
                   LOCALIZATION_URL, FILE_STORAGE_URL, WEB_SITE_URL, REGISTRATION_KEY, EXCLUDED_CRMACCOUNTID)
};

struct ZelmoraSettings {
    bool useLocalSettings = false;  // in a development build: the sections come from the built-in settings
    ENVIRONMENT Environment = ENVIRONMENT::Production;
    ClientLocalSetting clientLocalSetting;
    engine::OptionalText runtimeVersion, lastBuildDate;
    SystemLanguage currentLanguage = SystemLanguage::Spanish;
    BuildPlatform buildPlatform = BuildPlatform::Desktop;

    ZELMORA_RECORD(ZelmoraSettings, useLocalSettings, Environment, clientLocalSetting, runtimeVersion,
                   lastBuildDate)
};

}  // namespace app
