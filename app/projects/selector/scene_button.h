// A project in the grid: its picture opens it, smaller buttons change the picture of an own demo and
// delete it.
#pragma once

#include "app/projects/selector/project_scene_loader.h"
#include "engine/ui/build.h"

namespace app {

// Scrolling gives it one project after another; what was asked for an earlier one is then dropped.
class SceneButton : public engine::Component {
public:
    static constexpr engine::Vector2 PICTURE{325, 190};  // the shape that pictures of projects have
    static constexpr float CAPTION_HEIGHT = 52;          // below it
    static constexpr float TAP_DISTANCE = 8;             // a finger that moves further doesn't open it

    static SceneButton& Build(engine::SceneObject& row);

    void SetSceneButtonJson(const SceneRecord& project);

    // What the service writes as a time: seconds since 1970; 0 when it isn't that.
    static double SecondsOf(const std::string& timestamp);

    void OnCreated() override;

private:
    void UpdateButton();
    void SetThumbnail();
    void ShowThumbnail(const engine::Shared<engine::Sprite>& picture);
    void OpenProject();
    void DeleteButton();
    void OnThumbnailUpdaterButtonPressed();
    std::string NameOfProject() const;

    engine::Ref<engine::Button> m_button, thumbnailUpdaterButton, deleteButton;
    engine::Ref<engine::Image> m_image;
    engine::Ref<engine::SceneObject> placeholder, unsavedMark;
    engine::Ref<engine::Label> m_name, m_creationDdate;
    SceneRecord m_sceneLowJSon;
};

}  // namespace app
