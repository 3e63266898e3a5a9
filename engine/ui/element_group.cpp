/*
 * Holds settings that count for an element and all below it. Most setters store a value and mark
 * the group, so that Tell() sends the whole set again in a fixed order. Being interactable isn't
 * in that set: it reaches the display through the controls, which look up their groups themselves.
 */
#include "engine/ui/element_group.h"

#include "engine/ui/control.h"

namespace engine {

ElementGroup& ElementGroup::SetOpacity(float newOpacity) {
    if (opacity == newOpacity) return *this;
    opacity = newOpacity;
    Changed();
    return *this;
}

ElementGroup& ElementGroup::SetInteractable(bool takesInput) {
    if (interactable == takesInput) return *this;
    interactable = takesInput;
    // Each control's look and told state depend on this group, so they are marked here in place of
    // the group itself.
    for (Control* control : Owner().GetAllBelow<Control>()) control->Repaint();
    return *this;
}

ElementGroup& ElementGroup::SetCatchesPointer(bool catches) {
    catchesPointer = catches;
    Changed();
    return *this;
}

ElementGroup& ElementGroup::SetModal(bool blocks) {
    modal = blocks;
    Changed();
    return *this;
}

ElementGroup& ElementGroup::SetTakesPinches(bool takes) {
    takesPinches = takes;
    Changed();
    return *this;
}

ElementGroup& ElementGroup::SetName(std::string newName) {
    name = std::move(newName);
    Changed();
    return *this;
}

ElementGroup& ElementGroup::SetPlaceInList(int newPlace, int count) {
    if (placeInList == newPlace && listLength == count) return *this;
    placeInList = newPlace;
    listLength = count;
    Changed();
    return *this;
}

void ElementGroup::Tell(Telling telling) {
    CommandBuffer& changes = telling.Begin(InterfaceCommand::Group);
    changes.Put(opacity);
    changes.Put(catchesPointer);
    changes.Put(modal);
    changes.Put(takesPinches);
    changes.Put(name);
    changes.Put(placeInList);
    changes.Put(listLength);
}

}  // namespace engine
