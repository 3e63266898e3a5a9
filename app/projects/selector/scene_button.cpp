#include "app/projects/selector/scene_button.h"

#include <algorithm>

#include "app/core/texts/localization_helper.h"
#include "app/core/utils.h"
#include "app/game_manager.h"
#include "app/net/files/file_browser.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"
#include "app/projects/selector/popup_project.h"
#include "app/projects/thumbnail_controller.h"
#include "app/ui/popups/ask.h"
#include "engine/input/input.h"
#include "engine/io/culture.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

static constexpr auto Localized = &LocalizationHelper::TextOr;

constexpr float BIN_MARGIN = 11;  // around its icon, which ends where the picture does

// --- Its parts ---

SceneButton& SceneButton::Build(engine::SceneObject& row) {
    const Theme& theme = Theme::Current();
    Piece tile = Column(row, "Project");
    auto& made = tile.Add<SceneButton>();

    engine::ControlLook look = theme.Tile();
    look.fill = engine::StateColors::All(theme.light);
    look.outline = {{theme.line, theme.active, theme.active, theme.active, theme.line}};
    Piece button = EmptyButton(tile, look).Fill();
    made.m_button = button;
    made.placeholder = Symbol(button, "house-line", 40).Tint(theme.mediumAlt).Pin(Align::Center);
    made.m_image = Element(button, "Picture").Stretch(1).Box(theme.white, {9});
    Piece mark = Row(button, "Mark").Pin(Align::TopLeft, {8, -8}).Height(22).Padding({8, 0}).Gap(4);
    mark.Box(theme.white.WithAlpha(0.94f), {6});
    Symbol(mark, "clock-counter-clockwise", 15);
    Text(mark, Localized("SEL_27", "Sin guardar en la nube"), {12, 16, 700});
    made.unsavedMark = mark;

    Piece caption = Row(tile, "Caption").FillWidth().Height(CAPTION_HEIGHT).Gap(4).Align(Align::TopLeft);
    caption.Padding({0, -BIN_MARGIN, 0, 0});
    Piece texts = Column(caption).FillWidth().Padding({0, 0, 8, 0});
    Piece name = Text(texts, "", engine::type::Strong).FillWidth();
    name.Get<engine::Label>().SetOverflow(engine::Overflow::Ellipsis);
    made.m_name = name;
    made.m_creationDdate = Text(texts, "", engine::type::Small).Tint(theme.secondary);
    made.thumbnailUpdaterButton = IconButton(caption, "image", "");
    made.deleteButton = IconButton(caption, "trash", "");
    for (auto* icon : caption.Rect().Owner().GetAllBelow<engine::Icon>(engine::Inactive::Include))
        icon->SetColor(theme.secondary);
    return made;
}

void SceneButton::OnCreated() {
    m_button->onClick.Add(this, &SceneButton::OpenProject);
    deleteButton->onClick.Add(this, &SceneButton::DeleteButton);
    thumbnailUpdaterButton->onClick.Add(this, &SceneButton::OnThumbnailUpdaterButtonPressed);
}

// --- What it shows ---

void SceneButton::SetSceneButtonJson(const SceneRecord& project) {
    m_sceneLowJSon = project;
    UpdateButton();
    SetThumbnail();
}

std::string SceneButton::NameOfProject() const {
    const bool isAutosaved = m_sceneLowJSon->name == SaveAndLoadManager::SCENE_SAVED;
    return isAutosaved ? Localized("SEL_28", SaveAndLoadManager::SCENE_SAVED) : m_sceneLowJSon->name;
}

double SceneButton::SecondsOf(const std::string& timestamp) {
    return engine::ReadNumber(timestamp, engine::INVARIANT).value_or(0);
}

// The copy on this device has its time written out.
static std::string DateOf(const SceneLowJSon& project) {
    if (project._id == SaveAndLoadManager::SCENE_SAVED) return project.createTimestamp;
    const double seconds = SceneButton::SecondsOf(project.createTimestamp);
    if (seconds <= 0) return "";
    return engine::WriteDate(engine::LocalTime(static_cast<std::time_t>(seconds)), "dd/MM/yyyy - HH:mm");
}

