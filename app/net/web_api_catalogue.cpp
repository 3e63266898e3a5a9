// Searches in the catalogue, and the files of its records.
#include <fmt/format.h>

#include "app/catalogue/data_provider.h"
#include "app/catalogue/records/material_json.h"
#include "app/catalogue/records/model3d_json.h"
#include "app/net/api_calls.h"

namespace app {

using engine::Http;

// The text that receivers get carries the list under one of these names, so a receiver has to read
// it by the same name.
static constexpr const char *OBJECTS = "objects", *MATERIALS = "materialsInfo", *MODELS = "model3dsInfo";

// The handler is optional. An empty one still leaves the error in the log, and a set one is called
// after the logging with the same text.
static WebApi::Failed Logged(WebApi::Failed onError) {
    return [onError](const std::string& errorText) {
        LogError(errorText);
        if (onError) onError(errorText);
    };
}

// --- Whole collections ---

static void DownloadCollection(const std::string& bucket, int limit, const std::string& type,
                               const char* listName, WebApi::TextReady receivedJSon,
                               const WebApi::Failed& onError, const WebApi::TextReady& begun = {}) {
    // Doubled braces are how fmt writes a single one. For type object and limit 0 the text becomes
    // [{"where": ["type","==","object"]},{"limit": [0]},{"offset": [0]}]. The type goes through
    // Quoted because it stands inside the JSON as a string. The offset is fixed, so a caller
    // cannot ask for a later part of the collection.
    const std::string clauses = fmt::format(
        R"([{{"where": ["type","==",{}]}},{{"limit": [{}]}},{{"offset": [0]}}])", Quoted(type), limit);
    // An absent begun is passed on as null instead of being wrapped, so that no wrapper is made
    // around an empty function. It is wrapped with the same list name as the final answer, so both
    // texts have one shape for the receiver.
    ServerEndpointCall::Start(Search(bucket, clauses), AsMember(listName, std::move(receivedJSon)),
                              Logged(onError), {.UseRetryPopup = true},
                              begun ? AsMember(listName, begun) : nullptr);
}

// Of the calls for whole collections this is the one that hands a begun callback on.
void WebApi::GetObjects(int limit, TextReady receivedJSon, Failed onError, TextReady begun) {
    DownloadCollection("objects", limit, "object", OBJECTS, std::move(receivedJSon), onError, begun);
}

// These records lie in the same bucket as those of GetObjects and come under the same list name;
// only the type in the clause tells them apart.
void WebApi::GetConstructiveElements(int limit, TextReady receivedJSon, Failed onError) {
    DownloadCollection("objects", limit, "constructiveObject", OBJECTS, std::move(receivedJSon), onError);
}

void WebApi::GetMaterialJson(int limit, const std::string& type, TextReady receivedJSON, Failed onError) {
    DownloadCollection("materials", limit, type, MATERIALS, std::move(receivedJSON), onError);
}

// Same bucket and list name as GetMaterialJson, with the type fixed to hdr.
void WebApi::GetHdriMaterials(int limit, TextReady receivedJSON, Failed onError) {
    DownloadCollection("materials", limit, "hdr", MATERIALS, std::move(receivedJSON), onError);
}

void WebApi::GetAllModels3DJson(int limit, const std::string& type, TextReady receivedJSON, Failed onError) {
    DownloadCollection("models3d", limit, type, MODELS, std::move(receivedJSON), onError);
}

// --- Some records ---

void WebApi::GetModel3DJsonsById(const std::vector<std::string>& model3dIdArray, TextReady receivedJSon) {
    // The comma is put before each id but the first, so "a" and "b" give "a","b" without one at
    // the end. An empty array gives an empty list in the clause, and the request is sent all the
    // same.
    std::string ids;
    for (const std::string& id : model3dIdArray) ids += (ids.empty() ? "" : ",") + Quoted(id);
    // There is no failure callback here: an error goes to the log and the receiver is not told of
    // it.
    ServerEndpointCall::Start(Search("models3d", R"([{"where":["low","in",[)" + ids + "]]}]"),
                              AsMember(MODELS, std::move(receivedJSon)), LogError);
}

// The clause looks into the low part of each object for the id of the model, so one model can
// bring several objects.
void WebApi::GetObjectsByModels3D(const std::string& model3DId, TextReady receivedJSon, Failed onError) {
    ServerEndpointCall::Start(
        Search("objects", fmt::format(R"([{{"where": ["low.model3D_id","==",{}]}}])", Quoted(model3DId))),
        AsMember(OBJECTS, std::move(receivedJSon)), Logged(std::move(onError)));
}

// Records and files are called as designers have called them, with blanks and accents.
static std::string AddressOf(const std::string& bucket, const std::string& id) {
    // Only the id is escaped, because the slash after the bucket must stay a separator. "sofá 1"
    // in models3d becomes models3d/sof%C3%A1%201.
    return ApiAddress(bucket + "/" + Http::Escape(id));
}

// The receiver is called without a check on success and on failure, so it must be set.
void WebApi::SearchByID(const std::string& bucket, const std::string& id, TextReady receivedJSon) {
    ServerEndpointCall::Start(
        Signed(Http::Get(AddressOf(bucket, id))), AsText(receivedJSon),
        [receivedJSon](const std::string& errorText) {
            // A record that does not exist is told as an empty text, any other failure as an
            // absent one. Callers can thus tell "there is none" from "it could not be asked"; keep
            // the two apart.
            receivedJSon(errorText == ServerEndpointCall::ResourceNotFound ? engine::OptionalText("")
                                                                           : engine::OptionalText());
        },
        QUIET);
}

void WebApi::SearchByCollectionId(const std::string& bucket, const std::string& collectionId,
                                  TextReady receivedJSon, Failed onError) {
    // A failure reaches both callbacks, first receivedJSon with an absent text and then onError.
    // Whoever passes both has to ignore the absent text in the first, or will handle one failure
    // twice. Unlike in SearchByID, a missing record is absent here too, and only the error text
    // tells the difference.
    ServerEndpointCall::Start(Signed(Http::Get(AddressOf(bucket, collectionId))), AsText(receivedJSon),
                              [receivedJSon, onError](const std::string& errorText) {
                                  LogError(errorText);
                                  if (receivedJSon) receivedJSon({});
                                  if (onError) onError(errorText);
                              });
}

// No onError is passed, since a failure already arrives as an absent text. The caller gets nullptr
// for whatever cannot be read as a material.
void WebApi::GetMaterialById(const std::string& collectionId, MaterialJsonReady materialJSon) {
    SearchByCollectionId("materials", collectionId, [materialJSon](const engine::OptionalText& answer) {
        auto material = engine::ReadJson<MaterialJson>(answer);
        materialJSon(material ? std::make_shared<MaterialJson>(std::move(material.value)) : nullptr);
    });
}

// --- Files ---

static const engine::Bytes NOWHERE;

// What stands for a file after a failure: an empty one when there is none, else nothing.
static std::optional<engine::Bytes> NoFile(const std::string& errorText) {
    // An optional that holds zero bytes still counts as true. GetImageById relies on this to tell
    // a missing file from a failed download.
    return errorText == ServerEndpointCall::ResourceNotFound ? std::optional(NOWHERE) : std::nullopt;
}

static engine::HttpRequest FileOf(const std::string& bucket, const std::string& collectionId,
                                  const std::string& fileId) {
    // The file name is escaped by itself, because it stands in the query and may hold blanks or
    // signs such as & that would end the value.
    return Signed(Http::Get(AddressOf(bucket, collectionId) + "/file?file=" + Http::Escape(fileId)));
}

void WebApi::GetImageById(const std::string& bucket, const std::string& collectionId,
                          const std::string& fileId, TextureReady onImagelReady) {
    ServerEndpointCall::Start(
        FileOf(bucket, collectionId, fileId),
        [onImagelReady](const engine::Bytes& body) {
            const auto picture = engine::Texture::FromPicture(body);
            onImagelReady(picture ? picture : NoPicture());
        },
        [=](const std::string& errorText) {
            LogError(errorText + " bucket = " + bucket + " collectionId = " + collectionId +
                     " fileId = " + fileId);
            onImagelReady(NoFile(errorText) ? NoPicture() : nullptr);
        });
}

void WebApi::GetBinaryById(const std::string& bucket, const std::string& collectionId,
                           const std::string& fileId, BytesReady onDownloadedTextureBytes) {
    ServerEndpointCall::Start(
        FileOf(bucket, collectionId, fileId),
        [onDownloadedTextureBytes](const engine::Bytes& body) { onDownloadedTextureBytes(body); },
        [onDownloadedTextureBytes](const std::string& errorText) {
            LogError(errorText);
            // A missing file arrives as empty bytes, just like a file without content; nullopt
            // means that the download failed.
            onDownloadedTextureBytes(NoFile(errorText));
        });
}

void WebApi::GetTextureFromMaterial(const std::string& collectionId, const std::string& fileId,
                                    BytesReady onDownloadedTextureBytes) {
    GetBinaryById("materials", collectionId, fileId, std::move(onDownloadedTextureBytes));
}

void WebApi::GetMeshFromId(const std::string& collectionId, MeshReady handler) {
    // Used at once for a known model and later for one that must be looked up first. It holds
    // copies of the id and the handler, because the second use comes after this method has
    // returned.
    const auto fetch = [this, collectionId, handler](const Model3dJSon& model) {
        // A record without a low file needs no request: the handler gets empty bytes, as it would
        // for a missing file.
        if (model.low.empty()) return handler(NOWHERE, collectionId);
        GetBinaryById("models3d", collectionId, model.low,
                      [handler, collectionId](std::optional<engine::Bytes> file) {
                          handler(std::move(file), collectionId);
                      });
    };
    // A model in the catalogue saves the request for its record, and only the file is fetched.
    if (const auto known = DataProvider::Instance().FindModel3dJSon(collectionId)) return fetch(*known);
    SearchByCollectionId(
        "models3d", collectionId,
        [fetch](const engine::OptionalText& answer) {
            // On a failure SearchByCollectionId calls this with an absent text and then the
            // failure handler below. Without the check the handler would be told twice.
            if (!answer.IsAbsent()) fetch(engine::ReadFlatJson<Model3dJSon>(answer).value);
        },
        [handler, collectionId](const std::string& errorText) { handler(NoFile(errorText), collectionId); });
}

}  // namespace app
