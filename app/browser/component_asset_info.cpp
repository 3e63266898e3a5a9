/*
 * Fills an info panel for either a catalogue product or a plain box, adding pieces under Owner()
 * from top to bottom, so the order of the calls is the order on screen. Both Build overloads share
 * the picture place and the measures, while brand, versions and the turntable need a product. That
 * product is held in m_objectJson, which the helpers read instead of taking it as a parameter.
 * Pictures arrive through callbacks, so a still one stands in until turntable frames come.
 * Choosing another version only raises onVersion; nothing here rebuilds the panel.
 */
#include "app/browser/component_asset_info.h"

#include <fmt/format.h>

#include <algorithm>

#include "app/browser/price_line.h"
#include "app/browser/shop_link.h"
#include "app/catalogue/assets/asset_resource_handler.h"
#include "app/catalogue/data_provider.h"
#include "app/catalogue/records/material_json.h"
#include "app/catalogue/records/object_vexa.h"
#include "app/core/settings/configuration_installer.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/length.h"
#include "app/core/texts/localization_helper.h"
#include "app/ui/events/popup_events.h"
#include "app/ui/popups/turntable_animator.h"
#include "app/ui/widgets/remote_picture.h"

namespace app {

using namespace engine::build;
using engine::Align;
using engine::Theme;

// The callback holds its own shared pointer, so the record stays alive however late the thumbnail
// is asked for.
static void ShowPicture(engine::SceneObject& place, const std::shared_ptr<ObjectJson>& product) {
    Piece picture = Element(place, "Thumbnail").Stretch(6).Box(Theme::Current().white);
    picture.Get<engine::Image>().SetKeepsAspect(true);
    RemotePicture::Make(picture).Show(
        [product](auto onReady) { AssetResourceHandler::GetThumbnail(*product, onReady); });
}

void ComponentAssetInfo::Build(const Product& product, const engine::Vector3& size, bool withPrice) {
    // Has to come first: AddPicture, AddBrand and AddVersions dereference m_objectJson, and
    // AddPicturePlace takes its height from it.
    m_objectJson = product;
    AddPicture();
    Piece cost = Column(Owner(), "Cost").FillWidth().Gap(4);
    if (withPrice) Column(cost, "Price").Add<PriceLine>().Build(*product);
    // A scalable product ends here, without collection, brand, description or shop link.
    if (product->IsScalable()) {  // its size is what counts
        AddMeasures(size);
        return AddVersions();
    }
    if (const std::string& collection = product->filters.brandProvider_id; !collection.empty()) {
        MarkedText(
            cost, fmt::format("{}: <b>{}</b>", Localized("INF_20", "Colección"), engine::Literal(collection)))
            .Tint(Theme::Current().secondary);
    }
    if (ConfigurationInstaller::Instance().IsMurvale()) AddBrand();
    AddMeasures(size);
    AddVersions();
    if (const std::string about = product->GetDescriptionLanguage(); !about.empty())
        Text(Owner(), about).FillWidth();
    Row(Owner(), "Shop").Add<ShopLink>().Build(*product);
}

// Leaves m_objectJson alone. While that is null, AddPicturePlace counts the box as made to
// measure, so on a phone the 56 icon sits in a place 84 high; elsewhere it is 96 in 206.
void ComponentAssetInfo::Build(const std::shared_ptr<ObjectVexa>& box, const engine::Vector3& size) {
    const float iconSize = CurrentPlatform() == BuildPlatform::Mobile ? 56 : 96;
    Symbol(AddPicturePlace(), box->icon, iconSize).Tint(Theme::Current().secondary).Pin(Align::Center);
    Column(Owner(), "Price").Add<PriceLine>().Build();
    AddMeasures(size);
    Text(Owner(), box->GetDescriptionLanguage()).FillWidth();
}

static void ShowTurntable(engine::SceneObject& place,
                          const std::vector<engine::Shared<engine::Sprite>>& frames) {
    Piece turntable = Element(place, "Turntable").Stretch(6).Box(engine::Color::Clear());
    auto& animator = turntable.Add<TurntableAnimator>();
    animator.SetFrames(frames);
    animator.PlayAnimation();
    engine::ControlLook raised = Theme::Current().Secondary();
    raised.box = {10, 0, engine::Color::Clear(), 0, engine::Shadow::Raised};
    // The button goes in after the turntable, in the same place, and its handler keeps a copy of
    // the frames, since the reference passed in may not outlast this call.
    IconButton(place, "arrows-clockwise", Localized("POP_85", "Ver en 360°"), raised)
        .Pin(Align::BottomRight, {-6, 6})
        .Get<engine::Button>()
        .onClick.Add(&animator, [frames] {
            UIEvents::Trigger_PopupOpen(PopupType::TURNTABLE, "", "", {{}, {}, frames});
        });
}

// Still, until the pictures from all around have come.
void ComponentAssetInfo::AddPicture() {
    const engine::Ref<engine::SceneObject> place = AddPicturePlace();
    const engine::Ref<engine::SceneObject> still = Element(*place, "Still").Stretch();
    ShowPicture(*still, m_objectJson);
    // Without a turntable, in the record or in the settings, the still picture is final and
    // nothing more is requested.
    if (m_objectJson->turntable.empty() || !ConfigurationInstaller::Instance().GetTurntable()) return;
    AssetResourceHandler::GetTurntable(*m_objectJson,
                                       turntable.Ask(*this, [place, still](const auto& frames) {
                                           // An empty answer keeps the still picture. Otherwise it
                                           // is destroyed before the turntable is built, so the
                                           // two never share the place.
                                           if (frames.empty()) return;
                                           engine::Scene::Destroy(still.Get());
                                           ShowTurntable(*place, frames);
                                       }));
}

Piece ComponentAssetInfo::AddPicturePlace() {
    // On a phone the fields for the size are to be seen, too.
    const bool isMadeToMeasure = !m_objectJson || m_objectJson->IsScalable();
    // Height is 206 off the phone; on it, 84 for made to measure and 140 for the rest.
    const float height = CurrentPlatform() != BuildPlatform::Mobile ? 206 : isMadeToMeasure ? 84 : 140;
    Piece place = Piece(Owner()).Gap(14);
    return Element(place, "Picture").FillWidth().Height(height).Box(Theme::Current().light, {14});
}

void ComponentAssetInfo::AddBrand() {
    const DataProvider& catalogue = DataProvider::Instance();
    Piece brand = Row(Owner(), "Brand").Gap(8);
    if (auto icon = catalogue.GetBrandIcon(m_objectJson->brand)) PictureOf(brand, icon, 20, 20);
    Text(brand, catalogue.GetBrandCompleteName(m_objectJson->brand), engine::type::Strong);
}

void ComponentAssetInfo::AddMeasures(const engine::Vector3& size) {
    // An all-zero size means there is nothing to show, so the whole row is left out.
    if (size == engine::Vector3()) return;
    const Theme& theme = Theme::Current();
    const std::pair<std::string, float> measures[] = {{Localized("INF_21", "Alto"), size.y},
                                                      {Localized("INF_22", "Ancho"), size.x},
                                                      {Localized("INF_23", "Fondo"), size.z}};
    Piece row = Row(Owner(), "Measures").FillWidth().Box(theme.white, {10, 1, theme.line});
    for (const auto& [name, millimetres] : measures) {
        Piece measure = Column(row, name).FillWidth().Padding({12, 8});
        // Each cell but the first gets a line on its left, which puts dividers only between cells.
        // The first is recognised by its label, so the labels must differ.
        if (name != measures[0].first) measure.Edge(Align::Left);
        Text(measure, name, engine::type::Small).Tint(theme.secondary);
        // Sizes come in millimetres and are shown in centimetres: 2050 is passed on as 205.
        Text(measure, PlainLength(millimetres / 10) + " cm", {15, 20, 700});
    }
}

// What the version is made of, where others aren't.
static std::string FinishOf(const ObjectJson& version, const ObjectJsonList& versions) {
    // With versions made of {oak, steel} and {walnut, steel}, steel is found in both and skipped,
    // so the first is called by the name of oak alone. The list has to include the version itself.
    std::string finish;
    for (const engine::OptionalText& id : version.low.materials_ids) {
        const bool isCommon = std::all_of(versions.begin(), versions.end(), [&](const auto& one) {
            const auto& others = one->low.materials_ids;
            return std::find(others.begin(), others.end(), id) != others.end();
        });
        const auto material = isCommon ? nullptr : DataProvider::Instance().FindObjectMaterialJson(id);
        const std::string name = material ? material->GetMaterialNameLanguage() : "";
        if (name.empty() || finish.find(name) != std::string::npos) continue;
        finish += (finish.empty() ? "" : ", ") + name;
    }
    // When no material sets the version apart, or none has a name, its own name is used.
    return finish.empty() ? version.GetNameLanguage() : finish;
}

void ComponentAssetInfo::AddVersions() {
    ObjectJsonList versions = m_objectJson->GetAssetVariants();
    if (versions.empty()) return;
    // The shown product joins the list so that it gets a tile too and counts when FinishOf looks
    // for shared materials.
    versions.push_back(m_objectJson);
    // In one order whichever is shown, so that each stays where people have seen it.
    std::sort(versions.begin(), versions.end(), [](const Product& one, const Product& other) {
        // The main variant goes first and the rest follow by _id, which settles the order among
        // equals.
        if (one->low.mainVariant != other->low.mainVariant) return one->low.mainVariant;
        return one->_id < other->_id;
    });
    Piece section = Column(Owner(), "Versions").FillWidth().Gap(10);
    Text(section, Localized("INF_24", "Otras versiones"), engine::type::SectionTitle);
    Piece grid = Grid(section, 4).Gap(8);
    for (const Product& version : versions) {
        Piece tile = EmptyButton(grid, Theme::Current().Option(), "Version");
        tile.FillWidth().Height(80).Called(FinishOf(*version, versions));
        ShowPicture(tile, version);
        auto& button = tile.Get<engine::Button>();
        // Compares pointers, which works because m_objectJson itself was added to the list above.
        // The chosen tile gets no click handler, so pressing it raises nothing.
        if (version == m_objectJson) {
            button.SetChosen(true);
            shownVersion = button;
        } else {
            // The version is captured by value because the list is local and gone by the time of a
            // click.
            button.onClick.Add(this, [this, version] { onVersion.Raise(version); });
        }
    }
}

void ComponentAssetInfo::SelectVersion() const {
    // Stays unset when the product has no other versions, as AddVersions then returns before
    // making tiles.
    if (shownVersion) shownVersion->Select();
}

}  // namespace app
