// Pictures and content files that people choose on their device.
#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "app/core/service.h"
#include "engine/graphics/texture.h"

namespace app {

// Both answer none when nothing was chosen.
using ImagePicked = std::function<void(const engine::Shared<engine::Texture>& image)>;

struct FileData {
    std::string assetID;  // the object that the file belongs to
    std::string url;      // its path within the bucket
    engine::Bytes data;

    std::string Name() const { return url.substr(url.rfind('/') + 1); }
};
using FilesPicked = std::function<void(const std::vector<FileData>* files)>;

class FileBrowserNative {
public:
    virtual ~FileBrowserNative() = default;
    virtual void InitialiseCommunication() = 0;
    virtual void GetMediaFromFileBrowser(ImagePicked onImageLoaded) = 0;
};

class FileBrowserFileNative {
public:
    virtual ~FileBrowserFileNative() = default;
    virtual void InitialiseCommunication() = 0;
    virtual void GetFolderFromFileBrowser(FilesPicked loadedFiles) = 0;
};

class FileBrowserFactory : public Service<FileBrowserFactory> {
public:
    FileBrowserFactory();
    void GetMediaFromFileBrowser(ImagePicked onImageLoaded);

    std::unique_ptr<FileBrowserNative> _fileBrowser;
};

class FileBrowserFileFactory : public Service<FileBrowserFileFactory> {
public:
    FileBrowserFileFactory();
    void GetFilesFromFileBrowser(FilesPicked onFileLoaded);

    std::unique_ptr<FileBrowserFileNative> _fileBrowser;
};

}  // namespace app
