// The whole road: from an empty home to a saved one and back into it, and what nobody else may see.
import assert from "node:assert/strict";
import { after, before, test } from "node:test";
import type { Page } from "playwright-core";
import { button, choose, OWNER, signIn } from "./person.ts";
import { Site } from "./site.ts";

const OTHER = { email: "ana@zelmora.local", password: "correcthorse" };

let site: Site;
before(async () => { site = await Site.open(); });
after(() => site?.close());

const question = (page: Page, text: string) => page.getByRole("dialog").filter({ hasText: text });

test("a home is saved, opened again, and left only when its owner wants to", async () => {
  const page = await site.visitor();
  await page.goto("/");
  await signIn(page, OWNER);
  await button(page, /^4 x 3 m/).click();
  await page.getByRole("dialog").first().waitFor({ state: "detached" });

  await choose(page, "Guardar");
  await question(page, "Nombre del proyecto").getByRole("textbox").fill("Ático");
  await page.keyboard.press("Enter");
  await page.waitForResponse((answer) => answer.request().method() === "POST" && /upload/i.test(answer.url()));
  await page.getByRole("dialog").first().waitFor({ state: "detached" });

  await page.reload();
  await signIn(page, OWNER);
  await button(page, "Mis proyectos").click();
  await button(page, /Ático/).first().click();
  await button(page, "Construir").click();
  await button(page, /Cocina/).click();
  await button(page, "Deshacer").and(page.locator(":enabled")).waitFor();

  await choose(page, "Nuevo proyecto");
  await question(page, "¿Guardar el proyecto antes de abrir otro?").getByRole("button", { name: "Cerrar" }).click();
  await choose(page, "Cerrar sesión");
  await question(page, "¿Guardar el proyecto antes de cerrar sesión?").getByRole("button", { name: "No guardar" }).click();

  const registered = await page.request.post("/site/v_registerpre.php", {
    form: { ...OTHER, name: "Ana", lastname: "Ruiz", client: "zelmoralocalregistration01" },
  });
  assert.ok(registered.ok());
  await signIn(page, OTHER);
  await button(page, "Mis proyectos").click();
  await page.getByText("Todavía no tienes proyectos.").waitFor();
});
