// A product in a list, with its picture and name. Taken out of the list, it goes with the pointer into the
// room.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/ui/widgets/remote_picture.h"
#include "engine/ui/build.h"

namespace app {

// Scrolling gives it one product after another; pictures that come late for an earlier one are dropped.
class Asset_UIElement final : public engine::Component {
public:
    static Asset_UIElement& Build(engine::SceneObject& row);

    void SetAsset(const std::shared_ptr<ObjectJson>& product);
    void SetAsset(const std::shared_ptr<ObjectVexa>& box);
    const std::string& Id() const { return id; }
    void SetSelected(bool isSelected);

    void OnCreated() override;

private:
    void Show(const std::string& newId, const std::string& name, const std::string& brand);
    void ShowBrandIcon(const std::string& brandID);
    void SetMoreInfo(bool asksForSize);
    void Choose();
    bool HasSize() const;
    void SelectStart();
    void OnClick();
    void OnMoreInfoButtonClick();

    engine::Ref<engine::Button> button, m_moreInfoButton;
    engine::Ref<engine::Image> ground, m_brandIcon;
    engine::Ref<RemotePicture> thumbnail;
    engine::Ref<engine::Icon> icon;  // the picture of a box
    engine::Ref<engine::Label> m_name, m_brand, m_variants, moreInfoText;
    engine::Ref<engine::SceneObject> variantsSection;

    std::shared_ptr<ObjectJson> m_objectJson;  // or a box, or neither
    std::shared_ptr<ObjectVexa> m_vexaObjectData;
    std::string id;
};

}  // namespace app
