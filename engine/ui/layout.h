// Groups that place their children: in a row, in a column, in a grid. Hidden children take no room.
#pragma once

#include "engine/ui/element_part.h"

namespace engine {

// The nine places of something smaller within something larger.
enum class Align { TopLeft, Top, TopRight, Left, Center, Right, BottomLeft, Bottom, BottomRight };
Vector2 PointOf(Align align);  // {0, 1} for the top left

class LayoutGroup : public ElementPart {
public:
    const Insets& Padding() const { return padding; }
    LayoutGroup& SetPadding(Insets insets);
    Vector2 Spacing() const { return spacing; }  // between columns and between rows
    LayoutGroup& SetSpacing(Vector2 gaps);
    LayoutGroup& SetSpacing(float gap) { return SetSpacing({gap, gap}); }
    Align Alignment() const { return align; }
    LayoutGroup& SetAlignment(Align newAlign);

protected:
    using Elements = std::vector<RectTransform*>;
    Elements Arranged() const;  // the children that this group places
    static float WidthOf(const RectTransform& child, float available);
    static float HeightOf(const RectTransform& child, float width,
                          float available);                 // -1: as much as it needs
    static float NaturalWidth(const RectTransform& child);  // however much there is
    static bool FillsWidth(const RectTransform& child);
    static bool FillsHeight(const RectTransform& child);
    void Place(RectTransform& child, Vector2 topLeft, Vector2 size) const;

    Insets padding;
    Vector2 spacing;
    Align align = Align::TopLeft;

private:
    friend class RectTransform;
    virtual void Arrange(Vector2 size) const = 0;
};

class RowLayout final : public LayoutGroup {
    std::optional<float> PreferredWidth() const override;
    std::optional<float> PreferredHeight(float width) const override;
    void Arrange(Vector2 size) const override;
    std::vector<float> Widths(const Elements& children, float available) const;
};

class ColumnLayout final : public LayoutGroup {
    std::optional<float> PreferredWidth() const override;
    std::optional<float> PreferredHeight(float width) const override;
    void Arrange(Vector2 size) const override;
};

// Cells of equal size, line by line from the top.
class GridLayout final : public LayoutGroup {
public:
    int Columns() const { return columns; }
    GridLayout& SetColumns(int count);
    // 0: the cells share the width; as high as the highest child.
    GridLayout& SetCellSize(Vector2 size);

private:
    std::optional<float> PreferredWidth() const override;
    std::optional<float> PreferredHeight(float width) const override;
    void Arrange(Vector2 size) const override;
    Vector2 Cell(const Elements& children, float width) const;

    int columns = 2;
    Vector2 cellSize;
};

}  // namespace engine
