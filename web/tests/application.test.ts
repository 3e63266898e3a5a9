// The way in: from the first visit through the sign-in to the editor.
import assert from "node:assert/strict";
import { after, afterEach, before, test } from "node:test";
import type { BrowserContextOptions, Page } from "playwright-core";
import { Proxy } from "./proxy.ts";
import { Site } from "./site.ts";

const EMAIL = "demo@zelmora.local", PASSWORD = "zelmora-demo";

let site: Site;
before(async () => { site = await Site.open(); });
after(() => site?.close());
afterEach(() => site.seeOff());

async function open(options?: BrowserContextOptions): Promise<Page> {
  const page = await site.visitor(options);
  await page.goto("/");
  return page;
}
const field = (page: Page, name: string) => page.getByRole("textbox", { name, exact: true });
const button = (page: Page, name: string) => page.getByRole("button", { name, exact: true });

// The visitor can begin a project, and then nothing is left between them and the editor.
async function beginsAProject(page: Page, start = "Empezar"): Promise<void> {
  await page.locator("#loading").waitFor({ state: "detached" });
  await button(page, start).click();
  await standsInEditor(page);
}
async function standsInEditor(page: Page): Promise<void> {
  await page.getByRole("dialog").first().waitFor({ state: "detached" });
  assert.ok(await page.locator("canvas").isVisible());
}

test("a new visitor signs in with the keyboard alone", async () => {
  const page = await open();
  const failures: string[] = [];
  page.on("pageerror", (error) => failures.push(error.message));
  await button(page, "Entrar").waitFor();
  await page.keyboard.type(EMAIL);
  await page.keyboard.press("Tab");
  await page.keyboard.type(PASSWORD);
  await page.keyboard.press("Enter");
  await page.keyboard.press("Enter");
  await button(page, "Empezar").waitFor();
  while (await page.evaluate(() => document.activeElement?.ariaLabel ?? document.activeElement?.textContent) !== "Empezar") {
    await page.keyboard.press("Tab");
  }
  await page.keyboard.press("Enter");
  await standsInEditor(page);
  assert.deepEqual(failures, []);
});

test("Tab reaches everything on the way in", async () => {
  const page = await open();
  await button(page, "Entrar").waitFor();
  const reached: (string | null)[] = [];
  for (let i = 0; i < 7; i++) {
    reached.push(await page.evaluate(() => document.activeElement!.ariaLabel));
    await page.keyboard.press("Tab");
  }
  const all = await page.getByRole("dialog").locator(".control").evaluateAll((controls) => controls.map((one) => one.ariaLabel));
  assert.deepEqual(reached.slice(0, 3), ["E-mail", "Contraseña", "Recordarme"]);
  assert.deepEqual(reached.sort(), all.sort());
});

test("a window made narrower and a phone turned round keep everything within reach", async () => {
  const phone = { hasTouch: true, isMobile: true };
  for (const [width, height, options] of [[1440, 900, {}], [844, 390, phone], [390, 844, phone]] as const) {
    const page = await open({ viewport: { width, height }, ...options });
    await button(page, "Entrar").waitFor();
    await page.setViewportSize(width > 1000 ? { width: 400, height } : { width: height, height: width });
    for (const name of ["E-mail", "Contraseña", "Recordarme", "Entrar", "Regístrate"]) {
      const control = page.getByLabel(name, { exact: true }).and(page.locator(":not([role=dialog])"));
      await control.focus();
      await control.scrollIntoViewIfNeeded();
      await page.waitForFunction((one) => {
        const { x, y, right, bottom } = one!.getBoundingClientRect();
        return x >= 0 && y >= 0 && right <= innerWidth && bottom <= innerHeight;
      }, await control.elementHandle());
    }
    await button(page, "Entrar").click();
    await page.getByText("Escribe tu e-mail.", { exact: true }).waitFor();
  }
});

test("a wrong password leaves everything as it was typed, and the keyboard where it has to be corrected", async () => {
  const page = await open();
  await field(page, "E-mail").fill(EMAIL);
  await field(page, "Contraseña").fill("zelmora");
  await button(page, "Entrar").dblclick();
  await page.getByText("El e-mail o la contraseña no son correctos", { exact: true }).waitFor();
  assert.equal(await field(page, "E-mail").inputValue(), EMAIL);
  await page.waitForFunction(() => document.activeElement!.ariaLabel === "Contraseña");
  await page.keyboard.press("End");
  await page.keyboard.type("-demo");
  await page.keyboard.press("Enter");
  await beginsAProject(page);
});

