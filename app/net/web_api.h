// The client of the cloud service. Every operation returns at once and calls back in a later frame; where
// nothing else is said, a failure is only logged and never calls back.
#pragma once

#include <map>

#include "app/catalogue/catalogue_server.h"
#include "engine/io/http.h"
#include "engine/io/json.h"
#include "engine/object/singleton.h"

namespace app {

struct AssetData;
struct AssetDataQuery;
struct AssetDataResponse;
struct AssetFileInfoData;
struct FileFormAssetData;
struct RenderButtonJson;
struct RenderErrorData;
struct RenderFileData;
struct RenderJobData;
struct RenderJobOutputData;
struct SceneLowJSon;

class WebApi : public engine::Singleton<WebApi>, public CatalogueServer {
public:
    using Headers = std::vector<std::pair<std::string, std::string>>;
    using TextReady = std::function<void(engine::OptionalText answer)>;  // absent ones read as empty
    using Failed = std::function<void(const std::string& reason)>;
    using Done = std::function<void(bool isDone)>;
    using RecordReady = std::function<void(std::function<void()> sendFile)>;

    // --- Who signs in, and what they do ---
    // Both outcomes travel over NetworkEvents: LOGIN has finished, or an error for the user.
    void LoginToServer(const std::string& email, const std::string& password);
    // Also forgets the remembered sign-in; after a failure the user stays signed in.
    void LogoutToServer(const std::string& email, Done onComplete);
    void AddMetrics(const engine::Json& dic, Done onSuccessResult);

    // --- Any address ---
    // These two ask the user to retry when the server can't be reached; without an answer they give an empty
    // text.
    void GetCall(const std::string& url, TextReady receivedJSon);
    void GetPrivateEndpointCall(const std::string& url,
                                TextReady receivedJson);  // such as "appConfig/appSetting"
    // These answer a failure with an empty text, and PostJsonCall with an absent one.
    void GetCall(const std::string& uri, const Headers& headers, TextReady receivedJSon);
    void PostCall(const std::string& uri, const Headers& headers, const engine::Http::Fields& param,
                  TextReady receivedJSon);
    void PostJsonCall(const std::string& url, engine::Bytes json, TextReady onReceivedAnswer);
    // Null after a failure.
    void GetCSVFromDrive(const std::string& url, std::function<void(const engine::Bytes* table)> onSuccess);
    void GetTextureByFileUrl(const std::string& fileUrl, TextureReady onTextureDownloaded) override;
    void GetTextureDataByFileUrl(const std::string& fileUrl, BytesReady onTextureDataDownloaded);
    // To an address that another answer has named.
    void UploadAssetToFileUrl(engine::Bytes dataToUpload, const std::string& fileUrl, Done onComplete);
    void UploadFileToBucket(const std::string& fileUrl, engine::Bytes fileContent, Done onComplete);
    // A designer's file, into a collection of the catalogue.
    void UploadBucketAssets(std::string path, engine::Bytes dataToUpload, const std::string& nameOfBucket,
                            Done onComplete);

    // --- The asset store ---
    static constexpr const char *m_scene = "scenelow", *m_demoScene = "demoScene", *m_autoSave = "autoSave",
                                *m_myTeamScene = "myTeamProjects", *m_renderButtons = "renderButtonsJson",
                                *m_renderScene = "renderScene", *m_rendersTeamScenes = "renderTeamScene";

    void GetAssets(const AssetDataQuery& query, TextReady receivedJSon, Failed onError = {});
    void SearchAssets(const std::string& where, TextReady receivedJSon);  // a JSON array of clauses
    void GetAssetsByFilter(const std::string& productID,
                           std::function<void(const FileFormAssetData& first)> receivedJSon,
                           Failed onError = {});
    // The reason of a failure comes in place of the record.
    void GetAssetById(const std::string& id, TextReady receivedJSon);
    // Null after a failure.
    void GetAssetFileInfo(const std::string& assetId,
                          std::function<void(const AssetFileInfoData* info)> recivedJSon);
    void GetFileById(const std::string& id, BytesReady onFileReady);
    // Creates it, or changes it when it has an id.
    void CreateAsset(const AssetData& asset, std::function<void(const AssetDataResponse&)> onSuccess,
                     bool saveInProd = false);
    // The same and its file. The record then has its id.
    void UploadAsset(std::shared_ptr<AssetData> assetData, engine::Bytes file,
                     std::function<void(bool isDone, const std::shared_ptr<AssetData>&)> onAssetUploaded,
                     bool saveInProd = false);
    // Null after a failure.
    void UploadResourceChange(const AssetData& asset,
                              std::function<void(const AssetDataResponse* changed)> onComplete);
    void DeleteAssetById(const std::string& id, Done deleteAssetCallBack = {});

