// The rectangle of an interface element within that of its parent, y up. Whatever it answers is valid at
// once, also right after copying a template. The object's pose means nothing, except to a canvas in the
// scene.
#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "engine/math/shapes.h"
#include "engine/object/scene.h"

namespace engine {

class Canvas;
class Control;
class ElementGroup;
class ElementPart;
class LayoutGroup;

// Where an element gets its width or height from.
enum class Sizing {
    Own,      // it has been set
    Content,  // from its text, or from the children that its group arranges
    Fill,     // an equal share of what a group has left; the group's whole width in a column, height in a row
    Cover,    // from its content, but where no group arranges it at least what the parent has
};

struct Insets {
    float left = 0, right = 0, top = 0, bottom = 0;

    Insets() = default;
    Insets(float all) : left(all), right(all), top(all), bottom(all) {}
    Insets(float sides, float ends) : left(sides), right(sides), top(ends), bottom(ends) {}
    Insets(float left, float right, float top, float bottom)
        : left(left), right(right), top(top), bottom(bottom) {}
    bool operator==(const Insets&) const = default;
};

class RectTransform final : public Component {
public:
    // --- Placed by anchors: points of the parent, from (0, 0) at its lower left to (1, 1) ---
    Vector2 AnchorMin() const { return anchorMin; }
    Vector2 AnchorMax() const { return anchorMax; }
    Vector2 Pivot() const { return pivot; }  // the point that its position, scale and rotation mean
    RectTransform& SetAnchors(Vector2 min, Vector2 max);
    RectTransform& SetPivot(Vector2 point);
    Vector2 AnchoredPosition() const;  // from the anchors to the pivot
    RectTransform& SetAnchoredPosition(Vector2 position);
    Vector2 SizeDelta() const { return sizeDelta; }  // beyond the room between its anchors
    RectTransform& SetSizeDelta(Vector2 size);
    // The distances from the anchors inward.
    Insets GetInsets() const;
    RectTransform& SetInsets(Insets insets);
    RectTransform& SetLeft(float inset);
    RectTransform& SetRight(float inset);
    RectTransform& SetTop(float inset);
    RectTransform& SetBottom(float inset);
    // Both anchors and the pivot at one point: Pin({1, 1}, {-20, -20}) hangs it in the upper right.
    RectTransform& Pin(Vector2 point, Vector2 offset = {});
    RectTransform& Stretch(Insets insets = {});  // over the whole parent

    // --- Size ---
    Vector2 Size() const { return InParent().Size(); }
    RectTransform& SetSize(Vector2 size);  // whatever the anchors are
    RectTransform& SetWidth(float size);   // for elements whose anchors are one point
    RectTransform& SetHeight(float size);
    Sizing WidthFrom() const { return width; }
    Sizing HeightFrom() const { return height; }
    RectTransform& SetSizing(Sizing newWidth, Sizing newHeight);
    RectTransform& SetMaxWidth(float width);       // of its content, or of what it fills in a column; 0: none
    RectTransform& SetOutsideGroup(bool outside);  // its anchors count, whatever arranges its siblings

    Vector2 Scale() const { return scale; }  // negative ones mirror
    RectTransform& SetScale(Vector2 factors);
    float Rotation() const { return rotation; }  // degrees, counter-clockwise
    RectTransform& SetRotation(float degrees);
    // Hides what its children show outside of it; there they take no pointer either.
    bool IsMask() const { return mask; }
    RectTransform& SetMask(bool hidesOutside);

    // --- Where that is, before its own scale and rotation ---
    Rect InParent() const;  // from the parent's lower left corner
    // --- On the screen, from its lower left corner; also for elements of canvases in the scene ---
    Vector2 ToScreen(Vector2 point) const;  // a point of the element, from its own lower left corner
    std::optional<Vector2> FromScreen(Vector2 point) const;  // none where a canvas in the scene isn't hit
    Rect OnScreen() const;                                   // the box around it
    bool IsAt(Vector2 screenPoint) const;
    RectTransform& SetScreenPosition(Vector2 pivotOnScreen);

    RectTransform* Parent() const;
    // The shown ones, in the order of drawing.
    const std::vector<RectTransform*>& Children() const;
    uint32_t Number() const { return derived.number; }  // in ElementEvent; 0: the host doesn't show it

    void OnEnabled() override;
    void OnDisabled() override;
    void OnRearranged() override;

private:
    friend class Control;
    friend class ElementPart;
    friend class Interface;
    friend class LayoutGroup;

    void Moved();           // it may be elsewhere, or of another size
    void ContentChanged();  // so may be the room its content needs
    void ChildrenChanged();
    void PartsChanged();
    void MarkForShow();

    Rect ByAnchors(Vector2 parentSize) const;
    Vector2 AnchorPoint(Vector2 parentSize) const;  // where the pivot is without an offset
    bool IsArranged() const;                        // by a group around it
    void ArrangeChildren() const;
    float ContentWidth() const;
    float ContentHeight(float atWidth) const;
    Vector2 ToParent(Vector2 point) const;
    Vector2 FromParent(Vector2 point) const;

    Vector2 anchorMin{0.5f, 0.5f}, anchorMax{0.5f, 0.5f}, pivot{0.5f, 0.5f};
    Vector2 anchoredPosition, sizeDelta{100, 100};
    Vector2 scale{1, 1};
    float rotation = 0, maxWidth = 0;
    Sizing width = Sizing::Own, height = Sizing::Own;
    bool outsideGroup = false, mask = false;

    struct Parts {
        std::vector<ElementPart*> all;
        LayoutGroup* layout = nullptr;
        ElementGroup* group = nullptr;
        Control* control = nullptr;
        Canvas* canvas = nullptr;
    };
    const Parts& GetParts() const;

    // What follows from all this. It is remembered while the element is shown, since then every change is
    // told; before that it is worked out for each question.
    struct Derived {
        bool remembers = false;
        bool parentKnown = false, childrenKnown = false, partsKnown = false;
        RectTransform* parent = nullptr;
        std::vector<RectTransform*> children;
        Parts parts;

        bool rectKnown = false, arranged = false;
        Rect rect;                         // when arranged by a group, the group writes it
        Vector2 parentSize, arrangedSize;  // for which they hold
        float contentWidth = -1, contentHeight = -1, contentHeightAt = -1;

        // What the display knows.
        uint32_t number = 0;  // 0: nothing
        Rect shownRect;
        bool placeChanged = true, orderChanged = true, childrenMoved = true;
        bool changedBelow = true;  // in it or anywhere below; true above wherever it is true
    };
    // A copy works out its own.
    struct OwnDerived : Derived {
        OwnDerived() = default;
        OwnDerived(const OwnDerived&) : Derived() {}
        OwnDerived& operator=(const OwnDerived&) = delete;
    };
    mutable OwnDerived derived;
};

}  // namespace engine
