/*
 * Fills two columns of rows: on top the orders that are still on their way, below them the renders
 * that the service knows. Build subscribes to the events first and then loads, so rows may arrive
 * by event while the answers are awaited; FindRow keeps those from being listed twice. A single
 * label stands in for missing rows, and whoever adds or removes rows also has to settle whether it
 * is seen.
 */
#include "app/render/queue/component_render_queue.h"

#include <algorithm>

#include "app/core/texts/localization_helper.h"
#include "app/home/current_project.h"
#include "app/render/orders_on_their_way.h"
#include "app/render/render_events.h"
#include "app/render/render_manager.h"
#include "app/ui/popups/ask.h"
#include "app/ui/widgets/spinner.h"

namespace app {

using namespace engine::build;
using engine::Theme;

// Lets through what the user ordered and what the project's author ordered; renders by other
// people stay out even when the project matches.
static bool IsOfThisProject(const RenderButtonJson& record) {
    const auto& project = CurrentProject::Instance();
    return record.projectId == project.GetProjectId() &&
           (RenderManager::IsOwn(record) || record.userPerformedId == project.GetProjectAuthor());
}

static std::string EmptyQueue() {
    return Localized("REND_56", "Las imágenes que crees de este proyecto aparecerán aquí.");
}

static void Clear(const engine::SceneObject& rows) {
    // Walks over a copy, because destroying a row takes it out of the very list of children.
    for (engine::SceneObject* row : std::vector(rows.Children())) engine::Scene::DestroyNow(row);
}

void ComponentRenderQueue::Build() {
    Piece(Owner()).Gap(4);
    Text(Owner(), Localized("REND_55", "En este proyecto"), engine::type::SectionTitle);
    orders = Column(Owner(), "Orders").FillWidth();
    list = Column(Owner(), "Renders").FillWidth();
    spinner = AddSpinner(Owner()).Tint(Theme::Current().mediumAlt).Hidden();
    textBackground = Text(Owner(), "").FillWidth().Tint(Theme::Current().secondary).Hidden();
    retryButton =
        TextButton(Owner(), Localized("SEL_34", "Reintentar"), Theme::Current().Secondary()).Hidden();
    retryButton->onClick.Add(this, &ComponentRenderQueue::LoadRenders);

    OrdersOnTheirWay::Instance().onChanged.Add(this, &ComponentRenderQueue::ShowOrders);
    UIEvents::OnApplyRender.Add(this, [this](const auto& state, const auto& record) {
        if (!IsOfThisProject(*record)) return;  // another one was opened while the service took the order
        // A new order goes to the top, whereas loaded rows are appended in sorted order.
        RenderQueue_UIElement::Make(*list, *state, record).Owner().SetIndex(0);
        textBackground->Owner().SetActive(false);
    });
    UIEvents::OnRenderGone.Add(this, [this](const std::string& jobId) {
        if (auto* row = FindRow(jobId)) engine::Scene::DestroyNow(&row->Owner());
        // While the spinner turns, the label stays hidden: whether the list is empty isn't known
        // until the answers are in.
        textBackground->Owner().SetActive(!spinner->IsActiveSelf() && IsEmpty());
    });
    UIEvents::OnRemoveRenderFromQueue.Add(this, [](const auto& row) { RemoveRender(*row); });
    UIEvents::OnAddRendersToQueue.Add(this, [this] {
        Clear(*list);
        LoadRenders();
    });
    ShowOrders();
    LoadRenders();
}

// Rebuilds the whole column at each change. Every row is put at index 0, so the last of the
// records ends on top.
void ComponentRenderQueue::ShowOrders() {
    Clear(*orders);
    for (const auto& record : OrdersOnTheirWay::Instance().GetRecords()) {
        if (IsOfThisProject(*record)) RenderQueue_UIElement::Make(*orders, {}, record).Owner().SetIndex(0);
    }
    textBackground->Owner().SetActive(!spinner->IsActiveSelf() && IsEmpty());
}

void ComponentRenderQueue::ShowText(const std::string& text) {
    spinner->SetActive(false);
    // The text is set even when rows hide it, so that the label has the right words once the last
    // row goes.
    textBackground->SetText(text);
    textBackground->Owner().SetActive(IsEmpty());
}

// --- What was ordered before ---

void ComponentRenderQueue::LoadRenders() {
    retryButton->Owner().SetActive(false);
    if (!CurrentProject::Instance().IsSceneSavedInBackend()) return ShowText(EmptyQueue());
    textBackground->Owner().SetActive(false);
    spinner->SetActive(true);
    // The panel can be destroyed before the answers come, so the callbacks hold a reference that
    // they test instead of a bare this.
    const engine::Ref<ComponentRenderQueue> self = *this;
    RenderManager::LoadRenderButtons()
        .Then([self](const std::vector<RenderButtonJson>& records) {
            // The states are asked for only after the records, and returning this promise keeps
            // both requests in one chain with one Catch.
            return RenderManager::GetRendersStates().Then([self, records](const States& states) {
                if (self) self->ProcessRendersQueue(states, records);
            });
        })
        .Catch([self](const std::string& reason) {
            if (!self) return;
            self->ShowText(reason);
            self->retryButton->Owner().SetActive(true);
        });
}

// Renders that haven't started count as of now and so lead the list: one that waits comes before
// one started at 900, and that before one ended at 500.
static std::time_t TimeOf(const RenderState& state) {
    if (state.endTime != 0) return state.endTime;
    return state.startTime != 0 ? state.startTime : std::time(nullptr);
}

// What is ordered meanwhile is above it.
void ComponentRenderQueue::ProcessRendersQueue(States states, const std::vector<RenderButtonJson>& records) {
    std::stable_sort(states.begin(), states.end(),
                     [](const auto& one, const auto& other) { return TimeOf(*one) > TimeOf(*other); });
    for (const auto& state : states) {
        const auto record = std::find_if(records.begin(), records.end(),
                                         [&](const auto& one) { return one.jobId == state->jobId; });
        if (record == records.end() || !IsOfThisProject(*record)) continue;
        // A row may be there already, from an order made during loading or from before a retry,
        // which doesn't clear the list.
        if (state->stopRender || state->name.empty() || FindRow(state->jobId)) continue;
        RenderQueue_UIElement::Make(*list, *state, std::make_shared<RenderButtonJson>(*record));
    }
    ShowText(EmptyQueue());
}

// Searches only the loaded and accepted renders; the rows in the orders column are not found here.
RenderQueue_UIElement* ComponentRenderQueue::FindRow(const std::string& jobId) const {
    const auto rows = list->GetAllBelow<RenderQueue_UIElement>();
    const auto found =
        std::find_if(rows.begin(), rows.end(), [&](const auto* row) { return row->State().jobId == jobId; });
    return found == rows.end() ? nullptr : *found;
}

// --- Stopping and deleting ---

void ComponentRenderQueue::RemoveRender(RenderQueue_UIElement& row) {
    // This is static and holds only a reference to the row, so the request goes on when the panel
    // closes, and its outcome is still told.
    const engine::Ref<RenderQueue_UIElement> removed = row;
    const auto setUsable = [removed](bool isUsable) {
        if (removed) removed->Owner().GetOrAdd<engine::ElementGroup>().SetInteractable(isUsable);
    };
    setUsable(false);
    RenderManager::RemoveRender(row.Unwanted())
        .Then([removed, setUsable](const auto& kept) {
            // Nothing kept means the render was deleted: the row stays disabled until OnRenderGone
            // removes it.
            if (!kept) return;
            setUsable(true);
            // The row may have learnt of the end by itself while the request ran; then it needs no
            // update.
            if (removed && !removed->State().IsFinished()) removed->UpdateRenderState(*kept);
            Tell(Notice{.title = Localized("REND_64", "La imagen ya está terminada"),
                        .message = Localized("REND_65",
                                             "Se ha terminado antes de poder pararla, así que la conservas. "
                                             "Si no la quieres, puedes eliminarla.")});
        })
        .Catch([setUsable](const std::string&) {
            setUsable(true);
            Tell(Notice{.title = Localized("POP_02", "Error"),
                        .message = Localized("IMG_01",
                                             "No se ha podido borrar la imagen. Vuelve a intentarlo en un "
                                             "momento; si tu conexión funciona, el fallo es nuestro.")});
        });
}

}  // namespace app
