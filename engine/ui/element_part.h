// What an interface element consists of besides its rectangle: a text, a picture, a control, a group.
#pragma once

#include <optional>

#include "engine/ui/rect_transform.h"

namespace engine {

class ElementPart : public Component {
public:
    RectTransform& Element() const;

    void OnEnabled() override;
    void OnDisabled() override;

protected:
    ElementPart() = default;
    ElementPart(const ElementPart& original) : Component(original) {}

    void Changed();         // tells the host in this frame
    void ContentChanged();  // the same, and the room it needs may have changed

private:
    friend class Interface;
    friend class RectTransform;

    virtual std::optional<float> PreferredWidth() const { return std::nullopt; }
    virtual std::optional<float> PreferredHeight(float) const { return std::nullopt; }
    virtual bool TakesPointer() const { return false; }
    virtual void Tell(CommandBuffer&, uint32_t) {}

    bool changed = true;
};

}  // namespace engine
