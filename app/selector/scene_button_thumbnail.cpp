/*
 * Loads a list of projects, keeps the records and hands the base grid an entry for each; Fill then
 * gives a tile the record at its index.
 */
#include "app/selector/scene_button_thumbnail.h"

#include "app/selector/scene_button.h"

namespace app {

SceneButtonThumbnail& SceneButtonThumbnail::Build(engine::SceneObject& place) {
    return MakeList<SceneButton>(place).Add<SceneButtonThumbnail>();
}

engine::Promise<> SceneButtonThumbnail::Load(ProjectList list) {
    const engine::Ref<SceneButtonThumbnail> self = *this;
    return ProjectSceneLoader::LoadProjects(list).Then([self](const SceneRecords& loaded) {
        // The grid may be gone by the time the records arrive.
        if (self) self->InitializeData(loaded);
    });
}

void SceneButtonThumbnail::InitializeData(const SceneRecords& newProjects) {
    projects = newProjects;
    std::vector<Entry> entries;
    // The third value is the record's position in projects, read before the entry is added: 0 for
    // the first.
    for (const SceneRecord& one : projects)
        entries.push_back({one->name, SceneButton::SecondsOf(*one), entries.size(), one->_id});
    Show(std::move(entries));
}

void SceneButtonThumbnail::Fill(ThumbnailTile& tile, size_t index) {
    static_cast<SceneButton&>(tile).SetSceneButtonJson(projects[index]);
}

}  // namespace app
