// Windows that change their size while the editor is open: all of it stays within reach.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import type { Page } from "playwright-core";
import { button, signIn } from "./person.ts";
import { Site } from "./site.ts";

let site: Site;
before(async () => { site = await Site.open(); });
after(() => site?.close());

const TOUCH = { hasTouch: true, isMobile: true };

async function edit(width: number, height: number, options = {}): Promise<Page> {
  const page = await site.visitor({ viewport: { width, height }, ...options });
  await page.goto("/?quality=plain");
  await button(page, "Entrar").waitFor();
  await signIn(page);
  await button(page, /^4 x 3 m/).click();
  await page.getByRole("dialog").first().waitFor({ state: "detached" });
  return page;
}

// Within the window as it is scrolled now.
const areSeen = (page: Page, names: string[]) => page.waitForFunction((all) => all.every((name) => {
  const { x, y, right, bottom } = document.querySelector(`.control[aria-label="${name}"]`)!.getBoundingClientRect();
  return x >= 0 && y >= 0 && right <= innerWidth && bottom <= innerHeight;
}), names);

// The page neither scrolls nor leaves a part of the window empty.
const isFilled = (page: Page) => page.waitForFunction(() => {
  const { width, height } = document.getElementById("application")!.getBoundingClientRect();
  const { scrollWidth, scrollHeight } = document.documentElement;
  return [width, scrollWidth].every((one) => Math.abs(one - innerWidth) < 0.9) &&
    [height, scrollHeight].every((one) => Math.abs(one - innerHeight) < 0.9);
});

for (const [from, options, ...others] of [
  [[1440, 900], {}, [1000, 700], [1920, 1080]],
  [[700, 900], {}, [500, 700], [360, 640], [1200, 800]],
  [[1024, 768], TOUCH, [768, 1024], [512, 768], [1024, 768]],
  [[390, 844], TOUCH, [844, 390], [390, 844]],
] as const) {
  test(`a window of ${from.join(" x ")} can be ${others.map((size) => size.join(" x ")).join(", then ")}`, async () => {
    const page = await edit(from[0], from[1], options);
    for (const [width, height] of [from, ...others]) {
      await page.setViewportSize({ width, height });
      await isFilled(page);
      await areSeen(page, ["Menú", "Construir", "Medir", "2D"]);
    }
  });
}

test("what a much narrower or lower window hides is a turn of the wheel away", async () => {
  const page = await edit(1440, 900);
  await page.setViewportSize({ width: 600, height: 900 });
  await page.mouse.move(300, 500);
  await page.mouse.wheel(300, 0);
  await areSeen(page, ["Menú", "Construir", "Medir"]);
  assert.equal(await page.evaluate(() => scrollY), 0);

  await page.setViewportSize({ width: 1440, height: 360 });
  await button(page, "Construir").hover();
  await page.mouse.wheel(0, 300);
  await areSeen(page, ["Medir", "2D"]);
});
