/*
 * Builds and runs one row of the render queue. Make sets the record, builds the widgets and hands
 * over the first state; after that OnFrame moves the bar and has CheckPercentage ask the service,
 * whose answers go through UpdateRenderState. That leads to SetError, to SetFinish or to more
 * progress. Both endings pass through FinishTexts, which starts a routine that completes the
 * stored record and then lets OnFrame fetch the thumbnail once the row is in sight.
 */
#include "app/render/queue/render_queue_ui_element.h"

#include <algorithm>

#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/net/server_endpoint_call.h"
#include "app/render/render_events.h"
#include "app/render/render_manager.h"
#include "app/render/render_thumbnail.h"
#include "app/render/viewing/render_viewing.h"
#include "app/ui/popups/ask.h"
#include "app/ui/widgets/cropped_picture.h"
#include "engine/io/culture.h"
#include "engine/time/clock.h"
#include "engine/ui/scroll_view.h"
#include "engine/voice.h"

namespace app {

using namespace engine::build;
using engine::Theme;

// Width divided by height, shared by the button and the cropped picture: 56 high makes 84 wide.
static constexpr float THUMBNAIL_SHAPE = 1.5f;

// --- Its parts ---

RenderQueue_UIElement& RenderQueue_UIElement::Make(engine::SceneObject& list, const RenderState& state,
                                                   const Record& record) {
    Piece row = Row(list, "Render").FillWidth().Padding({0, 14}).Edge(engine::Align::Bottom);
    auto& element = row.Add<RenderQueue_UIElement>();
    element.renderButton = record;
    element.isTaken = !record->_id.empty();  // one that was just ordered has none here yet
    // UpdateRenderState and OnFrame use progress without testing it, so it has to exist before
    // either runs. Build comes before UpdateRenderState too, as a render that has already ended
    // goes straight to the buttons and texts.
    element.progress.emplace(state);
    element.Build();
    element.UpdateRenderState(state);
    return element;
}

// Counts letters, not bytes, as a cut inside a UTF-8 letter would leave a broken one. Names of up
// to 60 letters stay whole; one of 61 keeps its first 57 and gets three dots, which makes 60
// again.
static std::string Shortened(const std::string& name) {
    constexpr int LONGEST = 60, LEFT = 57;
    int letters = 0;
    size_t cut = 0;
    for (size_t i = 0; i < name.size(); ++i) {
        // Bytes of the form 10xxxxxx continue a letter, so the two bytes of "é" count once.
        const bool beginsLetter = (name[i] & 0xC0) != 0x80;
        if (beginsLetter && letters++ == LEFT) cut = i;
    }
    return letters > LONGEST ? name.substr(0, cut) + "..." : name;
}

void RenderQueue_UIElement::Build() {
    const Theme& theme = Theme::Current();
    engine::ControlLook look = theme.Tile();
    look.box.radius = 8;
    look.fill = engine::StateColors::All(theme.light);
    constexpr ViewSettings<float> HEIGHT{.Tablet = 40, .Mobile = 56, .Desktop = 56};
    const float height = HEIGHT.GetSettingByCurrentPlatform();
    Piece picture = EmptyButton(Owner(), look).Size(height * THUMBNAIL_SHAPE, height);
    m_thumbnailButton = picture;
    m_thumbnailButton->SetName(Localized("SEL_29", "Abrir") + " " + renderButton->Title());
    m_thumbnailButton->onClick.Add(this, &RenderQueue_UIElement::OnPreviewRenderButtonClick);
    m_thumbnailButton->SetInteractable(HasJob());
    placeholder =
        Symbol(picture, IsPanorama() ? "sphere" : "image").Tint(theme.secondary).Pin(engine::Align::Center);
    m_thumbnail = Element(picture, "Picture").Stretch().Box(theme.white, {8}).Hidden();

    Piece texts = Column(Owner(), "Texts").FillWidth().Padding({12, 0, 0, 0});
    Piece title = Row(texts, "Title").FillWidth().Gap(4).Align(engine::Align::Left);
    if (IsPanorama()) Symbol(title, "sphere", 15).Tint(theme.secondary);
    Text(title, Shortened(renderButton->Title()), engine::type::Strong)
        .FillWidth()
        .Get<engine::Label>()
        .SetOverflow(engine::Overflow::Ellipsis);
    Piece bar = Column(texts, "Bar").FillWidth().Padding({0, 0, 6, 2});
    // FinishTexts climbs from Progress over Track to Bar to hide them together; another level in
    // between would make it hide the wrong part.
    Piece track = Element(bar, "Track").FillWidth().Height(5).Box(theme.mediumLight, {3});
    m_progressBar = Element(track, "Progress").Stretch().Box(theme.ink, {3});
    m_timer = Text(texts, "", engine::type::Small).FillWidth().Tint(theme.secondary);

    Piece buttons = Row(Owner(), "Buttons").Padding({0, -11, 0, 0});
    m_errorButton = AddButton(buttons, "info", Localized("REND_58", "Ver el error"),
                              &RenderQueue_UIElement::OnErrorButtonClick);
    m_notesButton = AddButton(buttons, "info", Localized("REND_60", "Ver qué falta en"),
                              &RenderQueue_UIElement::TellWhatIsMissing);
    m_downloadButton = AddButton(buttons, "download-simple", Localized("REND_57", "Ver y descargar"),
                                 &RenderQueue_UIElement::OnDownloadRenderButtonClick);
    m_deleteButton = AddButton(buttons, "x", Localized("REND_48", "Parar imagen"),
                               &RenderQueue_UIElement::OnDeleteButtonClick);
    m_deleteButton->Owner().SetActive(HasJob() && RenderManager::IsOwn(*renderButton));
}

// The button starts hidden until the state calls for it. The title is part of its name because an
// icon alone doesn't tell which row it belongs to.
engine::Ref<engine::Button> RenderQueue_UIElement::AddButton(engine::SceneObject& row, const char* icon,
                                                             const std::string& name, Action action) {
    Piece button = IconButton(row, icon, name + " " + renderButton->Title()).Hidden();
    button.Get<engine::Button>().onClick.Add(this, action);
    return button;
}

// --- How far it is ---

void RenderQueue_UIElement::CheckPercentage() {
    const engine::Ref<RenderQueue_UIElement> self = *this;
    // Keeps OnFrame from asking again while an answer is due. The answer clears it before any of
    // the returns, or the row would stop asking. The pause is counted from the answer, not from
    // the question.
    isAsking = true;
    RenderManager::GetRenderState(renderState.jobId).WhenSettled([self](const auto& answer) {
        if (!self) return;
        self->isAsking = false;
        self->waited = 0;
        if (answer.State() == engine::PromiseState::Rejected &&
            answer.Reason() == ServerEndpointCall::ResourceNotFound)
            return UIEvents::Trigger_RenderGone(self->State().jobId);
        if (self->renderState.IsFinished()) return;  // as is known meanwhile
        // Without an answer it asks again.
        if (answer.State() != engine::PromiseState::Resolved || !answer.Get()) return;
        self->isTaken = true;
        self->UpdateRenderState(*answer.Get());
        if (self->renderState.error) return self->OnErrorButtonClick();
        // Comes after UpdateRenderState, since m_timer holds the closing text only then.
        if (self->renderState.IsFinished())
            engine::Voice::say(self->renderButton->Title() + ": " + self->m_timer->Text());
    });
}

void RenderQueue_UIElement::UpdateRenderState(const RenderState& state) {
    // Compares with the old state, so it has to be worked out before renderState is overwritten.
    // Going from 40 to 45 fetches a preview; a second 45 doesn't.
    const bool hasPreview =
        state.previewReady && state.progress > 0 && state.progress != renderState.progress;
    renderState = state;
    // A failure outranks an end time: a failed render that also has one shows as an error.
    if (state.error) return SetError();
    if (state.endTime != 0) return SetFinish();
    progress->Take(state);
    if (hasPreview) FetchPreview();
}

void RenderQueue_UIElement::OnFrame() {
    constexpr float TIME_TO_GET_STATE = 6, TIME_TO_GET_STATE_IN_PROCESSED = 2;  // seconds
    // Stands before the test for the end because the flag is set only after the render has ended.
    if (needsThumbnail && IsInSight()) FetchThumbnail();
    if (renderState.IsFinished()) return;
    // Without a job there is nothing to ask about and progress stands still, but the bar and the
    // text below are still written.
    if (HasJob()) {
        waited += engine::Frame::Delta();
        const bool isNearEnd = progress->IsRenderProcessFinish();
        // Near the end it asks after 2 seconds instead of 6, so the finished picture shows up
        // sooner. A failed request has also reset waited, so the next try comes after the same
        // pause.
        if (!isAsking && waited >= (isNearEnd ? TIME_TO_GET_STATE_IN_PROCESSED : TIME_TO_GET_STATE))
            CheckPercentage();
        progress->Advance(engine::Frame::Delta());
    }
    m_progressBar->SetFill(progress->FillAmount());
    m_timer->SetText(Status());
}

std::string RenderQueue_UIElement::Status() const {
    // Waiting for a turn is told only once the service is known to have the order. Otherwise the
    // text joins the percentage with the time left, or with the kind of picture when the countdown
    // has no time to tell.
    if (isTaken && progress->IsWaiting()) return Localized("REND_62", "Esperando su turno");
    std::string status = progress->TimeText();
    if (!progress->IsCountDown()) {
        status = Localized("REND_42", "Empezando");
    } else if (status.empty()) {
        status = IsPanorama() ? Localized("REND_44", "Creando imagen realista 360°")
                              : Localized("REND_43", "Creando imagen realista");
    }
    return progress->PercentageText() + " · " + status;
}

// --- How it has ended ---

static std::string LackOfProducts() {
    return Localized("REND_59", "Faltan productos");
}

void RenderQueue_UIElement::SetError() {
    // Comes first, as it writes the text that is coloured below. A preview may still be showing;
    // taking it away brings back the placeholder, now as a broken image.
    FinishTexts(Localized("REND_41", "Error"));
    m_timer->SetWeight(700).SetColor(Theme::Current().error);
    placeholder->SetName("image-broken");
    SetThumbnail(nullptr);
    m_errorButton->Owner().SetActive(true);
}

void RenderQueue_UIElement::SetFinish() {
    const std::string date = engine::WriteDate(engine::LocalTime(renderState.endTime), "dd/MM/yyyy");
    const bool isWhole = renderState.notes.empty();
    FinishTexts(date + " | " + (isWhole ? Localized("REND_40", "Finalizada") : LackOfProducts()));
    m_notesButton->Owner().SetActive(!isWhole);
    m_downloadButton->Owner().SetActive(true);
}

void RenderQueue_UIElement::FinishTexts(const std::string& status) {
    m_progressBar->Owner().Parent()->Parent()->SetActive(false);
    m_timer->SetText(status);
    m_deleteButton->SetName(Localized("REND_52", "Eliminar") + " " + renderButton->Title());
    // The button may be hidden, as in a row of someone else's render, so the search includes
    // inactive parts. The bin replaces the cross because a click now deletes instead of stopping.
    m_deleteButton->Owner().GetBelow<engine::Icon>(engine::Inactive::Include)->SetName("trash");
    engine::Routines::Start(UpdateRenderButton(*this));
}

// Its record still has to tell how it has ended. One that was just ordered has no id here yet; storing it
// without would make a second one.
static engine::Routine Complete(RenderQueue_UIElement::Record record, RenderState state) {
    if (record->_id.empty()) {
        const auto all = co_await RenderManager::LoadRenderButtons();
        if (all.State() != engine::PromiseState::Resolved) co_return;
        // A match is copied into the shared record, which gives the row its id too. Without one
        // nothing is saved, the id stays empty and the row fetches no thumbnail.
        const auto stored = std::find(all.Get().begin(), all.Get().end(), *record);
        if (stored == all.Get().end()) co_return;
        *record = *stored;
    }
    if (RenderManager::IsOwn(*record) && record->Complete(state))
        co_await RenderManager::SaveRenderButton(*record);
}

// Goes on when nobody looks at the queue any more.
engine::Routine RenderQueue_UIElement::UpdateRenderButton(engine::Ref<RenderQueue_UIElement> self) {
    // Both are taken before the first pause: self may be gone after it, while the record still has
    // to be saved.
    const Record record = self->renderButton;
    const bool hasPicture = !self->renderState.error;
    co_await Complete(record, self->renderState);
    if (self) self->needsThumbnail = hasPicture && !record->_id.empty();
}

// --- Its picture ---

void RenderQueue_UIElement::FetchPreview() {
    const engine::Ref<RenderQueue_UIElement> self = *this;
    RenderManager::GetRenderImage(*renderButton, FileIdType::_preview)
        .Then([self](const RenderPicture& picture) {
            // A preview that arrives after the end would cover the final picture or the broken
            // image.
            if (!self || self->renderState.IsFinished()) return;
            self->preview = picture.texture;
            self->SetThumbnail(engine::Shared<engine::Sprite>::Make(picture.texture));
        });
}

// Any overlap counts, with heights growing upwards. In a window from 0 to 600 a row from -30 to 40
// is in sight, one from -80 to -10 isn't. Without a scroll view around it the row counts as
// visible.
bool RenderQueue_UIElement::IsInSight() const {
    const auto* scroll = Owner().GetAbove<engine::ScrollView>();
    if (!scroll) return true;
    const engine::Rect window = scroll->Element().OnScreen(), row = Get<engine::RectTransform>()->OnScreen();
    return row.Top() > window.Bottom() && row.Bottom() < window.Top();
}

void RenderQueue_UIElement::FetchThumbnail() {
    // Cleared before asking, or OnFrame would ask again in the next frame.
    needsThumbnail = false;
    GetRenderThumbnail(renderButton,
                       thumbnail.Ask(*this, [this](const auto& picture) { SetThumbnail(picture); }));
}

// Picture and placeholder take turns, and the button follows the picture. Previews, thumbnails and
// failures all come through here, which keeps the three in step.
void RenderQueue_UIElement::SetThumbnail(const engine::Shared<engine::Sprite>& picture) {
    m_thumbnail->SetSprite(picture ? CroppedTo(*picture, THUMBNAIL_SHAPE) : nullptr);
    m_thumbnail->Owner().SetActive(picture != nullptr);
    placeholder->Owner().SetActive(picture == nullptr);
    m_thumbnailButton->SetInteractable(picture != nullptr);
}

// --- What can be done with it ---

void RenderQueue_UIElement::OnPreviewRenderButtonClick() {
    // The rough preview is passed on only while the render runs, so that it can't stand in for the
    // finished picture.
    ShowRenderOfOpenProject(renderButton, renderState.IsFinished() ? nullptr : preview);
}

void RenderQueue_UIElement::OnDownloadRenderButtonClick() {
    ShowRenderOfOpenProject(renderButton);
}

std::string RenderQueue_UIElement::WhyItFailed() const {
    // The first match wins: a lost home explains the failure even when light or objects are
    // lacking as well.
    if (renderState.HasLostHome())
        return Localized("REND_33",
                         "Tu casa no ha llegado al servicio de imágenes. Vuelve a pedir la imagen en un "
                         "momento; si tu conexión funciona, el fallo es nuestro.");
    if (renderButton->lacksLightOrObjects)
        return Localized("REND_54",
                         "Puede deberse a una de estas razones:\n\n\n- Falta luz en el "
                         "proyecto.\n- No hay objetos en el proyecto.");
    return Localized("REND_63",
                     "El fallo es nuestro, no de tu casa. Si la imagen costaba créditos, ya los tienes de "
                     "vuelta. Vuelve a pedirla en un momento.");
}

// Runs on a click and also unasked, when CheckPercentage hears of a failure. A row made for a
// render that had already failed shows just the button.
void RenderQueue_UIElement::OnErrorButtonClick() {
    Tell(Notice{.title = Localized("REND_53", "No se ha podido crear la imagen"),
                .message = WhyItFailed(),
                .button = Localized("POP_56", "Cerrar")});
}

void RenderQueue_UIElement::TellWhatIsMissing() {
    Tell(Notice{.title = LackOfProducts(),
                .message = Localized("REND_61",
                                     "La tienda ya no tiene algunos productos de tu casa, o sus datos están "
                                     "dañados. La imagen se ha creado sin ellos."),
                .button = Localized("POP_56", "Cerrar")});
}

static Confirm AskToStop(bool isPanorama) {
    return {
        .title = isPanorama ? Localized("REND_46", "Parar la imagen realista 360°")
                            : Localized("REND_45", "Parar la imagen realista"),
        .message = Localized(
            "REND_47",
            "La imagen quedará sin terminar. Si la quieres más adelante, tendrás que empezarla de nuevo."),
        .yes = Localized("REND_48", "Parar imagen"),
        .destroys = true};
}

static Confirm AskToDelete(bool isPanorama) {
    return {.title = isPanorama ? Localized("REND_50", "Eliminar imagen realista 360°")
                                : Localized("REND_49", "Eliminar imagen realista"),
            .message = Localized("REND_51", "La imagen se eliminará para siempre."),
            .yes = Localized("REND_52", "Eliminar"),
            .destroys = true};
}

void RenderQueue_UIElement::OnDeleteButtonClick() {
    const engine::Ref<RenderQueue_UIElement> self = *this;
    // The render may end while the question is open. This copy keeps what the person was asked
    // about, so the removal can tell a stop from a deletion by comparing Unwanted with State.
    unwanted = renderState;
    Ask(renderState.IsFinished() ? AskToDelete(IsPanorama()) : AskToStop(IsPanorama()))
        .Then([self](Answer answer) {
            // Only passes the wish on; neither the row nor the job is removed here.
            if (self && answer == Answer::YES) UIEvents::Trigger_RemoveRenderFromQueue(self);
        });
}

}  // namespace app
