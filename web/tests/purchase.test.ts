// From the furnished home to the payment, on a phone.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import type { Locator, Page } from "playwright-core";
import { button, signIn } from "./person.ts";
import { Site } from "./site.ts";

const KEYBOARD = 360;

let site: Site;
before(async () => { site = await Site.open(); });
after(() => site?.close());

// The keyboard takes a part of what is seen, not of the window.
const openKeyboard = (page: Page, height: number) => page.evaluate((height) => {
  Object.defineProperty(visualViewport, "height", { value: innerHeight - height, configurable: true });
  visualViewport!.dispatchEvent(new Event("resize"));
}, height);

async function press(control: Locator): Promise<void> {
  await control.focus();
  await control.page().waitForTimeout(200);  // the page scrolls there
  await control.tap();
}

test("what is typed for the delivery stays above the keyboard, and a payment that can't begin is explained", async () => {
  const page = await site.visitor({ viewport: { width: 390, height: 844 }, hasTouch: true, isMobile: true });
  const field = (name: string) => page.getByRole("textbox", { name, exact: true });
  await page.goto("/");
  await signIn(page);
  await button(page, "Ejemplos").tap();
  await button(page, "Abrir Piso Chamberí").tap();
  await page.getByRole("dialog").first().waitFor({ state: "detached" });
  await button(page, /^Carrito/).tap();
  await button(page, "Comprar").tap();
  await press(button(page, "Continuar"));

  const { x, y } = (await field("Dirección").boundingBox())!;
  const finger = await page.context().newCDPSession(page);
  const touch = (type: "touchStart" | "touchMove" | "touchEnd", ...touchPoints: { x: number; y: number }[]) =>
    finger.send("Input.dispatchTouchEvent", { type, touchPoints });
  await touch("touchStart", { x: x + 50, y: y + 20 });
  for (let way = 50; way <= 200; way += 50) await touch("touchMove", { x: x + 50, y: y + 20 - way });
  await touch("touchEnd");
  await page.waitForFunction(([field, before]) => (field as Element).getBoundingClientRect().top < (before as number) - 100,
    [await field("Dirección").elementHandle(), y] as const);
  assert.equal(await page.locator("input:focus").count(), 0, "who scrolls needs no keyboard");

  await press(field("Ciudad"));
  const asksFor = await page.locator("input").evaluateAll((all) => all.map((one) => (one as HTMLInputElement).autocomplete));
  assert.deepEqual(asksFor, ["given-name", "family-name", "username", "tel-national", "off", "address-line1", "address-line2",
    "postal-code", "address-level2"]);
  await openKeyboard(page, KEYBOARD);
  const isInSight = async (control: Locator) => {
    await page.waitForFunction(([one, bottom]) => {
      const place = (one as Element).getBoundingClientRect();
      return place.top >= 56 && place.bottom <= (bottom as number);
    }, [await control.elementHandle(), 844 - KEYBOARD] as const);
  };
  await isInSight(field("Ciudad"));
  await press(button(page, "Continuar"));
  await page.getByText("Rellena este campo").first().waitFor();
  await isInSight(field("Apellidos"));

  const data = { Nombre: "Ana", Apellidos: "Ríos", Teléfono: "600 123 456", Dirección: "C/ Mayor, 3", "Código postal": "28013",
    Ciudad: "Madrid" };
  for (const [name, text] of Object.entries(data)) await field(name).fill(text);
  await page.getByRole("combobox", { name: "Provincia" }).selectOption("Madrid");
  await page.getByText("Rellena este campo").waitFor({ state: "detached" });
  await press(button(page, "Continuar"));
  await openKeyboard(page, 0);
  await press(button(page, /^Pagar/));
  await page.getByRole("dialog", { name: "No se ha podido iniciar el pago" }).getByText("No se te ha cobrado nada").waitFor();
  await button(page, "Volver al pago").tap();
  await button(page, /^Pagar/).and(page.locator(":enabled")).waitFor();
});
