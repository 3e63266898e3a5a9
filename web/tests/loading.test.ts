// What people see before the program runs, and when it cannot.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import { Site } from "./site.ts";

let site: Site;
before(async () => { site = await Site.open(); });
after(() => site?.close());

test("a styled page with its progress shows before the program has arrived, then the editor", async () => {
  const page = await site.visitor();
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => arrive = resolve);
  await page.route("**/editor.wasm", async (route) => { await arrival; await route.continue(); });
  await page.goto("/");
  const bar = page.getByRole("progressbar", { name: "Cargando" });
  assert.equal(await bar.getAttribute("value"), "0");
  assert.ok(await page.getByRole("img", { name: "Zelmora" }).isVisible());
  assert.equal(await bar.evaluate((one) => getComputedStyle(one).height), "6px");
  arrive();
  await bar.waitFor({ state: "detached" });
  assert.ok(await page.locator("canvas").isVisible());
});

test("the first visit loads less than four megabytes", async () => {
  const page = await site.visitor();
  const sizes: Promise<number>[] = [];
  page.on("requestfinished", (request) => sizes.push(request.sizes().then((size) => size.responseBodySize)));
  await page.goto("/");
  await page.getByRole("progressbar").waitFor({ state: "detached" });
  const total = (await Promise.all(sizes)).reduce((sum, size) => sum + size, 0);
  assert.ok(total > 100_000 && total < 4_000_000, `${total} bytes`);
});

const breakages: [what: string, init: () => void, spanish: RegExp, english: RegExp][] = [
  ["no WebGL 2", () => {
    const original = HTMLCanvasElement.prototype.getContext;
    HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, kind: string, ...rest: unknown[]) {
      return kind === "webgl2" ? null : Reflect.apply(original, this, [kind, ...rest]);
    } as typeof original;
  }, /no puede mostrar 3D/, /can't show 3D/],
  ["no WebAssembly", () => Reflect.deleteProperty(globalThis, "WebAssembly"), /demasiado antiguo/, /too old/],
];
for (const [what, init, spanish, english] of breakages) {
  test(`with ${what} a plain message says so, in the visitor's language`, async () => {
    for (const [locale, text] of [["es-ES", spanish], ["en-GB", english], ["fr-FR", spanish]] as const) {
      const page = await site.visitor({ locale });
      await page.addInitScript(init);
      await page.goto("/");
      assert.match(await page.getByRole("alert").innerText(), text);
    }
  });
}

test("a program that cannot be downloaded or stops says so and offers to reload", async () => {
  const page = await site.visitor();
  await page.route("**/editor.wasm", (route) => route.abort());
  await page.goto("/");
  assert.match(await page.getByRole("alert").innerText(), /no se ha podido descargar/);
  await page.unroute("**/editor.wasm");
  // Its first frame finds no way to draw.
  await page.addInitScript(() => {
    WebGL2RenderingContext.prototype.createProgram = () => { throw new Error("broken"); };
  });
  await page.getByRole("button", { name: "Volver a cargar" }).click();
  await page.getByRole("alert").filter({ hasText: "se ha detenido" }).waitFor();
});
