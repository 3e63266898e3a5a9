// The stage that the program fills: its size, what notches leave of it, and how fine its pixels are.
import { isHandheld } from "./device.ts";

// Larger letters, which people choose in their browser's settings, make everything larger, as its zoom does. The program
// still needs a window of this size: in hands a zoom goes only so far, since nobody wants to move the page to and fro there.
const USUAL_LETTERS = 16, SMALLEST = { width: 320, height: 256 };  // pixels
const letters = parseFloat(getComputedStyle(document.documentElement).fontSize);
const most = Math.min(innerWidth / SMALLEST.width, innerHeight / SMALLEST.height);
export const enlargement = Math.min(Math.max(1, letters / USUAL_LETTERS), isHandheld() ? most : Math.max(1, most));
export const pixelRatio = () => devicePixelRatio * enlargement;
// Then the page is moved. The stage's size is for the caller to know: a browser may take long to tell it.
export const isWiderThanWindow = (width: number) => width * enlargement > innerWidth + 1;
export const isHigherThanWindow = (height: number) => height * enlargement > innerHeight + 1;

const FRAMES = 100;  // milliseconds in which there is at least one
const LEAST_KEYBOARD = 100;  // pixels; a bar that the browser hides while scrolling takes less

const stage = document.getElementById("application")!;
if (enlargement !== 1) {
  const size = `${100 / enlargement}%`;
  Object.assign(stage.style, { width: size, height: size, transform: `scale(${enlargement})`, transformOrigin: "0 0" });
}
const probe = document.createElement("div");
probe.style.cssText =
  "position:absolute;visibility:hidden;pointer-events:none;inset:env(safe-area-inset-top,0px) " +
  "env(safe-area-inset-right,0px) env(safe-area-inset-bottom,0px) env(safe-area-inset-left,0px)";

let shape: number[] | undefined;
let keyboard = 0;  // its height

// The program keeps the layout that suits the window at the start, and says what that needs. In a smaller window, or
// enlarged, the page scrolls. What is held in hands may be turned, and its keyboard leaves little height.
export function keepRoom(leastWidth: number, leastHeight: number): void {
  const shortest = Math.min(innerWidth, innerHeight);
  const [width, height] = isHandheld() ? [shortest, 0] : [innerWidth, innerHeight];
  stage.style.minWidth = `${Math.min(width / enlargement, leastWidth)}px`;
  stage.style.minHeight = `${Math.min(height / enlargement, leastHeight)}px`;
}

// A phone's keyboard covers the lower part of the page, and the browser moves the page up behind it. The stage is what
// is left in sight, so that everything stays within reach. Beside another window, a tablet shows the page smaller until
// all its width is seen: then there is room below, too.
function fillWhatIsSeen(): void {
  const { height, pageTop, scale } = visualViewport!;
  if (!isHandheld() || scale > 1) return;
  const covered = document.documentElement.clientHeight / scale - height;
  keyboard = covered > LEAST_KEYBOARD ? covered / enlargement : 0;
  stage.style.top = keyboard ? `${pageTop}px` : "";
  stage.style.height = keyboard ? `${height / enlargement}px` : `${100 / enlargement / scale}%`;
}

// Width, height, safe area (left, bottom, width, height), physical pixels per pixel, the keyboard's height.
export function screenShape(): number[] {
  if (!shape) {
    if (!probe.isConnected) {
      stage.append(probe);
      new ResizeObserver(() => shape = undefined).observe(probe);
      addEventListener("resize", () => shape = undefined);
      // The program has yet to see what was pressed on the page as it stood.
      let change: ReturnType<typeof setTimeout> | undefined;
      const follow = () => {
        clearTimeout(change);
        change = setTimeout(fillWhatIsSeen, FRAMES);
      };
      for (const event of ["resize", "scroll"]) visualViewport!.addEventListener(event, follow);
    }
    const { clientWidth: width, clientHeight: height } = stage;
    const { offsetLeft: left, offsetTop: top, offsetWidth } = probe;
    // A keyboard covers what browsers go on keeping free for a phone's lower edge.
    const bottom = keyboard ? 0 : height - top - probe.offsetHeight;
    shape = [width, height, left, bottom, offsetWidth, height - top - bottom, pixelRatio(), keyboard];
  }
  return shape;
}
