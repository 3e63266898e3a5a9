// The interface in a real browser: found, read and used as people and assistive technology do.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import type { Page } from "playwright-core";
import { Site } from "./site.ts";

let site: Site;
before(async () => { site = await Site.open("release", [], "test-site"); });
after(() => site?.close());

async function open(): Promise<Page> {
  const page = await site.visitor({ viewport: { width: 1000, height: 700 } });
  await page.goto("/interface-test");
  await page.locator("#loading").waitFor({ state: "detached" });
  return page;
}
const sees = (page: Page, text: string | RegExp) => page.getByText(text).waitFor();

test("a button is found by its role and pressed by mouse and by keyboard", async () => {
  const page = await open();
  await page.getByRole("button", { name: "Guardar" }).click();
  await sees(page, /pulsado 1,/);
  await page.keyboard.press("Enter");
  await sees(page, /pulsado 2,/);
  assert.ok(await page.getByRole("button", { name: "Apagado" }).isDisabled());

  const all = page.getByRole("switch", { name: "Todas" });
  assert.ok(await all.isChecked());
  await page.keyboard.press("Tab");
  await page.keyboard.press("Space");
  await page.getByRole("switch", { name: "Todas", checked: false }).waitFor();
});

test("a field keeps its keys and shows what people write as text", async () => {
  const page = await open();
  const field = page.getByRole("textbox", { name: "Nombre" });
  await field.click();
  await page.keyboard.type("<b>Ana</b>");
  await sees(page, "Hola, <b>Ana</b>");
  await page.keyboard.press("Control+z");
  await page.getByText("Hola, <b>Ana</b>").waitFor({ state: "detached" });
  await sees(page, /deshecho 0/);
  await field.fill("Jose\u0301");  // as a Mac names files
  await sees(page, "Hola, Jos\u00e9");
  await field.fill("prohibido");
  await page.waitForFunction((input) => !(input as HTMLInputElement).value, await field.elementHandle());
  await page.mouse.click(900, 650);
  await page.keyboard.press("Control+z");
  await sees(page, /escena 1, deshecho 1/);
});

test("what is pasted from a table leaves the cursor behind it", async () => {
  const page = await open();
  const field = page.getByRole("textbox", { name: "Nombre" });
  await field.fill("Casa playa");
  await page.keyboard.press("Home");
  await page.keyboard.insertText("Mi\t");
  await sees(page, "Hola, Mi Casa playa");
  await page.keyboard.type("gran ");
  await sees(page, "Hola, Mi gran Casa playa");
});

test("what is wrong with a field is heard with its name, at once and whenever people come back", async () => {
  const page = await open();
  const field = page.getByRole("textbox", { name: "Nombre" });
  await field.fill("Nadie");
  await page.locator("[aria-live]").getByText("Nombre: Así no se llama nadie").waitFor();
  assert.equal(await field.getAttribute("aria-description"), "Así no se llama nadie");
  await field.fill("Ana");
  await page.locator("[aria-description], [aria-invalid]").waitFor({ state: "detached" });
});

test("a slider takes the arrows and leaves other keys to the scene", async () => {
  const page = await open();
  const slider = page.getByRole("slider", { name: "Luz" });
  await slider.focus();
  const before = await slider.inputValue();
  await page.keyboard.press("ArrowRight");
  assert.notEqual(await slider.inputValue(), before);
  await page.keyboard.press("Control+z");
  await sees(page, /deshecho 1/);
});

test("a shortcut follows the letter on the key, whatever the keyboard", async () => {
  const page = await open();
  const keyboard = await page.context().newCDPSession(page);
  const CONTROL = 2, COMMAND = 4, SHIFT = 8;
  const keys: [code: string, key: string, modifiers: number, undone: number][] = [
    ["KeyZ", "z", CONTROL, 1], ["KeyZ", "z", COMMAND, 2], ["KeyZ", "Z", CONTROL, 3], ["KeyZ", "Z", CONTROL | SHIFT, 3],
    ["KeyY", "z", CONTROL, 4], ["KeyZ", "y", CONTROL, 4],  // German
    ["KeyW", "z", CONTROL, 5], ["KeyZ", "w", CONTROL, 5],  // French
    ["KeyZ", "я", CONTROL, 6], ["KeyZ", "z", 0, 6],
  ];
  for (const [code, key, modifiers, undone] of keys) {
    for (const type of ["rawKeyDown", "keyUp"] as const) {
      await keyboard.send("Input.dispatchKeyEvent", { type, code, key, modifiers });
    }
    await page.waitForTimeout(100);
    const seen = await page.getByText(/deshecho/).innerText();
    assert.match(seen, new RegExp(`deshecho ${undone}\\b`), `${code}: ${key}, ${modifiers}`);
  }
});

test("a pinch on a touch pad leads as far as the fingers go, in Safari's own words, too", async () => {
  const page = await open();
  await page.mouse.move(900, 600);
  await page.keyboard.down("Control");
  for (let step = 0; step < 10; ++step) await page.mouse.wheel(0, -100 * Math.log(2) / 10);
  await page.keyboard.up("Control");
  await sees(page, /separado (19|20|21) décimos/);
  const isLeftToThePage = await page.evaluate(() => [1, 1.5, 2].map((scale) => document.querySelector("canvas")!.dispatchEvent(
    Object.assign(new Event(scale === 1 ? "gesturestart" : "gesturechange", { bubbles: true, cancelable: true }), { scale, clientX: 900, clientY: 600 }))));
  await sees(page, /separado (3[6-9]|4[0-4]) décimos/);
  assert.deepEqual(isLeftToThePage, [false, false, false]);
});

