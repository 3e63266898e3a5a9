// A room is furnished and changed by hand.
import { after, before, test } from "node:test";
import type { Page } from "playwright-core";
import { button, signIn } from "./person.ts";
import { Site } from "./site.ts";

let site: Site;
before(async () => { site = await Site.open(); });
after(() => site?.close());

async function openRoom(page: Page): Promise<void> {
  await page.goto("/");
  await signIn(page);
  await button(page, /^4 x 3 m/).click();
  await page.getByRole("dialog").first().waitFor({ state: "detached" });
}

// The room's middle lies in the middle of what the bars leave free.
async function middle(page: Page): Promise<{ x: number; y: number }> {
  const [top, bottom] = [await button(page, "Menú").boundingBox(), await button(page, "2D").boundingBox()];
  const side = await button(page, "Medir").boundingBox();
  return { x: side!.x / 2, y: (top!.y + top!.height + bottom!.y) / 2 };
}

// The home slides aside for a panel, and back.
async function slide(page: Page): Promise<void> { await page.waitForTimeout(800); }

test("a sofa is carried into the room, a wall is moved, and all of it taken back", async () => {
  const page = await site.visitor();
  await openRoom(page);
  const undo = button(page, "Deshacer").and(page.locator(":enabled"));
  const redo = button(page, "Rehacer").and(page.locator(":enabled"));
  const room = await middle(page);

  for (const entry of ["Catálogo", "Salón", "Sofás y butacas"]) await button(page, entry).click();
  await button(page, /^Sofá Alba/).hover();
  await page.mouse.down();
  await page.mouse.move(room.x, room.y, { steps: 10 });  // the panel leaves the room free, which stands still
  await page.mouse.up();
  await page.getByRole("button", { name: "Cerrar", exact: true }).click();
  await slide(page);
  await page.mouse.click(room.x, room.y);
  await button(page, "Quitar").first().waitFor();

  await page.keyboard.press("Escape");  // its panel
  await page.keyboard.press("Escape");
  await button(page, "Quitar").first().waitFor({ state: "detached" });
  await slide(page);
  const metre = page.viewportSize()!.height / 11;  // of a small home's plan
  const wall = room.x + 2.05 * metre;
  await page.mouse.click(wall, room.y);
  await button(page, "Dividir").waitFor();
  await page.mouse.down();
  await page.mouse.move(wall + metre, room.y, { steps: 10 });
  await page.mouse.up();

  await undo.click();
  await redo.waitFor();
  await page.keyboard.press("Escape");
  await page.mouse.click(wall, room.y);
  await button(page, "Dividir").waitFor();
});
