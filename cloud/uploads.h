// File bytes arrive in two steps: an endpoint hands out an address, and the client posts the bytes there,
// once.
#pragma once

#include <string>

#include "cloud/service.h"

namespace cloud {

const std::string ASSETS = "assets";  // the collection of projects and everything else that people store

// Whose file it is: a record of a collection, which may have several files under different names.
struct FileSlot {
    std::string collection, owner, name;
};

// What becomes of an asset together with its file.
struct AssetChange {
    std::string replaces;  // the only version that the file may take the place of; any when empty
    std::string version;   // the asset's from then on
    nlohmann::ordered_json fields = nlohmann::ordered_json::object();
};

// Answers the address.
std::string OpenUpload(const Call& call, Service& service, const FileSlot& slot,
                       const AssetChange& change = {});
bool MayUpload(Call& call, Service& service);  // answers 404 itself when the address isn't good any more
void TakePart(Call& call, Service& service, std::string_view part);  // refuses when there is no room
bool HasStoredFile(Service& service, const FileSlot& slot);
void ReplyStoredFile(Call& call, Service& service, const FileSlot& slot, const std::string& type);
void ReplyFileInfo(Call& call, Service& service, const FileSlot& slot);

// An uploaded JSON file is a record of the catalogue; false when it isn't sound.
bool TakeUploadedRecord(Service& service, const FileSlot& slot, const std::filesystem::path& file);

// False when the asset has another version by now.
bool ChangeAsset(Service& service, const std::string& id, const AssetChange& change);

// Within the caller's transaction, before the record goes; the answered files are to be deleted after it.
std::vector<std::filesystem::path> ForgetFiles(Service& service, const std::string& collection,
                                               const std::string& owner);

}  // namespace cloud
