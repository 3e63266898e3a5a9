// Phones and tablets have no Escape key. The browser's "back" leaves the same things there, one at a time, and the page
// once there is nothing else to leave.
import { isHandheld } from "./device.ts";

const INSIDE = "inside";  // the step of the browser's history that "back" takes first

// `leave` answers whether there was anything.
export function followBack(leave: () => boolean): void {
  if (!isHandheld()) return;
  const stepInside = () => {
    if (history.state !== INSIDE) history.pushState(INSIDE, "");
  };
  addEventListener("pointerup", stepInside);  // browsers pass over the steps of a page that nobody has touched
  addEventListener("popstate", () => {
    if (history.state === INSIDE) return;
    if (leave()) stepInside();
    else history.back();
  });
}
