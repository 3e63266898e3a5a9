/*
 * Builds the popup as a column of four steps: models, materials, product records, and finally the
 * form with the price. Each upload step fills its body when it is opened and is completed by its
 * upload options. The drop-down view reports completion to OpenLastStep, which opens the form. The
 * upload steps share one spinner in the corner of the card.
 */
#include "app/net/uploads/popup_modeler.h"

#include "app/core/texts/localization_helper.h"
#include "app/net/uploads/file_upload_data_view.h"
#include "app/net/uploads/record_form.h"
#include "app/net/uploads/upload_options.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/utils_clipboard.h"
#include "app/ui/widgets/spinner.h"

namespace app {

using namespace engine::build;

void PopupModeler::Build() {
    Piece card = MakeCard(560);
    Piece window = Scroll(card, "Steps");
    window.Rect().SetSizing(engine::Sizing::Fill, engine::Sizing::Own);
    // The height is passed as a function because the content changes size as steps open and close.
    KeepInSight(card, window,
                [steps = &window.Get<engine::ScrollView>()] { return steps->Content()->Size().y; });
    Piece steps(Inside(window));
    steps.Padding({0, 12, 18, 0});  // beside the scroll bar
    customDropDownView = steps.Add<CustomDropDownView>();
    AddCross(card);
    loadingSpinner = AddSpinner(card).OutsideGroup().Pin(engine::Align::TopRight, {-64, -22}).Hidden();

    // The order of these calls is the order of the steps. Models and materials precede the product
    // records because the check of a product record looks up the model and materials it names.
    AddUploadStep(
        Localized("UPL_23", "Modelo 3D"), "models3d", {".obj", ".json"},
        Localized("UPL_35",
                  "El modelo en formato OBJ, en metros, y su ficha, los dos con el identificador del modelo "
                  "como nombre: nube.obj, nube.json. La ficha dice:"));
    AddUploadStep(
        Localized("UPL_24", "Texturas y materiales"), "materials", {".pvr", ".png", ".json"},
        Localized("UPL_36",
                  "Las texturas en formato PVR y la ficha de cada material, con su identificador como "
                  "nombre: roble.pvr, roble.json. La ficha dice, con textura o solo con un color:"));
    AddUploadStep(
        Localized("UPL_25", "Ficha del producto"), "objects", {".json", ".png", ".tar.gz"},
        Localized("UPL_37",
                  "La ficha de cada producto y su miniatura, con su identificador como nombre: "
                  "nube.json, nube.png. Súbelas a la vez, o primero la miniatura. Las medidas van en "
                  "milímetros, y «subType» empieza por objeto, techo, decoracion, pared, puerta o ventana:"));
    // Has to be added last, since OpenLastStep takes whatever header is at the back.
    customDropDownView->AddStep(Localized("UPL_28", "Precio y publicación")).openBody =
        [](DropdownItemOpenedView& view) { FileUploadDataViewLogic::Make(view.Owner()); };
    // Set before the view is initialised and its first item activated, so that no report of
    // completion is missed.
    customDropDownView->_onDropdownCompletion = [this](bool isReached) { OpenLastStep(isReached); };
    customDropDownView->InitialiseComponents();
    customDropDownView->ActivateNextItem();
}

static void AddExample(engine::SceneObject& step, const std::string& record) {
    Piece place = Row(step, "Example").FillWidth().Padding({0, 0, 0, 12});
    Piece box = Row(place).FillWidth().Padding({12, 4, 10, 10}).Align(engine::Align::TopLeft);
    box.Box(engine::Theme::Current().light, {10});
    Text(box, record, engine::type::Small).FillWidth();
    auto& copy = IconButton(box, "copy", Localized("POP_46", "Copiar")).Get<engine::Button>();
    // The text is captured by value, as the button outlives this call.
    copy.onClick.Add(&copy, [record] { Utils::CopyToClipboard(record); });
}

void PopupModeler::AddUploadStep(const std::string& title, const std::string& bucket,
                                 const std::vector<std::string>& endings, const std::string& requirements) {
    DropdownItemControllerView& step = customDropDownView->AddStep(title);
    // Runs when the step is opened, long after this call has returned, hence the copies of bucket,
    // endings and requirements. The spinner is reached through the popup.
    step.openBody = [this, bucket, endings, requirements](DropdownItemOpenedView& view) {
        Piece help = Row(view.Owner()).FillWidth().Padding({0, 0, 0, 12});
        Text(help, requirements).FillWidth().Tint(engine::Theme::Current().secondary);
        AddExample(view.Owner(), RecordForm::Of(bucket).example);
        auto& options = UploadOptions::Make(view.Owner(), bucket, endings);
        options.onStartUpload.Add(this, [this] { loadingSpinner->SetActive(true); });
        options.onFinishUpload.Add(this, [this] { loadingSpinner->SetActive(false); });
        // Only this event completes the step. The end of an upload by itself just hides the
        // spinner, and the step stays open for another try.
        options.onUploaded.Add(&view, &DropdownItemOpenedView::CompleteView);
    };
    // A completed step can be started again, for instance to add a texture that was forgotten.
    step.completedBody = [](DropDownItemCompletedView& view) {
        Piece row = Row(view.Owner()).FillWidth();
        Text(row, Localized("UPL_26", "Archivos subidos")).FillWidth();
        Piece more = TextButton(row, Localized("UPL_27", "Subir más"), engine::Theme::Current().Quiet());
        more.Get<engine::Button>().onClick.Add(&view, &DropDownItemCompletedView::ReStartItem);
    };
}

void PopupModeler::OpenLastStep(bool isReached) {
    const auto& last = customDropDownView->Headers().back();
    // Does nothing while the steps before aren't done, or when the form is completed already.
    // Headers() must not be empty, which holds once Build has added its steps.
    if (isReached && last->GetState() != DropDownHeaderView::State::Completed) last->UnCompleteItem();
}

void PopupModeler::PopupClose() {
    UIEvents::Trigger_PopupKill(myType);
}

}  // namespace app
