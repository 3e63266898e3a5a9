// What the GPU is asked for to show the demo home from outside. There is no goal yet: the numbers are to be watched.
import { Site } from "../../web/tests/site.ts";
import { printRatio } from "./ratios.ts";

// Counts what is drawn into the page's own picture, apart from shadows and light that is caught.
function countDrawing(): void {
  const gl = WebGL2RenderingContext.prototype, total = { calls: 0, triangles: 0 };
  let isPicture = true;
  const { bindFramebuffer, clear, drawElements, drawArrays } = gl;
  const add = (mode: number, corners: number) => {
    if (!isPicture || mode !== gl.TRIANGLES) return;
    total.calls++;
    total.triangles += corners / 3;
  };
  gl.bindFramebuffer = function (target, buffer) { isPicture = !buffer; bindFramebuffer.call(this, target, buffer); };
  gl.clear = function (mask) { if (isPicture) total.calls = total.triangles = 0; clear.call(this, mask); };
  gl.drawElements = function (mode, count, type, offset) { add(mode, count); drawElements.call(this, mode, count, type, offset); };
  gl.drawArrays = function (mode, first, count) { add(mode, count); drawArrays.call(this, mode, first, count); };
  Object.assign(window, { drawn: total });
}

const site = await Site.open("bench");
try {
  const page = await site.visitor({ viewport: { width: 1280, height: 800 } });
  await page.addInitScript(countDrawing);
  await page.goto("/showroom?home");
  await page.locator("#loading").waitFor({ state: "detached" });
  await page.waitForTimeout(10_000);  // until the furniture stands
  await page.keyboard.press("3");
  await page.waitForTimeout(5000);
  const { calls, triangles } = await page.evaluate("drawn") as { calls: number; triangles: number };
  printRatio("Demo home from outside, draw calls", calls);
  printRatio("Demo home from outside, triangles", triangles);
} finally {
  await site.close();
}
