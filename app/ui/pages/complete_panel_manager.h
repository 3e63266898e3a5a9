// Opens pages over the whole editor, one above the other, and closes them again.
#pragma once

#include <map>
#include <vector>

#include "app/ui/pages/complete_view.h"
#include "engine/object/singleton.h"

namespace app {

// On a canvas of its own. The latest page is shown; while there is any, the editor behind it is out of reach.
//     CompletePanelManager::Instance()->OpenPanel(CompletePanelType::UserProfile, true);
class CompletePanelManager final : public engine::Singleton<CompletePanelManager> {
public:
    // Which class is made for a type. The first one stays.
    template <class View>
    void SetTemplate(CompletePanelType type) {
        AddTemplate(type, [](engine::SceneObject& place) -> CompleteView& { return place.Add<View>(); });
    }

    // Throws when nobody has said how that type is made. The arguments are for the page.
    void OpenPanel(CompletePanelType type, bool closeLastOpened, const Options& args = {});
    void CloseLastPanel();
    void ClosePanel(CompletePanelType type);  // the latest of that type
    void CloseAllPanels();
    CompleteView* GetCurrentPanel() const;  // null when none is open

    void OnCreated() override;
    void OnFrame() override;

private:
    using Template = CompleteView& (*)(engine::SceneObject& place);

    void AddTemplate(CompletePanelType type, Template make);
    void EnableContent(bool enable);
    void MakeContent();
    void SetScrollContent();  // shows the latest from its beginning
    void Close(size_t index);

    std::map<CompletePanelType, Template> completeViewsPanels;
    std::vector<engine::Ref<CompleteView>> panelInstancies;  // the latest last
    engine::Ref<engine::SceneObject> content;
    engine::Ref<engine::ScrollView> scroll;
};

}  // namespace app
