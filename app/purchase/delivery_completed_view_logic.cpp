/*
 * Builds the card that stands for the delivery step once it is done, with a button that opens the
 * step again. Make() leaves the two labels empty, and OnEnabled() fills them from the stored
 * delivery record, so data edited in between show up.
 */
#include "app/purchase/delivery_completed_view_logic.h"

#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/profile/delivery_asset_data.h"
#include "app/profile/user_data_provider.h"
#include "app/ui/widgets/custom_drop_down_view.h"

namespace app {

using namespace engine::build;

void DeliveryCompletedViewLogic::Make(DropDownItemCompletedView& view) {
    const bool isPhone = CurrentPlatform() == BuildPlatform::Mobile;
    Piece card = isPhone ? Column(view.Owner(), "Card") : Row(view.Owner(), "Card");
    card.FillWidth().Gap(isPhone ? 12.f : 24.f).Align(engine::Align::TopLeft).Padding({0, 0, 0, 16});
    auto& logic = card.Add<DeliveryCompletedViewLogic>();
    logic._tmpUserText = Text(card, "").FillWidth();
    logic._tmpAddressText = Text(card, "").FillWidth();
    Piece edit =
        TextButton(view.Owner(), Localized("PAY_12", "Editar"), engine::Theme::Current().Secondary());
    edit.Get<engine::Button>().onClick.Add(&view, &DropDownItemCompletedView::ReStartItem);
}

// A province that is empty or only repeats the city is left out: Getafe in Madrid gives "Getafe
// (Madrid)", Madrid in Madrid just "Madrid".
static std::string TownOf(const DeliveryAssetData& record) {
    const bool isClear = record.province.empty() || record.province == record.city;
    return record.city + (isClear ? "" : " (" + record.province + ")");
}

void DeliveryCompletedViewLogic::OnEnabled() {
    const auto& record = UserDataProvider::Instance().DeliveryAssetData;
    if (!record) return;
    // Brings its own line break, so that an empty second line leaves no gap.
    const std::string further = record->furtherAddress.empty() ? "" : record->furtherAddress + "\n";
    _tmpUserText->SetText(record->userName + "\n" + record->email + "\n" + record->phone);
    _tmpAddressText->SetText(record->address + "\n" + further + record->zipCode + ", " + TownOf(*record));
}

}  // namespace app