test("without a connection the visitor is told, and goes on from there", async () => {
  const page = await open();
  await field(page, "E-mail").fill(EMAIL);
  await field(page, "Contraseña").fill(PASSWORD);
  await page.context().setOffline(true);
  await button(page, "Entrar").click();
  await page.getByRole("dialog", { name: "Sin conexión con el servicio" }).waitFor();
  await page.context().setOffline(false);
  await page.keyboard.press("Enter");
  await beginsAProject(page);
});

test("a service that fails and then recovers costs nothing that was typed, and no part of the catalogue", async (test) => {
  const proxy = await Proxy.before(site.address, test);
  const page = await open({ baseURL: proxy.address });
  const says = (title: string) => page.getByRole("dialog", { name: title }).waitFor();
  await field(page, "E-mail").fill(EMAIL);
  await field(page, "Contraseña").fill(PASSWORD);
  proxy.troubles.set(/signin/, 502);
  await button(page, "Entrar").click();
  await says("El servicio ha fallado");
  await button(page, "Ahora no").click();
  assert.equal(await field(page, "Contraseña").inputValue(), PASSWORD);

  proxy.troubles.clear();
  proxy.troubles.set(/objects.search/, "garbled");
  await button(page, "Entrar").click();
  await says("El catálogo no ha llegado completo");
  proxy.troubles.clear();
  await button(page, "Reintentar").click();
  await beginsAProject(page);
  await button(page, "Catálogo").click();
  await page.getByRole("searchbox", { name: "Buscar muebles" }).fill("butaca");
  await page.keyboard.press("Enter");
  await page.getByRole("button", { name: /Butaca/ }).first().waitFor();
});

test("people sign in once, unless they don't want to be remembered", async () => {
  const page = await open();
  await field(page, "E-mail").fill(EMAIL);
  await field(page, "Contraseña").fill(PASSWORD);
  await page.keyboard.press("Enter");
  await beginsAProject(page);
  const signIn = page.waitForResponse(/\/auth\/signin$/);
  await page.reload();
  assert.equal((await signIn).status(), 200);
  await beginsAProject(page);
});

test("on a phone everything is within reach, in the visitor's language", async () => {
  const viewport = { width: 390, height: 844 };
  const page = await open({ viewport, hasTouch: true, isMobile: true, locale: "en-GB" });
  await field(page, "E-mail").fill(EMAIL);
  await field(page, "Password").fill(PASSWORD);
  for (const control of await page.locator(".control").all()) {
    const { x, y, width, height } = (await control.boundingBox())!;
    assert.ok(x >= 0 && x + width <= viewport.width && y + height <= viewport.height);
    assert.ok(width >= 44 && height >= 44, "large enough for a thumb");
  }
  await button(page, "Sign in").tap();
  await beginsAProject(page, "Start");
});

// Signs and texts that don't stand out from what lies behind them.
const unreadable = (page: Page) => page.evaluate(() => {
  const parts = (color: string) => color.match(/[\d.]+/g)!.map(Number);
  const brightness = (color: string) => parts(color).slice(0, 3).reduce((sum, part, i) =>
    sum + [0.2126, 0.7152, 0.0722][i] * (part / 255) ** 2.2, 0.05);
  const groundOf = (part: Element): string => {
    const color = getComputedStyle(part).backgroundColor;
    return parts(color)[3] !== 0 ? color : groundOf(part.parentElement!);
  };
  return [...document.querySelectorAll(".interface :is(.icon, .text)")].filter((part) => {
    const [low, high] = [getComputedStyle(part).color, groundOf(part)].map(brightness).sort((a, b) => a - b);
    return part.checkVisibility() && high / low < 4.5;
  }).map((part) => part.parentElement!.outerHTML);
});

test("in dark high contrast all signs and texts stand out", async () => {
  const page = await open({ forcedColors: "active", colorScheme: "dark" });
  await button(page, "Entrar").waitFor();
  assert.deepEqual(await unreadable(page), []);
  await field(page, "E-mail").fill(EMAIL);
  await field(page, "Contraseña").fill(PASSWORD);
  await page.keyboard.press("Enter");
  await beginsAProject(page);
  await button(page, "Catálogo").click();
  await button(page, "Salón").waitFor();
  assert.deepEqual(await unreadable(page), []);
});
