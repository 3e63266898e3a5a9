// One element of the interface in the page.
import { type Hands, ElementKind } from "../program.ts";
import { InterfaceCommand, Overflow, Shadow } from "./commands.ts";
import { type NativeControl, showControl } from "./control.ts";
import icons from "./icons.json";
import type { Pictures } from "./pictures.ts";
import type { Reader } from "./reader.ts";
import { setFont, textNodes } from "./text.ts";

const SVG = "http://www.w3.org/2000/svg";
const SHADOWS = {
  [Shadow.None]: "",
  [Shadow.Raised]: "0 1px 2px rgba(13,21,32,.10), 0 2px 8px rgba(13,21,32,.07)",
  [Shadow.Floating]: "0 2px 4px rgba(13,21,32,.08), 0 10px 28px rgba(13,21,32,.14)",
  [Shadow.Popup]: "0 4px 8px rgba(13,21,32,.10), 0 28px 72px rgba(13,21,32,.28)",
};
const SIDES = ["flex-start", "center", "flex-end"], LINES = ["left", "center", "right"];

function svg(name: string, attributes: Record<string, string | number>, ...children: Element[]): SVGElement {
  const made = document.createElementNS(SVG, name);
  for (const [key, value] of Object.entries(attributes)) made.setAttribute(key, String(value));
  made.append(...children);
  return made;
}

const drawings = new Map<string, Node>();
const parser = document.createElement("template");

function drawing(name: string): Node {
  let known = drawings.get(name);
  if (!known) {
    const source = (icons as Record<string, string>)[name];
    if (!source) console.warn(`There is no icon "${name}"`);
    parser.innerHTML = source ?? "<svg></svg>";
    known = parser.content.firstChild!;
    drawings.set(name, known);
  }
  return document.importNode(known, true);
}

export class ElementView {
  node: HTMLElement = document.createElement("div");
  isModal = false;
  control?: NativeControl;
  private parts: Partial<Record<"picture" | "arc" | "icon" | "text", Element>> = {};
  private leavePicture = () => {};
  private drawArc?: () => void;  // its thickness doesn't grow with the element
  private isInScene = false;

  constructor(private readonly number: number, private readonly hands: Hands, private readonly pictures: Pictures) {
    this.node.className = "element";
  }

  // What the element shows itself lies below its children, with the control lowest: whatever else lies in it lets the
  // pointer through.
  private setPart(part: "picture" | "arc" | "icon" | "text", shown?: Element): void {
    const present = this.parts[part];
    if (present && shown) present.replaceWith(shown);
    else if (shown) this.control ? this.control.after(shown) : this.node.prepend(shown);
    else present?.remove();
    this.parts[part] = shown;
  }

  // How many of the node's children belong to the element itself.
  get ownNodes(): number {
    return (this.control ? 1 : 0) + Object.values(this.parts).filter(Boolean).length;
  }

  place(reader: Reader): void {
    const [x, y, width, height, pivotX, pivotY, scaleX, scaleY, rotation] = reader.floatList(9);
    const { style } = this.node;
    style.width = `${width}px`;
    style.height = `${height}px`;
    this.node.classList.toggle("window", reader.flag());
    this.drawArc?.();
    if (this.isInScene) return;
    style.left = `${x}px`;
    style.bottom = `${y}px`;
    const isPlain = scaleX === 1 && scaleY === 1 && rotation === 0;
    style.transform = isPlain ? "" : `rotate(${-rotation}deg) scale(${scaleX}, ${scaleY})`;
    style.transformOrigin = isPlain ? "" : `${pivotX * 100}% ${100 - pivotY * 100}%`;
  }

  canvas(reader: Reader, pageHeight: number): void {
    this.isInScene = reader.flag();
    if (!this.isInScene) return;
    const { style } = this.node;
    const isInSight = reader.flag();
    style.display = isInSight ? "" : "none";
    if (!isInSight) return;
    const m = new DOMMatrix(reader.floatList(16));
    // Depth means nothing to the page, and its y runs down, from the upper left corner.
    Object.assign(m, { m13: 0, m23: 0, m31: 0, m32: 0, m33: 1, m34: 0, m43: 0 });
    const page = new DOMMatrix([1, 0, 0, -1, 0, pageHeight]);
    const local = new DOMMatrix([1, 0, 0, -1, 0, parseFloat(style.height)]);
    Object.assign(style, { left: "0", top: "0", bottom: "", transformOrigin: "0 0" });
    style.transform = page.multiply(m).multiply(local).toString();
  }

