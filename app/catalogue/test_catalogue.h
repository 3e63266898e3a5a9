// A small catalogue, a server and a retailer for tests.
#pragma once

#include <fmt/format.h>

#include <cstring>
#include <map>

#include "app/catalogue/catalogue_server.h"
#include "app/catalogue/catalogue_stock.h"
#include "app/catalogue/data_provider.h"
#include "app/core/settings/configuration_settings.h"

namespace app {

// {"name": [{"_id": …, "filters": {"subType": […]}, "platform": ["home"], more…}, …]}
class TestList {
public:
    explicit TestList(std::string name) : name(std::move(name)) {}

    // `more` is raw JSON for further members of the record: it brings its own quotes and braces,
    // but no leading comma, which is added here. Nothing is escaped, so ids and words must be free
    // of quotes and backslashes.
    TestList& Add(const std::string& id, const std::vector<std::string>& subType,
                  const std::string& more = {}) {
        std::string words;
        for (const std::string& word : subType) words += (words.empty() ? "\"" : ",\"") + word + "\"";
        records += fmt::format(R"({}{{"_id":"{}","filters":{{"subType":[{}]}},"platform":["home"]{}{}}})",
                               records.empty() ? "" : ",", id, words, more.empty() ? "" : ",", more);
        return *this;
    }
    std::string Json() const { return "{\"" + name + "\": [" + records + "]}"; }

private:
    std::string name, records;
};

// A texture file whose blocks are all `fill`.
inline engine::Bytes TestTexture(uint32_t format, uint32_t side, uint32_t levels, uint32_t metaData,
                                 size_t blockBytes, uint8_t fill = 0) {
    // Copied byte for byte below: thirteen 32-bit fields make 52 bytes with no padding between
    // them.
    const uint32_t header[13] = {0x03525650, 0, format, 0, 0, 0, side, side, 1, 1, 1, levels, metaData};
    // Header and metadata start out as 0xFF and the header is then written over, so the metadata
    // stays 0xFF and can be told from blocks filled with 0.
    engine::Bytes file(sizeof(header) + metaData, 0xFF);
    std::memcpy(file.data(), header, sizeof(header));
    file.resize(file.size() + blockBytes, fill);
    return file;
}
constexpr uint32_t ETC2_RGB = 22;

// Just the name and the size text are set; the other bytes stay zero. Each replacement takes out
// as many bytes as it puts in, which keeps the header at 512 bytes. A name beyond 124 bytes would
// be partly overwritten by the size.
inline std::string TarHeader(const std::string& name, const std::string& size) {
    std::string header(512, '\0');
    header.replace(0, name.size(), name);
    header.replace(124, size.size(), size);
    return header;
}
inline std::string TarEntry(const std::string& name, const std::string& data) {
    // Tar keeps sizes as octal text: 10 bytes of data give 00000000012.
    std::string entry = TarHeader(name, fmt::format("{:011o}", data.size())) + data;
    // Pads with zeros to whole blocks of 512: header and 10 bytes are 522 and become 1024, while
    // an entry without data stays at 512.
    entry.resize((entry.size() + 511) / 512 * 512);
    return entry;
}

// Answers with what was prepared, by file id or address; everything else can't be had.
class TestServer : public CatalogueServer {
public:
    std::map<std::string, std::shared_ptr<MaterialJson>> materials;
    // These ids are answered when Release() is called.
    std::set<std::string> held;
    // By file id for GetImageById, by address for GetTextureByFileUrl.
    std::map<std::string, engine::Shared<engine::Texture>> pictures;
    // By collection id for meshes, by file id for textures.
    std::map<std::string, engine::Bytes> files;
    // In the order of the requests. Held ones are in it too, since each is noted before it is
    // answered.
    std::vector<std::string> asked;

