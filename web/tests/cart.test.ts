// From the furnished home to the budget on paper.
import assert from "node:assert/strict";
import { execFileSync } from "node:child_process";
import { after, before, test } from "node:test";
import { button, signIn } from "./person.ts";
import { Site } from "./site.ts";

let site: Site;
before(async () => { site = await Site.open(); });
after(() => site?.close());

// As another program reads it.
const textOf = (pdf: string) => execFileSync("pdftotext", ["-layout", pdf, "-"], { encoding: "utf8" });

test("the budget has what the cart includes, and costs what the cart says", async () => {
  const page = await site.visitor();
  await page.goto("/?quality=plain");
  await signIn(page);
  await button(page, "Proyectos de ejemplo").click();
  await button(page, /Piso Chamberí/).first().click();
  const cart = button(page, /^Carrito: \d+$/);
  await cart.click();

  const include = (product: string) => page.getByRole("checkbox", { name: `Incluir ${product}`, exact: true });
  await include("Lámpara de pie Faro").and(page.locator(":disabled")).waitFor();  // sold out
  await button(page, "Crear presupuesto").and(page.locator(":enabled")).waitFor();  // all prices are there
  const number = async () => Number((await cart.getAttribute("aria-label"))?.slice("Carrito: ".length));
  const before = await number();
  await include("Cortina Velo").press("Space");  // in a low window it is below what is seen of the list
  await button(page, `Carrito: ${before - 1}`).waitFor();
  const total = (await page.getByText(/^[\d.]+,\d\d€$/).last().innerText()).replace("€", " Eur.");

  await button(page, "Crear presupuesto").click();
  await page.getByRole("dialog").getByRole("textbox").fill("Mi salón 2º");
  const download = page.waitForEvent("download");
  await page.keyboard.press("Enter");
  const file = await download;
  assert.equal(file.suggestedFilename(), "Mi salón 2º.pdf");

  const pages = textOf(await file.path()).split("\f").slice(0, -1);
  pages.forEach((text, i) => {
    for (const fact of ["Mi salón 2º", `${i + 1} de ${pages.length}`, "CONDICIONES", "vigencia de quince días"])
      assert.ok(text.includes(fact), `page ${i + 1} lacks "${fact}"`);
  });
  const products = pages.slice(1).join("");
  assert.match(products, /01 +\S.* - cuadro-horizonte-teja +Cuadro Horizonte +39,95 € +39,95 €/);
  assert.doesNotMatch(products, /Cortina Velo|Lámpara de pie Faro/);
  assert.match(pages.at(-1) ?? "", new RegExp(`IMPORTE TOTAL \\(IMPUESTOS INCLUIDOS\\) +${total}`));
});
