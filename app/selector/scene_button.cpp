/*
 * Fills a tile of the project grid from a SceneRecord and passes on what the user does with it.
 * Build puts the parts together, SetSceneButtonJson gives the tile its record, and the texts,
 * buttons and picture are all derived from that. Opening and deleting go to the PopupProject above
 * the tile in the scene, while a new picture is uploaded from here. Autosaved copies get another
 * name, other dates and other buttons than projects in the cloud.
 */
#include "app/selector/scene_button.h"

#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/utils.h"
#include "app/home/current_project.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"
#include "app/projects/thumbnail_controller.h"
#include "app/selector/popup_project.h"
#include "app/ui/files/file_browser.h"
#include "app/ui/popups/ask.h"
#include "engine/io/culture.h"

namespace app {

using namespace engine::build;

void SceneButton::Build(engine::SceneObject& row) {
    auto& tile = Column(row, "Project").Add<SceneButton>();
    tile.AddPicture("house-line", "clock-counter-clockwise", Localized("SEL_27", "Sin guardar en la nube"));
    // Two icons make two date lines, in the order in which UpdateButton passes the texts: last
    // change, then creation.
    Piece caption = tile.AddCaption({"floppy-disk", "file-plus"});
    tile.thumbnailUpdaterButton = IconButton(caption, "image", "");
    // Comes last, because AddBin tints the icons that are on the line by then, the picture
    // button's among them.
    tile.AddBin(caption);
}

void SceneButton::OnCreated() {
    ThumbnailTile::OnCreated();
    // Needs the button that Build assigns after Add, so this must not run before Build is through.
    thumbnailUpdaterButton->onClick.Add(this, &SceneButton::OnThumbnailUpdaterButtonPressed);
}

// --- What it shows ---

void SceneButton::SetSceneButtonJson(const SceneRecord& project) {
    m_sceneLowJSon = project;
    UpdateButton();
    SetThumbnail();
}

std::string SceneButton::NameOf(const SceneLowJSon& project) {
    if (!SaveAndLoadManager::IsAutosaved(project)) return project.name;
    const std::string autosaved = Localized("SEL_28", CurrentProject::SCENE_SAVED);
    // A copy that is merely called SCENE_SAVED shows the label alone. One called "Casa" shows the
    // label, a colon and "Casa".
    const bool hasName = project.name != CurrentProject::SCENE_SAVED;
    return hasName ? autosaved + ": " + project.name : autosaved;
}

static std::time_t Seconds(const engine::OptionalText& timestamp) {
    // What is missing or can't be read becomes 0, which DateOf turns into an empty text.
    return static_cast<std::time_t>(engine::ReadNumber(timestamp, engine::INVARIANT).value_or(0));
}

// The copies on this device are numbered by their time.
std::time_t SceneButton::SecondsOf(const SceneLowJSon& project) {
    return Seconds(SaveAndLoadManager::IsAutosaved(project) ? project.version : project.createTimestamp);
}

std::string SceneButton::DateOf(const SceneLowJSon& project) {
    const bool isCopy = SaveAndLoadManager::IsAutosaved(project);
    return ThumbnailTile::DateOf(Seconds(isCopy ? project.version : project.updateTimestamp));
}

void SceneButton::UpdateButton() {
    const SceneLowJSon& project = *m_sceneLowJSon;
    const std::string name = NameOf(project);
    const bool isAutosaved = SaveAndLoadManager::IsAutosaved(project);
    // For a copy both times would come from its version, so the second text stays empty and
    // Describe hides its line.
    Describe(name, {DateOf(project), isAutosaved ? "" : ThumbnailTile::DateOf(SecondsOf(project))});
    thumbnailUpdaterButton->SetName(Localized("SEL_40", "Cambiar la imagen de") + " " + name);
    mark->SetActive(isAutosaved);

    const bool isOwn = project.author == std::to_string(Session::m_userId);
    const bool isDemo = project.type == WebApi::m_demoScene;
    // A copy can be deleted whoever its author is.
    deleteButton->Owner().SetActive(isOwn || isAutosaved);
    // The upload goes to the existing thumbnailId, so without one there is nothing to replace.
    thumbnailUpdaterButton->Owner().SetActive(isDemo && isOwn && !project.thumbnailId.empty());
}

void SceneButton::SetThumbnail() {
    // Asked for even if the project has no picture: it brings back the icon, so a reused tile
    // doesn't keep the picture of the project before.
    const ThumbnailReady onReady = AwaitThumbnail();
    const SceneLowJSon& project = *m_sceneLowJSon;
    // The picture of a demo is replaced without saving it anew.
    const std::string version = project.type == WebApi::m_demoScene ? "" : project.version;
    if (!project.thumbnailId.empty())
        ThumbnailController::GetThumbnail(project.thumbnailId, version, onReady);
}

// --- What it does ---

void SceneButton::Open() {
    Owner().GetAbove<PopupProject>()->OpenProject(m_sceneLowJSon);
}

void SceneButton::Delete() {
    Owner().GetAbove<PopupProject>()->DeleteProject(m_sceneLowJSon, NameOf(*m_sceneLowJSon));
}

void SceneButton::OnThumbnailUpdaterButtonPressed() {
    // The answer may come when the tile is gone or shows another project, so the tile is held
    // weakly and the record by itself.
    const engine::Ref<SceneButton> self = *this;
    const SceneRecord project = m_sceneLowJSon;
    const auto show = [self, project](const std::string& id) {
        if (id.empty()) {
            Tell(Notice{.title = Localized("POP_02", "Error"),
                        .message = Localized("SEL_41",
                                             "No se ha podido cambiar la imagen. Vuelve a intentarlo en un "
                                             "momento; si tu conexión funciona, el fallo es nuestro.")});
            return;
        }
        // The record is shared with the grid's list, so the new id is still there when the tile is
        // filled again.
        project->thumbnailId = id;
        if (self && self->m_sceneLowJSon == project) self->SetThumbnail();
    };
    FileBrowserFactory::Instance().GetMediaFromFileBrowser(
        [project, show](const engine::Shared<engine::Texture>& image) {
            // Without an image nothing is uploaded and no message appears.
            if (!image) return;
            ThumbnailController::UploadChangesThumbnailResource(Utils::GetTextureBytes(image, false),
                                                                project->thumbnailId, show);
        });
}

}  // namespace app
