// The hint bubble over the editor.
#pragma once

#include <string>

#include "engine/object/singleton.h"
#include "engine/ui/build.h"

namespace app {

// Says of an element, such as a panel's header, that hints stand beside or below it, never over it:
//     header.Add<ClearOfHints>();
class ClearOfHints final : public engine::Component {
public:
    void OnEnabled() override;
    void OnDisabled() override;
};

// Shows the text of a localisation key, until it is closed or for some time. While a timed hint stands,
// further ones are dropped.
class HintPopupController : public engine::Singleton<HintPopupController> {
public:
    enum class Kind { Advice, Refusal };  // the latter says why something wasn't done

    float timeForLimitedMessages = 2.5f;  // seconds

    void ShowHintPopupLocation(const std::string& newLocationKey, Kind kind = Kind::Advice);
    // Shown or not.
    void SetHintPopupLocationText(const std::string& newLocationKey, Kind kind = Kind::Advice);
    // For so many seconds; 0: as long as such hints usually stay. Then the text before it is back, out of
    // sight.
    void SetHintPopupLocationTextForALimitedTime(const std::string& newLocationKey, float limitedTime);
    void Refuse(const std::string& reasonKey, float seconds);  // in the same way
    void CloseHintPopup();
    void CloseHintPopup(const std::string& locationKey);  // if it still says that
    engine::Rect OnScreen() const;                        // empty while there is none

    void OnCreated() override;
    void OnFrame() override;

private:
    void StandClear();
    void LowerBy(float height);
    void Drop();  // into its place
    void ShowForALimitedTime(const std::string& key, float seconds, Kind kind);
    engine::Routine ShowFor(std::string key, float seconds, Kind kind);

    engine::Ref<engine::SceneObject> _content;
    engine::Ref<engine::Label> _hintText;
    engine::Ref<engine::Icon> icon;
    engine::Ref<engine::Button> closeButton;
    std::string shownKey;
    float lowered = 0;  // from its usual place
    float width = 0;    // the most that it takes
    bool isInBar = false;
    engine::RoutineHandle changeTextCoroutine;
};

}  // namespace app
