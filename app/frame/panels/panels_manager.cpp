#include "app/frame/panels/panels_manager.h"

#include "app/ui/events/panel_events.h"
#include "app/ui/free_view.h"
#include "app/ui/panels/panel_status.h"
#include "engine/time/log.h"
#include "engine/time/tween.h"
#include "engine/ui/interface.h"

namespace app {

void PanelsManager::OnCreated() {
    frame = MakeFrame();
    showRectPosition = frame->AnchoredPosition();
    Place(0);
    UIEvents::OnOpenPanel.Add(this, &PanelsManager::OpenPanel);
    UIEvents::OnOpenPreviousPanel.Add(this, &PanelsManager::OpenPreviousPanel);
    UIEvents::OnOpenInternalPanel.Add(this, &PanelsManager::OpenInternalPanel);
    UIEvents::OnOpenPreviousInternalPanel.Add(this, &PanelsManager::OpenPreviousInternalPanel);
    UIEvents::OnOpenPreviousInternalPanelLevel.Add(this, &PanelsManager::OpenPreviousInternalPanelLevel);
    UIEvents::OnKillPanel.Add(this, &PanelsManager::KillPanel);
    UIEvents::OnKillAnyOpenPanel.Add(this, &PanelsManager::KillAnyOpenPanel);
    UIEvents::OnAnimOpenPanel.Add(this, &PanelsManager::AnimOpen);
    UIEvents::OnAnimClosePanel.Add(this, &PanelsManager::AnimClose);
    UIEvents::OnResetUI.Add(this, &PanelsManager::ResetUI);
}

void PanelsManager::OnFrame() {
    if (!currentPanel || !currentPanel->IsAboutNothing()) return;
    if (isOpen) {
        KillAnyOpenPanel();
    } else if (openness == 0) {
        RemovePanel();
    }
}

// --- Opening ---

void PanelsManager::OpenPanel(PanelContainer container, PanelType type, const Options& args) {
    previousOpenPanels.clear();
    if (container == myContainer) Open(type, args);
}

void PanelsManager::OpenPreviousPanel(PanelContainer container, const Options& args) {
    if (container == myContainer && previousPanelType != PanelType::NONE) Open(previousPanelType, args);
}

void PanelsManager::Open(PanelType type, const Options& args) {
    const auto make = panels.find(type);
    if (make == panels.end()) {
        return engine::Log::Warning("There is no panel of type " + std::to_string(static_cast<int>(type)));
    }
    RemovePanel();
    FitFrame(type);
    frame->Owner().SetActive(true);  // what is put together there is alive at once
    current = {type, args};
    currentPanel = make->second(engine::build::Column(frame->Owner(), "Panel").Stretch({0, 0, top, 0}));
    currentPanel->panelType = type;
    currentPanel->container = myContainer;
    if (panelStatus && panelStatus->type == type) currentPanel->savedStatus = panelStatus;
    currentPanel->Populate(args);
    // Not a field: a phone would cover the panel with its keyboard.
    if (!HasKeyboard()) engine::Interface::Select(currentPanel->Owner().GetBelow<engine::Button>());
    AnimOpen(myContainer);
}

void PanelsManager::OpenInternalPanel(PanelContainer container, PanelType type, const Options& args) {
    if (container != myContainer) return;
    if (currentPanel) previousOpenPanels.push_back(current);
    Open(type, args);
}

void PanelsManager::OpenPreviousInternalPanel(PanelContainer container, const Options& args) {
    OpenPreviousInternalPanelLevel(container, static_cast<int>(previousOpenPanels.size()) - 1, args);
}

void PanelsManager::OpenPreviousInternalPanelLevel(PanelContainer container, int level, const Options& args) {
    if (container != myContainer || level < 0 || level >= static_cast<int>(previousOpenPanels.size())) return;
    const Opened earlier = previousOpenPanels[static_cast<size_t>(level)];
    previousOpenPanels.resize(static_cast<size_t>(level));
    Open(earlier.type, args.empty() ? earlier.args : args);
}

// --- Closing ---

void PanelsManager::KillPanel(PanelType type, bool keepStatus) {
    if (!currentPanel || type != current.type) return;
    if (keepStatus) panelStatus = currentPanel->CollectData();
    RemovePanel();
}

void PanelsManager::KillAnyOpenPanel() {
    AnimClose(myContainer);
    removal.Stop();
    removal = engine::Routines::Start(RemoveOnceClosed(), Id());
}

engine::Routine PanelsManager::RemoveOnceClosed() {
    co_await engine::Until([this] { return openness == 0; });
    co_await engine::Seconds(0.3);
    RemovePanel();
    panelStatus = nullptr;
}

// The panel may be in the middle of a click, so it is gone only when the frame ends.
void PanelsManager::RemovePanel() {
    removal.Stop();
    if (!currentPanel) return;
    // Whoever returns from the inspector wants to see what was there before it.
    const bool isInspector =
        current.type == PanelType::INSPECTOR || current.type == PanelType::SCALABLEINSPECTOR;
    if (!isInspector) previousPanelType = current.type;
    currentPanel->Owner().SetActive(false);
    engine::Scene::Destroy(&currentPanel->Owner());
    currentPanel = {};
    current = {};
}

void PanelsManager::ResetUI() {
    RemovePanel();
    AnimClose(myContainer);
    slide.Stop();
    Place(0);
    previousPanelType = PanelType::NONE;
    previousOpenPanels.clear();
    panelStatus = nullptr;
}

// --- Sliding ---

void PanelsManager::AnimOpen(PanelContainer container) {
    if (container != myContainer || !currentPanel) return;
    removal.Stop();
    Slide(1);
    UIEvents::Trigger_PanelShown(myContainer, current.type);
}

void PanelsManager::AnimClose(PanelContainer container) {
    if (container != myContainer || !isOpen) return;
    if (HasKeyboard()) engine::Interface::Leave(frame->Owner());
    Slide(0);
    UIEvents::Trigger_PanelShown(myContainer, PanelType::NONE);
}

void PanelsManager::Slide(float goal) {
    if (isOpen == (goal == 1)) return;
    isOpen = !isOpen;
    if (auto* covers = frame->Get<CoversView>()) covers->SetEnabled(isOpen);
    slide.Stop();
    const float seconds = engine::Motion::isReduced ? 0.12f : 0.5f;
    slide = engine::Tween::Value<float>(Id(), openness, goal, seconds, [this](float now) { Place(now); },
                                        {.easing = engine::easing::CircularOut, .realTime = true});
}

void PanelsManager::SetOpenPosition(engine::Vector2 position) {
    showRectPosition = position;
    Place(openness);
}

void PanelsManager::SetTop(float height) {
    top = height;
    if (currentPanel) engine::build::Piece(currentPanel->Owner()).Stretch({0, 0, top, 0});
}

bool PanelsManager::HasKeyboard() const {
    const engine::Control* selected = engine::Interface::Selected();
    return selected && selected->Owner().IsBelow(frame->Owner());
}

// Out of sight it is out of reach for the keyboard too.
void PanelsManager::Place(float newOpenness) {
    openness = newOpenness;
    frame->Owner().SetActive(isOpen || openness > 0);
    const bool fades = engine::Motion::isReduced;
    frame->Owner().GetOrAdd<engine::ElementGroup>().SetOpacity(fades ? openness : 1);
    const float aside = fades ? 0 : (1 - openness) * frame->Size().x;
    frame->SetAnchoredPosition(showRectPosition + engine::Vector2{aside, 0});
    if (auto* covers = frame->Get<CoversView>()) covers->aside.x = aside;
}

}  // namespace app
