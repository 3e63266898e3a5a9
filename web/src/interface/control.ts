// The native element behind each control: it takes the keyboard's focus, gives people who can't see the interface its
// name, role and state, and lets them type and choose.
import { type Hands, ElementKind } from "../program.ts";
import { ControlKind, FieldKind, ToggleKind } from "./commands.ts";
import type { Reader } from "./reader.ts";
import { setFont } from "./text.ts";

export type NativeControl = HTMLButtonElement | HTMLInputElement | HTMLTextAreaElement | HTMLSelectElement;

const ROLES = { [ToggleKind.Switch]: "switch", [ToggleKind.Checkbox]: "checkbox", [ToggleKind.Option]: "radio" };

type FieldAttributes = Partial<Pick<HTMLInputElement, "type" | "inputMode" | "autocomplete" | "autocapitalize">>;

const FIELDS: Record<FieldKind, FieldAttributes> = {
  [FieldKind.Text]: { type: "text" },
  [FieldKind.Password]: { type: "password", autocomplete: "current-password" },
  [FieldKind.NewPassword]: { type: "password", autocomplete: "new-password" },
  [FieldKind.ShownPassword]: { type: "text", autocomplete: "current-password", autocapitalize: "off" },
  [FieldKind.Email]: { type: "text", inputMode: "email", autocomplete: "username", autocapitalize: "off" },
  [FieldKind.Number]: { type: "text", inputMode: "decimal" },
  [FieldKind.Search]: { type: "search", autocomplete: "off" },
  [FieldKind.Lines]: {},
  [FieldKind.GivenName]: { type: "text", autocomplete: "given-name", autocapitalize: "words" },
  [FieldKind.FamilyName]: { type: "text", autocomplete: "family-name", autocapitalize: "words" },
  [FieldKind.DialCode]: { autocomplete: "tel-country-code" },
  [FieldKind.Phone]: { type: "text", inputMode: "tel", autocomplete: "tel-national" },
  [FieldKind.Street]: { type: "text", autocomplete: "address-line1", autocapitalize: "words" },
  [FieldKind.StreetDetails]: { type: "text", autocomplete: "address-line2" },
  [FieldKind.PostalCode]:
    { type: "text", inputMode: "text", autocomplete: "postal-code", autocapitalize: "characters" },
  [FieldKind.PostalNumber]: { type: "text", inputMode: "numeric", autocomplete: "postal-code" },
  [FieldKind.City]: { type: "text", autocomplete: "address-level2", autocapitalize: "words" },
  [FieldKind.Province]: { autocomplete: "address-level1" },
  [FieldKind.Country]: { autocomplete: "country-name" },
  [FieldKind.Identifier]: { type: "text", autocapitalize: "off" },
  [FieldKind.Shown]: { type: "text", inputMode: "none" },
};

const isOff = (control: NativeControl) => control.ariaDisabled === "true";

function make<Name extends "button" | "input" | "textarea" | "select">(name: Name): HTMLElementTagNameMap[Name] {
  const made = document.createElement(name);
  made.className = "control";
  made.addEventListener("blur", () => { made.disabled = isOff(made); });
  (made as HTMLElement).addEventListener("keydown", (event) => {
    if (isOff(made) && event.key !== "Tab") event.preventDefault();
  });
  return made;
}

// One that is switched off while it has the focus keeps it, or people would find themselves at the start of the page.
function setEnabled(control: NativeControl, enabled: boolean): void {
  control.ariaDisabled = enabled ? null : "true";
  control.disabled = !enabled && control !== document.activeElement;
  if ("readOnly" in control) control.readOnly = !enabled;
}

// Makes the control on first use and another one when it becomes another kind.
export function showControl(element: number, present: NativeControl | undefined, reader: Reader, hands: Hands,
): NativeControl {
  const name = reader.text();
  const enabled = reader.flag();
  const kind: ControlKind = reader.word();
  const show = { [ControlKind.Button]: button, [ControlKind.Toggle]: toggle, [ControlKind.Slider]: slider,
    [ControlKind.Field]: field, [ControlKind.Dropdown]: dropdown }[kind];
  const control = show(element, present, reader, hands);
  setEnabled(control, enabled);
  if (name) control.ariaLabel = name;
  else control.removeAttribute("aria-label");
  return control;
}

// Clicks by mouse and finger arrive as pointer events; those without a pointer come from the keyboard or from
// assistive technology.
function makeButton(element: number, hands: Hands): HTMLButtonElement {
  const made = make("button");
  made.type = "button";
  made.addEventListener("click", (event) => {
    if (event.detail === 0) hands.element(ElementKind.Press, element, "", 0);
  });
  return made;
}

function button(element: number, present: NativeControl | undefined, reader: Reader, hands: Hands): NativeControl {
  const shown = present instanceof HTMLButtonElement && !present.role ? present : makeButton(element, hands);
  shown.ariaCurrent = reader.flag() ? "true" : null;
  return shown;
}

// Unlike a button it leaves Enter to the form around it.
function makeToggle(element: number, hands: Hands): HTMLButtonElement {
  const made = makeButton(element, hands);
  made.addEventListener("keydown", (event) => {
    if (event.key === "Enter") event.preventDefault();
  });
  return made;
}

