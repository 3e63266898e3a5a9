// The asset store, and projects in it.
#include <fmt/format.h>

#include <boost/uuid/detail/md5.hpp>

#include "app/net/api_calls.h"
#include "app/net/records/asset_data.h"
#include "app/net/records/scene_low_json.h"
#include "engine/io/base64.h"
#include "engine/io/record_description.h"

namespace app {

using engine::Http;

// The member under which callers get projects. A list and a single project are both put under it,
// so the same reading code can serve both.
static constexpr const char* PROJECTS = "scenesLowInfo";

// --- Assets ---

void WebApi::GetAssets(const AssetDataQuery& query, TextReady receivedJSon, Failed onError) {
    // An empty std::function throws when it is called, so a missing `onError` is replaced by
    // LogError.
    ListAssets(query, AsText(std::move(receivedJSon)), onError ? std::move(onError) : LogError);
}

// `where` goes on as it is, so the caller has to quote the values in it. After a failure the
// callback isn't called.
void WebApi::SearchAssets(const std::string& where, TextReady receivedJSon) {
    ServerEndpointCall::Start(Search("assets", where), AsText(std::move(receivedJSon)), LogError);
}

void WebApi::GetAssetsByFilter(const std::string& productID,
                               std::function<void(const FileFormAssetData& first)> receivedJSon,
                               Failed onError) {
    using Files = std::vector<FileFormAssetData>;
    // The doubled braces are fmt's way to write single ones, and Quoted brings the quotation
    // marks: for p1 the clause is [{"where": ["productID","==","p1"]}].
    ServerEndpointCall::Start(
        Search("assets", fmt::format(R"([{{"where": ["productID","==",{}]}}])", Quoted(productID))),
        AsRecord<Files>([receivedJSon](const Files& found) {
            // Nothing found isn't a failure: the caller gets a default record and has to look at
            // its fields. Of several matches the first one counts.
            receivedJSon(found.empty() ? FileFormAssetData() : found.front());
        }),
        onError ? std::move(onError) : LogError);
}

void WebApi::GetAssetById(const std::string& id, TextReady receivedJSon) {
    // One callback serves both outcomes, so its being called with a text doesn't mean success: the
    // text may be the reason of a failure.
    ServerEndpointCall::Start(Signed(Http::Get(ApiAddress("assets/" + id))), AsText(receivedJSon),
                              receivedJSon, QUIET);
}

void WebApi::GetAssetFileInfo(const std::string& assetId,
                              std::function<void(const AssetFileInfoData* info)> recivedJSon) {
    AskForFileInfo(ApiAddress("assets/" + assetId), std::move(recivedJSon), QUIET);
}

void WebApi::GetFileById(const std::string& id, BytesReady onFileReady) {
    // An empty file gives empty bytes, a failure gives nullopt.
    ServerEndpointCall::Start(
        Signed(Http::Get(ApiAddress("assets/" + id + "/file"))),
        [onFileReady](const engine::Bytes& body) { onFileReady(body); },
        [onFileReady](const std::string&) { onFileReady(std::nullopt); });
}

void WebApi::DeleteAssetById(const std::string& id, Done deleteAssetCallBack) {
    ServerEndpointCall::Start(Signed(Http::Raw("DELETE", ApiAddress("assets/" + id), {})),
                              AsDone(deleteAssetCallBack), AsDeleted(deleteAssetCallBack));
}

// --- Changes ---

void WebApi::CreateAsset(const AssetData& asset, std::function<void(const AssetDataResponse&)> onSuccess,
                         bool saveInProd) {
    // Despite its name `onSuccess` is called after a failure too, with a record in which nothing
    // but `failure` is set. The record's own id decides between creating and changing.
    ServerEndpointCall::Start(
        ChangeOfAsset(asset._id, asset.GetDataForm(), saveInProd),
        [onSuccess](const engine::Bytes& body) {
            onSuccess(engine::ReadFlatJson<AssetDataResponse>(TextOf(body)).value);
        },
        [onSuccess](const std::string& errorText) {
            AssetDataResponse none;
            none.failure = errorText;
            onSuccess(none);
        });
}

// Stores the record first, because the answer to that names the address for the file. The
// callbacks share ownership of the record, so it lives until the upload has ended even if the
// caller lets go of it.
void WebApi::UploadAsset(std::shared_ptr<AssetData> assetData, engine::Bytes file,
                         std::function<void(bool isDone, const std::shared_ptr<AssetData>&)> onAssetUploaded,
                         bool saveInProd) {
    const AssetData& asset = *assetData;
    CreateAsset(
        asset,
        [this, assetData, file = std::move(file), onAssetUploaded](const AssetDataResponse& stored) {
            // The record keeps its id after a failure: the next try must not store it twice.
            if (stored.fileUrl.empty()) return onAssetUploaded(false, assetData);
            // Set before the upload starts. If the service creates "a7" and the upload then fails,
            // a second call with this record changes "a7" instead of creating another asset.
            assetData->_id = stored._id;
            assetData->fileUrl = stored.fileUrl;
            UploadAssetToFileUrl(file, stored.fileUrl, [assetData, onAssetUploaded](bool isDone) {
                onAssetUploaded(isDone, assetData);
            });
        },
        saveInProd);
}

void WebApi::UploadResourceChange(const AssetData& asset,
                                  std::function<void(const AssetDataResponse* changed)> onComplete) {
    // Sends these fields instead of the whole form that CreateAsset takes from GetDataForm.
    const Http::Fields form{{"name", asset.name},
                            {"file", asset.file},
                            {"date", AssetFormDate()},
                            {"type", asset.type},
                            {"thumbnailId", asset.thumbnailId}};
    ServerEndpointCall::Start(
        ChangeOfAsset(asset._id, form),
        [onComplete](const engine::Bytes& body) {
            const auto changed = engine::ReadFlatJson<AssetDataResponse>(TextOf(body));
            engine::Log::Info(changed ? "Scene low Json Patched" : changed.error);
            // Points into a local result, so the record is valid during the callback and has to be
            // copied to be kept.
            onComplete(changed ? &*changed : nullptr);
        },
        [onComplete](const std::string& errorText) {
            onComplete(nullptr);
            LogError(errorText);
        });
}

// --- Projects ---

void WebApi::GetScenes(const std::string& sceneType, TextReady receivedJSon) {
    // Demo projects are found by a search on their type, other types by ListAssets; both give the
    // same shape and the same absent answer after a failure. The clause below spells out the value
    // of m_demoScene, so the two have to change together.
    if (sceneType == m_demoScene) {
        ServerEndpointCall::Start(Search("assets", R"([{"where": ["type","==","demoScene"]}])"),
                                  AsMember(PROJECTS, receivedJSon), AsAbsent(receivedJSon));
    } else {
        ListAssets(AssetDataQuery::AllOf(sceneType), AsMember(PROJECTS, receivedJSon),
                   AsAbsent(receivedJSon));
    }
}

void WebApi::GetSceneById(const std::string& sceneId, TextReady receivedJSon) {
    const auto asProject = AsMember(PROJECTS, receivedJSon);
    ServerEndpointCall::Start(Signed(Http::Get(ApiAddress("assets/" + sceneId))), asProject,
                              [asProject, receivedJSon](const std::string& errorText) {
                                  // Absent means that the project is gone. Another failure
                                  // therefore has its text wrapped as if it were a project:
                                  // present, but unreadable. If it came as absent too, a lost
                                  // connection would look like a deletion.
                                  if (errorText != ServerEndpointCall::ResourceNotFound) {
                                      return asProject({errorText.begin(), errorText.end()});
                                  }
                                  LogError("Error received!");
                                  receivedJSon({});
                              });
}

// Encodes the 16 raw bytes of the digest, not their hexadecimal text, which makes 24 characters
// with the usual padding.
static std::string Md5InBase64(const engine::Bytes& file) {
    boost::uuids::detail::md5 hash;
    unsigned int words[4];
    hash.process_bytes(file.data(), file.size());
    hash.get_digest(words);
    engine::Bytes bytes;
    // Takes the highest byte of a word first, so 0x01020304 gives 01 02 03 04 whatever the byte
    // order of the machine.
    for (const unsigned int word : words)
        for (const int shift : {24, 16, 8, 0}) bytes.push_back(static_cast<uint8_t>(word >> shift));
    return engine::ToBase64(bytes);
}

// What a service leaves out doesn't speak against it, nor does a hash that it writes in another way.
static bool IsAbout(const engine::Bytes& file, const AssetFileInfoData& stored) {
    const std::string hash = Md5InBase64(file);
    // Only a hash of the same length can contradict: a hexadecimal one has 32 characters against
    // 24 here and is passed over.
    const bool isOther = stored.md5Hash.size() == hash.size() && stored.md5Hash != hash;
    // Sizes are compared as decimal text: for a file of 2048 bytes "2048" and an empty size pass,
    // "2047" doesn't.
    return !isOther && (stored.size.empty() || stored.size == std::to_string(file.size()));
}

// The copy on this device goes once a project is saved: an answer without a word is not enough for that.
static void LookUpFile(const std::string& address, std::shared_ptr<const engine::Bytes> file,
                       const WebApi::Failed& onResultCompleted) {
    AskForFileInfo(address, [file, onResultCompleted](const AssetFileInfoData* stored) {
        // No information at all counts as not stored, unlike information with gaps, which IsAbout
        // lets pass.
        const bool isStored = stored && IsAbout(*file, *stored);
        onResultCompleted(isStored ? "" : "The file hasn't reached the service");
    });
}

static Http::Fields FormOf(const SceneLowJSon& project, bool isNew) {
    Http::Fields form{{"name", project.name},
                      {"file", "scenefile"},
                      {"date", AssetFormDate()},
                      {"thumbnailId", project.thumbnailId}};
    if (isNew) form.emplace_back("type", project.type);  // a change keeps the type
    form.emplace_back("shared", std::to_string(project.shared));
    // Names the version that the change is based on, by which the service can notice that somebody
    // else has stored the project since. A new project has no earlier version to name.
    if (!isNew && !project.version.empty()) form.emplace_back("version", project.version);
    return form;
}

// Runs as a chain: `store` sends the form, its answer updates the caller's record, and `sendFile`
// then sends the bytes to the address in that answer. `onResultCompleted` gets an empty text for
// success. With `onRecordReady` the chain stops after the record until the caller runs the
// function it was given; if that never happens, no result comes.
void WebApi::PostScene(std::shared_ptr<SceneLowJSon> sceneLowJSon, engine::Bytes data,
                       Failed onResultCompleted, bool saveInProd, RecordReady onRecordReady) {
    // Shared, since copies of a large one take a while.
    const auto file = std::make_shared<const engine::Bytes>(std::move(data));
    // Shares the record instead of copying it, so it reads the address as it is when it runs,
    // after the answer has been filled in.
    const auto sendFile = [=] {
        if (sceneLowJSon->fileUrl.empty()) return onResultCompleted("There is no place for the file");
        ServerEndpointCall::Start(
            Signed(PostOfBytes(sceneLowJSon->fileUrl, *file)),
            [=](const engine::Bytes& answer) {
                // Any text in the answer counts as confirmation; an empty one leads to a look at
                // what is stored.
                if (!answer.empty()) return onResultCompleted("");
                // Needs the same `saveInProd` as the storing did, or it would look for the file in
                // another place.
                LookUpFile(ApiAddress("assets/" + sceneLowJSon->_id, saveInProd), file, onResultCompleted);
            },
            onResultCompleted);
    };
    // The id and the failure handler are parameters because this can run twice: first with the
    // record's id, then with an empty one to create the project anew.
    const auto store = [=](const std::string& id, const Failed& fail) {
        const bool isNew = id.empty();
        const auto upload = [=](const engine::Bytes& body) {
            sceneLowJSon->fileUrl = {};  // the old one is where the file was read from
            // The version belonged to the deleted project; cleared here, it can't survive an
            // answer that brings none.
            if (isNew) sceneLowJSon->version = {};
            // Has to come after the clearing above, which would otherwise wipe out what the answer
            // has just brought, and before `sendFile`, which needs the new address.
            engine::FillFromJson(*sceneLowJSon, TextOf(body));
            onRecordReady ? onRecordReady(sendFile) : sendFile();
        };
        ServerEndpointCall::Start(ChangeOfAsset(id, FormOf(*sceneLowJSon, isNew), saveInProd), upload, fail);
    };
    // If the record says "a7" and the service no longer knows it, the project is stored again
    // under an empty id, and the answer brings the new one. That second try reports its failure
    // directly, so there is no third.
    store(sceneLowJSon->_id, [=](const std::string& reason) {
        // The check for an id keeps a record that was new from the start out of this: for it, not
        // found is a plain failure.
        const bool isDeleted = reason == ServerEndpointCall::ResourceNotFound && !sceneLowJSon->_id.empty();
        // Somebody has it open still: a new one. Until there is one, the record says which it follows.
        isDeleted ? store("", onResultCompleted) : onResultCompleted(reason);
    });
}

namespace {

// Spelled fileURL, unlike fileUrl in the answer to a bucket upload.
struct FileURLJson {
    engine::OptionalText fileURL;

    ZELMORA_RECORD(FileURLJson, fileURL)
};

}  // namespace

void WebApi::GetSceneUploadURLBySceneID(const std::string& sceneID, TextReady uploadURL) {
    // Kept in a variable because the failure handler names it in the log.
    const std::string address = ApiAddress("scenes/" + sceneID + "/uploadURL");
    ServerEndpointCall::Start(
        Signed(Http::Get(address)),
        [uploadURL](const engine::Bytes& body) {
            // Handed on as it was read, so the caller has to expect an absent address even after a
            // successful call.
            uploadURL(engine::ReadFlatJson<FileURLJson>(TextOf(body))->fileURL);
        },
        [address, uploadURL](const std::string& errorText) {
            LogError(errorText + " Getting sceneJson post URL on:" + address);
            uploadURL({});
        },
        {.UseNetworkEvents = false, .TellsOfExpiredSignIn = false});
}

}  // namespace app
