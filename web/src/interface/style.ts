// What all elements of the interface have in common. Their own looks come from the engine.
const sheet = new CSSStyleSheet();
sheet.replaceSync(`
.interface { position: absolute; inset: 0; overflow: clip; font-size: 16px; pointer-events: none; user-select: none;
  -webkit-user-select: none; -webkit-tap-highlight-color: transparent; -webkit-font-smoothing: antialiased; }
.interface * { box-sizing: border-box; margin: 0; pointer-events: none; }
.interface :is(.element, .text, .icon, .picture, .control, .arc) { position: absolute; }
.interface .element { isolation: isolate; }
.interface .window { overflow: clip; }
.interface .lined::after { content: ""; position: absolute; inset: 0; border-radius: inherit; pointer-events: none;
  box-shadow: inset 0 0 0 var(--line); }
.interface :is(.text, .icon, .picture, .control, .arc) { inset: 0; width: 100%; height: 100%; }
.interface .text { display: flex; flex-direction: column; font-variant-numeric: tabular-nums; }
.interface .text > span { display: block; overflow-wrap: anywhere; white-space: pre-wrap; }
/* Safari's takes more lines than a text needs; no other browser knows that punctuation. */
@supports not (hanging-punctuation: first) { .interface .text > span { text-wrap: pretty; } }
.interface .text > .two-lines { display: -webkit-box; -webkit-box-orient: vertical; -webkit-line-clamp: 2;
  overflow: hidden; }
.interface .text b { font-weight: 700; }
.interface .text a { color: #18222F; font-weight: 700; text-decoration: none; cursor: pointer; pointer-events: auto; }
.interface .text a:hover { text-decoration: underline; }
.interface :is(.picture, .arc) { border-radius: inherit; overflow: hidden; }
.interface .control { appearance: none; display: block; padding: 0; border: 0; background: none; font: inherit;
  color: inherit; cursor: pointer; pointer-events: auto; border-radius: var(--radius, 10px); }
.interface .control[aria-disabled] { cursor: default; pointer-events: none; }
.interface .control:focus-visible { outline: 0; }
.interface:not(.by-hand) .element:has(> .control:focus-visible) { outline: 2px solid var(--mark); outline-offset: 2px;
  border-radius: var(--radius, 10px); }
.interface .window:has(.control:focus-visible) { overflow: visible; clip-path: inset(-4px); }
.interface :is(input, textarea).control:not([type=range]) { cursor: text; resize: none; user-select: text;
  -webkit-user-select: text; }
.interface .element:has(> :is(input, textarea).control:not([type=range]):focus) { outline: 0; }
.interface .element:has(> :is(input, textarea).control:not([type=range], [aria-invalid]):focus) {
  --line: 2px var(--mark) !important; }
.interface .control::placeholder { color: var(--placeholder); font-weight: 400; opacity: 1; }
.interface .control::-webkit-search-cancel-button { display: none; }
.interface input[type=range].control::-webkit-slider-thumb { appearance: none; }
.interface input[type=range].control::-moz-range-thumb { opacity: 0; }
.interface select.control { opacity: 0; }
.interface select.control:focus-visible { opacity: 1; color: transparent; }
.interface select.control option { color: #18222F; }
.interface:not(.enlarged) .pinched { touch-action: none; }
.interface .untouchable, .interface .untouchable * { pointer-events: none !important; }
.news { position: absolute; top: 0; width: 1px; height: 1px; overflow: hidden; clip-path: inset(50%); }
.measure { visibility: hidden; contain: strict; }
/* iOS enlarges the page around a field with smaller letters. */
@supports (-webkit-touch-callout: none) {
  .interface :is(input, textarea, select).control { font-size: max(16px, 1em) !important; } }
/* The system's colours replace all others, and shadows are left out. */
@media (forced-colors: active) {
  .interface .lined:not(:has(> .control))::after { border: 1px solid; }
  .interface .element:has(> .control) { outline: 1px solid; outline-offset: -1px; }  /* else lists cut it off */
  .interface:not(.by-hand) .element:has(> .control:focus-visible),
  .interface .element:has(> :is(input, textarea).control:focus) {
    outline: 4px solid Highlight !important; outline-offset: 2px !important; }
  .interface .window:has(.control:focus-visible) { clip-path: inset(-6px); }
  /* Drawings keep theirs. A sheet is none: controls lie on it, or it has a shadow. */
  .interface :is([style*=gradient],
    .element:not(:has(.control, .text, .icon, .picture, ~ .element .control), [style*=box-shadow])) {
    forced-color-adjust: none; }
  .interface .picture { forced-color-adjust: none; background-color: #FFF; }
  .interface .element:has(> .control[aria-disabled]) * { color: GrayText !important; }
  .interface .element:has(> .control:is([aria-current], [aria-checked=true])) { forced-color-adjust: none;
    background: CanvasText !important; }
  .interface .element:has(> .control:is([aria-current], [aria-checked=true])) * { color: Canvas !important; }
  /* A tick or a number, on its own ground. */
  .interface .element:has(> .control:is([aria-current], [aria-checked=true])) .element:has(.icon, .text) {
    background: none !important; }
}
@media (prefers-reduced-motion: reduce) { .interface * { transition-duration: 0s !important; } }
`);
document.adoptedStyleSheets.push(sheet);
