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

test("the demo home stands, from above and around, by day and by night", async () => {
  const page = await site.visitor({ viewport: { width: 800, height: 500 } });
  await page.goto("/showroom?home");
  const becomes = async (x: number, y: number, isRight: (red: number, green: number, blue: number) => boolean) => {
    let color: number[] = [];
    for (let tries = 0; tries < 60; tries++) {
      const [red, green, blue] = color = await colorAt(page, x, y);
      if (isRight(red, green, blue)) return;
      await page.waitForTimeout(500);
    }
    assert.fail(`The point ${x}, ${y} stays ${color}`);
  };
  const isTerracotta = (red: number, green: number, blue: number) => red > green + 40 && green > blue + 10;
  const isPale = (...channels: number[]) => Math.min(...channels) > 200;
  const isDark = (...channels: number[]) => Math.max(...channels) < 110;

  await becomes(170, 345, isTerracotta);  // the tiles of the terrace
  await becomes(20, 20, isPale);
  await page.keyboard.press("3");
  await becomes(20, 400, isPale);
  await page.getByRole("radio", { name: "Momento del día" }).click();
  await page.getByRole("radio", { name: "Noche" }).click();
  await becomes(20, 400, isDark);
});
