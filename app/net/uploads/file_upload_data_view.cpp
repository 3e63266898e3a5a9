/*
 * Builds the form for a product's id, price and optional sale price, and publishes what was typed.
 * A submit tidies and validates the fields and copies them into a record, which then passes
 * through Compare, CheckCatalogue and Store, and each of these hands on to the next or ends in
 * Refuse or ShowSuccess. The lookups answer later, so their callbacks compare their own record
 * with _FileFormAssetData and drop out once a newer submit has replaced it. Sent records are kept
 * in a list that outlives the form, until an entry for their id is confirmed.
 */
#include "app/net/uploads/file_upload_data_view.h"

#include <algorithm>
#include <cmath>

#include "app/catalogue/data_provider.h"
#include "app/catalogue/product_stock_price.h"
#include "app/core/session.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/texts/trimmed.h"
#include "app/net/dependencies_manager.h"
#include "app/net/server_endpoint_call.h"
#include "app/net/uploads/product_check.h"
#include "app/net/web_api.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/ask.h"
#include "engine/io/culture.h"

namespace app {

using namespace engine::build;
using Restriction = TextRestrictionMethod;

// Nobody asks for thousandths of a euro: "1,299" is how others write thousands.
static std::optional<double> ReadTypedPrice(const std::string& text) {
    const auto price = ReadPrice(text);
    // A value passes when a hundred times it is nearly whole: 12.5 gives 1250, while 1.299 gives
    // 129.9, which is 0.1 away from 130. The tolerance is there because 0.29 * 100 isn't exactly
    // 29 in binary.
    const bool isInCents = price && std::abs(*price * 100 - std::round(*price * 100)) < 0.01;
    return isInCents ? price : std::nullopt;
}

// As people write prices. The shop shows none that can't be right.
static std::string ObjectionTo(const std::string& price) {
    if (ReadTypedPrice(price)) return "";
    // Text that passes as a number but not as a price gets its own message, since the general one
    // about numbers would puzzle whoever typed it.
    const bool isNumber = TextRestriction::CheckRestriction(price, Restriction::Float);
    return isNumber ? Localized("UPL_41", "Este precio no parece correcto")
                    : TextRestriction::RestrictionFailText(Restriction::Float);
}

FileUploadDataViewLogic& FileUploadDataViewLogic::Make(engine::SceneObject& column) {
    Piece form = Column(column, "Product").FillWidth().Gap(12);
    auto& made = form.Add<FileUploadDataViewLogic>();
    made.productIDField =
        InputFieldDataBlock::Make(form, Localized("UPL_30", "Identificador del producto"), Restriction::None);
    made.productPriceField =
        InputFieldDataBlock::Make(form, Localized("UPL_31", "Precio"), Restriction::Float);
    made.productPriceField->objection = &ObjectionTo;
    made.productPromotionPriceField = InputFieldDataBlock::Make(
        form, Localized("UPL_32", "Precio rebajado (opcional)"), Restriction::Float);
    made.productPromotionPriceField->canBeEmptyRestriction = true;
    // Holds the price field rather than its text, so the sale price is measured against what
    // stands there at validation. Equal prices are refused too: 20 against 20 is no reduction. If
    // either can't be read, the comparison is skipped and ObjectionTo decides.
    made.productPromotionPriceField->objection = [price = made.productPriceField](const std::string& sale) {
        const auto usual = ReadPrice(price->inputField->Text()), now = ReadPrice(sale);
        if (usual && now && *now >= *usual)
            return Localized("UPL_42", "El precio rebajado tiene que ser menor que el precio");
        return ObjectionTo(sale);
    };
    Piece submit =
        TextButton(form, Localized("UPL_33", "Publicar producto"), engine::Theme::Current().Primary());
    submit.Get<engine::Button>().onClick.Add(&made, &FileUploadDataViewLogic::OnSubmit);
    return made;
}

// People write "1.299" and "1.299,90" where records say "1299.00" and "1299.90".
static void ReadAsPrice(engine::InputField& field) {
    // Text that isn't accepted as a price stays as typed, so that validation can object to it and
    // the user still sees it. An accepted 12.5 becomes "12.50".
    if (const auto price = ReadTypedPrice(field.Text()))
        field.SetText(engine::WriteNumber(*price, "0.00", engine::INVARIANT));
}

static std::string Taken() {
    return Localized("POP_73", "Ya hay un objeto con este identificador");
}

// The service may have stored what it was sent although nobody heard so.
static std::string Unconfirmed() {
    return Localized("UPL_51",
                     "No se ha podido confirmar si el producto está publicado. Vuelve a intentarlo: no se "
                     "publicará dos veces.");
}

void FileUploadDataViewLogic::OnSubmit() {
    // Blocks a second request while one is being stored. During the lookups before that, another
    // submit is accepted and supersedes the first.
    if (isStoring) return;
    // The fields are rewritten before they are validated, so the text that passes is the very text
    // that goes into the record.
    productIDField->inputField->SetText(Trimmed(productIDField->inputField->Text()));
    ReadAsPrice(*productPriceField->inputField);
    ReadAsPrice(*productPromotionPriceField->inputField);
    bool isValid = true;
    // No early exit: &= still calls ValidateData on the later fields after one has failed.
    for (const auto& field : {productIDField, productPriceField, productPromotionPriceField})
        isValid &= field->ValidateData();
    if (!isValid) return;

    auto record = std::make_shared<FileFormAssetData>();
    record->name = record->file = record->type = FileFormDataType;
    record->productID = productIDField->inputField->Text();
    record->price = productPriceField->inputField->Text();
    record->promotionPrice = productPromotionPriceField->inputField->Text();
    // From here on the callbacks of earlier submits find another record than their own and do
    // nothing.
    _FileFormAssetData = record;
    WebApi::Instance()->GetAssetsByFilter(
        record->productID,
        [self = engine::Ref(*this), record](const FileFormAssetData& first) {
            if (self && self->_FileFormAssetData == record) self->Compare(record, first);
        },
        [self = engine::Ref(*this), record](const std::string&) {
            if (self && self->_FileFormAssetData == record) Refuse(Unconfirmed());
        });
}

// However the prices are written.
static bool IsSame(const FileFormAssetData& one, const FileFormAssetData& other) {
    // "12.5" and "12.50" are the same here. Two prices that both yield no number are equal as
    // well.
    return one.productID == other.productID && ReadPrice(one.price) == ReadPrice(other.price) &&
           ReadPrice(one.promotionPrice) == ReadPrice(other.promotionPrice);
}

// What is on sale already as it is typed is done: the answer to an earlier try may have got lost.
void FileUploadDataViewLogic::Compare(const std::shared_ptr<FileFormAssetData>& record,
                                      const FileFormAssetData& present) {
    // Another id in the answer means that nothing is on sale under this one, so there is nothing
    // to compare.
    if (present.productID != record->productID) return CheckCatalogue(record);
    const bool isOwn = present.author.empty() || present.author == std::to_string(Session::m_userId);
    if (isOwn && IsSame(present, *record)) return ShowSuccess(record->productID);
    // An own entry with other prices may be replaced only if it equals something sent before. Say
    // 20 was sent and the answer got lost, and the user now types 25: the entry present says 20,
    // which is in the list, so the correction goes on. Without such a match the id counts as
    // taken.
    const bool isUnanswered = std::any_of(unanswered.begin(), unanswered.end(),
                                          [&](const Record& sent) { return IsSame(present, *sent); });
    if (!isOwn || !isUnanswered) return Refuse(Taken());
    // The reason why Compare gets the record as mutable: it takes over the id of the entry present
    // before it is handed on as const.
    record->_id = present._id;
    CheckCatalogue(record);
}

void FileUploadDataViewLogic::CheckCatalogue(const Record& record) {
    WebApi::Instance()->GetObjectById(
        record->productID, [self = engine::Ref(*this), record](const engine::OptionalText& found) {
            if (!self || self->_FileFormAssetData != record) return;
            if (found.empty())
                return self->Refuse(Localized("POP_72", "Este objeto todavía no se ha subido"));
            // The check is asynchronous as well, so form and record have to be compared again when
            // it resolves.
            FindFault(record->productID, found).Then([self, record](const std::string& fault) {
                if (!self || self->_FileFormAssetData != record) return;
                fault.empty() ? self->Store(record) : self->Refuse(fault);
            });
        });
}

void FileUploadDataViewLogic::Store(const Record& record) {
    isStoring = true;
    // Listed before the request goes out, so that a lost answer, or a form closed meanwhile, still
    // leaves a trace for Compare.
    unanswered.push_back(record);
    WebApi::Instance()->CreateAsset(*record, [self = engine::Ref(*this)](const AssetDataResponse& response) {
        if (self) self->OnCreatedAsset(response);
    });
}

void FileUploadDataViewLogic::OnCreatedAsset(const AssetDataResponse& assetResponse) {
    isStoring = false;
    const std::string& failure = assetResponse.failure;
    // The definite failures come first. Whatever else arrives without an id leaves open whether
    // the product was stored, and only an answer with an id counts as success.
    if (failure == ServerEndpointCall::ResourceChanged) return Refuse(Taken());
    if (failure == ServerEndpointCall::NoRoom || failure == ServerEndpointCall::Forbidden)
        return Refuse(Localized("UPL_34", "El producto no se ha publicado. Vuelve a intentarlo."));
    if (assetResponse._id.empty()) return Refuse(Unconfirmed());
    // Still the record that was sent, because OnSubmit changes nothing while isStoring is set.
    ShowSuccess(_FileFormAssetData->productID);
}

void FileUploadDataViewLogic::ShowSuccess(std::string id) {
    // Once the product is confirmed, its earlier tries no longer entitle anyone to replace it: a
    // later submit with other prices is refused as taken.
    std::erase_if(unanswered, [&id](const Record& sent) { return sent->productID == id; });
    UIEvents::Trigger_PopupKill(PopupType::MODELER);
    UIEvents::Trigger_ShowLoading(1, 0.8f, true);
    DependenciesManager::Instance().DownloadDependencies([id] {
        UIEvents::Trigger_HideLoading();
        const std::function<void()> close = [] {
            UIEvents::Trigger_PopupKill(PopupType::MODELER_SUCCESSFUL_ALERT);
        };
        const std::function<void()> again = [close] {
            close();
            UIEvents::Trigger_HamburgerButtonClick(HamburgerItemAction::DesignerPanel);
        };
        // The product's record is looked up only after the download has called back, not when the
        // callback is made.
        UIEvents::Trigger_PopupOpen(PopupType::MODELER_SUCCESSFUL_ALERT, "", "",
                                    {close, again, close, DataProvider::Instance().FindObjectJson(id)});
    });
}

void FileUploadDataViewLogic::Refuse(const std::string& message) {
    Tell(Notice{.title = Localized("POP_02", "Error"), .message = message});
}

}  // namespace app
