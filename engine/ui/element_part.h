// What an interface element consists of besides its rectangle: a text, a picture, a control, a group.
#pragma once

#include <optional>

#include "engine/command_buffer.h"
#include "engine/ui/interface_commands.h"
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

    void Changed();         // the display is told in this frame
    void ContentChanged();  // the same, and the room it needs may be another

    // For its commands to the display.
    struct Telling {
        CommandBuffer& changes;
        uint32_t element;
        const Control* control;  // the nearest around it, or on the element itself

        CommandBuffer& Begin(InterfaceCommand command) {
            changes.Put(static_cast<uint32_t>(command));
            changes.Put(element);
            return changes;
        }
    };

private:
    friend class Interface;
    friend class RectTransform;

    virtual std::optional<float> PreferredWidth() const { return std::nullopt; }
    virtual std::optional<float> PreferredHeight(float) const { return std::nullopt; }
    virtual bool TakesPointer() const { return false; }
    virtual void Tell(Telling) {}
    // The command that Tell() gives; 0: none.
    virtual InterfaceCommand Aspect() const { return {}; }

    bool changed = true;
};

}  // namespace engine
