// The window's size, what notches leave of it, and how fine its pixels are.

const probe = document.createElement("div");
probe.style.cssText =
  "position:fixed;visibility:hidden;pointer-events:none;inset:env(safe-area-inset-top,0px) " +
  "env(safe-area-inset-right,0px) env(safe-area-inset-bottom,0px) env(safe-area-inset-left,0px)";

let shape: number[] | undefined;

// Width, height, safe area (left, bottom, width, height), physical pixels per pixel.
export function screenShape(): number[] {
  if (!shape) {
    if (!probe.isConnected) {
      document.body.append(probe);
      new ResizeObserver(() => shape = undefined).observe(probe);
      addEventListener("resize", () => shape = undefined);
    }
    const safe = probe.getBoundingClientRect();
    shape = [innerWidth, innerHeight, safe.left, innerHeight - safe.bottom, safe.width, safe.height, devicePixelRatio];
  }
  return shape;
}
