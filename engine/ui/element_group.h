// Fades, disables or opens to the pointer an element with all below it.
#pragma once

#include "engine/ui/element_part.h"

namespace engine {

class ElementGroup final : public ElementPart {
public:
    float Opacity() const { return opacity; }
    ElementGroup& SetOpacity(float newOpacity);
    bool IsInteractable() const { return interactable; }
    ElementGroup& SetInteractable(bool takesInput);
    // Off: the pointer goes through to what lies behind.
    bool CatchesPointer() const { return catchesPointer; }
    ElementGroup& SetCatchesPointer(bool catches);
    // On: what lies behind this element is out of reach for the keyboard and assistive technology too.
    bool IsModal() const { return modal; }
    ElementGroup& SetModal(bool blocks);
    // On: two fingers on this element are its own. Elsewhere over a modal one they enlarge the page.
    ElementGroup& SetTakesPinches(bool takes);
    // What assistive technology calls this part of the screen, or of a named part around it. Without a name
    // only modal ones are parts.
    ElementGroup& SetName(std::string newName);
    // For assistive technology: its number in a list of so many things, however few of them exist. 0: it is
    // the list itself.
    ElementGroup& SetPlaceInList(int newPlace, int count);

private:
    void Tell(Telling telling) override;
    InterfaceCommand Aspect() const override { return InterfaceCommand::Group; }

    std::string name;
    float opacity = 1;
    int placeInList = 0, listLength = 0;
    bool interactable = true, catchesPointer = true, modal = false, takesPinches = false;
};

}  // namespace engine
