// What leads from the project selector into the editor, or out of it.
#include "app/commands/location_installation_job_command.h"
#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/home/records/asset_load_management.h"
#include "app/home/rooms/build_measures.h"
#include "app/home/rooms/location_data_builder.h"
#include "app/net/usage_metrics.h"
#include "app/net/web_api.h"
#include "app/projects/autosave_cycle.h"
#include "app/projects/project_events.h"
#include "app/projects/save_and_load_manager.h"
#include "app/render/finished_renders.h"
#include "app/render/render_manager.h"
#include "app/selector/popup_project.h"
#include "app/selector/project_deletion.h"
#include "app/selector/projects_panel.h"
#include "app/selector/unsaved_project_card.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/loading.h"
#include "app/ui/popups/ask.h"
#include "engine/physics/physics.h"
#include "engine/ui/interface.h"
#include "engine/visit.h"

namespace app {

using engine::Vector3;

constexpr float LOADING_OPACITY = 0.8f;

// --- New projects ---

void PopupProject::GoNewProject() {
    SaveAndLoadManager::Instance().StartNewProject(changes);
    HintPopupController::Instance()->CloseHintPopup();
    UsageMetrics::CreateProject(false);
    UIEvents::Trigger_PopupKill(myType);
    UIEvents::Trigger_ShowLoading(2, LOADING_OPACITY, true);

    // What the first walls are made of.
    AssetLoadManagement::ResetMemorySlots();
    const auto loading = std::make_shared<AssetLoadManagement>();
    loading->SetAssetMaterialData({LocationDataBuilder::CreateLocationData({})});
    loading->LoadMaterialData().Then([loading] {
        UIEvents::Trigger_HideLoading();
        UIEvents::Trigger_ResetUI();
        UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::BUILD, {});  // there is nothing yet
    });
}

void PopupProject::CreateRoomTemplate(float width, float length) {
    SaveAndLoadManager::Instance().StartNewProject(changes);
    UIEvents::Trigger_ResetUI();
    UIEvents::Trigger_PopupKill(myType);
    UIEvents::Trigger_ShowLoading(2, LOADING_OPACITY, false);
    NetworkEvents::Trigger_LoadProgress(0);

    // Corners lie in the middle of the walls.
    const float x = (width + BuildMeasures::GetWidth()) / 2, z = (length + BuildMeasures::GetWidth()) / 2;
    LocationInstallationJobCommand::CreateLocationFromData({{-x, 0, z}, {x, 0, z}, {x, 0, -z}, {-x, 0, -z}});
}

// --- Stored projects ---

// The selector comes back when the file can't be read.
void PopupProject::Enter(const OpenedProject& project) {
    const Unsaved left = changes;
    UIEvents::Trigger_PopupKill(myType);
    SaveAndLoadManager::Instance().LoadScene(project.record, project.file, left);
}

// The open one stays as it is until the other one's file is there.
void PopupProject::OpenProject(const SceneRecord& project) {
    const engine::Ref<PopupProject> self = *this;
    ProjectSceneLoader::LoadFile(project)
        .Then([self](const OpenedProject& loaded) {
            if (self) self->Enter(loaded);
        })
        .Catch([self, project](const std::string& reason) {
            // Others have it, unless nobody knows.
            if (SaveAndLoadManager::IsAutosaved(*project) && engine::Visit::Current().KnowsOthers()) {
                Tell(Notice{.title = Localized("POP_02", "Error"), .message = reason}).Then([self, project] {
                    if (self) self->Forget(project->_id);
                });
                return;
            }
            Ask(Confirm{.title = Localized("POP_02", "Error"),
                        .message = reason,
                        .yes = Localized("SEL_34", "Reintentar")})
                .Then([self, project](Answer answer) {
                    if (self && answer == Answer::YES) self->OpenProject(project);
                });
        });
}

