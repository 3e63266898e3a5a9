// A place at the window's edge where one panel at a time slides in. UIEvents says which.
#pragma once

#include <map>
#include <vector>

#include "app/ui/panels/panel.h"
#include "engine/time/routine.h"

namespace app {

class PanelsManager : public engine::Component {
public:
    // Which class is made for a type.
    template <class T>
    void SetPanel(PanelType type) {
        panels[type] = [](engine::SceneObject& place) -> Panel& { return place.Add<T>(); };
    }

    void OnCreated() override;
    void OnFrame() override;

protected:
    explicit PanelsManager(PanelContainer container) : myContainer(container) {}

    // What slides, where it stands while it is open.
    virtual engine::build::Piece MakeFrame() = 0;
    virtual void FitFrame(PanelType) {}  // to the panel that will be in it
    virtual void ResetUI();
    void KillAnyOpenPanel();
    void SetOpenPosition(engine::Vector2 position);  // of the frame
    void SetTop(float height);                       // below which its content begins

    const PanelContainer myContainer;
    std::shared_ptr<PanelStatus> panelStatus;  // is given to the next panel of its type
    engine::Ref<Panel> currentPanel;
    engine::Ref<engine::RectTransform> frame;

private:
    struct Opened {
        PanelType type = PanelType::NONE;
        Options args;
    };

    void OpenPanel(PanelContainer container, PanelType type, const Options& args);
    void OpenPreviousPanel(PanelContainer container, const Options& args);
    void Open(PanelType type, const Options& args);
    // A panel opened from inside another, with a way back.
    void OpenInternalPanel(PanelContainer container, PanelType type, const Options& args);
    void OpenPreviousInternalPanel(PanelContainer container, const Options& args);
    void OpenPreviousInternalPanelLevel(PanelContainer container, int level, const Options& args);

    void KillPanel(PanelType type, bool keepStatus);
    engine::Routine RemoveOnceClosed();
    void RemovePanel();

    void AnimOpen(PanelContainer container);
    void AnimClose(PanelContainer container);
    void Slide(float goal);
    bool HasKeyboard() const;
    void Place(float newOpenness);

    std::map<PanelType, Panel& (*)(engine::SceneObject&)> panels;
    Opened current;
    PanelType previousPanelType = PanelType::NONE;
    std::vector<Opened> previousOpenPanels;  // the way back, the latest last

    bool isOpen = false;  // or on the way there
    float top = 0;
    float openness = 0;  // the share of the frame that has slid in
    engine::Vector2 showRectPosition;
    engine::RoutineHandle slide, removal;
};

}  // namespace app
