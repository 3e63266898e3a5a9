// What people see before the program runs, and when it cannot.
import assert from "node:assert/strict";
import { after, before, describe, test } from "node:test";
import type { Page } from "playwright-core";
import { Proxy, type Trouble } from "./proxy.ts";
import { Site } from "./site.ts";

let site: Site;
before(async () => { site = await Site.open(); });
after(() => site?.close());

const signIn = (page: Page) => page.getByRole("button", { name: "Entrar", exact: true });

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

test("the page asks ahead for the style and the texts that the program wants, and the program not again", async () => {
  const page = await site.visitor(), asked: string[] = [];
  page.on("request", (request) => asked.push(request.url()));
  await page.goto("/");
  await signIn(page).waitFor();
  const ahead = await page.locator("link[rel=preload][fetchpriority=low]").evaluateAll((all) => all.map((link) => (link as HTMLLinkElement).href));
  assert.deepEqual(asked.filter((address) => /bundles|texts/.test(address)).sort(), ahead.sort());
});

const breakages: [what: string, init: () => void, spanish: RegExp, english: RegExp][] = [
  ["no WebGL 2", () => {
    const original = HTMLCanvasElement.prototype.getContext;
    HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, kind: string, ...rest: unknown[]) {
      return kind === "webgl2" ? null : Reflect.apply(original, this, [kind, ...rest]);
    } as typeof original;
  }, /no puede mostrar 3D/, /can't show 3D/],
  ["no WebAssembly", () => Reflect.deleteProperty(globalThis, "WebAssembly"), /demasiado antiguo/, /too old/],
  ["Safari 16.3", () => Reflect.deleteProperty(Document.prototype, "adoptedStyleSheets"), /demasiado antiguo/, /too old/],
  ["Firefox 120", () => { CSS.supports = (what: string) => !what.includes(":has("); }, /demasiado antiguo/, /too old/],
];
for (const [what, init, spanish, english] of breakages) {
  test(`with ${what} a plain message says so, in the visitor's language`, async () => {
    for (const [locale, text] of [["es-ES", spanish], ["en-GB", english], ["fr-FR", english]] as const) {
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
  await page.addInitScript(() => { Object.assign(WebAssembly, { instantiate: () => Promise.reject(new Error("broken")) }); });
  await page.getByRole("button", { name: "Volver a cargar" }).click();
  await page.getByRole("alert").filter({ hasText: "se ha detenido" }).waitFor();
});

describe("when one of the page's own files doesn't arrive", { concurrency: true }, () => {
  const late = /tarda en llegar/, missing = /no se ha podido descargar/;
  const cases: [file: RegExp, trouble: Trouble, says: RegExp][] = [
    [/main\.js/, 503, late], [/main\.js/, "garbled", late], [/application-/, "garbled", missing],
    [/application-/, "stalled", missing], [/editor\.js/, 404, missing], [/editor\.wasm/, "cut", missing],
    [/^\/$/, "cut", late], [/^\/$/, "stalled", late],
  ];
  for (const [file, trouble, says] of cases) {
    test(`${file.source} ${trouble}: the visitor is told, and gets in once the trouble is over`, async (test) => {
      const proxy = await Proxy.before(site.address, test);
      const page = await site.visitor({ baseURL: proxy.address });
      proxy.troubles.set(file, trouble);
      await page.goto("/", { waitUntil: "commit" });
      await page.getByText(says).waitFor();
      proxy.troubles.clear();
      await page.locator("#late a, #loading button").first().click();
      await signIn(page).waitFor();
    });
  }

  test("what fails once is tried again without a word from the visitor", async (test) => {
    const proxy = await Proxy.before(site.address, test);
    const page = await site.visitor({ baseURL: proxy.address });
    proxy.troubles.set(/editor\.wasm/, "cut");
    await page.goto("/", { waitUntil: "commit" });
    await page.getByText("Lo intentamos otra vez").waitFor();
    proxy.troubles.clear();
    await signIn(page).waitFor();
  });
});

test("without its font the page starts in the system's, and makes room for the font when it comes", async () => {
  const page = await site.visitor();
  let arrive = () => {};
  const arrival = new Promise<void>((resolve) => arrive = resolve);
  await page.route("**/fonts/**", async (route) => { await arrival; await route.continue(); });
  await page.goto("/", { waitUntil: "commit" });
  await signIn(page).waitFor();
  const width = () => page.getByText("¿Has olvidado tu contraseña?").evaluate((text) => text.closest(".element")!.clientWidth);
  const before = await width();
  arrive();
  await page.waitForFunction((before) => {
    const text = [...document.querySelectorAll(".text")].find((one) => one.textContent === "¿Has olvidado tu contraseña?")!;
    return text.clientWidth !== before && text.scrollWidth <= text.clientWidth;
  }, before);
});

test("nobody waits long for the style and the texts of the service, which has others built in", async (test) => {
  const proxy = await Proxy.before(site.address, test);
  proxy.troubles.set(/bundles|texts/, "stalled");
  const page = await site.visitor({ baseURL: proxy.address, locale: "en-GB" });
  await page.goto("/");
  await page.getByText("This is taking longer than usual.").waitFor({ timeout: 20_000 });
  await page.getByRole("button", { name: "Sign in", exact: true }).waitFor({ timeout: 20_000 });
});

test("a lost 3D view is explained until it is back", async () => {
  const page = await site.visitor();
  await page.addInitScript(() => {
    const original = HTMLCanvasElement.prototype.getContext;
    HTMLCanvasElement.prototype.getContext = function (this: HTMLCanvasElement, ...asked: unknown[]) {
      const context = Reflect.apply(original, this, asked);
      if (this.isConnected && asked[0] === "webgl2") Object.assign(window, { view: context.getExtension("WEBGL_lose_context") });
      return context;
    } as typeof original;
  });
  await page.goto("/");
  await signIn(page).waitFor();
  await page.evaluate(() => (window as any).view.loseContext());
  const explanation = page.getByRole("alert").filter({ hasText: "La vista 3D se ha interrumpido" });
  await explanation.waitFor();
  await page.evaluate(() => (window as any).view.restoreContext());
  await explanation.waitFor({ state: "detached" });
});
