#include "app/ui/loading.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/core/keys.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/network_events.h"
#include "app/ui/events/popup_events.h"
#include "engine/object/scene.h"
#include "engine/voice.h"

namespace app {

using namespace engine::build;

constexpr double UNNOTICED = 0.25;  // seconds that nobody minds waiting
constexpr double PATIENCE = 8;      // seconds without progress until people wonder

void Loading::OnCreated() {
    // The overlay shows before the edition's own style has arrived.
    const auto style = ConfigurationInstaller::Instance().GetDefaultApplicationStyle();
    const engine::Color color = style->zelmoraColor;
    Piece all = Element(Owner(), "Cover").Stretch().InColumn().Align(engine::Align::Center);
    all.Box(style->lightColor).Hidden();
    all.Add<engine::ElementGroup>().SetModal(true);
    cover = all;
    isCovering = false;

    // Nobody sees it, but it is what assistive technology calls the overlay.
    purpose = Text(all, "").OutsideGroup().Tint(engine::Color::Clear());
    Piece content = Column(all, "Content").Width(320).Gap(14).Align(engine::Align::Top);
    progressPercent = Text(content, "0%", engine::type::Percent).Tint(color);
    Piece track = Element(content, "Track")
                      .FillWidth()
                      .Height(6)
                      .Box(color.WithAlpha(ApplicationStyle::COLOR_LOW_TRANSPARENCY), {3});
    progress = Element(track, "Progress").Stretch().Box(color, {3});
    progress->SetFill(0);
    // On a ground of its own, since something may shine through the cover.
    Piece news = Column(content).OutsideGroup().Width(320).Padding(8).Pin(engine::Align::Bottom, {0, -70});
    news.Box(style->lightColor, {10}).Hidden();
    late = Text(news, "").FillWidth().Align(engine::Align::Top).Tint(color);
    late->SetAnnounced(true);

    UIEvents::OnShowLoading.Add(this, &Loading::OnShowLoading);
    UIEvents::OnHideLoading.Add(this, &Loading::OnHideLoading);
    UIEvents::OnConnectionPopupOpened.Add(this, &Loading::OnConnectionPopupOpened);
    UIEvents::OnConnectionPopupClosed.Add(this, &Loading::OnConnectionPopupClosed);
    UIEvents::OnPopupOpen.Add(this, [this](PopupType type, auto&&...) {
        if (type == PopupType::LOGIN) isAlertShowing = false;  // which was answered by signing in
    });
    NetworkEvents::OnLoadAddTask.Add(this, &Loading::OnLoadAddTask);
    NetworkEvents::OnLoadUpdateTasks.Add(this, &Loading::OnLoadUpdateTasks);
    NetworkEvents::OnLoadProgress.Add(this, &Loading::OnLoadProgress);
}

// Whoever presses a phone's "back" means what is covered, and not the page.
void Loading::OnFrame() {
    if (isCovering) keys::LEAVE.Take();
}

// --- Showing and hiding ---

void Loading::OnShowLoading(int tasks, float opacity, bool lockMe) {
    purpose->SetText(Localized("LOAD_00", "Cargando"));
    auto& background = *cover->Get<engine::Image>();
    background.SetColor(background.GetColor().WithAlpha(opacity));
    isLocked = lockMe;
    totalTasks = tasks;
    currentTask = 1;
    share = 0;
    stepsAside = isAlertShowing;
    const bool isOneRequest = tasks <= 1 && opacity < 1 && !isCovering;
    appearing.Stop();
    appearing = StartRoutine(Appear(isOneRequest ? UNNOTICED : 0));
    Cover(!stepsAside);
}

// Nothing can be used from the beginning, but a picture that comes and goes at once would only flicker.
engine::Routine Loading::Appear(double patience) {
    auto& look = *cover->Get<engine::ElementGroup>();
    look.SetOpacity(patience > 0 ? 0 : 1);
    if (patience > 0) co_await engine::RealSeconds(patience);
    look.SetOpacity(1);
    co_await engine::NextFrame();  // until somebody has explained it
    if (cover->IsActive()) engine::Voice::say(purpose->Text());
}

void Loading::Explain(const std::string& purpose) {
    if (auto* overlay = engine::Scene::Find<Loading>()) overlay->purpose->SetText(purpose);
}

// From the beginning whenever something has moved.
engine::Routine Loading::Reassure() {
    reassuring.Stop();
    auto& news = *late->Owner().Parent();
    news.SetActive(false);
    co_await engine::RealSeconds(PATIENCE);
    late->SetText(
        Localized("LOAD_01", "Tarda más de lo normal. Seguimos en ello; si algo falla, te lo diremos aquí."));
    news.SetActive(true);
}

void Loading::OnHideLoading() {
    appearing.Stop();
    stepsAside = false;
    Cover(false);
}

void Loading::OnConnectionPopupOpened() {
    isAlertShowing = true;
    stepsAside = isCovering;
    Cover(false);
}

void Loading::OnConnectionPopupClosed() {
    isAlertShowing = false;
    if (std::exchange(stepsAside, false)) Cover(true);
}

void Loading::Cover(bool covers) {
    if (covers) reassuring = StartRoutine(Reassure());
    cover->SetActive(covers);
    isCovering = covers;
}

// --- Counting ---

void Loading::OnLoadAddTask() {
    if (!isLocked && (isCovering || stepsAside)) ++totalTasks;
}

void Loading::OnLoadUpdateTasks() {
    if (++currentTask >= totalTasks) NetworkEvents::Trigger_LoadComplete();
}

void Loading::OnLoadProgress(float partial) {
    if (!isCovering) return;
    const float done = static_cast<float>(currentTask - 1) + partial;
    ShowPercent(totalTasks > 0 ? done / static_cast<float>(totalTasks) : 1);
    if (currentTask >= totalTasks) NetworkEvents::Trigger_LoadComplete();
}

// Where others may add tasks, nobody knows how many are still to come: it neither goes back nor says that all
// is done.
void Loading::ShowPercent(float percent) {
    share = std::max(share, std::min(percent, isLocked ? 1 : 0.99f));
    const std::string text = fmt::format("{}%", std::lround(share * 100));
    if (text == progressPercent->Text()) return;
    progressPercent->SetText(text);
    reassuring = StartRoutine(Reassure());
    progress->SetFill(share);  // at once: while much is being built, a movement would stay behind
}

}  // namespace app