    // --- Projects: answers are {"scenesLowInfo": …} ---
    void GetScenes(const std::string& sceneType, TextReady receivedJSon);  // absent after a failure
    // Absent when there is no such project any more; after another failure something that can't be read.
    void GetSceneById(const std::string& sceneId, TextReady receivedJSon);
    // Stores the record and the file, which then take the place of the old ones together. The record is as
    // the server has it, also after a failure: it can be stored again. Without a reason it is stored; with
    // ResourceChanged somebody else has stored the project since the record was read. The file is sent when
    // `onRecordReady` says so: by then the record has the version that the file makes.
    void PostScene(std::shared_ptr<SceneLowJSon> sceneLowJSon, engine::Bytes data, Failed onResultCompleted,
                   bool saveInProd = false, RecordReady onRecordReady = {});
    // Where the project's readable copy goes; absent after a failure.
    void GetSceneUploadURLBySceneID(const std::string& sceneID, TextReady uploadURL);

    // --- The catalogue: lists come as {"objects": …}, {"materialsInfo": …} and {"model3dsInfo": …} ---
    // Whole collections. Without a connection the user is asked to retry.
    // What has come of a long list can be read before the rest: `begun` ends anywhere.
    void GetObjects(int limit, TextReady receivedJSon, Failed onError = {}, TextReady begun = {});
    void GetConstructiveElements(int limit, TextReady receivedJSon, Failed onError = {});
    void GetMaterialJson(int limit, const std::string& type, TextReady receivedJSON, Failed onError = {});
    void GetHdriMaterials(int limit, TextReady receivedJSON, Failed onError = {});
    void GetAllModels3DJson(int limit, const std::string& type, TextReady receivedJSON, Failed onError = {});

    void GetModel3DJsonsById(const std::vector<std::string>& model3dIdArray, TextReady receivedJSon);
    // The model's variants.
    void GetObjectsByModels3D(const std::string& model3DId, TextReady receivedJSon, Failed onError = {});
    // Empty when there is no such record, absent when nobody knows.
    void SearchByID(const std::string& bucket, const std::string& id, TextReady receivedJSon);
    void GetObjectById(const std::string& id, TextReady receivedJSon) {
        SearchByID("objects", id, std::move(receivedJSon));
    }
    // Absent after a failure, whose reason follows.
    void SearchByCollectionId(const std::string& bucket, const std::string& collectionId,
                              TextReady receivedJSon, Failed onError = {});
    void GetMaterialById(const std::string& collectionId, MaterialJsonReady materialJSon) override;
    void GetImageById(const std::string& bucket, const std::string& collectionId, const std::string& fileId,
                      TextureReady onImagelReady) override;
    void GetBinaryById(const std::string& bucket, const std::string& collectionId, const std::string& fileId,
                       BytesReady onDownloadedTextureBytes) override;
    void GetTextureFromMaterial(const std::string& collectionId, const std::string& fileId,
                                BytesReady onDownloadedTextureBytes) override;
    void GetMeshFromId(const std::string& collectionId, MeshReady handler) override;

    // --- Renders ---
    void AddRenderJob(const RenderJobData& renderJobData,
                      std::function<void(const RenderJobOutputData&)> onRenderJobCallReturned,
                      std::function<void(const RenderErrorData&)> onRenderErrorReturned);
    void GetJobList(int32_t userId, TextReady receivedJSon, bool findById, Failed onError = {});
    void StartRender(const std::string& jobId, Done onSuccessResult);
    void ForceStopRender(const std::string& jobId, const std::string& renderId, Done onSuccessResult);
    void DeleteRenderJob(const std::string& jobId, Done onSuccessResult);
    // Our own cloud refuses it once the picture is finished; a shop's service may delete that, too.
    void DeleteUnfinishedRenderJob(const std::string& jobId, Done onSuccessResult);
    void GetRenderFileNamesData(
        const std::string& jobId, const std::string& renderId,
        std::function<void(const std::vector<engine::OptionalText>*)> onRenderFileNamesReturned);
    void GetRenderFileData(const std::string& jobId, const std::string& renderId, const std::string& fileId,
                           std::function<void(std::shared_ptr<RenderFileData>)> onRenderFileDataReturned);
    // Null after a failure.
    void GetRendersFileInfo(const std::string& jobId, const std::string& renderId, const std::string& fileId,
                            std::function<void(const AssetFileInfoData*)> onRenderFileInfoReturned);
    void GetRenderButtons(TextReady receivedJSon);  // {"renderButtons": …}, absent after a failure
    void PostRenderButton(const RenderButtonJson& renderButton, Done onComplete);

private:
    // The service may have taken an order all the same, and hold credits for it. Who orders the same again
    // gets that one: by the order, the address with its name.
    std::map<std::string, std::string> failedOrders;
};

}  // namespace app
