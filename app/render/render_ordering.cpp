// How a picture is ordered, from its name to the moment at which the service works on it.
#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/trimmed.h"
#include "app/core/utils.h"
#include "app/home/current_project.h"
#include "app/home/objects/object_entity.h"
#include "app/home/records/object_data.h"
#include "app/home/world_manager.h"
#include "app/net/server_endpoint_call.h"
#include "app/projects/project_events.h"
#include "app/projects/save_and_load_manager.h"
#include "app/render/orders_on_their_way.h"
#include "app/render/queue/render_queue_ui_element.h"
#include "app/render/render_events.h"
#include "app/render/render_manager.h"
#include "app/render/scene_data_builder.h"
#include "app/render/unsent_orders.h"
#include "app/ui/hint_popup_controller.h"
#include "app/ui/popups/ask.h"
#include "app/view/light/directional_light_controller.h"
#include "app/view/scenery.h"
#include "engine/io/record_description.h"
#include "engine/time/log.h"
#include "engine/voice.h"

namespace app {

using engine::Promise;

static bool Failed(const auto& promise) {
    return promise.State() == engine::PromiseState::Rejected;
}

static void TellFailure(const std::string& message) {
    Tell(Notice{.title = Localized("REND_30", "No se ha podido crear la imagen"), .message = message});
}

static void TellNoScene(const std::string& problem) {
    engine::Log::Error("Render: " + problem);
    TellFailure(
        Localized("REND_32", "No hemos podido preparar tu casa para la imagen. El fallo es nuestro."));
}

// --- Under which name ---

static std::string UsualName(RenderImageType type) {
    return type == RenderImageType::image360 ? Localized("REND_28", "Imagen 360°")
                                             : Localized("REND_27", "Imagen realista");
}

// Files of the service are called like that, and briefly. Of other scripts than ours nothing is left over.
static std::string InPlainLetters(std::string name) {
    constexpr size_t LONGEST = 100;
    Utils::ValidateFileNameChars(name);
    // The limit counts bytes, and a cut may fall inside a UTF-8 character. With 120 bytes and a
    // two-byte letter at 99 and 100, end starts at 100, finds a continuation byte there and steps
    // back to 99, so the letter is dropped whole. A name within the limit has end equal to its
    // size and skips the loop.
    size_t end = std::min(name.size(), LONGEST);
    while (end < name.size() && (name[end] & 0xC0) == 0x80) --end;  // some blanks take several bytes
    return Trimmed(name.substr(0, end));                            // of the blanks between emojis, say
}

static std::string Explanation() {
    return Localized("REND_22",
                     "Una vez terminada, podrás descargar tu imagen. Siempre la tendrás en este proyecto y, "
                     "en la página inicial, en «Mis imágenes».");
}

static engine::Routine OrderSaved(RenderOrder order, Promise<> ordered) {
    const bool isPanorama = order.imageType == RenderImageType::image360;
    const auto name =
        (co_await Ask(TextQuestion{
             .title = isPanorama ? Localized("REND_21", "Pon un nombre a tu imagen realista 360°")
                                 : Localized("REND_20", "Pon un nombre a tu imagen realista"),
             .message = Explanation(),
             .placeholder = Localized("REND_23", "Nombre")}))
            .Get();
    // Without an answer the promise stays pending, and nothing has been sent yet.
    if (!name) co_return;
    order.name = *name;
    RenderManager::MakeRender(order);
    // MakeRender only starts the order, so this tells that it is under way, not that the service
    // has accepted it.
    ordered.Resolve();
}

static engine::Routine SaveAndOrder(RenderOrder order, Promise<> ordered) {
    const bool isPanorama = order.imageType == RenderImageType::image360;
    const auto names =
        (co_await Ask(TwoTextsQuestion{
             .title = Localized("REND_24", "Vamos a guardar el proyecto antes"),
             .message = Explanation(),
             .placeholder = Localized("REND_25", "Nombre del proyecto"),
             .secondPlaceholder = isPanorama ? Localized("REND_29", "Nombre de la imagen realista 360°")
                                             : Localized("REND_26", "Nombre de la imagen realista")}))
            .Get();
    if (!names) co_return;
    engine::Object listener;  // for as long as the project is being saved
    Promise<> saved;
    // The listeners are in place before the save starts, so that an early event isn't missed. They
    // belong to listener, which lives in this routine's frame until it ends.
    UIEvents::OnSceneSaved.Add(&listener, [saved] { saved.Resolve(); });
    UIEvents::OnSceneErrorSaved.Add(&listener, [saved] { saved.Reject(""); });  // as people know by then
    UIEvents::OnProjectClosed.Add(&listener, [saved] {
        saved.Reject(Localized(
            "REND_35", "Tu casa se ha cerrado antes de guardarse. Ábrela y vuelve a pedir la imagen."));
    });
    SaveAndLoadManager::Instance().TrySaveSceneNoPopup(names->first, true);
    co_await saved;
    if (Failed(saved)) {
        // The reason is empty after OnSceneErrorSaved, which keeps this notice back; a closed
        // project brings its own text.
        if (!saved.Reason().empty()) TellFailure(saved.Reason());
        co_return;
    }
    order.name = names->second;
    RenderManager::MakeRender(order);
    ordered.Resolve();
}

static bool IsLit(const ObjectEntity* object) {
    const auto lamp = object->GetLightData();
    return lamp && lamp->turnStatus;
}

// Outside the night a home with objects is never said to lack anything; at night one lamp that is
// on will do. Three lamps, all off, give false by day and true at night. Without objects the
// answer is true at any hour.
static bool LacksLightOrObjects() {
    const auto objects = engine::Scene::FindAll<ObjectEntity>();
    if (objects.empty()) return true;
    const bool isNight = Scenery::Instance().m_dirLightController->GetLightMode() == LightMode::night;
    return isNight && std::none_of(objects.begin(), objects.end(), IsLit);
}

// False when there is no picture of this home, as people know by then.
static bool TakeScene(RenderOrder& order) {
    try {
        order.scene = SceneDataBuilder::GenerateSceneData(order);
        order.lacksLightOrObjects = LacksLightOrObjects();
        return true;
    } catch (const std::exception& error) {
        // Errors of the builder arrive as exceptions and end here, since the callers only look at
        // the bool.
        TellNoScene(error.what());
        return false;
    }
}

// People would pay for the bare ground.
static bool IsThereAnything() {
    const auto& home = *WorldManager::Instance()->hierarchyIterator;
    return !home.GetWalls().IsEmpty() || !home.GetAllFloorAssetsWithoutLocation().IsEmpty();
}

Promise<> RenderManager::MakeRenderProcess(RenderOrder order) {
    if (!IsThereAnything()) {
        HintPopupController::Instance()->SetHintPopupLocationTextForALimitedTime("HINT_38", 4);
        // A promise that nobody settles: the hint tells people enough, and the caller mustn't take
        // this for an order.
        return {};
    }
    // The home is captured before any question is asked, so changes made while people think of a
    // name don't get into the picture. MakeRender finds the scene in the order and doesn't take it
    // again.
    if (!TakeScene(order)) return {};
    if (OrdersOnTheirWay::Instance().Include(order)) return Promise<>::Resolved();
    Promise<> ordered;
    engine::Routines::Start(CurrentProject::Instance().IsSceneSavedInBackend()
                                ? OrderSaved(order, ordered)
                                : SaveAndOrder(order, ordered));
    return ordered;
}

// --- The order itself ---

static void TellRefusal() {
    TellFailure(Localized("REND_31",
                          "El servicio de imágenes no ha aceptado tu imagen. Vuelve a intentarlo en un "
                          "momento; si tu conexión funciona, el fallo es nuestro."));
}

static void TellLostHome() {
    TellFailure(Localized("REND_33",
                          "Tu casa no ha llegado al servicio de imágenes. Vuelve a pedir la imagen en un "
                          "momento; si tu conexión funciona, el fallo es nuestro."));
}

static void TellNoJob(const RenderErrorData& error) {
    // Reasons are told apart by their text. NoRoom and NoCredits have notices of their own;
    // whatever else comes, such as a job whose render can't be read, ends as a refusal.
    if (error._errorMessage == ServerEndpointCall::NoRoom)
        return TellFailure(Localized("REND_34",
                                     "No hay sitio para más imágenes. Borra alguna de las que tienes o "
                                     "espera a que terminen las que has pedido, y vuelve a intentarlo."));
    if (error._errorMessage != ServerEndpointCall::NoCredits) return TellRefusal();
    AlertPopupLocalization texts("No te quedan créditos suficientes",
                                 "Esta imagen cuesta más créditos de los que te quedan. Elige un tamaño más "
                                 "pequeño o vuelve a intentarlo cuando tengas más créditos.",
                                 "Aceptar");
    texts.Localize("POP_502", "POP_512", "POP_522");
    Tell(Notice{texts.LocalizedTitle, texts.LocalizedMessage, texts.LocalizedBtnDescription});
}

// What the service has taken.
struct Taken {
    engine::Bytes scene;
    RenderJobOutputData job;
    std::shared_ptr<RenderState> state;  // null: nothing, as people know by then
};

// Runs step until its outcome counts. A success is passed on, and so is a failure under an
// unchanged sign-in with the owner here. Otherwise the failure is put down to the sign-in: the
// loop waits for the owner and runs step anew. errand is a reference and has to outlive the loop.
template <class Step, class Answer>
static engine::Routine Repeat(const Errand& errand, Step step, Answer done) {
    for (;;) {
        // A copy from before the request. Token A now and B when the answer fails means another
        // try; A both times, with the owner here, means a real failure.
        const std::string signIn = Session::m_token;
        const Answer answer = step();
        co_await answer;
        const bool isSignedIn = errand.IsOwnerHere() && Session::m_token == signIn;
        if (!Failed(answer) || isSignedIn) co_return answer.PassTo(done);
        co_await engine::Until([&errand] { return errand.IsOwnerHere(); });
    }
}

// What fails because the sign-in has expired is done after the next one: nobody has to order a picture twice.
template <class Step>
static auto Insist(const Errand& errand, Step step) {
    // decltype only asks for the type and doesn't call step. Copies of a promise share their
    // state, so the caller sees what Repeat settles.
    const decltype(step()) done;
    engine::Routines::Start(Repeat(errand, std::move(step), done));
    return done;
}

// The parameters are references into the frame of Order, which therefore has to await this. The
// scene is packed before the job is created, so a failed packing leaves no job behind.
static engine::Routine HandOver(const RenderOrder& order, const Errand& errand, Taken& taken) {
    const auto scene = co_await SceneDataBuilder::PackSceneData(order);
    if (Failed(scene)) co_return TellNoScene(scene.Reason());
    const auto job =
        co_await Insist(errand, [&order] { return RenderController::Instance().CreateRenderJob(order); });
    if (Failed(job)) co_return TellNoJob({job.Reason()});
    // Filled in one go after both steps went well: after an earlier failure state is still null,
    // which is what Order checks.
    taken = {scene.Get(), job.Get(), RenderController::StateOf(job.Get())};
    if (!taken.state) TellNoJob({"A job without a render that can be read"});
}

// Everything that belongs to the order travels along, since others may be on their way too.
static engine::Routine Order(RenderOrder order, std::shared_ptr<RenderButtonJson> record) {
    const Errand errand;
    Taken taken;
    co_await HandOver(order, errand, taken);
    // Done with or without a job, so a failed order doesn't go on counting as being on its way.
    OrdersOnTheirWay::Instance().Remove(record);
    const auto& state = taken.state;
    if (!state) co_return;

    engine::Object listener;
    bool isStopped = false;  // by people, who need no telling
    // With |= an event about another job can't undo an earlier yes.
    const auto stop = [&](const std::string& jobId) { isStopped |= jobId == state->jobId; };
    UIEvents::OnRenderGone.Add(&listener, stop);
    UIEvents::OnRemoveRenderFromQueue.Add(&listener, [&](const auto& row) { stop(row->State().jobId); });

    record->name = state->name;
    record->jobId = state->jobId;
    record->renderId = state->renderId;
    record->fileId = state->fileId;
    record->endTime = state->endTime;
    // Comes before the wait for the owner and before the record is stored. Forget follows once the
    // scene has arrived, Withdraw when the order fails.
    UnsentOrders::Remember(*record);
    // Whoever has taken over the page would own the picture.
    if (!errand.IsOwnerHere()) co_await engine::Until([&errand] { return errand.IsOwnerHere(); });
    // Storing starts here but is awaited further down, so listeners of OnApplyRender hear of the
    // job without waiting for the server. The upload does wait: without a stored record nothing is
    // sent.
    const auto stored = Insist(errand, [record] { return RenderManager::SaveRenderButton(*record); });
    UIEvents::Trigger_ApplyRender(state, record);

    RenderController& service = RenderController::Instance();
    const auto upload = [&] {
        return service.UploadSceneDescriptionCompressed(taken.scene, taken.job.fileUrl);
    };
    const auto launch = [&] { return service.LaunchRender(state->jobId); };
    const bool isListed = !Failed(co_await stored);
    const bool hasArrived = isListed && !Failed(co_await Insist(errand, upload));
    if (hasArrived) co_await UnsentOrders::Forget(*record);
    if (hasArrived && !Failed(co_await Insist(errand, launch))) co_return;
    // Not listed gives a refusal, listed but not arrived a lost home, and a failed launch after
    // both a refusal again. This has to precede the event below, which stop hears too and which
    // would set isStopped.
    if (!isStopped) isListed && !hasArrived ? TellLostHome() : TellRefusal();
    UIEvents::Trigger_RenderGone(state->jobId);
    UnsentOrders::Withdraw(*record);
}

void RenderManager::MakeRender(RenderOrder order) {
    if (!order.scene && !TakeScene(order)) return;
    const auto record = std::make_shared<RenderButtonJson>();
    const std::string usualName = UsualName(order.imageType);
    // The title keeps what people wrote, the name is its plain form for files. A title of blanks
    // alone is trimmed to nothing and becomes the usual name. The name needs a check of its own,
    // since InPlainLetters can empty a title that wasn't.
    record->title = Trimmed(order.name);
    if (record->title.empty()) record->title = usualName;
    order.name = InPlainLetters(record->title);
    if (order.name.empty()) order.name = InPlainLetters(usualName);
    record->name = order.name;
    // Kept only where it differs from the name.
    if (record->title == record->name) record->title = "";
    record->projectId = CurrentProject::Instance().GetProjectId();
    record->userPerformedId = std::to_string(Session::m_userId);
    record->userCrmAccountId = Session::m_crmAccountId;
    record->renderImageType = order.imageType;
    record->lacksLightOrObjects = order.lacksLightOrObjects;
    // Has to come before the routine starts, because Order takes the record off again, and before
    // order is moved away below.
    OrdersOnTheirWay::Instance().Add(order, record);
    engine::Voice::say(record->Title() + ": " + Localized("REND_42", "Empezando"));
    engine::Routines::Start(Order(std::move(order), record));
}

}  // namespace app
