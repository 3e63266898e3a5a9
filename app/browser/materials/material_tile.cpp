/*
 * Shows one material at a time and can be given another at any moment, as rows are reused. A press
 * sends the material to the WallFloorMaterialController; the tile doesn't mark itself then, but
 * compares its id with the controller's current one after each edit the JobManager reports. So the
 * mark also moves when a choice is undone.
 */
#include "app/browser/materials/material_tile.h"

#include "app/catalogue/records/material_json.h"
#include "app/commands/job_manager.h"
#include "app/editing/painting/wall_floor_material_controller.h"

namespace app {

using namespace engine::build;
using engine::Theme;

Material_UIElement& Material_UIElement::Build(engine::SceneObject& place) {
    const Theme& theme = Theme::Current();
    Piece column = Column(place, "Material").Fill().Gap(6);
    auto& made = column.Add<Material_UIElement>();
    engine::ControlLook look = theme.Tile();
    look.box.outline = 2;
    Piece tile = EmptyButton(column, look, "Material").Fill();
    made.button = tile;
    Piece frame = Element(tile, "Picture").Stretch(3).Mask();
    made.thumbnail = RemotePicture::Make(Element(frame, "Thumbnail").Stretch().Box(theme.white, {6}));
    made.description = Text(column, "", {14, 18, 700}).FillWidth();
    made.description->SetOverflow(engine::Overflow::TwoLines);
    return made;
}

void Material_UIElement::OnStart() {
    // Reads m_material at the time of the press, so the tile needs no new listener when it gets
    // another material.
    button->onClick.Add(this, [this] { WallFloorMaterialController::Instance()->SetMaterial(m_material); });
    JobManager::Instance()->onEdited.Add(this, &Material_UIElement::MarkIfCurrent);
}

const std::string& Material_UIElement::Id() const {
    // Static because a reference is returned, which must outlive the call.
    static const std::string NONE;
    return m_material ? m_material->_id : NONE;
}

void Material_UIElement::SetMaterial(const std::shared_ptr<MaterialJson>& material) {
    // Rows filled again with the same record keep their picture instead of loading it anew. It is
    // the pointer that counts: a renewed record with the same id is shown afresh.
    if (m_material == material) return;
    m_material = material;
    const std::string name = material->GetMaterialNameLanguage();
    description->SetText(name);
    button->SetName(name);
    // Needed here too, since a reused tile would otherwise keep the mark of its earlier material
    // until the next edit.
    MarkIfCurrent();
    // The shared pointer is captured by value, so the material lives until its picture arrives,
    // even if the tile has moved on.
    thumbnail->Show([material](auto onReady) { material->GetThumbnailFilterButtonTest(onReady); });
}

void Material_UIElement::MarkIfCurrent() {
    // A tile without a material is never marked, whatever id the controller gives.
    const bool isCurrent =
        m_material && Id() == WallFloorMaterialController::Instance()->GetCurrentMaterialId();
    button->SetChosen(isCurrent);
    description->SetColor(isCurrent ? Theme::Current().active : Theme::Current().ink);
}

}  // namespace app
