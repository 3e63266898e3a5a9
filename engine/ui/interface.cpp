#include "engine/ui/interface.h"

#include <algorithm>
#include <unordered_map>

#include "engine/input/input.h"
#include "engine/time/log.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/element_group.h"
#include "engine/ui/input_field.h"
#include "engine/ui/label.h"
#include "engine/ui/pointer_tracker.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/theme.h"

namespace engine {
namespace {

struct ShownTexture {
    Shared<Texture> texture;
    uint32_t version = 0;
    int users = 0;
    bool told = false;
};

// What the display has been told, and what it still has to be.
struct Screen {
    std::vector<Canvas*> canvases;  // in the order of drawing
    bool canvasesChanged = false;
    Vector2 size;

    std::unordered_map<uint32_t, RectTransform*> elements;
    uint32_t lastNumber = 0;
    std::vector<uint32_t> forgotten;
    std::vector<std::pair<uint32_t, InterfaceCommand>> forgottenAspects;
    std::unordered_map<uint32_t, ShownTexture> textures;

    // The last answer of ElementAt() for the canvases of the screen: many ask for the same point in a frame.
    std::optional<Vector2> hitAt;
    RectTransform* hit = nullptr;

    Ref<Control> selected, toldSelected;
    std::vector<Ref<Control>> selectedBefore;  // each once, the latest last
    bool isFocusLost = false;
    CommandBuffer changes;
    PointerTracker pointers;
};

Screen& Current() {
    static auto& screen = *new Screen;
    return screen;
}

void Put(CommandBuffer& changes, InterfaceCommand command, uint32_t element) {
    changes.Put(static_cast<uint32_t>(command));
    changes.Put(element);
}

}  // namespace

void Interface::Reset() {
    Screen& screen = Current();
    for (const auto& [number, element] : screen.elements) element->derived.number = 0;
    for (Canvas* canvas : screen.canvases) canvas->Element().MarkForShow();
    Screen next;
    next.canvases = std::move(screen.canvases);
    next.canvasesChanged = true;
    next.textures = std::move(screen.textures);
    for (auto& [number, texture] : next.textures) texture.told = false;
    screen = std::move(next);
}

// --- Canvases ---

void Interface::Enter(Canvas& canvas) {
    Current().canvases.push_back(&canvas);
    SortCanvases();
}

void Interface::Leave(Canvas& canvas) {
    ForgetHit();
    std::erase(Current().canvases, &canvas);
    Current().canvasesChanged = true;
}

// Those in the scene lie below those of the screen.
void Interface::SortCanvases() {
    ForgetHit();
    auto& canvases = Current().canvases;
    std::stable_sort(canvases.begin(), canvases.end(), [](const Canvas* a, const Canvas* b) {
        return a->IsInScene() != b->IsInScene() ? a->IsInScene() : a->Order() < b->Order();
    });
    Current().canvasesChanged = true;
}

// --- Who is where ---

RectTransform* Interface::ElementAt(Vector2 position) {
    Screen& screen = Current();
    const auto hitTopmost = [&](bool inScene) -> RectTransform* {
        for (size_t i = screen.canvases.size(); i-- > 0;) {
            const Canvas& canvas = *screen.canvases[i];
            const auto point = canvas.IsInScene() == inScene ? canvas.FromScreen(position) : std::nullopt;
            RectTransform* found = point ? Hit(canvas.Element(), *point) : nullptr;
            if (found) return found;
        }
        return nullptr;
    };
    if (!screen.hitAt || !(*screen.hitAt == position) ||
        !(screen.size == Host::Current().display.Shape().size)) {
        screen.hit = hitTopmost(false);
        screen.hitAt = position;
    }
    return screen.hit ? screen.hit : hitTopmost(true);
}

void Interface::ForgetHit() {
    Current().hitAt.reset();
}

bool Interface::IsPointerOver() {
    return IsPointerOver(Input::PointerPosition());
}

RectTransform* Interface::Hit(RectTransform& element, Vector2 point) {
    const Vector2 size = element.Size();
    const bool inside = Rect{0, 0, size.x, size.y}.Contains(point);
    const auto& parts = element.GetParts();
    if (element.mask && !inside) return nullptr;
    if (parts.group && !parts.group->CatchesPointer()) return nullptr;

    const auto& children = element.Children();
    for (size_t i = children.size(); i-- > 0;) {
        if (RectTransform* found = Hit(*children[i], children[i]->FromParent(point))) return found;
    }
    const auto takes = [](const ElementPart* part) { return part->TakesPointer(); };
    return inside && std::any_of(parts.all.begin(), parts.all.end(), takes) ? &element : nullptr;
}

void Interface::LetGo(int touch) {
    Current().pointers.LetGo(touch);
}

Control* Interface::Selected() {
    return Current().selected.Get();
}

static void Remember(Control& control) {
    constexpr size_t MOST = 50;
    auto& list = Current().selectedBefore;
    std::erase_if(list, [&](const Ref<Control>& one) { return !one || one == &control; });
    if (list.size() == MOST) list.erase(list.begin());
    list.emplace_back(control);
}

void Interface::Select(Control* control) {
    Control* before = Selected();
    Current().isFocusLost = false;
    if (control == before) return;
    Current().selected = control;
    if (before) Remember(*before);
    const auto tell = [](Control& one, void (SelectionHandler::*moment)()) {
        const Ref<SceneObject> object = one.Owner();
        for (size_t i = 0; object && i < object->Components().size(); ++i) {
            if (auto* handler = dynamic_cast<SelectionHandler*>(object->Components()[i].get()))
                (handler->*moment)();
        }
    };
    if (before) {
        Guarded("Deselect", [&] { before->OnFocusLost(); });
        Guarded("Deselect", [&] { tell(*before, &SelectionHandler::OnDeselect); });
    }
    // Unless one of them has moved it on.
    if (control && Selected() == control)
        Guarded("Select", [&] { tell(*control, &SelectionHandler::OnSelect); });
}

void Interface::Leave(const SceneObject& place) {
    const auto isThere = [&](const Control* one) { return one && one->Owner().IsBelow(place); };
    if (Selected() && !isThere(Selected())) return;
    LoseFocus();
    std::erase_if(Current().selectedBefore, [&](const Ref<Control>& one) { return isThere(one.Get()); });
}

void Interface::LoseFocus() {
    Select(nullptr);
    Current().isFocusLost = true;
}

// What lies behind it is out of reach.
static const SceneObject* TopmostModal() {
    const auto& canvases = Current().canvases;
    for (size_t i = canvases.size(); i-- > 0;) {
        const auto groups = canvases[i]->Owner().GetAllBelow<ElementGroup>();
        const auto found = std::find_if(groups.rbegin(), groups.rend(),
                                        [](ElementGroup* group) { return group->IsModal(); });
        if (found != groups.rend()) return &(*found)->Owner();
    }
    return nullptr;
}

static Control* FirstControl(const SceneObject* modal) {
    if (modal) return modal->GetBelow<Control>();
    for (const Canvas* canvas : Current().canvases) {
        Control* first = canvas->IsInScene() ? nullptr : canvas->Owner().GetBelow<Control>();
        if (first) return first;
    }
    return nullptr;
}

// In hands it would open over what people look at, without being asked for.
static bool OpensKeyboard(const Control& control) {
    return Host::Current().device.IsHandheld() && dynamic_cast<const InputField*>(&control);
}

// As long as there is nothing to go to, it waits.
void Interface::ReturnFocus() {
    const SceneObject* modal = TopmostModal();
    const auto& list = Current().selectedBefore;
    for (size_t i = list.size(); i-- > 0;) {
        Control* control = list[i].Get();
        if (control && control->IsActive() && (!modal || control->Owner().IsBelow(*modal)) &&
            !OpensKeyboard(*control)) {
            return Select(control);
        }
    }
    if (Control* first = FirstControl(modal)) Select(OpensKeyboard(*first) ? nullptr : first);
}

void Interface::Reveal(const RectTransform& element) {
    for (const SceneObject* above = &element.Owner(); above; above = above->Parent()) {
        if (auto* scroll = above->Get<ScrollView>()) scroll->Reveal(element);
    }
}

uint32_t Interface::NextOf(uint32_t element) {
    const auto found = Current().elements.find(element);
    const Control* control = found == Current().elements.end() ? nullptr : found->second->GetParts().control;
    return control && control->Next() ? control->Next()->Element().Number() : 0;
}

void Interface::MeasureTextsAgain() {
    for (const Canvas* canvas : Current().canvases) {
        for (Label* label : canvas->Owner().GetAllBelow<Label>()) label->ContentChanged();
    }
}

// --- Input ---

void Interface::HandleInput() {
    Screen& screen = Current();
    screen.pointers.Follow();
    for (const ElementEvent& event : Input::elementEvents) {
        const auto found = screen.elements.find(event.element);
        if (found == screen.elements.end()) continue;
        Guarded("Interface", [&, &element = *found->second] { Handle(element, event); });
    }
}

void Interface::Handle(RectTransform& element, const ElementEvent& event) {
    auto* label = element.Owner().Get<Label>();
    if (event.kind == ElementEvent::Kind::Press && !event.text.empty() && label) {
        label->onLink.Raise(event.text);
        return;
    }
    Control* control = element.GetParts().control;
    if (!control) return;
    // One that is switched off may keep the focus, but nothing more.
    const bool isFocus = event.kind == ElementEvent::Kind::Focus || event.kind == ElementEvent::Kind::Blur;
    if (!isFocus && !control->IsInteractable()) return;
    switch (event.kind) {
        case ElementEvent::Kind::Press:
            control->OnPress();
            break;
        case ElementEvent::Kind::Type:
            control->OnType(event.text);
            break;
        case ElementEvent::Kind::Commit:
            control->OnCommit();
            break;
        case ElementEvent::Kind::Choose:
            control->OnChoose(event.value);
            break;
        case ElementEvent::Kind::Blur:
            Current().toldSelected = nullptr;
            if (control->IsSelected()) Select(nullptr);
            break;
        case ElementEvent::Kind::Focus:
            Current().toldSelected = control;
            if (control->IsSelected()) break;
            Select(control);
            Reveal(element);
            break;
    }
}

// --- Textures ---

uint32_t Interface::UseTexture(const Shared<Texture>& texture) {
    if (!texture) return 0;
    ShownTexture& shown = Current().textures[texture->Number()];
    shown.texture = texture;
    ++shown.users;
    if (!shown.told) TellTexture(texture->Number());
    return texture->Number();
}

void Interface::ReleaseTexture(uint32_t number) {
    const auto found = Current().textures.find(number);
    if (found != Current().textures.end()) --found->second.users;
}

void Interface::TellTexture(uint32_t number) {
    ShownTexture& shown = Current().textures[number];
    shown.told = true;
    shown.version = shown.texture->Version();
    const Bytes& file = shown.texture->File();
    CommandBuffer& changes = Current().changes;
    Put(changes, InterfaceCommand::Texture, number);
    changes.Put(!file.empty());
    changes.Put(shown.texture->Width());
    changes.Put(shown.texture->Height());
    changes.PutArray(std::span<const uint8_t>(file.empty() ? shown.texture->Pixels() : file));
}

void Interface::ShowTextures() {
    std::erase_if(Current().textures, [](auto& entry) {
        auto& [number, shown] = entry;
        if (shown.users == 0) {
            Put(Current().changes, InterfaceCommand::DropTexture, number);
            return true;
        }
        if (shown.texture && shown.version != shown.texture->Version()) TellTexture(number);
        return false;
    });
}

// --- Telling the display ---

void Interface::Forget(uint32_t element) {
    ForgetHit();
    Current().elements.erase(element);
    Current().forgotten.push_back(element);
}

void Interface::Forget(uint32_t element, InterfaceCommand aspect) {
    Current().forgottenAspects.emplace_back(element, aspect);
}

void Interface::Show() {
    Screen& screen = Current();
    const auto hasChanged = [](const Canvas* canvas) { return canvas->Element().derived.changedBelow; };
    if (screen.isFocusLost && std::any_of(screen.canvases.begin(), screen.canvases.end(), hasChanged))
        ReturnFocus();
    CommandBuffer& changes = screen.changes;
    changes.Clear();

    for (const auto& [element, aspect] : screen.forgottenAspects) {
        Put(changes, InterfaceCommand::Clear, element);
        changes.Put(static_cast<uint32_t>(aspect));
    }
    for (const uint32_t element : screen.forgotten) Put(changes, InterfaceCommand::Remove, element);
    screen.forgottenAspects.clear();
    screen.forgotten.clear();

    const Vector2 size = Host::Current().display.Shape().size;
    const bool resized = !(screen.size == size);
    screen.size = size;
    for (Canvas* canvas : screen.canvases) {
        if (canvas->IsInScene() && canvas->Projection() != canvas->shownProjection) canvas->Changed();
        if (resized || canvas->Element().derived.changedBelow)
            ShowElement(canvas->Element(), 0, nullptr, false);
    }
    if (std::exchange(screen.canvasesChanged, false)) {
        Put(changes, InterfaceCommand::Children, 0);
        changes.Put(static_cast<uint32_t>(screen.canvases.size()));
        for (const Canvas* canvas : screen.canvases) changes.Put(canvas->Element().derived.number);
    }
    ShowTextures();
    if (!(screen.selected == screen.toldSelected)) {
        screen.toldSelected = screen.selected;
        Put(changes, InterfaceCommand::Focus,
            screen.selected ? screen.selected->Element().derived.number : 0);
        changes.Put(Theme::Current().scene.ToRgba8());
    }
    if (changes.IsEmpty()) return;
    screen.pointers.ElementsChanged();
    Host::Current().display.ShowInterface(changes);
}

void Interface::ShowElement(RectTransform& element, uint32_t parent, const Control* control,
                            bool isNewAround) {
    CommandBuffer& changes = Current().changes;
    auto& derived = element.derived;
    const Rect rect = element.InParent();
    const bool isNew = derived.number == 0;
    if (isNew) {
        derived.number = ++Current().lastNumber;
        Current().elements[derived.number] = &element;
    }
    const bool resized = isNew || rect.Size() != derived.shownRect.Size();
    if (isNew || isNewAround || derived.placeChanged || rect != derived.shownRect) {
        derived.shownRect = rect;
        Put(changes, InterfaceCommand::Place, derived.number);
        changes.Put(parent);
        for (const float number : {rect.x, rect.y, rect.width, rect.height, element.pivot.x, element.pivot.y,
                                   element.scale.x, element.scale.y, element.rotation}) {
            changes.Put(number);
        }
        changes.Put(element.mask);
    }
    // Cleared before the children: nothing they do while they are shown may get lost.
    const bool changedBelow = std::exchange(derived.changedBelow, false);
    const bool orderChanged = std::exchange(derived.orderChanged, false);
    derived.placeChanged = false;

    const auto& parts = element.GetParts();
    if (parts.control) {
        control = parts.control;
        if (changedBelow && !control->changed && control->Name() != control->toldName)
            parts.control->changed = true;
    }
    for (ElementPart* part : parts.all) {
        if (!std::exchange(part->changed, false) && !isNew) continue;
        part->Tell({changes, derived.number, control});
    }

    if (parts.layout) element.ArrangeChildren();
    const bool all = resized || std::exchange(derived.childrenMoved, false);
    const auto& children = element.Children();
    for (RectTransform* child : children) {
        if (all || child->derived.changedBelow) ShowElement(*child, derived.number, control, isNew);
    }
    if (!orderChanged || children.size() < 2) return;
    Put(changes, InterfaceCommand::Children, derived.number);
    changes.Put(static_cast<uint32_t>(children.size()));
    for (const RectTransform* child : children) changes.Put(child->derived.number);
}

}  // namespace engine
