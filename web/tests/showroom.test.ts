// The showroom's pages: everything that the engine can draw, and the demo home.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import type { Page } from "playwright-core";
import { Site } from "./site.ts";

let site: Site;
before(async () => { site = await Site.open(); });
after(() => site?.close());

test("the showroom shows everything without a complaint, and its controls work", async () => {
  const page = await site.visitor({ viewport: { width: 1300, height: 800 } });
  const complaints: string[] = [];
  page.on("pageerror", (error) => complaints.push(error.message));
  page.on("console", (line) => { if (line.type() === "error") complaints.push(line.text()); });
  await page.goto("/showroom");
  await page.locator("#loading").waitFor({ state: "detached" });

  const board = page.getByRole("button", { name: "Pulsar" });
  await board.click();
  await board.click();
  await page.getByText("Pulsaciones: 2").waitFor();

  await page.getByRole("slider", { name: "Intensidad" }).focus();
  await page.keyboard.press("End");
  await page.getByText("2,0").waitFor();
  assert.deepEqual(complaints, []);
});

// What the page shows at a point: red, green and blue.
async function colorAt(page: Page, x: number, y: number): Promise<number[]> {
  const picture = await page.screenshot({ clip: { x, y, width: 1, height: 1 } });
  return page.evaluate(async (file) => {
    const image = await createImageBitmap(await (await fetch(file)).blob());
    const canvas = new OffscreenCanvas(1, 1).getContext("2d")!;
    canvas.drawImage(image, 0, 0);
    return [...canvas.getImageData(0, 0, 1, 1).data.slice(0, 3)];
  }, `data:image/png;base64,${picture.toString("base64")}`);
}

type IsRight = (red: number, green: number, blue: number) => boolean;
const isPale: IsRight = (...channels) => Math.min(...channels) > 200;
const isDark: IsRight = (...channels) => Math.max(...channels) < 110;

const PATIENCE = 600;  // half seconds: a processor with much else to do draws slowly

async function becomes(page: Page, x: number, y: number, isRight: IsRight): Promise<void> {
  let color: number[] = [];
  for (let tries = 0; tries < PATIENCE; tries++) {
    const [red, green, blue] = color = await colorAt(page, x, y);
    if (isRight(red, green, blue)) return;
    await page.waitForTimeout(500);
  }
  assert.fail(`The point ${x}, ${y} stays ${color}`);
}

test("the demo home stands, from above and around, by day and by night", async () => {
  const page = await site.visitor({ viewport: { width: 800, height: 500 } });
  await page.goto("/showroom?home");
  await becomes(page, 170, 345, (red, green, blue) => red > green + 40 && green > blue + 10);  // the terrace's terracotta
  await becomes(page, 20, 20, isPale);
  await page.keyboard.press("3");
  await becomes(page, 20, 400, isPale);
  await page.getByRole("radio", { name: "Momento del día" }).click();
  await page.getByRole("radio", { name: "Noche" }).click();
  await becomes(page, 20, 400, isDark);
});

for (const quality of ["plain", "high"]) {
  test(`in ${quality} quality the sky behind a window is bright by day and dark at night, when the room is lit`, async () => {
    const page = await site.visitor({ viewport: { width: 320, height: 200 } });
    const look = (light: number) => `/showroom?home&quality=${quality}&look=-2.2,1.5,-2.9,-90,-8,70,${light}`;
    await page.goto(look(1));
    const sky = [144, 98] as const, wall = [250, 150] as const;
    await becomes(page, ...sky, isPale);
    await page.evaluate((address) => history.replaceState(null, "", address), look(4));
    await becomes(page, ...sky, (...channels) => Math.max(...channels) < 80);
    await becomes(page, ...wall, (...channels) => Math.max(...channels) > 110);
  });
}