test("a tap reaches nothing that has come under the finger since", async () => {
  const page = await open();
  const isTaken = await page.evaluate(() => {
    const [pressed, other] = document.querySelectorAll("button.control");
    const send = (on: Element, event: Event) => on.dispatchEvent(event);
    const options = { bubbles: true, cancelable: true, detail: 1 };
    const tap = (then: Element) => {
      send(pressed, new PointerEvent("pointerdown", { ...options, pointerType: "touch", pointerId: 7 }));
      send(pressed, new PointerEvent("pointerup", { ...options, pointerType: "touch", pointerId: 7 }));
      return ["mousedown", "click"].map((type) => send(then, new MouseEvent(type, options)));
    };
    return [tap(other), tap(pressed)];
  });
  assert.deepEqual(isTaken, [[false, false], [true, true]]);
});

test("a Mac's keys are up once Command is, though nobody tells", async () => {
  const page = await open();
  await page.mouse.click(900, 600);
  await page.keyboard.down("Meta");
  await page.keyboard.down("a");
  await sees(page, /, anda/);
  await page.keyboard.up("Meta");
  await sees(page, /, quieto/);
});

test("a button standing in the scene is pressed where it is seen, and the scene feels nothing", async () => {
  const page = await open();
  const button = page.getByRole("button", { name: "Borrar" });
  const seen = (await button.boundingBox())!;
  assert.ok(seen.x > 500 && seen.y + seen.height < 350, "right of the middle and above it");
  await button.click();
  await sees(page, /pulsado 1, escena 0/);
});

test("the focus scrolls to what it reaches, a drag scrolls without pressing", async () => {
  const page = await open();
  const last = page.getByRole("button", { name: "Fila 29" });
  const first = page.getByRole("button", { name: "Fila 0" });
  const top = (await first.boundingBox())!.y;
  await last.focus();
  await page.waitForFunction(([button, y]) => button!.getBoundingClientRect().y < y + 100,
    [await last.elementHandle(), top] as const);
  const { x, y } = (await last.boundingBox())!;
  await page.mouse.move(x + 20, y + 10);
  await page.mouse.down();
  await page.mouse.move(x + 20, y + 60, { steps: 5 });
  await page.mouse.up();
  await page.waitForFunction(([button, before]) => button!.getBoundingClientRect().y > before + 20,
    [await last.elementHandle(), y] as const);
});

test("arrows lead through a list and scroll it along", async () => {
  const page = await open();
  await page.getByRole("button", { name: "Fila 0" }).focus();
  for (let i = 0; i < 12; i++) await page.keyboard.press("ArrowDown");
  await page.keyboard.press("ArrowUp");
  const there = page.getByRole("button", { name: "Fila 11" });
  assert.ok(await there.evaluate((button) => button === document.activeElement));
  const belowList = await page.getByRole("button", { name: "Preguntar" }).elementHandle();
  await page.waitForFunction(([row, next]) => row!.getBoundingClientRect().bottom < next!.getBoundingClientRect().top,
    [await there.elementHandle(), belowList] as const);
});

test("each thing in a list says which one of how many it is, though few of them exist", async () => {
  const page = await open();
  const things = page.getByRole("list").getByRole("listitem");
  const heard = () => things.evaluateAll((nodes) =>
    nodes.map((node) => `${node.textContent}: ${node.ariaPosInSet} / ${node.ariaSetSize}`));
  const begin = await heard();
  assert.ok(begin.length < 20);
  assert.deepEqual(begin, begin.map((_, i) => `n.º ${i + 1}: ${i + 1} / 999`));
  await page.mouse.move(900, 60);
  await page.mouse.wheel(0, 100_000);
  await page.getByText("n.º 999").waitFor();
  assert.equal((await heard()).at(-1), "n.º 999: 999 / 999");
});

test("the keyboard is back where it was once nothing covers it any more", async () => {
  const page = await open();
  await page.getByRole("button", { name: "Esperar" }).focus();
  await page.keyboard.press("Enter");
  await page.getByRole("dialog").waitFor();
  await page.getByRole("dialog").waitFor({ state: "detached" });
  await page.waitForFunction(() => document.activeElement!.ariaLabel === "Esperar");
});

test("behind a question nothing can be reached", async () => {
  const page = await open();
  await page.getByRole("button", { name: "Preguntar" }).click();
  await page.getByRole("button", { name: "Sí" }).waitFor();
  const reached = new Set<string | null>();
  for (let i = 0; i < 6; i++) {
    await page.keyboard.press("Tab");
    reached.add(await page.evaluate(() => document.activeElement!.ariaLabel));
  }
  reached.delete(null);  // the page itself, before the round begins again
  assert.deepEqual([...reached].sort(), ["No", "Sí"]);
  await page.getByRole("button", { name: "No" }).click();
  await page.getByRole("button", { name: "Guardar" }).click();
  await sees(page, /pulsado 1, escena 0/);
});

test("an edition can bring its own letters", async () => {
  const page = await open();
  await page.getByRole("button", { name: "Otras letras" }).click();
  await page.waitForFunction(() => [...document.fonts].some(({ family, status }) => family === "Edition" && status === "loaded"));
});