void PopupProject::OpenByCode(const std::string& code) {
    HintPopupController::Instance()->CloseHintPopup();
    const engine::Ref<PopupProject> self = *this;
    ProjectSceneLoader::LoadProjectById(code)
        .Then([self](const OpenedProject& loaded) {
            if (self) self->Enter(loaded);
        })
        .Catch([](const std::string& reason) { UIEvents::Trigger_ShowOpenCodeError(reason); });
}

// --- Deleting ---

void PopupProject::Forget(const std::string& id) {
    if (auto* list = Owner().GetBelow<ProjectsPanel>()) list->Forget(id);
    if (auto* card = Owner().GetBelow<UnsavedProjectCard>()) card->Offer();
    if (!engine::Interface::Selected()) First()->Select();  // the keyboard was on what is gone
}

void PopupProject::Delete(const Confirm& question, const std::string& name, const std::string& id,
                          std::function<engine::Promise<>()> remove) {
    const engine::Ref<PopupProject> self = *this;
    const auto deleteIt = [self, remove, name, id](Answer answer) {
        if (answer != Answer::YES) return;
        UIEvents::Trigger_ShowLoading(2, LOADING_OPACITY, true);
        Loading::Explain(Localized("LOAD_04", "Borrando") + " " + name);
        NetworkEvents::Trigger_LoadProgress(0);
        const engine::Promise<> deleted = remove();
        deleted.WhenSettled([](const engine::Promise<>&) { UIEvents::Trigger_HideLoading(); });
        deleted
            .Then([self, id] {
                if (self) self->Forget(id);
            })
            .Catch([](const std::string& reason) {
                Tell(Notice{.title = Localized("POP_02", "Error"), .message = reason});
            });
    };
    Ask(question).Then(deleteIt);
}

static Confirm AboutDeleting(const std::string& title, const std::string& name) {
    return {.title = title,
            .message = Localized("PDF_03", "¿Seguro que quieres borrar") + " " + engine::Literal(name) + "?",
            .yes = Localized("DEL_00", "Borrar"),
            .destroys = true};
}

static Confirm AboutDiscarding(const std::string& project) {
    return {.title = Localized("SEL_60", "Descartar cambios"),
            .message = Localized("SEL_61", "¿Descartar los cambios sin guardar de") + " " +
                       engine::Literal(project) + "? " +
                       Localized("SEL_62", "Lo que guardaste en la nube sigue en «Mis proyectos»."),
            .yes = Localized("SEL_51", "Descartar")};
}

void PopupProject::DeleteProject(const SceneRecord& project, const std::string& name) {
    const auto isInCloud = SaveAndLoadManager::IsAlsoInCloud(*project);
    if (isInCloud.IsPending()) {
        UIEvents::Trigger_ShowLoading(1, LOADING_OPACITY, true);
        isInCloud.WhenSettled([](auto&) { UIEvents::Trigger_HideLoading(); });
    }
    isInCloud.Then([self = engine::Ref<PopupProject>(*this), project, name](bool isMoreThere) {
        if (!self) return;
        self->Delete(isMoreThere ? AboutDiscarding(project->name)
                                 : AboutDeleting(Localized("PDF_02", "Borrar proyecto"), name),
                     name, project->_id, [project] { return DeleteStoredProject(project); });
    });
}

void PopupProject::DeleteRender(const RenderRecord& render) {
    const std::string title = render->Title();
    Delete(AboutDeleting(Localized("REND_08", "Borrar imagen"), title), title, render->_id,
           [render] { return RenderManager::DeleteRenderButton(*render); });
}

// --- Away ---

void PopupProject::DoLogout() {
    UIEvents::Trigger_ShowLoading(1, LOADING_OPACITY, true);
    WebApi::Instance()->LogoutToServer(Session::m_email, [left = changes](bool isDone) {
        UIEvents::Trigger_HideLoading();
        if (isDone) UIEvents::Trigger_PopupKillAll();
        SaveAndLoadManager::Instance().OnLogoutComplete(isDone, left);
    });
}

void PopupProject::ClosePopup() {
    engine::Physics::SetSimulating(true);
    UIEvents::Trigger_PopupKillAll();
    AutosaveCycle::Instance()->StartAutosaveCycle();
}

}  // namespace app
