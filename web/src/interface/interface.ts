// Shows the engine's interface as HTML elements, and tells the program what people do with it.
import { type Hands, type Memory, ElementKind } from "../program.ts";
import { InterfaceCommand } from "./commands.ts";
import type { NativeControl } from "./control.ts";
import { ElementView } from "./element.ts";
import { followHands, isField } from "./hands.ts";
import { Pictures } from "./pictures.ts";
import { Reader } from "./reader.ts";
import { isWiderThanWindow } from "../services/screen.ts";
import "./style.ts";
import { TextMeasure, type TextStyle } from "./text.ts";

const UNTIL_HEARD = 10_000;  // milliseconds

export class Interface {
  private readonly layer = document.createElement("div");
  private readonly news = document.createElement("div");
  private readonly elements = new Map<number, ElementView>();
  private readonly pictures = new Pictures();
  private readonly texts: TextMeasure;
  private readonly hands: Hands;
  private isShowing = false;
  private focused?: NativeControl;  // also while a modal element keeps it from the keyboard
  private hasModals = false;
  private width = 0;  // of the page, which takes a browser long to tell while elements change

  constructor(private readonly root: HTMLElement, private readonly memory: Memory, hands: Hands) {
    this.layer.className = "interface";
    this.news.className = "news";
    this.news.ariaLive = "polite";
    root.append(this.layer, this.news);
    this.texts = new TextMeasure(root);
    // What changes the page may move the focus. That is no news for the engine, which has just asked for it, and no
    // call may enter the program while its memory is being read.
    this.hands = { ...bound(hands), element: (...what) => { if (!this.isShowing) hands.element(...what); } };
    followHands(root, hands);
    this.layer.addEventListener("focusin", (event) => this.followFocus(event.target as NativeControl, true));
    this.layer.addEventListener("focusout", (event) => this.followFocus(event.target as NativeControl, false));
    this.layer.addEventListener("keydown", (event) => this.followTab(event));
    visualViewport!.addEventListener("resize", () => this.shareTouches());
    new ResizeObserver(() => {
      this.width = root.clientWidth;
      this.shareTouches();
    }).observe(root);
    // The focus is marked for those who move it by keys. What is typed into a field says nothing about that.
    addEventListener("pointerdown", () => this.layer.classList.add("by-hand"), true);
    addEventListener("keydown", ({ key, target }) => {
      if (key === "Tab" || !isField(target)) this.layer.classList.remove("by-hand");
    }, true);
  }

  show(commands: Uint32Array): void {
    this.isShowing = true;
    try {
      const reader = new Reader(commands, this.memory);
      while (!reader.isAtEnd) this.apply(reader.word(), reader.word(), reader);
      this.lockBehindModals();
      // Moving an element in the page takes its focus away, and so does what covered it until now.
      const { focused } = this;
      if (focused?.isConnected && focused !== document.activeElement && !isCovered(focused)) {
        focused.disabled = false;  // it keeps what it does to itself, see control.ts
        focused.focus({ preventScroll: true });
      }
    } finally {
      this.isShowing = false;
    }
  }

  // Width and height when lines may be `width` long; 0: one line.
  measureText(text: string, style: TextStyle, width: number): [number, number] {
    return this.texts.measure(text, style, width);
  }

  // To people who can't see the screen, once they have heard what is being said. A line of its own each time: the same
  // one may be news again.
  say(text: string): void {
    const line = document.createElement("p");
    line.textContent = text;
    this.news.append(line);
    setTimeout(() => line.remove(), UNTIL_HEARD);
  }

  private apply(command: InterfaceCommand, number: number, reader: Reader): void {
    const element = this.elements.get(number);
    switch (command) {
      case InterfaceCommand.Remove:
        element?.remove();
        this.elements.delete(number);
        break;
      case InterfaceCommand.Place: this.place(number, reader); break;
      case InterfaceCommand.Children: this.order(element, reader.wordList()); break;
      case InterfaceCommand.Canvas: element!.canvas(reader, this.layer.clientHeight); break;
      case InterfaceCommand.Group: element!.group(reader); break;
      case InterfaceCommand.Box: element!.box(reader); break;
      case InterfaceCommand.Icon: element!.icon(reader); break;
      case InterfaceCommand.Text: element!.text(reader); break;
      case InterfaceCommand.Control: element!.showControl(reader); break;
      case InterfaceCommand.Clear: element!.clear(reader.word()); break;
      case InterfaceCommand.Focus:
        this.layer.style.setProperty("--mark", reader.color());
        this.focus(element);
        break;
      case InterfaceCommand.Texture:
        this.pictures.set(number, reader.flag(), reader.word(), reader.word(), reader.bytes());
        break;
      case InterfaceCommand.DropTexture: this.pictures.drop(number); break;
      default: throw new Error(`The interface knows no command ${command}`);
    }
  }