  group(reader: Reader): void {
    const opacity = reader.float();
    this.node.style.opacity = opacity === 1 ? "" : String(opacity);
    this.node.classList.toggle("untouchable", !reader.flag());
    this.isModal = reader.flag();
    this.node.classList.toggle("pinched", reader.flag());
    if (this.isModal && !(this.node instanceof HTMLFormElement)) this.becomeForm();
    this.node.ariaModal = this.isModal ? "true" : null;
    const name = reader.text(), place = reader.word(), listLength = reader.word();
    const isPartOfPanel = name && this.node.parentElement?.closest("[role=region], [role=dialog]");
    const part = name ? (isPartOfPanel ? "group" : "region") : place ? "listitem" : listLength ? "list" : null;
    this.node.role = this.isModal ? "dialog" : part;
    this.node.ariaPosInSet = place ? String(place) : null;
    this.node.ariaSetSize = place ? String(listLength) : null;
    if (!this.isModal) this.node.ariaLabel = name || null;
  }

  // Password managers look for forms, and for their leaving once a sign-in has worked.
  private becomeForm(): void {
    const form = document.createElement("form");
    form.className = this.node.className;
    form.style.cssText = this.node.style.cssText;
    form.addEventListener("submit", (event) => event.preventDefault());
    form.append(...this.node.childNodes);
    this.node.replaceWith(form);
    this.node = form;
  }

  box(reader: Reader): void {
    const { style } = this.node;
    const color = reader.color(), fade = reader.float();
    const catches = reader.flag();
    const [radius, outline] = reader.floatList(2);
    const outlineColor = reader.color(), gap = reader.float();
    const shadow: Shadow = reader.word();
    const [fill, thickness, from, sweep] = reader.floatList(4);
    const texture = reader.word();

    const isPlain = !texture && !thickness;
    style.transition = fade ? `background-color ${fade}s` : "";
    style.backgroundColor = isPlain && fill === 1 ? color : "";
    style.backgroundImage = isPlain && fill < 1 ? `linear-gradient(90deg, ${color} ${fill * 100}%, transparent 0)` : "";
    style.pointerEvents = catches ? "auto" : "";
    style.borderRadius = radius ? `${radius}px` : "";
    style.setProperty("--radius", radius ? `${radius}px` : "");
    const isRing = outline > 0 && gap > 0;
    style.outline = isRing ? `${outline}px solid ${outlineColor}` : "";
    style.outlineOffset = isRing ? `${gap}px` : "";
    this.node.classList.toggle("lined", outline > 0 && !isRing);
    style.setProperty("--line", `${outline}px ${outlineColor}`);
    style.boxShadow = SHADOWS[shadow];
    this.drawArc = thickness ? () => this.setPart("arc", this.arc(color, thickness, from, sweep * fill)) : undefined;
    if (this.drawArc) this.drawArc();
    else this.setPart("arc");
    this.picture(texture, color, reader);
  }

  private arc(color: string, thickness: number, from: number, sweep: number): Element {
    const size = parseFloat(this.node.style.width);
    const length = Math.max(sweep, 0.01);
    const circle = svg("circle", {
      cx: size / 2, cy: size / 2, r: (size - thickness) / 2, fill: "none", stroke: color, "stroke-width": thickness,
      "stroke-linecap": sweep < 360 ? "round" : "butt", pathLength: 360, "stroke-dasharray": `${length} 720`,
      transform: `rotate(${from - 90} ${size / 2} ${size / 2})`,
    });
    return svg("svg", { class: "arc", "aria-hidden": "true", viewBox: `0 0 ${size} ${size}` }, circle);
  }

  private picture(texture: number, color: string, reader: Reader): void {
    this.leavePicture();
    this.setPart("picture");
    if (!texture) return;
    const keepsAspect = reader.flag();
    const [x, y, width, height] = reader.floatList(4);
    const [left, bottom, right, top] = reader.floatList(4);
    this.leavePicture = this.pictures.use(texture, (shown) => {
      if (left || bottom || right || top) {
        const layer = document.createElement("div");
        layer.className = "picture";
        layer.style.cssText = `border-style:solid;border-width:${top}px ${right}px ${bottom}px ${left}px;` +
          `border-image:url(${shown.address}) ${top} ${right} ${bottom} ${left} fill`;
        return this.setPart("picture", layer);
      }
      const image = svg("image", { href: shown.address, width: shown.width, height: shown.height,
        preserveAspectRatio: "none" });
      // The inner one cuts off what lies around the area.
      const area = svg("svg", { width, height, viewBox: `${x} ${shown.height - y - height} ${width} ${height}` }, image);
      const layer = svg("svg", { class: "picture", "aria-hidden": "true", viewBox: `0 0 ${width} ${height}`,
        preserveAspectRatio: keepsAspect ? "xMidYMid meet" : "none" }, area);
      if (color !== "#ffffffff") this.tint(layer, image, color);
      this.setPart("picture", layer);
    });
  }

