// A grid of what people have stored: sorts and searches it, and fills the rows in sight.
#pragma once

#include "app/projects/project_scene_loader.h"
#include "app/selector/thumbnail_tile.h"

namespace app {

// Each kind of tile has its own grid, which fetches what they show.
class ButtonThumbnail : public engine::Component {
public:
    virtual engine::Promise<> Load(ProjectList list) = 0;  // a rejection's reason is for the user
    void ScrollAlong(engine::SceneObject& header);         // which stands above the tiles from now on
    void Clear() { Show({}); }
    bool Forget(const std::string& id);  // the others stay as they are sorted, searched and scrolled
    bool HasAny() const { return !all.empty(); }
    size_t ShownCount() const { return Shown().size(); }

    // The first two end a search. "Descending" is what the service calls A to Z, and the oldest first.
    void FilterByDate(bool isDescending);
    void FilterByName(bool isDescending);
    void FilterByProjectName(const std::string& text);  // anywhere in the name, or all of the id

    static int TilesPerRow(float width, float cell);

    void OnCreated() override;
    void OnAfterFrame() override;  // follows its width

protected:
    static constexpr int MOST_TILES = 4;  // in a row

    struct Entry {
        std::string name;
        std::time_t time;
        size_t index;  // in what the kind has fetched
        std::string id;
    };
    void Show(std::vector<Entry> entries);
    virtual void Fill(ThumbnailTile& tile, size_t index) = 0;
    virtual size_t DateCount() const = 0;  // on each of its tiles

    template <class Tile>
    static engine::build::Piece MakeList(engine::SceneObject& place) {
        engine::build::Piece row = engine::build::Grid(place, MOST_TILES, "Tiles").Hidden();
        for (int i = 0; i < MOST_TILES; ++i) Tile::Build(row);
        return MakeList(place, row);
    }

private:
    static engine::build::Piece MakeList(engine::SceneObject& place, engine::build::Piece row);
    template <class KeyOf>
    void SortBy(const KeyOf& keyOf, bool isAscending);
    void ShowRows(bool fromTop = true);
    void OnScrollItemFill(int rowIndex, engine::SceneObject& row);
    const std::vector<Entry>& Shown() const { return isSearching ? found : all; }

    std::vector<Entry> all, found;
    bool isSearching = false;
    int columns = 0;
    float shownWidth = 0, rowHeight = 0;
};

}  // namespace app
