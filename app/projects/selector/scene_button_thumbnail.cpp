#include "app/projects/selector/scene_button_thumbnail.h"

#include <algorithm>
#include <cmath>

#include "app/catalogue/category_words.h"
#include "app/core/utils.h"
#include "app/projects/selector/thumbnail_buttons_row.h"

namespace app {

using namespace engine::build;
using engine::Vector2;

constexpr float CELL = 200;     // the least width of a tile, where there is room for one more
constexpr Vector2 GAP{18, 18};  // between tiles
constexpr float FOCUS = 4;      // around them, for the mark of the keyboard

SceneButtonThumbnail& SceneButtonThumbnail::Build(engine::SceneObject& place) {
    Piece row = ThumbnailButtonsRow::MakeTemplate(place);
    row.Padding(FOCUS).Gap(GAP);
    Piece list = Rows(place, row, 0).Stretch({-FOCUS, -FOCUS, -FOCUS, 0});
    auto& grid = list.Add<SceneButtonThumbnail>();
    list.Get<engine::RowList>().onFill.Add(&grid, &SceneButtonThumbnail::OnScrollItemFill);
    return grid;
}

// --- Which projects, and in which order ---

void SceneButtonThumbnail::InitializeData(SceneRecords newProjects) {
    projects = std::move(newProjects);
    isSearching = false;
    ShowRows();
}

void SceneButtonThumbnail::FilterByProjectName(const std::string& text) {
    isSearching = !text.empty();
    found.clear();
    const std::string wanted = LowerCase(text);
    std::copy_if(
        projects.begin(), projects.end(), std::back_inserter(found),
        [&wanted](const SceneRecord& one) { return LowerCase(one->name).find(wanted) != std::string::npos; });
    ShowRows();
}

template <class KeyOf>
void SceneButtonThumbnail::SortBy(const KeyOf& keyOf, bool isAscending) {
    using Key = decltype(keyOf(*projects.front()));
    std::vector<std::pair<Key, SceneRecord>> keyed;
    for (SceneRecord& one : projects) keyed.emplace_back(keyOf(*one), std::move(one));
    std::stable_sort(keyed.begin(), keyed.end(), [isAscending](const auto& one, const auto& other) {
        return isAscending ? one.first < other.first : other.first < one.first;
    });
    for (size_t i = 0; i < keyed.size(); ++i) projects[i] = std::move(keyed[i].second);
    InitializeData(std::move(projects));
}

void SceneButtonThumbnail::FilterByDate(bool isDescending) {
    SortBy([](const SceneLowJSon& one) { return SceneButton::SecondsOf(one.createTimestamp); }, isDescending);
}

// As in a dictionary: whatever the case, and accents only where nothing else differs.
void SceneButtonThumbnail::FilterByName(bool isDescending) {
    const auto keyOf = [](const SceneLowJSon& one) {
        std::string plain = one.name;
        Utils::ValidateFileNameChars(plain);
        return std::pair(LowerCase(plain), LowerCase(one.name));
    };
    SortBy(keyOf, isDescending);
}

// --- Its rows ---

int SceneButtonThumbnail::TilesPerRow(float width, float cell) {
    if (width > 4 * cell) return 4;
    return width > 2 * cell ? 3 : 2;
}

void SceneButtonThumbnail::OnAfterFrame() {
    if (Get<engine::RectTransform>()->Size().x != shownWidth) ShowRows(false);
}

void SceneButtonThumbnail::ShowRows(bool fromTop) {
    shownWidth = Get<engine::RectTransform>()->Size().x;
    const float width = shownWidth - 2 * FOCUS;
    columns = TilesPerRow(width, CELL);
    const float tile = (width - GAP.x * static_cast<float>(columns - 1)) / static_cast<float>(columns);
    rowHeight =
        std::round(tile * SceneButton::PICTURE.y / SceneButton::PICTURE.x) + SceneButton::CAPTION_HEIGHT;

    const int count = static_cast<int>(Shown().size());
    Get<engine::RowList>()
        ->SetRowHeight(rowHeight + 2 * FOCUS)
        .SetSpacing(GAP.y - 2 * FOCUS)
        .Show((count + columns - 1) / columns, fromTop);
}

void SceneButtonThumbnail::OnScrollItemFill(int rowIndex, engine::SceneObject& row) {
    row.Get<engine::GridLayout>()->SetColumns(columns).SetCellSize({0, rowHeight});
    auto& tiles = *row.Get<ThumbnailButtonsRow>();
    for (int i = 0; i < ThumbnailButtonsRow::MOST_TILES; ++i) {
        const auto index = static_cast<size_t>(rowIndex * columns + i);
        const bool isThere = i < columns && index < Shown().size();
        tiles.UpdateRowByIndex(i, isThere ? Shown()[index] : nullptr);
    }
}

}  // namespace app
