// Picks an image from the device's gallery, once it may be read.
#pragma once

#include "app/ui/files/file_browser.h"

namespace app {

enum class GalleryPermission { Denied = 0, Granted = 1, ShouldAsk = 2 };

// What the system says about the gallery. In a browser the choice of a file is the permission.
class GalleryAccess {
public:
    virtual ~GalleryAccess() = default;
    virtual GalleryPermission Check() { return GalleryPermission::Granted; }
    virtual GalleryPermission Request() { return GalleryPermission::Granted; }
    virtual void OpenSettings() {}
};

// The first time the system asks by itself; later an alert explains first why it is needed.
class MobileImageFileBrowser : public FileBrowserNative, public engine::Object {
public:
    explicit MobileImageFileBrowser(std::unique_ptr<GalleryAccess> access = std::make_unique<GalleryAccess>())
        : access(std::move(access)) {}

    void InitialiseCommunication() override;
    void GetMediaFromFileBrowser(ImagePicked onImageLoaded) override;

private:
    void Explain();
    void OnPopupResponse();
    void OnPopupCancel();

    std::unique_ptr<GalleryAccess> access;
    GalleryPermission _permission = GalleryPermission::ShouldAsk;
    bool popUpShowed = false;
    ImagePicked _onImageLoaded;  // waits for the permission
};

}  // namespace app
