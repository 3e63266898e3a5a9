/*
 * Works out the place of every row in advance but keeps objects just for those near the window.
 * Show fills tops and sizes the content; ShowRowsInSight then picks the range of rows, takes
 * objects back through spare and has onFill fill them. OnAfterFrame repeats this when the scroll
 * view has moved or changed its height, and lays out anew when the header's height has changed.
 * Place, template, columns and heights must be set before Show, which reads them.
 */
#include "engine/ui/row_list.h"

#include <algorithm>

#include "engine/ui/control.h"
#include "engine/ui/element_group.h"

namespace engine {

RowList& RowList::SetPlace(SceneObject& element) {
    place = element;
    return *this;
}

RowList& RowList::SetTemplate(SceneObject* row) {
    rowTemplate = row;
    row->SetActive(false);
    return *this;
}

// At least 1, since Show divides by it; above 1 the template needs that many children, which
// NumberThings reaches by index.
RowList& RowList::SetColumns(int count) {
    columns = count;
    return *this;
}

RowList& RowList::SetRowHeight(float newHeight) {
    height = newHeight;
    // Show would otherwise prefer the function to the fixed height.
    heightOf = nullptr;
    return *this;
}

RowList& RowList::SetRowHeight(std::function<float(int)> newHeightOf) {
    heightOf = std::move(newHeightOf);
    return *this;
}

RowList& RowList::SetSpacing(float gap) {
    spacing = gap;
    return *this;
}

RowList& RowList::SetHeader(SceneObject& element) {
    element.SetParent(&Get<ScrollView>()->Content()->Owner());
    element.SetIndex(0);
    header = element.Get<RectTransform>();
    header->SetAnchors({0, 1}, {1, 1}).SetPivot({0.5f, 1}).SetAnchoredPosition({});
    return *this;
}

void RowList::Show(int thingCount, bool fromTop) {
    things = thingCount;
    place->GetOrAdd<ElementGroup>().SetPlaceInList(0, things);
    // Rounded up, so that a partly filled row counts: 10 things in 3 columns give (10 + 2) / 3 = 4
    // rows.
    const int count = (things + columns - 1) / columns;
    tops.clear();
    float top = rowsTop = HeaderHeight();
    for (int i = 0; i < count; ++i) {
        tops.push_back(top);
        top += (heightOf ? heightOf(i) : height) + spacing;
    }
    // The end of the last row has no gap after it: three rows of 48 with gaps of 8 give 0, 56, 112
    // and 160.
    if (count > 0) tops.push_back(top - spacing);

    auto& scroll = *Get<ScrollView>();
    scroll.Content()
        ->SetSizing(Sizing::Fill, Sizing::Own)
        .SetSizeDelta({0, tops.empty() ? top : tops.back()});
    // Comes after the new size, to which SetOffset clamps; passing the old offset again pulls it
    // back when the list got shorter.
    scroll.SetOffset(fromTop ? Vector2{} : scroll.Offset());
    Refill();
}

void RowList::Refill() {
    ShowRowsInSight(true);
}

SceneObject* RowList::Row(int index) const {
    const auto found =
        std::find_if(shown.begin(), shown.end(), [index](const Shown& row) { return row.index == index; });
    return found == shown.end() ? nullptr : found->object.Get();
}

void RowList::OnAfterFrame() {
    if (rowsTop != HeaderHeight()) Show(things, false);
    const auto& scroll = *Get<ScrollView>();
    if (scroll.Offset().y != seenFrom || scroll.Element().Size().y != seenHeight) ShowRowsInSight();
}

SceneObject& RowList::TakeRow() {
    while (!spare.empty()) {
        const Ref<SceneObject> row = spare.back();
        spare.pop_back();
        // A spare row may have been destroyed since, so its reference is tested.
        if (row) return *row;
    }
    SceneObject& row = Scene::Copy(*rowTemplate, place.Get());
    row.Get<RectTransform>()->SetAnchors({0, 1}, {1, 1}).SetPivot({0.5f, 1});
    return row;
}

void RowList::NumberThings(int index, SceneObject& row) const {
    if (columns == 1) {
        row.GetOrAdd<ElementGroup>().SetPlaceInList(index + 1, things);
        return;
    }
    for (int i = 0; i < columns; ++i) {
        // Counted from 1 across the rows: with 10 things in 3 columns, row 3 holds number 10, and
        // its other two places get 0 of 0.
        const int number = index * columns + i + 1;
        const bool isThere = number <= things;
        row.Children()[static_cast<size_t>(i)]->GetOrAdd<ElementGroup>().SetPlaceInList(isThere ? number : 0,
                                                                                        isThere ? things : 0);
    }
}

// From a row in which all is switched off Tab would leave the list.
static bool EndsWayOfKeyboard(const SceneObject& row) {
    const auto controls = row.GetAllBelow<Control>();
    // A row without controls doesn't count, or a list of plain text would be built to its end.
    return !controls.empty() && std::none_of(controls.begin(), controls.end(),
                                             [](const Control* one) { return one->IsInteractable(); });
}

// Each stays where it was, so that the keyboard does too.
void RowList::ShowRowsInSight(bool areOutdated) {
    const auto& scroll = *Get<ScrollView>();
    seenFrom = scroll.Offset().y;
    seenHeight = scroll.Element().Size().y;
    // One more on each side, so that the keyboard reaches what lies beyond the edge.
    const auto rowAt = [this](float y) {
        return static_cast<int>(std::upper_bound(tops.begin(), tops.end(), y) - tops.begin()) - 1;
    };
    // With rows of 48, no gaps, an offset of 100 and a window of 200, rowAt gives 2 and 6, so rows
    // 1 to 7 are shown.
    int first = std::max(rowAt(seenFrom) - 1, 0);
    int end = std::min(rowAt(seenFrom + seenHeight) + 2, Count());

    std::vector<Shown> before = std::exchange(shown, {});
    std::erase_if(before, [&](const Shown& row) {
        if (row.index >= first && row.index < end && row.object) return false;
        spare.push_back(row.object);
        return true;
    });
    const auto show = [&](int index) -> Shown {
        const auto kept = std::find_if(before.begin(), before.end(),
                                       [index](const Shown& row) { return row.index == index; });
        // A row still in range is left untouched unless its contents are outdated; then the same
        // object is filled again.
        if (kept != before.end() && !areOutdated) return *kept;
        SceneObject& row = kept != before.end() ? *kept->object : TakeRow();
        const float top = tops[static_cast<size_t>(index)];
        // The next top includes the gap, which is taken off again; the entry after the last row
        // has none.
        const float bottom = tops[static_cast<size_t>(index) + 1] - (index + 1 < Count() ? spacing : 0);
        row.Get<RectTransform>()->SetSizing(Sizing::Own, Sizing::Own).SetSizeDelta({0, bottom - top});
        row.Get<RectTransform>()->SetAnchoredPosition({0, -top});
        row.SetActive(true);
        // The row already has its size and place and is active here, but Row(index) doesn't find
        // it until it has been added to shown.
        onFill.Raise(index, row);
        NumberThings(index, row);
        return {index, row};
    };
    for (int index = first; index < end; ++index) shown.push_back(show(index));
    while (end < Count() && EndsWayOfKeyboard(*shown.back().object)) shown.push_back(show(end++));
    while (first > 0 && EndsWayOfKeyboard(*shown.front().object)) shown.insert(shown.begin(), show(--first));
    // Comes last, so that a row which TakeRow has just reused isn't switched off and on again.
    for (const auto& row : spare) {
        if (row) row->SetActive(false);
    }
    // Keyboard and screen reader go through the rows in their order.
    for (int i = 0; i < static_cast<int>(shown.size()); ++i) {
        SceneObject& row = *shown[static_cast<size_t>(i)].object;
        if (row.Index() != i) row.SetIndex(i);
    }
}

}  // namespace engine
