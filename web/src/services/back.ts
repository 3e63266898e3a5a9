// Phones and tablets have no Escape key. The browser's "back" leaves the same things there, one at a time, and the page
// once there is nothing else to leave.
import { isHandheld } from "./device.ts";

// Steps of the browser's history that "back" takes first. Browsers pass over those that a page adds by itself, so there are
// enough for several "back"s without a touch in between.
const STEPS = 4;
const place = () => Number(history.state);  // how many of them are behind; the page's own begins without any

// `leave` answers whether there was anything.
export function followBack(leave: () => boolean): void {
  if (!isHandheld()) return;
  let latest = place();
  addEventListener("pointerup", () => {
    while (place() < STEPS) history.pushState(place() + 1, "");
    latest = STEPS;
  });
  addEventListener("popstate", () => {
    const isBack = place() < latest;
    latest = place();
    if (isBack && !leave()) history.go(latest ? -latest : -1);
  });
}
