/*
 * Lets people choose a size and, where pictures are free, a quality, and turns the toggles that
 * are on into an order. The choice is read back from the toggles by position, so their lists must
 * keep the order of the configuration's options. It is also remembered outside the component, for
 * the next time the options are built. Where pictures cost credits, prices and balance are asked
 * for separately and can arrive in either order; each answer leads to ShowWhetherTheyDo, which
 * decides anew whether the button can be used.
 */
#include "app/render/panel/component_render_options.h"

#include <fmt/format.h>

#include <algorithm>
#include <cmath>

#include "app/core/service.h"
#include "app/core/session.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/texts/localization_helper.h"
#include "app/core/utils.h"
#include "app/render/panel/render_reticule_controller.h"
#include "app/render/render_events.h"
#include "app/render/render_manager.h"
#include "app/render/scene_data_builder.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/panels/panel.h"

namespace app {

using namespace engine::build;
using engine::Theme;

void ComponentRenderOptions::Build(RenderImageType imageType,
                                   const std::shared_ptr<const RenderConfig>& config) {
    currentImageType = imageType;
    renderConfig = config;
    Piece(Owner()).FillHeight();
    Piece content = Panel::ContentOf(Owner());
    const auto add = [&](const std::string& hint) {
        Text(content, hint).FillWidth().Tint(Theme::Current().secondary);
    };
    // First, since people pay for a picture of the sky otherwise, and wait for it.
    if (imageType == RenderImageType::image360)
        add(Localized("REND_72",
                      "Una imagen 360° muestra todo lo que tiene alrededor. Entra en «Paseo» y colócate en "
                      "el centro de la habitación: desde arriba apenas se ve tu casa."));
    // The sizes come before the credits text and the button exist. A size that is switched on
    // meanwhile gets as far as ShowWhetherTheyDo, which returns while there is no creditsText.
    AddSizes(content);
    const bool isMurvale = ConfigurationInstaller::Instance().IsMurvale();
    if (!isMurvale) AddQualities(content);
    add(isMurvale
            ? Localized("REND_80", "Cuanto mayor sea el tamaño, más tardará en crearse la imagen.")
            : Localized("REND_73",
                        "Cuanto mayores sean la calidad y el tamaño, más tardará en crearse la imagen."));

    Piece actions = Column(Panel::ActionsOf(Owner())).FillWidth().Gap(10);
    if (isMurvale) creditsText = Text(actions, "").FillWidth();
    Piece button =
        TextButton(actions, Localized("REND_74", "Crear imagen"), Theme::Current().Scene(), "sparkle");
    renderButton = button.Height(48).FillWidth();
    renderButton->onClick.Add(this, &ComponentRenderOptions::MakeRender);
    if (isMurvale) AddCredits(actions);
}

// --- Choices ---

namespace {

// People look for the best view in between, and find their picture as they wanted it.
class LastChosen final : public Service<LastChosen> {
public:
    // Kept by kind of picture, so that a size chosen for a 360° image doesn't replace the one for
    // a flat picture. The service outlives the component, which is built anew each time the
    // options open.
    std::map<RenderImageType, RenderResolution> sizes;
    std::map<RenderImageType, int32_t> qualities;
};

// Where to start: the last choice if it is still offered, otherwise the default. With 50 and 150
// on offer and 150 as the default, a remembered 50 gives index 0, while nothing remembered, or a
// level that is no longer offered, gives index 1.
template <class Value>
size_t FirstOf(const RenderChoice<Value>& offered, const std::map<RenderImageType, Value>& last,
               RenderImageType type) {
    const auto chosen = last.find(type);
    if (chosen == last.end()) return offered.GetDefaultOptionIndex();
    const auto found = std::find(offered.options.begin(), offered.options.end(), chosen->second);
    return found == offered.options.end() ? offered.GetDefaultOptionIndex()
                                          : static_cast<size_t>(found - offered.options.begin());
}

}  // namespace

// The position of the first toggle that is on. It is 0 when none is on and also for an empty list,
// which is what qualityToggles is where the qualities aren't shown.
static size_t ChosenOf(const std::vector<engine::Ref<engine::Toggle>>& toggles) {
    const auto on = std::find_if(toggles.begin(), toggles.end(), [](const auto& one) { return one->IsOn(); });
    return on == toggles.end() ? 0 : static_cast<size_t>(on - toggles.begin());
}

const RenderResolution& ComponentRenderOptions::ChosenSize() const {
    return renderConfig->GetRenderResolution(currentImageType).options[ChosenOf(resolutionToggles)];
}

Piece ComponentRenderOptions::AddToggle(Piece grid, Toggles& toggles, const std::string& name) const {
    Piece tile = EmptyToggle(grid, Theme::Current().Option(), name).FillWidth().Height(76).InColumn();
    tile.Padding({4, 12}).Gap(8).Align(engine::Align::Bottom);
    // The grid must have its ToggleGroup by now, so both callers add it before their first tile.
    tile.Get<engine::Toggle>().SetGroup(&grid.Get<engine::ToggleGroup>());
    toggles.push_back(tile);
    return tile;
}

static std::string NameOf(const RenderResolution& size) {
    return fmt::format("{}x{}", size.width, size.height);
}

// A frame in the size's shape; larger ones are larger, if not by as much.
static Piece DrawSize(Piece tile, const RenderResolution& size) {
    constexpr float WIDEST = 57, PIXELS = 3840;
    // The square root brings the sizes closer together, and widths from 3840 up all get the full
    // 57. For 1280x720 that is 57 * sqrt(1/3), about 32.9 by 18.5, drawn as 33 by 19; 1920x1080
    // becomes 40 by 23, though it has more than twice the pixels.
    const float width = WIDEST * std::sqrt(std::min(static_cast<float>(size.width) / PIXELS, 1.0f));
    const float height = width * static_cast<float>(size.height) / static_cast<float>(size.width);
    return Element(tile, "Shape")
        .Size(std::round(width), std::round(height))
        .Box(Theme::Current().secondary, {2});
}

void ComponentRenderOptions::AddSizes(Piece content) {
    const auto& sizes = renderConfig->GetRenderResolution(currentImageType);
    Piece section = Panel::AddSection(content, Localized("REND_70", "Tamaño"));
    Piece grid = Grid(section, 2).Gap({8, 8});
    grid.Add<engine::ToggleGroup>();
    for (const RenderResolution& size : sizes.options) {
        Piece tile = AddToggle(grid, resolutionToggles, NameOf(size));
        Piece shape = DrawSize(tile, size);
        Text(tile, NameOf(size), engine::type::Strong).Align(engine::Align::Center);
        resolutionToggles.back()->onChange.Add(this, [this, shape](bool isOn) mutable {
            shape.Box(isOn ? Theme::Current().active : Theme::Current().secondary, {2});
            // A size that is switched off just gets its plain colour back. The one that is
            // switched on is remembered, framed in the view and checked against the credits.
            if (!isOn) return;
            LastChosen::Instance().sizes[currentImageType] = ChosenSize();
            RenderReticuleController::Show(currentImageType, ChosenSize());
            ShowWhetherTheyDo();
        });
    }
    // The index counts over the whole list, so this has to wait until the loop has added every
    // tile.
    resolutionToggles[FirstOf(sizes, LastChosen::Instance().sizes, currentImageType)]->SetOn(true);
}

void ComponentRenderOptions::AddQualities(Piece content) {
    static constexpr const char* ICONS[] = {"cell-signal-low", "cell-signal-medium", "cell-signal-full"};
    const auto& qualities = renderConfig->GetRenderQuality(currentImageType);
    Piece section = Panel::AddSection(content, Localized("REND_71", "Calidad"));
    Piece grid = Grid(section, 3).Gap({8, 8});
    grid.Add<engine::ToggleGroup>();
    for (const int quality : qualities.options) {
        const std::string name = "SL: " + std::to_string(quality);
        // Taken before AddToggle makes the list longer, so the first quality gets the lowest
        // signal. From the third on they share the full one, which keeps the index inside ICONS
        // however many are configured.
        const size_t icon = std::min(qualityToggles.size(), std::size(ICONS) - 1);
        Piece tile = AddToggle(grid, qualityToggles, name).Gap(2);
        Symbol(tile, ICONS[icon], 34);
        Text(tile, name, engine::type::Strong).Align(engine::Align::Center);
        qualityToggles.back()->onChange.Add(this, [this, quality](bool isOn) {
            if (isOn) LastChosen::Instance().qualities[currentImageType] = quality;
        });
    }
    qualityToggles[FirstOf(qualities, LastChosen::Instance().qualities, currentImageType)]->SetOn(true);
}

// --- The order ---

void ComponentRenderOptions::MakeRender() {
    // Toggle and option share their position, so the index of the toggle that is on picks the
    // sampling level.
    const auto& qualities = renderConfig->GetRenderQuality(currentImageType).options;
    RenderManager::MakeRenderProcess({.imageType = currentImageType,
                                      .resolution = ChosenSize(),
                                      .samplingLevel = qualities[ChosenOf(qualityToggles)]})
        .Then([self = engine::Ref(*this)] {
            // An order that goes through leads back to the overview. The panel may have been
            // closed in the meantime, and then there is no level to leave.
            if (self) UIEvents::Trigger_HeaderBackButtonReturnBeforeLevel();
        });
}

// --- Credits ---

void ComponentRenderOptions::AddCredits(Piece actions) {
    // The balance can change with an order, and while an input popup was open, so it is asked for
    // again after both.
    UIEvents::OnApplyRender.Add(this, [this](auto&, auto&) { GetUserCredits(); });
    UIEvents::OnPopupKill.Add(this, [this](PopupType type) {
        if (type == PopupType::INPUT) GetUserCredits();
    });
    RenderController::Instance().GetRenderResolutionCredits().Then(
        [self = engine::Ref(*this), actions](const std::shared_ptr<const ResolutionCredits>& costs) {
            if (!self) return;
            self->resolutionCredits = costs;
            // Also set when the answer is null. Every size then costs 0, and any balance from 0 up
            // is enough to order; without this the button would stay off for good.
            self->areCostsTold = true;
            self->ShowWhetherTheyDo();
            if (!costs) return;
            self->LabelSizes();
            Piece buy =
                TextButton(actions, Localized("REND_77", "Comprar créditos"), Theme::Current().Secondary());
            // The handler holds the costs itself, so the address it opens doesn't depend on what
            // resolutionCredits points to later.
            buy.Height(48).FillWidth().Get<engine::Button>().onClick.Add(
                self.Get(), [costs] { Utils::OpenURL(costs->buyCreditsURL + Session::m_crmAccountId); });
        });
    GetUserCredits();
}

int ComponentRenderOptions::CostOf(const RenderResolution& size) const {
    return resolutionCredits ? resolutionCredits->CostOf(size.width, size.height) : 0;
}

// Writes the price into the tiles that AddSizes has made, so it can run only after that. A
// 1920x1080 that costs 5 gets a second line "Full HD" and, after an empty one, "( 5 créditos)" in
// bold; the tile grows from 76 to 140 to hold them. A size without a price keeps its height.
void ComponentRenderOptions::LabelSizes() {
    const auto& sizes = renderConfig->GetRenderResolution(currentImageType).options;
    for (size_t i = 0; i < sizes.size(); ++i) {
        std::string name = NameOf(sizes[i]);
        if (name == "720x720") name = "Instagram Post\n1:1";
        if (name == "1280x720") name += "\nHD";
        if (name == "1920x1080") name += "\nFull HD";
        const int cost = CostOf(sizes[i]);
        const std::string credits = Localized(cost == 1 ? "REND_79" : "REND_75", "créditos");
        if (cost > 0) name += fmt::format("\n\n<b>( {} {})</b>", cost, credits);
        Piece tile(resolutionToggles[i]->Owner());
        tile.Height(cost > 0 ? 140.0f : 76.0f).Get<engine::Label>().SetMarkup(name);
    }
}

void ComponentRenderOptions::GetUserCredits() {
    RefreshUserCredits(userCredits);
    // Has to follow RefreshUserCredits, which may switch the button on for the balance known so
    // far. It stays off until the new answer is there, unless another size or the prices lead to a
    // check before that.
    renderButton->SetInteractable(false);
    RenderController::Instance().GetUserGatewayCredits().Then([self = engine::Ref(*this)](int credits) {
        if (self) self->RefreshUserCredits(credits);
    });
}

void ComponentRenderOptions::RefreshUserCredits(int credits) {
    userCredits = credits;
    std::string number = std::to_string(credits);
    // The two special values are no balances: one stands for a failed answer, the other for none
    // so far. Each is shown as a word in place of the number.
    if (credits == RenderController::NO_ANSWER) number = "Serv.Error";
    if (credits == RenderController::NO_ANSWER_YET) number = "Conn.Error";
    creditsText->SetMarkup(Localized("REND_76", "Créditos disponibles") + ":  <b>" + number + "</b>");
    ShowWhetherTheyDo();
}

void ComponentRenderOptions::ShowWhetherTheyDo() {
    if (!creditsText) return;
    const int cost = CostOf(ChosenSize());
    // With 3 credits, a size for 2 can be ordered; one for 5 switches the button off and turns the
    // text to the error colour. A balance below zero isn't enough even for a cost of 0, but keeps
    // the normal colour, since it doesn't mean that credits are lacking.
    renderButton->SetInteractable(areCostsTold && userCredits >= cost);
    const bool areTooFew = userCredits >= 0 && userCredits < cost;
    creditsText->SetColor(areTooFew ? Theme::Current().error : Theme::Current().ink);
}

}  // namespace app
