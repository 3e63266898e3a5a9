// Fingers: whatever is pressed is large enough for one and within the window, whichever way a phone is held.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import type { Page } from "playwright-core";
import { button, OWNER } from "./person.ts";
import { Site } from "./site.ts";

let site: Site;
before(async () => { site = await Site.open(); });
after(() => site?.close());

// What can be pressed now and doesn't suit a finger. What a list has scrolled away counts once it is in sight.
const unfit = (page: Page) => page.evaluate(() => {
  const LEAST = 43.5;
  return [...document.querySelectorAll<HTMLElement>(".interface .control:enabled")].flatMap((control) => {
    if (control.closest("[inert], .untouchable") || !control.checkVisibility({ opacityProperty: true })) return [];
    const place = control.getBoundingClientRect(), list = control.closest(".window")?.getBoundingClientRect();
    const isScrolledAway = list && (place.top < list.top || place.bottom > list.bottom || place.right > list.right);
    const isOutside = place.left < -1 || place.top < -1 || place.right > innerWidth + 1 || place.bottom > innerHeight + 1;
    const isSmall = place.width < LEAST || place.height < LEAST;
    return isSmall || (isOutside && !isScrolledAway)
      ? [`${control.ariaLabel}: ${[place.x, place.y, place.width, place.height].map(Math.round)}`] : [];
  });
});

for (const [width, height] of [[390, 844], [844, 390]]) test(`everything suits fingers at ${width} x ${height}`, async () => {
  const page = await site.visitor({ viewport: { width, height }, hasTouch: true, isMobile: true });
  const allFits = async (when: string) => {
    await page.waitForTimeout(800);
    // Where frames take long, what slides in is on its way for longer.
    for (let tries = 0; tries < 20 && (await unfit(page)).length; tries++) await page.waitForTimeout(500);
    assert.deepEqual(await unfit(page), [], when);
  };
  const press = async (name: string | RegExp) => {
    const one = button(page, name).and(page.locator(":not([inert] *)")).last();
    await one.focus();  // scrolls there
    await page.waitForTimeout(200);
    await one.tap();
    await allFits(`after "${name}"`);
  };
  await page.goto("/?quality=plain");
  await button(page, "Entrar").waitFor();
  const entry = (await button(page, "Entrar").boundingBox())!;
  assert.ok(entry.y + entry.height <= height, "the way in is seen at once");
  await press("Regístrate");
  await press("Ya tengo cuenta");
  await page.getByRole("textbox", { name: "E-mail", exact: true }).fill(OWNER.email);
  await page.getByRole("textbox", { name: "Contraseña", exact: true }).fill(OWNER.password);
  await press("Entrar");
  await button(page, "Empezar").waitFor();
  for (const name of [/^(Mis imágenes|Imágenes)$/, "Abrir Salón de noche", "Cerrar y volver", /^Nuevo/]) await press(name);
  await press(/^4 x 3 m/);
  await page.getByRole("dialog").first().waitFor({ state: "detached" });
  const [x, y] = width > height ? [386, 190] : [195, 383];  // the middle of the room
  await page.touchscreen.tap(x, y);
  for (const name of ["Cambiar suelo", "Pintura", "Construir", "Elementos", "Catálogo", "Salón", "Ambiente", "Medir", "Menú", "Perfil", "Cerrar",
    /^Carrito/]) await press(name);
  for (const size of [{ width: height, height: width }, { width, height }]) {
    await page.setViewportSize(size);
    await allFits("after the phone was turned round");
  }
  for (const name of ["Cerrar", "3D", /^Paseo/]) await press(name);
  await page.goBack();
  await button(page, "3D").waitFor();  // it has left the walk, and not the page
});

test("a phone's page that its browser enlarges twice stays whole", async () => {
  const page = await site.visitor({ viewport: { width: 195, height: 422 }, hasTouch: true, isMobile: true });
  await page.goto("/?quality=plain");
  const place = async (name: string) => (await button(page, name).boundingBox())!;
  await button(page, "Entrar").waitFor();
  const forgotten = await place("¿Has olvidado tu contraseña?");
  assert.ok(forgotten.x + forgotten.width <= 195 && forgotten.y + forgotten.height <= (await place("Entrar")).y);
});
