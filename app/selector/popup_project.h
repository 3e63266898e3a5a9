// The start screen: an empty project, a room to scale, an own project, a demo, a team's, or one by its code;
// and the gallery of finished renders.
#pragma once

#include "app/projects/project_scene_loader.h"
#include "app/projects/project_selector.h"
#include "app/render/finished_renders.h"
#include "app/selector/selector_menu.h"
#include "app/ui/popups/ask.h"
#include "app/ui/popups/popup.h"

namespace app {

// Its arguments after title and message, as whoever opens it gives them. What becomes of unsaved changes may
// stand in the first place:
//     none                                    a new project, with a cross
//     "", "", false, true                     the same without a cross: there is no project to go back to
//     "", "", true                            the user's projects
//     "", "", false, true, true               demos
//     "", "", false, true, false, true        by code
//     "", "", false, false, false, false, true    finished renders
// The simulation and the autosave rest while it is open.
class PopupProject : public Popup {
public:
    void Build() override;
    void Populate(const Options& args) override;
    engine::Control* First() const override { return menu->Chosen(); }
    void OnStart() override {}  // its buttons come and go with its panels
    void OnAfterFrame() override;

    // --- Its panels ---
    void ShowNewProject();
    void ShowDemoProject();
    void ShowLoadProject();
    void ShowLoadTeamProjects();
    void ShowLoadRenderProject();
    void ShowLoadTeamRenderProjects();
    void ShowOpenByCode();

    // --- What they lead to ---
    void GoNewProject();                                 // an empty one
    void CreateRoomTemplate(float width, float length);  // one with a room of that size inside, in metres
    void OpenProject(const SceneRecord& project);
    void OpenByCode(const std::string& code);
    void DeleteProject(const SceneRecord& project, const std::string& name);  // these two ask first
    void DeleteRender(const RenderRecord& render);
    void DoLogout();
    void ClosePopup();

private:
    using Show = void (PopupProject::*)();

    void BuildPage();
    void AddMenuEntries();
    Piece OpenPanel(Show panel, const engine::Ref<engine::Button>& entry, const std::string& heading);
    void Enter(const OpenedProject& project);
    void Forget(const std::string& id);
    void Delete(const Confirm& question, const std::string& name, const std::string& id,
                std::function<engine::Promise<>()> remove);

    const SelectorLayout* layout = nullptr;
    Show shown = nullptr;
    engine::Ref<SelectorMenu> menu;
    engine::Ref<engine::Button> newProjectButton, demoProjectButton, loadProjectButton,
        loadTeamProjectsButton, loadRendersButton, openByCodeButton;
    engine::Ref<engine::SceneObject> place, currentPanel;
    bool canClose = true;
    Unsaved changes = Unsaved::KEPT;  // of the home behind it
};

}  // namespace app
