/*
 * Works out where an element lies: from its anchors, pivot and size, or from the layout group of
 * its parent. Results are kept in derived and worked out when somebody asks. Setters only mark
 * what is outdated, and ContentChanged passes that on upwards as long as a parent's layout depends
 * on it. Sizes aren't passed downwards; children compare the parent's size when they are asked.
 * Results are kept only while derived.remembers is set, which OnEnabled does, since changes before
 * that aren't reported. Points go to the screen and back through the chain of parents.
 */
#include "engine/ui/rect_transform.h"

#include <cmath>

#include "engine/host.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/element_group.h"
#include "engine/ui/interface.h"
#include "engine/ui/layout.h"

namespace engine {

// --- Settings ---

RectTransform& RectTransform::SetAnchors(Vector2 min, Vector2 max) {
    anchorMin = min;
    anchorMax = max;
    Moved();
    return *this;
}

RectTransform& RectTransform::SetPivot(Vector2 point) {
    // The anchored position stays as it is, so the element itself moves: with a width of 50, a
    // pivot going from 0 to 1 shifts it 50 to the left.
    pivot = point;
    Moved();
    return *this;
}

Vector2 RectTransform::AnchoredPosition() const {
    // In a group the stored position plays no part, so it is worked out backwards from the rect
    // the group gave: the pivot's place less the anchor point.
    if (!IsArranged()) return anchoredPosition;
    const Rect rect = InParent();
    return Vector2{rect.x, rect.y} + pivot * rect.Size() - AnchorPoint(Parent()->Size());
}

RectTransform& RectTransform::SetAnchoredPosition(Vector2 position) {
    if (anchoredPosition == position) return *this;
    anchoredPosition = position;
    Moved();
    return *this;
}

RectTransform& RectTransform::SetSizeDelta(Vector2 size) {
    if (sizeDelta == size) return *this;
    sizeDelta = size;
    Moved();
    return *this;
}

Insets RectTransform::GetInsets() const {
    // The reverse of SetInsets. The insets are distances from the anchors, and thus from the
    // parent's borders only where the anchors lie on them. With a position of -1, a size of -8 and
    // a pivot of 0.5, lower is 3 and upper -5: 3 from the left, 5 from the right.
    const Vector2 lower = anchoredPosition - sizeDelta * pivot, upper = lower + sizeDelta;
    return {lower.x, -upper.x, -upper.y, lower.y};
}

RectTransform& RectTransform::SetInsets(Insets insets) {
    // Insets count inwards, so right and top change their sign. Left 10 and right 50 give a size
    // of -60 and, with a pivot of 0.5, a position of -20.
    const Vector2 lower{insets.left, insets.bottom}, upper{-insets.right, -insets.top};
    sizeDelta = upper - lower;
    anchoredPosition = lower + sizeDelta * pivot;
    Moved();
    return *this;
}

RectTransform& RectTransform::SetLeft(float inset) {
    // One border can't be moved by one field, since position and size both depend on it. So all
    // four are read, one is replaced, and the other three stay where they are.
    Insets insets = GetInsets();
    insets.left = inset;
    return SetInsets(insets);
}

RectTransform& RectTransform::SetRight(float inset) {
    Insets insets = GetInsets();
    insets.right = inset;
    return SetInsets(insets);
}

RectTransform& RectTransform::SetTop(float inset) {
    Insets insets = GetInsets();
    insets.top = inset;
    return SetInsets(insets);
}

RectTransform& RectTransform::SetBottom(float inset) {
    Insets insets = GetInsets();
    insets.bottom = inset;
    return SetInsets(insets);
}

RectTransform& RectTransform::Pin(Vector2 point, Vector2 offset) {
    // Anchors and pivot are the same point, so the offset goes from a corner of the parent to the
    // same corner of the element. {1, 1} with {-10, -5} leaves 10 units to the right and 5 above.
    return SetAnchors(point, point).SetPivot(point).SetAnchoredPosition(offset);
}

RectTransform& RectTransform::Stretch(Insets insets) {
    // With another sizing ByAnchors would replace the size that the insets give.
    width = height = Sizing::Own;
    return SetAnchors({0, 0}, {1, 1}).SetInsets(insets);
}

RectTransform& RectTransform::SetSize(Vector2 size) {
    width = height = Sizing::Own;
    const RectTransform* parent = Parent();
    // Spanning anchors add their share of the parent, which has to come off: 60 in a parent of 200
    // is stored as -140. This uses the parent's size of now, so the element still grows with it
    // later. In a group anchors don't count, and the size is stored as it is.
    const bool spans = parent && !IsArranged() && !(anchorMin == anchorMax);
    return SetSizeDelta(spans ? size - (anchorMax - anchorMin) * parent->Size() : size);
}

RectTransform& RectTransform::SetSizing(Sizing newWidth, Sizing newHeight) {
    width = newWidth;
    height = newHeight;
    Moved();
    return *this;
}

RectTransform& RectTransform::SetWidth(float size) {
    SetSizeDelta({size, sizeDelta.y});
    // SetSizeDelta returns early for an equal size, but SetSizing marks in any case, so a mere
    // change of sizing is noticed too.
    return SetSizing(Sizing::Own, height);
}

RectTransform& RectTransform::SetHeight(float size) {
    SetSizeDelta({sizeDelta.x, size});
    return SetSizing(width, Sizing::Own);
}

RectTransform& RectTransform::SetMaxWidth(float newMaxWidth) {
    maxWidth = newMaxWidth;
    // The limit goes into the remembered content width, which Moved would leave in place.
    ContentChanged();
    return *this;
}

RectTransform& RectTransform::SetOutsideGroup(bool outside) {
    outsideGroup = outside;
    Moved();
    // Moved tells the parent only while the element is arranged. One that has just left the group
    // no longer is, so the parent is told here and can close the gap.
    if (RectTransform* parent = Parent()) parent->ContentChanged();
    return *this;
}

RectTransform& RectTransform::SetScale(Vector2 factors) {
    scale = factors;
    // Scale, rotation and mask don't change the rect, so neither this element nor its siblings
    // need a new layout.
    derived.placeChanged = true;
    MarkForShow();
    return *this;
}

RectTransform& RectTransform::SetRotation(float degrees) {
    rotation = degrees;
    derived.placeChanged = true;
    MarkForShow();
    return *this;
}

RectTransform& RectTransform::SetMask(bool hidesOutside) {
    mask = hidesOutside;
    derived.placeChanged = true;
    MarkForShow();
    return *this;
}

// --- The tree around it ---

RectTransform* RectTransform::Parent() const {
    if (derived.parentKnown) return derived.parent;
    const SceneObject* above = Owner().Parent();
    derived.parent = above ? above->Get<RectTransform>() : nullptr;
    // Kept only while the component remembers; otherwise OnRearranged returns at once and an old
    // parent would stay.
    derived.parentKnown = derived.remembers;
    return derived.parent;
}

const std::vector<RectTransform*>& RectTransform::Children() const {
    if (derived.childrenKnown) return derived.children;
    derived.children.clear();
    for (const SceneObject* child : Owner().Children()) {
        // Asks for the child's own switch, not whether everything above is shown too. So a group
        // in a hidden template can be arranged as well. The list is rebuilt in place, so a
        // reference to it mustn't be used across changes to the children.
        if (!child->IsActiveSelf()) continue;
        RectTransform* rect = child->Get<RectTransform>();
        if (rect && rect->IsEnabled()) derived.children.push_back(rect);
    }
    derived.childrenKnown = derived.remembers;
    return derived.children;
}

const RectTransform::Parts& RectTransform::GetParts() const {
    if (derived.partsKnown) return derived.parts;
    Parts& parts = derived.parts;
    // Sets the pointers to null but keeps the vector's memory for the new list. Without this, a
    // layout that was switched off would still be found.
    parts = {std::move(parts.all)};
    parts.all.clear();
    for (const auto& component : Owner().Components()) {
        auto* part = dynamic_cast<ElementPart*>(component.get());
        if (!part || !part->IsEnabled()) continue;
        parts.all.push_back(part);
        // Of several parts of a kind, the last enabled one counts.
        if (auto* layout = dynamic_cast<LayoutGroup*>(part)) parts.layout = layout;
        if (auto* group = dynamic_cast<ElementGroup*>(part)) parts.group = group;
        if (auto* control = dynamic_cast<Control*>(part)) parts.control = control;
        if (auto* canvas = dynamic_cast<Canvas*>(part)) parts.canvas = canvas;
    }
    derived.partsKnown = derived.remembers;
    return parts;
}

void RectTransform::OnEnabled() {
    derived.remembers = true;
    MarkForShow();
    // Those below may have been there before this component.
    for (const SceneObject* child : Owner().Children()) {
        if (auto* rect = child->Get<RectTransform>()) rect->derived.parentKnown = false;
    }
    // This element wasn't among the parent's children while it was disabled, so their list and
    // arrangement are outdated.
    if (RectTransform* parent = Parent()) parent->ChildrenChanged();
}

void RectTransform::OnDisabled() {
    RectTransform* parent = Parent();
    // Those below may remember a pointer to this component and have to look for it again.
    for (const SceneObject* child : Owner().Children()) {
        if (auto* rect = child->Get<RectTransform>()) rect->derived.parentKnown = false;
    }
    // Has to come before the reset, which wipes the number.
    if (derived.number) Interface::Forget(derived.number);
    static_cast<Derived&>(derived) = {};
    if (parent) parent->ChildrenChanged();
}

void RectTransform::OnRearranged() {
    if (!derived.remembers) return;
    // The former parent is known only from what was remembered, as the tree already has the new
    // order. Only then may parentKnown be cleared, which must happen before Moved, or that would
    // tell the former parent instead of the new one.
    RectTransform* before = derived.parentKnown ? derived.parent : nullptr;
    derived.parentKnown = false;
    derived.placeChanged = true;
    Moved();
    RectTransform* now = Parent();
    // Told even if the parent is the same, since the order of its children may have changed.
    if (now) now->ChildrenChanged();
    if (before && before != now) before->ChildrenChanged();
}

// --- What changes mean for others ---

void RectTransform::MarkForShow() {
    Interface::ForgetHit();
    for (RectTransform* element = this; element; element = element->Parent()) {
        // A marked ancestor has passed the mark on to those above it, so the climb can end there.
        // The element's own mark doesn't count: it may date from before a move to another parent.
        if (element != this && element->derived.changedBelow) return;
        element->derived.changedBelow = true;
    }
}

void RectTransform::Moved() {
    derived.rectKnown = false;
    if (!derived.remembers) return;
    MarkForShow();
    // In a group one child's size shifts the others, so the whole group is worked out again.
    // Elsewhere only this element's rect is outdated.
    if (IsArranged()) Parent()->ContentChanged();
}

void RectTransform::ContentChanged() {
    // -1 means not known; widths and heights that are known are 0 or more.
    derived.contentWidth = derived.contentHeight = -1;
    derived.rectKnown = derived.arranged = false;
    if (!derived.remembers) return;
    MarkForShow();
    const bool ownSize = width == Sizing::Own && height == Sizing::Own;
    // An element whose width and height are both its own keeps its size whatever it contains, so
    // the climb ends here. With Content in either direction the parent has to arrange anew.
    if (!ownSize && IsArranged()) Parent()->ContentChanged();
}

void RectTransform::ChildrenChanged() {
    derived.childrenKnown = false;
    derived.orderChanged = true;
    ContentChanged();
}

void RectTransform::PartsChanged() {
    derived.partsKnown = false;
    ContentChanged();
}

// --- Layout ---

bool RectTransform::IsArranged() const {
    if (outsideGroup || !Owner().IsActiveSelf()) return false;
    const RectTransform* parent = Parent();
    // True also means that there is a parent, which the callers rely on when they use Parent()
    // without a check.
    return parent && parent->GetParts().layout;
}

Rect RectTransform::InParent() const {
    const RectTransform* parent = Parent();
    if (!parent) {
        const Canvas* canvas = GetParts().canvas;
        // Without a parent there is nothing to anchor to. A canvas on the screen is as large as
        // the display, anything else as its sizeDelta says.
        const Vector2 size =
            canvas && !canvas->IsInScene() ? Host::Current().display.Shape().size : sizeDelta;
        return {0, 0, size.x, size.y};
    }
    if (IsArranged()) {
        // A child that is just being shown hasn't told its parent yet.
        if (!derived.remembers) const_cast<RectTransform*>(parent)->ChildrenChanged();
        // Has the parent's group fill in derived.rect, unless that was already done for the
        // parent's present size.
        parent->ArrangeChildren();
        return derived.rect;
    }
    const Vector2 parentSize = parent->Size();
    // This is how a child notices that its parent has another size, without being told.
    if (!derived.rectKnown || !(derived.parentSize == parentSize)) {
        derived.rect = ByAnchors(parentSize);
        derived.parentSize = parentSize;
        derived.rectKnown = derived.remembers;
    }
    return derived.rect;
}

Vector2 RectTransform::AnchorPoint(Vector2 parentSize) const {
    // The pivot chooses the point between the anchors: from 0.25 to 0.75 in a parent of 200, a
    // pivot of 0.5 gives 100 and a pivot of 0 gives 50.
    return (anchorMin + (anchorMax - anchorMin) * pivot) * parentSize;
}

Rect RectTransform::ByAnchors(Vector2 parentSize) const {
    Vector2 size = (anchorMax - anchorMin) * parentSize + sizeDelta;
    // The widths for Content and Fill come before the heights, because a text's height depends on
    // the width it breaks at.
    if (width == Sizing::Content) size.x = ContentWidth();
    if (width == Sizing::Fill) size.x = parentSize.x;
    if (height == Sizing::Content) size.y = ContentHeight(size.x);
    if (height == Sizing::Fill) size.y = parentSize.y;
    // Cover takes the larger of the two: content of 150 in a parent of 200 gives 200, content of
    // 250 gives 250.
    if (width == Sizing::Cover) size.x = std::max(ContentWidth(), parentSize.x);
    if (height == Sizing::Cover) size.y = std::max(ContentHeight(size.x), parentSize.y);
    Vector2 corner = AnchorPoint(parentSize) + anchoredPosition - pivot * size;
    // Position and pivot don't count in a direction that fills the parent.
    if (width == Sizing::Fill) corner.x = 0;
    if (height == Sizing::Fill) corner.y = 0;
    return {corner.x, corner.y, size.x, size.y};
}

void RectTransform::ArrangeChildren() const {
    const Vector2 size = Size();
    if (derived.arranged && derived.arrangedSize == size) return;
    // Set before the group starts, so that a question about a child's place during Arrange ends
    // above instead of starting again. The layout isn't checked here: callers must know that there
    // is one, as InParent does through IsArranged.
    derived.arranged = derived.remembers;
    derived.arrangedSize = size;
    derived.childrenMoved = true;
    GetParts().layout->Arrange(size);
}

float RectTransform::ContentWidth() const {
    if (derived.contentWidth >= 0) return derived.contentWidth;
    float needed = -1;
    for (const ElementPart* part : GetParts().all)
        needed = std::max(needed, part->PreferredWidth().value_or(-1));
    if (needed < 0) needed = sizeDelta.x;
    if (maxWidth > 0) needed = std::min(needed, maxWidth);
    if (derived.remembers) derived.contentWidth = needed;
    return needed;
}

float RectTransform::ContentHeight(float atWidth) const {
    // A height holds only for the width it was asked for. A text asked at 100 and then at 200 is
    // measured again.
    if (derived.contentHeight >= 0 && derived.contentHeightAt == atWidth) return derived.contentHeight;
    float needed = -1;
    for (const ElementPart* part : GetParts().all) {
        needed = std::max(needed, part->PreferredHeight(atWidth).value_or(-1));
    }
    if (needed < 0) needed = sizeDelta.y;
    if (derived.remembers) {
        derived.contentHeight = needed;
        derived.contentHeightAt = atWidth;
    }
    return needed;
}

// --- On the screen ---

Vector2 RectTransform::ToParent(Vector2 point) const {
    const Rect rect = InParent();
    const Vector2 middle = pivot * rect.Size();
    // Scales first, then turns, both about the pivot; points count from the element's lower left
    // corner. For 100 x 50 at {50, 75} with its pivot in the middle and a scale of {-1, 1}, {0, 0}
    // becomes {150, 75}.
    Vector2 way = (point - middle) * scale;
    if (rotation != 0) {
        const float sine = std::sin(rotation * RADIANS), cosine = std::cos(rotation * RADIANS);
        way = {way.x * cosine - way.y * sine, way.x * sine + way.y * cosine};
    }
    return Vector2{rect.x, rect.y} + middle + way;
}

Vector2 RectTransform::FromParent(Vector2 point) const {
    const Rect rect = InParent();
    const Vector2 middle = pivot * rect.Size();
    // Undoes ToParent in the opposite order: the place, then the turn with the sine's sign
    // reversed, then the scale. A zero scale is caught before the division and gives a point
    // outside any rect.
    Vector2 way = point - Vector2{rect.x, rect.y} - middle;
    if (rotation != 0) {
        const float sine = std::sin(rotation * RADIANS), cosine = std::cos(rotation * RADIANS);
        way = {way.x * cosine + way.y * sine, way.y * cosine - way.x * sine};
    }
    // What has no size holds no point.
    if (scale.x == 0 || scale.y == 0) return {-INFINITE, -INFINITE};
    return middle + Vector2{way.x / scale.x, way.y / scale.y};
}

Vector2 RectTransform::ToScreen(Vector2 point) const {
    const RectTransform* parent = Parent();
    // Each level converts into its parent's units until the root is reached. There the canvas
    // takes over; without one, the root's units are those of the screen.
    if (parent) return parent->ToScreen(ToParent(point));
    const Canvas* canvas = GetParts().canvas;
    return canvas ? canvas->ToScreen(point) : point;
}

std::optional<Vector2> RectTransform::FromScreen(Vector2 point) const {
    const RectTransform* parent = Parent();
    if (!parent) {
        const Canvas* canvas = GetParts().canvas;
        return canvas ? canvas->FromScreen(point) : point;
    }
    const auto inParent = parent->FromScreen(point);
    // If the canvas can't convert the point, the empty answer comes back through all levels.
    if (!inParent) return {};
    return FromParent(*inParent);
}

Rect RectTransform::OnScreen() const {
    const Vector2 size = Size();
    Vector2 lower{INFINITE, INFINITE}, upper{-INFINITE, -INFINITE};
    // All four corners are needed, since a turn or a mirroring can make any of them the outermost.
    // The result is the upright box around them: 10 x 10 turned by 45 degrees gives about 14.1 x
    // 14.1.
    for (const Vector2 corner : {Vector2{0, 0}, Vector2{size.x, 0}, size, Vector2{0, size.y}}) {
        const Vector2 point = ToScreen(corner);
        lower = {std::min(lower.x, point.x), std::min(lower.y, point.y)};
        upper = {std::max(upper.x, point.x), std::max(upper.y, point.y)};
    }
    return {lower.x, lower.y, upper.x - lower.x, upper.y - lower.y};
}

bool RectTransform::IsAt(Vector2 screenPoint) const {
    const auto point = FromScreen(screenPoint);
    const Vector2 size = Size();
    // Compares in the element's own units, so a turned element is hit only within its real outline
    // and not in the corners of its OnScreen box.
    return point && Rect{0, 0, size.x, size.y}.Contains(*point);
}

RectTransform& RectTransform::SetScreenPosition(Vector2 pivotOnScreen) {
    const RectTransform* parent = Parent();
    const auto place = parent ? parent->FromScreen(pivotOnScreen) : std::nullopt;
    // Takes the anchor point off, as ByAnchors adds it again: in a parent of 200 x 100 with both
    // anchors in the middle, {150, 60} is stored as {50, 10}. Without a parent, or if the point
    // can't be converted, nothing changes.
    return place ? SetAnchoredPosition(*place - AnchorPoint(parent->Size())) : *this;
}

}  // namespace engine
