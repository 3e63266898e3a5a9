#include "app/render/viewing/render_controls.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/projects/save_and_load_manager.h"
#include "app/projects/selector/project_scene_loader.h"
#include "app/ui/popups/ask.h"
#include "app/ui/popups/popup_events.h"
#include "app/ui/views/view_overlay.h"
#include "app/ui/widgets/spinner.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

static constexpr auto Localized = &LocalizationHelper::TextOr;

RenderControls& RenderControls::Make(Piece place) {
    const Theme& theme = Theme::Current();
    auto& made = place.Add<RenderControls>();
    made.spinner = AddSpinner(place).Tint(theme.medium).Pin(Align::Center);
    made.closeButton =
        ViewOverlay::AddTop(place, Localized("LOAD_00", "Cargando"), Localized("IMG_03", "Cerrar y volver"));
    constexpr ViewSettings<float> WIDEST{.Tablet = 400, .Mobile = 140, .Desktop = 600};
    made.title = place.Get<engine::Label>();  // the first one
    made.title->SetOverflow(engine::Overflow::Ellipsis);
    Piece(made.title->Owner()).MaxWidth(WIDEST.GetSettingByCurrentPlatform());

    Piece actions = Row(place, "Actions").Gap(10).Pin(Align::Bottom, {0, ViewOverlay::Margin()});
    Piece open = TextButton(actions, Localized("IMG_04", "Abrir proyecto"), theme.Secondary(), "folder-open");
    Piece download =
        TextButton(actions, Localized("IMG_05", "Descargar"), theme.Primary(), "download-simple");
    made.openProjectButton = open.Hidden();
    made.downloadButton = download.Hidden();
    made.openProjectButton->onClick.Add(&made, &RenderControls::OpenProject);
    made.downloadButton->onClick.Add(&made, &RenderControls::DownloadImage);
    return made;
}

void RenderControls::SetImage(const engine::Shared<engine::Texture>& texture, const std::string& name) {
    image = texture;
    imageName = name;
    title->SetText(name);
    spinner->SetActive(false);
    downloadButton->Owner().SetActive(true);
}

void RenderControls::SetProjectRelated(const std::string& id) {
    const engine::Ref<RenderControls> self = *this;
    ProjectSceneLoader::GetSceneLowJsonById(id).Then([self](const SceneRecord& project) {
        if (!self) return;
        self->projectId = project->_id;
        self->openProjectButton->Owner().SetActive(true);
    });
}

// As the service has made it. Phones have no folder for downloads that people would find.
void RenderControls::DownloadImage() {
    engine::Device& device = engine::Host::Current().device;
    engine::PickedFile file{imageName + ".jpg", image->File()};
    if (file.content.empty()) file.content = image->EncodeJpeg();
    if (!device.IsHandheld()) return device.SaveFile(file);
    device.Share({.subject = "RENDER",
                  .text = "This is a render image",
                  .address = ConfigurationInstaller::Instance().GetInstallSettings().WEB_SITE_URL,
                  .file = std::move(file)},
                 [](bool) {});
}

// The render stays until the project's file is there.
void RenderControls::OpenProject() {
    const engine::Ref<RenderControls> self = *this;
    ProjectSceneLoader::LoadProjectById(projectId)
        .Then([self](const OpenedProject& project) {
            if (!self) return;
            self->closeButton->Click();
            UIEvents::Trigger_PopupKillAll();
            SaveAndLoadManager::Instance().LoadScene(project.record, project.file);
        })
        .Catch([](const std::string& reason) {
            Tell(Notice{.title = Localized("POP_02", "Error"), .message = reason});
        });
}

}  // namespace app
