/*
 * Sorts and searches a list of entries and lays the result out as rows of tiles. A new order,
 * search text or width leads to ShowRows, which works out the columns and the row height and tells
 * the RowList how many entries there are. The RowList then has its rows filled by
 * OnScrollItemFill, which reads the entries through Shown(). Sorting works on the full list and so
 * ends a search.
 */
#include "app/selector/button_thumbnail.h"

#include <algorithm>
#include <cmath>

#include "app/core/texts/lower_case.h"
#include "app/selector/order_scene_project_button.h"
#include "app/selector/selector_layout.h"

namespace app {

using namespace engine::build;
using engine::Vector2;

constexpr float CELL = 200;     // the least width of a tile, where there is room for one more
constexpr Vector2 GAP{18, 18};  // between tiles
constexpr float FOCUS = 4;      // around them, for the mark of the keyboard
constexpr float LEFT = OrderSceneProjectButton::SIDE, RIGHT = FOCUS + SelectorLayout::HANDLE;

// The list reaches beyond its place by as much as the rows are padded at the left, right and top,
// so the tiles still line up with the edges of the place while the focus mark has room around
// them.
Piece ButtonThumbnail::MakeList(engine::SceneObject& place, Piece row) {
    row.Padding({LEFT, RIGHT, FOCUS, FOCUS}).Gap(GAP);
    return Rows(place, row, 0).Stretch({-LEFT, -RIGHT, -FOCUS, 0});
}

void ButtonThumbnail::OnCreated() {
    Get<engine::RowList>()->onFill.Add(this, &ButtonThumbnail::OnScrollItemFill);
}

void ButtonThumbnail::ScrollAlong(engine::SceneObject& header) {
    Get<engine::RowList>()->SetHeader(header);
    header.Get<engine::RectTransform>()
        ->SetSizing(engine::Sizing::Own, engine::Sizing::Content)
        .SetInsets({LEFT, RIGHT, 0, 0});
}

// --- What it shows, and in which order ---

void ButtonThumbnail::Show(std::vector<Entry> entries) {
    all = std::move(entries);
    isSearching = false;
    ShowRows();
}

void ButtonThumbnail::FilterByProjectName(const std::string& text) {
    isSearching = !text.empty();
    found.clear();
    const std::string wanted = WithoutAccents(text);
    std::copy_if(all.begin(), all.end(), std::back_inserter(found), [&](const Entry& one) {
        return WithoutAccents(one.name).find(wanted) != std::string::npos || one.id == text;
    });
    ShowRows();
}

bool ButtonThumbnail::Forget(const std::string& id) {
    const auto isIt = [&](const Entry& one) { return one.id == id; };
    std::erase_if(found, isIt);
    if (std::erase_if(all, isIt) == 0) return false;
    ShowRows(false);
    return true;
}

template <class KeyOf>
void ButtonThumbnail::SortBy(const KeyOf& keyOf, bool isAscending) {
    using Key = decltype(keyOf(all.front()));
    std::vector<std::pair<Key, Entry>> keyed;
    // std::move is merely a cast here, so keyOf still reads a full entry; the pair's constructor
    // empties it afterwards.
    for (Entry& one : all) keyed.emplace_back(keyOf(one), std::move(one));
    // Descending swaps the operands instead of negating the test, which keeps the ordering strict
    // and leaves entries with equal keys in their earlier order.
    std::stable_sort(keyed.begin(), keyed.end(), [isAscending](const auto& one, const auto& other) {
        return isAscending ? one.first < other.first : other.first < one.first;
    });
    for (size_t i = 0; i < keyed.size(); ++i) all[i] = std::move(keyed[i].second);
    Show(std::move(all));
}

void ButtonThumbnail::FilterByDate(bool isDescending) {
    SortBy([](const Entry& one) { return one.time; }, isDescending);
}

// As in a dictionary: whatever the case, and accents only where nothing else differs.
void ButtonThumbnail::FilterByName(bool isDescending) {
    SortBy([](const Entry& one) { return std::pair(WithoutAccents(one.name), LowerCase(one.name)); },
           isDescending);
}

// --- Its rows ---

int ButtonThumbnail::TilesPerRow(float width, float cell) {
    if (width > 4 * cell) return 4;
    return width > 2 * cell ? 3 : 2;
}

void ButtonThumbnail::OnAfterFrame() {
    if (Get<engine::RectTransform>()->Size().x != shownWidth) ShowRows(false);
}

void ButtonThumbnail::ShowRows(bool fromTop) {
    shownWidth = Get<engine::RectTransform>()->Size().x;
    const float width = shownWidth - LEFT - RIGHT;
    columns = TilesPerRow(width, CELL);
    const float tile = (width - GAP.x * static_cast<float>(columns - 1)) / static_cast<float>(columns);
    rowHeight = std::round(tile * ThumbnailTile::PICTURE.y / ThumbnailTile::PICTURE.x) +
                ThumbnailTile::CaptionHeight(DateCount());

    // The row's padding adds FOCUS above and below, and the spacing takes the same 8 off again:
    // rowHeight + 8 + 10 leaves the tiles 18 apart, as GAP.y asks.
    Get<engine::RowList>()
        ->SetColumns(columns)
        .SetRowHeight(rowHeight + 2 * FOCUS)
        .SetSpacing(GAP.y - 2 * FOCUS)
        .Show(static_cast<int>(Shown().size()), fromTop);
}

void ButtonThumbnail::OnScrollItemFill(int rowIndex, engine::SceneObject& row) {
    row.Get<engine::GridLayout>()->SetColumns(columns).SetCellSize({0, rowHeight});
    for (int i = 0; i < MOST_TILES; ++i) {
        engine::SceneObject& tile = *row.Children().at(static_cast<size_t>(i));
        // With 3 columns, row 2 shows entries 6 to 8 and hides its fourth tile.
        const auto index = static_cast<size_t>(rowIndex * columns + i);
        const bool isThere = i < columns && index < Shown().size();
        tile.SetActive(isThere);
        // Sorting and searching move entries about, so Fill gets the index in the fetched data and
        // not the position in the grid.
        if (isThere) Fill(*tile.Get<ThumbnailTile>(), Shown()[index].index);
    }
}

}  // namespace app
