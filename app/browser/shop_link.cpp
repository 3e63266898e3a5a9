/*
 * Adds two buttons for a product's page in the shop, one to open it and one to copy its address.
 * Build hides the row and asks the stock control for the address, and Show fills the row and
 * reveals it when the address arrives. With the link switched off in the configuration, the row
 * stays hidden.
 */
#include "app/browser/shop_link.h"

#include "app/commerce/stock_control_factory.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/utils.h"
#include "app/ui/utils_clipboard.h"

namespace app {

using namespace engine::build;
using engine::Theme;

void ShopLink::Build(const ObjectJson& product) {
    Piece(Owner()).FillWidth().Hidden();
    if (!ConfigurationInstaller::Instance().GetLinkProductToWeb()) return;
    StockControlFactory::Instance().GetLinkUrl(product,
                                               [self = engine::Ref<ShopLink>(*this)](const auto& address) {
                                                   if (self) self->Show(address);
                                               });
}

void ShopLink::Show(const std::string& address) {
    engine::ControlLook look = Theme::Current().Quiet();
    look.content = engine::StateColors::All(Theme::Current().active);
    TextButton(Owner(), Localized("INF_38", "Ver en la tienda"), look, "arrow-square-out")
        .Padding({0, 10, 0, 0})
        .Get<engine::Button>()
        .onClick.Add(this, [address] { Utils::OpenURL(address); });
    // The address is captured by value in both handlers, since the reference passed in needn't
    // last until a click.
    Space(Owner());
    IconButton(Owner(), "copy", Localized("INF_39", "Copiar el enlace"))
        .Get<engine::Button>()
        .onClick.Add(this, [address] { Utils::Copy(address, "HINT_09", "HINT_40"); });
    Owner().SetActive(true);
}

}  // namespace app
