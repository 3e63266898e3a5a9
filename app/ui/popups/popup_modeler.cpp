/*
 * Leads people through four steps: three uploads, each with its own bucket, and then a form for
 * price and publication. Build() adds the steps with functions that make their bodies later; an
 * upload that is done completes its step, and the spinner shows while one is running.
 */
#include "app/ui/popups/popup_modeler.h"

#include "app/core/texts/localization_helper.h"
#include "app/net/files/file_upload_data_view.h"
#include "app/net/files/upload_options.h"
#include "app/ui/popups/popup_events.h"
#include "app/ui/widgets/spinner.h"

namespace app {

using namespace engine::build;

static constexpr auto Localized = &LocalizationHelper::TextOr;

void PopupModeler::Build() {
    Piece card = MakeCard(560);
    Piece steps = Column(card, "Steps").FillWidth().Padding({0, 0, 18, 0});
    customDropDownView = steps.Add<CustomDropDownView>();
    AddCross(card);
    loadingSpinner = AddSpinner(card).OutsideGroup().Pin(engine::Align::TopRight, {-64, -22}).Hidden();

    AddUploadStep(Localized("UPL_23", "Modelo 3D"), "models3d");
    AddUploadStep(Localized("UPL_24", "Texturas y materiales"), "materials");
    AddUploadStep(Localized("UPL_25", "Ficha del producto"), "objects");
    customDropDownView->AddStep(Localized("UPL_28", "Precio y publicación")).openBody =
        [](DropdownItemOpenedView& view) { FileUploadDataViewLogic::Make(view.Owner()); };
    // Set, like the steps, before the view is initialised and an item is activated.
    customDropDownView->_onDropdownCompletion = [this](bool isReached) { OpenLastStep(isReached); };
    customDropDownView->InitialiseComponents();
    customDropDownView->ActivateNextItem();
}

void PopupModeler::AddUploadStep(const std::string& title, const std::string& bucket) {
    DropdownItemControllerView& step = customDropDownView->AddStep(title);
    // The bucket is copied, since the body is made after this call has returned.
    step.openBody = [this, bucket](DropdownItemOpenedView& view) {
        auto& options = UploadOptions::Make(view.Owner(), bucket);
        // The spinner belongs to the popup, not to the step, so all three uploads share it.
        options.onStartUpload.Add(this, [this] { loadingSpinner->SetActive(true); });
        options.onFinishUpload.Add(this, [this] { loadingSpinner->SetActive(false); });
        options.onUploaded.Add(&view, &DropdownItemOpenedView::CompleteView);
    };
    step.completedBody = [](DropDownItemCompletedView& view) {
        Piece row = Row(view.Owner()).FillWidth();
        Text(row, Localized("UPL_26", "Ficheros subidos")).FillWidth();
        Piece more = TextButton(row, Localized("UPL_27", "Subir más"), engine::Theme::Current().Quiet());
        // Lets people upload again in a step that is already done.
        more.Get<engine::Button>().onClick.Add(&view, &DropDownItemCompletedView::ReStartItem);
    };
}

void PopupModeler::OpenLastStep(bool isReached) {
    // The step for price and publication, since it was added last. Once completed, it is left as
    // it is.
    const auto& last = customDropDownView->Headers().back();
    if (isReached && last->GetState() != DropDownHeaderView::State::Completed) last->UnCompleteItem();
}

void PopupModeler::PopupClose() {
    // The cross just closes: no answer goes out.
    UIEvents::Trigger_PopupKill(myType);
}

}  // namespace app
