/*
 * Replaces one open home by another. LoadScene reads the file first, and only then clears the
 * present home through StartNewProject, sets the project record and has the builder put up the
 * scene, under a clear cover until it is shown. Signing out goes through the same clearing. These
 * steps share current, which holds the project record and the id of the device copy, so their
 * order matters.
 */
#include "app/projects/save_and_load_manager.h"

#include "app/catalogue/assets/memory_usage.h"
#include "app/commands/job_manager.h"
#include "app/core/broker_event_manager.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/edition_manager.h"
#include "app/home/world_manager.h"
#include "app/net/records/scene_low_json.h"
#include "app/projects/autosave_cycle.h"
#include "app/projects/project_events.h"
#include "app/projects/project_file.h"
#include "app/projects/project_selector.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/layers.h"
#include "app/ui/loading.h"
#include "app/ui/popups/ask.h"
#include "app/view/cameras/scene_camera_manager.h"
#include "app/view/floor_plan_canvas.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/light/skybox_controller.h"
#include "app/view/scenery.h"
#include "engine/graphics/shown_picture.h"
#include "engine/ui/build.h"

namespace app {

static constexpr float OPACITY = 0.8f;  // of the loading overlay

SaveAndLoadManager::SaveAndLoadManager() {
    JobManager::Instance()->onEdited.Add(this, &SaveAndLoadManager::DropNeedlessCopy);
    NetworkEvents::OnLoadComplete.Add(this, &SaveAndLoadManager::StopWithoutMemory);
    UIEvents::OnPopupOpen.Add(this, &SaveAndLoadManager::KeepWhenSignedOut);
    // Gives the copy an id and an owner before AutoSaveScene or DropNeedlessCopy needs them.
    BeginAutosave();
    engine::Routines::Start(WatchOverChanges(), Id());
}

// --- Opening ---

// Nobody selects or changes what they don't see yet: the picture of a large home takes a while. They can
// leave it.
static engine::Routine CoverUntilSeen(engine::Promise<> built) {
    // The canvas belongs to a local of the routine, so it goes when that local does and needs no
    // removal at the end.
    struct Cover {
        const engine::Ref<engine::SceneObject> canvas = engine::Canvas::Make("Unseen home", Layers::UNSEEN);
        Cover() { engine::build::Element(*canvas, "Cover").Stretch().Box(engine::Color::Clear()); }
        ~Cover() { engine::Scene::Destroy(canvas.Get()); }
    } cover;
    co_await built;
    co_await engine::NextFrame();  // by then the display knows of all of it
    co_await engine::Until([] { return !engine::ShownPicture::isDue(); });
}

engine::Promise<> SaveAndLoadManager::LoadScene(std::shared_ptr<SceneLowJSon> project,
                                                const engine::Bytes& file, Unsaved changes) {
    // The present project stays until it is certain that there is another.
    const auto scene = ReadProjectFile(file);
    if (!scene) {
        engine::Log::Error("Project file: " + scene.error);
        UIEvents::Trigger_HideLoading();
        TellOfDamage(*project);
        return engine::Promise<>::Rejected(scene.error);
    }
    const bool isAutosave = IsAutosaved(*project);
    UIEvents::Trigger_ShowLoading(10, OPACITY, false);
    if (!isAutosave) Loading::Explain(Localized("LOAD_02", "Abriendo") + " " + project->name);
    NetworkEvents::Trigger_LoadProgress(2);
    // Has to come before the record is set, because it closes current. It also gives the copy a
    // new id, which TakeOver needs: opening copy "a.1" while the new id is "b.2" stores the files
    // under "b.2" and then deletes "a.1".
    StartNewProject(changes);
    UIEvents::Trigger_PopupKillAll();
    if (isAutosave) {
        // The _id of a copy names its files, not a project in the cloud. TakeOver reads the
        // project from the copy's record and marks the home as changed.
        TakeOver(project->_id);
    } else {
        current._sceneLowJSon = std::move(project);
    }
    const engine::Promise<> built = sceneEntityDataBuilder.BuildSceneEntity(scene.value);
    covering = engine::Routines::Start(CoverUntilSeen(built), Id());
    // Another home may be open by the time this one stands. The pointers are compared, so the
    // event comes only if the very record set above is still current, and not for a home without
    // one.
    built.Then([this, opened = current._sceneLowJSon] {
        if (opened && opened == current._sceneLowJSon) UIEvents::Trigger_ProjectOpened(*opened);
    });
    return built;
}

void SaveAndLoadManager::TellOfDamage(const SceneLowJSon& project) {
    const auto goBack = [] { OpenProjectSelector(SelectorPage::OWN_PROJECTS); };
    const std::string title = Localized("POP_02", "Error");
    if (!IsAutosaved(project)) {
        Tell({.title = title,
              .message = Localized("PRO_00",
                                   "Este proyecto ha llegado dañado y no se puede abrir. "
                                   "Vuelve a intentarlo; los demás están bien.")})
            .Then(goBack);
        return;
    }
    // The answer comes later, so the id is captured as a string of its own: project is a reference
    // that may be gone by then.
    Ask(Confirm{
            .title = title,
            .message = Localized(
                "PRO_13",
                "La copia de este dispositivo está dañada y no se puede abrir. Lo que hayas guardado en la "
                "nube sigue en «Mis proyectos»."),
            .yes = Localized("PRO_14", "Descartar la copia"),
            .no = Localized("POP_56", "Cerrar"),
            .destroys = true})
        .Then([this, copy = std::string(project._id), goBack](Answer answer) {
            // Deleted before the selector opens, so that it isn't offered again. With any other
            // answer both files stay.
            if (answer == Answer::YES) DeleteAutoSaveScene(copy);
            goBack();
        });
}

// Loading has ended also when the memory guard puts an end to it.
void SaveAndLoadManager::StopWithoutMemory() {
    // Goes on only if a home is still being built and memory is lacking; an ordinary end of
    // loading returns here.
    if (!sceneEntityDataBuilder.IsBuilding() || MemoryUsage::Instance().IsThereAvailableMemory()) return;
    UIEvents::Trigger_HideLoading();
    sceneEntityDataBuilder.CleanEvents();
    BeginAutosave();  // the copy that it may come from is whole
    MemoryUsage::Instance().ShowMemoryUsagePopup(&OpenFirstProjectSelector, true);
}

// Writes no copy itself: with KEPT, the device keeps what was last stored. Whoever wants the
// latest changes kept calls AutoSaveScene first, as OnLogoutComplete does.
void SaveAndLoadManager::StartNewProject(Unsaved changes) {
    // Must precede BeginAutosave, which replaces the id; afterwards the former copy could no
    // longer be found through current.
    if (changes == Unsaved::GIVEN_UP) DeleteAutoSaveScene(current.copy.id);
    // A copy still waiting in StoreCopyInNextFrame is dropped too, since its id no longer matches.
    BeginAutosave();
    covering.Stop();
    sceneEntityDataBuilder.CleanEvents();
    current.Close();
    WorldManager& world = *WorldManager::Instance();
    world.CleanInventory();
    UIEvents::Trigger_ProjectClosed();
    Scenery::Instance().m_skyboxController->SetDefaultSkybox();
    Scenery::Instance().m_skyboxController->SetDefaultSkyboxTexture();
    Scenery::Instance().m_dirLightController->StartNewDay();
    BrokerEventManager::editorModeOnEvent.Raise();
    // Without a main camera just this step is left out.
    if (SceneCameraManager::mainCamera)
        SceneCameraManager::mainCamera->Get<SceneCameraManager>()->SetIdleState();
    EditionManager::Instance()->SetIdleState();
    AutosaveCycle::Instance()->StartAutosaveCycle();
    FloorPlanCanvas::Instance()->ClearPlane();
    JobManager::Instance()->ResetStacks();
}

void SaveAndLoadManager::DeleteSceneReferenceIfItsOpened(const std::string& deletedSceneID) {
    // A home without a record, or with another id, is left alone.
    if (!current._sceneLowJSon || current._sceneLowJSon->_id != deletedSceneID) return;
    current.LoseProject();
}

void SaveAndLoadManager::OnLogoutComplete(bool isDone, Unsaved changes) {
    if (!isDone) {
        // On a shared computer nobody may go away in the belief to be out.
        Tell({.title = Localized("LOG_18", "La sesión sigue abierta"),
              .message = Localized("LOG_19",
                                   "No se ha podido cerrar la sesión. Vuelve a intentarlo en un "
                                   "momento; si tu conexión funciona, el fallo es nuestro.")});
        return;
    }
    if (changes == Unsaved::KEPT) AutoSaveScene();  // people may have gone on while the answer was on its way
    StartNewProject(changes);
    // StartNewProject has just started the cycle, so it can be stopped only after that call.
    AutosaveCycle::Instance()->StopAutosaveCycle();
    const std::string label = Localized("LOG_12", "Entrar");
    UIEvents::Trigger_PopupOpen(PopupType::LOGIN, label, "", {label});
}

}  // namespace app
