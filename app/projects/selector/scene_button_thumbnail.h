// The projects of a grid: sorts and searches them, and fills the rows in sight.
#pragma once

#include "app/projects/selector/project_scene_loader.h"
#include "engine/ui/build.h"

namespace app {

class SceneButtonThumbnail : public engine::Component {
public:
    static SceneButtonThumbnail& Build(engine::SceneObject& place);

    void InitializeData(SceneRecords projects);
    bool HasAny() const { return !projects.empty(); }
    bool IsShowingAny() const { return !Shown().empty(); }

    // The first two end a search. "Descending" is what the service calls A to Z, and the oldest first.
    void FilterByDate(bool isDescending);
    void FilterByName(bool isDescending);
    void FilterByProjectName(const std::string& text);  // anywhere in the name

    static int TilesPerRow(float width, float cell);

    void OnAfterFrame() override;  // follows its width

private:
    template <class KeyOf>
    void SortBy(const KeyOf& keyOf, bool isAscending);
    void ShowRows(bool fromTop = true);
    void OnScrollItemFill(int rowIndex, engine::SceneObject& row);
    const SceneRecords& Shown() const { return isSearching ? found : projects; }

    SceneRecords projects, found;
    bool isSearching = false;
    int columns = 0;
    float shownWidth = 0, rowHeight = 0;
};

}  // namespace app