    void GetImageById(const std::string& bucket, const std::string& collectionId, const std::string& fileId,
                      TextureReady onImagelReady) override {
        asked.push_back(bucket + "/" + collectionId + "/" + fileId);
        // Pictures are answered at once, even if their id is held.
        onImagelReady(pictures.count(fileId) ? pictures[fileId] : NoPicture());
    }
    void GetBinaryById(const std::string&, const std::string& collectionId, const std::string& fileId,
                       BytesReady onDownloadedTextureBytes) override {
        GetTextureFromMaterial(collectionId, fileId, std::move(onDownloadedTextureBytes));
    }
    void GetMaterialById(const std::string& collectionId, MaterialJsonReady materialJSon) override {
        asked.push_back(collectionId);
        // Captured by value, because a held answer runs after this call has returned. The record
        // is looked up only then, so a test may still add it before Release().
        Answer(collectionId, [=, this] {
            const auto record = materials.find(collectionId);
            materialJSon(record == materials.end() ? nullptr : record->second);
        });
    }
    void GetMeshFromId(const std::string& collectionId, MeshReady handler) override {
        asked.push_back(collectionId);
        Answer(collectionId, [=, this] {
            handler(files.count(collectionId) ? std::optional(files[collectionId]) : std::nullopt,
                    collectionId);
        });
    }
    void GetTextureFromMaterial(const std::string& collectionId, const std::string& fileId,
                                BytesReady onDownloadedTextureBytes) override {
        asked.push_back(collectionId + "/" + fileId);
        Answer(fileId, [=, this] {
            onDownloadedTextureBytes(files.count(fileId) ? std::optional(files[fileId]) : std::nullopt);
        });
    }
    void GetTextureByFileUrl(const std::string& fileUrl, TextureReady onTextureDownloaded) override {
        asked.push_back(fileUrl);
        onTextureDownloaded(pictures.count(fileUrl) ? pictures[fileUrl] : nullptr);
    }
    void Release(const std::string& id) {
        held.erase(id);
        // The id is no longer held and its answers are out of the map before the first one runs,
        // so an answer may ask for the same id again without disturbing this loop.
        for (const auto& answer : std::exchange(waiting[id], {})) answer();
    }

private:
    void Answer(const std::string& id, std::function<void()> answer) {
        held.count(id) ? waiting[id].push_back(std::move(answer)) : answer();
    }
    // Several requests for one id wait side by side and are answered in their order.
    std::map<std::string, std::vector<std::function<void()>>> waiting;
};

// Answers when it is told to.
class TestRetailer : public CatalogueStock {
public:
    std::vector<std::string> asked;

    void ValidateObjectStatus(const Product& objectJson,
                              std::function<void(const Product&)> onCompleted) override {
        asked.push_back(objectJson->_id);
        // One callback for each id: asking again before the answer replaces the earlier one.
        waiting[objectJson->_id] = [=](bool isAvailable) {
            objectJson->isAvailable = isAvailable;
            onCompleted(objectJson);
        };
    }
    void GetStockStatus(const std::string& productId,
                        std::function<void(std::optional<ProductStockStatus>)> onProductStockStatusDownloaded,
                        const std::string&) override {
        asked.push_back(productId);
        waiting[productId] = [=](bool isAvailable) {
            ProductStockStatus status;
            status.SetStatus(isAvailable ? ProductStockStatus::Status::ADD
                                         : ProductStockStatus::Status::NOT_AVAILABLE);
            onProductStockStatusDownloaded(status);
        };
    }
    // Throws if nobody asked for the id. The callback stays, so a test can answer again with
    // another value.
    void Answer(const std::string& id, bool isAvailable) { waiting.at(id)(isAvailable); }

private:
    std::map<std::string, std::function<void(bool)>> waiting;
};

// Tells the service nothing of what a test does, for those that have no connection to it.
inline void StopMetrics() {
    ConfigurationSettings built = CustomZelmoraSettings::Instance().GetValue();
    built.zelmoraGlobalSettings.metrics = false;
    CustomZelmoraSettings::Instance().SetValue(built);
}

// The ids in list order with a space between them, such as "a b", so that a test can compare a
// whole list with one string.
template <class Record>
std::string Ids(const std::vector<std::shared_ptr<Record>>& records) {
    std::string ids;
    for (const auto& one : records) ids += (ids.empty() ? "" : " ") + one->_id;
    return ids;
}

}  // namespace app
