// A product in full: what it looks like, measures, and in which versions it comes.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/core/latest_request.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/build.h"

namespace app {

class ComponentAssetInfo final : public PanelComponent {
public:
    using Product = std::shared_ptr<ObjectJson>;

    ComponentAssetInfo() : PanelComponent(ComponentType::INFO) {}

    // Its size in millimetres: length, height, depth; none when it has yet to be given one.
    void Build(const Product& product, const engine::Vector3& size, bool withPrice = true);
    void Build(const std::shared_ptr<ObjectVexa>& box, const engine::Vector3& size);

    engine::Event<const Product&> onVersion;  // another one was chosen
    void SelectVersion() const;               // gives the keyboard to the one that is shown

private:
    using Piece = engine::build::Piece;

    void AddPicture();
    Piece AddPicturePlace();
    void AddBrand();  // where the edition sells several shops' products
    void AddMeasures(const engine::Vector3& size);
    void AddVersions();

    Product m_objectJson;
    LatestRequest turntable;
    engine::Ref<engine::Button> shownVersion;
};

}  // namespace app
