/*
 * Lets the user pick a picture or files and hands the result to a callback. Each factory creates
 * its browser in the constructor, and on a request initialises it before asking it. Without a
 * browser the callback gets null at once.
 */
#include "app/net/files/file_browser.h"

#include "app/net/files/mobile_image_file_browser.h"
#include "engine/host.h"

namespace app {

namespace {

// One file at a time. It belongs to the object that it is named after: "sofa-alba.obj" to "sofa-alba".
class DeviceFileBrowser : public FileBrowserFileNative {
    void InitialiseCommunication() override {}
    void GetFolderFromFileBrowser(FilesPicked loadedFiles) override {
        engine::Host::Current().device.PickFile("", [loadedFiles](std::optional<engine::PickedFile> picked) {
            if (!picked) return loadedFiles(nullptr);
            // The id ends at the first dot: "sofa-alba.obj" gives "sofa-alba" and the path
            // "sofa-alba/sofa-alba.obj". A name without a dot is the id as a whole.
            const std::string id = picked->name.substr(0, picked->name.find('.'));
            const std::vector<FileData> files{{id, id + "/" + picked->name, std::move(picked->content)}};
            // The list lives only until this call returns, so the receiver must copy what it
            // keeps.
            loadedFiles(&files);
        });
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
