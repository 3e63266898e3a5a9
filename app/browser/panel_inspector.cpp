#include "app/browser/panel_inspector.h"

#include "app/browser/catalogue_jump.h"
#include "app/browser/component_asset_info.h"
#include "app/browser/joinery_size.h"
#include "app/browser/place_product.h"
#include "app/catalogue/records/object_json.h"
#include "app/commands/job_manager.h"
#include "app/commands/objects/entity_removal_job_command.h"
#include "app/core/texts/localization_helper.h"
#include "app/editing/edition_manager.h"
#include "app/editing/picking/picker_mode.h"
#include "app/scene/objects/wall_object_3d_entity.h"
#include "app/ui/panels/component_header.h"
#include "app/ui/panels/panel_events.h"
#include "app/ui/widgets/press_and_hold.h"

namespace app {

using namespace engine::build;
using engine::Theme;

static constexpr auto Localized = &LocalizationHelper::TextOr;

void PanelInspector::Populate(const Options& args) {
    m_objectJson = OptionAt<std::shared_ptr<ObjectJson>>(args, 0);
    myEntity = OptionAt<engine::Ref<ObjectEntity>>(args, 1);
    isFromScene = OptionAt<bool>(args, 2);
    Add<ComponentHeader>(m_objectJson->GetNameLanguage());
    Piece content = AddContent();
    AddTo<ComponentAssetInfo>(content, m_objectJson, Size())
        .onVersion.Add(this, &PanelInspector::ShowVersion);
    if (isFromScene) return AddSceneButtons();
    AddCatalogueButtons();
    if (!m_objectJson->IsScalable()) return;
    placeButton->SetInteractable(false);
    auto& size = Column(content, "Size").FillWidth().Add<JoinerySize>();
    size.Build(m_objectJson);
    size.onChange.Add(this, [this](bool fits) { placeButton->SetInteractable(fits); });
}

engine::Vector3 PanelInspector::Size() const {
    const ObjectJson& product = *m_objectJson;
    if (!product.IsScalable()) return {product.GetLength(), product.GetHeight(), product.GetWidth()};
    const auto* placed = dynamic_cast<const WallObject3dEntity*>(myEntity.Get());
    return placed ? placed->ObjectDimensions : engine::Vector3();
}

// --- From the catalogue ---

void PanelInspector::AddCatalogueButtons() {
    Piece actions = AddActions();
    TextButton(actions, Localized("INF_30", "Volver"), Theme::Current().Secondary(), "arrow-left")
        .Get<engine::Button>()
        .onClick.Add(this, [] { UIEvents::Trigger_OpenPreviousPanel(PanelContainer::SIDE, {}); });
    Piece place = TextButton(actions, Localized("INF_31", "Colocar en la escena"), Theme::Current().Primary())
                      .FillWidth();
    placeButton = place;
    placeButton->onClick.Add(this, &PanelInspector::OnInstanceAsset);
    place.Add<PressAndHold>().onTake.Add(this, &PanelInspector::OnInstanceAsset);
}

void PanelInspector::OnInstanceAsset() {
    PlaceProduct(m_objectJson);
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
        .onClick.Add(this, [this] { ShowInCatalogue(*m_objectJson); });
}

void PanelInspector::OnDeleteAsset() {
    if (!myEntity) return;
    const auto removal = std::make_shared<EntityRemovalJobCommand>(*myEntity);
    EditionManager::Instance()->m_pickerMode->DeselectAllAndCloseMenus();
    JobManager::Instance()->AddJob(removal);
    UIEvents::Trigger_AnimClosePanel(PanelContainer::SIDE);
}

void PanelInspector::ShowVersion(const std::shared_ptr<ObjectJson>& version) {
    if (myEntity) myEntity->UpdateObject(version);
    UIEvents::Trigger_OpenPanel(PanelContainer::SIDE, PanelType::INSPECTOR, {version, myEntity, isFromScene});
}

}  // namespace app