  private tint(layer: Element, image: Element, color: string): void {
    const [r, g, b, a] = [1, 3, 5, 7].map((at) => parseInt(color.slice(at, at + 2), 16) / 255);
    const matrix = svg("feColorMatrix", { values: `${r} 0 0 0 0 0 ${g} 0 0 0 0 0 ${b} 0 0 0 0 0 ${a} 0` });
    const id = `tint-${this.number}`;
    layer.prepend(svg("filter", { id, "color-interpolation-filters": "sRGB" }, matrix));
    image.setAttribute("filter", `url(#${id})`);
  }

  icon(reader: Reader): void {
    const name = reader.text(), isSolid = reader.flag();
    const color = reader.color(), fade = reader.float();
    const wanted = isSolid ? `${name}-fill` : name;
    let shown = this.parts.icon as HTMLElement | undefined;
    if (shown?.dataset.name !== wanted) {
      shown = document.createElement("i");
      shown.className = "icon";
      shown.ariaHidden = "true";
      shown.dataset.name = wanted;
      if (name) shown.append(drawing(wanted));
      this.setPart("icon", shown);
    }
    shown.style.color = color;
    shown.style.transition = fade ? `color ${fade}s` : "";
  }

  text(reader: Reader): void {
    const marked = reader.text();
    const [size, lineHeight] = reader.floatList(2);
    const weight = reader.integer(), align = reader.word();
    const overflow: Overflow = reader.word();
    const isPartOfName = reader.flag(), isNews = reader.flag(), heading = reader.word();
    const color = reader.color(), fade = reader.float();

    let shown = this.parts.text as HTMLElement | undefined;
    if (!shown) {
      shown = document.createElement("div");
      shown.className = "text";
      shown.append(document.createElement("span"));
      this.setPart("text", shown);
    }
    const lines = shown.firstElementChild as HTMLElement;
    if (shown.dataset.marked !== marked) {
      shown.dataset.marked = marked;
      lines.replaceChildren(textNodes(marked, (name) => this.hands.element(ElementKind.Press, this.number, name, 0)));
    }
    // The control says it already.
    shown.ariaHidden = isPartOfName ? "true" : null;
    shown.role = isNews ? "alert" : null;
    if (heading) {
      // What is pressed to open a section is its title, too: then this stands around the control.
      const title = (isPartOfName && shown.closest(".element:has(> .control)")) || shown;
      Object.assign(title, { role: "heading", ariaLevel: String(heading) });
    }
    setFont(shown.style, { size, lineHeight, weight });
    shown.style.color = color;
    shown.style.transition = fade ? `color ${fade}s` : "";
    shown.style.justifyContent = SIDES[Math.floor(align / 3)];
    shown.style.textAlign = LINES[align % 3];
    lines.style.whiteSpace = overflow === Overflow.Ellipsis || overflow === Overflow.Show ? "pre" : "";
    lines.classList.toggle("two-lines", overflow === Overflow.TwoLines);
    lines.style.overflow = overflow === Overflow.Ellipsis ? "hidden" : "";
    lines.style.textOverflow = overflow === Overflow.Ellipsis ? "ellipsis" : "";
    lines.style.alignSelf = overflow === Overflow.Show ? SIDES[align % 3] : "";
  }

  showControl(reader: Reader): void {
    const shown = showControl(this.number, this.control, reader, this.hands);
    if (shown === this.control) return;
    if (this.control) this.control.replaceWith(shown);
    else this.node.prepend(shown);
    this.control = shown;
  }

  clear(aspect: InterfaceCommand): void {
    const { style } = this.node;
    if (aspect === InterfaceCommand.Icon) this.setPart("icon");
    if (aspect === InterfaceCommand.Text) this.setPart("text");
    if (aspect === InterfaceCommand.Control) {
      this.control?.remove();
      this.control = undefined;
    }
    if (aspect === InterfaceCommand.Group) {
      style.opacity = "";
      this.isModal = false;
      this.node.role = this.node.ariaModal = this.node.ariaLabel = null;
    }
    if (aspect === InterfaceCommand.Box) {
      this.leavePicture();
      this.setPart("picture");
      this.setPart("arc");
      this.drawArc = undefined;
      this.node.classList.remove("lined");
      for (const property of ["background-color", "background-image", "pointer-events", "outline", "box-shadow"]) {
        style.removeProperty(property);
      }
    }
  }

  remove(): void {
    this.leavePicture();
    this.node.remove();
  }
}