void SceneButton::UpdateButton() {
    const SceneLowJSon& project = *m_sceneLowJSon;
    const std::string name = NameOfProject();
    m_name->SetText(name);
    m_button->SetName(Localized("SEL_29", "Abrir") + " " + name);
    deleteButton->SetName(Localized("DEL_00", "Borrar") + " " + name);
    thumbnailUpdaterButton->SetName(Localized("SEL_40", "Cambiar la imagen de") + " " + name);
    unsavedMark->SetActive(project._id == SaveAndLoadManager::SCENE_SAVED);

    m_creationDdate->SetText(DateOf(project));

    const bool isOwn = project.author == std::to_string(GameManager::m_userId);
    const bool isDemo = project.type == WebApi::m_demoScene;
    deleteButton->Owner().SetActive(!isDemo || isOwn);
    thumbnailUpdaterButton->Owner().SetActive(isDemo && isOwn && !project.thumbnailId.empty());
}

void SceneButton::SetThumbnail() {
    ShowThumbnail(nullptr);
    const std::string id = m_sceneLowJSon->thumbnailId;
    if (id.empty()) return;
    const engine::Ref<SceneButton> self = *this;
    WebApi::Instance()->GetTextureById(
        id, [self, id](engine::Shared<engine::Texture> texture, const std::string&) {
            if (!texture) return;
            const auto picture = ThumbnailController::LoadThumbnailFromTexture(id, texture);
            if (self && self->m_sceneLowJSon->thumbnailId == id) self->ShowThumbnail(picture);
        });
}

// The middle of a picture of another shape: those of demos are wider.
static engine::Shared<engine::Sprite> Cropped(const engine::Sprite& picture) {
    constexpr float SHAPE = SceneButton::PICTURE.x / SceneButton::PICTURE.y;
    const engine::Rect& all = picture.area;
    const engine::Vector2 size{std::min(all.width, all.height * SHAPE),
                               std::min(all.height, all.width / SHAPE)};
    const engine::Vector2 corner = all.Center() - size / 2;
    return engine::Shared<engine::Sprite>::Make(picture.texture,
                                                engine::Rect{corner.x, corner.y, size.x, size.y});
}

void SceneButton::ShowThumbnail(const engine::Shared<engine::Sprite>& picture) {
    m_image->SetSprite(picture ? Cropped(*picture) : nullptr);
    m_image->Owner().SetActive(picture != nullptr);
    placeholder->SetActive(picture == nullptr);
}

// --- What it does ---

static bool WasDragged() {
    const auto touches = engine::Input::Touches();
    return std::any_of(touches.begin(), touches.end(), [](const engine::Touch& touch) {
        return touch.IsOver() && (touch.position - touch.beganAt).Length() >= SceneButton::TAP_DISTANCE;
    });
}

void SceneButton::OpenProject() {
    if (!WasDragged()) Owner().GetAbove<PopupProject>()->OpenProject(m_sceneLowJSon);
}

void SceneButton::DeleteButton() {
    Owner().GetAbove<PopupProject>()->DeleteProject(m_sceneLowJSon, NameOfProject());
}

void SceneButton::OnThumbnailUpdaterButtonPressed() {
    const engine::Ref<SceneButton> self = *this;
    const SceneRecord project = m_sceneLowJSon;
    const auto show = [self, project](const std::string& id) {
        if (id.empty()) {
            Tell(Notice{.title = Localized("POP_02", "Error"),
                        .message = Localized("SEL_41",
                                             "No se ha podido cambiar la imagen. Comprueba la conexión "
                                             "y vuelve a intentarlo.")});
            return;
        }
        project->thumbnailId = id;
        if (self && self->m_sceneLowJSon == project) self->SetThumbnail();
    };
    FileBrowserFactory::Instance().GetMediaFromFileBrowser(
        [project, show](const engine::Shared<engine::Texture>& image) {
            if (!image) return;
            ThumbnailController::UploadChangesThumbnailResource(Utils::GetTextureBytes(image, false),
                                                                project->thumbnailId, show);
        });
}

}  // namespace app
