#include "engine/ui/row_list.h"

#include <algorithm>

#include "engine/ui/control.h"

namespace engine {

RowList& RowList::SetTemplate(SceneObject* row) {
    rowTemplate = row;
    row->SetActive(false);
    return *this;
}

RowList& RowList::SetRowHeight(float newHeight) {
    height = newHeight;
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

void RowList::Show(int count, bool fromTop) {
    tops.clear();
    float top = rowsTop = HeaderHeight();
    for (int i = 0; i < count; ++i) {
        tops.push_back(top);
        top += (heightOf ? heightOf(i) : height) + spacing;
    }
    if (count > 0) tops.push_back(top - spacing);

    auto& scroll = *Get<ScrollView>();
    scroll.Content()
        ->SetSizing(Sizing::Fill, Sizing::Own)
        .SetSizeDelta({0, tops.empty() ? top : tops.back()});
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
    if (rowsTop != HeaderHeight()) Show(Count(), false);
    const auto& scroll = *Get<ScrollView>();
    if (scroll.Offset().y != seenFrom || scroll.Element().Size().y != seenHeight) ShowRowsInSight();
}

SceneObject& RowList::TakeRow() {
    while (!spare.empty()) {
        const Ref<SceneObject> row = spare.back();
        spare.pop_back();
        if (row) return *row;
    }
    SceneObject& row = Scene::Copy(*rowTemplate, &Get<ScrollView>()->Content()->Owner());
    row.Get<RectTransform>()->SetAnchors({0, 1}, {1, 1}).SetPivot({0.5f, 1});
    return row;
}

// From a row in which all is switched off Tab would leave the list.
static bool EndsWayOfKeyboard(const SceneObject& row) {
    const auto controls = row.GetAllBelow<Control>();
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
        if (kept != before.end() && !areOutdated) return *kept;
        SceneObject& row = kept != before.end() ? *kept->object : TakeRow();
        const float top = tops[static_cast<size_t>(index)];
        const float bottom = tops[static_cast<size_t>(index) + 1] - (index + 1 < Count() ? spacing : 0);
        row.Get<RectTransform>()->SetSizing(Sizing::Own, Sizing::Own).SetSizeDelta({0, bottom - top});
        row.Get<RectTransform>()->SetAnchoredPosition({0, -top});
        row.SetActive(true);
        onFill.Raise(index, row);
        return {index, row};
    };
    for (int index = first; index < end; ++index) shown.push_back(show(index));
    while (end < Count() && EndsWayOfKeyboard(*shown.back().object)) shown.push_back(show(end++));
    while (first > 0 && EndsWayOfKeyboard(*shown.front().object)) shown.insert(shown.begin(), show(--first));
    for (const auto& row : spare) {
        if (row) row->SetActive(false);
    }
    // Keyboard and screen reader go through the rows in their order.
    for (size_t i = 0; i < shown.size(); ++i) {
        const auto place = static_cast<int>(i) + (header ? 1 : 0);
        if (shown[i].object->Index() != place) shown[i].object->SetIndex(place);
    }
}

}  // namespace engine
