// Tells the program of pointers, wheel and keys, wherever in the page they are used.
import { followArrow } from "./arrows.ts";
import { type Hands, PointerKind, PointerTool } from "../program.ts";
import { enlargement, isHigherThanWindow, isWiderThanWindow } from "../services/screen.ts";

const KINDS: Record<string, PointerKind> = {
  pointerdown: PointerKind.Down, pointermove: PointerKind.Move, pointerup: PointerKind.Up,
  pointercancel: PointerKind.Cancel,
};
const PIXELS_OF_A_TURN = 100, PIXELS_OF_A_LINE = 16;
const TURNS_OF_A_PINCH = 10;  // that leads as far as fingers e times as far apart

type Field = HTMLInputElement | HTMLTextAreaElement;
export const isField = (target: EventTarget | null): target is Field =>
  target instanceof HTMLTextAreaElement || (target instanceof HTMLInputElement && target.type !== "range");

// Whether whoever has the focus uses the key itself, so that it is no shortcut.
function isUsed(event: KeyboardEvent): boolean {
  const { target } = event;
  if (event.key === "Tab") return true;
  if (isField(target)) return event.key !== "Escape";
  if (target instanceof HTMLInputElement) return /^(Arrow|Page|Home|End)/.test(event.key);  // a slider
  if (target instanceof HTMLButtonElement) return event.key === " " || (event.key === "Enter" && !target.role);
  return target instanceof HTMLSelectElement;
}

// By the letter on its key, wherever that is. Keyboards for other alphabets have Latin ones besides, at the usual
// places.
function shortcutOf({ key, code, ctrlKey, metaKey, shiftKey }: KeyboardEvent): string | undefined {
  if (key.length !== 1 || !(ctrlKey || metaKey)) return undefined;
  const letter = /[^\p{Script=Latin}\P{L}]/u.test(key) ? code.replace("Key", "") : key;
  return `Control+${shiftKey ? "Shift+" : ""}${letter.toLowerCase()}`;
}

export function followHands(root: HTMLElement, hands: Hands): void {
  // The page may be scrolled sideways, and its parts be enlarged.
  const placeOf = ({ pageX, pageY }: { pageX: number; pageY: number }) =>
    [pageX / enlargement, root.clientHeight - (pageY - root.offsetTop) / enlargement] as const;
  const pressedButtons = new Set<number>();
  const heldKeys = new Set<string>();

  const tellPointer = (kind: PointerKind, event: PointerEvent, button: number) => {
    const tool = event.pointerType === "mouse" ? PointerTool.Mouse : PointerTool.Touch;
    hands.pointer(kind, tool, event.pointerId, button, ...placeOf(event), event.timeStamp / 1000);
  };
  // Further buttons of a mouse arrive as moves, and a list that the browser has opened swallows the release: what is
  // held now decides.
  const followButtons = (event: PointerEvent) => {
    for (const [button, bit] of [[0, 1], [1, 4], [2, 2]]) {
      const isHeld = (event.buttons & bit) !== 0;
      if (isHeld === pressedButtons.has(button)) continue;
      // A press that began elsewhere in the page is no business of the program.
      if (isHeld && !root.contains(event.target as Node)) continue;
      if (isHeld) pressedButtons.add(button);
      else pressedButtons.delete(button);
      tellPointer(isHeld ? PointerKind.Down : PointerKind.Up, event, button);
    }
  };
  const onPointer = (event: PointerEvent) => {
    const kind = KINDS[event.type];
    if (event.pointerType !== "mouse") {
      if (kind !== PointerKind.Down || root.contains(event.target as Node)) tellPointer(kind, event, 0);
      return;
    }
    tellPointer(PointerKind.Move, event, 0);
    followButtons(event);
  };
  for (const type of Object.keys(KINDS)) addEventListener(type, onPointer as EventListener);

  // Browsers send a tap's mouse events after the finger's, to whatever lies there by then.
  let tapped: EventTarget | null = null;
  root.addEventListener("pointerdown", ({ pointerType, target }) => {
    tapped = pointerType === "mouse" ? null : target;
  }, true);
  for (const type of ["mousedown", "click"] as const) root.addEventListener(type, (event) => {
    if (!tapped || event.detail === 0) return;  // the mouse's own, or the keyboard's
    const isMeant = event.target === tapped;
    if (type === "click") tapped = null;
    if (isMeant) return;
    event.preventDefault();
    event.stopImmediatePropagation();
  }, true);

  // A scrolled page would otherwise begin to follow the mouse.
  root.addEventListener("mousedown", (event) => {
    if (event.button === 1) event.preventDefault();
  });
  root.addEventListener("contextmenu", (event) => {
    if (!isField(event.target)) event.preventDefault();
  });
  root.addEventListener("wheel", (event) => {
    const isSideways = Math.abs(event.deltaX) > Math.abs(event.deltaY);
    const isOverBar = (event.target as Element).matches(".control:not(.window *)");  // where it moves nothing else
    const movesPage = isSideways ? isWiderThanWindow(root.clientWidth) : isOverBar && isHigherThanWindow(root.clientHeight);
    if (movesPage) return;
    event.preventDefault();
    const unit = event.deltaMode === WheelEvent.DOM_DELTA_PIXEL ? 1 : PIXELS_OF_A_LINE;
    const turns = -(isSideways ? event.deltaX : event.deltaY) * unit / PIXELS_OF_A_TURN;
    // Browsers report a pinch on a touch pad as a wheel with the Control key, in small steps.
    const pinched = Math.max(-1, Math.min(turns * TURNS_OF_A_PINCH, 1));
    hands.wheel(...placeOf(event), event.ctrlKey ? pinched : turns, event.ctrlKey);
  }, { passive: false });
  if (!navigator.maxTouchPoints) followTouchPad(root, ({ clientX, clientY }, spread) => {
    const place = placeOf({ pageX: clientX + scrollX, pageY: clientY + scrollY });
    hands.wheel(...place, Math.log(spread) * TURNS_OF_A_PINCH, true);
  });

  addEventListener("keydown", (event) => {
    const used = followArrow(event) || isUsed(event);
    const shortcut = isField(event.target) ? undefined : shortcutOf(event);
    // Else the browser would undo in a field that was left long ago, or save the page.
    if (shortcut && /\+[zys]$/.test(shortcut)) event.preventDefault();
    if (event.repeat) return;
    heldKeys.add(event.code);
    hands.key(event.code, true, used);
    if (!shortcut) return;
    hands.key(shortcut, true, false);
    hands.key(shortcut, false, false);
  });
  addEventListener("keyup", (event) => {
    heldKeys.delete(event.code);
    hands.key(event.code, false, false);
    if (event.key === "Meta") letGo();
  });
  // Nobody tells what is let go while another window has the keyboard, or on a Mac while Command is held.
  const letGo = () => {
    heldKeys.forEach((code) => hands.key(code, false, false));
    heldKeys.clear();
  };
  addEventListener("blur", letGo);
}

// Safari on a Mac has events of its own for a pinch on the touch pad. On touch screens they come besides the fingers'.
function followTouchPad(root: HTMLElement, onPinch: (event: MouseEvent, spread: number) => void): void {
  let before = 1;
  for (const type of ["gesturestart", "gesturechange"]) root.addEventListener(type, (event) => {
    event.preventDefault();  // it would enlarge the page
    const pinch = event as MouseEvent & { scale: number };
    if (type === "gesturechange") onPinch(pinch, pinch.scale / before);
    before = pinch.scale;
  });
}
