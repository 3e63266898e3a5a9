// The engine's showroom: everything it can draw, on one page.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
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
