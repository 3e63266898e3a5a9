/*
 * Shows one product or one box, either offered by the catalogue or standing in the room, and lets
 * people place, resize, swap or remove it. Populate reads the arguments into the fields and adds
 * the buttons and the content that fit the case. From the catalogue, a change of size or version
 * goes into the record held here and on to whatever is being carried. In the room, a new version
 * goes through JobManager, and OnFrame reopens the page once the entity has another record.
 * Reopening goes through ShowVersion, whose argument list has to match the indexes read in
 * Populate.
 */
#include "app/browser/panel_inspector.h"

#include "app/browser/catalogue_jump.h"
#include "app/browser/component_asset_info.h"
#include "app/browser/component_extra_options.h"
#include "app/browser/place_product.h"
#include "app/browser/price_line.h"
#include "app/browser/typed_size.h"
#include "app/catalogue/records/object_vexa.h"
#include "app/commands/job_manager.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/commands/objects/object_version_job_command.h"
#include "app/core/settings/view_settings.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/edition_manager.h"
#include "app/editing/picking/picker_mode.h"
#include "app/editing/place_object_mode.h"
#include "app/editing/place_wall_object_mode.h"
#include "app/home/objects/vexa_box.h"
#include "app/home/objects/wall_object_3d_entity.h"
#include "app/home/rooms/build_measures.h"
#include "app/ui/events/bar_events.h"
#include "app/ui/events/browser_events.h"
#include "app/ui/events/panel_events.h"
#include "app/ui/panels/component_header.h"
#include "app/ui/pointer/input_utils.h"
#include "app/ui/widgets/press_and_hold.h"
#include "app/view/cameras/fps_camera_controller.h"