function toggle(element: number, present: NativeControl | undefined, reader: Reader, hands: Hands): NativeControl {
  const shown = present instanceof HTMLButtonElement && present.role ? present : makeToggle(element, hands);
  shown.role = ROLES[reader.word() as ToggleKind];
  shown.ariaChecked = String(reader.flag());
  return shown;
}

function slider(element: number, present: NativeControl | undefined, reader: Reader, hands: Hands): NativeControl {
  let shown = present as HTMLInputElement;
  if (present?.type !== "range") {
    shown = make("input");
    shown.type = "range";
    shown.addEventListener("input", () => hands.element(ElementKind.Choose, element, "", shown.valueAsNumber));
    // The engine moves the handle; the browser would put it a little elsewhere.
    shown.addEventListener("mousedown", (event) => {
      event.preventDefault();
      shown.focus({ preventScroll: true });
    });
    shown.addEventListener("touchstart", (event) => event.preventDefault(), { passive: false });
  }
  const [value, min, max, step] = reader.floatList(4);
  Object.assign(shown, { min: String(min), max: String(max), step: step ? String(step) : "any" });
  shown.valueAsNumber = value;
  // From 0 to 1 it is a share, which people read in percent.
  const style = min === 0 && max === 1 ? "percent" : "decimal";
  shown.ariaValueText = reader.text() ||
    value.toLocaleString(document.documentElement.lang, { style, maximumFractionDigits: 2 });
  return shown;
}

function makeField(element: number, name: "input" | "textarea", hands: Hands): HTMLInputElement | HTMLTextAreaElement {
  const made = make(name);
  made.autocomplete = "off";  // unless its kind says more: browsers would offer some name or address
  // Names of files that are pasted on a Mac have their accents apart from the letters. Passwords count as they are.
  const send = () => {
    // Its property is empty in browsers that fill nothing in.
    const isPassword = made.getAttribute("autocomplete")!.endsWith("password");
    hands.element(ElementKind.Type, element, isPassword ? made.value : made.value.normalize(), 0);
  };
  // Sizes and prices are typed anew, not corrected: what is typed would join the suggested ones.
  made.addEventListener("focus", () => { if (made.inputMode === "decimal") made.select(); });
  // While letters are being composed, the text isn't what the user means yet.
  made.addEventListener("input", (event) => {
    if (!(event as InputEvent).isComposing) send();
  });
  made.addEventListener("compositionend", send);
  made.addEventListener("keydown", (event) => {
    if ((event as KeyboardEvent).key !== "Enter" || (event as KeyboardEvent).isComposing) return;
    if (name === "input") hands.element(ElementKind.Commit, element, "", 0);
  });
  return made;
}

// Browsers move the cursor to the end. Where signs have only become others, people go on in the middle.
function setText(shown: HTMLInputElement | HTMLTextAreaElement, text: string): void {
  const cursor = shown.value.length === text.length ? shown.selectionStart : null;
  shown.value = text;
  if (cursor !== null && document.activeElement === shown) shown.setSelectionRange(cursor, cursor);
}

function field(element: number, present: NativeControl | undefined, reader: Reader, hands: Hands): NativeControl {
  const kind: FieldKind = reader.word();
  const text = reader.text(), isNewText = reader.flag();
  const tag = kind === FieldKind.Lines ? "textarea" : "input";
  const isSame = present?.localName === tag;
  const shown = isSame ? present as HTMLInputElement | HTMLTextAreaElement : makeField(element, tag, hands);
  Object.assign(shown, FIELDS[kind]);
  if (!isSame || isNewText) setText(shown, text);
  shown.placeholder = reader.text();
  shown.ariaInvalid = reader.flag() ? "true" : null;
  shown.ariaDescription = reader.text() || null;
  const limit = reader.integer();
  if (limit > 0) shown.maxLength = limit;
  else shown.removeAttribute("maxlength");
  const [size, lineHeight] = reader.floatList(2);
  setFont(shown.style, { size, lineHeight, weight: reader.integer() });
  shown.style.color = reader.color();
  shown.style.setProperty("--placeholder", reader.color());
  const [left, right, top, bottom] = reader.floatList(4);
  shown.style.padding = `${top}px ${right}px ${bottom}px ${left}px`;
  return shown;
}

function dropdown(element: number, present: NativeControl | undefined, reader: Reader, hands: Hands): NativeControl {
  let shown = present as HTMLSelectElement;
  if (!(present instanceof HTMLSelectElement)) {
    shown = make("select");
    shown.addEventListener("change", () => hands.element(ElementKind.Choose, element, "", shown.selectedIndex));
  }
  shown.autocomplete = FIELDS[reader.word() as FieldKind].autocomplete ?? "off";
  const value = reader.integer();
  const options = Array.from({ length: reader.word() }, () => reader.text());
  if (options.length !== shown.length || options.some((text, i) => shown.options[i].text !== text)) {
    shown.replaceChildren(...options.map((text) => new Option(text)));
  }
  shown.selectedIndex = value;
  return shown;
}