  private place(number: number, reader: Reader): void {
    const parent = this.elements.get(reader.word())?.node ?? this.layer;
    let element = this.elements.get(number);
    if (!element) {
      element = new ElementView(number, this.hands, this.pictures);
      this.elements.set(number, element);
    }
    if (element.node.parentNode !== parent) parent.append(element.node);
    element.place(reader);
  }

  // Moves as few as possible: an element that is moved in the page loses the focus.
  private order(parent: ElementView | undefined, numbers: number[]): void {
    const place = parent?.node ?? this.layer;
    let next = place.children[parent?.ownNodes ?? 0] as Element | null;
    for (const number of numbers) {
      const { node } = this.elements.get(number)!;
      if (next !== node && next?.nextElementSibling === node) {
        place.append(next);
        next = node;
      }
      if (next === node) next = node.nextElementSibling;
      else place.insertBefore(node, next);
    }
  }

  private focus(element: ElementView | undefined): void {
    if (this.focused && this.focused !== element?.control) this.focused.blur();
    this.focused = element?.control;
  }

  private followFocus(control: NativeControl, hasFocus: boolean): void {
    if (this.isShowing || (!hasFocus && isCovered(control))) return;
    this.focused = hasFocus ? control : undefined;
    const number = this.numberOf(control);
    if (number) this.hands.element(hasFocus ? ElementKind.Focus : ElementKind.Blur, number, "", 0);
  }

  // Not left to the next frame: people type on at once.
  private followTab(event: KeyboardEvent): void {
    const number = event.key === "Tab" && !event.shiftKey && this.numberOf(event.target as HTMLElement);
    const next = number && this.elements.get(this.hands.next(number));
    if (!next) return;
    event.preventDefault();
    next.control?.focus();
  }

  // Two fingers belong to the scene. Over a popup or a page they enlarge what is there to read, and what is enlarged
  // can be made small again anywhere. A page that is wider than its window is moved sideways.
  private shareTouches(): void {
    const zooms = this.hasModals || visualViewport!.scale > 1, scrolls = isWiderThanWindow(this.width);
    this.layer.classList.toggle("enlarged", visualViewport!.scale > 1);
    this.root.style.touchAction = [zooms && "pinch-zoom", scrolls && "pan-x"].filter(Boolean).join(" ") || "none";
  }

  private numberOf(control: HTMLElement): number | undefined {
    for (const [number, element] of this.elements) {
      if (element.control === control) return number;
    }
  }

  // What lies behind the topmost modal element is out of reach for the keyboard and for screen readers. They call a
  // modal element by its title, or else by the largest words in it.
  private lockBehindModals(): void {
    const modals = [...this.elements.values()].filter((element) => element.isModal).map((element) => element.node);
    if (!modals.length && !this.hasModals) return;
    this.hasModals = modals.length > 0;
    this.shareTouches();
    for (const node of modals) node.ariaLabel = titleOf(node)?.textContent ?? null;
    this.layer.querySelectorAll("[inert]").forEach((node) => node.removeAttribute("inert"));
    const top = modals.reduce<Element | undefined>((highest, node) =>
      highest && highest.compareDocumentPosition(node) & Node.DOCUMENT_POSITION_PRECEDING ? highest : node, undefined);
    for (let node = top; node && node !== this.layer; node = node.parentElement ?? undefined) {
      for (let behind = node.previousElementSibling; behind; behind = behind.previousElementSibling) {
        behind.toggleAttribute("inert", true);
      }
    }
  }
}

const isCovered = (node: Element): boolean => node.closest("[inert]") !== null;

const bound = (hands: Hands): Hands => ({
  pointer: hands.pointer.bind(hands), wheel: hands.wheel.bind(hands), key: hands.key.bind(hands),
  element: hands.element.bind(hands), next: hands.next.bind(hands),
});

function titleOf(node: HTMLElement): HTMLElement | undefined {
  const title = node.querySelector<HTMLElement>("[role=heading]");
  if (title) return title;
  const size = (text: HTMLElement) => parseFloat(text.style.fontSize);
  return [...node.querySelectorAll<HTMLElement>(".text")]
    .filter((text) => /\p{L}/u.test(text.textContent!))
    .reduce<HTMLElement | undefined>((largest, text) => largest && size(largest) >= size(text) ? largest : text, undefined);
}
