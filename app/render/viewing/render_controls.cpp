/*
 * Builds what surrounds a render and carries out what its buttons and sliders ask for. Make puts
 * everything in place with the actions hidden; SetImage, SetProjectRelated and SetAdjuster each
 * reveal their part once the picture, the project or the raw data is there. A moved slider leads
 * through AdjustImage to the show callback, either with the finished result or with a quick one
 * that FinishAtRest replaces later. Both ways read the sliders afresh, so the last result matches
 * where they stand.
 */
#include "app/render/viewing/render_controls.h"

#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/projects/project_scene_loader.h"
#include "app/projects/save_and_load_manager.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/pages/view_overlay.h"
#include "app/ui/popups/ask.h"
#include "app/ui/widgets/spinner.h"
#include "engine/voice.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

// Then all stands in one line below the picture.
static bool IsLow() {
    constexpr float ROOM_FOR_ALL = 640;
    return IsLowPhone() && engine::Host::Current().display.Shape().size.x >= ROOM_FOR_ALL;
}

RenderControls& RenderControls::Make(Piece place) {
    const Theme& theme = Theme::Current();
    auto& made = place.Add<RenderControls>();
    made.spinner = AddSpinner(place).Tint(theme.medium).Pin(Align::Center);
    made.closeButton =
        ViewOverlay::AddTop(place, Localized("LOAD_00", "Cargando"), Localized("IMG_03", "Cerrar y volver"));
    constexpr ViewSettings<float> WIDEST{.Tablet = 210, .Mobile = 140, .Desktop = 600};
    made.title = place.Get<engine::Label>();  // the first one
    made.title->SetOverflow(engine::Overflow::Ellipsis);
    Piece(made.title->Owner()).MaxWidth(WIDEST.GetSettingByCurrentPlatform());

    const float margin = ViewOverlay::Margin();
    Piece actions = Row(place, "Actions").Gap(10);
    IsLow() ? actions.Pin(Align::BottomRight, {-margin, margin}) : actions.Pin(Align::Bottom, {0, margin});
    Piece open = TextButton(actions, Localized("IMG_04", "Abrir proyecto"), theme.Secondary(), "folder-open");
    Piece download =
        TextButton(actions, Localized("IMG_05", "Descargar"), theme.Primary(), "download-simple");
    made.openProjectButton = open.Hidden();
    made.downloadButton = download.Hidden();
    made.AddAdjustment(place);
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

// The button stays hidden when there is no id or the lookup brings no project. OpenProject can
// therefore rely on projectId, which is set just before the button appears.
void RenderControls::SetProjectRelated(const std::string& id) {
    if (id.empty()) return;
    // The answer can come after the viewer was left. The reference then tests false, where a plain
    // pointer would dangle.
    const engine::Ref<RenderControls> self = *this;
    ProjectSceneLoader::GetSceneLowJsonById(id).Then([self](const SceneRecord& project) {
        if (!self) return;
        self->projectId = project->_id;
        self->openProjectButton->Owner().SetActive(true);
    });
}

// --- Raw pictures ---

void RenderControls::AddAdjustment(engine::SceneObject& place) {
    const Theme& theme = Theme::Current();
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece view = Row(place, "Adjustment").Padding({16, 6, 8, 6}).Gap(isPhone ? 10.0f : 16.0f);
    const float margin = ViewOverlay::Margin();
    // On a low screen the sliders share the line of the actions, at its other end. Elsewhere they
    // stand above that line: with a margin of 16, for example, they begin 2 * 16 + 44 = 76 from
    // the bottom.
    IsLow() ? view.Pin(Align::BottomLeft, {margin, margin - 6})
            : view.Pin(Align::Bottom, {0, 2 * margin + 44});
    view.Box(theme.white, Theme::Floating()).Hidden();
    const auto add = [&](const char* icon, const std::string& name) {
        Symbol(view, icon, 20).Tint(theme.secondary);
        Piece slider = Track(view, 0, 1, name).Width(isPhone ? 84 : 160);
        // Moving asks for a picture that may be provisional, letting go for the finished one.
        slider.Get<engine::Slider>().onChange.Add(this, [this](float) { AdjustImage(); });
        slider.Get<engine::Slider>().onReleased.Add(this, &RenderControls::FinishImageAdjustment);
        return slider;
    };
    brightnessSlider = add("sun", Localized("IMG_06", "Brillo"));
    contrastSlider = add("circle-half", Localized("IMG_07", "Contraste"));
    Piece reset = IconButton(view, "arrow-counter-clockwise", Localized("IMG_08", "Restablecer"));
    reset.Get<engine::Button>().onClick.Add(this, &RenderControls::ResetImageAdjustment);
    imageAdjustmentView = view;
}

// Without an adjuster the sliders disappear. With one, the reset calls show before this method
// returns, so show has to be stored first and whoever passes it must be ready to receive a picture
// at once.
void RenderControls::SetAdjuster(std::shared_ptr<NativeImageAdjuster> newAdjuster, Show newShow) {
    adjuster = std::move(newAdjuster);
    show = std::move(newShow);
    imageAdjustmentView->SetActive(adjuster != nullptr);
    if (adjuster) ResetImageAdjustment();
}

float RenderControls::HeightBelow() const {
    const float margin = ViewOverlay::Margin(), bar = 44 + 2 * margin;
    // Sliders that are hidden or share the line of the actions take no room of their own.
    // Otherwise, with a margin of 16 and sliders 32 high, the result is 76 + 32 + 16 = 124.
    if (!imageAdjustmentView->IsActiveSelf() || IsLow()) return bar;
    return bar + imageAdjustmentView->Get<engine::RectTransform>()->Size().y + margin;
}

// Of a panorama, only a small picture can follow the slider; the large one takes its place as soon as it
// rests.
void RenderControls::AdjustImage() {
    constexpr int QUICKLY_MADE = 1920 * 1080;  // pixels
    if (!adjuster) return;
    const int width = adjuster->FinalImage8BITWidth(), height = adjuster->FinalImage8BITHeight();
    // 1920 x 1080 is exactly the limit and is still finished at each move. 4096 x 2048 has about
    // 8.4 million pixels and takes the way by the provisional picture.
    if (width * height <= QUICKLY_MADE) return FinishImageAdjustment();
    show(adjuster->AdjustImage(brightnessSlider->Value(), contrastSlider->Value(), width, height));
    // Each move starts the wait anew. With moves at 0, 0.1 and 0.2 seconds, the large picture is
    // made once, at about 0.45, instead of three times.
    finishing.Stop();
    finishing = StartRoutine(FinishAtRest());
}

engine::Routine RenderControls::FinishAtRest() {
    constexpr double REST = 0.25;  // seconds
    co_await engine::RealSeconds(REST);
    FinishImageAdjustment();
}

void RenderControls::FinishImageAdjustment() {
    // Letting go of a slider often comes before the wait is over. Without this stop, the same
    // large picture would be made a second time. The adjuster is not checked here, so callers must
    // have one.
    finishing.Stop();
    show(adjuster->FinishImageAdjustment(brightnessSlider->Value(), contrastSlider->Value()));
}

void RenderControls::ResetImageAdjustment() {
    // Both sliders are set before the one call that makes the picture, so its result never mixes a
    // new value with an old one.
    for (const auto& slider : {brightnessSlider, contrastSlider})
        slider->SetValue(NativeImageAdjuster::MIDDLE);
    FinishImageAdjustment();
}

// --- What can be done with it ---

// As the service has made it. Phones have no folder for downloads that people would find.
void RenderControls::DownloadImage() {
    engine::Device& device = engine::Host::Current().device;
    // A provisional picture may still be on show. In the popup, show leads back to SetImage, which
    // replaces image, so this has to come before image is read below.
    if (adjuster) FinishImageAdjustment();
    engine::PickedFile file{imageName + ".jpg", image->File()};
    // A file that came with the texture is passed on unchanged, which avoids compressing it again.
    // Just a texture without one, such as a picture made here, has to be encoded.
    if (file.content.empty()) file.content = image->EncodeJpeg();
    if (!device.IsHandheld()) {
        device.SaveFile(file);
        return engine::Voice::say(Localized("POP_18", "Imagen guardada"));
    }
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
            // Whoever leaves the viewer while the project loads stays where they are: the loaded
            // project is dropped.
            if (!self) return;
            // Closing can take these controls away, so nothing after the click uses self. The
            // scene is loaded last, when the popups have been told to go.
            self->closeButton->Click();
            UIEvents::Trigger_PopupKillAll();
            SaveAndLoadManager::Instance().LoadScene(project.record, project.file);
        })
        .Catch([](const std::string& reason) {
            // This needs nothing of the viewer, so the reason is told even to those who have left
            // it.
            Tell(Notice{.title = Localized("POP_02", "Error"), .message = reason});
        });
}

}  // namespace app
