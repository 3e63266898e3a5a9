// The products of a category or of a search, two in a row. Only the rows in sight exist.
#pragma once

#include <optional>

#include "app/ui/events/asset_list_object_type.h"
#include "app/ui/events/object_type.h"
#include "app/ui/panels/panel_component.h"
#include "engine/ui/build.h"

namespace app {

class Asset_UIElement;

class ComponentAssetList final : public PanelComponent {
public:
    // What is asked of the catalogue.
    struct Question {
        ObjectType type = ObjectType::NONE;
        std::vector<std::string> words;       // of the category
        std::string text;                     // searched for, in place of a category
        std::optional<float> scrolledTo = 0;  // none: to the product below
        std::string opened = {};              // the product from whose page one comes
    };

    ComponentAssetList() : PanelComponent(ComponentType::ASSET_LIST) {}

    void Build(const ObjectType& kind);  // what searches look for

    std::any CollectData() const override;
    void Restore(const std::any& data) override;

private:
    void Ask(const Question& newQuestion);
    void AskCatalogue();
    void Renew(ObjectType type);
    void Search(const std::string& text);
    void FillWithData(ObjectType type);
    void ReturnToPlace();
    void ShowOpened();
    const std::string& IdOf(size_t item) const;
    void FillRow(int row, engine::SceneObject& object);
    void TakeKeyboard(const Asset_UIElement& tile);
    void Select(const std::string& id);
    size_t ItemCount() const;
    engine::Routine TellFound() const;
    std::string WhyNothing() const;

    ObjectType searched = ObjectType::NONE;
    Question question;
    std::string selected;  // the product touched last
    bool takesKeyboard = false;
    engine::RoutineHandle telling;
    engine::Ref<engine::RowList> rows;
    engine::Ref<engine::SceneObject> loadingView;
    engine::Ref<engine::Label> nothingFound;
};

}  // namespace app
