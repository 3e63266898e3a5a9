// A project in the grid. An own demo's picture can be changed.
#pragma once

#include "app/projects/project_scene_loader.h"
#include "app/selector/thumbnail_tile.h"

namespace app {

class SceneButton final : public ThumbnailTile {
public:
    static void Build(engine::SceneObject& row);

    void SetSceneButtonJson(const SceneRecord& project);

    static std::string NameOf(const SceneLowJSon& project);
    static std::time_t SecondsOf(const SceneLowJSon& project);  // when it was made; 0: nobody knows
    static std::string DateOf(const SceneLowJSon& project);     // of its last change

    void OnCreated() override;

private:
    void UpdateButton();
    void SetThumbnail();
    void Open() override;
    void Delete() override;
    void OnThumbnailUpdaterButtonPressed();

    engine::Ref<engine::Button> thumbnailUpdaterButton;
    SceneRecord m_sceneLowJSon;
};

}  // namespace app
