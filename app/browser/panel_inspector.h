// A product by itself: from the catalogue, to take it into the room; or one that stands there, to change it.
#pragma once

#include "app/catalogue/catalogue_fwd.h"
#include "app/ui/panels/panel.h"

namespace app {

class ComponentExtraOptions;
class ObjectEntity;
class TypedSize;

class PanelInspector final : public Panel {
public:
    void OnFrame() override;
    bool OpensLow() const override { return isFromScene; }
    bool IsAboutNothing() const override;

private:
    // The product, or the box of the user's own size; the object in the room, if it is one; whether it is.
    // Then, where another version of it was shown, how far that was scrolled, and the size typed for it.
    void Populate(const Options& args) override;
    void ShowProduct(engine::SceneObject& content);
    void ShowBox(engine::SceneObject& content);
    void ChooseVersion(const std::shared_ptr<ObjectJson>& version);
    void ShowVersion(const std::shared_ptr<ObjectJson>& version);
    void StayWhereItWas(float scrolledTo);

    void AddCatalogueButtons();
    void AddSceneButtons();
    void OnInstanceAsset();
    void ChangeInHand();
    void TellHowToPlace();
    void OnDeleteAsset();
    void OnGoCatalog();

    std::shared_ptr<ObjectJson> m_objectJson;  // one of the two
    std::shared_ptr<ObjectVexa> vexaData;
    engine::Ref<ObjectEntity> myEntity;
    bool isFromScene = false;
    engine::Ref<engine::Button> placeButton;
    engine::Ref<ComponentExtraOptions> extraOptions;
    engine::Ref<TypedSize> typedSize;  // of a door or window made to measure
};

}  // namespace app