namespace app {

using namespace engine::build;
using engine::Theme;

static constexpr float LINTEL = 25, OVER_BOX = 5, OVER_BOX_ON_WALL = 15;  // centimetres below the ceiling

void PanelInspector::Populate(const Options& args) {
    // Argument 0 is read as both kinds of record, and the one that doesn't match is expected to
    // come back null. One of them has to be there, as vexaData is dereferenced wherever
    // m_objectJson is null.
    m_objectJson = OptionAt<std::shared_ptr<ObjectJson>>(args, 0);
    vexaData = OptionAt<std::shared_ptr<ObjectVexa>>(args, 0);
    myEntity = OptionAt<engine::Ref<ObjectEntity>>(args, 1);
    isFromScene = OptionAt<bool>(args, 2);
    const std::string name = m_objectJson ? m_objectJson->GetNameLanguage() : vexaData->GetNameLanguage();
    Add<ComponentHeader>(name, isFromScene ? nullptr : &UIEvents::Trigger_OpenPreviousPanel);
    // The bar shows where it is offered.
    const bool isElement = vexaData || m_objectJson->IsConstructive();
    const auto button = isElement ? ButtonPanelType::Constructive_Elements : ButtonPanelType::Assets;
    // Both catalogues lead to this page, so its type alone doesn't tell which side button to
    // light. That is settled here from the record and applied whenever a panel of this type is
    // shown.
    UIEvents::OnPanelShown.Add(this, [this, button](PanelContainer, PanelType type) {
        if (type == panelType) UIEvents::Trigger_SetCorrectSideButton(button);
    });
    const bool isLow = OpensLow() && CurrentPlatform() == BuildPlatform::Mobile;
    // ShowProduct tests the same platform and opening and tells the asset info that the price is
    // already above. The two conditions have to change together, or the price appears twice or not
    // at all.
    if (isLow && m_objectJson) {
        Piece price = Row(Owner(), "Price").FillWidth().Padding({MARGIN.Mobile, MARGIN.Mobile, 0, 12});
        Column(price, "Line").Add<PriceLine>().Build(*m_objectJson);
    }
    Piece content = AddContent();
    // This has to come before ShowProduct and ShowBox: for anything with a size to type they
    // disable placeButton, which AddCatalogueButtons sets.
    if (!isFromScene) AddCatalogueButtons();
    if (isFromScene && !FpsCameraController::IsWalking()) AddSceneButtons();
    m_objectJson ? ShowProduct(content) : ShowBox(content);
    if (isFromScene) {
        extraOptions = AddTo<ComponentExtraOptions>(content, OptionAt<ExtraPanelType>(args, 4));
        // On a phone nobody would find them below all the rest.
        if (CurrentPlatform() == BuildPlatform::Mobile) extraOptions->Owner().SetIndex(0);
    }
    // Arguments 5 and 6 are the ones that ShowVersion appends: the scroll offset and the typed
    // texts. They are used last, since the scroll view, the asset info and typedSize have to exist
    // by then.
    if (args.size() > 5) StayWhereItWas(OptionAt<float>(args, 5));
    if (typedSize) typedSize->Type(OptionAt<std::vector<std::string>>(args, 6));
}

// --- What it shows ---

static float CeilingHeight() {
    // Metres become whole centimetres. A buildHeight of 2.5 gives 250, which leaves a door or
    // window made to measure at most 250 - 25 = 225.
    return std::round(BuildMeasures::buildHeight * 100);
}

void PanelInspector::ShowProduct(engine::SceneObject& content) {
    const ObjectJson& product = *m_objectJson;
    engine::Vector3 size{product.GetLength(), product.GetHeight(), product.GetWidth()};
    const auto* onWall = dynamic_cast<const WallObject3dEntity*>(myEntity.Get());
    // A scalable product's own measures don't count. One that stands in a wall shows the size it
    // has there, and otherwise the size stays a default vector.
    if (product.IsScalable()) size = onWall ? onWall->ObjectDimensions : engine::Vector3();
    const bool isPriceAbove = OpensLow() && CurrentPlatform() == BuildPlatform::Mobile;
    AddTo<ComponentAssetInfo>(content, m_objectJson, size, !isPriceAbove)
        .onVersion.Add(this, &PanelInspector::ChooseVersion);
    if (isFromScene || !product.IsScalable()) return;

    // Nothing can be placed until a valid size has been typed. The handler below turns the button
    // on and off with each change.
    placeButton->SetInteractable(false);
    typedSize = Column(content, "Size").FillWidth().Add<TypedSize>();
    typedSize->Build({.least = 30, .highest = CeilingHeight() - LINTEL});
    typedSize->onChange.Add(this, [this](const auto& centimetres) {
        placeButton->SetInteractable(centimetres.has_value());
        if (!centimetres) return;
        // The record takes tenths of the typed unit, so 90 by 210 centimetres become a length of
        // 900 and a height of 2100. The width isn't typed and passes through unscaled. The result
        // replaces m_objectJson, so the next placing uses it.
        m_objectJson = m_objectJson->InSize({.height = centimetres->y * 10,
                                             .length = centimetres->x * 10,
                                             .width = m_objectJson->GetWidth()});
        ChangeInHand();
    });
}

void PanelInspector::ShowBox(engine::SceneObject& content) {
    const auto* placed = dynamic_cast<const VexaBox*>(myEntity.Get());
    const engine::Vector3 size =
        placed ? engine::Vector3{placed->GetWidth(), placed->GetHeight(), placed->GetLength()} * 1000
               : engine::Vector3();
    AddTo<ComponentAssetInfo>(content, vexaData, size);
    if (isFromScene) return;

    vexaData = std::make_shared<ObjectVexa>(*vexaData);  // the catalogue's keeps its size
    placeButton->SetInteractable(false);
    auto& typed = Column(content, "Size").FillWidth().Add<TypedSize>();
    const bool isOnWall = vexaData->type == "cubo pared";
    // Under a ceiling of 250 a box on the wall may be up to 235 high, and one that stands up to
    // 245.
    typed.Build({.least = 10,
                 .highest = CeilingHeight() - (isOnWall ? OVER_BOX_ON_WALL : OVER_BOX),
                 .hasDepth = true});
    typed.onChange.Add(this, [this](const auto& centimetres) {
        placeButton->SetInteractable(centimetres.has_value());
        if (!centimetres) return;
        // The record keeps metres, so 60 typed centimetres are stored as 0.6. ShowBox multiplies a
        // placed box's metres by 1000 for the asset info.
        vexaData->info.dimensions = *centimetres / 100;
        ChangeInHand();
    });
}

// Without an entity the choice takes effect at once: the record and anything being carried change,
// and the page is reopened. With one, only a job is added. The page follows later, when OnFrame
// notices the entity's new record.
void PanelInspector::ChooseVersion(const std::shared_ptr<ObjectJson>& version) {
    if (!myEntity) {
        if (!version->IsScalable()) {  // else its page gives it the size that people have typed
            m_objectJson = version;
            ChangeInHand();
        }
        return ShowVersion(version);
    }
    JobManager::Instance()->AddJob(std::make_shared<ObjectVersionJobCommand>(*myEntity, version));
}

// Reopens the inspector with another record while keeping the open extra options, the scroll
// offset and the typed size. The positions in the list are what Populate reads by index. Position
// 3 isn't read there, but has to stay so that the later ones keep their places.
void PanelInspector::ShowVersion(const std::shared_ptr<ObjectJson>& version) {
    const ExtraPanelType options = extraOptions ? extraOptions->Shown() : ExtraPanelType::None;
    const float scrolledTo = Owner().GetBelow<engine::ScrollView>()->Offset().y;
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::INSPECTOR,
                                {version,
                                 myEntity,
                                 isFromScene,
                                 {},
                                 options,
                                 scrolledTo,
                                 typedSize ? typedSize->Typed() : std::vector<std::string>()});
}

