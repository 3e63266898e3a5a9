// A small catalogue, a server and a retailer for tests.
#pragma once

#include <fmt/format.h>

#include <map>

#include "app/catalogue/catalogue_server.h"
#include "app/catalogue/catalogue_stock.h"
#include "app/catalogue/data_provider.h"

namespace app {

// {"name": [{"_id": …, "filters": {"subType": […]}, "platform": ["home"], more…}, …]}
class TestList {
public:
    explicit TestList(std::string name) : name(std::move(name)) {}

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

// Answers with what was prepared, by file id or address; everything else can't be had.
class TestServer : public CatalogueServer {
public:
    std::map<std::string, engine::Shared<engine::Texture>> pictures;
    std::map<std::string, engine::Bytes> files;
    std::vector<std::string> asked;

    void GetImageById(const std::string& bucket, const std::string& collectionId, const std::string& fileId,
                      TextureReady onImagelReady) override {
        asked.push_back(bucket + "/" + collectionId + "/" + fileId);
        if (pictures.count(fileId)) onImagelReady(pictures[fileId]);
    }
    void GetTextureFromMaterial(const std::string& collectionId, const std::string& fileId,
                                BytesReady onDownloadedTextureBytes) override {
        asked.push_back(collectionId + "/" + fileId);
        onDownloadedTextureBytes(files.count(fileId) ? std::optional(files[fileId]) : std::nullopt);
    }
    void GetTextureByFileUrl(const std::string& fileUrl, TextureReady onTextureDownloaded) override {
        asked.push_back(fileUrl);
        onTextureDownloaded(pictures.count(fileUrl) ? pictures[fileUrl] : nullptr);
    }
};

// Answers when it is told to.
class TestRetailer : public CatalogueStock {
public:
    std::vector<std::string> asked;

    void ValidateObjectStatus(const Product& objectJson,
                              std::function<void(const Product&)> onCompleted) override {
        asked.push_back(objectJson->_id);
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
    void Answer(const std::string& id, bool isAvailable) { waiting.at(id)(isAvailable); }

private:
    std::map<std::string, std::function<void(bool)>> waiting;
};

template <class Record>
std::string Ids(const std::vector<std::shared_ptr<Record>>& records) {
    std::string ids;
    for (const auto& one : records) ids += (ids.empty() ? "" : " ") + one->_id;
    return ids;
}

}  // namespace app
