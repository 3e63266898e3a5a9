// Opens popups when UIEvents asks for them, one above the other, and closes them again.
#pragma once

#include <map>
#include <vector>

#include "app/ui/popup.h"

namespace app {

// The topmost popup answers and has the keyboard; a blocker keeps everything behind it from being used. An
// alert about connection or access is an overlay: it hides the popup that it interrupts until it has closed.
class PopupManager : public engine::Component {
public:
    static inline bool isAnyPopupOpened = false;  // the camera then stays as it is

    // Which class is made for a kind. The kinds of this folder are known from the beginning.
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

    Template TemplateFor(PopupType type, const Options& extraOptions) const;
    Popup* Top() const;  // the one that answers
    void CleanPopup(engine::Ref<Popup>& popup);
    void BlockBehindTop();

    std::map<PopupType, Template> templates;
    std::vector<engine::Ref<Popup>> openedPopUp;  // the latest last
    engine::Ref<Popup> temporalPopup;             // the overlay
    engine::Ref<engine::SceneObject> blocker;
};

}  // namespace app