// People go on to the next version.
void PanelInspector::StayWhereItWas(float scrolledTo) {
    Owner().GetBelow<engine::ScrollView>()->SetOffset({0, scrolledTo});
    Owner().GetBelow<ComponentAssetInfo>()->SelectVersion();
}

// --- From the catalogue ---

void PanelInspector::AddCatalogueButtons() {
    Piece actions = AddActions();
    TextButton(actions, Localized("INF_30", "Volver"), Theme::Current().Secondary(), "arrow-left")
        .Get<engine::Button>()
        .onClick.Add(this, [] { UIEvents::Trigger_OpenPreviousPanel(PanelContainer::SIDE, {}); });
    Piece place =
        TextButton(actions, Localized("INF_31", "Colocar en la habitación"), Theme::Current().Primary())
            .FillWidth();
    placeButton = place;
    placeButton->onClick.Add(this, [this] {
        // The product has to be in hand first, since PlaceInView is told nothing about what to
        // place. A press without a pointer, as from a keyboard, has no spot to aim at, so the
        // object goes into view at once.
        OnInstanceAsset();
        InputUtils::IsPressWithoutPointer() ? EditionManager::Instance()->PlaceInView() : TellHowToPlace();
    });
    place.Add<PressAndHold>().onTake.Add(this, &PanelInspector::OnInstanceAsset);
    // PriceLine sends this when it has a result. The button disappears for a product that has a
    // price but is no longer available, and comes back with any other result.
    UIEvents::OnChangeButtonInspectorStatus.Add(
        this, [this](bool isOffered) { placeButton->Owner().SetActive(isOffered); });
}

// A click leaves the product in the hand. On a phone the panel covers where it may go.
void PanelInspector::TellHowToPlace() {
    EditionManager::Instance()->TellHowToPlace();
    if (CurrentPlatform() == BuildPlatform::Mobile) UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
}

// Each box has a record of its own, since the next one may get another size.
void PanelInspector::OnInstanceAsset() {
    m_objectJson ? PlaceProduct(m_objectJson) : PlaceBox(std::make_shared<ObjectVexa>(*vexaData));
}

// A mouse may carry it already, in another size or colour.
void PanelInspector::ChangeInHand() {
    // Does nothing unless one of the two placing modes is current. Otherwise typing a size in the
    // catalogue would start carrying a product that nobody has taken.
    const auto& edition = *EditionManager::Instance();
    const auto* mode = edition.GetCurrentMode();
    if (mode == edition.placeObjectMode.get() || mode == edition.placeWallObjectMode.get()) OnInstanceAsset();
}

// --- In the room ---

void PanelInspector::AddSceneButtons() {
    Piece actions = AddActions();
    engine::ControlLook look = Theme::Current().Secondary();
    look.content = engine::StateColors::All(Theme::Current().error);
    Piece remove = TextButton(actions, Localized("INF_32", "Quitar"), look, "trash");
    remove.Get<engine::Button>().onClick.Add(this, &PanelInspector::OnDeleteAsset);
    TextButton(actions, Localized("INF_33", "Ver en catálogo"), Theme::Current().Primary(), "squares-four")
        .FillWidth()
        .Get<engine::Button>()
        .onClick.Add(this, &PanelInspector::OnGoCatalog);
}

void PanelInspector::OnDeleteAsset() {
    if (!myEntity) return;
    // The command is made from the entity before the selection is dropped, and it is handed over
    // after that, so that no menu stays open on an object about to go.
    const auto removal = std::make_shared<EntityRemovalJobCommand>(*myEntity);
    EditionManager::Instance()->m_pickerMode->DeselectAllAndCloseMenus();
    JobManager::Instance()->AddJob(removal);
    UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
}

void PanelInspector::OnGoCatalog() {
    m_objectJson ? ShowInCatalogue(*m_objectJson) : ShowInCatalogue(*vexaData);
}

// A catalogue page never counts as being about nothing. One from the room does when its entity is
// gone or something else is selected.
bool PanelInspector::IsAboutNothing() const {
    if (!isFromScene) return false;
    return !myEntity || myEntity.Get() != EditionManager::Instance()->m_pickerMode->GetSelectedEntity();
}

void PanelInspector::OnFrame() {
    // IsAboutNothing also rules out an empty myEntity, which the next step dereferences.
    if (!isFromScene || IsAboutNothing()) return;
    // Compares pointers, not contents. The reopened page takes the entity's own pointer as its
    // record, so the two match again and it isn't reopened on every frame.
    if (myEntity->m_objectJson != m_objectJson) ShowVersion(myEntity->m_objectJson);
}

}  // namespace app
