// A scroll view's content with thousands of rows, of which only those in sight exist. Assistive technology is
// told how many there are.
#pragma once

#include "engine/ui/scroll_view.h"

namespace engine {

// On the same object as the scroll view. Rows are copies of a template and come back with other numbers:
//     list.onFill.Add(this, &Catalogue::FillRow);   list.SetTemplate(row);   list.Show(records.size());
class RowList final : public Component {
public:
    RowList& SetPlace(SceneObject& element);  // over the scroll view's whole content, for rows alone
    RowList& SetTemplate(SceneObject* row);   // hides it
    RowList& SetColumns(int count);           // things in a row, its first children; usually it is one itself
    RowList& SetRowHeight(float height);
    RowList& SetRowHeight(std::function<float(int)> heightOf);
    RowList& SetSpacing(float gap);
    RowList& SetHeader(SceneObject& element);  // takes it in above the rows, to scroll along with them

    Event<int, SceneObject&> onFill;

    int Count() const { return static_cast<int>(tops.empty() ? 0 : tops.size() - 1); }  // of rows
    void Show(int thingCount, bool fromTop = true);
    void Refill();                      // the same number of rows, other contents
    SceneObject* Row(int index) const;  // null while out of sight

    void OnAfterFrame() override;

private:
    void ShowRowsInSight(bool areOutdated = false);
    SceneObject& TakeRow();
    void NumberThings(int index, SceneObject& row) const;

    struct Shown {
        int index;
        Ref<SceneObject> object;
    };
    float HeaderHeight() const { return header ? header->Size().y : 0; }

    Ref<SceneObject> place, rowTemplate;
    Ref<RectTransform> header;
    std::function<float(int)> heightOf;
    int columns = 1, things = 0;
    float height = 48, spacing = 0;
    float rowsTop = 0;         // where they begin
    std::vector<float> tops;   // of every row, and the end of the last
    std::vector<Shown> shown;  // in order
    std::vector<Ref<SceneObject>> spare;
    float seenFrom = -1, seenHeight = -1;
};

}  // namespace engine
