// Pictures of homes: ordered in the editor, followed to their end, and looked at in the gallery.
import assert from "node:assert/strict";
import { readFile } from "node:fs/promises";
import { after, before, test } from "node:test";
import type { APIResponse, BrowserContextOptions, Page } from "playwright-core";
import { button, signIn } from "./person.ts";
import { Site } from "./site.ts";

let site: Site;
const RENDERER = new URL("quick_renderer.sh", import.meta.url).pathname;
before(async () => { site = await Site.open("release", ["--renderer", RENDERER]); });
after(() => site?.close());

// What is seen as soon as it is what one waits for.
async function look(view: () => Promise<Buffer>, isIt: (picture: Buffer) => boolean): Promise<Buffer> {
  for (let looks = 0; looks < 100; ++looks) {
    const picture = await view();
    if (isIt(picture)) return picture;
  }
  throw new Error("It was never seen");
}

const visitors: [string, BrowserContextOptions][] = [
  ["computer", { viewport: { width: 1200, height: 700 } }],
  ["phone", { viewport: { width: 390, height: 700 }, hasTouch: true, isMobile: true }],
];
for (const [device, options] of visitors) test(`a panorama is looked at from inside, downloaded and left on a ${device}`, async () => {
  const page = await site.visitor(options);
  await page.goto("/");
  await signIn(page);
  const gallery = button(page, device === "phone" ? "Imágenes" : "Mis imágenes");
  await gallery.click();
  await button(page, "Abrir Salón 360°").click();
  await button(page, "Descargar").waitFor();
  await gallery.waitFor({ state: "detached" });

  const view = () => page.screenshot({ clip: { x: 0, y: 100, width: 140, height: 300 } });
  const ahead = await look(view, (picture) => picture.length > 5000);  // one colour alone takes under 1000
  await page.mouse.move(300, 250);
  await page.mouse.down();
  await page.mouse.move(100, 250, { steps: 5 });
  await page.mouse.up();
  await look(view, (picture) => !picture.equals(ahead));

  const [download] = await Promise.all([page.waitForEvent("download"), button(page, "Descargar").click()]);
  assert.equal(download.suggestedFilename(), "Salón 360°.jpg");
  assert.deepEqual(
    await readFile(await download.path()),
    await readFile(new URL("../../content/accounts/renders/salon-360.jpg", import.meta.url)));

  await button(page, "Cerrar y volver").click();
  await button(page, "Abrir Salón 360°").waitFor();
});

// Of a new home. Answers the job that was launched.
async function order(page: Page, view: string, project: string, name: string) {
  await page.goto("/");
  await signIn(page);
  await button(page, /^4 x 3 m/).click();
  await page.getByRole("dialog").first().waitFor({ state: "detached" });
  await button(page, view).click();
  if (view === "Paseo") await button(page, "Salir del paseo").waitFor();  // the bars have a button of that name, too
  await button(page, "Imágenes").click();
  await button(page, "Imagen realista").click();
  await page.getByRole("radio", { name: "720x720", exact: true }).click();
  await page.getByRole("radio", { name: "SL: 50", exact: true }).click();
  await button(page, "Crear imagen").click();
  await page.getByRole("textbox", { name: "Nombre del proyecto", exact: true }).fill(project);
  await page.getByRole("textbox", { name: "Nombre de la imagen realista", exact: true }).fill(name);
  // Read on its way: a busy browser doesn't keep what a page reads piece by piece.
  const launched = new Promise<APIResponse>((resolve) => page.route(/\/api\/jobs\/[^/]+\/render$/, async (route) => {
    const response = await route.fetch();
    resolve(response);
    await route.fulfill({ response });
  }, { times: 1 }));
  await button(page, "Aceptar").click();
  return (await launched).json();
}

const roads: [string, string, BrowserContextOptions][] = [
  ["3D", "computer", { viewport: { width: 1200, height: 700 } }],
  ["Paseo", "phone", { viewport: { width: 390, height: 700 }, hasTouch: true, isMobile: true }],
];
for (const [view, device, options] of roads) test(`a home that was never saved is framed, named and ordered on a ${device}`, async () => {
  const page = await site.visitor(options);
  const job = await order(page, view, "Casa", "Salón");
  assert.equal(job.name, "Salon");
  assert.deepEqual(job.renders["1"].commandArguments.slice(2, 5), ["-res:720x720", "-time:200", "-sl:50"]);
  await button(page, "Imagen realista").waitFor();
});

// As the home is sent, that page reads what the browser keeps: among it the order, which hasn't arrived yet.
test("a picture stays although people sign in at a page that was opened before its home had been sent", async () => {
  const first = await site.visitor(), second = await first.context().newPage();
  await first.route(/\/api\/jobs\?/, async (route) => {
    const response = await route.fetch();
    await first.route((await response.json()).fileUrl, async (upload) => {
      await second.goto("/");
      await second.getByRole("textbox", { name: "E-mail", exact: true }).waitFor();
      await upload.continue();
    });
    await route.fulfill({ response });
  });
  await order(first, "3D", "Torre", "Mirador");
  await button(first, "Ver y descargar Mirador").waitFor();
  await first.close();

  const calls: string[] = [];
  second.on("request", (request) => calls.push(request.method()));
  await signIn(second);
  await button(second, "Mis imágenes").click();
  await button(second, "Abrir Mirador").waitFor();
  assert.ok(!calls.includes("DELETE"));
});

test("who comes back finds the ordered picture where it is, and at last in the gallery", async () => {
  const page = await site.visitor();
  await order(page, "3D", "Piso", "Rincon");
  await button(page, "Parar imagen Rincon").waitFor();

  await page.reload();
  await signIn(page);
  await button(page, "Mis proyectos").click();
  await button(page, "Abrir Piso").click();
  await button(page, "Imágenes").click();
  await button(page, "Ver y descargar Rincon").click();
  await button(page, "Descargar").waitFor();
  await button(page, "Cerrar y volver").click();

  await page.reload();
  await signIn(page);
  await button(page, "Mis imágenes").click();
  await button(page, "Abrir Rincon").waitFor();
});
