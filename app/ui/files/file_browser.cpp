/*
 * Lets people pick one picture or several content files, through two services that each own an
 * exchangeable browser. Both services call InitialiseCommunication before the pick itself, because
 * the picture browser settles its permission there. Answers come through the callback, with null
 * for no choice.
 */
#include "app/ui/files/file_browser.h"

#include "app/ui/files/mobile_image_file_browser.h"
#include "engine/host.h"

namespace app {

namespace {

// Each file belongs to the object that it is named after: "sofa-alba.obj" to "sofa-alba".
class DeviceFileBrowser : public FileBrowserFileNative {
    void InitialiseCommunication() override {}
    void GetFolderFromFileBrowser(FilesPicked loadedFiles) override {
        const auto answer = [loadedFiles](std::vector<engine::PickedFile> picked) {
            std::vector<FileData> files;
            for (engine::PickedFile& file : picked) {
                // Cuts at the first dot: "sofa-alba.obj" gets the id "sofa-alba" and the path
                // "sofa-alba/sofa-alba.obj". A name without a dot is its own id.
                const std::string id = file.name.substr(0, file.name.find('.'));
                files.push_back({id, id + "/" + file.name, std::move(file.content)});
            }
            // The pointer leads to a local list, so receivers must copy what they want to keep
            // after the callback.
            loadedFiles(files.empty() ? nullptr : &files);
        };
        engine::Host::Current().device.PickFiles("", engine::PickCount::Several, answer);
    }
};

}  // namespace

FileBrowserFactory::FileBrowserFactory() : _fileBrowser(std::make_unique<MobileImageFileBrowser>()) {}

void FileBrowserFactory::GetMediaFromFileBrowser(ImagePicked onImageLoaded) {
    if (!_fileBrowser) return onImageLoaded(nullptr);
    _fileBrowser->InitialiseCommunication();
    _fileBrowser->GetMediaFromFileBrowser(std::move(onImageLoaded));
}

FileBrowserFileFactory::FileBrowserFileFactory() : _fileBrowser(std::make_unique<DeviceFileBrowser>()) {}

void FileBrowserFileFactory::GetFilesFromFileBrowser(FilesPicked onFileLoaded) {
    if (!_fileBrowser) return onFileLoaded(nullptr);
    _fileBrowser->InitialiseCommunication();
    _fileBrowser->GetFolderFromFileBrowser(std::move(onFileLoaded));
}

}  // namespace app
