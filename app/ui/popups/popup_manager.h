// Opens popups when UIEvents asks for them, one above the other, and closes them again.
#pragma once

#include <map>
#include <vector>

#include "app/ui/popups/popup.h"

namespace app {

// The topmost popup answers and has the keyboard: Enter is its filled button, Escape its way out. A blocker
// keeps everything behind it from being used. An alert about connection or access is an overlay: it hides the
// popup that it interrupts until it has closed.
class PopupManager : public engine::Component {
public:
    static inline bool isAnyPopupOpened = false;  // the camera then stays as it is

    // Which class is made for a kind. Those of this folder are known from the beginning.
    template <class T>
    void SetTemplate(PopupType type) {
        templates[type] = &Make<T>;
    }

    void OnCreated() override;
    void OnFrame() override;

private:
    using Template = Popup& (*)(engine::SceneObject&);
    template <class T>
    static Popup& Make(engine::SceneObject& object) {
        return object.Add<T>();
    }

    void PopupOpen(PopupType type, const std::string& title, const std::string& message,
                   const Options& extraOptions);
    void PopupKill(PopupType type);
    void PopupKillAll();
    void ShowHidePopups(bool enable);

    Popup& CreatePopup(PopupType type, Template make, const Options& args);
    void CleanPopup(const engine::Ref<Popup>& popup);
    Popup* Top() const;  // the one that answers
    void ShowTop();      // in front of the blocker

    std::map<PopupType, Template> templates;
    std::vector<engine::Ref<Popup>> openedPopUp;  // the latest last
    std::vector<engine::Ref<Popup>> hiddenPopUp;  // below those, while the layer is hidden
    engine::Ref<Popup> temporalPopup;             // the overlay
    engine::Ref<engine::SceneObject> blocker;
};

}  // namespace app
