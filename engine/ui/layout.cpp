/*
 * Computes how much room rows, columns and grids want and where their children go. The preferred
 * sizes answer from the contents upwards; Arrange() then gets the real size and hands each child
 * its rectangle through Place(). Widths are settled before heights, because a text's height
 * depends on the width it gets. Both passes use the same helpers, so a group asks for the height
 * that its children need at the widths they will have.
 */
#include "engine/ui/layout.h"

#include <algorithm>
#include <cmath>

namespace engine {

Vector2 PointOf(Align align) {
    // The values count row by row from the top left, three to a row, and y points up: 0 gives {0,
    // 1}, 4 gives {0.5, 0.5}, 8 gives {1, 0}.
    const int place = static_cast<int>(align);
    return {static_cast<float>(place % 3) / 2, 1 - static_cast<float>(place / 3) / 2};
}

// --- What all groups share ---

LayoutGroup& LayoutGroup::SetPadding(Insets insets) {
    padding = insets;
    ContentChanged();
    return *this;
}

LayoutGroup& LayoutGroup::SetSpacing(Vector2 gaps) {
    spacing = gaps;
    ContentChanged();
    return *this;
}

LayoutGroup& LayoutGroup::SetAlignment(Align newAlign) {
    align = newAlign;
    ContentChanged();
    return *this;
}

LayoutGroup::Elements LayoutGroup::Arranged() const {
    // A copy, so that removing the children outside the group leaves the element's own list as it
    // is.
    Elements arranged = Element().Children();
    std::erase_if(arranged, [](const RectTransform* child) { return child->outsideGroup; });
    return arranged;
}

// A filling child takes what is available up to its maxWidth, where 0 means no limit: 300 with a
// limit of 200 gives 200. One sized by its content is cut to the available width, so its text has
// to wrap there.
float LayoutGroup::WidthOf(const RectTransform& child, float available) {
    if (child.width == Sizing::Own) return child.sizeDelta.x;
    if (child.width == Sizing::Fill) {
        return std::max(child.maxWidth > 0 ? std::min(available, child.maxWidth) : available, 0.0f);
    }
    return std::min(child.ContentWidth(), std::max(available, 0.0f));
}

// A negative available height means that it isn't known yet, as while measuring; a filling child
// then counts with the height of its content.
float LayoutGroup::HeightOf(const RectTransform& child, float width, float available) {
    if (child.height == Sizing::Own) return child.sizeDelta.y;
    if (child.height == Sizing::Fill && available >= 0) return available;
    return child.ContentHeight(width);
}

// A filling child counts with its content here, so that a group sized by its content still leaves
// room for it.
float LayoutGroup::NaturalWidth(const RectTransform& child) {
    return child.width == Sizing::Own ? child.sizeDelta.x : child.ContentWidth();
}

bool LayoutGroup::FillsWidth(const RectTransform& child) {
    return child.width == Sizing::Fill;
}
bool LayoutGroup::FillsHeight(const RectTransform& child) {
    return child.height == Sizing::Fill;
}

// topLeft is measured downwards from the top, the rectangle upwards from the lower left corner. In
// an element 100 high, a child 20 high placed 10 from the top gets y = 70. The element's size has
// to be settled before this.
void LayoutGroup::Place(RectTransform& child, Vector2 topLeft, Vector2 size) const {
    const float height = Element().Size().y;
    child.derived.rect = {topLeft.x, height - topLeft.y - size.y, size.x, size.y};
}

// --- A row ---

std::optional<float> RowLayout::PreferredWidth() const {
    const Elements children = Arranged();
    float width = padding.left + padding.right;
    for (const RectTransform* child : children) width += NaturalWidth(*child);
    // The check for empty matters: size() is unsigned, so 0 - 1 would be a huge number of gaps.
    if (!children.empty()) width += spacing.x * static_cast<float>(children.size() - 1);
    return width;
}

std::optional<float> RowLayout::PreferredHeight(float width) const {
    const Elements children = Arranged();
    // The same division as in Arrange(), so texts are measured at the widths they are going to
    // get.
    const std::vector<float> widths = Widths(children, width - padding.left - padding.right);
    float height = 0;
    for (size_t i = 0; i < children.size(); ++i)
        height = std::max(height, HeightOf(*children[i], widths[i], -1));
    return height + padding.top + padding.bottom;
}

// Where there isn't room for all, the longest text breaks into more lines.
static void GiveWay(const std::vector<RectTransform*>& children, std::vector<float>& widths, float lacking) {
    // The number of children stands for "none found"; if no child is sized by its content, the row
    // stays too wide. One child bears it all, down to 0: with 200 and 120 and 50 lacking, the
    // widths become 150 and 120.
    size_t longest = children.size();
    for (size_t i = 0; i < children.size(); ++i) {
        const bool canBreak = children[i]->WidthFrom() == Sizing::Content;
        if (canBreak && (longest == children.size() || widths[i] > widths[longest])) longest = i;
    }
    if (longest < children.size()) widths[longest] = std::max(widths[longest] - lacking, 0.0f);
}

// Children that don't fill take their natural width, the filling ones share the rest equally. With
// 300 available, a gap of 10 and one child of 80, a single filling child gets 210.
std::vector<float> RowLayout::Widths(const Elements& children, float available) const {
    std::vector<float> widths(children.size());
    if (!children.empty()) available -= spacing.x * static_cast<float>(children.size() - 1);
    int filling = 0;
    for (size_t i = 0; i < children.size(); ++i) {
        if (FillsWidth(*children[i])) {
            ++filling;
        } else {
            available -= widths[i] = NaturalWidth(*children[i]);
        }
    }
    for (size_t i = 0; i < children.size(); ++i) {
        // At least one child fills when this divides, so filling isn't 0 here.
        if (FillsWidth(*children[i])) widths[i] = std::max(available / static_cast<float>(filling), 0.0f);
    }
    // The filling children's shares were not subtracted, so this is negative when the others and
    // the gaps alone need too much. An excess of up to one unit is let pass without breaking a
    // text.
    if (available < -1) GiveWay(children, widths, -available);
    return widths;
}

void RowLayout::Arrange(Vector2 size) const {
    const Elements children = Arranged();
    const Vector2 inner = size - Vector2{padding.left + padding.right, padding.top + padding.bottom};
    const std::vector<float> widths = Widths(children, inner.x);
    // max() keeps the unsigned count from wrapping round in an empty row.
    float rest = inner.x - spacing.x * static_cast<float>(std::max<size_t>(children.size(), 1) - 1);
    for (const float width : widths) rest -= width;

    const Vector2 point = PointOf(align);
    // Room left over shifts the whole row: 40 left and centred starts it 20 further right. A row
    // that is too wide starts at the left padding whatever its alignment.
    float x = padding.left + std::max(rest, 0.0f) * point.x;
    for (size_t i = 0; i < children.size(); ++i) {
        const float height = HeightOf(*children[i], widths[i], inner.y);
        Place(*children[i], {x, padding.top + (inner.y - height) * (1 - point.y)}, {widths[i], height});
        x += widths[i] + spacing.x;
    }
}

// --- A column ---

std::optional<float> ColumnLayout::PreferredWidth() const {
    float width = 0;
    for (const RectTransform* child : Arranged()) width = std::max(width, NaturalWidth(*child));
    return width + padding.left + padding.right;
}

std::optional<float> ColumnLayout::PreferredHeight(float width) const {
    const Elements children = Arranged();
    const float inner = width - padding.left - padding.right;
    float height = padding.top + padding.bottom;
    // Filling children count with their content's height here, since there is no height to share
    // out yet.
    for (const RectTransform* child : children) height += HeightOf(*child, WidthOf(*child, inner), -1);
    if (!children.empty()) height += spacing.y * static_cast<float>(children.size() - 1);
    return height;
}

void ColumnLayout::Arrange(Vector2 size) const {
    const Elements children = Arranged();
    const Vector2 inner = size - Vector2{padding.left + padding.right, padding.top + padding.bottom};
    std::vector<Vector2> sizes;
    float rest = inner.y - spacing.y * static_cast<float>(std::max<size_t>(children.size(), 1) - 1);
    int filling = 0;
    for (const RectTransform* child : children) {
        const float width = WidthOf(*child, inner.x);
        // A filling child counts as 0 for now, so that rest ends up as what all of them share.
        const float height = FillsHeight(*child) ? 0 : HeightOf(*child, width, -1);
        filling += FillsHeight(*child);
        rest -= height;
        sizes.push_back({width, height});
    }

    const Vector2 point = PointOf(align);
    // In an inner height of 300 with gaps of 10, one child of 100 and two filling ones leave 180,
    // so 90 each.
    const float share = filling ? std::max(rest, 0.0f) / static_cast<float>(filling) : 0;
    // Filling children use up the rest, so there is nothing left for the alignment to shift.
    float y = padding.top + (filling ? 0 : std::max(rest, 0.0f) * (1 - point.y));
    for (size_t i = 0; i < children.size(); ++i) {
        if (FillsHeight(*children[i])) sizes[i].y = share;
        Place(*children[i], {padding.left + (inner.x - sizes[i].x) * point.x, y}, sizes[i]);
        y += sizes[i].y + spacing.y;
    }
}

// --- A grid ---

GridLayout& GridLayout::SetColumns(int count) {
    // Cell(), PreferredHeight() and Arrange() divide by the columns, so there has to be at least
    // one.
    columns = std::max(count, 1);
    ContentChanged();
    return *this;
}

GridLayout& GridLayout::SetCellSize(Vector2 size) {
    cellSize = size;
    ContentChanged();
    return *this;
}

Vector2 GridLayout::Cell(const Elements& children, float width) const {
    const float gaps = spacing.x * static_cast<float>(columns - 1);
    Vector2 cell = cellSize;
    // A cell width of 0 or less means an equal share: 320 without padding, in 3 columns with gaps
    // of 10, gives 100 each.
    if (cell.x <= 0) cell.x = (width - padding.left - padding.right - gaps) / static_cast<float>(columns);
    if (cell.y > 0) return cell;
    // Without a fixed height, the tallest child at this width sets the height of every cell, not
    // just of its own line. This needs cell.x to be final.
    for (const RectTransform* child : children) cell.y = std::max(cell.y, HeightOf(*child, cell.x, -1));
    return cell;
}

std::optional<float> GridLayout::PreferredWidth() const {
    float cell = cellSize.x;
    // The width isn't known yet, so the widest child stands in for the share that Cell() will work
    // out.
    if (cell <= 0) {
        for (const RectTransform* child : Arranged()) cell = std::max(cell, NaturalWidth(*child));
    }
    const auto count = static_cast<float>(columns);
    return padding.left + padding.right + cell * count + spacing.x * (count - 1);
}

std::optional<float> GridLayout::PreferredHeight(float width) const {
    const Elements children = Arranged();
    // Rounds up, so that a line begun counts as a whole one: 7 children in 3 columns give (7 + 2)
    // / 3 = 3 lines.
    const auto lines = static_cast<float>((children.size() + columns - 1) / columns);
    const float cells = lines > 0 ? Cell(children, width).y * lines + spacing.y * (lines - 1) : 0;
    return padding.top + padding.bottom + cells;
}

void GridLayout::Arrange(Vector2 size) const {
    const Elements children = Arranged();
    const Vector2 cell = Cell(children, size.x);
    for (size_t i = 0; i < children.size(); ++i) {
        const auto column = static_cast<float>(i % columns), line = static_cast<float>(i / columns);
        Place(*children[i],
              {padding.left + column * (cell.x + spacing.x), padding.top + line * (cell.y + spacing.y)},
              cell);
    }
}

}  // namespace engine
