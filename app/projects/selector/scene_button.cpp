#include "app/projects/selector/scene_button.h"

#include <algorithm>

#include "app/core/texts/localization_helper.h"
#include "app/game_manager.h"
#include "app/net/web_api.h"
#include "app/projects/save_and_load_manager.h"
#include "app/projects/selector/popup_project.h"
#include "app/projects/thumbnail_controller.h"
#include "engine/input/input.h"
#include "engine/io/culture.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

static constexpr auto Localized = &LocalizationHelper::TextOr;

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
    Piece texts = Column(caption).FillWidth().Padding({0, 0, 8, 0});
    Piece name = Text(texts, "", engine::type::Strong).FillWidth();
    name.Get<engine::Label>().SetOverflow(engine::Overflow::Ellipsis);
    made.m_name = name;
    made.m_creationDdate = Text(texts, "", engine::type::Small).Tint(theme.secondary);
    Piece bin = IconButton(caption, "trash", "");
    bin.Get<engine::Icon>().SetColor(theme.secondary);
    made.deleteButton = bin;
    return made;
}

void SceneButton::OnCreated() {
    m_button->onClick.Add(this, &SceneButton::OpenProject);
    deleteButton->onClick.Add(this, &SceneButton::DeleteButton);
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

void SceneButton::UpdateButton() {
    const SceneLowJSon& project = *m_sceneLowJSon;
    const std::string name = NameOfProject();
    m_name->SetText(name);
    m_button->SetName(Localized("SEL_29", "Abrir") + " " + name);
    deleteButton->SetName(Localized("DEL_00", "Borrar") + " " + name);
    unsavedMark->SetActive(project._id == SaveAndLoadManager::SCENE_SAVED);

    const double created = SecondsOf(project.createTimestamp);
    const std::tm date = engine::LocalTime(static_cast<std::time_t>(created));
    m_creationDdate->SetText(created > 0 ? engine::WriteDate(date, "dd/MM/yyyy - HH:mm") : "");

    const bool isOwn = project.author == std::to_string(GameManager::m_userId);
    deleteButton->Owner().SetActive(project.type != WebApi::m_demoScene || isOwn);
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

void SceneButton::ShowThumbnail(const engine::Shared<engine::Sprite>& picture) {
    m_image->SetSprite(picture);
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

}  // namespace app
