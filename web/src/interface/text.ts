// Texts with their markup, and the room they take.
import { enlargement } from "../services/screen.ts";
import { mark } from "./commands.ts";
import { LETTERS } from "./letters.ts";

export interface TextStyle { size: number; lineHeight: number; weight: number }

const TAGS: Record<string, "b" | "s" | "u"> = { [mark.BOLD]: "b", [mark.STRUCK]: "s", [mark.UNDERLINED]: "u" };
const ENDS: string[] = [mark.BOLD_END, mark.STRUCK_END, mark.UNDERLINED_END, mark.LINK_END];
const MARKS = /([\x01-\x06\x0E-\x10])/;

// Whatever people or servers wrote becomes text nodes and nothing else.
export function textNodes(marked: string, onLink?: (name: string) => void): DocumentFragment {
  const all = document.createDocumentFragment();
  let place: Node = all;
  const pieces = marked.split(MARKS);
  for (let i = 0; i < pieces.length; i++) {
    const piece = pieces[i];
    if (TAGS[piece]) {
      place = place.appendChild(document.createElement(TAGS[piece]));
    } else if (piece === mark.LINK) {
      const name = pieces[i + 1];
      const link = place.appendChild(document.createElement("a"));
      link.href = "#";
      link.addEventListener("click", (event) => {
        event.preventDefault();
        onLink?.(name);
      });
      place = link;
      i += 2;  // the name and its end
    } else if (ENDS.includes(piece)) {
      place = place.parentNode ?? all;
    } else if (piece) {
      place.appendChild(document.createTextNode(piece));
    }
  }
  return all;
}

export function setFont(style: CSSStyleDeclaration, { size, lineHeight, weight }: TextStyle): void {
  const height = lineHeight ? `${lineHeight}px` : "normal";
  style.font = `${weight} ${size}px/${height} ${LETTERS}`;
  style.letterSpacing = weight >= 800 ? "-0.012em" : "";
}

const LARGEST_CACHE = 5000;

export class TextMeasure {
  private readonly box = document.createElement("div");
  private readonly known = new Map<string, [number, number]>();

  // Apart from the elements, where a browser takes twice as long to see what a new text changes.
  constructor(root: HTMLElement) {
    const room = document.createElement("div");
    room.className = "interface measure";
    room.ariaHidden = "true";
    this.box.className = "text";
    this.box.append(document.createElement("span"));
    room.append(this.box);
    root.append(room);
    // Until its font has arrived a text may have another size.
    document.fonts.addEventListener("loadingdone", () => this.known.clear());
  }

  // Width and height when lines may be `width` long; 0: one line.
  measure(text: string, style: TextStyle, width: number): [number, number] {
    const font = `${style.size} ${style.lineHeight} ${style.weight}`;
    const line = this.known.get(`${font} 0 ${text}`);
    if (line && line[0] <= width) return line;  // it has room enough
    const key = `${font} ${width} ${text}`;
    let room = this.known.get(key);
    if (room) return room;
    if (this.known.size >= LARGEST_CACHE) this.known.clear();
    setFont(this.box.style, style);
    this.box.style.width = width ? `${width}px` : "max-content";
    const lines = this.box.firstElementChild!;
    lines.replaceChildren(textNodes(text));
    const { width: wide, height } = lines.getBoundingClientRect();
    lines.replaceChildren();
    // Rounded up, or a text might break within its own width.
    room = [Math.ceil(wide / enlargement), height / enlargement];
    this.known.set(key, room);
    return room;
  }
}
